#pragma once

#include <optional>

#include "app/finger.h"
#include "framework/engine_names.h"

// Plays the level's work with a finger on the stick, by what a person sees: the work that is left, the pieces
// that lie about, the tip over the hero's head and the stations. It knows no kind of work, and it leaves the
// buttons to somebody else. He steers steadily, unless he is given a person's faults.
class StickBot : public Component {
 public:
  HumanTraits person;

  void OnFrame() override;
  void OnDisable() override { Finger::Push({}); }

 private:
  // A spot of the work, or a thing to touch.
  struct Goal {
    Vec3 place{};
    Ref<SceneObject> thing;
    bool isThing = false;
    float secondsLeft = 0;  // then another is tried
  };

  // These answer where to push the stick; zero lets go of it. Shorter than 1: gently.
  Vec2 Decide();
  Vec2 Visit(const SceneObject* station);
  Vec2 Work();
  Vec2 SteerTool();
  Vec2 SteerOverFloor();
  Vec2 StopAt(Vec3 place);
  float Near(float steady) const;  // a person stops a little early or late

  Vec2 Humanise(Vec2 way);
  Vec2 KeepAway(Vec2 way);
  bool SeesFullBag();

  const SceneObject* NeededStation();
  std::optional<Goal> NextGoal() const;
  bool IsOpen(const Goal& goal) const;
  void WatchProgress();

  std::optional<Goal> goal_;
  float lastProgress_ = 0;
  float stalledSeconds_ = 0;    // without progress, at full pace
  float atStationSeconds_ = 0;  // waiting for it to serve him
  float detourSeconds_ = 0;     // left of a few steps along `detour_`
  Vec2 detour_{};
  Vec2 sweep_{};    // where the steered tool last went
  int misses_ = 0;  // goals in a row that could not be done

  Thumb thumb_;
  float strolled_ = 0;
  float bagFullSeconds_ = 0;
  bool minds_ = false;  // the dog, until it sleeps again
};

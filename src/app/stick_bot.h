#pragma once

#include <optional>

#include "app/finger.h"
#include "framework/engine_names.h"

// Does a level's work with a finger on the stick, going by what a person sees: the work that is left, the
// pieces that lie around, the tip above the player's head and the stations. Only hedges and pools, where the
// stick moves a tool, have code of their own. It steers steadily, unless it is given a person's faults.
class StickBot : public Component {
 public:
  HumanTraits person;

  void OnFrame() override;
  void OnDisable() override { Finger::Push({}); }

 private:
  // A spot that needs work, or a thing to touch.
  struct Goal {
    Vec3 place{};
    Ref<SceneObject> thing;
    bool isThing = false;   // still true when `thing` has been destroyed
    float secondsLeft = 0;  // before another goal is tried
  };

  // These return the direction in which to push the stick. Zero releases it; a length below 1 pushes gently.
  Vec2 Decide();
  Vec2 Visit(const SceneObject* station);
  Vec2 Work();
  Vec2 SteerTool();
  Vec2 SteerOverFloor();
  Vec2 StopAt(Vec3 place);
  // How close counts as arrived: `steady`, plus an allowance for slow reactions.
  float Near(float steady) const;

  Vec2 Humanise(Vec2 direction);
  Vec2 KeepAway(Vec2 direction);
  bool SeesFullBag();  // call it once per frame: it counts how long the bag has been full

  const SceneObject* NeededStation();
  std::optional<Goal> NextGoal() const;
  bool IsOpen(const Goal& goal) const;
  void WatchProgress();

  std::optional<Goal> goal_;
  float lastProgress_ = 0;
  float stalledSeconds_ = 0;    // time without progress, multiplied by the person's pace
  float atStationSeconds_ = 0;  // time spent at a station, waiting to be served
  float detourSeconds_ = 0;     // left to walk along `detour_`
  Vec2 detour_{};
  Vec2 sweep_{};    // the direction in which the steered tool last moved
  int misses_ = 0;  // goals in a row that ran out of time

  Thumb thumb_;
  float strolled_ = 0;
  float bagFullSeconds_ = 0;
  bool avoidsDog_ = false;  // keeps away from the dog until it sleeps again
};

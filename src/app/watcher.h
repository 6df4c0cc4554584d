#pragma once

#include <string>

#include "framework/engine_names.h"

class PlayManager;

// Watches a run as a person would, and logs an error, with the day and time, if something flickers, covers
// the player, shows an empty speech bubble or doesn't react to a tap.
class Watcher : public Component {
 public:
  static Watcher* Begin();  // it outlives scenes

  void OnLateFrame() override;

 private:
  // The recent states of one thing, to see whether it flickers.
  struct Flicker {
    struct Past {
      std::string state;
      float until = -1;
    };
    std::string state;
    Past previous[3];  // states, the oldest first
  };
  struct Tap {
    int count = 0;  // the engine's tap count, to recognise a new tap
    Ref<SceneObject> control;
    std::string name;
    float secondsLeft = 0;
    float age = 0;  // seconds
  };
  // Good reasons for the player's pose or the motor's sound to change. Such a change is no flicker.
  struct Interruption {
    bool isMoving = false;
    bool isKnockedDown = false;
    int pausingWindows = 0;
    bool isWorkOver = false;
    bool isAdvertShown = false;

    bool operator==(const Interruption&) const = default;
  };
  // Something that is only a fault if it lasts.
  struct Lasting {
    Ref<SceneObject> who, what;
    float seconds = 0;
    bool isSeen = true;  // in this frame
  };

  void WatchLevel();
  void WatchMotors();
  void WatchHouse();
  void WatchHero(SceneObject* hero);
  SceneObject* PartOver(const SceneObject* hero);
  void WatchBubbles();
  static SceneObject* FindEmptyBubble();
  void WatchTap();
  void WatchFlicker(Flicker& flicker, std::string_view what, std::string_view state);
  // Call it in every frame in which `what` is wrong with `who`. Returns true once, when this has lasted long
  // enough to be a fault.
  bool Lasts(SceneObject* who, SceneObject* what);
  void Complain(std::string_view what);

  Flicker camera_, pose_, motor_;
  Interruption interruption_;
  std::vector<Lasting> lasting_;
  std::vector<SceneObject*> hits_;
  // Found by the last check; null if all is well.
  Ref<SceneObject> overHero_;  // the control in front of the player
  Ref<SceneObject> emptyBubble_;
  Tap tap_;
  int soundsBefore_ = 0;
  std::string scene_;
  Ref<PlayManager> level_;
  std::vector<std::string> told_;  // already reported in this scene
};

#pragma once

#include <string>

#include "framework/engine_names.h"

class PlayManager;

// Looks at whatever is played as a person would. An error line says on which day, when and what flickers,
// lies over the hero, speaks an empty bubble or leaves a tap without an answer.
class Watcher : public Component {
 public:
  static Watcher* Begin();  // it outlives scenes

  void OnLateFrame() override;

 private:
  // Something that is in one state at a time.
  struct Flicker {
    struct Left {
      std::string state;
      float until = -1;
    };
    std::string state;
    Left left[3];  // before that, the latest last
  };
  struct Tap {
    int count = 0;  // of the engine, to know a new one
    Ref<SceneObject> control;
    std::string name;
    float secondsLeft = 0;
    float age = 0;  // seconds
  };
  // Whatever may rightly stop or change the player's pose and the motor.
  struct Interruption {
    bool isMoving = false;
    bool isKnockedDown = false;
    int pausingWindows = 0;
    bool isWorkOver = false;

    bool operator==(const Interruption&) const = default;
  };
  // A fault that is only one once it has lasted.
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
  // Gives whether it has just become a fault.
  bool Lasts(SceneObject* who, SceneObject* what);
  void Complain(std::string_view what);

  Flicker camera_, pose_, motor_;
  Interruption interruption_;
  std::vector<Lasting> lasting_;
  std::vector<SceneObject*> hits_;
  // At the last glance.
  Ref<SceneObject> overHero_;
  Ref<SceneObject> mute_;  // who speaks an empty bubble
  Tap tap_;
  int soundsBefore_ = 0;
  std::string scene_;
  Ref<PlayManager> level_;
  std::vector<std::string> told_;  // in this scene; each once
};

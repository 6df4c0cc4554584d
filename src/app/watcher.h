#pragma once

#include <deque>
#include <string>

#include "framework/engine_names.h"

// Looks at whatever is played as a person would. An error line says on which day, when and what flickers,
// lies over the hero, stands inside somebody else, speaks an empty bubble or leaves a tap without an answer.
class Watcher : public Component {
 public:
  static Watcher* Begin();  // it outlives scenes
  static void NoteTap(SceneObject* control);

  void OnLateFrame() override;

 private:
  // Something that is in one state at a time.
  struct Flicker {
    std::string state, before;
    std::deque<float> returns;  // to the state before, within the last second
  };
  struct Tap {
    Ref<SceneObject> control;
    std::string name;
    Vec2 point{};
    int voices = 0;
    float secondsLeft = 0;
  };
  // A fault that is only one once it has lasted.
  struct Lasting {
    std::string what;
    float seconds = 0;
  };

  void WatchLevel();
  void WatchMotors();
  void WatchHouse();
  void WatchBubbles();
  void WatchTap();
  void WatchFlicker(Flicker& flicker, std::string_view what, std::string state);
  void WatchLasting(Lasting& lasting, std::string what, float mostSeconds = 0.5f);
  void WatchOverlap(const std::vector<SceneObject*>& people);
  std::string PartOverHero(const SceneObject* hero) const;
  void Complain(std::string_view what);

  Flicker camera_, pose_, motor_;
  bool wasPushed_ = false;
  Lasting covered_, overlap_, mute_;
  Tap tap_;
  std::string scene_;
  std::vector<std::string> told_;  // in this scene; each once
};

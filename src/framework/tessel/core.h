// The root of the framework: the objects that outlive scenes, and how they are built.
#pragma once

#include <functional>
#include <memory>

#include "framework/engine_names.h"

namespace Tessel {

class LaunchComs;

struct Core {
  static inline PerRun<Ref<SceneObject>> RootNode;  // if it is null, the next Entrance builds a new root
  static inline PerRun<std::shared_ptr<LaunchComs>> s_launchSequence;
};

// Writing `Tessel::Entrance();` creates the root and sets up BehaviourSubstitute, EventSystem, UI and
// LaunchComs. It does nothing if the root already exists.
class Entrance {
 public:
  Entrance();
};

// Hosts routines for code that has no object. They outlive scenes, but clearing a level stops them all. Also
// saves the time from which offline earnings count.
class BehaviourSubstitute : public Component {
 public:
  static BehaviourSubstitute* instance();  // null before the framework is built

  static void SStartRoutine(Routine routine) { SSStartRoutine(std::move(routine)); }
  static RoutineHandle SSStartRoutine(Routine routine);
  static void waitForSeconds(float duration, std::function<void()> action);

  void OnWake() override;
  void OnPause(bool paused) override;
  void OnQuit() override;
};

struct FrameFlag {
  static inline PerRun<bool> canGameStart;
};

class ZBase {};

}  // namespace Tessel

using Tessel::BehaviourSubstitute;
using Tessel::Core;

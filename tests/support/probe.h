#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/engine_names.h"

// Records its callbacks as lines like "cube wake". A test can make it react to one (see When).
class Probe : public Component {
 public:
  static inline PerRun<std::vector<std::string>> trace;
  // Each function runs when its key is added to the trace.
  static inline PerRun<OrderedMap<std::string, std::function<void(Probe*)>>> reactions;

  static std::vector<std::string> TakeTrace() { return std::exchange(*trace, {}); }
  static void When(const std::string& line, std::function<void(Probe*)> reaction) {
    (*reactions)[line] = reaction;
  }
  static void Describe(Type<Probe>& type);

  void OnWake() override { Note("wake"); }
  void OnEnable() override { Note("enable"); }
  void OnStart() override { Note("start"); }
  void OnPhysicsStep() override { Note("step", tracesFrames); }
  void OnFrame() override { Note("frame", tracesFrames); }
  void OnLateFrame() override { Note("late", tracesFrames); }
  void OnDisable() override { Note("disable"); }
  void OnDestroy() override { Note("destroy"); }
  void OnPause(bool paused) override { Note(paused ? "pause" : "resume"); }
  void OnQuit() override { Note("quit"); }

  bool tracesFrames = false;
  int number = 0;
  Ref<SceneObject> node;
  std::vector<Ref<Probe>> others;
  std::shared_ptr<Template> spawns;

 private:
  void Note(const char* what, bool traced = true);
};

#pragma once

#include "framework/engine_names.h"

// A hidden button: `totalCount` taps within `resetTime` seconds toggle `showGM`, which nothing reads yet.
class Src_GM : public Component {
 public:
  static void Describe(Type<Src_GM>& type);
  static inline PerRun<bool> showGM;

  void ClickGM();

  void OnStart() override;
  void OnDestroy() override;

  Ref<SceneObject> GM_Obj;
  int clickCount = 0;
  int totalCount = 10;
  int resetTime = 3;  // seconds from the first tap
};

class DevicePerformanceUtil {
 public:
  static int GetDevicePerformanceLevel();  // 0 low, 1 middle, 2 high
};

// Marks the object that handles a scene's pointer events. There is only one input system, so nothing is
// switched.
class InputSystemSwitcher : public Component {
 public:
  static void Describe(Type<InputSystemSwitcher>& type);

  Ref<SceneObject> eventS;
};

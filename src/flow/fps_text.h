#pragma once

#include "framework/engine_names.h"

namespace engine {
class Text;
}

// Shows the frame rate in the top right corner. In a release build it is off until ten taps on the
// version number in the settings enable it.
class FpsText : public Component {
 public:
  static void Describe(Type<FpsText>& type);

  void OnStart() override;
  void OnFrame() override;
  void OnDebugGui() override;

  Ref<engine::Text> label;  // if set, also shows the frame rate
  float updateInterval = 1;
  float curFps = 60;  // the average of 1 / frame time during the last `updateInterval`

 private:
  float accumulated = 0;
  float frames = 0;
  float timeRemaining = 0;
  double lastSample = 0;
};

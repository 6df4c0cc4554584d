#pragma once

#include "framework/engine_names.h"

// What lies in a can: nothing at first, and more with every throw. The child that bears the name of today's
// kind of work is shown, or else the first.
class CanFill : public Component {
 public:
  void OnStart() override;
  void OnFrame() override;

 private:
  Ref<SceneObject> heap_;
  float shown_ = 0;  // 0 to 1
};

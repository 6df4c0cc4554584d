#pragma once

#include "framework/engine_names.h"

// The contents of a garbage can. They rise as workers throw more into it. Shows the child named after today's
// kind of work, or else the first.
class CanFill : public Component {
 public:
  void OnStart() override;
  void OnFrame() override;

 private:
  Ref<SceneObject> heap_;
  float shown_ = 0;  // 0 to 1
};

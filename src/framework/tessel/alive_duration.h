#pragma once

#include "framework/engine_names.h"

namespace Tessel {

// Destroys its object when the time is up: `effect->Add<AliveDuration>()->setDuration(2)`.
class AliveDuration : public Component {
 public:
  static void Describe(Type<AliveDuration>& type);

  AliveDuration* setDuration(float value) {
    duration = value;
    return this;
  }

  void OnFrame() override;

  float duration = 0;  // seconds left
};

}  // namespace Tessel

using Tessel::AliveDuration;

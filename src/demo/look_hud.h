#pragma once

#include "framework/engine_names.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

// Animates the interface of a showcase scene: the bar fills again and again, and buttons add gold.
class LookHud : public Component {
 public:
  Ref<engine::Image> bar;
  Ref<engine::Text> barText;
  Ref<engine::Text> goldText;
  int steps = 0;  // the bar shows "15/25" if this is 25, and percent if it is 0
  int gold = 1200;

  void Earn(int amount);

  void OnFrame() override;
  static void Describe(Type<LookHud>& type);
};

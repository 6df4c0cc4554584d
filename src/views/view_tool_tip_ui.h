#pragma once

#include <string_view>

#include "framework/engine_names.h"

namespace engine {
class Animator;
class Text;
}  // namespace engine

// A short message that floats up and disappears. Any number can be open.
class View_ToolTipUI : public Component {
 public:
  static void Describe(Type<View_ToolTipUI>& type);
  static void Open(std::string_view content);                // opens a new one on the top layer
  static void Open(std::string_view content, Vec3 subject);  // doesn't cover that point in the world

  void ShowToolTipText(std::string_view content);

  Ref<engine::Text> txt_Tooltip;
  Ref<engine::Animator> animator_Tooltip;

 private:
  static SceneObject* Create(std::string_view content);
};

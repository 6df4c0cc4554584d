#pragma once

#include <string>
#include <string_view>

#include "framework/engine_names.h"

namespace engine {
class Animator;
class Text;
}  // namespace engine

namespace Vela::Staff {

// The speech bubble over somebody's head, made when it is first needed.
class StaffTaskContent {
 public:
  static void ShowTaskContent(SceneObject* role, std::string_view text);
  static void HideTaskContent(SceneObject* role);
};

class StaffView_TaskText : public Component {
 public:
  void ShowContent(std::string_view text);
  void HideContent();  // hides the bubble after its closing animation
  void Hide();
  void PlayAni(std::string_view trigger);

  Ref<SceneObject> root;

  static void Describe(Type<StaffView_TaskText>& type);

 private:
  Ref<engine::Text> _text;
  Ref<engine::Animator> _ani;
  Routine Speak();

  RoutineHandle routine_hide, speech_;
  std::string lastAniName;
};

}  // namespace Vela::Staff

using Vela::Staff::StaffTaskContent;
using Vela::Staff::StaffView_TaskText;

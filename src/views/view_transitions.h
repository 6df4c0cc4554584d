#pragma once

#include <functional>

#include "framework/engine_names.h"

// The fade to black before a scene is left, and from black when the next one stands. It swallows touches
// meanwhile.
class View_Transitions : public Component {
 public:
  static void Describe(Type<View_Transitions>& type);
  static View_Transitions* Instance();  // opens it when there is none

  void ShowTranslateBlackUI(bool toBlack);  // holds its last picture
  void HideTranslateBlackUI() { translateBlackUI->SetActive(false); }
  void Delay(float seconds, std::function<void()> action);

  Ref<SceneObject> translateBlackUI;
  Ref<SceneObject> TouchMask;
};

#pragma once

#include <functional>

#include "framework/engine_names.h"

// The dark that closes round the hero before a scene is left, and opens round him when the next one stands.
// It swallows touches meanwhile.
class View_Transitions : public Component {
 public:
  static void Describe(Type<View_Transitions>& type);
  static View_Transitions* Instance();  // opens it when there is none

  void OnWake() override { middle_ = iris->LocalPosition(); }
  void OnLateFrame() override;
  void ShowTranslateBlackUI(bool toBlack);  // holds its last picture
  void HideTranslateBlackUI() { translateBlackUI->SetActive(false); }
  void Delay(float seconds, std::function<void()> action);

  Ref<SceneObject> translateBlackUI;
  Ref<SceneObject> iris;
  Ref<SceneObject> TouchMask;

 private:
  Routine KeepIrisOnHero();

  RoutineHandle keeping_;
  Vec3 middle_{};  // of the iris where no hero is seen
  int64_t turnedFrame_ = 0;
};

#pragma once

#include <functional>

#include "framework/engine_names.h"

// The transition between scenes. The screen goes dark around the player before a scene is left, and opens
// around the player in the next one. Meanwhile, touches are blocked.
class View_Transitions : public Component {
 public:
  static void Describe(Type<View_Transitions>& type);
  static View_Transitions* Instance();  // opens it if there is none

  void OnWake() override { middle_ = iris->LocalPosition(); }
  void OnLateFrame() override;
  void ShowTranslateBlackUI(bool toBlack);  // the clip stays on its last frame until hidden
  void HideTranslateBlackUI() { translateBlackUI->SetActive(false); }
  void Delay(float seconds, std::function<void()> action);

  Ref<SceneObject> translateBlackUI;
  Ref<SceneObject> iris;
  Ref<SceneObject> TouchMask;

 private:
  Routine KeepIrisOnHero();

  RoutineHandle keeping_;
  Vec3 middle_{};  // centre of the iris while the player isn't visible
  int64_t turnedFrame_ = 0;
};

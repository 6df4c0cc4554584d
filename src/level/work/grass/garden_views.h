// What the garden steps show beside the level's HUD.
#pragma once

#include "framework/engine_names.h"

namespace engine {
class EffectPlayer;
class Image;
}  // namespace engine

// The tool's charge, its warnings, and the hints that teach the hedge cutter.
class View_Common_Greenhold : public Component {
 public:
  static constexpr char kPath[] = "Assets/Game/UI/View_Common_Greenhold.prefab";

  void SetProgressBar(float value);
  void SH_RedHint(bool show);  // only while the switch is on
  void LowElectricityRedHintSwitch(bool on);
  void DoAni_FillFull();
  void DoAni_NoPower();  // for a second from now

  void ShowGuide1();
  void ShowGuide2();  // only takes the first away; the second comes once, as the work begins
  void HideGuide12();
  void ShowGuide3();
  void GuideEnd();

  Ref<SceneObject> obj_electricity;
  Ref<engine::Image> img_progressBar;
  Ref<engine::EffectPlayer> ani_redHint, ani_redHintOnce, ani_filledFull, ani_noPower;
  Ref<SceneObject> ui_noPower;
  Ref<SceneObject> btn_quickFinish;  // none: the level's HUD has the button
  Ref<SceneObject> guideHint1, guideHint2, guideHint3;

  static void Describe(Type<View_Common_Greenhold>& type);
  void OnWake() override;

 private:
  bool _lowElectricitySwitch = false;
  RoutineHandle _coro_NoPower;
};

// The button that takes the player's cutter off the hedge.
class View_Wall_Greenhold : public Component {
 public:
  static constexpr char kPath[] = "Assets/Game/UI/View_Wall_Greenhold.prefab";

  Ref<SceneObject> btn_back;

  static void Describe(Type<View_Wall_Greenhold>& type);
};

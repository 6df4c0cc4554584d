// Views that the garden steps add to the level's HUD.
#pragma once

#include "framework/engine_names.h"

namespace engine {
class EffectPlayer;
class Image;
}  // namespace engine

// The tool's charge, its warnings, and the hints that teach how to use the hedge cutter.
class View_Common_Greenhold : public Component {
 public:
  static constexpr char kPath[] = "Assets/Game/UI/View_Common_Greenhold.prefab";

  void SetProgressBar(float value);
  void SH_RedHint(bool show);  // only if LowElectricityRedHintSwitch is on
  void LowElectricityRedHintSwitch(bool on);
  void DoAni_FillFull();
  void DoAni_NoPower();  // plays for a second

  void ShowGuide1();
  void ShowGuide2();  // despite its name, only hides hint 1
  void HideGuide12();
  void ShowGuide3();
  void GuideEnd();

  Ref<SceneObject> obj_electricity;
  Ref<engine::Image> img_progressBar;
  Ref<engine::EffectPlayer> ani_redHint, ani_redHintOnce, ani_filledFull, ani_noPower;
  Ref<SceneObject> ui_noPower;
  Ref<SceneObject> btn_quickFinish;  // unused: the level's HUD has this button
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

#pragma once

#include "framework/engine_names.h"

class View_GoldAndDiamondUI;
namespace engine {
class Text;
}

// Two buttons in one place, of which one shows. Either toggles the setting.
struct SwitchBtn {
  Ref<SceneObject> switch_On, switch_Off;

  static void Describe(Type<SwitchBtn>& type);
};

// The settings, in a level and outside. A view includes Assets/Greenhold/base/Panel_Setting.prefab, which is
// hidden, and shows it; it hides itself.
class UI_Settings : public Component {
 public:
  SwitchBtn Music, Sound, Virbrate, FriendAI, PetAI, GuideArrow;
  Ref<SceneObject> FriendAILock, PetAILock, GuideArrowLock;
  Ref<SceneObject> friendCountsLater, petCountsLater;  // at work, beside what can be switched
  Ref<SceneObject> btn_close;
  Ref<engine::Text> app_version;
  Ref<SceneObject> btn_privacy1;  // its parent shows outside a level
  Ref<SceneObject> btn_exit;
  Ref<SceneObject> btn_privacy2;  // its parent shows in a level
  Ref<SceneObject> btn_feedback;  // with a FeedbackButton
  Ref<SceneObject> label_clickForFps;

  void init();

  void showMusic(bool on);
  void showSound(bool on);
  void showvirbrate(bool on);
  void showFriendAI(bool on);
  void showPetAI(bool on);
  void ShowGuideArrow(bool on);

  void musicOnOff();
  void soundOnOff();
  void virbrateOnOff();
  void friendAIOnOff();
  void petAIOnOff();
  void GuideArrowOnOff();

  void OpenPrivacy();
  void settingOff();
  void backToHomePage();  // leaves the level without its reward
  void ShowFps();

  static void Describe(Type<UI_Settings>& type);
  void OnStart() override { init(); }
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowSwitches();

  int _clickTimes = 0;
  Ref<View_GoldAndDiamondUI> coveredBar_;
};

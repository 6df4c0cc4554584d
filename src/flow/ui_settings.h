#pragma once

#include "framework/engine_names.h"

class View_GoldAndDiamondUI;
namespace engine {
class Text;
}

// Two buttons at the same position, of which one is visible. Both toggle the setting.
struct SwitchBtn {
  Ref<SceneObject> switch_On, switch_Off;

  static void Describe(Type<SwitchBtn>& type);
};

// The settings panel, in a level and outside. It is a hidden part of several views, included from
// Assets/Greenhold/base/Panel_Setting.prefab. A view shows it, and its close button hides it again.
class UI_Settings : public Component {
 public:
  SwitchBtn Music, Sound, Virbrate, FriendAI, PetAI, GuideArrow;
  Ref<SceneObject> FriendAILock, PetAILock, GuideArrowLock;
  Ref<SceneObject> friendCountsLater, petCountsLater;  // shown at work: "changes apply from the next day"
  Ref<SceneObject> btn_close;
  Ref<engine::Text> app_version;
  Ref<SceneObject> btn_privacy1;  // its parent is visible outside a level
  Ref<SceneObject> btn_exit;
  Ref<SceneObject> btn_privacy2;  // its parent is visible in a level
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

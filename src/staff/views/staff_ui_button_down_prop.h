#pragma once

#include <string_view>

#include "framework/engine_names.h"
#include "staff/views/hud_hold.h"

namespace engine {
class Animator;
class Text;
}  // namespace engine
class World_StepUI;

// The bottom row of the house's HUD: the Play button with the day, between the wardrobe and the task book.
class StaffUI_ButtonDownProp : public Component {
 public:
  Ref<SceneObject> btnPlay, btnSkin;
  Ref<SceneObject> btnTaskAchieveRoot, btnTaskAchieve;
  // These replace btnTaskAchieveRoot and btnTaskAchieve while the task is to buy a new house.
  Ref<SceneObject> btnTaskAchieveRoot_boughtHouse, btnTaskAchieve_boughtHouse;

  // The money buff sets and shows these itself. To show a label, it activates the label's parent.
  Ref<engine::Text> txt_gameGlobalBuff_multiBenifitMoneyCountdown;
  Ref<engine::Text> txt_gameGlobalBuff_multiBenifitMoneyMultipier;
  Ref<SceneObject> objPs_btnEnterFlyTobtnDay, objAni_BtnDay;

  void Init();
  void Show();
  void Hide();
  // In the wardrobe's story, `appear` animates the button and ends the story.
  void RefreshSkinBtn(bool appear);
  void RefreshTaskAchieveBtn(Component* sender = nullptr, int taskId = 0);
  Routine DelayShowSkinManualReward();

  bool IsLeaving() const { return leaving_.IsHeld(); }  // Play has been tapped

  void OnClickGamePlay();
  void OnClickSkin();
  void OnClickTaskAchieve();
  void OnClickPhoto();

  static void Describe(Type<StaffUI_ButtonDownProp>& type);
  void OnDestroy() override;

 private:
  void ShowEquipCount(int count);
  void RefreshTaskDot(bool completed);
  void PlayTaskDot(std::string_view trigger);

  Ref<World_StepUI> _stepUI;
  Ref<engine::Text> _txtLevel;
  Ref<engine::Text> _txtEquipCount;  // its parent is activated to show it
  Ref<SceneObject> _skinManualReward;
  Ref<engine::Animator> _skinBtnAni, _taskAchieveBtnAni, _taskAchieveBtnAni_boughtHouse;
  std::string_view lastTaskAchieveDotTrigger;
  HudHold leaving_;  // from Play until the scene ends
};

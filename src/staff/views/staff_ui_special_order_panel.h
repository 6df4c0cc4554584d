#pragma once

#include "state/tables/settings.h"
#include "views/view_base_button_ads.h"

class StaffUI_AchieveTaskRewardNode;

// Shows a special order: a letter from the dinosaur park that offers a job and its reward. After an order,
// the panel first shows the result. The next order is free once the waiting time is over.
class StaffUI_SpecialOrderPanel : public ViewBase_ButtonAdsTest {
 public:
  const 特殊关卡广告配置& Config() const { return *config; }

  void Init();
  void ShowGiftInfo();
  void InitStartPanel() { ShowGiftInfo(); }
  void InitCountdownPanel();

  std::function<void()> SoldGoods() override;  // skips the wait for the next order
  void Function_GetReward() override;          // starts the order
  void Function_CloseView() override;

  Ref<engine::Text> mission_title, mission_detail, mission_time;
  Ref<engine::Image> mission_icon, mission_bg;
  Ref<SceneObject> mission_reward;  // the gold's slot, then one for each gift
  Ref<SceneObject> timeStamp_obj;
  Ref<engine::Text> timeStamp_text;
  Ref<engine::Animator> aniPopup;
  Ref<SceneObject> objFinish;
  Ref<engine::Text> objUnlockText;

  static void Describe(Type<StaffUI_SpecialOrderPanel>& type);
  void OnEnable() override;

 private:
  void ShowLogo(std::string_view levelName);
  void ShowStartButton(bool show);
  void AllowClosing(bool allow);
  void StartGame();
  Routine CountDown();
  Routine ShowResult();

  std::shared_ptr<特殊关卡广告配置> config =
      std::make_shared<特殊关卡广告配置>();  // default if the file is missing
  std::vector<Ref<StaffUI_AchieveTaskRewardNode>> slots_;
  std::string logo_;  // the logo requested last
  RoutineHandle countdown_;
};

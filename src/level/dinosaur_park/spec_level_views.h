// The three windows of a special order. They pause all roles.
#pragma once

#include "views/view_base_button_ads.h"

// Three pages of tips before the clock starts.
class View_SpecLevel_GameplayTips : public Component {
 public:
  void CheckPoint();
  void CheckImageAndDesc();
  void ClickBtn();

  Ref<SceneObject> btn_next;
  Ref<engine::Image> img_icon;
  Ref<engine::Text> txt_desc;
  Ref<SceneObject> pointContainerTs;  // a dot for each page; the dot's first child marks the current page

  static void Describe(Type<View_SpecLevel_GameplayTips>& type);
  void OnStart() override;

 private:
  int _pointIdx = 0;
};

// Opens when the time is up, and shows what more time could still win.
class View_SpecLevel_TimeOut2 : public ViewBase_ButtonAdsTest {
 public:
  void ShowGiftInfo();
  std::function<void()> SoldGoods() override;  // the returned function adds time
  void Function_GetReward() override;
  void Function_GetReward_NoThanks() override;

  Ref<SceneObject> btn_diamond2;  // for a price in coins, which is never offered at present
  Ref<engine::Text> txt_diamond2;
  Ref<SceneObject> rewardContainerTs;
  Ref<engine::Text> txt_addSecond;

  static void Describe(Type<View_SpecLevel_TimeOut2>& type);
  void OnWake() override;
  void OnEnable() override;
};

// When it opens, it pays the gold and the gifts that were won. If no gift was won, the player may try again.
class View_SpecLevel_Finished : public ViewBase_ButtonAdsTest {
 public:
  struct GiftData {
    int giftId, giftNum;
  };

  static void Open();

  std::vector<GiftData> CheckRewardInfo(int getGiftNum);  // also shows the gifts
  void RefreshData_TempToReal();
  void ClickBtnRetry();
  std::function<void()> SoldGoods() override;  // the returned function pays the order's gold twice more
  void Function_GetReward() override;
  void Function_GetReward_NoThanks() override;

  Ref<SceneObject> btn_retry;
  Ref<SceneObject> rewardContainerTs;
  Ref<engine::Text> LevelReward_Text;
  Ref<engine::Text> title;
  Ref<SceneObject> farewell;

  static void Describe(Type<View_SpecLevel_Finished>& type);
  void OnWake() override;
  void OnEnable() override;

 private:
  void Leave();
  Routine AddGoldAndGameEnd();
  static Routine CORO_RetryCurrentLevel();

  int _getGold = 0;
  float _rewardRate = 1;
  bool isAnswered_ = false;  // true once retried, declined or paid for; then the other buttons do nothing
};

#pragma once

#include "sdk/ga_wrap.h"
#include "views/view_base_button_ads.h"

// The result of a day. It settles the level when it wakes, offers a multiple of the wages, and leads home.
class View_CompletedUI : public ViewBase_ButtonAdsTest {
 public:
  Ref<engine::Text> LevelReward_Text;
  Ref<engine::Text> rateText;  // the multiple, at the button's corner
  Ref<SceneObject> freeNote;   // shown instead of "no thanks" if the offer is free
  Ref<SceneObject> farewell;   // shown once the player has answered the offer

  void Completed(float rate);  // 1 for the plain reward; only the first call counts

  std::function<void()> SoldGoods() override;  // the returned function pays the gold beyond the wages
  void Function_GetReward() override;
  void Function_GetReward_NoThanks() override;

  static void ReportSkills(GAItemType where);  // the skills bought and used in this level

  static void Describe(Type<View_CompletedUI>& type);
  void OnWake() override;
  void OnEnable() override;

 private:
  int RewardAt(float rate) const { return CeilToInt(static_cast<float>(_currLvSettleReward) * rate); }
  void ShowReward(int amount);
  Routine CountUpAndLeave(int end);

  int _currLvSettleReward = 0;
  float _rewardRate = 1;
  bool isCompleted_ = false;
};

#pragma once

#include "views/payment.h"

namespace engine {
class Animator;
class Button;
class Image;
class Text;
}  // namespace engine

// The base of every view that hands out a reward through one button: for free, for house coins, for coupons
// or for an advert. The button is Assets/Greenhold/base/RewardButton.prefab.
//
// In OnEnable, a view sets the label and the offer, then calls the base's OnEnable. It also overrides the
// hooks: SoldGoods provides the reward, and Function_GetReward shows it, unless the view has closed.
class ViewBase_ButtonAdsTest : public Component {
 public:
  using ButtonConditionType = Payment::Price;

  // From the view's file. The last three may be null.

  bool bool_ButtonAnimation = true;
  Ref<SceneObject> button_RootTs;
  std::string string_TextContent = "免费";  // the button's label, unless the price is in coins
  Ref<SceneObject> button_NoThanks;
  Ref<SceneObject> close_Mask;
  Ref<SceneObject> close_Button;

  // The offer. A view sets bool_FreeGet, or bool_CoinsConsume and the price in coins. Otherwise the base asks
  // for coupons if the player has enough, or else for an advert.

  ButtonConditionType buttonConditionType = ButtonConditionType::免费;
  bool bool_FreeGet = false;
  bool bool_CoinsConsume = false;
  bool bool_AdsCouponsConsume = false;
  bool bool_Ads = false;
  bool isNeedRefreshAd = true;
  uint64_t number_CurrentPrice_AdsCoupons = 0;
  uint64_t number_CurrentPrice_Coins = 0;
  std::string string_RVName;

  // The button's parts, found in OnWake. Each kind of price has its own part, such as Obj_FreeGet.

  Ref<SceneObject> Obj_FreeGet, Obj_AdsCouponsConsume, Obj_Ads, Obj_AdsLoading, Obj_CoinsConsume;
  Ref<SceneObject> Obj_GreyBG;  // only ShowOffer shows and hides it
  Ref<engine::Button> currentButton;
  Ref<engine::Animator> currentAnimator;
  Ref<engine::Image> Image_CoinsBG, Image_AdsCoupon, Image_Ads;
  Ref<engine::Text> txt_FreeGet, txt_Ads, txt_AdsCouponsConsume, txt_CoinsConsume;
  Ref<engine::Text> txt_AdsCouponsConsume_Price, txt_CoinsConsume_Price;

  void SetButtonCondition(ButtonConditionType mode);  // doesn't hide the part for the previous price
  // Shows only the button's part for this price, in grey unless `usable`. For offers that change while the
  // view is open.
  void ShowOffer(ButtonConditionType mode, bool usable);
  void PlayButtonAnimation();
  void AdLoadCbk(bool loaded);
  void HideAdsViewUI();  // hides the button's parent and the no-thanks button

  // Returns a function that gives the goods as they are at the moment of the tap. It runs once they are paid
  // for, perhaps after this view is gone. Return an empty one if nothing is on offer; then nothing is
  // charged.
  virtual std::function<void()> SoldGoods() {
    return [] {};
  }
  virtual void Function_GetReward() {}
  virtual void Function_GetReward_NoThanks() {}
  virtual void Function_CloseView() {}
  // Called when the player has watched an advert, but the view was closed meanwhile. It may be open again.
  virtual void Function_PaidSince() {}
  virtual void Function_Extra() {}  // called after a payment in coins, just before Function_GetReward

  static void Describe(Type<ViewBase_ButtonAdsTest>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  void RenewOffer();  // call it if the offer changes while the view is open

 private:
  void MakeOffer();
  void WithdrawOffer();
  void ChooseMode();
  void Dress();
  void AttachClick();
  void DetachClick();
  void Buy();
  void ShowOutcome(const Payment& payment);
  void Decline();
  Routine ShowNoThanks();

  RoutineHandle routine_ShowNoThanks;
  float _delayTime = 0.5f;
  std::shared_ptr<Payment> payment_;  // the last one begun for this offer
  int openings_ = 0;
  bool isAnswered_ = false;  // an offer that can be declined is only answered once
  int rewardToken_ = 0, noThanksToken_ = 0, maskToken_ = 0, closeToken_ = 0;
};

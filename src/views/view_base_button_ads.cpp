/*
 * Runs a button that gives a reward for free, for coupons, for coins or for an advert. OnEnable
 * makes an offer: it reads the prices, chooses a mode, shows the matching face and adds the
 * listeners, which OnDisable removes. A tap leads through Buy to Payment::Begin, and the outcome
 * comes back to ShowOutcome, or to Function_PaidSince if the view has closed since. Two members
 * guard this path: openings_ identifies the showing that a payment belongs to, and isAnswered_
 * blocks further answers.
 */
#include "views/view_base_button_ads.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/mesh/palette.h"
#include "framework/vela/tools.h"
#include "state/ad_manager.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"
#include "views/view_tool_tip_ui.h"

using engine::Image;
using engine::Text;
using enum ViewBase_ButtonAdsTest::ButtonConditionType;

namespace {

constexpr Color kAffordable{1, 1, 1};
constexpr Color kUnaffordable{1, 0, 0};
constexpr float kLabelOutline = 34;
constexpr float kUnusableAlpha = 0.5f;

Text* LabelOf(Ref<SceneObject> face) { return face->NeedChild("txt_common")->NeedInChildren<Text>(true); }
// The coin face uses the same child name for its icon as the coupon face.
Text* PriceOf(Ref<SceneObject> face) { return LabelOf(face->NeedChild("icon_video_voucher")); }

Image* IconOf(Ref<SceneObject> parent, std::string_view name) {
  const SceneObject* icon = parent->FindChild(name);
  return icon ? icon->Get<Image>() : nullptr;
}

}  // namespace

void ViewBase_ButtonAdsTest::Describe(Type<ViewBase_ButtonAdsTest>& type) {
  using View = ViewBase_ButtonAdsTest;
  type.Fields<&View::bool_ButtonAnimation, &View::button_RootTs, &View::string_TextContent,
              &View::button_NoThanks, &View::close_Mask, &View::close_Button>();
}
DESCRIBED(ViewBase_ButtonAdsTest);

void ViewBase_ButtonAdsTest::OnWake() {
  currentButton = button_RootTs->Get<engine::Button>();
  currentAnimator = button_RootTs->Get<engine::Animator>();

  // The faces are found by path, so renaming a node in the prefab breaks these lookups.
  Obj_FreeGet = button_RootTs->FindChild("获得奖励/免费");
  Obj_AdsCouponsConsume = button_RootTs->FindChild("获得奖励/广告券");
  Obj_Ads = button_RootTs->FindChild("获得奖励/广告");
  Obj_AdsLoading = button_RootTs->FindChild("等待/广告加载");
  Obj_CoinsConsume = button_RootTs->FindChild("获得奖励/代币");
  Obj_GreyBG = button_RootTs->FindChild("灰态");

  txt_FreeGet = LabelOf(&*Obj_FreeGet);
  txt_Ads = LabelOf(&*Obj_Ads);
  txt_AdsCouponsConsume = LabelOf(&*Obj_AdsCouponsConsume);
  txt_CoinsConsume = LabelOf(&*Obj_CoinsConsume);
  txt_AdsCouponsConsume_Price = PriceOf(Obj_AdsCouponsConsume);
  txt_CoinsConsume_Price = PriceOf(Obj_CoinsConsume);

  Image_Ads = IconOf(Obj_Ads->NeedChild("txt_common"), "icon_video");
  Image_AdsCoupon = IconOf(Obj_AdsCouponsConsume, "icon_video_voucher");
  Image_CoinsBG = IconOf(Obj_CoinsConsume, "icon_video_voucher");
}

void ViewBase_ButtonAdsTest::OnEnable() {
  // Counted on opening and on closing, so an old payment never matches a later showing. If it
  // began at 5, closing makes 6 and opening again makes 7.
  ++openings_;
  isAnswered_ = false;
  MakeOffer();
}

void ViewBase_ButtonAdsTest::OnDisable() {
  ++openings_;
  WithdrawOffer();
}

// The offer

void ViewBase_ButtonAdsTest::MakeOffer() {
  // The next tap then starts a new payment. An advert that is still running keeps the old one
  // alive.
  payment_ = nullptr;
  number_CurrentPrice_AdsCoupons = NewConfig::data_rvNameConfig().AdCoupon_Price;
  _delayTime = NewConfig::data_rvNameConfig().noThanksDelayTime;
  bool_AdsCouponsConsume = GameData::isAdCouponOn;
  // Coupons replace adverts: while they are on, the advert mode isn't chosen here.
  bool_Ads = !bool_AdsCouponsConsume;
  ChooseMode();

  // Dress only switches a face on, so all of them must be off first.
  for (const Ref<SceneObject> face :
       {Obj_FreeGet, Obj_AdsCouponsConsume, Obj_Ads, Obj_AdsLoading, Obj_CoinsConsume}) {
    face->SetActive(false);
  }
  Dress();
  AttachClick();
  noThanksToken_ = Tools::AddButtonEvent(button_NoThanks, [this] { Decline(); });
  maskToken_ = Tools::AddButtonEvent(close_Mask, [this] { Function_CloseView(); });
  closeToken_ = Tools::AddButtonEvent(close_Button, [this] { Function_CloseView(); });
}

void ViewBase_ButtonAdsTest::WithdrawOffer() {
  DetachClick();
  Tools::RemoveButtonEvent(button_NoThanks, noThanksToken_);
  Tools::RemoveButtonEvent(close_Mask, maskToken_);
  Tools::RemoveButtonEvent(close_Button, closeToken_);
  routine_ShowNoThanks.Stop();
  // The handler is shared and its callback holds a plain pointer to this view, so it must not stay
  // registered after closing.
  AdManager::AdLoadHandler->Remove(this);
}

void ViewBase_ButtonAdsTest::RenewOffer() {
  WithdrawOffer();
  MakeOffer();
}

void ViewBase_ButtonAdsTest::ChooseMode() {
  // Free comes before coins, and both come before coupons and adverts. These two modes return
  // early, so they neither listen for loaded adverts nor delay the refusal button.
  if (bool_FreeGet || bool_CoinsConsume) {
    buttonConditionType = bool_FreeGet ? 免费 : 代币;
    return;
  }
  buttonConditionType = bool_AdsCouponsConsume ? 广告券 : 广告;
  if (bool_Ads) AdManager::AdLoadHandler->Add(this, [this](bool loaded) { AdLoadCbk(loaded); });
  if (button_NoThanks) routine_ShowNoThanks = StartRoutine(ShowNoThanks());
}

Routine ViewBase_ButtonAdsTest::ShowNoThanks() {
  button_NoThanks->SetActive(false);
  co_await Seconds(_delayTime);
  button_NoThanks->SetActive(true);
}

void ViewBase_ButtonAdsTest::Dress() {
  switch (buttonConditionType) {
    case 免费:
      Obj_FreeGet->SetActive(true);
      break;
    case 广告券:
      Obj_AdsCouponsConsume->SetActive(true);
      // The colour is only a hint. A tap on a red price still reaches Payment, which refuses it.
      txt_AdsCouponsConsume_Price->SetColour(
          GameData::AdCouponEnough(number_CurrentPrice_AdsCoupons) ? kAffordable : kUnaffordable);
      break;
    // Until an advert is ready the loading face stands in, and AdLoadCbk swaps the two later.
    case 广告:
      (AdManager::IsRewardReady ? Obj_Ads : Obj_AdsLoading)->SetActive(true);
      break;
    case 代币:
      Obj_CoinsConsume->SetActive(true);
      txt_CoinsConsume_Price->SetColour(
          Msg_StaffToGreenhold::CoinsIsEnough(number_CurrentPrice_Coins) ? kAffordable : kUnaffordable);
      break;
  }
  // The coin label isn't in this list, so it keeps its own text.
  for (const Ref<Text> label : {txt_FreeGet, txt_Ads, txt_AdsCouponsConsume})
    label->SetText(string_TextContent);
  txt_AdsCouponsConsume_Price->SetText(Concat(number_CurrentPrice_AdsCoupons));
  txt_CoinsConsume_Price->SetText(Concat(number_CurrentPrice_Coins));
  // Comes last because it picks the animation from the faces that are now active.
  PlayButtonAnimation();
}

void ViewBase_ButtonAdsTest::PlayButtonAnimation() {
  const auto shows = [](Ref<SceneObject> face) { return face->IsActiveSelf(); };
  if (!bool_ButtonAnimation || shows(Obj_AdsLoading) || shows(Obj_GreyBG)) {
    Tools::PlayTriggerAni(currentAnimator, "normal");
  } else if (shows(Obj_FreeGet) || shows(Obj_AdsCouponsConsume) || shows(Obj_Ads) ||
             shows(Obj_CoinsConsume)) {
    Tools::PlayTriggerAni(currentAnimator, "showFX");
  }
}

// Doesn't hide the face of the previous mode; a caller that changes the mode must do that first,
// as ShowOffer does.
void ViewBase_ButtonAdsTest::SetButtonCondition(ButtonConditionType mode) {
  buttonConditionType = mode;
  Dress();
  AttachClick();
}

void ViewBase_ButtonAdsTest::ShowOffer(ButtonConditionType mode, bool usable) {
  for (const Ref<SceneObject> face : {Obj_FreeGet, Obj_AdsCouponsConsume, Obj_Ads, Obj_CoinsConsume}) {
    face->SetActive(false);
    face->Need<Image>()->SetEnabled(usable);  // only the yellow background; label and price stay
    Text* label = LabelOf(face);
    label->SetColour(engine::PaletteColour(usable ? "white" : "quietText").value());
    label->SetOutline(engine::PaletteColour("buttonText").value(), usable ? kLabelOutline : 0);
  }
  for (const Ref<Image> icon : {Image_Ads, Image_AdsCoupon, Image_CoinsBG})
    icon->SetColour(icon->Colour().WithAlpha(usable ? 1 : kUnusableAlpha));
  Obj_AdsLoading->SetActive(false);
  Obj_GreyBG->SetActive(!usable);
  Obj_GreyBG->SetIndex(0);
  Obj_GreyBG->NeedInChildren<Text>(true)->SetText("");
  // Called after the grey background is set, because the choice of animation depends on it.
  SetButtonCondition(mode);
  currentButton->SetTransition(engine::Button::Transition::None);  // Obj_GreyBG already makes it grey
  // Must follow SetButtonCondition, which may have switched on the loading face. While that shows,
  // even a usable offer can't be tapped.
  currentButton->SetInteractable(usable && !Obj_AdsLoading->IsActiveSelf());
}

void ViewBase_ButtonAdsTest::AdLoadCbk(bool loaded) {
  if (!isNeedRefreshAd) return;
  Log("loadAdSuccess拉取广告状态 : ", loaded);
  buttonConditionType = 广告;
  if (loaded) {
    // AttachClick removes the old listener first, so repeated reports of a loaded advert don't add
    // up.
    AttachClick();
  } else {
    DetachClick();
  }
  Obj_AdsLoading->SetActive(!loaded);
  Obj_Ads->SetActive(loaded);
  PlayButtonAnimation();
}

void ViewBase_ButtonAdsTest::HideAdsViewUI() {
  // Hides the button's parent and not necessarily this object, so the delayed refusal button has
  // to be stopped by hand or it would appear later.
  button_RootTs->Parent()->SetActive(false);
  routine_ShowNoThanks.Stop();
  if (button_NoThanks) button_NoThanks->SetActive(false);
}

// The player's answer

void ViewBase_ButtonAdsTest::AttachClick() {
  // Several paths attach the click during one offer. Without this, one tap would call Buy more
  // than once.
  DetachClick();
  rewardToken_ = Tools::AddButtonEvent(button_RootTs, [this] { Buy(); });
}

void ViewBase_ButtonAdsTest::DetachClick() {
  Tools::RemoveButtonEvent(button_RootTs, std::exchange(rewardToken_, 0));
}

void ViewBase_ButtonAdsTest::Buy() {
  if (isAnswered_) return;
  if (buttonConditionType == 广告)
    FeedBackManager::Instance()->ClickBtn();  // for other prices, most views do this in Function_GetReward

  std::function<void()> goods = SoldGoods();
  // An empty function means there is nothing to sell, so no price is charged.
  if (!goods) return;
  // If the player taps again while an advert is loading, this changes the open payment instead of adding a
  // second one.
  if (!payment_ || payment_->outcome != Payment::Outcome::Open) payment_ = std::make_shared<Payment>();
  payment_->price = buttonConditionType;
  // Free goods and adverts also get the coupon price here, but Payment::Begin ignores the amount
  // for them.
  payment_->amount = payment_->price == 代币 ? number_CurrentPrice_Coins : number_CurrentPrice_AdsCoupons;
  payment_->advert = string_RVName;
  payment_->giveGoods = std::move(goods);
  // The callback can outlive the view, so it holds a Ref to test and remembers the showing in
  // which the player tapped.
  payment_->show = [self = Ref(this), opening = openings_](const Payment& payment) {
    if (!self) return;
    if (self->openings_ == opening) return self->ShowOutcome(payment);
    // A refusal that arrives after closing is dropped. A paid one has already given its goods in
    // Settle, so only the view's reaction is left.
    if (payment.outcome == Payment::Outcome::Paid) self->Function_PaidSince();
  };
  Payment::Begin(std::shared_ptr(payment_));  // a copy, as a new offer may reset payment_ during the call
}

void ViewBase_ButtonAdsTest::ShowOutcome(const Payment& payment) {
  const bool isPaid = payment.outcome == Payment::Outcome::Paid;
  if (payment.price == 广告券) txt_AdsCouponsConsume_Price->SetColour(isPaid ? kAffordable : kUnaffordable);
  if (payment.price == 代币 && !isPaid) {
    Function_CloseView();
    View_ToolTipUI::Open("金币不足！");
  }
  if (!isPaid || isAnswered_) return;
  // Only a view with a refusal button closes the question after one payment. Without that button,
  // a further tap starts a new payment and can buy again.
  if (button_NoThanks) isAnswered_ = true;
  if (payment.price == 代币) {
    txt_CoinsConsume_Price->SetColour(kAffordable);
    Function_Extra();
  }
  Function_GetReward();
}

void ViewBase_ButtonAdsTest::Decline() {
  // Tests and marks in one step, so repeated taps decline once. If an advert pays afterwards, its
  // goods are still given, but ShowOutcome skips Function_GetReward.
  if (std::exchange(isAnswered_, true)) return;
  Function_GetReward_NoThanks();
}

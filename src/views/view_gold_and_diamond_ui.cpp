/*
 * Runs the shared bar of currency counters and lays it out for the current scene. A counter other
 * than gold needs both its alpha and its active flag to be seen: ShowCurrency sets the alpha by
 * whether the currency is unlocked, while RefreshObjShow switches the coupons by scene. The layout
 * methods move counters relative to where they stand and remember what they applied, so one shift
 * can be undone without disturbing the others.
 */
#include "views/view_gold_and_diamond_ui.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/canvas.h"
#include "engine/interface/text.h"
#include "engine/particles/particle_emitter.h"
#include "engine/scene/scenes.h"
#include "framework/const_strings.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"

namespace {

constexpr char kPath[] = "Assets/Game/UI/View_GoldAndDiamond.prefab";
constexpr float kFlySeconds = 1;
constexpr float kRowPitch = 116;
constexpr float kLabelRoom = 10;
// Shifts from the column to the row. The coupons rise by 244, which is the coins' 128 plus one
// kRowPitch of 116, so two counters one row apart end up level.
constexpr Vec3 kCoinsToRow{-312, 128, 0}, kCouponsToRow{-576, 244, 0};

PerRun<Ref<View_GoldAndDiamondUI>> _instance;

}  // namespace

void View_GoldAndDiamondUI::Describe(Type<View_GoldAndDiamondUI>& type) {
  using Bar = View_GoldAndDiamondUI;
  type.Fields<&Bar::goldRoot, &Bar::gold, &Bar::gold_Obj, &Bar::gold_greenIcon, &Bar::todaysPay,
              &Bar::received, &Bar::effect_goldFly, &Bar::txt_gameGlobalBuff_multiBenifitMoney_multiplier,
              &Bar::effect_gameGlobalBuff_multiBenifitMoney, &Bar::diamondRoot, &Bar::diamond,
              &Bar::diamond_greenIcon, &Bar::effect_diamondFly, &Bar::coinsRoot, &Bar::coins, &Bar::coins_Obj,
              &Bar::effect_coinsFly, &Bar::adCouponRoot, &Bar::adCoupon, &Bar::adCoupon_Obj,
              &Bar::adCoupon_greenIcon, &Bar::effect_adCouponFly>();
}
DESCRIBED(View_GoldAndDiamondUI);

View_GoldAndDiamondUI* View_GoldAndDiamondUI::Instance() {
  if (*_instance) return *_instance;
  UI::addView(kPath, UI::Layer::top);
  _instance = UI::getView<View_GoldAndDiamondUI>();
  SceneObject* view = (*_instance)->Object();
  // With 5 siblings, this is index 3. View_Transitions moves itself to the last index, here 4,
  // whenever it starts.
  view->SetIndex(view->Parent()->ChildCount() - 2);  // behind the transition, if that is open
  (*_instance)->HideOnce();
  return *_instance;
}

void View_GoldAndDiamondUI::Init() {
  // Stops gains that are still flying here, because the saved balance already includes them.
  StopAllRoutines();
  // Routines started on a counter belong to that counter, so stopping the bar's own isn't enough.
  for (engine::Text* counter : {&*gold, &*coins, &*adCoupon, &*diamond}) counter->StopAllRoutines();
  CurrencyTools::Init();
  CurrencyTools::RefreshGold(gold);
  CurrencyTools::RefreshCoins(coins);
  CurrencyTools::RefreshAdCoupon(adCoupon);
  ShowCurrency();
  // RefreshObjShow then raises this to 1, whatever count the previous scene left.
  RefreshShowCount = 0;
  RefreshObjShow(true);
  // PlayGoldFly switches its effect off only after a wait, and StopAllRoutines above may have
  // ended it before that.
  for (const Ref<SceneObject>& effect :
       {effect_goldFly, effect_diamondFly, effect_coinsFly, effect_adCouponFly}) {
    effect->SetActive(false);
  }
}

// Works through the alpha, so that the object stays active and its routines go on. Touches need
// their own switch, because an invisible group could still catch them.
void View_GoldAndDiamondUI::SetCovered(bool covered) {
  engine::CanvasGroup* group = Object()->GetOrAdd<engine::CanvasGroup>();
  group->SetAlpha(covered ? 0 : 1);
  group->SetCatchesTouches(!covered);
}

void View_GoldAndDiamondUI::SetInRow(bool inRow) {
  // The shifts below are relative, so repeating one would move the counters twice.
  if (inRow == isInRow_) return;
  isInRow_ = inRow;
  const float sign = inRow ? 1 : -1;
  coins_Obj->SetLocalPosition(coins_Obj->LocalPosition() + kCoinsToRow * sign);
  adCoupon_Obj->SetLocalPosition(adCoupon_Obj->LocalPosition() + kCouponsToRow * sign);
  diamondRoot->Object()->SetActive(!inRow);
  MakeRoomForLabel();
  effect_gameGlobalBuff_multiBenifitMoney->GetOrAdd<engine::CanvasGroup>()->SetAlpha(inRow ? 0 : 1);
}

void View_GoldAndDiamondUI::MakeRoomForLabel() {
  const bool inLevel = engine::ActiveSceneName() == ConstSceneName::GameScene;
  const float room = inLevel && !isInRow_ ? kLabelRoom : 0;
  // Moves by the change in room only. On entering a level, 0 - 10 lowers the counters by 10; on
  // leaving it, or in the row, 10 - 0 raises them again.
  const Vec3 shift = kUp * (labelRoom_ - room);
  for (SceneObject* counter : {coins_Obj.Get(), adCoupon_Obj.Get(), diamondRoot->Object()})
    counter->SetLocalPosition(counter->LocalPosition() + shift);
  labelRoom_ = room;
}

void View_GoldAndDiamondUI::ShowCurrency() {
  ShowCurrency_Coin();
  ShowCurrency(diamondRoot, GameData::IsHavingDiamond());
  ShowCurrency_AdCoupon();
}

void View_GoldAndDiamondUI::ShowCurrency_Coin() {
  ShowCurrency(coinsRoot, Msg_StaffToGreenhold::IsHavingCoins());
}

void View_GoldAndDiamondUI::ShowCurrency_AdCoupon() {
  ShowCurrency(adCouponRoot, GameData::IsHavingAdCoupon());
}

void View_GoldAndDiamondUI::ShowCurrency(const Ref<engine::CanvasGroup>& group, bool unlocked) {
  // The alpha still holds the previous state here, so the animation plays only when a hidden
  // counter appears, not at each refresh.
  if (unlocked && group->Alpha() == 0) Tools::PlayTriggerAni(group->Get<engine::Animator>(), "show");
  group->SetAlpha(unlocked ? 1 : 0);
  CloseUpDiamonds();
}

// Moves the diamond counter up to close the gap that hidden counters leave above it.
void View_GoldAndDiamondUI::CloseUpDiamonds() {
  const auto shows = [](const Ref<engine::CanvasGroup>& counter) {
    return counter->Alpha() > 0 && counter->Object()->IsActiveSelf();
  };
  // The coupons are the row just above the diamonds. If they show, the rise is 0; if only the
  // coins show, it is 116; if neither does, 232.
  const float rise = shows(adCouponRoot) ? 0 : shows(coinsRoot) ? kRowPitch : 2 * kRowPitch;
  SceneObject* diamonds = diamondRoot->Object();
  diamonds->SetLocalPosition(diamonds->LocalPosition() + kUp * (rise - diamondRise_));
  diamondRise_ = rise;
}

void View_GoldAndDiamondUI::ShowAdCouponActive(bool active) {
  adCouponRoot->Object()->SetActive(active);
  CloseUpDiamonds();
}

void View_GoldAndDiamondUI::RefreshObjShow(bool needShow) {
  RefreshShowCount += needShow ? 1 : -1;
  Log("RefreshShowCount: ", RefreshShowCount);
  for (const Ref<SceneObject>& icon : {gold_greenIcon, diamond_greenIcon, adCoupon_greenIcon})
    icon->SetActive(false);

  const bool inLevel = engine::ActiveSceneName() == ConstSceneName::GameScene;
  ShowAdCouponActive(!inLevel);
  MakeRoomForLabel();
  if (!inLevel) todaysPay->SetActive(false);
  received->SetActive(false);
  // Outside levels, the counters keep their tap handlers while the count is above 0. After Init it
  // is 1, so one call with false brings it to 0 and removes them. In a level they are removed at
  // any count.
  if (!inLevel && RefreshShowCount > 0) return;
  for (SceneObject* area : {gold_Obj, coins_Obj, adCoupon_Obj}) Tools::RemoveAllButtonEvent(area);
}

void View_GoldAndDiamondUI::CountReceived() {
  CurrencyTools::targetGoldCount = 0;
  CurrencyTools::RefreshGold(gold);
  todaysPay->SetActive(false);
  received->SetActive(true);
}

void View_GoldAndDiamondUI::HideOnce() {
  txt_gameGlobalBuff_multiBenifitMoney_multiplier->Object()->SetActive(false);
  effect_gameGlobalBuff_multiBenifitMoney->SetActive(false);
}

void View_GoldAndDiamondUI::GoldFly(uint64_t amount) { StartRoutine(PlayGoldFly(amount)); }

// If Init stops this during the wait, neither the sound nor the change of text follows.
Routine View_GoldAndDiamondUI::PlayGoldFly(uint64_t amount) {
  effect_goldFly->SetActive(true);
  effect_goldFly->Need<engine::ParticleEmitter>()->Play();
  co_await Seconds(kFlySeconds);
  effect_goldFly->SetActive(false);  // or it would burst again whenever the bar is shown
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().钞票增加);
  if (amount != 0) gold->SetText(Concat(amount));
}

/*
 * Offers one trade of currencies and carries it out on a tap. Create opens the window and hands
 * the offer to Init, which shows it and binds it to the button. OnClickExchange then closes the
 * window, checks the balance again, lets Pay take the cost and Store save the reward, and ends
 * with the effect that brings the reward to its counter. The flag isReallyCost travels along this
 * path and decides whether the saved balances change too.
 */
#include "views/view_currency_exchange.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "state/addressable_manager.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/save/game_data.h"
#include "views/currency_tools.h"
#include "views/gold_effect_new.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr char kPath[] = "Assets/Game/UI/View_CurrencyExchange.prefab";

using enum ECurrencyType;

// Call it only if the player can afford the cost.
void Pay(SExchangeData cost, bool isReallyCost) {
  const View_GoldAndDiamondUI* bar = View_GoldAndDiamondUI::Instance();
  if (cost.currencyType == Coins) {
    if (isReallyCost) Msg_StaffToGreenhold::CoinsConsumeIgnoreUI(cost.amount);
    CurrencyTools::RefreshCoins(bar->coins, cost.amount, /*isAdd=*/false, {});
  } else if (cost.currencyType == Diamond) {
    if (isReallyCost) GameData::DiamondConsume(cost.amount);
    // This call takes a signed change, so a cost of 30 goes in as -30. The calls for coins and
    // gold get 30 and a direction instead.
    CurrencyTools::RefreshDiamond(bar->diamond, -cost.amount);
  } else {
    // Only gold gets here, because CanExchange refuses any currency but these three.
    if (isReallyCost) GameData::GoldConsume(cost.amount);
    CurrencyTools::RefreshGold(bar->gold, cost.amount, /*isAdd=*/false, {});
  }
}

// Changes the saved balance and leaves the counter to the effect. The amount must be at least 1,
// because a negative one would wrap around in the cast to unsigned.
void Store(SExchangeData reward) {
  if (reward.currencyType == Coins) Msg_StaffToGreenhold::CoinsIncreaseIgnoreUI(reward.amount);
  if (reward.currencyType == Diamond) GameData::DiamondIncrease(reward.amount);
  if (reward.currencyType == Gold) GameData::GoldIncrease(static_cast<uint64_t>(reward.amount));
}

}  // namespace

void View_CurrencyExchange::Describe(Type<View_CurrencyExchange>& type) {
  using View = View_CurrencyExchange;
  type.Fields<&View::icon_target, &View::text_targetAmount, &View::icon_cost, &View::text_costAmount,
              &View::icon_not_enough_cost, &View::text_not_enough_costAmount, &View::btn_exchange,
              &View::btn_not_exchange, &View::btn_close, &View::btn_mask>();
}
DESCRIBED(View_CurrencyExchange);

void View_CurrencyExchange::Create(SExchangeData reward, SExchangeData cost, bool isReallyCost,
                                   Callback callback) {
  // The offer is captured by value, so it is still there if loading outlasts this call.
  Res::loadAddressableRes({kPath}, [=] {
    UI::NeedView<View_CurrencyExchange>(kPath, UI::Layer::game)->Init(reward, cost, isReallyCost, callback);
  });
  AddressableManager::Instance()->AddHouseDependentRes(kPath);
}

void View_CurrencyExchange::OnWake() {
  for (SceneObject* control : {btn_close->Object(), btn_mask.Get()})
    Tools::AddButtonEvent(control, [this] { OnClickClose(); });
}

void View_CurrencyExchange::Init(SExchangeData reward, SExchangeData cost, bool isReallyCost,
                                 Callback callback) {
  text_targetAmount->SetText(Concat("x", reward.amount));
  SetIcon(reward.currencyType, icon_target);
  // This answer only decides how the window looks. The balance can change while it is open, so a
  // tap asks again.
  const bool can = CanExchange(cost.currencyType, cost.amount, isReallyCost);
  btn_exchange->Object()->SetActive(can);
  btn_not_exchange->SetActive(!can);
  (can ? text_costAmount : text_not_enough_costAmount)->SetText(Concat("x", cost.amount));
  SetIcon(cost.currencyType, can ? icon_cost : icon_not_enough_cost);
  // Without this, a second Init on the same view would leave the earlier offer bound to the button
  // as well.
  btn_exchange->RemoveAllListeners();
  btn_exchange->AddListener([=, this] {
    FeedBackManager::Instance()->ClickBtn();
    OnClickExchange(reward, cost, isReallyCost, callback);
  });
}

bool View_CurrencyExchange::CanExchange(ECurrencyType currencyType, int costAmount, bool isReallyCost) {
  // Must come before the cast, which would turn -1 into 18446744073709551615. A cost of 0 passes.
  if (costAmount < 0) return false;
  const auto amount = static_cast<uint64_t>(costAmount);
  // CurrencyTools' Consume functions compare with the counter's amount, and take nothing. Those of other
  // classes compare with the saved balance, and also take the amount.
  switch (currencyType) {
    case Coins:
      return isReallyCost ? Msg_StaffToGreenhold::CurrCoins() >= amount : CurrencyTools::CoinsConsume(amount);
    case Diamond:
      return isReallyCost ? GameData::DiamondEnough(costAmount) : CurrencyTools::DiamondConsume(costAmount);
    case Gold:
      return isReallyCost ? GameData::CurrGold() >= amount : CurrencyTools::GoldConsume(amount);
    default:
      return false;
  }
}

void View_CurrencyExchange::OnClickExchange(SExchangeData reward, SExchangeData cost, bool isReallyCost,
                                            Callback callback) {
  Object()->SetActive(false);  // so that a second finger in this frame buys nothing
  // The rest uses only the parameters, which are copies, and no field of the view.
  Destroy(Object());
  if (!CanExchange(cost.currencyType, cost.amount, isReallyCost)) return;
  Pay(cost, isReallyCost);
  if (reward.amount < 1) return;
  // Saved before the effect starts, so the reward isn't lost if the effect is cut short.
  if (isReallyCost) Store(reward);
  GoldEffectNew::Create(reward.currencyType, static_cast<float>(reward.amount), /*parentUI=*/nullptr,
                        /*text=*/nullptr, std::move(callback));
}

void View_CurrencyExchange::OnClickClose() {
  FeedBackManager::Instance()->ClickBtn();
  Destroy(Object());
}

void View_CurrencyExchange::SetIcon(ECurrencyType currencyType, Ref<engine::Image> image) {
  const auto icon = Res::getRes<engine::Sprite>(GlobalData::GetCurrencyIconPath(currencyType));
  image->SetSprite(icon);
  // An image whose icon isn't found is switched off, rather than drawn without a sprite.
  image->SetEnabled(icon != nullptr);
}

/*
 * Plays a burst of icons for a gain and then passes the amount to CurrencyTools, which moves the
 * counter. Create looks up the bar's parts for the currency, fills in the defaults and starts Play
 * on the text. Play copies the bar's particle object, waits for the icons to land, calls
 * MoveCounter and lastly reveals the counter. With a hidden text, Create does these last two steps
 * itself, so the callback runs before Create returns.
 */
#include "views/gold_effect_new.h"

#include <algorithm>

#include "engine/interface/text.h"
#include "engine/particles/particle_emitter.h"
#include "framework/tessel/alive_duration.h"
#include "state/save/game_data.h"
#include "views/currency_tools.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr float kFlySeconds = 1;
// If the player has never had this currency, its counter appears this long after the icons have landed.
constexpr float kRevealSeconds = 0.5f;
constexpr float kBurstLifeSeconds = 3;
constexpr int kMaxIcons = 10;

struct BarParts {
  SceneObject* flyEffect = nullptr;
  engine::Text* text = nullptr;
};

BarParts PartsOf(ECurrencyType currencyType) {
  const View_GoldAndDiamondUI* bar = View_GoldAndDiamondUI::Instance();
  switch (currencyType) {
    case ECurrencyType::Gold:
      return {bar->effect_goldFly, bar->gold};
    case ECurrencyType::Diamond:
      return {bar->effect_diamondFly, bar->diamond};
    case ECurrencyType::Coins:
      return {bar->effect_coinsFly, bar->coins};
    case ECurrencyType::AdCoupon:
      return {bar->effect_adCouponFly, bar->adCoupon};
    default:
      // Leaves flyEffect null, by which Create recognises an item that has no counter. It then
      // returns an effect that does nothing, and the callback isn't called.
      return {};
  }
}

void RevealCounter(ECurrencyType currencyType) {
  View_GoldAndDiamondUI* bar = View_GoldAndDiamondUI::Instance();
  if (currencyType == ECurrencyType::Diamond) bar->ShowCurrency();
  if (currencyType == ECurrencyType::Coins) bar->ShowCurrency_Coin();
  if (currencyType == ECurrencyType::AdCoupon) bar->ShowCurrency_AdCoupon();
}

}  // namespace

std::shared_ptr<GoldEffectNew> GoldEffectNew::Create(ECurrencyType currencyType, float amount,
                                                     SceneObject* parentUI, engine::Text* text,
                                                     std::function<void()> callback) {
  auto effect = std::make_shared<GoldEffectNew>();
  const BarParts parts = PartsOf(currencyType);
  if (!parts.flyEffect) return effect;
  effect->_cbk = std::move(callback);
  // Gold gets the income multiplier here, which is why MoveCounter uses the variant without one.
  // With a multiplier of 2, an amount of 100 counts up by 200, not 400.
  effect->_addCurrency =
      currencyType == ECurrencyType::Gold ? amount * GameData::incomeMultiplierProp : amount;
  effect->_parentUI = parentUI ? parentUI : parts.flyEffect->Parent();
  effect->_txtCurrency = text ? text : parts.text;
  effect->_startPos = parts.flyEffect->Position();
  if (effect->_txtCurrency->Object()->IsActive()) {
    effect->_txtCurrency->StartRoutine(Play(effect, currencyType, parts.flyEffect));
  } else {
    effect->MoveCounter(currencyType);
    RevealCounter(currencyType);
  }
  return effect;
}

Routine GoldEffectNew::Play(std::shared_ptr<GoldEffectNew> effect, ECurrencyType currencyType,
                            Ref<SceneObject> original) {
  co_await NextFrame();  // lets the caller call SetStartPos first
  // If the parent has been destroyed, only the icons are left out; the counter still moves.
  if (effect->_parentUI) {
    const Ref<SceneObject> burst = Copy(original, effect->_parentUI, effect->_startPos);
    if (currencyType != ECurrencyType::Gold) {
      // One icon per unit, up to ten: 4 coins give 4 icons and 37 give 10. A negative amount gives
      // none. For gold the copied emitter keeps the bursts it already has.
      const int icons = std::clamp(ToInt(effect->_addCurrency), 0, kMaxIcons);
      burst->Need<engine::ParticleEmitter>()->bursts.push_back({.count = icons});
    }
    burst->SetActive(true);
    // The burst destroys itself, because this routine ends early when the counter is hidden.
    burst->Add<AliveDuration>()->setDuration(kBurstLifeSeconds);
  }
  co_await Seconds(kFlySeconds);
  effect->MoveCounter(currencyType);
  co_await Seconds(kRevealSeconds);
  // Does nothing for gold, which RevealCounter has no case for.
  RevealCounter(currencyType);
}

void GoldEffectNew::MoveCounter(ECurrencyType currencyType) {
  const uint64_t count = CurrencyTools::ToCount(_addCurrency);
  if (currencyType == ECurrencyType::Gold) CurrencyTools::RefreshGoldNoMultiplier(_txtCurrency, count);
  // Diamonds go through ToInt, because ToCount would turn a loss into 0.
  if (currencyType == ECurrencyType::Diamond)
    CurrencyTools::RefreshDiamond(_txtCurrency, ToInt(_addCurrency));
  if (currencyType == ECurrencyType::Coins) CurrencyTools::RefreshCoins(_txtCurrency, count);
  if (currencyType == ECurrencyType::AdCoupon) CurrencyTools::RefreshAdCoupon(_txtCurrency, count);
  if (_cbk) _cbk();
}

#pragma once

#include <cstdint>

#include "framework/engine_names.h"

namespace engine {
class CanvasGroup;
class Text;
}  // namespace engine

// The currency counters at the top of the screen. One bar serves the map, the house and the levels.
class View_GoldAndDiamondUI : public Component {
 public:
  static void Describe(Type<View_GoldAndDiamondUI>& type);
  static View_GoldAndDiamondUI* Instance();  // opens it when there is none

  void Init();  // at the start of every main scene and level
  void Show() { Object()->SetActive(true); }
  void Hide() { Object()->SetActive(false); }
  void SetCovered(bool covered);  // by a window of a lower layer: out of sight, but it counts on
  void SetInRow(bool inRow);      // coins and coupons beside the gold, not below it; no diamonds

  // A counter other than gold shows once the player has held some of its currency.
  void ShowCurrency();
  void ShowCurrency_Coin();
  void ShowCurrency_AdCoupon();
  void ShowCurrency(const Ref<engine::CanvasGroup>& group, bool unlocked);
  void ShowAdCouponActive(bool active);

  void RefreshObjShow(bool needShow);  // a screen asks for the bar, or lets go of it
  void CountReceived();                // the day's wages as they fly in, from 0
  void HideOnce();                     // the money buff's label and effect
  void GoldFly(uint64_t amount);  // only for show: unless it is 0, the text reads `amount` a second later

  Ref<engine::CanvasGroup> goldRoot;
  Ref<engine::Text> gold;
  Ref<SceneObject> gold_Obj;
  Ref<SceneObject> gold_greenIcon;
  Ref<SceneObject> todaysPay;  // tells at work that this is not the purse
  Ref<SceneObject> received;   // says on the day's result that the counter begins at 0
  Ref<SceneObject> effect_goldFly;
  Ref<engine::Text> txt_gameGlobalBuff_multiBenifitMoney_multiplier;
  Ref<SceneObject> effect_gameGlobalBuff_multiBenifitMoney;

  Ref<engine::CanvasGroup> diamondRoot;
  Ref<engine::Text> diamond;
  Ref<SceneObject> diamond_greenIcon;
  Ref<SceneObject> effect_diamondFly;

  Ref<engine::CanvasGroup> coinsRoot;
  Ref<engine::Text> coins;
  Ref<SceneObject> coins_Obj;
  Ref<SceneObject> effect_coinsFly;

  Ref<engine::CanvasGroup> adCouponRoot;
  Ref<engine::Text> adCoupon;
  Ref<SceneObject> adCoupon_Obj;
  Ref<SceneObject> adCoupon_greenIcon;
  Ref<SceneObject> effect_adCouponFly;

  int RefreshShowCount = 0;

 private:
  Routine PlayGoldFly(uint64_t amount);
  void CloseUpDiamonds();

  bool isInRow_ = false;
  float diamondRise_ = 0;
};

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
  static View_GoldAndDiamondUI* Instance();  // opens it if there is none

  void Init();  // call it at the start of every main scene and level
  void Show() { Object()->SetActive(true); }
  void Hide() { Object()->SetActive(false); }
  void SetCovered(bool covered);  // hides it while a window is open; it keeps counting
  void SetInRow(bool inRow);      // coins and coupons beside the gold, not below it; no diamonds

  // A counter other than gold is visible once the player has held some of its currency.
  void ShowCurrency();
  void ShowCurrency_Coin();
  void ShowCurrency_AdCoupon();
  void ShowCurrency(const Ref<engine::CanvasGroup>& group, bool unlocked);
  void ShowAdCouponActive(bool active);

  // Fits the counters to the scene. `needShow` raises RefreshShowCount by 1, or lowers it if false.
  void RefreshObjShow(bool needShow);
  void CountReceived();           // sets the gold to 0, to count the day's wages as they fly in
  void HideOnce();                // hides the money buff's label and effect
  void GoldFly(uint64_t amount);  // only an effect; the text then shows `amount`, unless it is 0

  Ref<engine::CanvasGroup> goldRoot;
  Ref<engine::Text> gold;
  Ref<SceneObject> gold_Obj;
  Ref<SceneObject> gold_greenIcon;
  Ref<SceneObject> todaysPay;  // label shown during work, when the counter is today's pay, not the balance
  Ref<SceneObject> received;   // label in the day's result, where the counter starts at 0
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
  void MakeRoomForLabel();  // at work, the counters below the gold move down for todaysPay

  bool isInRow_ = false;
  float labelRoom_ = 0;
  float diamondRise_ = 0;
};

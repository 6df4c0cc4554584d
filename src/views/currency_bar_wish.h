#pragma once

#include "framework/engine_names.h"

class View_GoldAndDiamondUI;

// For windows that the column of currency counters would cover. Hides or rearranges the counters while its
// window is open. If several are open, the latest decides.
class CurrencyBarWish : public Component {
 public:
  bool inRow = false;  // puts gold, coins and coupons side by side in the top row; otherwise hides all

  static void Describe(Type<CurrencyBarWish>& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ApplyNewest() const;

  Ref<View_GoldAndDiamondUI> bar_;
};

#pragma once

#include "framework/engine_names.h"

class View_GoldAndDiamondUI;

// For windows that the column of currency counters would cover. The window shown last decides.
class CurrencyBarWish : public Component {
 public:
  bool inRow = false;  // gold, coins and coupons side by side in the top row; otherwise no counters

  static void Describe(Type<CurrencyBarWish>& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ApplyNewest() const;

  Ref<View_GoldAndDiamondUI> bar_;
};

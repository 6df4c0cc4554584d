#pragma once

#include "framework/engine_names.h"

class View_GoldAndDiamondUI;

// On a window that the column of counters would lie over. The one shown last has its way.
class CurrencyBarWish : public Component {
 public:
  bool inRow = false;  // gold, coins and coupons side by side in the top row; else no counters at all

  static void Describe(Type<CurrencyBarWish>& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ApplyNewest() const;

  Ref<View_GoldAndDiamondUI> bar_;
};

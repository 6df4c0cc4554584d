/*
 * Keeps the enabled wishes in one shared list, in the order they were enabled, and applies the
 * last one to the counter bar. Each enable or disable sets both flags anew, so an earlier wish
 * takes over when the last one leaves.
 */
#include "views/currency_bar_wish.h"

#include "engine/assets/describe.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {
PerRun<std::vector<Ref<CurrencyBarWish>>> shown;
}

void CurrencyBarWish::Describe(Type<CurrencyBarWish>& type) { type.Fields<&CurrencyBarWish::inRow>(); }
DESCRIBED(CurrencyBarWish);

void CurrencyBarWish::OnEnable() {
  bar_ = View_GoldAndDiamondUI::Instance();
  shown->push_back(this);
  ApplyNewest();
}

void CurrencyBarWish::OnDisable() {
  // Also drops references to wishes that no longer exist.
  std::erase_if(*shown, [this](const CurrencyBarWish* wish) { return !wish || wish == this; });
  ApplyNewest();
}

void CurrencyBarWish::ApplyNewest() const {
  if (!bar_) return;
  // With no wish left, both flags become false.
  const CurrencyBarWish* newest = shown->empty() ? nullptr : shown->back().Get();
  bar_->SetCovered(newest && !newest->inRow);
  bar_->SetInRow(newest && newest->inRow);
}

/*
 * Sells levels of three abilities for saved gold, with a row for each that shows its level, price
 * and progress. The taps bound in OnWake lead through a public method per ability to Buy, which
 * takes the gold, raises the saved level and calls Upgrade to apply it to the player and move the
 * bar. Buy ends by redrawing the three rows, because spending gold for one can make the others too
 * dear.
 */
#include "level/upgrades/view_upgrade_ui.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/format.h"
#include "framework/vela/tools.h"
#include "level/game_manager.h"
#include "level/gold_manager.h"
#include "level/play_manager.h"
#include "level/roles/player_properties_writer.h"
#include "state/ad_manager.h"
#include "state/feed_back_manager.h"
#include "state/role_data.h"
#include "state/save/game_data.h"

namespace {

constexpr char LV[] = "LV.";
constexpr char kNotForSale[] = "MAX";
constexpr int kLevelsPerBar = 10;
constexpr float kFillSeconds = 0.2f;

// The bar starts over every ten levels: level 17 gives 7 / 10 = 0.7, and level 20 gives 0.
float FillAt(int level) { return static_cast<float>(level % kLevelsPerBar) / kLevelsPerBar; }

}  // namespace

void UpgradeRow::Describe(Type<UpgradeRow>& type) {
  type.Fields<&UpgradeRow::lv, &UpgradeRow::progress, &UpgradeRow::btn_money, &UpgradeRow::btn_grey,
              &UpgradeRow::btn_ad, &UpgradeRow::price_money, &UpgradeRow::price_grey,
              &UpgradeRow::upgrade_fx>();
}
DESCRIBED(UpgradeRow);

bool UpgradeRow::IsAffordable() const {
  // kNoPrice is a marker and not an amount, so it's ruled out before the gold is compared.
  return upgrade_price != BaseData::kNoPrice && GameData::CurrGold() >= upgrade_price;
}

// Shows one of the two buttons and sets the label of that one alone. A row without a price gets
// the grey button with "MAX".
void UpgradeRow::ShowPrice() {
  const bool isAffordable = IsAffordable();
  btn_money->SetActive(isAffordable);
  btn_grey->SetActive(!isAffordable);
  (isAffordable ? price_money : price_grey)
      ->SetText(upgrade_price == BaseData::kNoPrice ? kNotForSale : Format::numToKMB(upgrade_price));
}

void View_UpgradeUI::Describe(Type<View_UpgradeUI>& type) {
  type.Fields<&View_UpgradeUI::strength, &View_UpgradeUI::capacity, &View_UpgradeUI::speed,
              &View_UpgradeUI::upgrade_fx_pfb>();
  type.Calls<&View_UpgradeUI::CloseWindow>();
}
DESCRIBED(View_UpgradeUI);

void View_UpgradeUI::OnWake() {
  const auto onTap = [this](const Ref<UpgradeRow>& row, void (View_UpgradeUI::*buy)(bool)) {
    // Captures the method pointer by value, because the handler runs long after OnWake's locals
    // are gone. The grey button gets no handler here.
    Tools::AddButtonEvent(row->btn_money, [this, buy] {
      (this->*buy)(true);
      FeedBackManager::Instance()->ClickBtn();
    });
  };
  onTap(strength, &View_UpgradeUI::UpgradeStrength);
  onTap(capacity, &View_UpgradeUI::UpgradeCapacity);
  onTap(speed, &View_UpgradeUI::UpgradeSpeed);
}

void View_UpgradeUI::OnEnable() {
  HideAdButtons();
  // Levels may have changed while the panel was hidden, so the bars jump to their values here
  // without an animation.
  for (const Ref<UpgradeRow>& row : Rows()) {
    row->lv->SetText(Concat(LV, LevelOf(*row)));
    row->progress->SetFill(FillAt(LevelOf(*row)));
  }
  UIUpdate();
}

void View_UpgradeUI::OnDisable() {
  // Each purchase leaves one effect in the list. Emptying the member first means that the next
  // closing won't destroy the same ones again.
  for (SceneObject* effect : std::exchange(upgradeEffects, {})) Destroy(effect);
}

void View_UpgradeUI::CloseWindow() {
  FeedBackManager::Instance()->ClickBtn();
  Object()->SetActive(false);
  // Undoes the touch lock from View_GameUI::ShowUpgrades, since closing by this button doesn't
  // pass through HideUpgrades.
  GameManager::SetPlayerCanTouch(true);
}

void View_UpgradeUI::TouchAdButton() {
  AdManager::lastAdTime = Time::UtcSeconds();
  HideAdButtons();
}

void View_UpgradeUI::HideAdButtons() {
  for (const Ref<UpgradeRow>& row : Rows()) row->btn_ad->SetActive(false);
}

// Prices

void View_UpgradeUI::UpdateMinPrice() {
  // The rows hold copies of the prices, so this must run again after a level changes. Until the
  // first call, a row has its default price of 100.
  const BaseData& levels = RoleData::baseData;
  strength->upgrade_price = levels.power_price();
  capacity->upgrade_price = levels.capacity_price();
  speed->upgrade_price = levels.speed_price();
  MinPrice = levels.min_price();
}

bool View_UpgradeUI::EnableUpgrade() const { return MinPrice <= static_cast<float>(GameData::CurrGold()); }

void View_UpgradeUI::UIUpdate() {
  UpdateMinPrice();
  for (const Ref<UpgradeRow>& row : Rows()) row->ShowPrice();
}

// Buying

void View_UpgradeUI::UpgradeStrength(bool needCost) { Buy(*strength, needCost, GameData::UpgradeStrength); }
void View_UpgradeUI::UpgradeCapacity(bool needCost) { Buy(*capacity, needCost, GameData::UpgradeCapacity); }
void View_UpgradeUI::UpgradeSpeed(bool needCost) { Buy(*speed, needCost, GameData::UpgradeSpeed); }

int View_UpgradeUI::LevelOf(const UpgradeRow& row) const {
  // Rows are told apart by address. A row that is neither strength nor capacity counts as speed.
  if (&row == strength.Get()) return GameData::CurrentStrength();
  return &row == capacity.Get() ? GameData::CurrentCapacity() : GameData::CurrentSpeed();
}

void View_UpgradeUI::Buy(UpgradeRow& row, bool needCost, void (*raise)(int levels)) {
  // The button may have been drawn when there was more gold, so the price is checked again. A
  // refused purchase only redraws the rows. Without needCost, the level is free and nothing is
  // checked.
  if (needCost && !row.IsAffordable()) return UIUpdate();
  if (needCost) GoldManager::instance->Consume(row.upgrade_price);
  raise(1);
  row.lv->SetText(Concat(LV, LevelOf(row)));
  Upgrade(row, FillAt(LevelOf(row)));
  upgradeEffects.push_back(Copy(upgrade_fx_pfb, row.upgrade_fx));
  // Comes last, because it overwrites upgrade_price with the price of the next level, and Consume
  // needs the old one.
  UIUpdate();
}

void View_UpgradeUI::Upgrade(UpgradeRow& row, float value) {
  PlayManager::instance->InitRoleData();
  // Strength passes both tests and so runs both updates, while speed runs only this one and
  // capacity only the next.
  if (&row != capacity.Get()) PlayerPropertiesWriter::UpdatePlayerSpeed();
  if (&row != speed.Get()) PlayerPropertiesWriter::UpdatePlayerCapacity();  // also updates the strength
  fills_[&row].Stop();  // only this row's animation, or another row's bar would stop half way
  fills_[&row] = StartRoutine(UpgradeEffect(row.progress, value));
}

// Each frame moves the bar from where it is now, not from where it began, so it starts fast and
// slows down. From 0 to 0.8 with frames of 0.05 s, the shares 0.25, 0.5, 0.75 and 1 give 0.2, 0.5,
// 0.725 and 0.8.
Routine View_UpgradeUI::UpgradeEffect(Ref<engine::Image> progressBar, float value) {
  for (float t = 0; t < kFillSeconds;) {
    t += Time::FrameSeconds();
    progressBar->SetFill(Lerp(progressBar->Fill(), value, Clamp01(t / kFillSeconds)));
    co_await NextFrame();
  }
  progressBar->SetFill(value);
}

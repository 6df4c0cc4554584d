#pragma once

#include "framework/engine_names.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

// One line of the upgrade panel.
class UpgradeRow : public Component {
 public:
  Ref<engine::Text> lv;
  Ref<engine::Image> progress;  // shows the progress within the current ten levels
  Ref<SceneObject> btn_money, btn_grey, btn_ad;
  Ref<engine::Text> price_money, price_grey;
  Ref<SceneObject> upgrade_fx;  // the parent of its effects
  uint64_t upgrade_price = 100;

  void ShowPrice();  // uses the grey button if the saved gold doesn't cover the price
  bool IsAffordable() const;

  static void Describe(Type<UpgradeRow>& type);
};

// The panel on which saved gold buys a level of strength, capacity or speed.
class View_UpgradeUI : public Component {
 public:
  Ref<UpgradeRow> strength, capacity, speed;
  std::shared_ptr<Template> upgrade_fx_pfb;
  float MinPrice = 0;

  void UpdateMinPrice();
  bool EnableUpgrade() const;  // whether the saved gold pays for the cheapest upgrade
  void UIUpdate();

  void UpgradeStrength(bool needCost);
  void UpgradeCapacity(bool needCost);
  void UpgradeSpeed(bool needCost);
  void CloseWindow();
  void TouchAdButton();

  static void Describe(Type<View_UpgradeUI>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Buy(UpgradeRow& row, bool needCost, void (*raise)(int levels));
  int LevelOf(const UpgradeRow& row) const;
  void Upgrade(UpgradeRow& row, float value);
  Routine UpgradeEffect(Ref<engine::Image> progressBar, float value);
  void HideAdButtons();
  std::array<Ref<UpgradeRow>, 3> Rows() const { return {strength, capacity, speed}; }

  std::vector<Ref<SceneObject>> upgradeEffects;
  OrderedMap<Ref<UpgradeRow>, RoutineHandle> fills_;
};

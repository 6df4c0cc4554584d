// The cards of the furniture choice.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "state/save/staff_save_data.h"
#include "views/view_base_button_ads.h"

namespace engine {
class Animator;
class Image;
class Sprite;
class Text;
}  // namespace engine
class StaffRoom;

// The base of both kinds of card. A card is one variant of a furniture group. A tap on the card previews the
// variant in the room. The card's button buys the variant, or selects it if the player already owns it.
class Staff_IFurnitureNode {
 public:
  static constexpr int kNoPreview = -1;

  Ref<engine::Image> img_icon;
  Ref<engine::Image> img_bg_normal;
  Ref<SceneObject> img_bg_preview;  // highlights the previewed variant, or else the one in use
  Ref<SceneObject> img_bg_using;    // marks the variant in use
  Ref<SceneObject> btn_money, btn_no_money, btn_select, obj_ok;  // at most one of them is visible
  Ref<engine::Text> txt_money, txt_no_money;
  Ref<SceneObject> obj_coins;
  Ref<engine::Text> tmp_coins;
  Ref<engine::Animator> aniCoins;

  void Init(int roomId, int furnitureGroupIndex, int index);  // `index`: the variant, from 1
  virtual void SetCostMoney(uint64_t cost, const std::string& coins);
  void SetIcon(const std::string& path);
  void RefreshPreviewBg(int curPreviewIndex);
  void RefreshBtn();

  void OnClickPreview();
  void OnClickCancelPreview();
  void OnClickSelect();

 protected:
  virtual ~Staff_IFurnitureNode() = default;

  template <class Card>
  static void DescribeCard(Type<Card>& type);
  void WireButtons();
  virtual SceneObject* CardObject() const = 0;
  virtual bool IsSoldForGold() const { return true; }

  EFurnitureStatue Statue() const;
  std::function<void()> PurchaseAction() const;  // still works once the furniture choice has closed
  void ShowPurchase();

  int _getCoinCount = 0;

 private:
  Ref<StaffRoom> Room() const;
  bool CanAfford() const;
  void BuyWithGold();
  void ShowChosenAndClose();
  void AnimateCoins();
  void LogAction(std::string_view action) const;

  int _roomId = 0, _furnitureGroupIndex = 0, _index = 0;
  int _curPreviewIndex = kNoPreview;
  uint64_t _cost = 0;
  std::string_view _curAniStr;
};

// The card outside hotel mode: everything is bought with gold.
class StaffUI_FurnitureNode : public Component, public Staff_IFurnitureNode {
 public:
  static void Describe(Type<StaffUI_FurnitureNode>& type);
  void OnWake() override { WireButtons(); }

 private:
  SceneObject* CardObject() const override { return Object(); }
};

// The card of hotel mode: a variant that brings house coins costs a coupon or an advert.
class StaffUI_FurnitureNode2 : public ViewBase_ButtonAdsTest, public Staff_IFurnitureNode {
 public:
  Ref<engine::Image> img_find_view;
  Ref<SceneObject> img_ad_frame;
  std::vector<std::shared_ptr<engine::Sprite>> _bgSprites, _iconMagnifiers;  // one for gold, one for adverts

  void SetCostMoney(uint64_t cost, const std::string& coins) override;

  static void Describe(Type<StaffUI_FurnitureNode2>& type);
  void OnWake() override;
  void OnEnable() override {}  // SetCostMoney prepares the reward button, on cards that have one

 protected:
  std::function<void()> SoldGoods() override;
  void Function_GetReward() override;

 private:
  SceneObject* CardObject() const override { return Object(); }
  bool IsSoldForGold() const override { return _getCoinCount <= 0; }
};

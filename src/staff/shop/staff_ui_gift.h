#pragma once

#include <vector>

#include "staff/shop/staff_gift_manager.h"
#include "staff/views/hud_hold.h"
#include "state/tables/settings.h"
#include "views/view_base_button_ads.h"

class StaffUI_SkinNode;

// Shows the contents of gift packs, one item for each tap. The player owns the items before the view opens,
// so closing it or quitting loses nothing. If the packs were in a box in the house, the view may offer more.
class StaffUI_Gift : public ViewBase_ButtonAdsTest {
 public:
  void Init() {}
  void Show(int giftId, const std::vector<int>& giftBagListList, const std::vector<bool>& isNewSkin,
            bool isAbleShowAd);
  void Show(int skinId, bool isNewSkin);  // shows no box; a tap closes the view and opens the wardrobe
  void Hide() { Object()->SetActive(false); }
  void SetDiamondPrice();

  std::function<void()> SoldGoods() override;  // gives the player more packs
  void Function_GetReward() override;          // opens the packs from SoldGoods
  void Function_GetReward_NoThanks() override;
  void Function_PaidSince() override;

  static void Describe(Type<StaffUI_Gift>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  enum class Tap { DoesNothing, Opens, Closes, LeadsToWardrobe };

  void Begin(GiftHaul haul);
  void AwaitTap(Tap tap);
  void OnTap();
  void IdleBox();
  Routine OpenBox();
  void ShowItem();
  void RefreshBadge(bool opening);
  Routine MakeOffer();
  std::vector<int> ExtraPacks() const;
  void ShowExtraPacks();
  void CloseOffer();
  Routine Close();
  int ItemsLeft() const { return static_cast<int>(haul_.items.size()) - _curIndex; }

  Ref<SceneObject> bg, boxes, skinRoot, txt_count_parent, ad_gift_object, ad_gift_boxes, diamond_button1,
      diamond_button2;
  Ref<StaffUI_SkinNode> skinNode;
  Ref<engine::Animator> boxAnimator;  // null while no box shows
  Ref<engine::Animator> skinItemAnimator, skinRootAnim;
  Ref<engine::Text> txt_count, txt_property, txt_hint, ad_gift_count, diamond_price1, diamond_price2;
  std::shared_ptr<礼包配置> gift_config = std::make_shared<礼包配置>();  // default if the file is missing
  float aniSpeedMultiplier = 2;

  GiftHaul haul_;
  int _curIndex = 0;
  bool isShowAd = false;   // whether to offer more packs after the last item
  bool hasShowAd = false;  // whether that offer has been made
  int extraGiftId = 0;
  Tap tap_ = Tap::DoesNothing;
  RoutineHandle offer_;
  HudHold hud_;
};

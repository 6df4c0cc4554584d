#pragma once

#include <functional>
#include <vector>

#include "staff/views/staff_view_main_ui.h"

namespace engine {
class Animator;
class Text;
}  // namespace engine
class SkinPicture;

// A card with a skin on its face. All cards are face down until the player picks one.
class StaffItem_RaceEvent_SkinItem : public Component {
 public:
  using PickAction = std::function<void(StaffItem_RaceEvent_SkinItem*)>;

  Ref<engine::Animator> animator;
  Ref<SkinPicture> img_skin;
  Ref<SceneObject> obj_YouHaveEarned, btn_clickArea, obj_selectedEffect;

  int SkinId() const { return _skinId; }
  StaffItem_RaceEvent_SkinItem* SetSkinId(int id);
  StaffItem_RaceEvent_SkinItem* SetAction_ShowOtherTwo(PickAction action);
  void ShowInit();
  void OnClickSelected();
  void RotateByOther(int idx);  // `idx`: 1 for the first card that wasn't picked, 2 for the other
  void PlayRotateAni();

  static void Describe(Type<StaffItem_RaceEvent_SkinItem>& type);
  void OnWake() override;

 private:
  int _skinId = -1;
  bool _canClick = true;
  PickAction _action_ShowOtherTwo;
};

// The winner's prize: two boxes of three skins each, preferably skins that the player doesn't have.
class StaffView_RaceEvent_GiftReward : public RecordView {
 public:
  using Card = StaffItem_RaceEvent_SkinItem;

  Ref<SceneObject> itemSkinContainerTs, btn_claimAll, btn_claimOne, tip_chooseOne, box, boxTip;

  void ShowInit();  // opens the box
  void ShowOtherTwo(Card* picked);
  void ClaimAll();
  void ClaimOne();

  static void Describe(Type<StaffView_RaceEvent_GiftReward>& type);
  void OnWake() override;
  void OnFrame() override;

 private:
  void Show() override;
  void Hide() override;
  void FillBox();
  void HideChoices();
  Routine OpenBox();
  Routine OfferClaims();
  Routine SendOff();

  std::vector<Ref<Card>> _skinItemScrs;
  Ref<engine::Animator> _skinItemGroupAnimator, _claimAllAnimator, _boxAnimator;
  Ref<engine::Text> _txt_boxNum;
  int _leftBoxNums = 0;
  std::vector<int> _currSelectedIdxs;
  bool isClaimed_ = false;  // the current box has been claimed
};

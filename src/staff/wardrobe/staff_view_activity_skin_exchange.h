#pragma once

#include "staff/wardrobe/staff_activity_skin_exchange.h"
#include "state/save/item_data_system.h"
#include "views/view_base_button_ads.h"

class SkinCardList;
class StaffUI_SkinCardLoop;

// The exchange: the player gives several skins of one part and grade for one of the next grade. A green
// skin is free the first time, and then costs a coupon or an advert. A blue skin costs house coins.
class StaffView_Activity_SkinExchange : public ViewBase_ButtonAdsTest {
 public:
  enum class EQualityName { white = 1, green, blue };  // numbered as in the tables and GACurrency

  Ref<StaffUI_SkinCardLoop> skinCards;
  Ref<SkinCardList> list;
  Ref<engine::Text> txt_skinExchangeTime, txt_skinExchangeTitle;

  EQualityName _curSkinQuality = EQualityName::green;  // the grade of the current offer
  ESkinPart _curSkinPart = ESkinPart::头部;
  int _rewardSkinId = -1;

  void Init() { Object()->SetActive(false); }
  void Show();
  void Hide();
  void UpdateTitile(int rewardSkinId, ESkinPart part);  // called when another card comes to the front
  void RefreshSkinExchange(Component* sender, const StaffActivity_SkinExchange::EventArgs& countdown);

  std::function<void()> SoldGoods() override;
  void Function_GetReward() override;
  void Function_Extra() override;
  void Function_CloseView() override;
  void Function_PaidSince() override;

  static void Describe(Type<StaffView_Activity_SkinExchange>& type);
  void OnWake() override;
  void OnEnable() override;

 private:
  std::vector<int> GetOwnedSkinPart(ESkinPart part, EQualityName grade) const;  // an id for each copy
  ESkinPart RichestPart(EQualityName grade) const;
  int DistanceTo(EQualityName grade) const;  // number of skins missing; 0 or less if there are enough
  void RefreshSwitchBtn(EQualityName grade);
  void RefreshListArea();
  void ClickSelectCount(int index);
  void RefreshSelectCount();
  void Reveal(int skinId, bool isNew);

  // Child 0 is the selected look, child 1 the plain one.
  Ref<SceneObject> side_button_swap1, side_button_swap2;
  Ref<engine::Text> txt_lacking;
  Ref<SceneObject> antiMask;

  OrderedMap<int, StackableItem> ownedSkins;
  std::vector<int> _selectList;  // the chosen cards, as indices in the list's skinNodes
  int needCount = 0;
  bool _isEnd = false;  // the countdown has run out
  bool _exchanging = false;
  int boughtSkin_ = -1;
  bool isBoughtNew_ = false;  // the player had no such skin before
};

// The wardrobe's button for the exchange, with its countdown and its red dot.
class StaffUI_SkinExchangeBtn : public Component {
 public:
  Ref<SceneObject> obj_skinExchange;
  Ref<engine::Text> txt_skinExchangeTime;

  static void Describe(Type<StaffUI_SkinExchangeBtn>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowTime(Component* sender, const StaffActivity_SkinExchange::EventArgs& countdown);
  void ShowDot(Component* sender, bool shown);

  Ref<StaffActivity_SkinExchange> activity_;
};

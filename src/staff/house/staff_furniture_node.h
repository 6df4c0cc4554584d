#pragma once

#include <string>
#include <vector>

#include "framework/engine_names.h"
#include "state/save/staff_save_data.h"

namespace engine {
class Image;
class Text;
}  // namespace engine
class StaffRoom;
struct meta家具表_Entity;

// A furniture group: one place in a room (the floor, the walls, the sofa) that shows one of its variants.
// Variant 0 is the shabby one that the room starts with. Child 0 of the object is the parent of the variants,
// child 1 the anchor of the buy tip.
class StaffFurnitureNode : public Component {
 public:
  static constexpr float FlyTime = 0.17f;
  static constexpr float CreateInterval = 0.1f;
  static constexpr float PopShopDelayTime = 0.3f;
  static constexpr char Key_FlyMoneyForFurniture[] = "Key_FlyMoneyForFurniture";

  Ref<StaffRoom> staffRoom;
  Ref<SceneObject> UI3DBuyTrans;

  void Init(StaffRoom* room, std::string name, const meta家具表_Entity& row, int houseId);

  int GroupId() const { return _groupId; }
  const std::string& GroupName() const { return _groupName; }
  const meta家具表_Entity& FurnitureData() const { return *_furnitureData; }
  const std::vector<Ref<SceneObject>>& StaffFurniture() const { return subFurniture; }
  int SubFurnitureCount() const { return std::ssize(subFurniture); }
  // The names of variants 1 and up. Their icons have the same names.
  std::vector<std::string> GetBuyFurnitureNameArray() const;

  // Ownership

  bool IsUsing(int index) const;
  EFurnitureStatue GetFurnitureStatue(int index) const;
  int GetPurchasedCount() const;       // not counting variant 0
  bool IsFirstBuy() const;             // exactly one variant has been bought
  int GetFirstUnBuyId() const;         // -1 when all are owned
  uint64_t GetFirstUnBuyCost() const;  // the price on the buy tip; 0 if the tip shows none
  uint64_t GetFirstUnBuyCost(int index) const;

  void Buy(int index);  // doesn't charge the price
  void Using(int index);
  void Using2(int index);  // like Using, but without the effect
  void PlayFx(int last, int index);

  // The variant on show

  int usingIndex() const { return _usingIndex; }  // the variant on show, even if only previewed
  Vec3 Middle() const;                            // for a floor or walls, the middle of the room
  void ShowFurniture(int index);
  void HideAllFurniture();
  void Preview(int index);
  void Refresh();  // shows the variant in use again

  static void SetBoxColliderAndNavObs(SceneObject* node, bool needNavObs, bool landPlane, bool needAddHeight,
                                      bool innerGround);
  static void ChangeLayer(SceneObject* node, int layer) { node->SetLayerOfSubtree(layer); }

  void OnEnable() override;

  // The buy tip and the payment (staff_furniture_tip.cpp)

  Vec3 uiTipsPos3D{};
  Ref<SceneObject> btnTip;  // null until the room first shows its tips

  void ShowTip(int groupIndex, int playerRoomId, Vec3 playerPos, float innerRadius, float outerRadius,
               uint64_t gold);
  void CreateBuyTip(int groupIndex);
  void RefreshTip(Vec3 playerPos, float innerRadius, float outerRadius, uint64_t gold, bool first);
  void RefreshBuyTipGuide();
  bool isBtnTipHide() const { return tipPresence_ == TipPresence::Away; }
  bool IsOffered() const { return buyTipGuide && !isBtnTipHide(); }  // the group's first purchase is on offer

  // Lends the tip to a story's guide, which may move it onto the screen. A lent tip is fully visible and
  // takes taps even while the HUD is hidden. Once the guide has put the tip back, RevertTipBtn makes it a
  // sign in the world again.
  SceneObject* LendTip();
  void RevertTipBtn();

  // During a payment, only the currency bar counts down. The gold is taken from the save when the player
  // stops paying or buys a variant.
  void TryEndCost();  // stops the payment, and charges the gold counted so far
  void SaveCosted();  // charges what is left of the group's price
  void SaveCosted(int used);
  int UnchargedGold() const;  // taken off the bar, but still in the save
  void ReturnUnchargedGold();

  void OnLateFrame() override;

 private:
  bool NameHas(std::string_view part) const { return _groupName.find(part) != std::string::npos; }
  bool IsSurface() const { return NameHas("地板") || NameHas("墙壁") || NameHas("窗户"); }
  SceneObject* Variant(int index) const;  // null if there is no such variant
  void Solidify(SceneObject* variant, bool isChange);
  void Flash(int index, float from, float to, std::function<void()> done);

  int _groupId = 0;
  std::string _groupName;
  std::vector<Ref<SceneObject>> subFurniture;
  const meta家具表_Entity* _furnitureData = nullptr;
  int _usingIndex = -1;
  bool isAboutToChange_ = false;  // the old floor or wall is flashing, before the new one appears

  enum class TipPresence {
    Away,
    Shown,
    BehindArrow,  // off the screen or under the HUD: the arrow shows instead
    Lent,
  };

  void SetTipPresence(TipPresence presence);
  void OnClickTip(int groupIndex);
  void ShowTipAs(std::string_view trigger);
  void HideTip(bool first);
  SceneObject* SwitchFace();
  void CreateBuyTipGuide();
  void OpenChoice(int groupIndex);
  Routine IEStartCost(int groupIndex);
  int GroupPrice() const;
  void RefreshRemainCost(bool isInit, int paid);
  void ShowRemainCost(int remaining);
  void Fly();

  std::string_view btnTipsAniState;  // the animator's trigger that was set last
  TipPresence tipPresence_ = TipPresence::Away;
  Ref<engine::Text> text_remainCostMoney;
  Ref<engine::Text> text_shortCostMoney;  // the price in red, if the player can't afford it
  Ref<engine::Image> imgProgress;
  Ref<SceneObject> buyTipGuide, buyTipGuideIcon;  // the arrow to the tip, until the first purchase
  RoutineHandle c_CostFurnitureRoutine;
  int tempUsedMoney = 0;  // paid for the group so far, including earlier payments in the save
  int showMoneyValue = 0;
};

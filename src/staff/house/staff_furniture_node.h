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

// A place in a room that shows one of its variants: the floor, the walls, the sofa. Variant 0 is the worn one
// that the room starts with. Child 0 of its object holds the variants, child 1 is the anchor of the buy tip.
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
  // Of the variants from 1 on; they name the icons.
  std::vector<std::string> GetBuyFurnitureNameArray() const;

  // What is owned

  bool IsUsing(int index) const;
  EFurnitureStatue GetFurnitureStatue(int index) const;
  int GetPurchasedCount() const;       // without variant 0
  bool IsFirstBuy() const;             // exactly one variant has been bought
  int GetFirstUnBuyId() const;         // -1 when all are owned
  uint64_t GetFirstUnBuyCost() const;  // what the tip asks for next; 0 when nothing
  uint64_t GetFirstUnBuyCost(int index) const;

  void Buy(int index);  // the caller has taken the price
  void Using(int index);
  void Using2(int index);  // without the effect
  void PlayFx(int last, int index);

  // What is shown

  int usingIndex() const { return _usingIndex; }  // also a preview
  Vec3 Middle() const;                            // for a floor or walls, that of their room
  void ShowFurniture(int index);
  void HideAllFurniture();
  void Preview(int index);
  void Refresh();  // back to the variant in use

  static void SetBoxColliderAndNavObs(SceneObject* node, bool needNavObs, bool landPlane, bool needAddHeight,
                                      bool innerGround);
  static void ChangeLayer(SceneObject* node, int layer) { node->SetLayerOfSubtree(layer); }

  void OnEnable() override;

  // The buy tip and the payment at it (staff_furniture_tip.cpp)

  Vec3 uiTipsPos3D{};
  Ref<SceneObject> btnTip;  // none until the room has first shown its tips

  void ShowTip(int groupIndex, int playerRoomId, Vec3 playerPos, float innerRadius, float outerRadius,
               uint64_t gold);
  void CreateBuyTip(int groupIndex);
  void RefreshTip(Vec3 playerPos, float innerRadius, float outerRadius, uint64_t gold, bool first);
  void RefreshBuyTipGuide();
  bool isBtnTipHide() const { return tipPresence_ == TipPresence::Away; }
  bool IsOffered() const { return buyTipGuide && !isBtnTipHide(); }  // for the first time

  // For a story's finger: the tip shows in full and takes taps, whatever the HUD does, and may be hung onto
  // the screen. Once the guide has put it back, RevertTipBtn makes it a sign in the world again.
  SceneObject* LendTip();
  void RevertTipBtn();

  // While a payment runs, and from its last step until a variant is chosen, only the bar has lost the gold.
  void TryEndCost();  // stops it, and charges what it has counted
  void SaveCosted();  // charges what is left of the group's price
  void SaveCosted(int used);
  int UnchargedGold() const;  // counted off the bar, but still in the save
  void ReturnUnchargedGold();

  void OnLateFrame() override;

 private:
  bool NameHas(std::string_view part) const { return _groupName.find(part) != std::string::npos; }
  bool IsSurface() const { return NameHas("地板") || NameHas("墙壁") || NameHas("窗户"); }
  SceneObject* Variant(int index) const;  // none outside the list
  void Solidify(SceneObject* variant, bool isChange);
  void Flash(int index, float from, float to, std::function<void()> done);

  int _groupId = 0;
  std::string _groupName;
  std::vector<Ref<SceneObject>> subFurniture;
  const meta家具表_Entity* _furnitureData = nullptr;
  int _usingIndex = -1;
  bool isAboutToChange_ = false;  // the old floor or wall is lighting up

  enum class TipPresence {
    Away,
    Shown,
    BehindArrow,  // it is off the screen or under the HUD, and the arrow stands in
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

  std::string_view btnTipsAniState;  // the trigger played last
  TipPresence tipPresence_ = TipPresence::Away;
  Ref<engine::Text> text_remainCostMoney;
  Ref<engine::Text> text_shortCostMoney;  // the same in red, while the gold doesn't reach
  Ref<engine::Image> imgProgress;
  Ref<SceneObject> buyTipGuide, buyTipGuideIcon;  // until the first purchase
  RoutineHandle c_CostFurnitureRoutine;
  int tempUsedMoney = 0;  // counted into the group so far, with what earlier payments saved
  int showMoneyValue = 0;
};

#pragma once

#include <vector>

#include "framework/engine_names.h"
#include "state/save/staff_save_data.h"

class StaffFurnitureNode;
struct Meta房间经验表_Entity;

struct SFurnitureTip {
  Vec3 worldPos{};
  Ref<SceneObject> tipObj;
  int index = 0;
};

// A room of a house: its furniture groups, its lock, and the triggers that detect the player in it.
class StaffRoom : public Component {
 public:
  // The results of Buy.
  static constexpr int kBoughtAgain = 0, kBoughtFirst = 1, kOpenedRoom = 2;

  void Init(const Meta房间经验表_Entity& row, int houseId);

  int RoomId() const { return _roomId; }
  float TotalExp() const { return _totalExp; }
  const std::vector<Ref<StaffFurnitureNode>>& StaffFurnitureNodes() const { return _staffFurnitureNodes; }
  int unlockIndex() const { return _unlockIndex; }  // groups with item_unlockgroup up to this are on offer
  void RefreshUnlockIndex();

  // The floor

  void GenerateRoomTrigger(SceneObject* floor);  // `floor` is used if the room has no child "地板"
  const std::vector<Ref<SceneObject>>& PlaneTransList() const { return _planeTransList; }
  bool InThisRoom(Vec3 point, float margin) const;
  static bool InThisRoom2(const SceneObject* plane, Vec3 point, float margin);

  // Furniture

  StaffFurnitureNode* GetFurnitureNode(int groupId) const;
  StaffFurnitureNode* GetFirstNotBoughtFurnitureGroup() const;
  StaffFurnitureNode* GetCanBoughtCheapestFurnitureGroup() const;  // ignores groups without a bought variant
  bool IsBought(int group) const;
  bool IsFirstBuy(int group) const;
  bool IsUsing(int group, int index) const;
  EFurnitureStatue GetFurnitureStatue(int group, int index) const;
  int Buy(int group, int index);  // doesn't charge the variant's price
  void Using(int group, int index);
  void Preview(int group, int index);
  void Cancel(int group);

  // The lock

  void Lock();    // tints the room blue, adds a lock sign, and keeps the player out
  void Unlock();  // does nothing if the room is open
  Ref<SceneObject> LockCenterTrans() const { return trans_lockCenter; }
  static void ChangeLayer(SceneObject* node, int layer);

  // Buy tips

  void ShowTip();
  void HideTip();  // hides the tips of bought groups, if the player has switched them off
  void HideTip(int group);
  bool isShowPurchased() const;
  bool isShowBuyTipByPop() const;
  void TryEndCost();
  SFurnitureTip GetFirstShowFurnitureTip() const;  // the tip of group 0 if everything is bought

  void RefreshScenery();  // call it when a visible change in the room is complete, to draw its meshes as one

 private:
  StaffFurnitureNode& Group(int group) const;  // throws if there is no such group
  void AddTrigger(SceneObject* plane);
  void CreateBadge();
  void SetLocked(bool locked);

  int _roomId = 0;
  std::vector<Ref<StaffFurnitureNode>> _staffFurnitureNodes;
  int _unlockIndex = 1;
  Ref<SceneObject> rect_roomLock;
  const Meta房间经验表_Entity* _roomData = nullptr;
  Ref<SceneObject> trans_lockCenter;
  std::vector<Ref<SceneObject>> _planeTransList;
  float _totalExp = 0;
  std::vector<Ref<SceneObject>> triggers_;  // one above each piece of floor
  bool isLocked_ = false;
};

#pragma once

#include <vector>

#include "framework/engine_names.h"
#include "state/tables/staff_excel_config.h"

class Fly3DToUI;
class StaffFurnitureNode;
class StaffRoom;

// One house: its rooms, its marked positions, and the progress of unlocking its rooms.
class StaffScene : public Component {
 public:
  Ref<SceneObject> houseTrans;
  std::vector<Ref<StaffRoom>> rooms;  // sorted by id
  int curLockRoomId = -1;             // the first locked room; one past the last when all are open
  Ref<SceneObject> btnTipsParent;
  Ref<SceneObject> rectRoomLockParent;
  Ref<SceneObject> PlayerBornTrans, FriendBornTrans, PetBornTrans, PetHouseTrans, MailBoxTrans;

  StaffScene* Init(int houseId, SceneObject* house);  // `house` is a fresh copy of the template
  int houseId() const { return _houseId; }
  void Show();
  void Hide();

  // Updates the progress bar and the rooms from the saved experience. Unless `isInit`, stars fly from
  // `originPos` to the bar, and the camera shows a newly unlocked room. Returns whether the camera does so.
  bool RefreshExp(Vec3 originPos, bool isInit);
  void UnlockRoom();  // opens and locks the rooms according to curLockRoomId

  void RefreshBuyTip();
  void ForceHideAllBuyTip();
  void TryEndCost();

  StaffFurnitureNode* GetFurnitureNode(int groupId) const;
  int GetRoomIndexByRoomId(int roomId) const;
  StaffRoom* GetRoomByRoomId(int roomId) const;
  int GetInRoomId(Vec3 point, float margin) const;
  bool IsShutOut(Vec3 point) const;  // outside a gate that only a story opens

  void ShowSpecialOrderEntrance(bool isShow);
  void OpenMailBoxAni();

 private:
  struct Progress {
    int lockRoomId = 0;
    float curExp = 0, totalValue = 0;  // experience collected, and needed to open the room
  };

  void CreateRooms();
  void CarveOuterWalls();
  Progress MeasureExp() const;  // also reports a completed house to the analytics
  void RefreshBar(Progress progress, bool isInit, std::function<void()> then = {});
  Routine ShowGain(Vec3 originPos, Progress progress, Ref<SceneObject> openedLock);
  Routine ShowOpening(Vec3 lockPos);

  int _houseId = 0;
  const TableRows<Meta房间经验表_Entity>* dataList = nullptr;
  Ref<Fly3DToUI> expFly3DToUI;
  float _totalExp = 0;
  int runningGains_ = 0;  // calls of ShowGain under way, which may control the camera
};

/*
 * Keeps one house in step with the saved experience. Init collects the rooms and their table, and
 * has to run first, because the other methods rely on the house, the rooms and the table that it
 * sets. After that, MeasureExp turns the saved total into the id of the first locked room,
 * RefreshExp stores it in curLockRoomId, and UnlockRoom and RefreshBuyTip bring the rooms in line
 * with it. Outside initialisation these steps are spread over routines on this component, which
 * wait for the stars, the bar and the camera in turn; Hide cuts them short and cleans up after
 * them.
 */
#include "staff/house/staff_scene.h"

#include "engine/animation/animator.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "framework/signal.h"
#include "framework/tessel/res.h"
#include "sdk/analytics.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_tools.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/views/staff_ui_special_order_button.h"
#include "staff/views/staff_ui_top_progress_bar.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/staff_save_data.h"

namespace {

using Cameras = StaffVirtualCameraManager;

constexpr char kStarsTemplate[] = "Assets/GameStaff/Prefab/经验获得.prefab";
constexpr int kRoomsChild = 1;
// Stands both for a lock id that hasn't been measured yet and for a point outside the rooms.
constexpr int kNoRoom = -1;
constexpr float kLockHeight = 1;
constexpr float kFireworksDelay = 0.75f;
constexpr float kOpeningSeconds = 1.5f;
constexpr float kLingerSeconds = 1;

}  // namespace

StaffScene* StaffScene::Init(int houseId, SceneObject* house) {
  _houseId = houseId;
  curLockRoomId = kNoRoom;
  dataList = &StaffExcelConfig::RoomsOf(houseId);
  if (!btnTipsParent) {
    btnTipsParent =
        SceneObject::Create(Concat("购买提示父节点_", houseId), StaffManager::Instance()->TempLayer);
  }
  // Lies below btnTipsParent, so Show and Hide switch both parents by switching one.
  if (!rectRoomLockParent) rectRoomLockParent = SceneObject::Create("房间锁父节点", btnTipsParent);
  houseTrans = house;
  house->SetParent(Object());

  CreateRooms();
  StaffSaveData::SaveFurnitureStatue();
  PlayerBornTrans = house->FindInChildren("玩家出生点");
  FriendBornTrans = house->FindInChildren("女友出生点");
  PetBornTrans = house->FindInChildren("宠物出生点");
  PetHouseTrans = house->FindInChildren("宠物的窝");
  MailBoxTrans = house->FindInChildren("邮箱位置");
  CarveOuterWalls();
  return this;
}

void StaffScene::CreateRooms() {
  rooms.clear();
  for (SceneObject* object : houseTrans->NeedChild(kRoomsChild)->Children()) {
    const Meta房间经验表_Entity* row = StaffExcelConfig::GetRoomByName(_houseId, object->name);
    // A child without a table row is switched off and left out of `rooms`, so the lookups by id
    // can't return it and its experience isn't counted.
    object->SetActive(row != nullptr);
    if (!row) {
      Error("房间 ", object->name, " 不存在");
      continue;
    }
    StaffRoom* room = object->Add<StaffRoom>();
    room->Init(*row, _houseId);
    rooms.push_back(room);
    _totalExp += room->TotalExp();
  }
  // GetRoomIndexByRoomId returns positions in this order, not in the order of the children in the
  // scene.
  std::ranges::sort(rooms, {}, [](const Ref<StaffRoom>& room) { return room->RoomId(); });
}

void StaffScene::CarveOuterWalls() {
  const SceneObject* walls = Object()->FindContaining("外墙_small");
  if (!walls) return;
  for (SceneObject* wall : walls->Children()) {
    if (wall->name.find("外墙") != std::string::npos && wall->Get<engine::BoxCollider>()) {
      // GetOrAdd keeps a wall that already has an obstacle from getting a second one.
      wall->GetOrAdd<engine::NavObstacle>();
    }
  }
}

void StaffScene::Show() {
  Object()->SetActive(true);
  btnTipsParent->SetActive(true);
  RefreshExp(kZero, /*isInit=*/true);
}

void StaffScene::Hide() {
  // Comes first, so that a burst that is still spreading can't report its landing to a hidden
  // house.
  if (expFly3DToUI) expFly3DToUI->Stop();
  Object()->SetActive(false);
  btnTipsParent->SetActive(false);
  if (runningGains_ == 0) return;
  // The decrement at the end of ShowGain isn't reached by a routine that was cut short, so the
  // count is cleared here.
  runningGains_ = 0;

  // The routines of ShowGain ended when this object was deactivated, and can't give the camera back.
  Cameras::UnActiveLookFurniture({}, /*canNotOperate=*/false);
  // The call above has already replaced the pending camera callback with one that restores the
  // blend. This one switches the guide camera off at once.
  Cameras::UnActiveStaffGuideVcam2();
}

// Experience

StaffScene::Progress StaffScene::MeasureExp() const {
  // Pays for the rooms in table order. With costs of 100, 200 and 300 for rooms 1 to 3 and 250
  // saved, room 1 leaves 150, which is less than 200, so the result is room 2 with 150 of 200. An
  // exact match opens the room: 300 saved gives room 3 with 0 of 300. UnlockRoom opens the ids
  // below the result, so the rows must come in rising order of id.
  float rest = StaffSaveData::GetExp();
  float paid = 0;
  int lastId = 0;
  for (const Meta房间经验表_Entity& row : *dataList) {
    if (rest < row.lvExp) return {row.id, rest, static_cast<float>(row.lvExp)};
    rest -= row.lvExp;
    paid += row.lvExp;
    lastId = row.id;
  }
  Analytics::LogEvent("用户等级", {{"level", lastId - 1}, {"type", "房屋等级"}});
  // With all rooms paid, the bar measures the rest against what the house offers beyond their
  // cost. If the rooms cost 600, _totalExp is 900 and 650 is saved, it shows 50 of 300.
  return {lastId + 1, rest, _totalExp - paid};
}

bool StaffScene::RefreshExp(Vec3 originPos, bool isInit) {
  const Progress progress = MeasureExp();
  // The old id is kept for the comparison below. The rooms themselves don't change until
  // UnlockRoom runs, which ShowGain may put off until the camera has arrived.
  const int lastLockRoomId = std::exchange(curLockRoomId, progress.lockRoomId);
  Log("当前关卡ID: ", curLockRoomId);

  // Without an earlier id there is nothing to compare with, so the rooms are updated at once,
  // without stars or camera.
  if (isInit || lastLockRoomId == kNoRoom) {
    RefreshBar(progress, isInit);
    UnlockRoom();
    if (isInit) {
      ShowSpecialOrderEntrance(StaffView_MainUI::Instance()->IsMainUIShown());
    } else {
      RefreshBuyTip();
    }
    return false;
  }
  // Null if no further room has been unlocked, or if the house lacks that room.
  const StaffRoom* opened = lastLockRoomId < curLockRoomId ? GetRoomByRoomId(lastLockRoomId) : nullptr;
  // If one gain opens several rooms, the camera visits the first of them. Going from lock id 2 to
  // 4 shows room 2, while UnlockRoom opens both 2 and 3.
  const Ref<SceneObject> lock = opened ? opened->LockCenterTrans() : nullptr;
  StartRoutine(ShowGain(originPos, progress, lock));
  return lock;
}

void StaffScene::RefreshBar(Progress progress, bool isInit, std::function<void()> then) {
  StaffView_MainUI::UI_TopProgressBar->Refresh(progress.lockRoomId, *dataList, progress.curExp,
                                               progress.totalValue, isInit, std::move(then));
}

Routine StaffScene::ShowGain(Vec3 originPos, Progress progress, Ref<SceneObject> openedLock) {
  ++runningGains_;
  const HudHold hud = StaffView_MainUI::Instance()->StartUnlockRoom();

  // Created for the first gain and then reused, so overlapping gains share one list of particles.
  if (!expFly3DToUI)
    expFly3DToUI = Res::createObj(kStarsTemplate, StaffManager::Instance()->TempLayer)->Get<Fly3DToUI>();
  const Signal landed;
  expFly3DToUI->Fly(originPos, StaffView_MainUI::UI_TopProgressBar->slider_handleBar, landed.Callback());
  co_await landed.Wait();

  const Signal filled;
  RefreshBar(progress, false, filled.Callback());
  // For a new room the bar fills up before the camera leaves. Otherwise nothing waits for the bar,
  // and the rooms and tips are updated while it is still moving.
  if (openedLock) {
    co_await filled.Wait();
    co_await ShowOpening(openedLock->Position() + kUp * kLockHeight);
  } else {
    UnlockRoom();
    RefreshBuyTip();
  }
  --runningGains_;
  hud.Release();
}

Routine StaffScene::ShowOpening(Vec3 lockPos) {
  const Signal there, back;
  ForceHideAllBuyTip();
  Cameras::ActiveStaffGuideLookAtObject(lockPos, there.Callback(), /*canNotOperate=*/true);
  co_await there.Wait();

  UnlockRoom();
  // Runs alongside the wait below: the fireworks start 0.75 s after the unlocking, the tips return
  // at 1.5 s, and the camera may leave at 2.5 s.
  Delay(this, kFireworksDelay, [] { StaffView_MainUI::Instance()->ShowFireworksParticle(); });
  co_await Seconds(kOpeningSeconds);
  StaffManager::Instance()->ForceShowAllBuyTip();
  co_await Seconds(kLingerSeconds);

  // Other code may have taken over the camera during the wait. It then gives the camera back itself.
  if (Cameras::IsGuideLookingAt(lockPos)) {
    Cameras::UnActiveStaffGuideVcam(back.Callback());
    co_await back.Wait();
  }
  // Needed if the camera was taken over, since the block above, whose callback also hides the
  // overlay, was then skipped.
  Cameras::HideGuideCanNotOperateUI();
}

void StaffScene::UnlockRoom() {
  for (const Ref<StaffRoom> room : rooms) {
    // The room with the id curLockRoomId is itself still locked: with 3, rooms 1 and 2 open, and 3
    // and above lock.
    if (room->RoomId() < curLockRoomId) {
      room->Unlock();
    } else {
      room->Lock();
    }
  }
  StaffManager::Instance()->RefreshFriendPos(/*isInit=*/false);
  StaffManager::Instance()->RefreshPetPos(/*isInit=*/false, kZero);
}

// Buy tips

void StaffScene::RefreshBuyTip() {
  for (const Ref<StaffRoom> room : rooms) {
    if (room->RoomId() < curLockRoomId) {
      room->ShowTip();
    } else {
      room->HideTip();
    }
  }
}

// StaffManager has already switched all tips off, so ShowTip hides each of them.
void StaffScene::ForceHideAllBuyTip() {
  for (const Ref<StaffRoom> room : rooms) room->ShowTip();
}

void StaffScene::TryEndCost() {
  for (const Ref<StaffRoom> room : rooms) room->TryEndCost();
}

// Finding groups and rooms

StaffFurnitureNode* StaffScene::GetFurnitureNode(int groupId) const {
  for (const Ref<StaffRoom> room : rooms) {
    if (StaffFurnitureNode* group = room->GetFurnitureNode(groupId)) return group;
  }
  return nullptr;
}

int StaffScene::GetRoomIndexByRoomId(int roomId) const {
  // Ids may have gaps, so they are searched for and not used as an index. With rooms 1, 2 and 4,
  // id 4 gives index 2 and id 3 gives -1.
  const auto found =
      std::ranges::find_if(rooms, [&](const StaffRoom* room) { return room->RoomId() == roomId; });
  return found == rooms.end() ? -1 : static_cast<int>(found - rooms.begin());
}

StaffRoom* StaffScene::GetRoomByRoomId(int roomId) const {
  const int index = GetRoomIndexByRoomId(roomId);
  return index < 0 ? nullptr : rooms[index].Get();
}

int StaffScene::GetInRoomId(Vec3 point, float margin) const {
  // Where the margin makes two rooms overlap, the one with the lower id wins, because the rooms
  // are sorted.
  for (const Ref<StaffRoom> room : rooms) {
    if (room->InThisRoom(point, margin)) return room->RoomId();
  }
  return kNoRoom;
}

bool StaffScene::IsShutOut(Vec3 point) const {
  const SceneObject* gate = houseTrans->FindChild("空气墙(正门)");
  // Compares z alone, so everything on the lower side of the gate counts as outside, however far
  // to the left or right. A house without the gate shuts nobody out.
  return gate && point.z < gate->Position().z;
}

// The mailbox

void StaffScene::ShowSpecialOrderEntrance(bool isShow) {
  if (!MailBoxTrans) return;
  const SceneObject* original = StaffView_MainUI::Instance()->Special_Order_Button;
  // The copy is made once; later calls find it as a child and just switch its parent.
  if (original && MailBoxTrans->ChildCount() == 0) {
    const Ref<SceneObject> entrance = Copy(original, MailBoxTrans);
    StaffTools::MakeWorldSign(entrance);
    entrance->SetLocalPosition(kZero);
    // MakeWorldSign restores the state that the copy came with, and the original button may be
    // hidden at this moment.
    entrance->SetActive(true);
  }
  MailBoxTrans->SetActive(isShow);

  auto* button = isShow ? MailBoxTrans->GetInChildren<StaffUI_SpecialOrderButton>() : nullptr;
  if (!button) return;
  const bool locked = !StaffSaveData::IsSpecialOrderUnlock();
  button->lock_obj->SetActive(locked);
  if (locked) button->unlock_obj->SetActive(false);
}

void StaffScene::OpenMailBoxAni() {
  const SceneObject* mailbox = houseTrans->FindInChildren("交互_信箱");
  if (auto* animator = mailbox ? mailbox->GetInChildren<engine::Animator>() : nullptr)
    animator->SetTrigger("open");
}

/*
 * Shows the player where to go for the first task in the list. Go sets up the hand on first use,
 * clears any earlier one and passes the task to GoToGuide, which chooses by kind. Furniture to buy
 * gets a camera trip there and back; if the shown house has none to offer, the hand points at the
 * button that switches houses. Tasks without furniture point at the play button. FurnitureFor
 * picks furniture by the same rules but shows nothing, and all these choices look only at the
 * house now on screen.
 */
#include "staff/tasks/staff_task_go_to_guide.h"

#include "engine/animation/animator.h"
#include "framework/tessel/ui.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/tasks/staff_task.h"
#include "staff/tasks/staff_task_manager.h"
#include "staff/views/staff_hud_panels.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/game_config.h"

using enum StaffTaskTypeEnum;

namespace {

using Cameras = StaffVirtualCameraManager;

constexpr char kView[] = "Assets/GameStaff/Prefab/UI/StaffView_GuideTaskGoTo.prefab";
constexpr float kLookSeconds = 1;
constexpr float kFromTheSide = -90;

Ref<StaffScene> House() { return StaffManager::Instance()->curStaffScene; }
// Rooms open in order of their ids: with curLockRoomId at 3, room 2 is open and room 3 isn't.
bool IsOpen(const StaffRoom& room) { return room.RoomId() < House()->curLockRoomId; }

// Returns the group itself or, if it isn't on offer yet, the group to buy first.
StaffFurnitureNode* NextPurchaseFor(int groupId) {
  StaffFurnitureNode* group = House()->GetFurnitureNode(groupId);
  if (!group) return nullptr;
  const StaffRoom& room = *group->staffRoom;
  // Nothing in a closed room can be bought yet, so the search moves to the open rooms.
  if (!IsOpen(room)) return StaffTaskGoToGuide::GetUnlockAndNotBoughtMinPriceFurniture(/*isFirstBuy=*/true);
  // In a room whose unlockIndex is 1, a group with item_unlockgroup 2 has to wait, and the room's
  // first unbought group comes before it.
  const bool isOffered = group->FurnitureData().item_unlockgroup <= room.unlockIndex();
  return isOffered ? group : room.GetFirstNotBoughtFurnitureGroup();
}

bool IsShown(int houseId) { return houseId == House()->houseId(); }
bool IsForAnyHouse(StaffTaskTypeEnum kind) { return kind == 解锁家具数量 || kind == 购买家具数量; }
bool IsForAWholeHouse(StaffTaskTypeEnum kind) { return kind == 整栋家具全解锁 || kind == 房屋达到指定等级; }

// Returns the first of the task's furniture groups in which nothing is bought yet, or else its first group.
// Empty if the task isn't about certain furniture.
std::optional<int> WantedGroup(const StaffTask_Base& task) {
  const auto* furniture = dynamic_cast<const StaffTask_Furniture*>(&task);
  if (!furniture || furniture->TaskConditions.empty()) return std::nullopt;
  for (const int groupId : furniture->TaskConditions) {
    // The same limit as in StaffTask_Furniture::Qualifies, where a count of 1 isn't a purchase
    // yet.
    if (StaffSaveData::GetPurchasedCountByGroup(groupId) <= 1) return groupId;
  }
  // Reached when each group has a purchase. A task for a high-level variant still needs its group
  // then, so the player is led back to it.
  return furniture->TaskConditions.front();
}

}  // namespace

// Choosing the furniture to show

StaffFurnitureNode* StaffTaskGoToGuide::FurnitureFor(int taskId) {
  const StaffTask_Base& task = StaffTaskManager::Instance()->GetIStaffTask(taskId);
  const StaffTaskTypeEnum kind = StaffTaskData::KindOf(taskId);
  // Groups are looked up in the current scene, so a task tied to another house has no furniture
  // here.
  if (!IsForAnyHouse(kind) && !IsShown(task.houseId())) return nullptr;
  if (IsForAnyHouse(kind) || IsForAWholeHouse(kind))
    return GetUnlockAndNotBoughtMinPriceFurniture(/*isFirstBuy=*/true);
  const std::optional<int> group = WantedGroup(task);
  return group ? NextPurchaseFor(*group) : nullptr;
}

StaffFurnitureNode* StaffTaskGoToGuide::GetUnlockAndNotBoughtMinPriceFurniture(bool isFirstBuy) {
  StaffFurnitureNode* found = nullptr;
  for (const Ref<StaffRoom> room : House()->rooms) {
    if (!IsOpen(*room)) continue;
    StaffFurnitureNode* offer = *ABTestSetting::IsHotelMode || isFirstBuy
                                    ? room->GetFirstNotBoughtFurnitureGroup()
                                    : room->GetCanBoughtCheapestFurnitureGroup();
    // Each offer replaces the one before, so the last open room that has one decides.
    if (offer) found = offer;
  }
  // If no room has an offer on the first pass, a second one takes the first unbought group of a
  // room instead. It passes true, so the recursion ends there.
  return found || isFirstBuy ? found : GetUnlockAndNotBoughtMinPriceFurniture(/*isFirstBuy=*/true);
}

// Showing the way

void StaffTaskGoToGuide::Go() {
  if (!_view_TaskGoToGuide) {
    _view_TaskGoToGuide = UI::addView(kView, UI::Layer::bottom);
    _view_TaskGoToGuide->SetParent(StaffView_MainUI::Instance()->Object()->NeedInChildren("GreenholdMataUi"));
    _goGuideObj = _view_TaskGoToGuide->NeedChild(0);
    // Kept so that each turn starts from the original angle and turns don't add up.
    _initGoGuideAngle = _goGuideObj->LocalEuler();
  }
  HideFinger();
  GoToGuide(StaffTaskData::GetFirstTaskId());
}

void StaffTaskGoToGuide::GoToGuide(int taskId) {
  const StaffTaskTypeEnum kind = StaffTaskData::KindOf(taskId);
  // Buying a house and the placeholder kind have nothing to point at, so the hand just stays
  // hidden.
  if (!StaffTaskManager::Instance()->IsLive(taskId) || kind == 购买新房屋 || kind == 敬请期待) return;
  const StaffTask_Base& task = StaffTaskManager::Instance()->GetIStaffTask(taskId);
  if (IsForAnyHouse(kind)) return LeadTo(GetUnlockAndNotBoughtMinPriceFurniture(/*isFirstBuy=*/true));
  if (IsForAWholeHouse(kind)) return GuideUnlockHouseAllFurniture(task.houseId(), /*isFirstBuy=*/true);
  const std::optional<int> group = WantedGroup(task);
  if (group) {
    GuideUnlockFurniture(task.houseId(), *group);
  } else {
    // What remains are tasks that progress by playing days, not by buying.
    ShowGoGuideToDay();
  }
}

void StaffTaskGoToGuide::GuideUnlockFurniture(int houseId, int furnitureID) {
  LeadTo(IsShown(houseId) ? NextPurchaseFor(furnitureID) : nullptr);
}

void StaffTaskGoToGuide::GuideUnlockHouseAllFurniture(int houseId, bool isFirstBuy) {
  LeadTo(IsShown(houseId) ? GetUnlockAndNotBoughtMinPriceFurniture(isFirstBuy) : nullptr);
}

void StaffTaskGoToGuide::LeadTo(const StaffFurnitureNode* group) {
  // Null means either that the task's house isn't the one shown or that nothing here is left to
  // buy. Both lead to the switch button.
  if (group) {
    GuideFurnitureMoveCamera(group->UI3DBuyTrans->Position());
  } else {
    ShowGoGuideToSwitchHouse();
  }
}

void StaffTaskGoToGuide::GuideFurnitureMoveCamera(Vec3 targetPos) {
  StaffManager::Instance()->RefreshBuyTip();
  // The callbacks keep the tips hidden. If another camera move drops the callbacks, the tips appear again.
  const std::shared_ptr<void> tips = StaffManager::Instance()->HoldBuyTips();
  // The inner callback does nothing but own a copy of `tips`, which extends the hold over the
  // camera's way back.
  const auto goBack = [tips] { Cameras::UnActiveStaffGuideVcam([tips] {}); };
  Cameras::ActiveStaffGuideLookAtObject(
      targetPos, [=, this] { Delay(this, kLookSeconds, goBack); }, /*canNotOperate=*/true);
}

void StaffTaskGoToGuide::ShowGoGuideToDay() { ShowHand(StaffView_MainUI::UI_ButtonDownProp->btnPlay, 0); }

void StaffTaskGoToGuide::ShowGoGuideToSwitchHouse() {
  ShowHand(StaffView_MainUI::UI_LeftUpPanel->houseSwitchBtn, kFromTheSide);
}

// Waits for a frame, until the HUD is back in its place.
void StaffTaskGoToGuide::ShowHand(Ref<SceneObject> button, float turn) {
  // The handle lets HideFinger cancel a hand that hasn't appeared yet.
  showing_ = Delay(this, 0, [=, this] {
    _goGuideObj->SetLocalEuler(_initGoGuideAngle + Vec3(0, 0, turn));
    _goGuideObj->SetPosition(button->Position());
    _goGuideObj->SetActive(true);
    _goGuideObj->Need<engine::Animator>()->Play("GuideHandSideways");
  });
}

void StaffTaskGoToGuide::HideFinger() {
  showing_.Stop();
  // Null until Go has run for the first time.
  if (_goGuideObj) _goGuideObj->SetActive(false);
}

void StaffTaskGoToGuide::OnDestroy() {
  SingletonBehaviour::OnDestroy();
  // The view hangs under the main UI, not under this object, so it has to be destroyed separately.
  Destroy(_view_TaskGoToGuide);
}

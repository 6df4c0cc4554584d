/*
 * Turns the child objects of a room into furniture groups and its floor pieces into triggers that
 * detect the player. Init sorts the groups, and the `group` arguments of the other methods are
 * positions in that sorted list. A first purchase through Buy moves _unlockIndex on and hands the
 * experience to the scene, which reports whether a room has opened. Lock and Unlock both work
 * through SetLocked, which makes the same triggers solid or passable. For the buy tips, the room
 * combines the switches in StaffManager with what has been bought.
 */
#include "staff/house/staff_room.h"

#include "engine/animation/animator.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/scenery.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "framework/tag_layer.h"
#include "framework/tessel/res.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_tools.h"
#include "staff/house/staff_triggers.h"
#include "staff/people/staff_role_logic.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/tasks/staff_task_go_to_guide.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/feed_back_manager.h"
#include "state/save/staff_task_data.h"
#include "state/staff_global_data.h"
#include "state/tables/new_config.h"
#include "state/tables/staff_excel_config.h"
#include "views/currency_tools.h"

namespace {

using engine::BoxCollider;
using engine::MeshRenderer;

constexpr char kFloorName[] = "地板";
constexpr char kLockCentreName[] = "LockCenter";
constexpr float kTriggerHeight = 2;
constexpr float kBadgeHeight = 1;
constexpr float kBadgeOpenSeconds = 1;
constexpr float kThudDelay = 0.2f;
constexpr Color kLockedTint{0.82f, 0.88f, 1.f};  // pale blue, so that locked rooms look cold

// Uses the mesh's own bounds, which a rotation doesn't widen as it does world bounds. A mesh of 10
// by 10 at scale 0.5 gives 5 by 5.
Vec3 FloorSize(const MeshRenderer& floor) {
  return floor.GetMesh()->LocalBounds().Size() * floor.Object()->WorldScale();
}

// A radius set by the guide wins over the one from the config table.
float RadiusOr(float guided, float usual) { return guided == StaffTaskGoToGuide::kNoRadius ? usual : guided; }

}  // namespace

void StaffRoom::Init(const Meta房间经验表_Entity& row, int houseId) {
  _roomData = &row;
  _roomId = row.id;
  _staffFurnitureNodes.clear();
  trans_lockCenter = Object()->FindChild(kLockCentreName);

  SceneObject* rawFloor = nullptr;
  for (SceneObject* child : Object()->Children()) {
    if (child->name == kLockCentreName || child->name == kFloorName) continue;
    const meta家具表_Entity* furniture = StaffExcelConfig::GetMetaFurnitureByName(houseId, child->name);
    // A child without a row in the furniture table is switched off and reported, and the room goes
    // on without it.
    child->SetActive(furniture != nullptr);
    if (!furniture) {
      Error("家具 ", child->name, " 不存在");
      continue;
    }
    StaffFurnitureNode* group = child->GetOrAdd<StaffFurnitureNode>();
    group->Init(this, child->name, *furniture, houseId);
    _staffFurnitureNodes.push_back(group);
    // The raw floor is kept as the measure of the room's area, in case there is no child made for
    // that purpose.
    if (child->name.find(kFloorName) != std::string::npos) rawFloor = child->FindContaining("毛胚房地板");
    _totalExp += furniture->exp;
  }
  // Sorted by unlock group, then by id: (2, 3), (1, 15), (1, 12) become (1, 12), (1, 15), (2, 3),
  // so group 0 is the one with id 12. RefreshUnlockIndex and the searches for the first unbought
  // group depend on this order.
  std::ranges::sort(_staffFurnitureNodes, {}, [](const Ref<StaffFurnitureNode>& group) {
    return std::pair(group->FurnitureData().item_unlockgroup, group->FurnitureData().id);
  });
  RefreshUnlockIndex();
  GenerateRoomTrigger(rawFloor);
}

void StaffRoom::RefreshUnlockIndex() {
  // Ends at the unlock group of the first group without a purchase. With unlock groups 1, 1, 2, 3
  // and the first two bought, the result is 2. If everything is bought it is the last value, 3,
  // and a room without furniture keeps 1.
  _unlockIndex = 1;
  for (const Ref<StaffFurnitureNode> group : _staffFurnitureNodes) {
    _unlockIndex = group->FurnitureData().item_unlockgroup;
    if (group->GetPurchasedCount() == 0) break;
  }
}

void StaffRoom::RefreshScenery() {
  if (auto* scenery = Get<engine::Scenery>()) scenery->Refresh();
}

// The floor

void StaffRoom::GenerateRoomTrigger(SceneObject* floor) {
  // A child with exactly this name takes precedence over the floor passed in. It serves as a
  // measure only, so its own colliders are switched off and the triggers made from it do the work.
  if (SceneObject* measure = Object()->FindChild(kFloorName)) {
    floor = measure;
    for (BoxCollider* box : floor->GetAllInChildren<BoxCollider>()) box->SetEnabled(false);
  }
  _planeTransList.clear();
  // Without a floor the room gets no triggers, and InThisRoom is false for every point.
  if (!floor) return;
  // Includes hidden pieces: the raw floor still defines the room's area when another floor replaces it.
  for (const MeshRenderer* piece : floor->GetAllInChildren<MeshRenderer>(true)) AddTrigger(piece->Object());
}

void StaffRoom::AddTrigger(SceneObject* plane) {
  SceneObject* object =
      SceneObject::Create(FormatText("房间触发器_{0}_{1}", _roomId, _planeTransList.size()), Object());
  object->SetRotation(plane->Rotation());
  BoxCollider* box = object->Add<BoxCollider>();
  box->SetTrigger(true);
  // A collider on the floor piece sets the trigger's shape. Adding 2 to the height and 1 to the
  // centre keeps the bottom in place and raises the top by 2: a box from -0.05 to 0.05 then
  // reaches from -0.05 to 2.05.
  if (const BoxCollider* given = plane->Get<BoxCollider>()) {
    const Vec3 position = plane->Position();
    // A floor piece below height 0 gets its trigger at 0.
    object->SetPosition({position.x, std::max(position.y, 0.f), position.z});
    object->SetLocalScale(plane->LocalScale());
    box->SetSize(given->Size() + kUp * kTriggerHeight);
    box->SetCentre(given->Centre() + kUp * (kTriggerHeight / 2));
  } else {
    // Without a collider the mesh gives the size. FloorSize ignores rotation, which fits here
    // because the trigger object has already taken over the plane's rotation.
    const MeshRenderer& floor = *plane->Need<MeshRenderer>();
    object->SetPosition(floor.WorldBounds().Centre());
    box->SetSize(Flat(FloorSize(floor)) + kUp * kTriggerHeight);
    box->SetCentre(kUp * (kTriggerHeight / 2));
  }
  object->Add<StaffRoomTrigger>()->Init(_roomId);
  triggers_.push_back(object);
  _planeTransList.push_back(plane);
}

// A room may have several floor pieces, and being on one of them is enough.
bool StaffRoom::InThisRoom(Vec3 point, float margin) const {
  return std::ranges::any_of(_planeTransList,
                             [&](const SceneObject* plane) { return InThisRoom2(plane, point, margin); });
}

// Compares x and z and ignores the height. A positive margin shrinks the area on each side and a
// negative one widens it: a floor 6 wide around x = 10 with margin 0.5 covers 7.5 to 12.5, both
// ends included.
bool StaffRoom::InThisRoom2(const SceneObject* plane, Vec3 point, float margin) {
  const MeshRenderer& floor = *plane->Need<MeshRenderer>();
  const Vec3 centre = floor.WorldBounds().Centre();
  const Vec3 half = FloorSize(floor) / 2.f - margin;
  return centre.x - half.x <= point.x && point.x <= centre.x + half.x &&  //
         centre.z - half.z <= point.z && point.z <= centre.z + half.z;
}

// Furniture

StaffFurnitureNode& StaffRoom::Group(int group) const { return *_staffFurnitureNodes.at(group); }

// Takes the GroupId of the furniture, not a position in the list as the `group` arguments do.
// Returns null if the room has no such group.
StaffFurnitureNode* StaffRoom::GetFurnitureNode(int groupId) const {
  for (const Ref<StaffFurnitureNode> group : _staffFurnitureNodes) {
    if (group->GroupId() == groupId) return group;
  }
  return nullptr;
}

StaffFurnitureNode* StaffRoom::GetFirstNotBoughtFurnitureGroup() const {
  for (const Ref<StaffFurnitureNode> group : _staffFurnitureNodes) {
    if (group->GetPurchasedCount() == 0) return group;
  }
  return nullptr;
}

StaffFurnitureNode* StaffRoom::GetCanBoughtCheapestFurnitureGroup() const {
  StaffFurnitureNode* cheapest = nullptr;
  for (const Ref<StaffFurnitureNode> group : _staffFurnitureNodes) {
    // A cost of 0 takes the group out of the search, both for groups without a purchase and for
    // those whose next cost is 0. With costs 300, 0, 120 and 120 the third group wins, since a
    // later equal cost doesn't replace it.
    const uint64_t cost = group->GetPurchasedCount() > 0 ? group->GetFirstUnBuyCost() : 0;
    if (cost != 0 && (!cheapest || cost < cheapest->GetFirstUnBuyCost())) cheapest = group;
  }
  return cheapest;
}

bool StaffRoom::IsBought(int group) const { return Group(group).GetPurchasedCount() > 0; }
bool StaffRoom::IsFirstBuy(int group) const { return Group(group).IsFirstBuy(); }
bool StaffRoom::IsUsing(int group, int index) const { return Group(group).IsUsing(index); }
void StaffRoom::Using(int group, int index) { Group(group).Using(index); }
void StaffRoom::Preview(int group, int index) { Group(group).Preview(index); }
void StaffRoom::Cancel(int group) { Group(group).Refresh(); }

EFurnitureStatue StaffRoom::GetFurnitureStatue(int group, int index) const {
  return Group(group).GetFurnitureStatue(index);
}

int StaffRoom::Buy(int group, int index) {
  StaffFurnitureNode& node = Group(group);
  // Buying a variant again must not grant its coins and experience twice.
  if (node.GetFurnitureStatue(index) != EFurnitureStatue::Lock) return kBoughtAgain;

  node.Buy(index);
  Delay(this, kThudDelay,
        [] { FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().主界面家具); });
  const bool first = node.IsFirstBuy();
  StaffTaskData::BoughtFurniture(first);
  // A further variant of a group that already had its first purchase stops here: it is owned now,
  // but brings no experience.
  if (!first) return kBoughtAgain;

  node.SaveCosted();
  StaffSaveData::AddExp(node.FurnitureData().exp);
  StaffTaskData::AddHouseExp();
  // The experience and the unlock index are brought up to date before RefreshExp, so that the
  // scene works with the state after the purchase.
  RefreshUnlockIndex();
  const bool openedRoom =
      StaffManager::Instance()->curStaffScene->RefreshExp(node.uiTipsPos3D, /*isInit=*/false);
  if (!StaffStoryManager::IsPlaying(StaffStoryManager::kFirstPurchaseStory)) {
    FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().家具进度);
  }
  return openedRoom ? kOpenedRoom : kBoughtFirst;
}

// The lock

void StaffRoom::Lock() {
  SetLocked(true);
  // The sign is made at the first lock and reused if Lock is called again. A room without a lock
  // centre is locked without a sign.
  if (!rect_roomLock && trans_lockCenter) CreateBadge();
  if (rect_roomLock) rect_roomLock->SetActive(true);
}

void StaffRoom::Unlock() {
  const auto open = [this] {
    SetLocked(false);
    Destroy(rect_roomLock);
  };
  // With a visible sign, the room stays locked until the sign's closing animation has had its
  // second. Otherwise there is nothing to wait for.
  if (!rect_roomLock || !rect_roomLock->IsActive()) return open();
  rect_roomLock->NeedInChildren("Lock")->Need<engine::Animator>()->SetTrigger("Close");
  Delay(this, kBadgeOpenSeconds, open);
}

void StaffRoom::SetLocked(bool locked) {
  // Makes repeated calls harmless, so Lock and Unlock needn't check the state themselves.
  if (locked == isLocked_) return;
  isLocked_ = locked;
  ChangeLayer(Object(), locked ? TagLayer::layer_State_Lock() : TagLayer::layer_Default());
  for (const Ref<SceneObject> trigger : triggers_) {
    // A trigger lets the player through, while a plain collider stops him. The obstacle also
    // closes the area to path finding, so that no route leads into a locked room.
    trigger->Need<BoxCollider>()->SetTrigger(!locked);
    trigger->GetOrAdd<engine::NavObstacle>()->SetEnabled(locked);
  }
  for (auto* renderer : Object()->GetAllInChildren<engine::Renderer>(true))
    renderer->SetTint(locked ? kLockedTint : Color{});
  RefreshScenery();
}

void StaffRoom::CreateBadge() {
  // The sign hangs under the scene's lock parent and not under the room, so the room's tint and
  // layer changes don't touch it.
  rect_roomLock = Copy(StaffView_MainUI::UINode_RoomLockTip, NeedInParents<StaffScene>()->rectRoomLockParent);
  rect_roomLock->name = Concat("Tip_Lock_", _roomId);
  StaffTools::MakeWorldSign(rect_roomLock);
  rect_roomLock->SetPosition(trans_lockCenter->Position() + kUp * kBadgeHeight);
  const std::string icon =
      Concat(StaffGlobalData::ResPath().RoomIconPath, "/Icon", _roomData->roomId, ".png");
  rect_roomLock->NeedInChildren("HouseIcon")
      ->Need<engine::Image>()
      ->SetSprite(Res::getRes<engine::Sprite>(icon));
}

void StaffRoom::ChangeLayer(SceneObject* node, int layer) {
  node->SetLayer(layer);
  // The node itself gets the new layer, but everything below it keeps its own.
  if (node->name.find("PetHouseCollider") != std::string::npos) return;
  for (SceneObject* child : node->Children()) ChangeLayer(child, layer);
}

// Buy tips

bool StaffRoom::isShowPurchased() const { return StaffManager::Instance()->IsShowBuyTip(); }
bool StaffRoom::isShowBuyTipByPop() const { return StaffManager::Instance()->IsShowBuyTipByPop(); }

void StaffRoom::ShowTip() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  const Meta配置* config = StaffExcelConfig::metaConfig();
  const float inner = RadiusOr(StaffTaskGoToGuide::Instance()->innerRadius, config->innerRadius);
  const float outer = RadiusOr(StaffTaskGoToGuide::Instance()->outerRadius, config->outerRadius);
  const Vec3 player = hub->roleLogic->Object()->Position();
  for (int group = 0; group < std::ssize(_staffFurnitureNodes); ++group) {
    Group(group).ShowTip(group, hub->PlayerInRoomId(), player, inner, outer, *CurrencyTools::targetGoldCount);
  }
}

void StaffRoom::HideTip() {
  for (int group = 0; group < std::ssize(_staffFurnitureNodes); ++group) HideTip(group);
}

void StaffRoom::HideTip(int group) {
  SceneObject* tip = Group(group).btnTip;
  // Tips of groups without a purchase stay, whatever the switch says, since they offer something
  // new.
  if (tip && !isShowPurchased() && IsBought(group)) tip->SetActive(false);
}

void StaffRoom::TryEndCost() {
  for (const Ref<StaffFurnitureNode> group : _staffFurnitureNodes) group->TryEndCost();
}

SFurnitureTip StaffRoom::GetFirstShowFurnitureTip() const {
  const auto tipOf = [&](int group) {
    return SFurnitureTip{Group(group).uiTipsPos3D, Group(group).btnTip, group};
  };
  // The first group that is on offer and not yet bought. The fallback below reads group 0, so the
  // room must have at least one group.
  for (int group = 0; group < std::ssize(_staffFurnitureNodes); ++group) {
    if (Group(group).FurnitureData().item_unlockgroup <= _unlockIndex && !IsBought(group))
      return tipOf(group);
  }
  return tipOf(0);
}

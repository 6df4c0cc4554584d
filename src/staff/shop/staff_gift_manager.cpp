/*
 * Turns packs in the player's inventory into boxes lying near him, and opens them when he walks
 * into one. Init or CreateNewGift starts LayOut, which looks for a free spot through GetGiftPos;
 * SpawnGiftItem then makes or updates the box and records it in giftObjDic. Touching a box leads
 * from StaffGiftTrigger to ShowGiftUIAfterGet, which removes the box, opens the packs into a
 * GiftHaul and hands that to the gift view. The inventory decides the counts, so it has to hold
 * the packs before a box is made.
 */
#include "staff/shop/staff_gift_manager.h"

#include "engine/animation/animator.h"
#include "engine/interface/text.h"
#include "engine/physics/collider.h"
#include "framework/tag_layer.h"
#include "framework/tessel/res.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_tools.h"
#include "staff/people/staff_role_logic.h"
#include "staff/shop/staff_ui_gift.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kBoxTemplate[] = "Assets/Arts/装扮皮肤功能/礼包_世界.prefab";
constexpr char kPlainModel[] = "box1";

constexpr int kRings = 14;
constexpr int kTriesPerRing = 100;  // in the first ring around the player; the wider ones get more
constexpr float kRingWidth = 0.3f;
constexpr float kWidestRing = 3;
constexpr float kBoxHeight = 0.2f;

}  // namespace

void GiftHaul::Open(int packId) {
  // Read before OpenGiftBag adds the items, or all of them would look owned already.
  OrderedMap<int, StackableItem> owned = ItemDataSystem::OwnedItems();
  for (const int item : ItemDataSystem::OpenGiftBag(packId, /*isGet=*/true)) {
    items.push_back(item);
    isNew.push_back(!owned.Contains(item));
    // If a pack holds item 7 twice and the player had none, isNew gets true, then false.
    owned[item] = {};
  }
}

void StaffGiftTrigger::OnTriggerStay(Collider* other) {
  if (other->Object()->Layer() == TagLayer::layer_Player() && StaffView_MainUI::Instance()->IsMainUIShown())
    StaffGiftManager::Instance()->ShowGiftUIAfterGet(id, count, /*isFromGiftTrigger=*/true);
}

// Boxes

// Makes the missing boxes. A box that already has the right number of packs stays where it is.
void StaffGiftManager::Init() {
  for (const auto& [giftId, count] : ItemDataSystem::GetGiftPackListById()) {
    const auto box = giftObjDic.find(giftId);
    // A box with the wrong count is laid out again with the full count, and the limit in
    // SpawnGiftItem puts it right: a box of 2 with 5 owned becomes min(2 + 5, 5) = 5.
    const bool isThere = box != giftObjDic.end() && box->second && box->second->count == count;
    if (count > 0 && !isThere) CreateNewGift(giftId, count, 0);
  }
}

void StaffGiftManager::CreateNewGift(int giftId, int count, float delay) {
  // The request is dropped, not queued. A delayed call comes through here again, so a story that
  // starts during the delay stops the box too.
  if (StaffStoryManager::IsPlaying()) return;
  if (delay > 0) {
    Delay(this, delay, [=, this] { CreateNewGift(giftId, count, 0); });
  } else {
    StartRoutine(LayOut(giftId, count));
  }
}

// Searches one ring per frame, because finding a free spot between a farm's plants can take a long time.
Routine StaffGiftManager::LayOut(int giftId, int count) {
  StaffView_MainUI::UI_ButtonDownProp->RefreshSkinBtn(true);
  std::optional<Vec3> place;
  for (int ring = 0; ring < kRings; ++ring) {
    place = GetGiftPos(ring);
    if (place) break;
    co_await NextFrame();
  }
  SpawnGiftItem(giftId, count, place.value_or(StaffManager::Instance()->roleLogic->Object()->Position()));
}

void StaffGiftManager::SpawnGiftItem(int giftId, int count, Vec3 position) {
  // A box never shows more packs than the player owns. Otherwise packs would count twice if Init makes a box
  // for them before a delayed CreateNewGift adds them.
  const int owned = ItemDataSystem::GetStackCount(giftId);
  // LayOut may have waited several frames, and the packs may have been opened meanwhile. Then an
  // old box has to go as well.
  if (owned < 1) return RemoveGiftBox(giftId);

  Ref<StaffGiftTrigger>& gift = giftObjDic[giftId];
  if (!gift) {
    const Ref<SceneObject> made = Res::createObj(kBoxTemplate, StaffManager::Instance()->TempLayer);
    ShowModel(&*made, giftId);
    gift = made->Add<StaffGiftTrigger>();
    gift->id = giftId;
  }
  gift->count = std::min(gift->count + count, owned);

  SceneObject* box = gift->Object();
  box->SetPosition(position);
  box->Need<Collider>()->SetEnabled(true);
  box->NeedInChildren<engine::Animator>()->SetTrigger("world_show");
  SceneObject* sign = box->NeedChild("sign");
  Vec3 hangsAt = sign->LocalPosition();
  const Vec3 player = StaffManager::Instance()->roleLogic->Object()->Position();
  hangsAt.x = std::copysign(hangsAt.x, position.x - player.x);  // or the sign would cover the player's face
  sign->SetLocalPosition(hangsAt);
  SceneObject* label = sign->NeedInChildren("堆叠数量");
  label->Need<engine::Text>()->SetText(Concat("x", gift->count));
  label->Parent()->SetActive(gift->count > 0);
}

// Switches on one model and leaves the others as they are, so the caller must start with them
// hidden, as StaffUI_Gift does in Begin.
SceneObject* StaffGiftManager::ShowModel(const SceneObject* models, int giftId) {
  const std::string& url = NewConfig::data_Items().Items.At(giftId).url;
  SceneObject* model = models->FindInChildren(url.empty() ? kPlainModel : url);
  if (model) {
    model->SetActive(true);
  } else {
    Log("找不到礼包对应的模型 - ", url);
  }
  return model;
}

void StaffGiftManager::RemoveGiftBox(int giftId) {
  const auto entry = giftObjDic.extract(giftId);
  if (entry && entry.mapped()) Destroy(entry.mapped()->Object());
}

void StaffGiftManager::RemoveAllGiftBox() {
  // The searches stop first, because a LayOut still waiting for its next frame would put down a
  // box after the others are gone.
  StopAllRoutines();
  while (!giftObjDic.empty()) RemoveGiftBox(giftObjDic.begin()->first);
}

// Ring 0 reaches 1 to each side, ring 1 reaches 1.3, and from ring 7 on the width stays at 3. The
// depth has no such limit and grows to 4.9 in ring 13.
std::optional<Vec3> StaffGiftManager::GetGiftPos(int ring) {
  const Ref<StaffManager> hub = StaffManager::Instance();
  const Vec3 player = hub->roleLogic->Object()->Position();
  const auto width = [](int rings) {
    return std::min(1 + static_cast<float>(rings) * kRingWidth, kWidestRing);
  };
  const float inner = ring > 0 ? width(ring - 1) : 0, outer = width(ring);
  const float depth = 1 + static_cast<float>(ring) * kRingWidth;
  for (int i = 0; i < (ring + 1) * kTriesPerRing; ++i) {
    // Each try tests two spots: one in the strip that this ring adds on the left, then one across
    // the whole width. In ring 1, x runs from -1.3 to -1, then from -1.3 to 1.3.
    for (const float rightmost : {-inner, outer}) {
      const Vec3 spot = player + Vec3{Random::Range(-outer, rightmost), 0, Random::Range(-depth, depth)};
      if (!JudgePosition(hub->PlayerInRoomId(), spot + kUp)) return spot + kUp * kBoxHeight;
    }
  }
  return {};
}

bool StaffGiftManager::JudgePosition(int roomId, Vec3 position) {
  return StaffTools::JudgePosition(roomId, position, /*containsPlayerCollider=*/true);
}

// Opening

void StaffGiftManager::ShowGiftUIAfterGet(int giftBagId, int count, bool isFromGiftTrigger) {
  if (isFromGiftTrigger) {
    // If the player touches two boxes at once, the second waits, or its items would replace the first one's.
    if (StaffView_MainUI::UINode_Gift->Object()->IsActiveSelf()) return;
    // The count on the box may be out of date. The shop's call skips this limit, since Give has
    // just added its packs.
    count = std::min(count, ItemDataSystem::GetStackCount(giftBagId));
    StaffSaveData::RemoveGiftBoxPos(giftBagId);
    RemoveGiftBox(giftBagId);
  }
  GiftHaul haul;
  for (int i = 0; i < count; ++i) haul.Open(giftBagId);
  if (!haul.items.empty())
    StaffView_MainUI::UINode_Gift->Show(giftBagId, haul.items, haul.isNew, isFromGiftTrigger);
}

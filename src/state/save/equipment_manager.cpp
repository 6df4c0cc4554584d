/*
 * Keeps the outfit of each role in memory and writes the whole map to the staff save after a
 * change. Init has to run first: it repairs and loads the outfits, gives the player and the
 * companions a record, and reads which role is under control. EquipmenetSkin changes a copy of the
 * record through RemoveSkin or ReplaceSkin, which also report the effect through
 * showAttributeChange, and then stores and saves that copy.
 */
#include "state/save/equipment_manager.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/assets/describe.h"
#include "engine/storage/saves.h"
#include "framework/tessel/core.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

namespace {

using enum ESkinPart;
using Outfits = OrderedMap<int, RoleSkinData>;

constexpr int kNothing = RoleSkinData::kNothing;
constexpr int kPlayerRole = 0;
constexpr float kSecondTipSeconds = 1;

// Returns a reference, so callers can read and replace the garment through it. 上下装 ends up in the
// default case.
int& SlotOf(RoleSkinData& worn, ESkinPart part) {
  switch (part) {
    case 头部:
      return worn.Hat;
    case 上衣:
      return worn.Cloth;
    case 裤子:
      return worn.Pants;
    case 鞋子:
      return worn.Shoes;
    default:
      return worn.JumpsuitID;
  }
}

bool IsHalfOfSuit(ESkinPart part) { return part == 上衣 || part == 裤子; }

// Sets the flag and the three slots together, so they can't disagree: suit 7 puts 7 in all three,
// and kNothing empties them and clears the flag.
void SetSuit(RoleSkinData& worn, int suitId) {
  worn.isJumpsuit = suitId != kNothing;
  worn.JumpsuitID = worn.Cloth = worn.Pants = suitId;
}

// Nothing counts as 0, so a gain can be written as new minus old even when the slot was empty.
float ValueOf(int skinId) {
  return skinId == kNothing ? 0 : ItemDataSystem::GetSkinProperty(skinId).attributeValue;
}
const std::string& AttributeOf(int skinId) { return ItemDataSystem::GetSkinProperty(skinId).attributeType; }

// An item needs both the skin type and a row of its own among the skins, because later code reads
// its attribute from that row.
bool IsGarment(int itemId) {
  const 道具表_Entity* item = NewConfig::data_Items().Items.Get(itemId);
  return item && item->type == ItemTypeEnum::皮肤 &&
         NewConfig::data_ItemSkins().ItemSkins.Get(item->property);
}

void TakeOffUnknown(Outfits& outfits) {
  for (auto& [role, worn] : outfits) {
    // A suit has to go as a whole. The loop below would empty the slots but leave isJumpsuit set.
    if (worn.isJumpsuit && !IsGarment(worn.JumpsuitID)) SetSuit(worn, kNothing);
    for (int* slot : {&worn.JumpsuitID, &worn.Hat, &worn.Cloth, &worn.Pants, &worn.Shoes}) {
      if (!IsGarment(*slot)) *slot = kNothing;
    }
  }
}

// Lists a suit once, although three slots hold it. The kNothing in the first array is a filler
// that gives both arrays the same type; remove_copy drops it along with the empty slots.
void UpdateEquipList(const RoleSkinData& worn, std::vector<int>& ids) {
  const auto inOrder = worn.isJumpsuit ? std::array{worn.JumpsuitID, worn.Hat, kNothing, worn.Shoes}
                                       : std::array{worn.Hat, worn.Cloth, worn.Pants, worn.Shoes};
  std::ranges::remove_copy(inOrder, std::back_inserter(ids), kNothing);
}

}  // namespace

void RoleSkinData::Describe(Type<RoleSkinData>& type) {
  type.Fields<&RoleSkinData::isJumpsuit, &RoleSkinData::JumpsuitID, &RoleSkinData::Hat, &RoleSkinData::Cloth,
              &RoleSkinData::Pants, &RoleSkinData::Shoes>();
}
DESCRIBED(RoleSkinData);

bool RoleSkinData::isWearing(int skinId) const {
  return skinId == Hat || skinId == Cloth || skinId == Pants || skinId == Shoes || skinId == JumpsuitID;
}

void EquipmentManager::Init() {
  // Comes before the load, so _skinDataDic starts from the repaired outfits.
  StaffSaveData::File().Repair<Outfits>(RoleSkinEquipment, "garments of 道具表", TakeOffUnknown);
  _skinDataDic = StaffSaveData::File().Get<Outfits>(RoleSkinEquipment, {});
  AddFriendEquipData(kPlayerRole);
  for (int companion : StaffSaveData::RoleFriends()) AddFriendEquipData(companion);
  controlledRole_ = Msg_GreenholdToStaff::CurrentControlRoleID();
}

void EquipmentManager::SaveCurrentControlRoleID(int roleId) {
  if (roleId == controlledRole_) return;
  controlledRole_ = roleId;
  Msg_GreenholdToStaff::SaveCurrentControlRoleID(roleId);
}

// The main character and the controlled role swap: while 3 is controlled, 0 gives 3, 3 gives 0 and
// 5 stays 5. While 0 is controlled, each role gives itself.
int EquipmentManager::GetUsingSkinRoleID(int roleId) const {
  return roleId == kPlayerRole ? controlledRole_ : roleId == controlledRole_ ? kPlayerRole : roleId;
}

RoleSkinData EquipmentManager::GetRoleSkinData(int roleId) {
  AddFriendEquipData(roleId);
  return _skinDataDic[roleId];
}

void EquipmentManager::AddFriendEquipData(int roleId) {
  if (_skinDataDic.Contains(roleId)) return;
  _skinDataDic[roleId] = {};
  Save();
}

int EquipmentManager::GetEquipedSkinID(int roleId, ESkinPart part) const {
  RoleSkinData worn = _skinDataDic.Get(roleId);
  return SlotOf(worn, part);
}

bool EquipmentManager::IsJumpSuit(int roleId) const { return _skinDataDic.Get(roleId).isJumpsuit; }

// `part` matters only when something is taken off; a new item goes where its subtype says.
void EquipmentManager::EquipmenetSkin(int roleId, int itemId, ESkinPart part) {
  RoleSkinData worn = GetRoleSkinData(roleId);
  if (itemId == kNothing) {
    RemoveSkin(worn, part);
  } else {
    ReplaceSkin(worn, itemId);
  }
  _skinDataDic[roleId] = worn;
  Save();
}

void EquipmentManager::RemoveSkin(RoleSkinData& worn, ESkinPart part) {
  if (part == 上下装) return Log("脱下套装");
  // For a suit, Cloth and Pants hold the suit's id, so taking off either half reports the loss of
  // the whole suit. The id is read here because SetSuit wipes it.
  const int removed = std::exchange(SlotOf(worn, part), kNothing);
  if (worn.isJumpsuit && IsHalfOfSuit(part)) SetSuit(worn, kNothing);
  if (removed != kNothing) ShowTip(AttributeOf(removed), -ValueOf(removed));
}

// Also tells the player how the change affects the role. Tops are assumed to add capacity, and trousers
// speed, so a change of both shows two tips.
void EquipmentManager::ReplaceSkin(RoleSkinData& worn, int itemId) {
  const std::optional<ESkinPart> part =
      engine::ParseEnum<ESkinPart>(NewConfig::data_Items().Items.At(itemId).subtype);
  const float value = ValueOf(itemId);
  if (!part) {
    if (!worn.isJumpsuit) ShowTip(AttributeOf(itemId), value);
  } else if (part == 上下装) {
    // Suit for suit, or a suit over bare slots, needs one tip. Without an old suit, ValueOf gives
    // 0.
    if (worn.isJumpsuit || (worn.Cloth == kNothing && worn.Pants == kNothing)) {
      ShowTip(AttributeOf(itemId), value - ValueOf(worn.JumpsuitID));
    } else {
      // A suit of 20 over a top of 5 and trousers of 8 shows capacity +15, then speed +12.
      ShowCapacityThenSpeed(value - ValueOf(worn.Cloth), value - ValueOf(worn.Pants));
    }
    SetSuit(worn, itemId);
  } else if (worn.isJumpsuit && IsHalfOfSuit(*part)) {
    const float suit = ValueOf(worn.JumpsuitID);
    // The half that isn't replaced is left bare: a top of 5 in place of a suit of 20 shows
    // capacity -15 and speed -20.
    ShowCapacityThenSpeed((part == 上衣 ? value : 0) - suit, (part == 裤子 ? value : 0) - suit);
    // Has to come before the new garment is stored, because it empties Cloth and Pants.
    SetSuit(worn, kNothing);
    SlotOf(worn, *part) = itemId;
  } else {
    int& slot = SlotOf(worn, *part);
    // Reported before the assignment, while the slot still holds the old garment.
    ShowTip(AttributeOf(itemId), value - ValueOf(slot));
    slot = itemId;
  }
}

void EquipmentManager::ShowTip(std::string_view attribute, float value) {
  if (showAttributeChange) (*showAttributeChange)(attribute, value);
}

void EquipmentManager::ShowCapacityThenSpeed(float capacity, float speed) {
  if (!showAttributeChange) return;
  ShowTip("负重", capacity);
  BehaviourSubstitute::SStartRoutine(DelayShowAttritube("速度", speed, kSecondTipSeconds));
}

// Takes the text by value, because the routine outlives its caller's arguments. The callback is
// looked up after the wait, so a wardrobe that was set meanwhile gets the tip.
Routine EquipmentManager::DelayShowAttritube(std::string attribute, float value, float delay) {
  co_await Seconds(delay);
  Instance()->ShowTip(attribute, value);
}

std::vector<int> EquipmentManager::GetOtherRoleUsedEquip(int roleId) const {
  std::vector<int> ids;
  for (const auto& [role, worn] : _skinDataDic) {
    if (role != roleId) UpdateEquipList(worn, ids);
  }
  return ids;
}

std::vector<int> EquipmentManager::GetAllRoleUsedEquip() const {
  std::vector<int> ids;
  for (const auto& [role, worn] : _skinDataDic) UpdateEquipList(worn, ids);
  return ids;
}

std::vector<int> EquipmentManager::GetAllRoleUsedEquip(ESkinPart part, int quality) const {
  std::vector<int> ids;
  // Suits are found through 上衣 or 裤子, whose slots hold their ids too.
  if (part == 上下装) return ids;
  // Copies each outfit, because SlotOf needs one that it may change.
  for (auto [role, worn] : _skinDataDic) {
    const int id = SlotOf(worn, part);
    const bool isSuit = worn.isJumpsuit && IsHalfOfSuit(part);  // a suit is listed whatever `quality` is
    if (id != kNothing && (isSuit || ItemDataSystem::GetSkinQuality(id) == quality)) ids.push_back(id);
  }
  return ids;
}

void EquipmentManager::Save() { StaffSaveData::File().Set(RoleSkinEquipment, _skinDataDic); }

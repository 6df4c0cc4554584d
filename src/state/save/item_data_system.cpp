/*
 * Keeps the player's items in one save document and turns item ids into the table rows, icons and
 * models that belong to them. The document holds three separate collections: stacks keyed by item
 * id, a list of unique ids, and single items keyed by a serial number. A change reads a whole
 * collection as a copy, edits the copy and writes it back, so an edit that is not followed by a
 * write is lost. Queries about the player's items join the stacks with 道具表 to find the type, while
 * the red dots come from a second count inside the same stack. Opening a pack draws from the pack
 * table first and touches the stacks only if the caller asks for it.
 */
#include "state/save/item_data_system.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/texture.h"
#include "engine/storage/saves.h"
#include "framework/tessel/res.h"
#include "framework/vela/list_extensions.h"
#include "state/global_data.h"
#include "state/save/equipment_manager.h"
#include "state/save/saved_amount.h"
#include "state/staff_global_data.h"
#include "state/tables/new_config.h"

namespace {

using Ids = std::vector<int>;
using Stacks = OrderedMap<int, StackableItem>;
using SingleItems = OrderedMap<int, UnStackableItem>;

constexpr int kBothSexes = 0;
// Serves both as the subtype of a suit in the table and as the text in a suit's name that
// HalfOfSuit replaces, so the two must stay the same.
constexpr std::string_view kSuit = "上下装";
constexpr char kTaskIconFolder[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ButtonTask/";
// For the qualities 1 to 5: grey, green, blue, purple, gold.
constexpr uint32_t kRarityColours[] = {0xDADADA, 0x72D56C, 0x36C0FF, 0xA936FF, 0xF8C700};

engine::SaveDocument& File() { return engine::Saves::Document(ItemDataSystem::ItemFile); }
void Save(const Stacks& stacks) { File().Set(ItemDataSystem::ItemData, stacks); }

const TableRows<道具表_Entity>& Items() { return NewConfig::data_Items().Items; }

// A save may contain items that are no longer in the table; they have no type.
bool IsOfType(int id, ItemTypeEnum type) {
  const 道具表_Entity* item = Items().Get(id);
  return item && item->type == type;
}

// The ids come out in table order. The test sees only rows that already have the right type.
template <class Test>
Ids IdsOf(ItemTypeEnum type, Test test) {
  Ids ids;
  for (const 道具表_Entity& item : Items()) {
    if (item.type == type && test(item)) ids.push_back(item.id);
  }
  return ids;
}

// This is a filtered copy for reading. Passing it to Save would delete the stacks of all other
// types, so code that changes stacks starts from OwnedItems instead.
Stacks OwnedOf(ItemTypeEnum type) {
  Stacks stacks;
  for (const auto& [id, stack] : ItemDataSystem::OwnedItems()) {
    if (IsOfType(id, type)) stacks[id] = stack;
  }
  return stacks;
}

// A suit covers both the top and the trousers, so it answers true for either of them.
bool Covers(int skinId, ESkinPart part) {
  const std::string& subtype = Items().At(skinId).subtype;
  return subtype == EnumName(part) ||
         (subtype == kSuit && (part == ESkinPart::上衣 || part == ESkinPart::裤子));
}

// If a pack has no number of draws, the player gets everything in it.
Ids PickFromPack(int packId) {
  std::vector<const 道具礼包表_Entity*> contents;
  for (const 道具礼包表_Entity& row : NewConfig::data_ItemGifts().ItemGifts) {
    if (row.gift_id == packId) contents.push_back(&row);
  }
  if (contents.empty()) {
    Error("礼包的编号错误");
    return {};
  }

  Ids drawn;
  // For a pack, the subtype column holds the number of draws as text.
  const int draws = SystemStringExtension::ToInt(Items().At(packId).subtype);
  if (draws == 0) {
    for (const 道具礼包表_Entity* row : contents) drawn.push_back(row->item_id);
    return drawn;
  }
  int totalWeight = 0;
  for (const 道具礼包表_Entity* row : contents) totalWeight += row->weight;
  // The draws are independent: totalWeight stays the same, so one item can be drawn several times.
  for (int i = 0; i < draws; ++i) {
    int lot = Random::Range(0, totalWeight);
    for (const 道具礼包表_Entity* row : contents) {
      // Each row takes a slice of the lots as wide as its weight. With weights 10, 30 and 60, a
      // lot of 25 becomes 15 after the first row and -15 after the second, so the second is drawn.
      // A lot of exactly 10 becomes 0 and moves on, which leaves the first row the ten lots 0 to
      // 9.
      lot -= row->weight;
      if (lot >= 0) continue;
      drawn.push_back(row->item_id);
      break;
    }
  }
  return drawn;
}

std::string_view SexEnding(bool male) { return male ? "_男" : "_女"; }

// Heads have a model for each sex. Other parts have one for both, unless the skin is for one sex only.
std::string ModelPath(std::string_view name, int itemSex, ESkinPart part, ESex sex) {
  const bool sexed = part == ESkinPart::头部 || itemSex != kBothSexes;
  return Concat(StaffGlobalData::ResPath().RolePartPath, "/", name, sexed ? SexEnding(sex == ESex::男) : "",
                ".prefab");
}

// For the top, the name "上下装_01" becomes "上下装/上衣_01". The folder is put in front only after the
// replacing, otherwise its own name would be replaced too.
std::string HalfOfSuit(std::string name, ESkinPart part) {
  const std::string half = EnumName(part);
  // The search goes on behind the inserted text, so that text is never searched again.
  for (size_t at = name.find(kSuit); at != name.npos; at = name.find(kSuit, at + half.size())) {
    name.replace(at, kSuit.size(), half);
  }
  return Concat(kSuit, "/", name);
}

}  // namespace

void StackableItem::Describe(Type<StackableItem>& type) {
  type.Fields<&StackableItem::Count, &StackableItem::NewCount>();
}
DESCRIBED(StackableItem);

void UnStackableItem::Describe(Type<UnStackableItem>& type) {
  type.Fields<&UnStackableItem::ID, &UnStackableItem::Exp>();
}
DESCRIBED(UnStackableItem);

// Stacks

Stacks ItemDataSystem::OwnedItems() { return File().Get<Stacks>(ItemData, {}); }

void ItemDataSystem::AddStackableItem(int id, int n) {
  const bool hadInventory = File().Has(ItemData);
  Stacks stacks = OwnedItems();
  StackableItem& stack = stacks[id];
  // Both counts rise together, so new copies show up in the red dots until one of the Clear
  // functions resets NewCount.
  stack = {AddWithinRange(stack.Count, n), AddWithinRange(stack.NewCount, n)};
  Save(stacks);
  Log(FormatText(hadInventory ? "获得物品 {0}, 物品数量 {1}" : "获得新物品 {0}, 物品数量 {1}", id,
                 stack.Count));
}

void ItemDataSystem::AddStackableItemList(const Ids& ids) {
  // An id that occurs twice in the list adds two copies, as a pack with repeated draws needs.
  for (int id : ids) AddStackableItem(id, 1);
}

void ItemDataSystem::RemoveStackableItem(int id, int n, bool totalRemove) {
  if (!File().Has(ItemData)) return Log("存档没有该数据 ", ItemData);
  Stacks stacks = OwnedItems();
  StackableItem* stack = stacks.Find(id);
  if (!stack) return Log(FormatText("存档没有该物品 {0}", id));
  *stack = {stack->Count - n, std::max(stack->NewCount - n, 0)};
  Log(FormatText("失去物品 {0}, 物品数量 {1}", id, stack->Count));
  // Without totalRemove an emptied stack stays in the save with a count of 0.
  if (stack->Count == 0 && totalRemove) stacks.Remove(id);
  Save(stacks);
}

// True for an emptied stack that was kept, too. Use GetStackCount to learn whether any copies are
// left.
bool ItemDataSystem::HasItem(int id) { return OwnedItems().Contains(id); }
int ItemDataSystem::GetStackCount(int id) { return OwnedItems().Get(id).Count; }

Ids ItemDataSystem::OpenGiftBag(int packId, bool isGet) {
  Ids drawn = PickFromPack(packId);
  while (!drawn.empty() && IsOfType(drawn.front(), ItemTypeEnum::礼包)) drawn = PickFromPack(drawn.front());
  // With isGet false this is only a draw and the save stays as it was. A pack that yields nothing
  // is not used up.
  if (isGet && !drawn.empty()) {
    RemoveStackableItem(packId, 1, false);
    AddStackableItemList(drawn);
  }
  return drawn;
}

// Unique and single items

void ItemDataSystem::AddStaticItem(int id) {
  Ids ids = File().Get<Ids>(UniqueItem, {});
  if (std::ranges::count(ids, id) > 0) return Log("物品已存在，但是你还在尝试添加它");
  ids.push_back(id);
  File().Set(UniqueItem, ids);
}

void ItemDataSystem::RemoveStaticItem(int id) {
  Ids ids = File().Get<Ids>(UniqueItem, {});
  if (std::erase(ids, id) == 0) return Log("物品不存在，但是你还在尝试移除它");
  File().Set(UniqueItem, ids);
}

void ItemDataSystem::AddUnstackAbleItem(int id) {
  SingleItems items = File().Get<SingleItems>(UnStackableItemData, {});
  // The next serial follows the last one in the map. After 0, 1 and 2, removing 1 makes the next
  // serial 3, but removing 2 gives 2 out again, so a serial must not be kept after its item is
  // removed.
  const int serial = items.empty() ? 0 : std::prev(items.end())->first + 1;
  items[serial] = {.ID = id};
  Log(FormatText("物品 {0} 已加入存档， 物品在存档中的编号为{1}", id, serial));
  File().Set(UnStackableItemData, items);
}

// Takes the serial from AddUnstackAbleItem, not the item's id in the table.
void ItemDataSystem::RemoveUnstackAbleItem(int serial) {
  SingleItems items = File().Get<SingleItems>(UnStackableItemData, {});
  if (!items.Remove(serial)) return Log("存档没有该物品 ", UnStackableItemData);
  File().Set(UnStackableItemData, items);
}

// Items of 道具表

Ids ItemDataSystem::GetTypeItems(ItemTypeEnum type) {
  return IdsOf(type, [](const auto&) { return true; });
}

Ids ItemDataSystem::GetSubTypeItems(ItemTypeEnum type, std::string_view subtype) {
  return IdsOf(type, [&](const auto& item) { return item.subtype == subtype; });
}

Ids ItemDataSystem::GetSubTypeItems(ItemTypeEnum type, ESex sex) {
  // Items for both sexes match whichever sex is asked for.
  return IdsOf(type,
               [&](const auto& item) { return item.sex == static_cast<int>(sex) || item.sex == kBothSexes; });
}

Ids ItemDataSystem::GetItemsBySubTypeAndQuality(ItemTypeEnum type, std::string_view subtype, int quality) {
  return IdsOf(type, [&](const auto& item) { return item.subtype == subtype && item.quality == quality; });
}

int ItemDataSystem::GetSkinQuality(int id) {
  const 道具表_Entity* item = Items().Get(id);
  return item ? item->quality : 0;
}

Color ItemDataSystem::GetRarityColor(int quality) {
  if (quality >= 1 && quality <= std::ssize(kRarityColours)) return Color::Hex(kRarityColours[quality - 1]);
  Error("错误的品质 ", quality);
  return Color::Hex(0);
}

const 道具皮肤表_Entity& ItemDataSystem::GetSkinProperty(int id) {
  // The property column of the item is the key of its row in the skin table.
  return NewConfig::data_ItemSkins().ItemSkins.At(Items().At(id).property);
}

// The player's items

Ids ItemDataSystem::GetTypeItemsFromSaveData(ItemTypeEnum type) {
  Ids ids;
  for (const auto& [id, stack] : OwnedOf(type)) {
    // Stacks kept at 0 are skipped, and an id appears once however many copies there are.
    if (stack.Count > 0) ids.push_back(id);
  }
  return ids;
}

bool ItemDataSystem::HasEquip() { return !GetTypeItemsFromSaveData(ItemTypeEnum::皮肤).empty(); }

OrderedMap<int, int> ItemDataSystem::GetGiftPackListById() {
  OrderedMap<int, int> counts;
  for (const auto& [id, stack] : OwnedOf(ItemTypeEnum::礼包)) counts[id] = stack.Count;
  return counts;
}

OrderedMap<int, Ids> ItemDataSystem::GetGiftPackList() {
  OrderedMap<int, Ids> byQuality;
  for (const auto& [id, count] : GetGiftPackListById()) {
    // Lists a pack once per copy: two copies of pack 7 with quality 3 give {7, 7} under 3. Emptied
    // stacks add nothing.
    for (int i = 0; i < count; ++i) byQuality[GetSkinQuality(id)].push_back(id);
  }
  return byQuality;
}

Ids ItemDataSystem::GetFirstNotEmptySkin(int roleId) {
  const Ids wornByOthers = EquipmentManager::Instance()->GetOtherRoleUsedEquip(roleId);
  Ids free;
  for (const auto& [id, stack] : OwnedOf(ItemTypeEnum::皮肤)) {
    // Despite the name, this collects every skin with a copy to spare. With two copies owned, a
    // skin worn once by others is free, and one worn twice is not.
    if (stack.Count > std::ranges::count(wornByOthers, id)) free.push_back(id);
  }
  return free;
}

// Red dots

int ItemDataSystem::GetAllNewAbleCount() {
  int count = 0;
  for (const auto& [id, stack] : OwnedOf(ItemTypeEnum::皮肤)) count += stack.NewCount;
  return count;
}

Ids ItemDataSystem::GetHasNewAbleSkin() {
  Ids ids;
  for (const auto& [id, stack] : OwnedOf(ItemTypeEnum::皮肤)) {
    if (stack.NewCount > 0) ids.push_back(id);
  }
  return ids;
}

int ItemDataSystem::GetNewAbleCount(int id) { return OwnedOf(ItemTypeEnum::皮肤).Get(id).NewCount; }

bool ItemDataSystem::HasSkinPartNewAble(ESkinPart part) {
  return std::ranges::any_of(GetHasNewAbleSkin(), [&](int id) { return Covers(id, part); });
}

void ItemDataSystem::ClearSkinPartNewAble(ESkinPart part) {
  Stacks stacks = OwnedItems();
  for (int id : GetHasNewAbleSkin()) {
    // A suit loses its mark for both halves at once, because top and trousers share one NewCount.
    if (Covers(id, part)) stacks[id].NewCount = 0;
  }
  Save(stacks);
}

void ItemDataSystem::ClearAllNewAble() {
  Stacks stacks = OwnedItems();
  // Resets stacks of every type, although GetAllNewAbleCount counts skins only.
  for (auto& [id, stack] : stacks) stack.NewCount = 0;
  Save(stacks);
}

// Skin files

std::string ItemDataSystem::GetSkinSpritePath(int id) {
  const 道具表_Entity& item = Items().At(id);
  const std::string_view ending =
      item.sex == kBothSexes ? "" : SexEnding(item.sex == static_cast<int>(ESex::男));
  return Concat(StaffGlobalData::ResPath().RolePartIconPath, "/", item.name, ending, ".png");
}

std::shared_ptr<engine::Sprite> ItemDataSystem::GetSkinSprite(int id) {
  const std::string path = GetSkinSpritePath(id);
  std::shared_ptr<engine::Sprite> sprite = Res::getRes<engine::Sprite>(path);
  if (!sprite) Error("找不到对应的贴图 ID： ", path);
  return sprite;
}

std::string ItemDataSystem::GetSkinModelPath(int id, ESkinPart part, ESex sex) {
  // Wearing nothing still needs a model, so the part's default is used. This comes before the
  // table lookup because kNothing is not looked up as an item.
  if (id == RoleSkinData::kNothing) return ModelPath(Concat("默认/默认_", part), kBothSexes, part, sex);
  const 道具表_Entity& item = Items().At(id);
  return ModelPath(item.name, item.sex, part, sex);
}

std::shared_ptr<Template> ItemDataSystem::GetSkinModel(int id, ESkinPart part, ESex sex) {
  const 道具表_Entity* item = Items().Get(id);
  // A suit has separate models for its halves, so its path is built here; GetSkinModelPath would
  // use the undivided name. An id without a row, such as kNothing may be, goes to GetSkinModelPath
  // as well.
  const bool halfOfSuit = item && item->subtype == kSuit && part != ESkinPart::头部;
  const std::string path = halfOfSuit ? ModelPath(HalfOfSuit(item->name, part), item->sex, part, sex)
                                      : GetSkinModelPath(id, part, sex);
  std::shared_ptr<Template> model = Res::getRes<Template>(path);
  if (!model) Error("找不到模型 ", path);
  return model;
}

std::string IconHandle::GetSpritePath(int rewardId) {
  switch (rewardId) {
    case 1:
    case 2:
    case 4:
      // The reward id is cast directly, so these ids must equal the values of ECurrencyType.
      return GlobalData::GetCurrencyIconPath(static_cast<ECurrencyType>(rewardId));
    case 101:
    case 102:
    case 103:
      return Concat(GlobalData::SkillBuffIconPath, Items().At(rewardId).url, ".png");
    case 1102:
    case 1103:
      // The boxes are numbered from 1: reward 1102 gives "box1.png" and 1103 gives "box2.png".
      return Concat(kTaskIconFolder, "box", rewardId - 1101, ".png");
    case 2001:
    case 2002:
    case 2003:
      return Concat(kTaskIconFolder, Items().At(rewardId).url, ".png");
    default:
      // Other ids have no icon here and give an empty path without reporting an error.
      return "";
  }
}

std::shared_ptr<engine::Sprite> IconHandle::GetSprite(int rewardId) {
  return Res::getRes<engine::Sprite>(GetSpritePath(rewardId));
}

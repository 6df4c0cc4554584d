#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Sprite;
}
struct 道具皮肤表_Entity;

struct StackableItem {
  StackableItem() = default;
  explicit StackableItem(int count) : Count(count), NewCount(count) {}
  StackableItem(int count, int newCount) : Count(count), NewCount(newCount) {}
  bool operator==(const StackableItem&) const = default;

  int Count = 0;
  int NewCount = 0;  // how many of these items the player has not seen yet

  static void Describe(Type<StackableItem>& type);
};

struct UnStackableItem {
  int ID = 0;
  int Exp = 0;

  static void Describe(Type<UnStackableItem>& type);
};

// The player's skins, gift packs and skills, and what 道具表 says about them.
// An item is owned while it has an entry, even one with a count of 0.
class ItemDataSystem {
 public:
  static constexpr char ItemFile[] = "Item";
  static constexpr char ItemData[] = "ItemData";
  static constexpr char UnStackableItemData[] = "UnStackableItemData";
  static constexpr char UniqueItem[] = "UniqueItem";

  // Stacks

  static OrderedMap<int, StackableItem> OwnedItems();
  static void AddStackableItem(int id, int n);
  static void AddStackableItemList(const std::vector<int>& ids);
  // With totalRemove, an entry that reaches 0 is removed.
  static void RemoveStackableItem(int id, int n, bool totalRemove = false);
  static bool HasItem(int id);
  static int GetStackCount(int id);
  static std::vector<int> SortItems() { return {}; }

  // Returns the items in a pack. With isGet, the pack is used up and the player gets them.
  static std::vector<int> OpenGiftBag(int packId, bool isGet);

  // Unique and single items

  static void AddStaticItem(int id);
  static void RemoveStaticItem(int id);
  static void AddUnstackAbleItem(int id);
  static void RemoveUnstackAbleItem(int serial);

  // Items of 道具表, in the table's order

  static std::vector<int> GetTypeItems(ItemTypeEnum type);
  static std::vector<int> GetSubTypeItems(ItemTypeEnum type, std::string_view subtype);
  static std::vector<int> GetSubTypeItems(ItemTypeEnum type, ESex sex);  // including those for both sexes
  static std::vector<int> GetItemsBySubTypeAndQuality(ItemTypeEnum type, std::string_view subtype,
                                                      int quality);
  static int GetSkinQuality(int id);  // 0 if the table has no such item
  static Color GetRarityColor(int quality);
  static const 道具皮肤表_Entity& GetSkinProperty(int id);

  // The player's items, in the order they were received

  static std::vector<int> GetTypeItemsFromSaveData(ItemTypeEnum type);  // with a count above 0
  static bool HasEquip();
  static OrderedMap<int, int> GetGiftPackListById();           // id to count
  static OrderedMap<int, std::vector<int>> GetGiftPackList();  // quality to ids, one for each pack
  static std::vector<int> GetFirstNotEmptySkin(int roleId);    // skins with a copy that no other role wears

  // Items with a red dot in the wardrobe. A suit counts both as a top and as trousers.

  static int GetAllNewAbleCount();
  static std::vector<int> GetHasNewAbleSkin();
  static int GetNewAbleCount(int id);
  static bool HasSkinPartNewAble(ESkinPart part);
  static void ClearSkinPartNewAble(ESkinPart part);
  static void ClearAllNewAble();

  // Skin files. Id -1 is the part's default model. Null if the file isn't in the resource cache.

  static std::string GetSkinSpritePath(int id);
  static std::shared_ptr<engine::Sprite> GetSkinSprite(int id);
  // Not for the two halves of a suit, which have their own models; GetSkinModel finds those.
  static std::string GetSkinModelPath(int id, ESkinPart part, ESex sex);
  static std::shared_ptr<Template> GetSkinModel(int id, ESkinPart part, ESex sex);
};

class IconHandle {
 public:
  static std::string GetSpritePath(int rewardId);  // empty for a reward without an icon
  static std::shared_ptr<engine::Sprite> GetSprite(int rewardId);
};

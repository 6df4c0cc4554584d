// The part of StaffSaveData about the houses: their furniture, what is paid towards it, and their experience.
#include "bridges/msg_greenhold_to_staff.h"
#include "engine/storage/saves.h"
#include "state/save/saved_amount.h"
#include "state/save/staff_save_data.h"
#include "state/tables/staff_excel_config.h"

using namespace StaffConst;
using enum EFurnitureStatue;

namespace {

using Variants = std::vector<EFurnitureStatue>;
using Groups = OrderedMap<int, Variants>;
using Amounts = OrderedMap<int, int>;

engine::SaveDocument& File() { return StaffSaveData::File(); }

// Reads the key at first use and then answers from memory. Callers change the returned object in
// place, so a change reaches the file only once they Set it, and a write to the file alone goes
// unseen until the cache is reset.
template <class T>
T& Cached(std::optional<T>& cache, std::string_view key) {
  if (!cache) cache = File().Get<T>(key, {});
  return *cache;
}

PerRun<std::optional<Groups>> dicFurnitureStatue;
PerRun<std::optional<Amounts>> curExpDic;
PerRun<std::optional<Amounts>> furnitureCostedDic;

Groups& AllGroups() { return Cached(*dicFurnitureStatue, Key_Staff_UsingFurniture_2); }
Amounts& ExpByHouse() { return Cached(*curExpDic, Key_Staff_Exp2); }
Amounts& PaidByGroup() { return Cached(*furnitureCostedDic, Key_Staff_Furniture_Costed_Value); }

// Looks the group up without creating it, so asking about an unknown group adds nothing to the
// save and yields an empty span. The span points into the cached vector: don't keep it while
// variants are added.
std::span<const EFurnitureStatue> VariantsOf(int groupId) {
  const Variants* variants = AllGroups().Find(groupId);
  return variants ? std::span(*variants) : std::span<const EFurnitureStatue>();
}

int CountOwned(std::span<const EFurnitureStatue> variants) {
  return std::ranges::count_if(variants, [](EFurnitureStatue statue) { return statue != Lock; });
}

int CountBought(std::span<const EFurnitureStatue> variants) {
  // Variant 0 comes with the room, so {UnLock, Using, Lock} counts as 1 bought. An empty span is
  // handled apart because subspan(1) is undefined on it.
  return variants.empty() ? 0 : CountOwned(variants.subspan(1));
}

// Sorted by room, and within a room in the order in which the groups are offered.
std::vector<const meta家具表_Entity*> GroupsOfFirstHouse() {
  std::vector<const meta家具表_Entity*> groups;
  const TableRows<Meta房间经验表_Entity>& rooms = StaffExcelConfig::RoomsOf(1);
  for (int order = 1; order <= rooms.size(); ++order) {
    const ptrdiff_t before = std::ssize(groups);
    for (const meta家具表_Entity& group : StaffExcelConfig::FurnitureOf(1)) {
      if (group.item_name.find(rooms.At(order).roomId) != std::string::npos) groups.push_back(&group);
    }
    std::ranges::sort(groups.begin() + before, groups.end(), {},
                      [](const auto* group) { return std::pair(group->item_unlockgroup, group->id); });
  }
  return groups;
}

// Older versions had a house with different furniture. For each variant bought there, the player gets a whole
// group of house 1, with the coins that buying it would have given.
void CarryOverOldFurniture() {
  int bought = 0;
  for (const auto& [name, variants] :
       File().Get<OrderedMap<std::string, Variants>>(Key_Staff_UsingFurniture, {})) {
    bought += CountBought(variants);
  }

  Groups given;
  uint64_t coins = 0;
  for (const meta家具表_Entity* group : GroupsOfFirstHouse()) {
    // One whole group for each variant bought: old groups {UnLock, Using, UnLock} and {Using,
    // Lock} make 2 + 0, so the first two groups are given. With nothing bought, an empty map is
    // saved, which still marks the conversion as done.
    if (std::ssize(given) >= bought) break;
    given[group->id] = {UnLock, UnLock, UnLock, Using};
    coins += ParseAmount(group->get_skillCoin1) + ParseAmount(group->get_skillCoin2) +
             ParseAmount(group->get_skillCoin3);
  }
  // SaveFurnitureStatue writes the cached map, so the cache must hold the new groups first.
  dicFurnitureStatue = given;
  StaffSaveData::SaveFurnitureStatue();
  StaffSaveData::CoinsIncrease(coins);
  Msg_GreenholdToStaff::InitCurrency();
  Log("老用户旧家具数据迁移 完成!! 总恢复数量: ", bought, " 实际处理数量: ", given.size(),
      " 增加代币数量: ", coins);
}

}  // namespace

// Makes the next access read the statues from the file again; unsaved changes are lost.
void StaffSaveData::DropFurnitureStatues() { dicFurnitureStatue->reset(); }

void StaffSaveData::InitFurniture() {
  Log("家具数据初始化!!");
  // The new key is tested first because the conversion leaves the old one in the file. With the
  // old one first, each call would convert again and overwrite later purchases.
  if (File().Has(Key_Staff_UsingFurniture_2)) {
    Log("家具数据初始化 完成");
  } else if (File().Has(Key_Staff_UsingFurniture)) {
    CarryOverOldFurniture();
  } else {
    File().Set(Key_Staff_UsingFurniture_2, Groups{});
    Log("新用户家具数据初始化 完成!!");
  }
  File().SetIfMissing(Key_Staff_Furniture_Costed_Value, Amounts{});
}

void StaffSaveData::InitFurnitureStatue(int groupId, int index) {
  Variants& variants = AllGroups()[groupId];
  // Adds at most one variant per call, hence the fixed order. A group saved with 2 variants and
  // called for 0 to 3 keeps its first two statues and gets Lock for the others.
  if (index >= std::ssize(variants)) variants.push_back(index <= 0 ? Using : Lock);
}

void StaffSaveData::SaveFurnitureStatue() { File().Set(Key_Staff_UsingFurniture_2, AllGroups()); }

void StaffSaveData::SetFurnitureStatue(int groupId, int index, EFurnitureStatue statue) {
  Variants& variants = AllGroups()[groupId];
  // An index past the end takes the next free place: with 2 variants, index 5 becomes 2.
  if (index >= std::ssize(variants)) {
    index = static_cast<int>(variants.size());
    variants.emplace_back();
  }
  // Taken after emplace_back, which may move the elements. For a negative index, at() throws
  // before any statue has changed.
  EFurnitureStatue& chosen = variants.at(index);
  if (statue == Using) std::ranges::replace(variants, Using, UnLock);
  chosen = statue;
  SaveFurnitureStatue();
}

EFurnitureStatue StaffSaveData::GetFurnitureStatue(int groupId, int index) {
  const auto variants = VariantsOf(groupId);
  return index >= 0 && index < std::ssize(variants) ? variants[index] : Lock;
}

int StaffSaveData::GetUsingFurniture(int groupId) {
  const auto variants = VariantsOf(groupId);
  const auto shown = std::ranges::find(variants, Using);
  return shown == variants.end() ? -1 : static_cast<int>(shown - variants.begin());
}

int StaffSaveData::GetPurchasedCountByGroup(int groupId) { return CountOwned(VariantsOf(groupId)); }

int StaffSaveData::GetPurchasedTotalCount() {
  int count = 0;
  for (const auto& [id, variants] : AllGroups()) count += CountBought(variants);
  return count;
}

int StaffSaveData::GetUnlockHouseFurnitureTotalCount() {
  int count = 0;
  // {Using, Lock, Lock, Lock} adds 3. Only recorded groups count, so InitFurnitureStatue must have
  // run for them.
  for (const auto& [id, variants] : AllGroups()) count += static_cast<int>(variants.size()) - 1;
  return count;
}

bool StaffSaveData::IsPurchasedOverAllFurniture() {
  return GetPurchasedTotalCount() >= GetUnlockHouseFurnitureTotalCount();
}

bool StaffSaveData::IsFurnitureUnlockAllByHouse(int houseId) {
  return std::ranges::none_of(AllGroups(), [&](const Groups::Entry& group) {
    // Integer division maps groups to houses: ids 0 to kGroupIdsPerHouse - 1 belong to house 1. A
    // house without recorded groups gives true.
    return group.first / StaffExcelConfig::kGroupIdsPerHouse == houseId - 1 && CountBought(group.second) == 0;
  });
}

void StaffSaveData::UnlockAllFurniture() {
  for (auto& [id, variants] : AllGroups()) {
    // {Using, Lock, Lock} becomes {UnLock, Using, UnLock}. If a bought variant is already shown,
    // it stays so, as variant 0 isn't Using then.
    for (size_t i = 1; i < variants.size(); ++i) {
      if (variants[i] != Lock) continue;
      variants[i] = UnLock;
      if (variants[0] == Using)
        std::swap(variants[0], variants[i]);  // the first unlocked variant replaces the starting one
    }
  }
  SaveFurnitureStatue();
}

const Amounts& StaffSaveData::FurnitureCostedDic() { return PaidByGroup(); }
int StaffSaveData::GetCostForFurniture(int groupId) { return PaidByGroup().Get(groupId); }

void StaffSaveData::AddCostForFurniture(int groupId, int amount) {
  int& paid = PaidByGroup()[groupId];
  paid = AddWithinRange(paid, amount);
  File().Set(Key_Staff_Furniture_Costed_Value, PaidByGroup());
}

// Older versions only kept the experience of house 1, under Key_Staff_Exp.
void StaffSaveData::InitExp() {
  Log("经验数据初始化!!");
  if (File().Has(Key_Staff_Exp2)) return Log("经验数据初始化 完成!!");
  const int exp = File().Get<int>(Key_Staff_Exp, 0);
  // The cache is filled first because SaveDocument has no new key yet and ExpByHouse would load an
  // empty map. Old experience of 250 becomes {1: 250}; without any, the result is {1: 0}.
  curExpDic = Amounts{{1, exp}};
  File().Set(Key_Staff_Exp2, ExpByHouse());
  Log("老用户经验数据迁移 完成!!", exp);
}

int StaffSaveData::GetExp(int houseId) { return ExpByHouse().Get(houseId); }

void StaffSaveData::AddExp(int exp) {
  if (exp <= 0) return;
  int& earned = ExpByHouse()[CurrentHouseId()];
  earned = AddWithinRange(earned, exp);
  File().Set(Key_Staff_Exp2, ExpByHouse());
}

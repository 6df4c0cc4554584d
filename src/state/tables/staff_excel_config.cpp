/*
 * Looks up the rooms, furniture groups and general settings of the staff's houses. The tables, one
 * per house, come from the component's fields and can be read after OnWake, while the two settings
 * files are loaded at their first use. House ids count from 1. Art names carry a house prefix that
 * the tables leave out, so lookups by name remove it first. Row ids belong to one house, and
 * GetLocalFurnitureID turns them into ids that also tell the house.
 */
#include "state/tables/staff_excel_config.h"

#include <stdexcept>

#include "engine/assets/describe.h"
#include "framework/tessel/res.h"

namespace {

// These own the loaded settings; metaConfig and metaHouseConfig hand out bare pointers, which are
// valid only while these hold the assets.
PerRun<std::shared_ptr<Meta配置>> houseSettings;
PerRun<std::shared_ptr<MetaHouse配置>> houseList;

template <class T>
const T* FromCache(std::shared_ptr<T>& kept, std::string_view address) {
  // Loads only while the cache is empty, so later calls return the same object.
  if (!kept) kept = Res::Need<T>(address);
  return kept.get();
}

template <class T>
const T& OfHouse(const std::vector<std::shared_ptr<T>>& tables, int houseId) {
  // The range is checked before the element is read, so a bad id cannot index outside the list.
  // With three tables, houses 0 and 4 throw, and so does a house whose entry is null.
  if (houseId < 1 || houseId > std::ssize(tables) || !tables[houseId - 1]) {
    throw std::out_of_range(Concat("house ", houseId, " has no ", engine::NameOfClass(typeid(T))));
  }
  return *tables[houseId - 1];
}

template <class Row>
const Row* FindByArtName(const TableRows<Row>& rows, std::string Row::* column, std::string_view artName) {
  // `column` selects the text to compare, so rooms and furniture share this search. The result
  // points into the table, or is null if no row has the name.
  const auto found = std::ranges::find(rows, StaffExcelConfig::ArtNameConvertToConfigName(artName), column);
  return found == rows.end() ? nullptr : &*found;
}

}  // namespace

void meta家具表_Entity::Describe(Type<meta家具表_Entity>& type) {
  type.Fields<&meta家具表_Entity::id, &meta家具表_Entity::item_name, &meta家具表_Entity::item_unlockgroup,
              &meta家具表_Entity::exp, &meta家具表_Entity::cost1, &meta家具表_Entity::cost2,
              &meta家具表_Entity::cost3, &meta家具表_Entity::get_skillCoin1,
              &meta家具表_Entity::get_skillCoin2, &meta家具表_Entity::get_skillCoin3,
              &meta家具表_Entity::unlockAll_cost>();
}
DESCRIBED(meta家具表_Entity);

void Meta房间经验表_Entity::Describe(Type<Meta房间经验表_Entity>& type) {
  type.Fields<&Meta房间经验表_Entity::id, &Meta房间经验表_Entity::roomId, &Meta房间经验表_Entity::lvExp>();
}
DESCRIBED(Meta房间经验表_Entity);

void StaffExcelConfig::Describe(Type<StaffExcelConfig>& type) {
  type.Fields<&StaffExcelConfig::excel_room, &StaffExcelConfig::excel_furniture>();
}
DESCRIBED(StaffExcelConfig);

void StaffExcelConfig::OnWake() {
  // Every component that wakes takes over `instance` and the tables, unlike NewConfig, where the
  // first one stays.
  instance = this;
  InitData();
}

void StaffExcelConfig::InitData() {
  data_room = excel_room;
  data_furniture = excel_furniture;
}

const TableRows<Meta房间经验表_Entity>& StaffExcelConfig::RoomsOf(int houseId) {
  return OfHouse(*data_room, houseId).room;
}

const TableRows<meta家具表_Entity>& StaffExcelConfig::FurnitureOf(int houseId) {
  return OfHouse(*data_furniture, houseId).item;
}

const Meta配置* StaffExcelConfig::metaConfig() {
  return FromCache(*houseSettings, "Assets/DynamicRes/游戏配置/Meta配置.asset");
}

const MetaHouse配置* StaffExcelConfig::metaHouseConfig() {
  return FromCache(*houseList, "Assets/DynamicRes/游戏配置/MetaHouse配置.asset");
}

const Meta房间经验表_Entity* StaffExcelConfig::GetRoomByName(int houseId, std::string_view artName) {
  return FindByArtName(RoomsOf(houseId), &Meta房间经验表_Entity::roomId, artName);
}

const meta家具表_Entity* StaffExcelConfig::GetMetaFurnitureByName(int houseId, std::string_view artName) {
  return FindByArtName(FurnitureOf(houseId), &meta家具表_Entity::item_name, artName);
}

std::string StaffExcelConfig::ArtNameConvertToConfigName(std::string_view artName) {
  // Cuts at the first underscore only, so "house2_sofa_big" becomes "sofa_big". A name without an
  // underscore gives an empty text.
  const size_t afterHouse = artName.find('_');
  return std::string(afterHouse == artName.npos ? "" : artName.substr(afterHouse + 1));
}

std::string StaffExcelConfig::FurnitureConfigNameConvertToArtName(int houseId, std::string_view configName) {
  // The reverse of ArtNameConvertToConfigName: house 2 and "sofa" give "house2_sofa".
  return FormatText("house{0}_{1}", houseId, configName);
}

int StaffExcelConfig::GetLocalFurnitureID(int houseId, int rowId) {
  // House 1 keeps its row ids, and each further house is shifted by one block. Row ids must stay
  // within 1 to kGroupIdsPerHouse, or the ids of neighbouring houses would collide. With blocks of
  // 100, row 7 of house 2 would become 107.
  return (houseId - 1) * kGroupIdsPerHouse + rowId;
}

// `roomPosition` counts from 1 in the order of the room table, and -1 means the whole house. Other
// values outside the table throw, because TableRows checks its index.
std::vector<int> StaffExcelConfig::GetTargetFurnitureIdList(int houseId, int roomPosition) {
  // Empty for the whole house, because every name contains the empty text.
  const std::string_view room =
      roomPosition == -1 ? std::string_view() : RoomsOf(houseId)[roomPosition - 1].roomId;
  std::vector<int> ids;
  for (const meta家具表_Entity& group : FurnitureOf(houseId)) {
    // A group belongs to a room if its name contains the room's id at any place. No room's id may
    // therefore be part of another's, or the first room would also collect the other's groups.
    if (group.item_name.find(room) != std::string::npos)
      ids.push_back(GetLocalFurnitureID(houseId, group.id));
  }
  return ids;
}

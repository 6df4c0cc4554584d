#pragma once

#include "framework/engine_names.h"
#include "state/tables/designer_table.h"
#include "state/tables/settings.h"

// One furniture group of a room. Prices are decimal texts: see ParseAmount.
struct meta家具表_Entity {
  int id = 0;
  std::string item_name;            // room and furniture, such as "客厅_沙发"
  int item_unlockgroup = 0;         // the groups of a room are offered in this order
  int exp = 0;                      // experience for the group's first purchase
  std::string cost1, cost2, cost3;  // gold, for the variants 1 to 3
  std::string get_skillCoin1, get_skillCoin2, get_skillCoin3;  // house coins granted with each variant
  std::string unlockAll_cost;                                  // the group's price in hotel mode

  static void Describe(Type<meta家具表_Entity>& type);
};
struct meta家具表 : DesignerTable<meta家具表, meta家具表_Entity> {
  const TableRows<meta家具表_Entity>& item = rows;
};

// The rooms unlock in this order. Each needs `lvExp` more experience than the one before.
struct Meta房间经验表_Entity {
  int id = 0;
  std::string roomId;
  int lvExp = 0;

  static void Describe(Type<Meta房间经验表_Entity>& type);
};
struct Meta房间经验表 : DesignerTable<Meta房间经验表, Meta房间经验表_Entity> {
  const TableRows<Meta房间经验表_Entity>& room = rows;
};

// The tables of the staff houses, and the conversion between their names and those of the models. A component
// in the house scene.
class StaffExcelConfig : public Component {
 public:
  static constexpr int kGroupIdsPerHouse = 10000;

  static inline Ref<StaffExcelConfig> instance;
  // House h is at index h - 1.
  std::vector<std::shared_ptr<Meta房间经验表>> excel_room;
  std::vector<std::shared_ptr<meta家具表>> excel_furniture;
  static inline PerRun<std::vector<std::shared_ptr<Meta房间经验表>>> data_room;
  static inline PerRun<std::vector<std::shared_ptr<meta家具表>>> data_furniture;

  // These throw for a house that has no table.
  static const TableRows<Meta房间经验表_Entity>& RoomsOf(int houseId);
  static const TableRows<meta家具表_Entity>& FurnitureOf(int houseId);

  // These throw until the main scene's files are loaded.
  static const Meta配置* metaConfig();
  static const MetaHouse配置* metaHouseConfig();

  // Art names are those of objects, such as "house1_客厅_沙发". Config names are those in the tables, such as
  // "客厅_沙发".
  static const Meta房间经验表_Entity* GetRoomByName(int houseId, std::string_view artName);
  static const meta家具表_Entity* GetMetaFurnitureByName(int houseId, std::string_view artName);
  static std::string ArtNameConvertToConfigName(std::string_view artName);
  static std::string FurnitureConfigNameConvertToArtName(int houseId, std::string_view configName);

  static int GetLocalFurnitureID(int houseId, int rowId);  // a group id that is unique among all houses
  // Returns the furniture groups of the room at this position, counted from 1. For -1, returns all groups of
  // the house.
  static std::vector<int> GetTargetFurnitureIdList(int houseId, int roomPosition);

  void InitData();

  static void Describe(Type<StaffExcelConfig>& type);
  void OnWake() override;
};

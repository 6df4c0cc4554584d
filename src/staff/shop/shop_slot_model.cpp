/*
 * Fills one slot of the shop, either with its saved offer or with a table row drawn by weight,
 * which is then saved. InitSlot stores the slot's index first, because the draw looks only at rows
 * with that index.
 */
#include "staff/shop/shop_slot_model.h"

#include <stdexcept>

#include "engine/assets/numbers.h"
#include "state/save/game_data.h"
#include "state/save/staff_task_data.h"
#include "state/tables/new_config.h"

namespace {

const 商城表_Entity& PickRow(int slot) {
  std::vector<const 商城表_Entity*> rows;
  int total = 0;
  for (const 商城表_Entity& row : NewConfig::data_gameShop().shop_limitedTime) {
    if (row.index != slot) continue;
    rows.push_back(&row);
    total += row.weight;
  }
  if (rows.empty()) throw std::out_of_range(Concat("商城表 has no row for slot ", slot));

  // With weights 20, 30 and 50, a draw of 35 falls to 15 after the first row and to -15 after the
  // second, which is picked. If the weights add up to 0, no row brings it below 0 and the first
  // one is returned.
  int drawn = total > 0 ? Random::Range(0, total) : 0;
  for (const 商城表_Entity* row : rows) {
    drawn -= row->weight;
    if (drawn < 0) return *row;
  }
  return *rows.front();
}

}  // namespace

void Shop_SlotModel::InitSlot(bool isStorageData, int slotIndex) {
  _slotIndex = slotIndex;
  shop_ExcelModel = StaffTaskData::ReadSlotStorageModel(slotIndex);
  if (isStorageData && NewConfig::data_Items().Items.Get(shop_ExcelModel.item_id)) return;
  shop_ExcelModel = GetExcelModelByWeight();  // also if the saved offer's item no longer exists
  StaffTaskData::WriteSlotStorageModel(slotIndex, shop_ExcelModel);
}

Shop_ExcelModel Shop_SlotModel::GetExcelModelByWeight() const {
  const 商城表_Entity& row = PickRow(_slotIndex);
  const ItemTypeEnum type = NewConfig::data_Items().Items.At(row.item_id).type;
  return {.name = row.name,
          .item_id = row.item_id,
          .rv_get = row.rv_get,
          .sale = row.sale,
          .cost = row.cost,
          .item_number = CalculateNumberByTypeEnum(row.item_params, type),
          .item_TypeEnum = type,
          .item_day = GameData::CurrLevelNo(),
          .item_params = row.item_params,
          .index = row.index,
          .weight = row.weight};
}

// The amount of gold grows with the pay of the current day.
float Shop_SlotModel::CalculateNumberByTypeEnum(float itemParams, ItemTypeEnum type) {
  // For this type the parameter is a factor: a drop of 200 and 1.5 give 300. A drop that isn't a
  // number counts as 0. Other types take the parameter as the amount.
  if (type != ItemTypeEnum::基础货币) return itemParams;
  const std::string& drop = NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).drop;
  return static_cast<float>(engine::ParseNumber<int>(drop).value_or(0)) * itemParams;
}

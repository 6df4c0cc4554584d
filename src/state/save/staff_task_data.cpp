#include "state/save/staff_task_data.h"

#include "engine/assets/describe.h"
#include "engine/storage/storage.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

using namespace StaffConst;
using enum StaffTaskTypeEnum;

namespace {

using Offers = OrderedMap<int, Shop_ExcelModel>;
using Tasks = OrderedMap<int, STaskData>;
using GrantedRewards = OrderedMap<int, std::vector<std::string>>;

PerRun<Tasks> currentTasks;

}  // namespace

void STaskData::Describe(Type<STaskData>& type) {
  type.Field("taskID", &STaskData::taskID);
  type.Field("state", &STaskData::state);
  type.Field("nowAmount", &STaskData::nowAmount);
}
DESCRIBED(STaskData);

void StaffTaskData::Init() {
  engine::SaveDocument& file = StaffSaveData::File();
  file.SetIfMissing(Key_Staff_Completed_Task_List, GrantedRewards{});
  file.SetIfMissing(Key_Staff_Current_Task_Data, Tasks{});
  file.SetIfMissing(Key_Staff_GameShop_Slot_Data_New, Offers{});
  file.SetIfMissing(Key_Staff_First_Open_Task, true);
  currentTasks = file.Get<Tasks>(Key_Staff_Current_Task_Data, {});
}

const Tasks& StaffTaskData::CurrentTaskDic() { return currentTasks; }
int StaffTaskData::GetFirstTaskId() { return currentTasks->empty() ? -1 : currentTasks->begin()->first; }
STaskData StaffTaskData::GetCurTypeTaskData(int taskId) { return currentTasks->Get(taskId); }

void StaffTaskData::SaveTaskData(int taskId, STaskData taskData) {
  (*currentTasks)[taskId] = taskData;
  StaffSaveData::File().Set(Key_Staff_Current_Task_Data, *currentTasks);
}

void StaffTaskData::TryAddAmount(StaffTaskTypeEnum taskType, int count, bool isFirst) {
  if (!NewConfig::IsLoaded()) return;
  for (auto [id, task] : *currentTasks) {
    const 任务表_Entity* row = NewConfig::data_taskAchieve().task.Get(task.taskID);
    const StaffTaskTypeEnum kind =
        row ? engine::ParseEnum<StaffTaskTypeEnum>(row->type).value_or(None) : None;
    Log("任务类型", kind);
    if (kind != taskType) continue;
    if (count >= 1 && (kind != 解锁家具数量 || isFirst)) {
      task.nowAmount += count;
      SaveTaskData(id, task);
    }
    return;
  }
}

void StaffTaskData::BoughtFurniture(bool isFirst) {
  TryAddAmount(解锁指定家具, 0);
  TryAddAmount(解锁家具数量, 1, isFirst);
  TryAddAmount(购买指定高级家具, 0);
  TryAddAmount(购买家具数量, 1);
  TryAddAmount(房间家具全解锁, 0);
  TryAddAmount(整栋家具全解锁, 0);
}

void StaffTaskData::AddHouseExp() { TryAddAmount(房屋达到指定等级, 0); }

// The shop's offers

Offers StaffTaskData::GameShopSlotDic() {
  return StaffSaveData::File().Get<Offers>(Key_Staff_GameShop_Slot_Data_New, {});
}

void StaffTaskData::WriteSlotStorageModel(int slotIndex, const Shop_ExcelModel& model) {
  Offers offers = GameShopSlotDic();
  offers[slotIndex] = model;
  StaffSaveData::File().Set(Key_Staff_GameShop_Slot_Data_New, offers);
}

Shop_ExcelModel StaffTaskData::ReadSlotStorageModel(int slotIndex) {
  return GameShopSlotDic().Get(slotIndex);
}

void StaffTaskData::FreshSlotBuyState(int slotIndex, bool isBought) {
  if (!GameShopSlotDic().Contains(slotIndex)) return;
  Shop_ExcelModel offer = ReadSlotStorageModel(slotIndex);
  offer.storage_IsBought = isBought;
  WriteSlotStorageModel(slotIndex, offer);
}

/*
 * Keeps the current and the collected tasks in memory for the run and writes a whole map back when
 * it changes. Init must come first, as both maps are empty until then. Progress arrives through
 * TryAddAmount, which finds a current task of the given kind, counts, and calls onCounted.
 * ChangeState moves a task on and removes it once collected, while AddCompletedTask records what
 * was paid, which keeps the task from becoming current again at the next Init. The shop's offers
 * have no copy in memory: each access reads them from the file.
 */
#include "state/save/staff_task_data.h"

#include "engine/assets/describe.h"
#include "engine/assets/numbers.h"
#include "engine/storage/saves.h"
#include "state/save/saved_amount.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

using namespace StaffConst;
using enum StaffTaskTypeEnum;

namespace {

using Offers = OrderedMap<int, Shop_ExcelModel>;
using Tasks = OrderedMap<int, STaskData>;
using GrantedRewards = OrderedMap<int, std::vector<std::string>>;

PerRun<Tasks> currentTasks;
PerRun<GrantedRewards> collectedTasks;

void SaveCurrentTasks() { StaffSaveData::File().Set(Key_Staff_Current_Task_Data, *currentTasks); }

// Whether a saved current task is valid. A task that was already collected isn't: it would pay a second time.
bool CanBeCurrent(int taskId, const STaskData& task) {
  // The key must agree with the id inside the record. While the tables aren't loaded, the check
  // for a row is left out, so a task isn't rejected just because its row can't be looked up.
  return task.taskID == taskId && IsCount(task.nowAmount) && !StaffTaskData::IsCollected(taskId) &&
         (!NewConfig::IsLoaded() || NewConfig::data_taskAchieve().task.Get(taskId));
}

std::string UnlockedBy(const std::function<bool(const 任务表_Entity&)>& brings) {
  for (const 任务表_Entity& task : NewConfig::data_taskAchieve().task) {
    if (brings(task)) return Concat("完成 ", task.name, " 解锁");
  }
  return "";
}

}  // namespace

void STaskData::Describe(Type<STaskData>& type) {
  type.Fields<&STaskData::taskID, &STaskData::state, &STaskData::nowAmount>();
}
DESCRIBED(STaskData);

void StaffTaskData::Init() {
  engine::SaveDocument& file = StaffSaveData::File();
  file.SetIfMissing(Key_Staff_Completed_Task_List, GrantedRewards{});
  // Must come before RequireEach: CanBeCurrent asks IsCollected, which reads this map. If it were
  // still empty, collected tasks would pass as open.
  collectedTasks = file.Get<GrantedRewards>(Key_Staff_Completed_Task_List, {});
  file.RequireEach<Tasks>(Key_Staff_Current_Task_Data, "open tasks", CanBeCurrent);
  file.SetIfMissing(Key_Staff_Current_Task_Data, Tasks{});
  file.SetIfMissing(Key_Staff_GameShop_Slot_Data_New, Offers{});
  file.SetIfMissing(Key_Staff_First_Open_Task, true);
  // Read last, so that memory starts from the checked records.
  currentTasks = file.Get<Tasks>(Key_Staff_Current_Task_Data, {});
}

bool StaffTaskData::IsFirstOpen() { return StaffSaveData::File().Get<bool>(Key_Staff_First_Open_Task, true); }

void StaffTaskData::SetOpened() {
  if (IsFirstOpen()) StaffSaveData::File().Set(Key_Staff_First_Open_Task, false);
}

// The table

const 任务表_Entity& StaffTaskData::Row(int taskId) { return NewConfig::data_taskAchieve().task.At(taskId); }

StaffTaskTypeEnum StaffTaskData::KindOf(int taskId) {
  const 任务表_Entity* row = NewConfig::data_taskAchieve().task.Get(taskId);
  // A missing row and a type text that names no enumerator both give None.
  return row ? engine::ParseEnum<StaffTaskTypeEnum>(row->type).value_or(None) : None;
}

std::vector<StaffTaskData::Reward> StaffTaskData::RewardsOf(int taskId, int multiple) {
  const 任务表_Entity& row = Row(taskId);
  std::vector<Reward> rewards{{row.reward1, row.count1 * multiple},
                              {row.reward2, row.count2 * multiple},
                              {row.reward3, row.count3 * multiple}};
  // An id of 0 marks an unused reward column. A row with 5 of reward 7 and two unused columns
  // gives just {7, 10} for a multiple of 2.
  std::erase_if(rewards, [](Reward reward) { return reward.id == 0; });
  return rewards;
}

std::string StaffTaskData::HowToUnlock(std::string_view feature) {
  return UnlockedBy([&](const 任务表_Entity& task) { return task.system_unlock == feature; });
}

std::string StaffTaskData::HowToUnlockHouse(int houseId) {
  return UnlockedBy(
      [&](const 任务表_Entity& task) { return KindOf(task.id) == 购买新房屋 && task.house == houseId; });
}

// The current task

const Tasks& StaffTaskData::CurrentTaskDic() { return currentTasks; }
int StaffTaskData::GetFirstTaskId() { return currentTasks->empty() ? -1 : currentTasks->begin()->first; }
STaskData StaffTaskData::GetCurTypeTaskData(int taskId) { return currentTasks->Get(taskId); }

// Creates the record if the task isn't current, unlike SetTaskData, which also leaves the file
// alone.
void StaffTaskData::SaveTaskData(int taskId, STaskData taskData) {
  (*currentTasks)[taskId] = taskData;
  SaveCurrentTasks();
}

void StaffTaskData::SetTaskData(int taskId, STaskData taskData) {
  if (currentTasks->Contains(taskId)) (*currentTasks)[taskId] = taskData;
}

void StaffTaskData::ChangeState(int taskId, StaffTaskStatusEnum state) {
  if (!currentTasks->Contains(taskId)) return;
  StaffTaskStatusEnum& current = (*currentTasks)[taskId].state;
  const bool changes = current != state;
  current = state;
  // The first reward is free only while taskForcePopOnce is true, but opening the task book resets it. So it
  // becomes true again at each check until that reward is collected.
  if (state == StaffTaskStatusEnum::已完成 && (changes || collectedTasks->empty())) taskForcePopOnce = true;
  if (state == StaffTaskStatusEnum::已领取) currentTasks->Remove(taskId);
  // Repeating the same state writes nothing. The second condition covers a record that already had
  // the state 已领取: nothing changed, but its removal must still be saved.
  if (changes || !currentTasks->Contains(taskId)) SaveCurrentTasks();
}

void StaffTaskData::TryAddAmount(StaffTaskTypeEnum taskType, int count, bool isFirst) {
  if (!NewConfig::IsLoaded()) return;
  // The loop variables are copies, so a new amount counts only once SaveTaskData has put it back.
  // That call replaces an existing entry and adds none during the loop.
  for (auto [id, task] : *currentTasks) {
    const StaffTaskTypeEnum kind = KindOf(task.taskID);
    Log("任务类型", kind);
    if (kind != taskType) continue;
    // With a count of 0, or a repeated purchase for 解锁家具数量, the amount stays as it is, but
    // onCounted is still called.
    if (count >= 1 && (kind != 解锁家具数量 || isFirst)) {
      task.nowAmount = AddWithinRange(task.nowAmount, count);
      SaveTaskData(id, task);
    }
    // The return follows at once, so the loop doesn't go on over a map that the handler may have
    // changed.
    if (*onCounted) (**onCounted)(id);
    return;
  }
}

void StaffTaskData::BoughtFurniture(bool isFirst) {
  // The kinds given 0 keep no tally here; the call only has their task checked. The two counted
  // kinds differ in that 购买家具数量 also counts later purchases in a group.
  TryAddAmount(解锁指定家具, 0);
  TryAddAmount(解锁家具数量, 1, isFirst);
  TryAddAmount(购买指定高级家具, 0);
  TryAddAmount(购买家具数量, 1);
  TryAddAmount(房间家具全解锁, 0);
  TryAddAmount(整栋家具全解锁, 0);
}

void StaffTaskData::AddHouseExp() { TryAddAmount(房屋达到指定等级, 0); }

void StaffTaskData::GM_AddAmount(int amount) {
  // Goes over a copy, because onCounted may change the current tasks meanwhile. Passing true lets
  // the amount count for 解锁家具数量 too.
  for (const auto& [id, task] : Tasks(*currentTasks)) TryAddAmount(KindOf(id), amount, true);
}

// Collected tasks

const GrantedRewards& StaffTaskData::CompletedTaskList() { return collectedTasks; }

std::vector<StaffTaskData::Reward> StaffTaskData::GrantedFor(int taskId) {
  std::vector<Reward> rewards;
  for (const std::string_view text : collectedTasks->Get(taskId)) {
    const size_t gap = text.find('_');
    const auto id = engine::ParseNumber<int>(text.substr(0, gap));
    // "12_3" gives id 12 and count 3. Without a '_', gap + 1 wraps to 0, so substr stays in range
    // and the test below skips the text.
    const auto count = engine::ParseNumber<int>(text.substr(gap + 1));
    if (gap != text.npos && id && count) rewards.push_back({*id, *count});
  }
  return rewards;
}

void StaffTaskData::AddCompletedTask(int id, int multiple) {
  // The first record stands: collecting again with another multiple changes nothing. A task
  // without rewards gets an empty list and still counts as collected.
  if (IsCollected(id)) return;
  std::vector<std::string>& granted = (*collectedTasks)[id];
  for (const Reward reward : RewardsOf(id, multiple))
    granted.push_back(FormatText("{0}_{1}", reward.id, reward.count));
  StaffSaveData::File().Set(Key_Staff_Completed_Task_List, *collectedTasks);
}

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
  // Without this test, an empty slot would be saved as an empty offer.
  if (!GameShopSlotDic().Contains(slotIndex)) return;
  Shop_ExcelModel offer = ReadSlotStorageModel(slotIndex);
  offer.storage_IsBought = isBought;
  WriteSlotStorageModel(slotIndex, offer);
}

/*
 * Builds the object for each kind of task and decides when the task is complete. Check compares
 * the two numbers from Measure, which by default are the count in the saved record and _amount.
 * Furniture and day tasks first write a fresh count into that record with Note, and only then let
 * the base class compare. House level and gold are measured directly, without the record.
 */
#include "staff/tasks/staff_task.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "state/save/staff_save_data.h"
#include "state/tables/tables.h"

namespace Vela::Staff {

namespace {

// Takes the place of a room number to ask for the furniture of all rooms.
constexpr int kWholeHouse = -1;

}  // namespace

StaffTask_Base::StaffTask_Base(int taskId) : _taskID(taskId), _houseId(StaffTaskData::Row(taskId).house) {}

int StaffTask_Base::Value() const { return StaffTaskData::Row(_taskID).value; }

void StaffTask_Base::Note(int nowAmount) const {
  // Starts from the saved record so that its other fields survive the write.
  STaskData record = StaffTaskData::GetCurTypeTaskData(_taskID);
  record.nowAmount = nowAmount;
  StaffTaskData::SetTaskData(_taskID, record);
}

StaffTask_Base::Progress StaffTask_Base::Measure() const {
  return {static_cast<uint64_t>(StaffTaskData::GetCurTypeTaskData(_taskID).nowAmount),
          static_cast<uint64_t>(_amount)};
}

bool StaffTask_Base::Check() {
  const Progress progress = Measure();
  return progress.now >= progress.target;
}

// Tasks about certain furniture

void StaffTask_Furniture::Require(std::vector<int> groups) {
  TaskConditions = std::move(groups);
  // Read from the member, as `groups` has been moved from. Three groups make a target of 3.
  _amount = std::ssize(TaskConditions);
}

bool StaffTask_Furniture::Qualifies(int groupId) const {
  // A count of 1 still means that nothing has been bought in the group.
  return StaffSaveData::GetPurchasedCountByGroup(groupId) > 1;
}

bool StaffTask_Furniture::Check() {
  const int count = std::ranges::count_if(TaskConditions, [this](int group) { return Qualifies(group); });
  // Saved progress never falls: with 3 in the record and 2 groups qualifying now, it stays 3.
  Note(std::max(StaffTaskData::GetCurTypeTaskData(_taskID).nowAmount, count));
  return StaffTask_Base::Check();
}

StaffTask_UnlockFurniture::StaffTask_UnlockFurniture(int taskId) : StaffTask_Furniture(taskId) {
  Require({StaffExcelConfig::GetLocalFurnitureID(_houseId, Value())});
}

bool StaffTask_BoughtFurnitureHighLevel::Qualifies(int groupId) const {
  // Owning other variants isn't enough; this one must have left the locked state.
  return StaffSaveData::GetFurnitureStatue(groupId, kBestVariant) != EFurnitureStatue::Lock;
}

StaffTask_UnlockRoomFurniture::StaffTask_UnlockRoomFurniture(int taskId) : StaffTask_Furniture(taskId) {
  Require(StaffExcelConfig::GetTargetFurnitureIdList(_houseId, Value()));
}

StaffTask_UnlockHouseFurniture::StaffTask_UnlockHouseFurniture(int taskId) : StaffTask_Furniture(taskId) {
  Require(StaffExcelConfig::GetTargetFurnitureIdList(_houseId, kWholeHouse));
}

// Counted tasks

bool StaffTask_BoughtFurnitureCount::Check() {
  const std::vector<int>& houses = StaffSaveData::UnlockHouseList();
  // The empty test protects back(), which needs at least one house.
  return StaffTask_Base::Check() || StaffSaveData::IsPurchasedOverAllFurniture() ||
         (!houses.empty() && StaffSaveData::IsFurnitureUnlockAllByHouse(houses.back()));
}

bool StaffTask_ArriveDay::Check() {
  // On day 12, a task for day 10 records 10, so progress doesn't run past its target.
  Note(std::min(Msg_GreenholdToStaff::CurrLevel(), _amount));
  return StaffTask_Base::Check();
}

// Houses

StaffTask_Base::Progress StaffTask_HouseExpLevel::Measure() const {
  // Each row holds the cost of its own step, not a running total. With steps of 0, 100 and 200,
  // 150 exp pays for the first two and leaves the second row's id as the level. The rows must be
  // in ascending order.
  int exp = StaffSaveData::GetExp(_houseId), level = 1;
  for (const Meta房间经验表_Entity& room : dataList) {
    exp -= room.lvExp;
    if (exp < 0) break;
    level = room.id;
  }
  return {static_cast<uint64_t>(level), static_cast<uint64_t>(_amount)};
}

StaffTask_Base::Progress StaffTask_BoughtHouse::Measure() const {
  // Compares the gold in hand, so spending some lowers the progress again.
  return {Msg_GreenholdToStaff::CurrGold(), needGold};
}

std::unique_ptr<StaffTask_Base> StaffTaskFactory::Builder(int taskId) {
  return Builder(taskId, StaffTaskData::KindOf(taskId));
}

std::unique_ptr<StaffTask_Base> StaffTaskFactory::Builder(int taskId, StaffTaskTypeEnum taskType) {
  using enum StaffTaskTypeEnum;
  switch (taskType) {
    case 解锁指定家具:
      return std::make_unique<StaffTask_UnlockFurniture>(taskId);
    case 购买指定高级家具:
      return std::make_unique<StaffTask_BoughtFurnitureHighLevel>(taskId);
    case 房间家具全解锁:
      return std::make_unique<StaffTask_UnlockRoomFurniture>(taskId);
    case 整栋家具全解锁:
      return std::make_unique<StaffTask_UnlockHouseFurniture>(taskId);
    case 购买新房屋:
      return std::make_unique<StaffTask_BoughtHouse>(taskId);
    case 解锁家具数量:
      // This kind and the three below that count days, challenges and skill items share one class,
      // StaffTask_Count, through aliases.
      return std::make_unique<StaffTask_UnlockFurnitureCount>(taskId);
    case 购买家具数量:
      return std::make_unique<StaffTask_BoughtFurnitureCount>(taskId);
    case 达到天数:
      return std::make_unique<StaffTask_ArriveDay>(taskId);
    case 工作天数:
      return std::make_unique<StaffTask_WorkDayCount>(taskId);
    case 完成局内挑战次数:
      return std::make_unique<StaffTask_DoneChallengeCount>(taskId);
    case 使用技能道具次数:
      return std::make_unique<StaffTask_UsedSkillBuffCount>(taskId);
    case 房屋达到指定等级:
      return std::make_unique<StaffTask_HouseExpLevel>(taskId);
    case 敬请期待:
      return std::make_unique<StaffTask_NextVersion>(taskId);
    default:
      return nullptr;
  }
}

}  // namespace Vela::Staff

#pragma once

#include <optional>

#include "framework/delegate.h"
#include "framework/engine_names.h"
#include "state/save/shop_excel_model.h"

struct 任务表_Entity;

namespace Vela::Staff {

enum class StaffTaskTypeEnum {
  None,
  解锁指定家具,
  购买指定高级家具,
  房间家具全解锁,
  整栋家具全解锁,
  购买新房屋,
  解锁家具数量,
  购买家具数量,
  达到天数,
  工作天数,
  完成局内挑战次数,
  使用技能道具次数,
  房屋达到指定等级,
  敬请期待 = 10000,
};
DESCRIBED_ENUM(StaffTaskTypeEnum, None, 解锁指定家具, 购买指定高级家具, 房间家具全解锁, 整栋家具全解锁,
               购买新房屋, 解锁家具数量, 购买家具数量, 达到天数, 工作天数, 完成局内挑战次数, 使用技能道具次数,
               房屋达到指定等级, 敬请期待)

enum class StaffTaskStatusEnum { None, 未开始, 进行中, 已完成, 已领取 };
DESCRIBED_ENUM(StaffTaskStatusEnum, None, 未开始, 进行中, 已完成, 已领取)

struct STaskData {
  bool operator==(const STaskData&) const = default;

  int taskID = 0;
  StaffTaskStatusEnum state = StaffTaskStatusEnum::None;
  int nowAmount = 0;

  static void Describe(Type<STaskData>& type);
};

// The saved tasks, and the progress that the house and the levels report for the current one.
class StaffTaskData {
 public:
  struct Reward {
    bool operator==(const Reward&) const = default;

    int id = 0;
    int count = 0;
  };

  // Called with the current task's id after anything that may count towards it. The task manager sets this to
  // one of its own methods. Once the player has left the house, calling it does nothing.
  static inline PerRun<std::optional<Delegate<int>>> onCounted;
  // Set when a task becomes complete. The task book then opens by itself when the player next enters a house.
  static inline PerRun<bool> taskForcePopOnce;

  static void Init();

  static bool IsFirstOpen();  // true until the task book has been opened
  static void SetOpened();

  // The table

  static const 任务表_Entity& Row(int taskId);  // throws when there is none
  static StaffTaskTypeEnum KindOf(int taskId);  // None without a row
  static std::vector<Reward> RewardsOf(int taskId, int multiple = 1);
  static std::string HowToUnlock(std::string_view feature);  // for the player; empty if no task unlocks it
  static std::string HowToUnlockHouse(int houseId);

  // The current task

  static const OrderedMap<int, STaskData>& CurrentTaskDic();
  static int GetFirstTaskId();                      // -1 without a current task
  static STaskData GetCurTypeTaskData(int taskId);  // all zero if the task isn't current
  static bool IsComplete(int taskId) {
    return GetCurTypeTaskData(taskId).state == StaffTaskStatusEnum::已完成;
  }
  static void SaveTaskData(int taskId, STaskData taskData);
  static void SetTaskData(int taskId, STaskData taskData);  // current tasks only; saved with the next change
  static void ChangeState(int taskId, StaffTaskStatusEnum state);  // 已领取 removes the record

  // Adds `count`, which may be 0, to the first current task of this kind. In a house, also checks whether the
  // task is complete. After a level, that happens when the player comes home.
  // 解锁家具数量 counts only a group's first purchase.
  static void TryAddAmount(StaffTaskTypeEnum taskType, int count, bool isFirst = false);
  static void BoughtFurniture(bool isFirst);
  static void AddHouseExp();
  static void GM_AddAmount(int amount);

  // Collected tasks, with their rewards as "id_count"

  static const OrderedMap<int, std::vector<std::string>>& CompletedTaskList();
  static bool IsCollected(int taskId) { return CompletedTaskList().Contains(taskId); }
  static std::vector<Reward> GrantedFor(int taskId);
  static void AddCompletedTask(int id, int multiple);

  // The shop's offers, by slot

  static OrderedMap<int, Shop_ExcelModel> GameShopSlotDic();
  static void WriteSlotStorageModel(int slotIndex, const Shop_ExcelModel& model);
  static Shop_ExcelModel ReadSlotStorageModel(int slotIndex);  // an empty offer if the slot has none
  static void FreshSlotBuyState(int slotIndex, bool isBought);
  static bool GetSlotBuyState(int slotIndex) { return ReadSlotStorageModel(slotIndex).storage_IsBought; }
};

}  // namespace Vela::Staff

using Vela::Staff::StaffTaskData;
using Vela::Staff::StaffTaskStatusEnum;
using Vela::Staff::StaffTaskTypeEnum;
using Vela::Staff::STaskData;

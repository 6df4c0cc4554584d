// The kinds of task, and the conditions that complete them.
#pragma once

#include <memory>
#include <vector>

#include "state/save/staff_task_data.h"
#include "state/tables/staff_excel_config.h"

namespace Vela::Staff {

class IStaffTask {
 public:
  virtual ~IStaffTask() = default;
  virtual bool Check() = 0;  // may save progress in the task's record
};

// By default, a task is complete when the count in its saved record reaches `amount`.
class StaffTask_Base : public IStaffTask {
 public:
  struct Progress {
    uint64_t now = 0, target = 1;
  };

  explicit StaffTask_Base(int taskId);

  int taskID() const { return _taskID; }
  int amount() const { return _amount; }
  int houseId() const { return _houseId; }

  bool Check() override;
  virtual Progress Measure() const;

 protected:
  int Value() const;  // from the task's row
  void Note(int nowAmount) const;

  int _taskID = 0;
  int _amount = 1;
  int _houseId = 0;
};

// Tasks about certain furniture

class StaffTask_Furniture : public StaffTask_Base {
 public:
  std::vector<int> TaskConditions;  // group ids

  bool Check() override;

 protected:
  using StaffTask_Base::StaffTask_Base;
  void Require(std::vector<int> groups);
  virtual bool Qualifies(int groupId) const;
};

class StaffTask_UnlockFurniture : public StaffTask_Furniture {
 public:
  explicit StaffTask_UnlockFurniture(int taskId);
};

class StaffTask_BoughtFurnitureHighLevel : public StaffTask_UnlockFurniture {
 public:
  static constexpr int kBestVariant = 3;

  using StaffTask_UnlockFurniture::StaffTask_UnlockFurniture;

 private:
  bool Qualifies(int groupId) const override;
};

class StaffTask_UnlockRoomFurniture : public StaffTask_Furniture {
 public:
  explicit StaffTask_UnlockRoomFurniture(int taskId);
};

class StaffTask_UnlockHouseFurniture : public StaffTask_Furniture {
 public:
  explicit StaffTask_UnlockHouseFurniture(int taskId);
};

// Counted tasks

class StaffTask_Count : public StaffTask_Base {
 public:
  explicit StaffTask_Count(int taskId) : StaffTask_Base(taskId) { _amount = Value(); }
};

using StaffTask_UnlockFurnitureCount = StaffTask_Count;
using StaffTask_WorkDayCount = StaffTask_Count;
using StaffTask_DoneChallengeCount = StaffTask_Count;
using StaffTask_UsedSkillBuffCount = StaffTask_Count;

class StaffTask_BoughtFurnitureCount : public StaffTask_Count {
 public:
  using StaffTask_Count::StaffTask_Count;
  bool Check() override;  // also complete when nothing is left to buy
};

class StaffTask_ArriveDay : public StaffTask_Count {
 public:
  using StaffTask_Count::StaffTask_Count;
  bool Check() override;
};

// Houses

class StaffTask_HouseExpLevel : public StaffTask_Count {
 public:
  const TableRows<Meta房间经验表_Entity>& dataList = StaffExcelConfig::RoomsOf(_houseId);

  using StaffTask_Count::StaffTask_Count;
  Progress Measure() const override;
};

class StaffTask_BoughtHouse : public StaffTask_Base {
 public:
  uint64_t needGold = Value();

  using StaffTask_Base::StaffTask_Base;
  Progress Measure() const override;
};

class StaffTask_NextVersion : public StaffTask_Base {
 public:
  using StaffTask_Base::StaffTask_Base;
  bool Check() override { return false; }
};

// These return null for a kind of task that has no class.
class StaffTaskFactory {
 public:
  static std::unique_ptr<StaffTask_Base> Builder(int taskId);
  static std::unique_ptr<StaffTask_Base> Builder(int taskId, StaffTaskTypeEnum taskType);
};

}  // namespace Vela::Staff

using Vela::Staff::StaffTask_Base;
using Vela::Staff::StaffTask_BoughtFurnitureHighLevel;
using Vela::Staff::StaffTask_Furniture;
using Vela::Staff::StaffTaskFactory;

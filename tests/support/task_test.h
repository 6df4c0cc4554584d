#pragma once

#include "staff/tasks/staff_task_manager.h"
#include "state/save/staff_task_data.h"
#include "state/tables/new_config.h"
#include "support/story_test.h"

// Writes the save of a player who has just been given this task of the shipped chain: he has finished the
// earlier tasks and owns their features and houses, but no furniture. Relaunch before playing it.
inline void SaveCareerUpTo(int taskId) {
  for (int earlier = 1; earlier < taskId; ++earlier) {
    const 任务表_Entity& row = StaffTaskData::Row(earlier);
    StaffTaskData::AddCompletedTask(earlier, 1);
    if (!row.system_unlock.empty()) StaffSaveData::SaveFunctionUnlock(row.system_unlock);
    StaffSaveData::AddUnlockHouseList(row.house);
  }
  StaffTaskData::SaveTaskData(taskId, {taskId, StaffTaskStatusEnum::进行中});
}

// The house with its tasks. All other fixtures start with the tasks finished.
class TaskTestBase : public StoryTestBase {
 protected:
  void LaunchWithTasks() {
    Relaunch();
    SaveTasksAsNew();
    EnterAndWait();
  }
  void BeginAt(int taskId, int gold = 0) {
    NewSave(5, gold);
    SaveCareerUpTo(taskId);
    LaunchWithTasks();
  }

  static int Current() { return StaffTaskData::GetFirstTaskId(); }
  static bool IsComplete() { return StaffTaskData::IsComplete(Current()); }

  void OpenBook() {
    ASSERT_TRUE(engine::FindControl("task_book/close") || TapOn("btnTask") || TapOn("btnHouseTask"));
    RunFor(0.7f);
  }
};

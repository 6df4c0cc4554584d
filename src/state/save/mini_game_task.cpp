/*
 * Keeps a copy of the open colour-mixing tasks for this run, along with the id of the one being
 * played. Changes go to the saved list in GameData first, and Init then copies that list again, so
 * the two agree.
 */
#include "state/save/mini_game_task.h"

#include "state/save/game_data.h"
#include "state/tables/new_config.h"

namespace {

PerRun<int> taskId;
PerRun<std::vector<int>> unlocked;  // a copy of the saved list

}  // namespace

void MiniGameTask::Init() { unlocked = GameData::miniGameUnlockTaskList(); }

void MiniGameTask::TryUnlockTask() {
  for (const 混色配置表_Entity& task : NewConfig::data_MiniGame().colormix) {
    // Several rows may name the same level, so the loop goes on after a match.
    if (task.level == GameData::CurrLevel()) GameData::UnlockMiniGameTask(task.id);
  }
  Init();
}

bool MiniGameTask::Exists() { return !unlocked->empty(); }
const std::vector<int>& MiniGameTask::taskUnlockList() { return unlocked; }
void MiniGameTask::SetTaskId() { taskId = Exists() ? unlocked->front() : 0; }
void MiniGameTask::ClearTaskId() { taskId = 0; }
int MiniGameTask::TaskId() { return taskId; }

void MiniGameTask::FinishTask() {
  // The id is passed on before ClearTaskId resets it to 0.
  GameData::FinishMiniGameTask(taskId);
  Init();
  ClearTaskId();
}

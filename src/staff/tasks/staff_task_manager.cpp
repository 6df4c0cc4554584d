/*
 * Keeps the tasks in progress in `_dictionary`, while StaffTaskData holds their saved records.
 * Init rebuilds the live tasks from the save, and TryUnlock then supplies one if the save has
 * none. Counted progress arrives through OnCounted and ends in RefreshTask, which checks the goal
 * and tells the listeners. GetReward closes a task, starts its successor silently and announces it
 * when the reward's effects are over.
 */
#include "staff/tasks/staff_task_manager.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "sdk/analytics.h"
#include "staff/tasks/staff_task.h"
#include "staff/tasks/staff_task_reward_handle.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/tables/new_config.h"

using enum StaffTaskStatusEnum;

void StaffTaskManager::OnWake() {
  SingletonBehaviour::OnWake();
  StaffTaskData::onCounted->emplace(this, &StaffTaskManager::OnCounted);
}

void StaffTaskManager::OnDestroy() {
  SingletonBehaviour::OnDestroy();
  if (Instance()) return;  // the next scene has begun, and Clear would remove its listeners
  getEvent->Clear();
  refreshEvent->Clear();
}

void StaffTaskManager::Init() {
  _dictionary.clear();
  for (const auto& [taskId, record] : OrderedMap(StaffTaskData::CurrentTaskDic())) {
    if (!Revive(taskId)) continue;
    Log("恢复任务 ", taskId);
    RefreshTask(taskId, true);
  }
  TryUnlock();
  ViewTaskForcePopUp();
}

// Starts the chain of tasks, or goes on after the last collected one if the save has lost the current task.
void StaffTaskManager::TryUnlock() {
  // An id of -1 means that the save has no current task. Init calls this on every arrival, so a
  // player below the required level gets the task on a later one.
  if (StaffTaskData::GetFirstTaskId() != -1 ||
      Msg_GreenholdToStaff::CurrLevel() < StaffExcelConfig::metaConfig()->unlockTaskAchieve)
    return;
  std::vector<int> chain;
  NewConfig::SetTaskIdListByLockSort(chain, kFirstTask);
  // Searches backwards, so base() is the task after the last collected one. In the chain 1, 2, 3
  // with 1 and 2 collected, that is 3; with none collected, it is 1. If the final task is
  // collected, base() is the end of the list and must not be read.
  const auto lastCollected = std::find_if(chain.rbegin(), chain.rend(), StaffTaskData::IsCollected);
  if (lastCollected != chain.rbegin()) GetTask(*lastCollected.base(), true);
}

void StaffTaskManager::ViewTaskForcePopUp() {
  if (!*StaffTaskData::taskForcePopOnce) return;
  StaffView_MainUI::Instance()->OpenInTurn([] { StaffView_MainUI::Instance()->ShowTaskAchievePop(); });
}

bool StaffTaskManager::Revive(int taskId) {
  std::unique_ptr<StaffTask_Base> task = StaffTaskFactory::Builder(taskId);
  if (!task) {
    Error("获取任务失败，不存在该任务的定义！");
    return false;
  }
  _dictionary[taskId] = std::move(task);
  return true;
}

void StaffTaskManager::GetTask(int taskId, bool needNotice) {
  if (IsLive(taskId) || !Revive(taskId)) return;
  const StaffTaskTypeEnum kind = StaffTaskData::KindOf(taskId);
  // An existing record is kept, because it holds the progress made so far.
  if (StaffTaskData::GetCurTypeTaskData(taskId) == STaskData{})
    StaffTaskData::SaveTaskData(taskId, {taskId, kind == StaffTaskTypeEnum::敬请期待 ? 未开始 : 进行中});
  Log("获取任务 ", taskId, ", 进度 ", StaffTaskData::GetCurTypeTaskData(taskId).nowAmount, "/",
      GetTaskAmount(taskId), ", 当前任务数量 ", _dictionary.size());
  Log("任务名称 ", kind);
  if (needNotice) (*getEvent)(this, taskId);
  RefreshTask(taskId, needNotice);
}

void StaffTaskManager::RefreshTask(int taskId, bool needNotice) {
  if (!IsLive(taskId)) return;
  Log("刷新任务 ", taskId);
  StaffTaskData::ChangeState(taskId, GetIStaffTask(taskId).Check() ? 已完成 : 进行中);
  if (needNotice) (*refreshEvent)(this, taskId);
}

void StaffTaskManager::OnCounted(int taskId) {
  Log("任务进度", StaffTaskData::GetCurTypeTaskData(taskId).nowAmount, "/", GetTaskAmount(taskId));
  RefreshTask(taskId, true);
}

void StaffTaskManager::GetReward(int taskId, int multiple) {
  if (!IsLive(taskId)) return;
  Log("获得奖励 ", taskId);
  Analytics::LogEvent("用户等级", {{"level", taskId}, {"type", "故事之书"}});
  StaffTaskData::AddCompletedTask(taskId, multiple);
  StaffTaskData::ChangeState(taskId, 已领取);

  const int next = StaffTaskData::Row(taskId).next;
  // Silent, because an open book turns its page on getEvent, and this task's reward has yet to be
  // shown.
  if (next != 0) GetTask(next, false);
  StaffView_MainUI::UI_ButtonDownProp->RefreshTaskAchieveBtn(this, next);
  // From here on, another GetReward for this task stops at the IsLive check, so it can't be paid
  // twice.
  _dictionary.erase(taskId);

  // After the final task `next` is 0. The listeners are still called, but RefreshTask returns
  // because no such task is live.
  const auto announce = [this, next] {
    (*getEvent)(this, next);
    RefreshTask(next, true);
  };
  Add<StaffTaskRewardHandle>()->Init({.taskID = taskId, .cbk = announce, .multiple = multiple});
}

int StaffTaskManager::GetTaskAmount(int taskId) const {
  return IsLive(taskId) ? GetIStaffTask(taskId).amount() : 0;
}

StaffTask_Base& StaffTaskManager::GetIStaffTask(int taskId) const { return *_dictionary.at(taskId); }

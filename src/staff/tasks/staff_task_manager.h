#pragma once

#include <map>
#include <memory>

#include "framework/delegate.h"
#include "framework/vela/singleton.h"

namespace Vela::Staff {
class StaffTask_Base;
}

// Runs the current task while the player is at home. It reports when the task is complete, and goes on to the
// next one of the chain. Progress made in a level is checked on arrival.
class StaffTaskManager : public SingletonBehaviour<StaffTaskManager> {
 public:
  static constexpr int kFirstTask = 1;

  // Called with the sender and the task's id.
  static inline PerRun<DelegateChain<Component*, int>> getEvent;      // there is a new current task
  static inline PerRun<DelegateChain<Component*, int>> refreshEvent;  // the task was checked again

  void Init();  // called on every arrival in a house
  void TryUnlock();
  void ViewTaskForcePopUp();

  void GetTask(int taskId, bool needNotice);  // starts the task, unless it is live already
  void RefreshTask(int taskId, bool needNotice);
  void GetReward(int taskId, int multiple);  // the reward is saved when this returns

  bool IsLive(int taskId) const { return _dictionary.contains(taskId); }
  int GetTaskAmount(int taskId) const;                           // 0 if the task isn't live
  Vela::Staff::StaffTask_Base& GetIStaffTask(int taskId) const;  // throws if the task isn't live

  void OnWake() override;
  void OnDestroy() override;

 private:
  bool Revive(int taskId);
  void OnCounted(int taskId);

  std::map<int, std::shared_ptr<Vela::Staff::StaffTask_Base>> _dictionary;
};

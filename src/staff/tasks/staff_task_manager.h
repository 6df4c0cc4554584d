#pragma once

#include <map>
#include <memory>

#include "framework/delegate.h"
#include "framework/vela/singleton.h"

namespace Vela::Staff {
class StaffTask_Base;
}

// Keeps the current task alive while the player is at home: it says when that is complete, and moves the
// chain on. What a level has counted meanwhile is looked at on arrival.
class StaffTaskManager : public SingletonBehaviour<StaffTaskManager> {
 public:
  static constexpr int kFirstTask = 1;

  // With the sender and the task's id.
  static inline PerRun<DelegateChain<Component*, int>> getEvent;      // it has become the current one
  static inline PerRun<DelegateChain<Component*, int>> refreshEvent;  // it has been looked at anew

  void Init();  // on every arrival in a house
  void TryUnlock();
  void ViewTaskForcePopUp();

  void GetTask(int taskId, bool needNotice);
  void RefreshTask(int taskId, bool needNotice);
  void GetReward(int taskId, int multiple);  // all of it is saved when this returns

  bool IsLive(int taskId) const { return _dictionary.contains(taskId); }
  int GetTaskAmount(int taskId) const;                           // 0 unless it is live
  Vela::Staff::StaffTask_Base& GetIStaffTask(int taskId) const;  // throws unless it is live

  void OnWake() override;
  void OnDestroy() override;

 private:
  bool Revive(int taskId);
  void OnCounted(int taskId);

  std::map<int, std::shared_ptr<Vela::Staff::StaffTask_Base>> _dictionary;
};

#pragma once

#include <functional>
#include <string>

#include "framework/engine_names.h"

struct TaskEventArgs {
  int taskID = 0;
  std::function<void()> cbk;  // called when the effects are over
  int multiple = 1;
};

// Pays a task's reward immediately. After the effects, it changes the house or plays the story, and then
// destroys itself.
class StaffTaskRewardHandle : public Component {
 public:
  void Init(const TaskEventArgs& args);
  void GetReward(int rewardId, int count, float delay);  // `delay` only delays the effect
  static void UnlockFunction(const std::string& system_unlock);

 private:
  float _delayTime = 2;
};

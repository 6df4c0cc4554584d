#pragma once

#include <functional>
#include <string>

#include "framework/engine_names.h"

struct TaskEventArgs {
  int taskID = 0;
  std::function<void()> cbk;  // when the effects are over
  int multiple = 1;
};

// Pays one task at once, and after the effects moves house or plays its story. Then it goes.
class StaffTaskRewardHandle : public Component {
 public:
  void Init(const TaskEventArgs& args);
  void GetReward(int rewardId, int count, float delay);  // `delay` is for the effect only
  static void UnlockFunction(const std::string& system_unlock);

 private:
  float _delayTime = 2;
};

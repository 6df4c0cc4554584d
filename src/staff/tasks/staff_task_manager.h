#pragma once

#include "framework/delegate.h"
#include "framework/vela/singleton.h"

class StaffTaskManager : public SingletonBehaviour<StaffTaskManager> {
 public:
  // With the sender and the task's id, whenever a task has changed.
  static inline PerRun<DelegateChain<Component*, int>> refreshEvent;
};

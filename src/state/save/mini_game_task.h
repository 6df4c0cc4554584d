#pragma once

#include <vector>

// The colour-mixing tasks that are still open, and the one that the level scene plays.
class MiniGameTask {
 public:
  static void Init();
  static void TryUnlockTask();  // unlocks the tasks of the level just finished
  static bool Exists();
  static const std::vector<int>& taskUnlockList();

  static void SetTaskId();  // chooses the first open task
  static void ClearTaskId();
  static void FinishTask();
  static int TaskId();  // 0 in an ordinary level
  static bool IsMiniGameStep() { return TaskId() > 0; }
};

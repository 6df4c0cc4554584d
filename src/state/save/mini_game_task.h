#pragma once

#include <vector>

// Which colour-mixing tasks wait for the player, and which one the level scene is to play.
class MiniGameTask {
 public:
  static void Init();
  static void TryUnlockTask();  // those of the level just finished
  static bool Exists();
  static const std::vector<int>& taskUnlockList();

  static void SetTaskId();  // chooses the first that waits
  static void ClearTaskId();
  static void FinishTask();
  static int TaskId();  // 0 in an ordinary level
  static bool IsMiniGameStep() { return TaskId() > 0; }
};

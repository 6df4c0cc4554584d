#pragma once

#include <span>

#include "state/tables/enums.h"

// The effects of a tool's upgrade level. Functions without `level` use the saved one.
class ConfData {
 public:
  // The index of the last threshold that the level has reached; -1 below all of them.
  static int GetRankByLevel(std::span<const int> thresholds, int level);
  static int GetRankByIdAndLevel(EToolsType kind, int level);
  static int GetRankByIdAndLevel(EToolsType kind);
  static bool IsRank(EToolsType kind, int level);  // whether `level` is exactly a threshold

  static float GetToolValueById(EToolsType kind, int level);  // percent
  static float GetToolValueById(EToolsType kind);
  static float GetToolValueByIdLimitOne(EToolsType kind);  // the value as a fraction, not in percent
};

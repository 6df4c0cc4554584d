#pragma once

#include <span>

#include "state/tables/enums.h"

// The effects of a tool's upgrade level. Functions without `level` use the saved one.
class ConfData {
 public:
  // A tool's rank rises at certain levels, the thresholds. Ranks start at -1, below the first threshold.
  static int GetRankByLevel(std::span<const int> thresholds, int level);
  static int GetRankByIdAndLevel(EToolsType kind, int level);
  static int GetRankByIdAndLevel(EToolsType kind);
  static bool IsRank(EToolsType kind, int level);  // whether the rank rises at exactly this level

  static float GetToolValueById(EToolsType kind, int level);  // percent
  static float GetToolValueById(EToolsType kind);
  static float GetToolValueByIdLimitOne(EToolsType kind);  // the value as a fraction, not in percent
};

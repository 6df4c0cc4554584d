/*
 * Works out a tool's rank and effect from its row in 工具表 and a level, which comes from the caller
 * or from the save. The thresholds and bonuses are lists in text cells, parsed again whenever they
 * are needed. NewConfig must have woken first, since reading the table throws before that.
 */
#include "state/tables/conf_data.h"

#include "framework/vela/list_extensions.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

namespace {

const 工具表_Entity& Tool(EToolsType kind) {
  return NewConfig::data_Tools().Tools.At(static_cast<int>(kind));
}
std::vector<int> Thresholds(EToolsType kind) {
  return ListExtensions::StringToArray<int>(Tool(kind).rankup_lv);
}

}  // namespace

int ConfData::GetRankByLevel(std::span<const int> thresholds, int level) {
  // Searches from the top, so the thresholds must ascend. With {5, 10}, level 7 gives rank 0 and
  // level 3 gives -1.
  int rank = static_cast<int>(thresholds.size()) - 1;
  while (rank >= 0 && level < thresholds[rank]) --rank;
  return rank;
}

int ConfData::GetRankByIdAndLevel(EToolsType kind, int level) {
  return GetRankByLevel(Thresholds(kind), level);
}
int ConfData::GetRankByIdAndLevel(EToolsType kind) {
  return GetRankByIdAndLevel(kind, GameData::GetToolLevelById(kind));
}

bool ConfData::IsRank(EToolsType kind, int level) {
  const std::vector<int> thresholds = Thresholds(kind);
  const int rank = GetRankByLevel(thresholds, level);
  return rank >= 0 && thresholds[rank] == level;
}

float ConfData::GetToolValueById(EToolsType kind, int level) {
  // Level 0 has no effect at all, not even effect_base.
  if (level == 0) return 0;
  const 工具表_Entity& tool = Tool(kind);
  const int rank = GetRankByIdAndLevel(kind, level);
  // Only the current rank's bonus counts, not the sum of the earlier ones; `at` throws if
  // rankup_up is shorter than rankup_lv. With base 10, 5 per level and a bonus of 20, level 7
  // gives 10 + 35 + 20 = 65.
  const int bonus = rank >= 0 ? ListExtensions::StringToArray<int>(tool.rankup_up).at(rank) : 0;
  return tool.effect_base + tool.effect_up * level + bonus;
}

float ConfData::GetToolValueById(EToolsType kind) {
  return GetToolValueById(kind, GameData::GetToolLevelById(kind));
}
float ConfData::GetToolValueByIdLimitOne(EToolsType kind) { return GetToolValueById(kind) / 100; }

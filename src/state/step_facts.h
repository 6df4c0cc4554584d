#pragma once

#include <string>
#include <vector>

#include "state/tables/enums.h"
#include "state/tables/游戏音效表.h"

// What a kind of work needs below the level. How it is played is in level/work/step_kinds.cpp.
struct StepFacts {
  using Sound = 游戏音效表::Clip 游戏音效表::*;

  EnumGameStepType type = EnumGameStepType::None;
  EToolsType tool = EToolsType::None;           // whose upgrade levels count at this work
  std::vector<std::string> files;               // addresses and labels, besides the tool's and every level's
  ESkillBuffType skill = ESkillBuffType::None;  // on offer besides 属性提升
  bool bringsGoods = false;                     // from a supply to the work, rather than off to a can
  bool bringsWater = false;                     // the same with water, which has no pieces
  bool isInPool = false;                        // what it needs lies down there with him
  bool stacksOnBack = true;                     // what he carries; else the tool takes it along
  Sound stacked = nullptr, thrown = nullptr;    // of the goods on the player's back

  static const StepFacts& Of(EnumGameStepType type);  // empty ones for None
};

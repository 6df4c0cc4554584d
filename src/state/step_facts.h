#pragma once

#include <string>
#include <vector>

#include "state/tables/enums.h"
#include "state/tables/游戏音效表.h"

// Facts about each kind of work. How it is played is in level/work/step_kinds.cpp.
struct StepFacts {
  using Sound = 游戏音效表::Clip 游戏音效表::*;

  EnumGameStepType type = EnumGameStepType::None;
  EToolsType tool = EToolsType::None;  // the tool whose upgrades affect this work
  std::vector<std::string> files;      // assets to load, besides those of the tool and of every level
  ESkillBuffType skill = ESkillBuffType::None;  // the skill offered besides 属性提升
  bool bringsGoods = false;                     // the player fetches goods, instead of taking waste to a can
  bool bringsWater = false;                     // the player fetches water, which is not counted in pieces
  bool isInPool = false;                        // everything that the work needs is in the pool
  bool stacksOnBack = true;                     // pieces pile up on the player's back; otherwise on the tool
  Sound stacked = nullptr, thrown = nullptr;    // sounds of the pieces on the player's back

  static const StepFacts& Of(EnumGameStepType type);  // empty for None
};

#pragma once

#include <string>
#include <vector>

#include "state/tables/enums.h"
#include "state/tables/游戏音效表.h"

// Facts about each kind of work. How it is played is in level/work/step_kinds.cpp.
struct StepFacts {
  using Sound = 游戏音效表::Clip 游戏音效表::*;

  EnumGameStepType type = EnumGameStepType::None;
  EToolsType tool = EToolsType::None;  // the tool whose upgrades count at this work
  std::vector<std::string> files;      // addresses and labels, besides those of the tool and every level
  ESkillBuffType skill = ESkillBuffType::None;  // offered besides 属性提升
  bool bringsGoods = false;                     // goods come from a supply; otherwise waste goes to a can
  bool bringsWater = false;                     // water comes from a supply; it has no pieces
  bool isInPool = false;                        // everything it needs is down in the pool
  bool stacksOnBack = true;                     // pieces are on the player's back; otherwise on the tool
  Sound stacked = nullptr, thrown = nullptr;    // sounds of the pieces on the player's back

  static const StepFacts& Of(EnumGameStepType type);  // empty for None
};

#pragma once

#include "framework/vela/singleton.h"
#include "state/enums.h"

// The skills of the level that is being played.
class SkillBuffManager : public SingletonBehaviour<SkillBuffManager> {
 public:
  bool IsUsing(ESkillBuffType kind) const { return std::ranges::count(running, kind) > 0; }

  std::vector<ESkillBuffType> running;
  ESkillBuffType CurrentUseItem = ESkillBuffType::None;  // only in the moment of a use
};

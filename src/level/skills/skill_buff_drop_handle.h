#pragma once

#include <span>

#include "framework/engine_names.h"

class JudgeInteractionUseCell;
class JudgeInteractionUseObj;

// Would let the work itself drop skills, but no level calls InitData, so the steps' calls do nothing.
class SkillBuffDropHandle {
 public:
  static inline PerRun<bool> needFirstSkillBuff;  // on the first day, drops depend on the progress
  static inline PerRun<std::vector<float>> percentList;
  static inline PerRun<bool> needCommon;  // on later days, drops come from marked cells and objects

  static void InitData();
  static bool CheckFirst();  // whether the next drop of the first day is due
  static void FirstCreate(Vec3 position);
  static void PrepareSetSkillBuffToCell(std::span<const std::shared_ptr<JudgeInteractionUseCell>> grids);
  static void PrepareSetSkillBuffToObj(std::span<const std::shared_ptr<JudgeInteractionUseObj>> sets);
  static void CheckCreateSkillBuff(Vec3 position);
};

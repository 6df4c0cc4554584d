#pragma once

#include <span>

#include "framework/engine_names.h"

class JudgeInteractionUseCell;
class JudgeInteractionUseObj;

// Drops skills while the player works. It is unused: no level calls InitData, so the steps' calls do nothing.
class SkillBuffDropHandle {
 public:
  static inline PerRun<bool> needFirstSkillBuff;  // true on the first day with drops, until all are dropped
  static inline PerRun<std::vector<float>> percentList;
  static inline PerRun<bool> needCommon;  // true on later days: marked cells and objects drop skills

  static void InitData();
  static bool CheckFirst();  // whether the next drop is due, on the first day with drops
  static void FirstCreate(Vec3 position);
  static void PrepareSetSkillBuffToCell(std::span<const std::shared_ptr<JudgeInteractionUseCell>> grids);
  static void PrepareSetSkillBuffToObj(std::span<const std::shared_ptr<JudgeInteractionUseObj>> sets);
  static void CheckCreateSkillBuff(Vec3 position);
};

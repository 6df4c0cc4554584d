/*
 * Sets when skills drop in a level: at set percentages of a step's progress on the first level
 * with drops, and from marked cells and objects on later ones. InitData chooses between the two
 * through shared flags, which CheckFirst and the Prepare methods test. CheckFirst looks at the
 * front percentage, and FirstCreate removes it.
 */
#include "level/skills/skill_buff_drop_handle.h"

#include "level/play_manager.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/props/game_prop_handler.h"
#include "level/skills/skill_buff_manager.h"
#include "level/work/base_step_class.h"
#include "state/save/game_data.h"

namespace {
constexpr int kMarks = 2;
}

void SkillBuffDropHandle::InitData() {
  const std::shared_ptr<OpenParams_SkillBuff> op = OpenParams_SkillBuff::Cached();
  if (GameData::CurrLevel() == op->firstAppearLevel) {
    needFirstSkillBuff = true;
    *percentList = {op->firstAppearPercent, op->SecondAppearPercent};
    for (const float percent : *percentList) Log("percentList[0]", percent);
  } else if (GameData::CurrLevel() > op->firstAppearLevel) {
    needFirstSkillBuff = false;
    needCommon = true;
  }
  Log(needFirstSkillBuff ? "第一次，需要50%进度条触发SkillBuff" : "按照点位和物体位置触发skillBuff");
}

bool SkillBuffDropHandle::CheckFirst() {
  // Percentages become shares: with 50 in front, the progress must be greater than 0.5.
  return needFirstSkillBuff && !percentList->empty() &&
         PlayManager::instance->currentStepClass->progress > percentList->front() * 0.01f;
}

void SkillBuffDropHandle::FirstCreate(Vec3 position) {
  SkillBuffManager::Instance()->CreateSkillBUff({position, ESkillBuffType::快速回收});
  // Makes the second percentage the next one due; once the list is empty, the flag ends these
  // drops.
  if (!percentList->empty()) percentList->erase(percentList->begin());
  if (percentList->empty()) needFirstSkillBuff = false;
}

void SkillBuffDropHandle::PrepareSetSkillBuffToCell(
    std::span<const std::shared_ptr<JudgeInteractionUseCell>> grids) {
  // Only the first grid is marked, whereas PrepareSetSkillBuffToObj marks each set.
  if (!needCommon || grids.empty()) return;
  Log("judgeUseCell.SetCellHasSkillBuff");
  grids.front()->SetCellHasSkillBuff(kMarks);
}

void SkillBuffDropHandle::PrepareSetSkillBuffToObj(
    std::span<const std::shared_ptr<JudgeInteractionUseObj>> sets) {
  if (!needCommon) return;
  for (const auto& set : sets) {
    Log("judgeUseObj.SetCellHasSkillBuff");
    set->SetCellHasSkillBuff(kMarks);
  }
}

void SkillBuffDropHandle::CheckCreateSkillBuff(Vec3 position) {
  SkillBuffManager::Instance()->CreateSkillBUff({position});
}

/*
 * Keeps one current TempGameData for the whole level. WriteTempGameData puts its own object in
 * that place on waking and resets the day's values; the skill methods only pass their calls on to
 * SkillBuffManager.
 */
#include "level/temp_game_data.h"

#include "engine/assets/describe.h"
#include "level/skills/skill_buff_manager.h"

namespace {
PerRun<std::shared_ptr<TempGameData>> current;
}

DESCRIBED(TempGameData);

void TempGameData::Init() {
  Log("初始化游戏内数据！！！");
  isDayCounted = false;
  CancelPropsUI = false;
  BackTriggerCount = 0;
  StepCompletePercent = 0;
}

void TempGameData::CreateSkillBUff(Vec3 origin, bool isFirst) {
  SkillBuffManager::Instance()->CreateSkillBUff(
      {origin, isFirst ? ESkillBuffType::快速回收 : ESkillBuffType::None});
}

void TempGameData::CreateSkillBUff(Vec3 origin, int skillId) {
  SkillBuffManager::Instance()->CreateSkillBUff(origin, std::vector{skillId});
}

std::vector<SSkillBuffData> TempGameData::GetGiftSkillIdList() const {
  return SkillBuffManager::Instance()->GetGiftSkillIdList();
}
int TempGameData::GetSkillBoxCount() const { return SkillBuffManager::Instance()->GetSkillBoxCount(); }

void WriteTempGameData::Describe(Type<WriteTempGameData>& type) {
  type.Fields<&WriteTempGameData::tempGameData>();
}
DESCRIBED(WriteTempGameData);

TempGameData& WriteTempGameData::TempGameData() {
  // Creates a blank object on demand, so callers get a valid reference even before a level has
  // woken.
  if (!*current) current = std::make_shared<::TempGameData>();
  return **current;
}

void WriteTempGameData::OnWake() {
  // The object has to be current before Init, which is called through TempGameData().
  current = tempGameData;
  TempGameData().Init();
}

#include "state/spec_level_handle.h"

#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_handler.h"
#include "level/check_game_start_guide.h"
#include "level/main_game_scene.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr int kIdOffset = 5000;
constexpr int kRepeatedRows = 5;  // past the table's end

const TableRows<活动关卡表_Entity>& Orders() { return NewConfig::data_activityLevel().activityLevel; }

}  // namespace

void SpecLevelHandle::Init() {
  s_addSeconds = 0;
  s_justNoThanks = false;
  const int level = StaffSaveData::SpecialOrderLevel();
  const int rows = Orders().size();
  s_specLevel = level <= rows ? level : rows - kRepeatedRows + 1 + (level - 1) % kRepeatedRows;

  const MainGameScene* scene = MainGameScene::instance;
  if (scene && scene->TestModel == ESwitchType::Open && scene->isOpen_SpecLevel) {
    s_canEnter = true;
    s_specLevel = scene->SpecLevel;
  }
}

void SpecLevelHandle::CheckRoomMasterDialogueContent() {
  if (!s_canEnter) return;
  constexpr std::string_view kTime = "{time}";
  std::string speech = NewConfig::data_Step().Step.At("割草_草坪").task_time_desc;
  if (const size_t at = speech.find(kTime); at != std::string::npos) {
    speech.replace(at, kTime.size(),
                   Concat("<color=#ff1111>", activityLevelConfigData().mission_time, " Mins</color>"));
  }
  Ref(LaunchComs::GetCom<GameTaskHandler>())->SetRoomMasterDialogueContent(std::move(speech));
}

void SpecLevelHandle::CheckSpecLevelStart() {
  if (s_canEnter) Ref(LaunchComs::GetCom<CheckGameStartGuide>())->PlayerGetControll([] {});
}

int SpecLevelHandle::s_specLevelNo() { return s_specLevel + kIdOffset; }
const 活动关卡表_Entity& SpecLevelHandle::activityLevelConfigData() { return Orders().At(s_specLevelNo()); }
const 活动关卡表_Entity* SpecLevelHandle::lastActivityLevelConfigData() {
  return Orders().Get(*s_lastSpecLevelNo);
}

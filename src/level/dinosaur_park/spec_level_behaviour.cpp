#include "level/dinosaur_park/spec_level_behaviour.h"

#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_handler.h"
#include "level/check_game_start_guide.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

void SpecLevelBehaviour::CheckRoomMasterDialogueContent() {
  if (!SpecLevelHandle::s_canEnter) return;
  constexpr std::string_view kTime = "{time}";
  std::string speech = NewConfig::data_Step().Step.At("割草_草坪").task_time_desc;
  if (const size_t at = speech.find(kTime); at != std::string::npos) {
    speech.replace(
        at, kTime.size(),
        Concat("<color=#ff1111>", SpecLevelHandle::activityLevelConfigData().mission_time, " Mins</color>"));
  }
  Ref(LaunchComs::GetCom<GameTaskHandler>())->SetRoomMasterDialogueContent(std::move(speech));
}

void SpecLevelBehaviour::CheckSpecLevelStart() {
  if (SpecLevelHandle::s_canEnter) Ref(LaunchComs::GetCom<CheckGameStartGuide>())->PlayerGetControll([] {});
}

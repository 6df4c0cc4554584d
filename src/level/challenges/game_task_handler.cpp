/*
 * Chooses the level's challenge by name, creates its component on a child node and leads it
 * through the start of the level. Launch comes first and fills in the shared task data; LaucnTask
 * then adds the challenge's view and runs its camera move. When that ends, HandOverControl asks
 * the start guide to give the player control, and the callback begins the challenge's win and loss
 * checks. Without a challenge, LaucnTask goes straight to the handover, unless s_canEnter is set.
 */
#include "level/challenges/game_task_handler.h"

#include "engine/assets/describe.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "level/challenges/game_task_flower.h"
#include "level/challenges/game_task_sleep_man.h"
#include "level/challenges/game_task_time_limit.h"
#include "level/challenges/open_params_game_task.h"
#include "level/check_game_start_guide.h"
#include "level/main_game_scene.h"
#include "level/open_params_common.h"
#include "level/play_manager.h"
#include "level/roles/src_virtual_camera_node.h"
#include "state/save/game_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

namespace {

constexpr std::string_view kTuning = "Assets/Game/OpenParams/OpenParams_GameTask.asset";
constexpr float kSecondsBeforeSubject = 1;  // the camera first stays on the player for this long

GameTaskHandler* Live() { return LaunchComs::GetCom<GameTaskHandler>(); }

const 新关卡表_Entity* LevelRow() { return NewConfig::data_Level().Level.Get(GameData::CurrLevelNo()); }

// A test type set in the scene takes precedence over the level table. Its enum name is spelled
// like the table's `task_type`, so both find the same entry in `kinds`.
std::string WantedKind() {
  if (SpecLevelHandle::s_canEnter) return "";
  const MainGameScene& scene = *MainGameScene::instance;
  if (scene.TestModel == ESwitchType::Open && scene.testGameTaskType != GameTaskType::无) {
    return EnumName(scene.testGameTaskType);
  }
  return LevelRow() ? LevelRow()->task_type : "";
}

}  // namespace

PerRun<std::vector<GameTaskLaunchComAttribute>> GameTaskHandler::kinds{{
    GameTaskLaunchComAttribute::Of<GameTaskLaunchCom_Flower>(Constants_GameTaskType::花花点位),
    GameTaskLaunchComAttribute::Of<GameTaskLaunchCom_SleepMan>(Constants_GameTaskType::瞌睡点位),
    GameTaskLaunchComAttribute::Of<GameTaskLaunchCom_TimeLimit>(Constants_GameTaskType::限时),
}};

void GameTaskHandler::Launch() {
  // InitGameTaskData must run first: it clears _data, and would wipe the owner's text that a
  // challenge writes in InitTaskData.
  InitGameTaskData();
  AddLaunchCom();
}

// Missing table rows don't stop the level. Without them there is no gift, or the owner says nothing.
void GameTaskHandler::InitGameTaskData() {
  _data = {};
  _op_gameTask = Res::Need<OpenParams_GameTask>(kTuning);
  if (const 新关卡表_Entity* level = LevelRow()) {
    _data.giftId = level->task_gift_id;
    _data.giftNum = level->task_gift_count;
  }
  if (const auto* step = NewConfig::data_Step().Step.Get(EnumName(MainGameScene::instance->stepType))) {
    _data.roomMasterDialogueContent = step->task_none_desc;
  }
  // The setting is in whole percent: 80 becomes a share of 0.8.
  _data.percent = OpenParams_Common::Cached()->appearQuickFinishBtnPercent * 0.01f;
}

void GameTaskHandler::AddLaunchCom() {
  SceneObject* node = SceneObject::Create("LaunchTaskNode", Object());
  const auto kind = std::ranges::find(*kinds, WantedKind(), &GameTaskLaunchComAttribute::taskTypeStr);
  if (kind == kinds->end()) return;
  // The field is set before InitTaskData runs, because a challenge that cancels itself clears it
  // through SetLaunchComNull.
  gameTaskLaunchCom = static_cast<IGameTaskLaunchCom*>(node->Add(*kind->launchCom));
  gameTaskLaunchCom->InitTaskData();
}

void GameTaskHandler::LaucnTask() {
  if (gameTaskLaunchCom) {
    gameTaskLaunchCom->AddView();
    // The camera move can take seconds, so the callback checks that the handler still exists.
    gameTaskLaunchCom->CameraHandle([self = Ref(this)] {
      if (self) self->HandOverControl();
    });
  } else if (!SpecLevelHandle::s_canEnter) {
    HandOverControl();
  }
}

void GameTaskHandler::HandOverControl() {
  Ref(LaunchComs::GetCom<CheckGameStartGuide>())->PlayerGetControll([self = Ref(this)] {
    if (self) self->AfterPlayerGetControll();
  });
}

void GameTaskHandler::AfterPlayerGetControll() {
  if (gameTaskLaunchCom) gameTaskLaunchCom->ViewLogicBegin();
}

const OpenParams_GameTask* GameTaskHandler::op_gameTask() { return Ref(Live())->_op_gameTask.get(); }

GameTaskHandler::GameTaskData GameTaskHandler::data() { return Live() ? Live()->_data : GameTaskData{}; }

void GameTaskHandler::SetLaunchComNull() {
  if (Live()) Live()->gameTaskLaunchCom = nullptr;
}

void GameTaskHandler::OnDestroy() {
  UI::destroyView<View_GameTaskPopup>();  // views outlive the scene
  UI::destroyView<View_GameTaskChallengeFail>();
  Destroy(gameTaskLaunchCom.Get());
}

void GameTaskHandler::Describe(Type<GameTaskHandler>& type) { type.LaunchIn("GameScene"); }
DESCRIBED(GameTaskHandler);

// Swaps every { for an opening colour tag and every } for a closing one, without matching them up,
// so texts need balanced braces and can't show a literal one.
std::string GameTaskTools::SetContentRed(std::string_view text) {
  std::string marked;
  for (const char letter : text) {
    if (letter == '{') {
      marked += "<color=#ff1111>";
    } else if (letter == '}') {
      marked += "</color>";
    } else {
      marked += letter;
    }
  }
  return marked;
}

const 步骤对应倍率表_Entity& GameTaskTools::StepRow() {
  return NewConfig::data_Step().Step.At(EnumName(MainGameScene::instance->stepType));
}

// lastVcamCatTime is read anew after each camera change, so `lookAtIt` has to start its change
// before it returns. If both changes take 0.5 seconds and `seconds` is 1, `afterwards` runs after
// 1 + 0.5 + 1 + 0.5 = 3 seconds.
Routine GameTaskTools::ShowSubject(std::function<void()> lookAtIt, float seconds,
                                   std::function<void()> afterwards) {
  const Ref<Src_VirtualCameraNode> cameras = PlayManager::instance->cameraNode;
  co_await Seconds(kSecondsBeforeSubject);
  lookAtIt();
  co_await Seconds(cameras->lastVcamCatTime + seconds);
  cameras->ShowPlayerVcam(/*needTransition=*/true);
  co_await Seconds(cameras->lastVcamCatTime);
  afterwards();
}

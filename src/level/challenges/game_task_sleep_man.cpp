/*
 * Runs the challenge in which workers must not wake a dog. While it sleeps, one routine counts the
 * workers moving near it, and Behaviour turns that count into wakePercent, which rises with noise
 * and sinks in quiet. At 100 the dog gets up and gives chase. The static flags isWarning and
 * isWaked carry its state to the popup's WatchDog routine, which shows the mood and fails the
 * challenge. The sounds have a routine of their own, and the dog can be heard while that one is
 * running.
 */
#include "level/challenges/game_task_sleep_man.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/res.h"
#include "level/challenges/open_params_game_task.h"
#include "level/companions/ai_dog_behaviours.h"
#include "level/companions/ai_signals.h"
#include "level/layer_manager.h"
#include "level/looping_audio_player.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/skills/skill_buff_manager.h"
#include "state/feed_back_manager.h"
#include "state/instance_manager.h"
#include "state/tables/new_config.h"

namespace {

using Launch = GameTaskLaunchCom_SleepMan;

constexpr char kDog[] = "Assets/Game/Role/人物_狗.prefab";
constexpr char kMarker[] = "Assets/Game/Prefab/GamePopItem_SleepMan.prefab";
constexpr float kLookSeconds = 1;
constexpr float kLieDownSeconds = 0.1f, kJumpUpSeconds = 0.2f;
constexpr float kSecondsUntilChase = 0.7f;
constexpr float kSecondsUntilAngrySounds = 1;
// The dog's bar keeps out of these parts of the screen, in canvas units: the counters at the top, and the
// lower right corner with the skill buttons.
constexpr float kCounters = 260;
constexpr Vec2 kSkills{340, 640};
// Above the skill buttons, the area for the bar widens gradually. At this height above them, it has its full
// width.
constexpr float kSkillsPassed = 200;
constexpr float kMinDepth = 3;  // the bar stays at least this far from the camera, or it could be clipped

bool MakesNoise(const Src_PlayerControl& role) {
  const bool isBoosted =
      role.IsLevelPlayer() && SkillBuffManager::Instance()->IsUsing(ESkillBuffType::属性提升);
  return role.isMoving() && !isBoosted;
}

}  // namespace

void GameTaskLaunchCom_SleepMan::InitTaskData() {
  const Ref<GameTaskHandler> handler = LaunchComs::GetCom<GameTaskHandler>();
  handler->SetRoomMasterDialogueContent(
      GameTaskTools::SetContentRed(GameTaskTools::StepRow().task_sleep_desc));
  // The challenge counts as won from the start. Fail takes this back if the dog wakes.
  handler->SetGameTaskComplete();
  Add<GameTaskCom_SleepMan>();
  // The flags are static, so they could still hold the values of an earlier attempt. A leftover
  // isWaked would make WatchDog fail the new one at once.
  isWaked = false;
  isWarning = false;
}

void GameTaskLaunchCom_SleepMan::AddView() { Add<GameTaskViewCom_SleepMan>(); }
void GameTaskLaunchCom_SleepMan::ViewLogicBegin() {
  Object()->Need<GameTaskViewCom_SleepMan>()->ViewLogicBegin();
}

void GameTaskLaunchCom_SleepMan::CameraHandle(std::function<void()> afterHandle) {
  // Looks up the dog when ShowSubject calls it, after the first second, and not now: sleepDogTs is
  // filled in by the OnStart of GameTaskCom_SleepMan.
  const auto lookAtDog = [this] {
    PlayManager::instance->cameraNode->ChangeSleepManCameraTarget(
        Object()->Need<GameTaskCom_SleepMan>()->sleepDogTs);
  };
  StartRoutine(GameTaskTools::ShowSubject(lookAtDog, kLookSeconds, std::move(afterHandle)));
}

void GameTaskCom_SleepMan::OnStart() {
  const std::shared_ptr<Template>& own = PlayManager::instance->gardenLogic->sleepDogTemplate;
  CreateDog(own ? own : Res::Need<Template>(kDog));
}

void GameTaskCom_SleepMan::CreateDog(const std::shared_ptr<Template>& dog) {
  const Vec3 spot =
      PlayManager::instance->gardenLogic->currPosConfigTs->NeedChild(garden::kSleepySpots)->Position();
  const Ref<Src_PlayerControl> role =
      Copy(dog, LayerManager::Instance()->SceneLayer, kZero)->NeedInChildren<Src_PlayerControl>();
  // sleepDogTs is the object with the Src_PlayerControl, which may lie below the root of the copy.
  // The sleep component sits on the same object, so the noise radius is measured from there.
  sleepDogTs = role->Object();
  role->Add<GameTaskObjCom_SleepMan>();
  role->MoveCtr()->ForceSettingPosition(spot);
}

// The dog's sleep

void GameTaskObjCom_SleepMan::OnStart() {
  _view_sleepMan = Res::createObj(kMarker, Object())->Need<View_SleepMan>();
  _view_sleepMan->Object()->SetLocalPosition(kZero);
  _view_sleepMan->_manTs = Object();
  _animator = Object()->NeedInChildren<engine::Animator>();
  // CheckComplete comes first, because it creates the two players that AudioHanler uses, and
  // AudioHanler does nothing unless routine_Audio is running.
  routine_Audio = StartRoutine(CheckComplete());
  StartRoutine(Behaviour());
  StartRoutine(CheckAroundWorkingManCount());
}

Routine GameTaskObjCom_SleepMan::CheckAroundWorkingManCount() {
  const OpenParams_GameTask& tuning = *GameTaskHandler::op_gameTask();
  while (wakePercent < kAwakePercent) {
    // Counted afresh each frame, without a pause before the count is complete, so Behaviour can't
    // see a partial one.
    _makeNoiseManCount = 0;
    for (const Ref<Src_PlayerControl>& role : PlayManager::instance->player->listPlayerAndEmployee) {
      const float distance = Length(Flat(role->Object()->Position() - Object()->Position()));
      if (distance >= tuning.sleepManWakeRadius || !MakesNoise(*role)) continue;
      ++_makeNoiseManCount;
      // Runs again in each frame in which a companion is noisy near a dog past the threshold.
      // GetOrAdd keeps it to one interrupt component per role.
      if (role->IsPlannerOn() && wakePercent >= tuning.sleepManAIStopWorkPercent)
        role->Object()->GetOrAdd<AIInterruptCom_SleepMan90>()->SetBal(this);
    }
    co_await NextFrame();
  }
}

// Alternates between sleep and stirring until the bar is full. With an increase rate of 10 and a
// decrease rate of 5, two noisy workers add 20 percent a second and wake the dog in 5 seconds; if
// they stop at 50, it takes 10 quiet seconds to fall asleep again.
Routine GameTaskObjCom_SleepMan::Behaviour() {
  const OpenParams_GameTask& tuning = *GameTaskHandler::op_gameTask();
  co_await NextFrame();
  while (wakePercent < kAwakePercent) {
    _animator->CrossFade("Sleep", kLieDownSeconds);
    _view_sleepMan->Sleep();
    while (!IsStirring()) {
      AudioHanler(true);
      co_await NextFrame();
    }

    _view_sleepMan->SleepWake();
    // Stays set when the dog calms down, so the popup doesn't return to its calm face.
    Launch::isWarning = true;
    while (IsStirring()) {
      const float rate = _makeNoiseManCount > 0 ? tuning.sleepManWakeIncreaseRate * _makeNoiseManCount
                                                : -tuning.sleepManWakeDecreaseRate;
      wakePercent += rate * Time::FrameSeconds();
      _view_sleepMan->img_wakePercent->SetFill(wakePercent * 0.01f);
      if (wakePercent >= kAwakePercent) break;
      AudioHanler(false);
      co_await NextFrame();
    }
  }

  Destroy(_view_sleepMan->Object());
  _animator->CrossFade("WakeAngry", kJumpUpSeconds);
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().房主任务_狗醒来);
  co_await Seconds(kSecondsUntilChase);
  Launch::isWaked = true;
  ComEndAndStartChase();
}

void GameTaskObjCom_SleepMan::ComEndAndStartChase() {
  Add<AICom_SleepDog>();
  if (!routine_Audio.IsRunning()) return;
  routine_Audio.Stop();
  routine_Audio = StartRoutine(CheckAIMoveState());
}

// The dog's sounds

void GameTaskObjCom_SleepMan::AudioCreator(bool isCreate) {
  // The players are created once, with true, and reused with false. The idle one then changes from
  // sleeping to angry and still, the other from alert to angry and running.
  for (Ref<LoopingAudioPlayer>* player : {&_loopingAudioPlayerIdle, &_loopingAudioPlayerMove}) {
    if (isCreate)
      *player =
          InstanceManager::CreateObj(LoopingAudioPlayer::kTemplate, Object())->Need<LoopingAudioPlayer>();
  }
  if (!isCreate) FallSilent();  // or a sound that is playing would keep its old clip
  const 游戏音效表& sounds = NewConfig::data_GamePlayAudios();
  _loopingAudioPlayerIdle->InitClip(isCreate ? sounds.房主任务_狗睡眠 : sounds.房主任务_狗生气静止);
  _loopingAudioPlayerMove->InitClip(isCreate ? sounds.房主任务_狗警觉 : sounds.房主任务_狗生气跑动);
  _loopingAudioPlayerIdle->SetDampAndDis(LoopingAudioPlayer::AudioType::DogBark);
  _loopingAudioPlayerMove->SetDampAndDis(LoopingAudioPlayer::AudioType::DogBark);
}

void GameTaskObjCom_SleepMan::AudioHanler(bool isIdle) {
  if (!routine_Audio.IsRunning()) return;  // the dog sleeps on silently behind the result view
  _loopingAudioPlayerIdle->Play(isIdle);
  _loopingAudioPlayerMove->Play(!isIdle);
}

void GameTaskObjCom_SleepMan::FallSilent() {
  _loopingAudioPlayerIdle->Play(false);
  _loopingAudioPlayerMove->Play(false);
}

Routine GameTaskObjCom_SleepMan::CheckComplete() {
  AudioCreator(true);
  co_await Until([] { return PlayManager::instance->Phase() == DayPhase::Result; });
  FallSilent();
}

Routine GameTaskObjCom_SleepMan::CheckAIMoveState() {
  co_await Seconds(kSecondsUntilAngrySounds);
  AudioCreator(false);
  while (PlayManager::instance->Phase() != DayPhase::Result) {
    AudioHanler(Object()->Need<StaffAIBase>()->IsStopMove());
    co_await NextFrame();
  }
  FallSilent();
}

// The bar

void View_SleepMan::Sleep() { animator->Play("Sleep1"); }
void View_SleepMan::SleepWake() { animator->Play("sleep2"); }
void View_SleepMan::WakeAngry() { animator->Play("sleep3"); }

void View_SleepMan::OnLateFrame() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  // Undoes the shift of the last frame, so that `place` is again the bar's natural place over the
  // dog and the shifts don't add up.
  Object()->SetLocalPosition(kZero);
  Object()->SetRotation(LookRotation(camera->Object()->Forward()));
  if (animator->IsInState("Sleep1") || PlayManager::instance->Phase() >= DayPhase::Cheer) return;
  // Keeps the bar on screen, beside the HUD. Without sound, only the bar warns a player far from the dog.
  const engine::Canvas* sign = engine::Canvas::Of(PopNode);
  const Vec3 place = sign->Object()->Position(), seen = camera->WorldToScreen(place);
  const float unit = sign->ScaleFactor();
  const Vec2 screen = engine::Screen::Size() / unit, ahead = Vec2(seen) / unit;
  // A point behind the camera is projected mirrored, so it is flipped back through the screen's
  // centre before it is clamped. On a screen 1920 units high, the bar can rise to 1920 - 260 =
  // 1660.
  Vec2 shown = glm::clamp(seen.z > 0 ? ahead : screen - ahead, Vec2(0), screen - Vec2(0, kCounters));
  // 1 up to a height of 640, and 0 from 840. At 740 it is 0.5, which keeps the bar 170 units from
  // the right edge.
  const float beside = 1 - glm::smoothstep(kSkills.y, kSkills.y + kSkillsPassed, shown.y);
  shown.x = std::min(shown.x, screen.x - kSkills.x * beside);
  const Vec3 moved = camera->ScreenToWorld({shown * unit, std::max(seen.z, kMinDepth)});
  // Moves the whole object by the distance that PopNode has to move. This is about zero while the
  // bar is within the limits and far enough from the camera.
  Object()->SetPosition(Object()->Position() + moved - place);
}

void View_SleepMan::Describe(Type<View_SleepMan>& type) {
  type.Fields<&View_SleepMan::blueImgTs, &View_SleepMan::animator, &View_SleepMan::img_wakePercent,
              &View_SleepMan::PopNode>();
}
DESCRIBED(View_SleepMan);

void GameTaskViewCom_SleepMan::OnStart() {
  Init(Constants_GameTaskType::瞌睡点位);
  view->txt_tasking->SetText(GameTaskTools::SetContentRed(op_gameTask->sleepDogPopUpWindowText));
  StartRoutine(WatchDog());
}

// On a quiet day this loop doesn't end by itself: CheckCompleteUI stops it when the result view
// opens and the popup is destroyed.
Routine GameTaskViewCom_SleepMan::WatchDog() {
  using enum View_GameTaskPopup::Face;
  while (!Launch::isWaked) {
    ChangeFlowerFace(Launch::isWarning ? Worried : Calm);
    co_await NextFrame();
  }
  ChangeFlowerFace(Failed);
  Fail();
}

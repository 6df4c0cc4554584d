/*
 * Runs a worker's job at the pool, from steering the cleaner's head to emptying the tank at the
 * can. In each frame, SelfUpdate sets the arrow, the planner's target, the foam and the sound. In
 * each physics step, SelfFixedUpdate moves the head, brings role->state in line with
 * cleanSwimmingState, and updates the painting. Water is measured as a share of the whole pool:
 * what the worker has cleaned, less what was cleaned at the last visit to the can.
 * RefreshPaintProgress derives the room left in the tank from this, and Dump starts the count
 * again.
 */
#include "level/work/clean_pool/src_role_paint_swimming_pool.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_touch_joystick.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/collider.h"
#include "level/layer_manager.h"
#include "level/looping_audio_player.h"
#include "level/play_manager.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/props/prop_buff_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/views/view_game_ui.h"
#include "level/work/clean_pool/pool_cleaner.h"
#include "level/work/clean_pool/pool_stations.h"
#include "level/work/clean_pool/step_paint_swimming_pool.h"
#include "level/work/surface/src_paint_continuity_decal.h"
#include "state/feed_back_manager.h"
#include "state/instance_manager.h"
#include "state/tables/new_config.h"

using enum EPlayerState;

namespace {

constexpr char kDrop[] = "Assets/Game/Effect/倒污水_泳池.prefab";
constexpr float kWorkHoldSeconds = 0.5f;
constexpr float kMinSeconds = 0.6f;  // foam stays on or off at least this long, so that it never flickers
constexpr float kFeltShareOfBrush = 0.95f;
constexpr float kFirstWaveRadius = 0.1f, kWaveSeconds = 0.5f;  // the advanced cleaner's wave; see PaintArea
constexpr float kGlitterHeight = 0.35f;                        // from the head up to the surface
constexpr float kFullCan = 0.5f;                               // progressPart2 once all water is in the can

constexpr char kWayOut[] = "满了就把清洁机拉回光圈";
constexpr float kTowards = 0.5f;           // the cosine of 60 degrees, the largest angle for WantsHome
constexpr float kStaysWithStation = 0.5f;  // makes ArrowUpdate prefer the current station

View_GameUI& Hud() { return *PlayManager::instance->gameUI; }

}  // namespace

void Src_RolePaintSwimmingPool::Init(Step_PaintSwimmingPool* step, Src_BaseRoleControl* worker) {
  pool_ = step;
  const RoleToolsData& tools = *worker->roleToolsField;
  BeginScrubbing(step, worker, step->stepJudgeInteractionUseCellList, tools.paintToolPool);
  tools.poolCleanerObj->SetActive(true);
  tools.poolDirtyWaterPackObj->SetActive(true);
  ShowWater(0);

  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  driver.InitBaseTrigger("idle", "move_with_tool");
  driver.InitWorkTrigger("clean_pool", "clean_pool");
  driver.InitWorkTime(kWorkHoldSeconds);
  driver.HasTool = true;

  // Init can run again for the same worker, so sound players that exist already are kept.
  if (role->IsLevelPlayer() && !scrubbingSound_) {
    scrubbingSound_ = LoopingAudioPlayer::ForWork(NewConfig::data_GamePlayAudios().抛光);
    pouringSound_ = LoopingAudioPlayer::ForWork(NewConfig::data_GamePlayAudios().灰尘回收);
  }
}

void Src_RolePaintSwimmingPool::SwitchOff() {
  CancelChange();
  role->state = PaintEnd;
  if (!scrubbingSound_) return;
  scrubbingSound_->PlayAndVibrate(false);
  pouringSound_->Play(false);
}

// Scrubbing

void Src_RolePaintSwimmingPool::SelfUpdate() {
  if (role->IsLevelPlayer()) ArrowUpdate();
  AIUpdate();
  if (IsInPool()) {
    role->playerMoveAndAnimatorController->EnterWorkState();
    pool_->UpdateToolHeadLight(role);
    SetPaintToolAngle(cleaner->Yaw());
    if (role->IsLevelPlayer() && !role->IsPlannerOn()) ShowWayOut();
  }
  // The minimum time is only applied while the head is in the water and the worker is not frozen.
  // Otherwise the foam and the sound are switched off without it.
  const bool scrubs = IsInPool() && !role->IsFrozen() ? scrubs_.Update(role->state == Paint, kMinSeconds)
                                                      : scrubs_.SwitchOff();
  role->roleToolsField->poolCleanerParticleObj->SetActive(scrubs);
  if (scrubbingSound_) scrubbingSound_->PlayAndVibrate(scrubs);
}

void Src_RolePaintSwimmingPool::SelfFixedUpdate() {
  if (role->IsFrozen()) return;
  if (IsInPool()) SteerHead();
  CheckEnterRoom();
  UpdatePaintState();
}

void Src_RolePaintSwimmingPool::SteerHead() {
  // AIUpdate has chosen this target. DriveTo lowers the speed for the last stretch, so the head
  // does not overshoot and swing around the target.
  if (role->IsPlannerOn()) return cleaner->DriveTo(targetCellPos, role->moveSpeed);
  const float push = StaffTouchJoystick::CurrentRatio();
  const Vec3 pull = Normalise(StaffTouchJoystick::Direction3D());
  if (IsFull() && WantsHome(pull))
    return cleaner->DriveTo(pool_->StopStationOf(role)->Position(), push * role->moveSpeed);
  cleaner->Drive(pull * push * role->moveSpeed);
  if (push > 0 && !IsFull()) Hud().HideOperateGuideTips();
}

// Returns true if the player steers towards the worker or the can. If the tank is full, the cleaner then
// drives to its stop station.
bool Src_RolePaintSwimmingPool::WantsHome(Vec3 pull) const {
  // Height is ignored. Steering 45 degrees off the place counts as towards it (cosine 0.71), 70
  // degrees off does not (0.34).
  const auto isTowards = [&](Vec3 place) {
    return glm::dot(pull, Normalise(Flat(place - cleaner->HeadPlace()))) > kTowards;
  };
  return isTowards(Object()->Position()) || isTowards(stepLogic->toolsTriggerArea->Position());
}

// While the tank is full, shows the "full" sign at the cleaner's head, where the player is looking, and makes
// the stop station pulse.
void Src_RolePaintSwimmingPool::ShowWayOut() {
  pool_stations::ShowCall(*pool_->StopStationOf(role), IsFull());
  if (IsFull()) Hud().ShowRoleHeadInfo(curPaintTool->Object());
  // Comparing with the previous frame shows the tip once when the tank becomes full, not in each
  // frame. CheckEnterRoom resets wasFull_, so a head that enters with a full tank brings up the
  // tip again.
  if (IsFull() && !wasFull_) Hud().ShowOperateGuideTips(kWayOut);
  wasFull_ = IsFull();
}

void Src_RolePaintSwimmingPool::CheckEnterRoom() {
  // The state itself tells on which side the worker was: anything but Wait and PaintGet counts as
  // in the pool. The code below therefore runs only when the head has entered or left the water,
  // and must set a state that matches the new side.
  const bool wasInPool = role->state != Wait && role->state != PaintGet;
  if (IsInPool() == wasInPool) return;
  CancelChange();
  role->state = IsInPool() ? PaintPause : PaintGet;
  if (!IsInPool()) return;
  wasFull_ = false;
  // On land, targetCellPos was a place to walk to. Without this reset, the planner could drive the
  // head towards it before AIUpdate chooses a cell.
  targetCell.reset();
  targetCellPos = cleaner->HeadPlace();
  paintContinuityDecal->UpdatePosition();
  ReadCheckers();
  // With nothing left to clean, the state stays PaintPause, so neither foam nor scrubbing sound
  // starts.
  if (m_isAllPaintCheckColor) return;
  role->state = Paint;
  RestartFallPaintIn(0);
  Decal();  // cleans where the head lands
  RefreshPaintProgress();
}

float Src_RolePaintSwimmingPool::FeelingRadius() const {
  return curPaintTool->radius * curPaintTool->scale.x * kFeltShareOfBrush;
}

void Src_RolePaintSwimmingPool::Decal() {
  NoteStroke();
  paintContinuityDecal->Decal();
  MarkEllipse(1);
}

// Counted in cells, while the tank's size is an area. As both are shares of the whole pool, they
// can be subtracted from each other.
float Src_RolePaintSwimmingPool::CleanedShare() const {
  return ShareOf(OwnCellCount(), stepLogic->totalCellCount);
}

void Src_RolePaintSwimmingPool::RefreshPaintProgress() {
  // Example: the tank holds 0.2 of the pool, the worker has cleaned 0.5, and had cleaned 0.35 at
  // the last visit to the can. Then 0.15 is used, 0.05 remains, and the tank is shown three
  // quarters full.
  const float used = CleanedShare() - m_lastPaintProgress;
  m_curRemainPaintRatio = std::max(m_totalPaintRatio() - used, 0.f);
  stepLogic->UpdateProgressBar();
  stepLogic->progressInRoom = stepLogic->progress;
  if (role->IsLevelPlayer() && IsFull()) Hud().ShowRoleHeadInfo();
  isPushDirtyWater = false;
  ShowWater(ShareOf(used, m_totalPaintRatio()));
}

// Called when the worker's tool or capacity may have changed. The advanced cleaner cleans in a spreading
// wave, others only clean where they are.
Routine Src_RolePaintSwimmingPool::PaintArea() {
  if (PropBuffManager::Instance()->CurrentTriggerItem != EItemsType::高级清洁泳池) {
    if (IsFull() || !IsInPool()) co_return;
    Decal();
    RefreshPaintProgress();
    co_return;
  }
  const RoleToolsLogic& tools = *role->roleToolsLogic;
  // An item number of 100 doubles the radius.
  const float widest = tools.initPoolRadius * (PropKinds::NumberOf(EItemsType::高级清洁泳池, 1) / 100 + 1);
  const Vec3 middle = cleaner->HeadPlace();
  const Ref<SceneObject> glitter = role->roleToolsField->KuoDaParticle;
  // The wave gets its own brush, because its radius grows in each frame and the cleaner's brush
  // must keep its size. The wave also stays at `middle` when the head moves on.
  const Ref<engine::PaintBrush> wave = pool_->AddBrushLike(*curPaintTool);
  wave->scale = {tools.initPoolSize.x, tools.initPoolSize.y, tools.initPoolSize.x};
  if (glitter) glitter->SetActive(true);
  // The speed depends on the final radius, so waves of different sizes take about equally long. A
  // final radius of 2 grows by 4 per second, and is reached from 0.1 after 0.475 seconds.
  for (wave->radius = kFirstWaveRadius; wave->radius <= widest && !stepLogic->isSuccess;
       wave->radius += widest * Time::FrameSeconds() / kWaveSeconds) {
    const float reach = wave->radius * wave->scale.x;
    wave->Hit(middle);
    m_judgeInteractionUseCell.front()->SetInteracted(middle, reach, sortId);
    RefreshPaintProgress();
    if (glitter) {
      glitter->SetPosition(middle + kUp * kGlitterHeight);
      glitter->SetLocalScale(Vec3(reach));
    }
    co_await NextFrame();
  }
  Destroy(wave.Get());
  if (glitter) glitter->SetActive(false);
}

// The tank

float Src_RolePaintSwimmingPool::m_totalPaintRatio() const {
  return ShareOf(role->capacity, stepLogic->totalArea);
}

ScrubbingRole::Tank Src_RolePaintSwimmingPool::GetTank() const {
  return {&*role->roleToolsField->poolDirtyWaterObj, role->roleToolsLogic->initPaintPoolDirtyWaterScale};
}

void Src_RolePaintSwimmingPool::SwitchInit(float used) {
  ScrubbingRole::SwitchInit(used);
  // The same water fills a different part of the tank when the capacity changes: 0.1 of the pool
  // is half of a tank for 0.2, but a quarter of one for 0.4.
  ShowWater(ShareOf(used, m_totalPaintRatio()));
  StartRoutine(PaintArea());
}

void Src_RolePaintSwimmingPool::SelfOnTriggerEnter(Collider* other) {
  if (other->Object()->name == Step_PaintSwimmingPool::kDumpTrigger) Dump();
}

void Src_RolePaintSwimmingPool::Dump() {
  BaseStepClass& step = *stepLogic;
  const float cleaned = CleanedShare();
  const float used = cleaned - m_lastPaintProgress;
  // From here on, the water cleaned so far no longer counts as in the tank. The step adds up the
  // shares of each visit: after 0.35 and 0.15, paintedAreaForProgress is 0.5 and progressPart2 is
  // 0.25.
  m_lastPaintProgress = cleaned;
  step.pullGarbageTime = PushDirtyWaterObj(used);
  step.paintedAreaForProgress += used;
  step.progressPart2 = kFullCan * step.paintedAreaForProgress;
  step.UpdateProgressBar();
  curPaintTool->opacity = 1;
  m_curRemainPaintRatio = m_totalPaintRatio();
  pool_->UpdateToolHeadLight(role);
  // Touching the can with an empty tank must not stop the worker, start the pouring sound or
  // complete the guide.
  if (used <= 0) return;

  role->AIController->StopMove();
  Delay(step.pullGarbageTime, [this] {
    if (!stepLogic->isSuccess) role->AIController->StartMove();
  });
  if (!role->IsLevelPlayer()) return;
  Hud().HideRoleHeadInfo();
  pouringSound_->Play(true);
  step.TryGuideComplete(EGuideState::FirstRecovery);
}

void Src_RolePaintSwimmingPool::ReleaseDrop(Vec3 from, float flightSeconds, bool isLast) {
  SceneObject* drop = InstanceManager::CreateObj(kDrop, LayerManager::Instance()->StepTempLayer, from);
  // A companion's drop is created too, but is not flung to the can and does not vibrate. The
  // player's last drop ends the sound that Dump started.
  if (!role->IsLevelPlayer()) return;
  FlingDrop(drop, stepLogic->toolsObj->Position(), flightSeconds);
  FeedBackManager::Instance()->OneShot_Vibrate();
  if (isLast) pouringSound_->Play(false);
}

// Guiding and steering

void Src_RolePaintSwimmingPool::ArrowUpdate() {
  Src_PlayerControl& player = *stepLogic->player;
  if (role->IsPlannerOn() || !player.metRoomMaster || stepLogic->IsMainBarProgress100())
    return player.ArrowHide();
  const auto isReached = [this](EGuideState guide) { return stepLogic->guideStateDic.Get(guide); };
  // Once the FirstRecovery guide is complete (see Dump), the arrow no longer shows the way to the
  // can.
  const bool needsEmptying = IsFull() && !isReached(EGuideState::FirstRecovery);

  if (IsInPool()) {
    if (needsEmptying)
      return player.ArrowUse(pool_->StopStationOf(role)->Position(), /*showTargetArrow=*/true);
    if (IsFull()) return player.ArrowHide();
    return PointAtWorkLeft(cleaner->HeadPlace());
  }
  if (cleanSwimmingState != ECleanSwimmingState::Exited) return player.ArrowHide();
  if (needsEmptying)
    return player.ArrowUse(stepLogic->toolsTriggerArea->Need<Collider>()->WorldBounds().Centre(),
                           /*showTargetArrow=*/true);
  if (PointAtUpgrades()) return;
  const bool looksForStation = !pool_->StandsInWorkArea(role) && !isReached(EGuideState::FirstWork);
  // Starts the search nearer to the current station, or the arrow could switch back and forth between two.
  Vec3 from = Object()->Position();
  // With stations at 0 and 1, a player at 0.6 and the arrow on 0, the search starts at 0.1 and
  // stays with 0.
  if (pointsAt_) from = engine::MoveTowards(from, pointsAt_->Position(), kStaysWithStation);
  pointsAt_ = looksForStation ? pool_->GetNearestAreaObj(from) : nullptr;
  if (pointsAt_) {
    player.ArrowUse(pointsAt_->Position(), /*showTargetArrow=*/true);
  } else {
    player.ArrowHide();
  }
}

void Src_RolePaintSwimmingPool::AIUpdate() {
  if (!MayBeSteered()) return;
  if (IsInPool()) {
    if (IsDone()) {
      targetCellPos = pool_->StopStationOf(role)->Position();
    } else {
      // OpenGrid cannot be null here, since IsDone is true without an open grid.
      ChooseTargetCell(*OpenGrid(), cleaner->HeadPlace());
    }
    return;
  }
  if (cleanSwimmingState != ECleanSwimmingState::Exited) return;

  // Must come before the walk back to initPosition, or the last water would stay in a tank that is
  // only partly full when the cleaning ends.
  if (IsFull() || (!OpenGrid() && UsedRatio() > 0)) {
    targetCellPos = stepLogic->toolsTriggerArea->Position();
  } else if (!OpenGrid()) {
    targetCellPos = role->initPosition;
  } else if (const SceneObject* station = pool_->NextStationOf(role)) {
    targetCellPos = station->Position();
  } else {
    targetCellPos = Object()->Position();
  }
  role->AIController->GoToTargetPosition(targetCellPos);
}

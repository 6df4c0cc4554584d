/*
 * Runs one worker's bucket of cement, which is filled outside the room and poured out inside.
 * role->state tells where the worker is in this cycle: Wait and FallGet mean outside; FallPause,
 * Fall and FallEnd mean inside, with the pouring paused, running or out of cement. CheckEnterRoom
 * switches sides, the fixed update moves between pause and pouring through delayed changes, and
 * SetCement handles an empty or refilled bucket. Cement is measured as a share of the floor, so
 * newly covered cells are subtracted directly. SelfUpdate looks after stream, bar, arrow and
 * steering.
 */
#include "level/work/pour_cement/src_role_paint_pouring_cement.h"

#include "characters/staff_ai_base.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/collider.h"
#include "level/looping_audio_player.h"
#include "level/play_manager.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/views/view_game_ui.h"
#include "level/work/door_stations.h"
#include "level/work/pour_cement/step_paint_pouring_cement.h"
#include "level/work/surface/src_paint_continuity_decal.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

using engine::AudioClip;
using enum EPlayerState;

namespace {

constexpr char kPouringSound[] = "Assets/Game/Audios/倒水泥.ogg";
constexpr char kFillingSound[] = "Assets/Game/Audios/装水泥.ogg";
constexpr char kCheckers[] = "倒桶范围";
constexpr float kWorkHoldSeconds = 0.5f;
constexpr float kTiltSeconds = 0.1f;  // until the cement starts to run
// The stream runs or rests at least this long, so that it never flickers.
constexpr float kMinSeconds = 0.5f;
constexpr float kDampingSeconds = 3;  // a puddle spreads more and more slowly for this long
constexpr float kMaxDamping = 0.9f;   // spreading slows down by at most this share; at 1 it would stop
constexpr float kFeltShareOfBrush = 0.95f;
constexpr float kFillSeconds = 0.3f;
// Shares of the bar per second: a full bar takes at least 2 seconds to drain, and an empty one
// half a second to fill.
constexpr float kBarSpeedPouring = 0.5f, kBarSpeedFilling = 2;

View_GameUI& Hud() { return *PlayManager::instance->gameUI; }

}  // namespace

void Src_RolePaintPouringCement::Init(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids) {
  const RoleToolsData& tools = *worker->roleToolsField;
  TakeBrush(step, worker, std::move(grids), tools.paintToolBucket, kCheckers);
  tools.bucketObj->SetActive(true);
  fallDiffuseSpeed = NewConfig::CommonValue("bucket_spread_speed");
  fallDiffuseDampingSpeed = fallDiffuseSpeed / kDampingSeconds;
  fallDiffuseMaxRadius = NewConfig::CommonValue("bucket_spread_max_radius");
  curFallRadius = role->roleToolsLogic->originFallRadius;
  m_initFallRadius = role->roleToolsLogic->initFallRadius;
  lastPos = Object()->Position();
  role->SetIsInRoom(false);

  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  driver.InitBaseTrigger("idle", "move_with_tool");
  driver.InitWorkTrigger("daotong_chixu", "daotong_move", "daotong_kaishi");
  driver.InitWorkTime(kWorkHoldSeconds);
  driver.HasTool = true;

  if (role->IsLevelPlayer() && !pouringSound_) {
    pouringSound_ = LoopingAudioPlayer::ForWork(engine::LoadNow<AudioClip>(kPouringSound));
    Hud().UpdateRoleHeadInfo("空");
    Hud().SetFallBucketProgress(1);
  }
  SetCement(m_totalFallRatio());
}

void Src_RolePaintPouringCement::SwitchOff() {
  CancelChange();
  StopFallPaintIn();
  stream_.SwitchOff();
  role->roleToolsField->bucketWaterObj->SetActive(false);
  if (pouringSound_) pouringSound_->PlayAndVibrate(false);
}

// The bucket

float Src_RolePaintPouringCement::m_totalFallRatio() const {
  return ShareOf(role->capacity, stepLogic->totalArea);
}

// The used amount is ignored: unlike a mop's tank, which keeps its water, the bucket is simply
// full afterwards.
void Src_RolePaintPouringCement::SwitchInit(float) {
  const float full = m_totalFallRatio();
  SetCement(full);
  if (role->IsLevelPlayer()) Hud().SetFallBucketProgress(ShareOf(m_curRemainFallRatio, full));
}

// Sets the amount together with the state, the cement in the bucket and the player's display, so
// that they agree. An empty bucket leads to FallEnd. Cement turns FallEnd into FallPause and
// leaves other states, such as FallGet outside, as they are.
void Src_RolePaintPouringCement::SetCement(float amount) {
  m_curRemainFallRatio = std::max(amount, 0.f);
  if (!HasCement()) role->state = FallEnd;
  if (HasCement() && role->state == FallEnd) role->state = FallPause;
  if (SceneObject* cement = role->roleToolsField->cementInBucketObj) cement->SetActive(HasCement());
  if (!role->IsLevelPlayer()) return;
  if (HasCement()) {
    Hud().ShowFallBucketBar();
    Hud().HideRoleHeadInfo();
  } else {
    Hud().HideFallBucketBar();
    Hud().ShowRoleHeadInfo();
  }
}

void Src_RolePaintPouringCement::SelfOnTriggerEnter(Collider* other) {
  if (other->Object()->name != Step_PaintPouringCement::kBucketTrigger || stepLogic->IsRoleInRoom(role) ||
      m_curRemainFallRatio >= m_totalFallRatio()) {
    return;
  }
  if (role->IsLevelPlayer()) {
    // Puts the bar at the old level before the refill, so that SelfUpdate lets it rise from there:
    // from 0.2 at kBarSpeedFilling, it is full after 0.4 seconds.
    Hud().SetFallBucketProgress(ShareOf(m_curRemainFallRatio, m_totalFallRatio()));
    FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(engine::LoadNow<AudioClip>(kFillingSound));
    stepLogic->TryGuideComplete(EGuideState::FirstRecovery);
  }
  SetCement(m_totalFallRatio());
  role->AIController->StopMove();
  // If the level ends within this time, the worker isn't set moving again.
  Delay(kFillSeconds, [this] {
    if (!stepLogic->isSuccess) role->AIController->StartMove();
  });
}

// Pouring

void Src_RolePaintPouringCement::SelfUpdate() {
  if (role->IsLevelPlayer()) {
    ArrowUpdate();
    const float shown = Hud().FallBucketProgress(), step = barSpeed_ * Time::FrameSeconds();
    // The bar follows the cement by at most one step a frame: showing 0.9 with 0.4 left and a step
    // of 0.01, it goes to 0.89.
    Hud().SetFallBucketProgress(
        std::clamp(ShareOf(m_curRemainFallRatio, m_totalFallRatio()), shown - step, shown + step));
  }
  AIUpdate();
  SetPaintToolAngle(role->angleY);
  ShowStream();
}

void Src_RolePaintPouringCement::ShowStream() {
  const RoleToolsData& tools = *role->roleToolsField;
  // Whether the stream runs depends on the worker's pose, not on the cement that is left. A dog's bucket is
  // empty in a moment, and its stream would stop too early.
  const bool isAtWork = role->playerMoveAndAnimatorController->LooksAtWork() && stepLogic->IsRoleInRoom(role);
  const bool runs = role->IsFrozen() ? stream_.SwitchOff() : stream_.Update(isAtWork, kMinSeconds);
  tools.bucketWaterObj->SetActive(runs);
  if (pouringSound_) pouringSound_->PlayAndVibrate(runs);
  // The stream sways with the bucket, but its lower end stays on the floor.
  if (const SceneObject* cement = tools.cementInBucketObj; runs && cement && cement->IsActive())
    tools.bucketWaterObj->SetPosition(Flat(cement->Position()) + kUp * Object()->Position().y);
}

void Src_RolePaintPouringCement::SelfFixedUpdate() {
  if (role->IsFrozen()) return;
  CheckEnterRoom();
  UpdatePaintState();
}

void Src_RolePaintPouringCement::CheckEnterRoom() {
  const bool isInRoom = stepLogic->IsRoleInRoom(role);
  // The state itself remembers the side, so the rest runs only when the worker has crossed the
  // threshold.
  const bool wasInRoom = role->state != Wait && role->state != FallGet;
  if (isInRoom == wasInRoom) return;
  role->SetIsInRoom(isInRoom);
  // A change that was started on the other side must not take effect on this one.
  CancelChange();
  barSpeed_ = isInRoom ? kBarSpeedPouring : kBarSpeedFilling;
  role->state = !isInRoom ? FallGet : HasCement() ? FallPause : FallEnd;
  if (role->state != FallPause) return;
  // Bare floor at the entrance is poured on at once, without the wait that UpdatePause would add.
  ReadCheckers();
  if (!m_isAllPaintCheckColor) BeginPouring();
}

void Src_RolePaintPouringCement::BeginPouring() {
  role->state = Fall;
  role->playerMoveAndAnimatorController->EnterWorkState();
  // UpdatePaintState paints nothing until canCutFallPaintAni is set, which leaves time for the
  // bucket to tilt.
  RestartFallPaintIn(kTiltSeconds);
}

float Src_RolePaintPouringCement::FeelingRadius() const {
  return role->roleToolsLogic->originFallRadius * kFeltShareOfBrush;
}

void Src_RolePaintPouringCement::UpdatePaintState() {
  const bool hasMoved = !engine::SamePosition(Object()->Position(), lastPos);
  if (role->state == FallPause) UpdatePause(hasMoved);
  if (role->state == Fall && canCutFallPaintAni) UpdatePouring(hasMoved);
  if (role->state != Fall && role->IsLevelPlayer()) Hud().HideFallOperateTips();
  paintContinuityDecal->UpdatePosition();
  lastPos = Object()->Position();
}

void Src_RolePaintPouringCement::UpdatePause(bool hasMoved) {
  ReadCheckers();
  // UpdatePouring clears m_curDiffuseValue when the puddle reaches its limit, so only the radius
  // still shows that this spot is finished. Without this test, pouring could begin again on the
  // same spot.
  const bool isPuddleFull = !hasMoved && curPaintTool->radius >= fallDiffuseMaxRadius;
  if (m_isAllPaintCheckColor || m_curDiffuseValue != 0 || isPuddleFull) {
    CancelChange();
  } else {
    DoChangeState(role->aniIdleToPaintDelTime);
  }
  // Cleared after the test above, so a worker who walks away from a puddle can start waiting in
  // the next step.
  if (hasMoved) m_curDiffuseValue = 0;
  curFallRadius = role->roleToolsLogic->originFallRadius;
}

void Src_RolePaintPouringCement::UpdatePouring(bool hasMoved) {
  ReadCheckers();
  if (role->IsLevelPlayer()) Spread(hasMoved);
  // A start of 0.5 and a spread of 0.3 give 0.8. With a limit of 1, a spread of 0.5 ends the
  // pouring.
  curPaintTool->radius = std::min(curFallRadius + m_curDiffuseValue, fallDiffuseMaxRadius);

  // Even then the end of this method paints once more, which puts the puddle on the floor at its
  // widest.
  if (curPaintTool->radius >= fallDiffuseMaxRadius) {
    CancelChange();
    role->state = FallPause;
    m_curDiffuseValue = fallDiffuseDamping = 0;
  } else if (m_curDiffuseValue != 0) {
    CancelChange();
  } else {
    DoChangeState(role->aniPaintToIdleDelTime);
  }
  role->playerMoveAndAnimatorController->EnterWorkState();
  FallPainting();
}

void Src_RolePaintPouringCement::Spread(bool hasMoved) {
  curFallRadius = m_initFallRadius;
  if (hasMoved) {
    m_curDiffuseValue = fallDiffuseDamping = 0;
    return;
  }
  // At a speed of 1, growth falls to about 0.67 after one second and stays at 0.1 from 2.7 seconds
  // on. Moving resets both the spread and the damping.
  m_curDiffuseValue += (fallDiffuseSpeed - fallDiffuseDamping) * Time::StepSeconds();
  fallDiffuseDamping = std::min(fallDiffuseDamping + fallDiffuseDampingSpeed * Time::StepSeconds(),
                                kMaxDamping * fallDiffuseSpeed);
}

void Src_RolePaintPouringCement::DoChangeState(float waitSeconds) {
  // The callers ask again in each fixed step, so a pending change must not be restarted, or it
  // would be put off again and again.
  if (!IsChangePending()) StartChange(waitSeconds);
}

void Src_RolePaintPouringCement::ChangeState() {
  // The worker may have moved during the wait, so the checkers are read again. If the reason for
  // the change is gone, the state stays as it is.
  ReadCheckers();
  if (role->state == FallPause && !m_isAllPaintCheckColor && m_curDiffuseValue == 0) {
    BeginPouring();
  } else if (role->state == Fall && m_isAllPaintCheckColor) {
    role->state = FallPause;
  }
}

void Src_RolePaintPouringCement::FallPainting() {
  NoteStroke();
  paintContinuityDecal->Decal();
  const engine::PaintBrush& brush = *curPaintTool;
  // The grid needs the size in the world: a radius of 0.5 on a brush scaled by 2 covers 1.
  for (const auto& grid : m_judgeInteractionUseCell)
    grid->SetInteracted(brush.Object()->Position(), brush.scale.x * brush.radius, sortId);

  const float covered = ShareOf(OwnCellCount(), stepLogic->totalCellCount);
  // Cement pays for new cells, not for time: with 0.1 left, going from 0.28 to 0.3 of the floor
  // leaves 0.08, and pouring where the worker's count doesn't grow costs nothing.
  m_curRemainFallRatio -= covered - m_lastFallProgress;
  m_lastFallProgress = covered;
  if (!HasCement()) {
    Log("state = EPlayerState.FallEnd");
    m_curDiffuseValue = fallDiffuseDamping = 0;
    SetCement(0);
  }
  stepLogic->UpdateProgressBar();
}

// Guiding and steering

Vec3 Src_RolePaintPouringCement::DoorStep(bool inside) const {
  return stepLogic->doorPosition + stepLogic->doorForward * (inside ? 1.f : -1.f);
}

void Src_RolePaintPouringCement::ArrowUpdate() {
  Src_PlayerControl& player = *stepLogic->player;
  if (role->IsPlannerOn() || !player.metRoomMaster || stepLogic->IsMainBarProgress100())
    return player.ArrowHide();
  // The way to a refill is shown only until the guide's FirstRecovery is complete, which
  // SelfOnTriggerEnter reports when the player fills the bucket.
  const bool needsFilling = !HasCement() && !stepLogic->guideStateDic.Get(EGuideState::FirstRecovery);
  if (stepLogic->IsRoleInRoom(role)) {
    if (HasCement()) return PointAtWorkLeft(Object()->Position());
    if (!needsFilling) return player.ArrowHide();
    player.ArrowUse(DoorStep(false), /*showTargetArrow=*/false);
  } else if (!stepLogic->guideStateDic.Get(EGuideState::FirstWork) && HasCement()) {
    player.ArrowUse(DoorStep(true), /*showTargetArrow=*/false);
  } else if (!PointAtUpgrades()) {
    if (!needsFilling) return player.ArrowHide();
    player.ArrowUse(stepLogic->toolsTriggerArea->Need<Collider>()->WorldBounds().Centre(),
                    /*showTargetArrow=*/true);
  }
}

void Src_RolePaintPouringCement::AIUpdate() {
  if (!MayBeSteered()) return;
  StaffAIBase& planner = *role->AIController;
  const JudgeInteractionUseCell* grid = OpenGrid();
  if (!grid) {
    planner.GoToTargetPosition(role->initPosition);  // no work is left, so the worker returns to its start
  } else if (!stepLogic->IsRoleInRoom(role)) {
    // Forgets the old target, so that the worker chooses a new cell after coming back in.
    targetCell.reset();
    planner.GoToTargetPosition(HasCement()
                                   ? WayThroughDoor(*stepLogic, Object()->Position(), /*inwards=*/true)
                                   : stepLogic->toolsTriggerArea->Position());
  } else if (!HasCement()) {
    planner.GoToTargetPosition(WayThroughDoor(*stepLogic, Object()->Position(), /*inwards=*/false));
  } else {
    ChooseTargetCell(*grid, Object()->Position());
    planner.GoToTargetPosition(targetCellPos);
  }
}

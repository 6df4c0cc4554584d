/*
 * Runs one worker's polishing: cells of the floor become clean, the tank fills to match, and at
 * the can it is emptied for progress and gold. Decal marks the cells. RefreshPaintProgress
 * compares the worker's share of the floor with m_lastPaintProgress, the share at the last
 * emptying, and sets the water level from the difference. RecoverGoods moves that mark up and adds
 * the gain to the step's totals, which the workers share. SelfUpdate handles looks, sound and a
 * tank that fills up beside the can, SelfFixedUpdate the painting, and AIUpdate steers between
 * dirt and can.
 */
#include "level/work/polish/src_role_paint.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_touch_joystick.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/collider.h"
#include "level/companions/ai_dog_behaviours.h"
#include "level/companions/ai_signals.h"
#include "level/gold_manager.h"
#include "level/layer_manager.h"
#include "level/level_goods.h"
#include "level/looping_audio_player.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_manager.h"
#include "level/views/view_game_ui.h"
#include "level/work/polish/step_paint_logic.h"
#include "level/work/surface/src_paint_continuity_decal.h"
#include "state/feed_back_manager.h"
#include "state/instance_manager.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kDrop[] = "Assets/Game/Effect/倒污水.prefab";
constexpr float kWorkHoldSeconds = 0.5f;
constexpr float kFullWaterScale = 0.8f;
constexpr float kCountedShareOfBrush = 0.9f;
// A checker is a point on the tool where it looks for dirt. A checker beside the floor counts as over the
// nearest cell at the edge, so the worker only starts working if a dirty cell is within this distance of the
// checker.
constexpr float kDirtReach = 0.2f;

}  // namespace

void Src_RolePaint::Init(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids) {
  const RoleToolsData& tools = *worker->roleToolsField;
  // Has to come first, because the lines below use curPaintTool and role.
  BeginScrubbing(step, worker, std::move(grids), tools.paintToolMop);
  Log("curPaintTool", curPaintTool->Object()->name);
  tools.scrubberObj->SetActive(true);
  tools.dirtyWaterPackObj->SetActive(true);
  role->roleToolsLogic->initPaintDirtyWaterScale.y = kFullWaterScale;
  role->SetIsInRoom(false);

  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  driver.InitBaseTrigger("idle_base", "walk_base");
  driver.InitWorkTrigger("idle_base", "walk_work_polish");
  driver.InitWorkTime(kWorkHoldSeconds);
  driver.HasTool = true;

  if (role->IsLevelPlayer() && !loopingAudioPlayer) {
    loopingAudioPlayer = LoopingAudioPlayer::ForWork(NewConfig::data_GamePlayAudios().抛光);
    loopingAudioPlayer1 = LoopingAudioPlayer::ForWork(NewConfig::data_GamePlayAudios().灰尘回收);
  }

  const SceneObject& floors = *step->gardenLogic->currStepTs;
  dirtyFloor = floors.NeedInChildren("Plane_脏地板");
  // Step_PaintLogic::Furnish looks at the same second child: a renderer there means that the floor
  // has an outline of its own.
  isguize = !floors.Child(1) || !floors.NeedChild(1)->Get<engine::MeshRenderer>();
  dogPolishTs = role->Object()->FindChild("狗狗抛光点位");
  // Needs dirtyFloor, isguize and dogPolishTs from the lines above.
  PutMopOnFloor();
  RefreshPaintProgress();
}

bool Src_RolePaint::IsDog() const { return role->relationship == ERelationship::Dog; }

// The share of the whole floor that fills one tank: a capacity of 50 in a level of 200 goods gives
// 0.25.
float Src_RolePaint::m_totalPaintRatio() const { return ShareOf(role->capacity, LevelGoods()); }

// Polishing

void Src_RolePaint::SelfUpdate() {
  SetPaintToolAngle(role->Object()->EulerAngles().y);
  PutMopOnFloor();
  const bool isWorking = role->playerMoveAndAnimatorController->LooksAtWork();
  role->roleToolsField->scrubberParticleObj->SetActive(isWorking);
  const bool isSteered = StaffTouchJoystick::CurrentRatio() > 0;
  if (loopingAudioPlayer)
    loopingAudioPlayer->PlayAndVibrate(scrubbing_.UpdateFromStick(isSteered, isWorking));
  if (dogPolishTs) {
    const bool scrubs = isWorking && role->AIController->IsCanNotMove();
    for (SceneObject* foam : dogPolishTs->Children()) foam->SetActive(scrubs);
  }

  // The can's area reaches onto the floor. A worker whose tank becomes full inside the area won't enter its
  // trigger again, so this empties the tank.
  const auto* can = Get<AIOutCom_InTriggerArea>();
  // A tank that isn't full is emptied here only when the scrubbing half is complete. RecoverGoods
  // sets waterPercent to 0, so the last test below keeps this from firing again in the next frame.
  const bool isDue = waterPercent >= 1 || stepLogic->progressPart1 >= Step_PaintLogic::kHalf;
  if (can && can->isInArea && isDue && waterPercent > 0) RecoverGoods(/*isTrigger=*/true);
}

void Src_RolePaint::SelfFixedUpdate() {
  if (!role->IsFrozen()) UpdatePaintState();
}

void Src_RolePaint::SwitchOff() {
  role->roleToolsField->scrubberParticleObj->SetActive(false);
  if (dogPolishTs) dogPolishTs->SetActive(false);
  if (!loopingAudioPlayer) return;
  loopingAudioPlayer->PlayAndVibrate(false);
  loopingAudioPlayer1->Play(false);
}

// Keeps the mop at the height of the floor. The brush is a sphere, so above or below the floor it would
// paint a smaller area than the grid marks as done.
void Src_RolePaint::PutMopOnFloor() {
  SceneObject& mop = *curPaintTool->Object();
  const float height =
      isguize ? dirtyFloor->Position().y : dirtyFloor->Need<engine::Renderer>()->WorldBounds().max.y;
  mop.SetPosition(Flat(IsDog() && dogPolishTs ? dogPolishTs->Position() : mop.Position()) + kUp * height);
}

void Src_RolePaint::OnWorkBelow(Vec3 checker) {
  if (waterPercent < 1 && GridUnderfoot()->IsNotInteractedByRadius(checker, kDirtReach))
    role->playerMoveAndAnimatorController->EnterWorkState();
}

void Src_RolePaint::Decal() {
  if (IsDog() && !role->AIController->IsCanNotMove()) return;  // a dog only scrubs where it has stopped
  NoteStroke();
  // Has to see the full radius, since it takes the share itself. After the shrinking below it
  // would count only 0.9 * 0.9 = 0.81 of the brush.
  MarkEllipse(kCountedShareOfBrush);
  // Paints only the area that counts. If more of the floor shone, players would hunt for the last dirt on a
  // floor that looks clean.
  const float radius = curPaintTool->radius;
  curPaintTool->radius *= kCountedShareOfBrush;
  paintContinuityDecal->Decal();
  curPaintTool->radius = radius;
}

// Emptying the tank doesn't lower this share, so the callers subtract m_lastPaintProgress to get
// what is in the tank now.
float Src_RolePaint::PolishedShare() const { return ShareOf(OwnCellCount(), stepLogic->totalCellCount); }

void Src_RolePaint::RefreshPaintProgress() {
  // With a tank of 0.25, 0.35 of the floor polished and the last emptying at 0.2, used is 0.15:
  // 0.1 is left, and the tank is 0.6 full.
  const float used = PolishedShare() - m_lastPaintProgress;
  m_curRemainPaintRatio = std::max(m_totalPaintRatio() - used, 0.f);
  stepLogic->UpdateProgressBar();
  stepLogic->progressInRoom = stepLogic->progress;
  if (role->IsLevelPlayer()) {
    stepLogic->SetBasePlayerCurrentCapacityRatio(ShareOf(used, stepLogic->basePlayerTotalRatio));
    if (m_curRemainPaintRatio == 0) PlayManager::instance->gameUI->ShowRoleHeadInfo();
  }

  SetWaterPercent(std::min(ShareOf(used, m_totalPaintRatio()), 1.f));
  // While isPushDirtyWater is set, the displayed water is left alone. The first new dirt clears
  // the flag, and the display follows waterPercent again.
  if (used > 0) isPushDirtyWater = false;
  if (!isPushDirtyWater) ShowWater(waterPercent);
}

// The tank

ScrubbingRole::Tank Src_RolePaint::GetTank() const {
  return {&*role->roleToolsField->dirtyWaterObj, role->roleToolsLogic->initPaintDirtyWaterScale};
}

void Src_RolePaint::SetWaterPercent(float share) {
  waterPercent = share;
  // For companions, the room left in the tank is the supply: a tank that is 0.6 full leaves 0.4.
  if (auto* supply = Get<AIOutCom_Supply>()) supply->SetSupplyPercent(1 - share);
}

void Src_RolePaint::SwitchInit(float used) {
  ScrubbingRole::SwitchInit(used);
  RefreshPaintProgress();  // updates the water in the tank: a larger tank is less full
}

bool Src_RolePaint::IsCanTrigger(const Collider* trigger) const {
  // The name alone isn't enough: the trigger also has to belong to the area of this step's can.
  const SceneObject* object = trigger->Object();
  return object->name == garden::kAreaTrigger &&
         object->Parent() == stepLogic->gardenLogic->currGabageBarrelAreaTs;
}

void Src_RolePaint::SelfOnTriggerEnter(Collider* other) {
  if (!IsCanTrigger(other)) return;
  RecoverGoods(/*isTrigger=*/true);
  Object()->GetOrAdd<AIOutCom_InTriggerArea>()->SetInArea(true);
}

void Src_RolePaint::SelfOnTriggerExit(Collider* other) {
  if (IsCanTrigger(other)) Object()->GetOrAdd<AIOutCom_InTriggerArea>()->SetInArea(false);
}

void Src_RolePaint::RecoverGoodsFromOther() {
  if (SkillBuffManager::Instance()->CurrentUseItem == ESkillBuffType::快速回收)
    RecoverGoods(/*isTrigger=*/false);
}

// Emptying goes by shares of the floor, not by waterPercent. The gain is worked out before
// m_lastPaintProgress moves up, so no part of the floor counts twice: going from 0.2 to 0.35 adds
// 0.15 to paintedAreaForProgress, and a second call right after it gains 0 and earns nothing.
void Src_RolePaint::RecoverGoods(bool isTrigger) {
  BaseStepClass& step = *stepLogic;
  const float polished = std::min(PolishedShare(), 1.f);
  const float gained = polished - m_lastPaintProgress;
  m_lastPaintProgress = polished;
  SetWaterPercent(0);
  m_curRemainPaintRatio = m_totalPaintRatio();
  curPaintTool->opacity = 1;

  step.paintedAreaForProgress += gained;
  step.progressPart2 = Step_PaintLogic::HalfOfProgress(step.paintedAreaForProgress);
  // Gets the running total of the workers, not this gain. The factor 2 stretches the pouring half
  // to the full range.
  if (gained > 0) GoldManager::instance->EarnGoldByPaint(step.progressPart2 * 2);
  // Without the trigger no water is poured, so the time is 0 and the tank looks empty at once. The
  // pouring sound and the dog's splash below depend on this time.
  step.pullGarbageTime = isTrigger ? PushDirtyWaterObj(gained) : 0;
  if (!isTrigger) ShowWater(0);
  step.UpdateProgressBar();

  auto* dog = Get<AICom_DogAniBehaviour>();
  if (dog && step.pullGarbageTime > 0) dog->DoAni_SplashDirtyWater();
  if (!role->IsLevelPlayer()) return;

  PlayManager::instance->gameUI->HideRoleHeadInfo();
  step.SetBasePlayerCurrentCapacityRatio(0);
  if (gained > 0) step.TryGuideComplete(EGuideState::FirstRecovery);
  if (step.pullGarbageTime > 0) {
    FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().钞票增加);
    loopingAudioPlayer1->Play(true);
  }
}

void Src_RolePaint::ReleaseDrop(Vec3 from, float flightSeconds, bool isLast) {
  FlingDrop(InstanceManager::CreateObj(kDrop, LayerManager::Instance()->StepTempLayer, from),
            stepLogic->gardenLogic->currGabageBarrelObjTs->Position(), flightSeconds);
  if (role->IsLevelPlayer()) FeedBackManager::Instance()->OneShot_Vibrate();
  // The last drop ends what RecoverGoods began: the pouring sound and the dog's splash.
  if (!isLast) return;
  if (loopingAudioPlayer1) loopingAudioPlayer1->Play(false);
  if (auto* dog = Get<AICom_DogAniBehaviour>()) dog->DoAni_Common();
}

// Changes only m_curRemainPaintRatio. waterPercent and m_lastPaintProgress stay as they are, so
// the next RefreshPaintProgress works the value out afresh.
Routine Src_RolePaint::ProtectFastEnter() {
  Log("m_curRemainPaintRatio before:", m_curRemainPaintRatio);
  co_await NextFrame();
  co_await NextFrame();
  Log("m_curRemainPaintRatio after:【", Object()->Parent()->name, "】", m_curRemainPaintRatio);
  m_curRemainPaintRatio = m_totalPaintRatio();
}

// Steering

void Src_RolePaint::AIUpdate() {
  if (stepLogic->isSuccess || !role->IsPlannerOn() || role->AIController->IsStopMove() ||
      role->state == EPlayerState::PaintEnd) {
    return;
  }
  const JudgeInteractionUseCell* grid = OpenGrid();
  if (!grid) return;

  // The worker goes to the can with a full tank, or with any water at all once the progress has
  // reached autoCompleteProgress, because the pouring half still needs that water.
  if (m_curRemainPaintRatio <= 0 ||
      (waterPercent > 0 && stepLogic->progressInRoom >= stepLogic->autoCompleteProgress)) {
    targetCellPos = stepLogic->gardenLogic->currGabageBarrelAreaTs->Position();
  } else {
    ChooseTargetCell(*grid, Object()->Position());
  }
  role->AIController->GoToTargetPosition(targetCellPos);
}

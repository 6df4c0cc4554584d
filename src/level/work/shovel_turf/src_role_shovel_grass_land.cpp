/*
 * Lifts turf under one worker's tool and shows it as work. In each physics step SelfUpdate first
 * updates a dog's digging, then marks the cells below the tool as lifted, adds their number to the
 * worker's TurfBag, and last brings crumbs and sound into line. A separate routine, advancing once
 * per frame, grows a roll at the worker while the work goes on and drops it as a loose body; it
 * never changes the bag's count. Init has to come before all of this, since it binds the role and
 * step that both paths read.
 */
#include "level/work/shovel_turf/src_role_shovel_grass_land.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/template.h"
#include "engine/painting/paint_brush.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/rigid_body.h"
#include "engine/routines/tween.h"
#include "framework/tag_layer.h"
#include "level/layer_manager.h"
#include "level/looping_audio_player.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_markers.h"
#include "level/roles/role_tools_data.h"
#include "level/work/crash_tile_fragment.h"
#include "level/work/grass/grass_step.h"
#include "level/work/grass/open_params.h"
#include "level/work/shovel_turf/turf_bag.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kPaintOverhang = 1.05f;  // widens the brush, or tufts would stay on cells counted as lifted
constexpr float kCrumbsPerUnit = 30;
constexpr Vec2 kCrumbSizes{0.047f, 0.093f};  // as shares of the cut's width
constexpr float kNearEndScale = 1.078125f;
constexpr float kNearEndSeconds = 0.5f;

constexpr float kDogDigSeconds = 1;
constexpr float kDogRollWaitSeconds = 0.05f;
constexpr float kDogReach = 2;
// Counted by time, because a dog digs standing still and crumbs counted by distance would never
// appear.
constexpr float kDogCrumbsPerSecond = 30;

constexpr float spanSpeed = 0.005f;  // how much a roll grows per frame, as a share of its full size
constexpr float kStubShare = 0.25f;
constexpr float kFullWidthFrom = 0.25f;
// A new roll hops over the cutter, and is picked up near the highest point.
constexpr Vec3 kRollHop{0, 210, 0};

// A roll begins as a stub, is soon as wide as the blade, and thickens ever more slowly.
void SizeRoll(SceneObject& roll, float size) {
  // At size 0.05 the width is 0.25 + 0.75 * 0.2 = 0.4 and the thickness about 0.42. At 0.25 the
  // width is already 1 but the thickness only 0.625, and both reach 1 at size 1.
  const float width = Lerp(kStubShare, 1.f, Clamp01(size / kFullWidthFrom));
  const float thickness = Lerp(kStubShare, 1.f, std::sqrt(size));
  roll.SetLocalScale(Vec3(size));
  // Dividing by the size cancels the scale of the root, so the body gets exactly the width and
  // thickness from above. The size must be greater than 0.
  roll.NeedChild(0)->SetLocalScale(Vec3(width, thickness, thickness) / size);
}

}  // namespace

void Src_RoleShovelGrassLand::Init(GrassStep* step, Src_BaseRoleControl* worker) {
  Bind(step, worker);
  const RoleToolsData& tools = *role->roleToolsField;
  curTool = tools.shovelGrassLand;
  curTool->SetActive(true);
  curArtTool = tools.shovelGrassLandArtObj;
  curArtTool->SetActive(!IsDog());
  CutGrassData::cutToolEffectNodeTs = curArtTool->FindInChildren("特效点位");
  _GenerateGrassRollTs = Object()->NeedInChildren("铲草位置");
  _cutPs = curTool->NeedInChildren("粒子内容")->Need<engine::ParticleEmitter>();
  TakeCheckers(curTool);

  const float side = IsDog() ? _op->shovelGrassParticleSize_dog : _op->shovelGrassParticleSize;
  // A dog's cut is half as long as it is wide, so its brush below gets a z scale of 0.5; a
  // person's cut is square.
  sides_ = {side, IsDog() ? side / 2 : side};
  _paintToolTrans = curTool->NeedInChildren<engine::PaintBrush>();
  _paintToolTrans->radius = side / 2 * kPaintOverhang;
  _paintToolTrans->scale.z = sides_.y / sides_.x;
  if (IsDog()) tools.sphereTriggerTrans->Need<engine::SphereCollider>()->SetRadius(kDogReach);

  bag_ = Add<TurfBag>();
  // The step must have laid its grids by now, because the bag measures its fill against this
  // total.
  bag_->Init(role, step->totalCellCount);
  _loopingAudioPlayer = CreateLoop(NewConfig::data_GamePlayAudios().铲草皮);
  SetWorkTriggers("idle_base", "walk_work_polish");
  StartRoutine(ShovelGrassRollHandle());
}

// Lifting

bool Src_RoleShovelGrassLand::IsDog() const { return role->relationship == ERelationship::Dog; }
float Src_RoleShovelGrassLand::Yaw() const { return Object()->EulerAngles().y; }

// Has to run before IsReady in each step. Standing still adds up time and any movement sets it
// back to 0, while a frozen dog keeps what it has. In the first second there are only crumbs; from
// then on IsReady lets the dog lift until it moves again.
void Src_RoleShovelGrassLand::UpdateDigging() {
  _cutPs->rate = 0;
  if (role->IsFrozen() || !IsDog()) return;
  timeDiging = role->isMoving() ? 0 : timeDiging + Time::FrameSeconds();
  const bool digs =
      timeDiging > 0 && timeDiging < kDogDigSeconds && !bag_->isBagFull() && CheckPositionHasGrass();
  if (digs) _cutPs->rate = kDogCrumbsPerSecond;
}

bool Src_RoleShovelGrassLand::IsReady() const {
  return !role->IsFrozen() && (!IsDog() || timeDiging >= kDogDigSeconds);
}

// Tests a square with the cut's length as its side. For a dog that is half the width of the cut,
// so turf that lies only at the outer edges doesn't start a lift. Without a grid the answer is
// false, which is why SelfUpdate may dereference RoomsGrid after this check.
bool Src_RoleShovelGrassLand::CheckPositionHasGrass() const {
  const JudgeInteractionUseCell* grid = RoomsGrid();
  return grid && grid->IsNotInteractedBySideLength(curTool->Position(), sides_.y, Yaw());
}

void Src_RoleShovelGrassLand::SelfUpdate() {
  UpdateDigging();
  // The bag is checked before the cut and not during it, so the last cut may take it past its full
  // mark.
  if (IsReady() && *CutGrassData::electricity > 0 && !bag_->isBagFull() && CheckPositionHasGrass())
    Lift(*RoomsGrid());
  ShowWork();
  // The setting is a percentage and progress is a share, hence the division. The flag lets the
  // tween start only once.
  if (!_isBecomeBig && stepLogic->progress > NewConfig::CommonValue("level_complete") / 100)
    NearEndPsBecomeBig();
}

void Src_RoleShovelGrassLand::Lift(JudgeInteractionUseCell& grid) {
  Paint(*_paintToolTrans, grid);
  role->playerMoveAndAnimatorController->EnterWorkState();
  const std::span<const GridCell> lifted =
      grid.SetInteractedBySideLength2(curTool->Position(), sides_, Yaw());
  // Only the cells that the grid returns go into the bag, so this number is what later counts as
  // thrown away.
  bag_->Fill(static_cast<int>(lifted.size()));
  ShowTufts(lifted, false);
  if (stepLogic->grassObjs()) NoteCut(grid, lifted);
}

void Src_RoleShovelGrassLand::ShowWork() {
  CutHeadAniHandle();
  PlayAudioByState();
}

// Runs after UpdateDigging in the same step, so the zero rate on success also overrules a dog's
// digging crumbs. The crumbs of IsWorking are counted by distance, so a worker on the spot throws
// up none.
void Src_RoleShovelGrassLand::CutHeadAniHandle() {
  const bool isFilmed = GameConfig::instance->buildType == EBuildType::Video;
  _cutPs->size = kCrumbSizes * *(isFilmed ? CutGrassData::cutRadius : CutGrassData::grassCutParticleSize);
  _cutPs->rateOverDistance = IsWorking() ? kCrumbsPerUnit : 0;
  if (stepLogic->isSuccess) _cutPs->rate = 0;
}

void Src_RoleShovelGrassLand::PlayAudioByState() {
  if (_loopingAudioPlayer) _loopingAudioPlayer->PlayAndVibrate(LooksAtWork());
}

void Src_RoleShovelGrassLand::NearEndPsBecomeBig() {
  _isBecomeBig = true;
  engine::Tween::Scale(_cutPs->Object(), Vec3(kNearEndScale), kNearEndSeconds).SetEase(engine::Ease::Linear);
}

// The rolls

Routine Src_RoleShovelGrassLand::ShovelGrassRollHandle() {
  const std::shared_ptr<Template> pattern =
      MainGameScene::instance->houseGeneractor->levelConfig->template_grassRollObj;
  // How long a worker may pause before the roll is finished as it is.
  const float patience = IsDog() ? kDogRollWaitSeconds : _op->stopCanMaintainTime;
  if (!pattern) Error("The layout has no template_grassRollObj.");
  // Without a template no roll is ever made, but lifting and the bag go on, as they don't depend
  // on this routine.
  while (pattern) {
    co_await NextFrame();
    if (!IsWorking()) continue;
    const Ref<SceneObject> roll = Copy(pattern, _GenerateGrassRollTs);
    const Ref<engine::ClipPlayer> turning = roll->NeedInChildren<engine::ClipPlayer>();
    // At 0.005 per working frame a full roll takes about 200 frames. Each working frame sets the
    // idle time back to 0, so only one unbroken pause ends the roll early, and several short ones
    // don't add up.
    for (float size = 0, idle = 0; size < 1 && idle < patience;) {
      idle = IsWorking() ? 0 : idle + Time::FrameSeconds();
      // Frames still pass while time is stopped, and the roll must not grow in them.
      if (IsWorking() && !Time::IsStopped()) {
        size += spanSpeed;
        SizeRoll(*roll, size);
      }
      turning->SetEnabled(IsWorking());
      co_await NextFrame();
    }
    turning->SetEnabled(false);
    if (stepLogic->isSuccess) {  // or the roll would turn with the cheering worker
      Destroy(roll);
      co_return;
    }
    Drop(roll);
  }
}

// Turns the finished roll from a part of the worker into a loose object. It leaves the worker's
// hierarchy before it gets a rigid body, so it no longer follows them.
void Src_RoleShovelGrassLand::Drop(SceneObject* roll) {
  SceneObject* body = roll->NeedChild(0);
  roll->SetParent(LayerManager::Instance()->SceneLayer);
  for (SceneObject* part : {roll, body}) part->SetLayer(TagLayer::layer_PHY_Tile());
  body->Need<Collider>()->SetEnabled(true);
  roll->Add<CrashTileFragment>()->SetFragmentActiveTime(_op->pickUpGrassStackDelaySec);
  // CollectSceneObject compares this owner with the role that touches the roll, and also refuses
  // rolls that aren't in WaitCollectedItems. Both entries are needed before the roll can be picked
  // up.
  roll->Add<ShovelOwner>()->SetRole(role);
  roll->Add<engine::RigidBody>()->Push(kRollHop);
  stepLogic->WaitCollectedItems.push_back(roll);
  if (role->IsLevelPlayer())
    FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().草皮堆叠);
}

/*
 * Moves, sounds and draws a worker's hedge saw and cuts the leaves below it. While the worker
 * walks, the saw is in the hands. For the work it is hidden and a copy with its own physics body
 * takes its place on the hedge. The state machine created in Init calls BeginToRaise,
 * DupicliteTool, SelfUpdate and RetrieveTool in that order, and the last one undoes what the first
 * two set up. In each update of the work, steering sets the speed, the worker follows, and the
 * cells under the saw are cut, which also feeds the sound.
 */
#include "level/work/trim_hedge/src_role_cut_grass_wall.h"

#include "characters/staff_move_controller.h"
#include "characters/staff_touch_joystick.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/template.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/drawn_place.h"
#include "framework/tag_layer.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "level/companions/ai_signals.h"
#include "level/layer_manager.h"
#include "level/looping_audio_player.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/skills/skill_buff_manager.h"
#include "level/views/view_game_ui.h"
#include "level/work/grass/cut_grass_handler_electricity.h"
#include "level/work/grass/garden_views.h"
#include "level/work/grass/open_params.h"
#include "level/work/trim_hedge/step_cut_grass_wall.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/role_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kClippings[] = "Assets/Arts/Prefabs/后花园割草/Fx_草墙.prefab";
constexpr char kHead[] = "机身骨骼";
constexpr float kStartHeight = 2.3f;
constexpr float kBeforeWall = 0.25f;
constexpr float kHeadScale = 1.25f;  // makes the blade as long as the cut is wide
// Near the ground the saw leans over, or its motor would be buried.
constexpr float kLeansBelow = 1.05f, kLeansOver = 0.7f, kLeanDegrees = 85;
constexpr Vec3 kHeadBox{0.5f, 0.5f, 3};
constexpr float kArmsReach = 0.4f, kSidestepSpeed = 4;
constexpr float kPaintOverhang = 0.06f;  // extra radius, so that no leaf stays on a cell that counts as cut
constexpr float kMinBitingSeconds = 0.4f, kBetweenBites = 0.2f;
constexpr float kBoostedBladeFactor = 2;
constexpr float kSlowDownSeconds = 2;
constexpr float kStackBeforeWall = 0.55f;  // stacks appear clear of the hedge and of the ground
constexpr float kLowestStack = 0.3f;

bool IsBoosted() { return SkillBuffManager::Instance()->IsUsing(ESkillBuffType::属性提升); }
Src_VirtualCameraNode& Cameras() { return *PlayManager::instance->cameraNode; }

}  // namespace

void Src_RoleCutGrassWall::Init(Step_CutGrassWall* step, Src_BaseRoleControl* worker) {
  Bind(step, worker);
  _effectTemplate = Res::Need<Template>(kClippings);
  const RoleToolsData& tools = *role->roleToolsField;
  tools.cutGrassWall->SetActive(true);
  tools.cutGrassWallArtObj->SetActive(true);
  BindArt();

  _loopingAudioPlayerMow = CreateLoop(NewConfig::data_GamePlayAudios().割草墙);
  _loopingAudioPlayerEmpty = CreateLoop(NewConfig::data_GamePlayAudios().刀片空转);
  _paintToolTrans = tools.cutGrassWall->NeedInChildren<engine::PaintBrush>();
  // The brush reaches further than the cut in the grid. With a particle size of 1, Cut marks cells
  // within 0.5 and the brush paints within 0.56.
  _paintToolTrans->radius = _op->grassCutWallParticleSize / 2 + kPaintOverhang;
  TakeCheckers(tools.cutGrassWall);

  SetWorkTriggers("idle_work_cut_grass_wall", "walk_work_cut_grass_wall");
  SetAbsorb(true);
  Fsm = std::make_unique<CutGrassWallFSM>(role, this);
  // Has to stay last. Entering the machine runs the idle state's OnEnter, which calls AudioStop
  // and OP() on this object at once.
  Fsm->OnEnter();
}

// The cast holds because Init takes nothing but a Step_CutGrassWall.
Step_CutGrassWall& Src_RoleCutGrassWall::Step() const { return static_cast<Step_CutGrassWall&>(*stepLogic); }

void Src_RoleCutGrassWall::SetAbsorb(bool picksUp) {
  role->roleToolsField->RecycleTrashChecker->SetActive(picksUp);
}

void Src_RoleCutGrassWall::SetImmediatelyCutCheck() {
  // Read by the leave state, which then lets the cutter go up again without a step away.
  if (_op->afterUseSkillBuffImmediatelyCut) ImmediatelyCut = true;
}

void Src_RoleCutGrassWall::CheckElectricityUIEffect() const {
  if (!role->IsLevelPlayer() || !Step().handler_electricity->IsEmpty()) return;
  if (const Ref<View_Common_Greenhold> view = UI::getView<View_Common_Greenhold>()) view->DoAni_NoPower();
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().低电量提示2);
}

std::optional<std::vector<Vec3>> Src_RoleCutGrassWall::GetGrassPosList() {
  return CutGrassData::GetGrassPosList();
}

// Going up

void Src_RoleCutGrassWall::BeginToRaise() {
  SetAbsorb(false);
  role->LoseControll();
  // Set from here until RetrieveTool. ShowWork uses it to tell whether the cutter still has to be
  // taken back.
  role->isCutGrass_Vertical = true;
  if (!role->IsLevelPlayer()) return;
  Cameras().ShowCutGrassVertical(/*needTransition=*/true);
  // Follows the saw in the hands for now. DupicliteTool points the camera at the copy once there
  // is one.
  Cameras().ChangeCutGrassVerticalVcamTarget(cutToolObjOnRole->NeedInChildren(kHead));
}

// Builds the copy in stages: a holder at the place and size of the saw in the hands, then its
// parts, its collider and its body. The saw in the hands is hidden but not destroyed, because the
// cable starts from it and RetrieveTool shows it again.
void Src_RoleCutGrassWall::DupicliteTool() {
  CutToolObj = SceneObject::Create("cutToolObj", LayerManager::Instance()->SceneLayer);
  CutToolObj->SetPosition(cutToolObjOnRole->Position());
  CutToolObj->SetLocalScale(cutToolObjOnRole->WorldScale());
  const Ref<SceneObject> copy = Copy(cutToolObjOnRole, CutToolObj);
  cutToolObjOnRole->SetActive(false);

  const SceneObject& hedge = *stepLogic->gardenLogic->currStepTs;
  const Bounds face = Step().Face();
  CutToolHead = copy->NeedInChildren(kHead);
  CutToolHead->SetLocalScale(Vec3(kHeadScale));
  // The worker may hold the saw beyond the end of the hedge, but its copy must start over the leaves.
  const float x = std::clamp(CutToolHead->Position().x, face.min.x + kHeadBox.x, face.max.x - kHeadBox.x);
  // Keeps the head's centre half a unit inside both ends: on a face from 0 to 10, x stays between
  // 0.5 and 9.5. Height and depth don't depend on where the worker holds the saw.
  CutToolHead->SetPosition({x, kStartHeight, face.Centre().z - kBeforeWall});

  blade_ = CutToolHead->Need<engine::ClipPlayer>();
  blade_->SetEnabled(true);
  // The unboosted speed is kept because SelfUpdate multiplies it anew each time. Multiplying the
  // current speed would make it grow with every update.
  OriginCutAnimationSpd = blade_->speed;
  blur_ = CutToolHead->FindContaining("roll");
  if (blur_) blur_->SetActive(true);
  saw_ = CutToolHead->NeedChild("saw");
  plug_ = CutToolHead->NeedInChildren("plug");
  cable_ = copy->NeedInChildren("cable");
  cable_->SetActive(true);

  const int limitLayer = TagLayer::layer_CutGrass_WallLimitCollider();
  SceneObject* box = SceneObject::Create("cutToolCollider", CutToolHead);
  box->SetLayer(limitLayer);
  // Cancels the scale of the head, so that kHeadBox is in world units. A head with a world scale
  // of 1.25 gives the box a scale of 0.8.
  box->SetLocalScale(kOne / CutToolHead->WorldScale());
  box->Add<engine::BoxCollider>()->SetSize(kHeadBox);
  for (SceneObject* limit : hedge.NeedInChildren("空气墙")->Children()) {
    if (limit->name.find("Cube") != std::string::npos) limit->SetLayer(limitLayer);
  }
  SawRb = CutToolHead->Add<engine::RigidBody>();
  SawRb->SetUseGravity(false);
  // The saw slides over the face in x and y. A free z would let a collision push it into the hedge
  // or away from it.
  SawRb->SetLocks(engine::kLockRotation | engine::kLockPositionZ);

  if (auto* saw = Get<AIOutCom_CutGrassWallSaw>()) saw->SetSawTs(CutToolHead);
  if (role->IsLevelPlayer()) Cameras().ChangeCutGrassVerticalVcamTarget(CutToolHead);
  PlaySpinAduio();
}

// On the hedge

// The saw on the hedge is a copy of the one in the hands, so its model has to be replaced too.
void Src_RoleCutGrassWall::BindArt() {
  cutToolObjOnRole = role->roleToolsField->cutGrassWallArtObj->NeedInChildren("割草工具2");
  // Without a copy on the hedge, finding the new saw in the hands is enough.
  if (!saw_) return;
  // The new saw would otherwise be visible in the hands while its copy is at work.
  cutToolObjOnRole->SetActive(false);
  // Swaps the model alone and keeps the saw object, so the references to its parts, the body and
  // the camera's target stay valid. The old model goes first, so that the name doesn't stand for
  // two children.
  DestroyNow(saw_->NeedChild("model"));
  Copy(cutToolObjOnRole->NeedInChildren("saw")->NeedChild("model"), saw_);
}

void Src_RoleCutGrassWall::SelfUpdate() {
  if (!CutToolHead) return;
  if (role->IsLevelPlayer()) {
    Steer();
    blade_->speed = OriginCutAnimationSpd * (IsBoosted() ? kBoostedBladeFactor : 1);
  } else {
    SawRb->SetVelocity(kZero);  // or a bump from the player's saw would push it away
  }
  Sidestep();
  Cut();
  role->playerMoveAndAnimatorController->EnterWorkState();
}

// The camera follows the saw, so the worker walks along to stay in view.
void Src_RoleCutGrassWall::Sidestep() {
  const float now = Object()->Position().x, saw = engine::DrawnPosition(CutToolHead).x;
  // The worker may be up to 0.4 to either side of the saw before having to walk. With the saw at
  // 5, a worker at 5.2 stays, and one at 4 heads for 4.6, by at most 0.08 in a frame of 0.02
  // seconds.
  const float goal = std::clamp(now, saw - kArmsReach, saw + kArmsReach);
  if (goal == now) return;
  const float step = std::min(std::abs(goal - now), kSidestepSpeed * Time::FrameSeconds());
  role->MoveCtr()->Controller()->Move(kRight * std::copysign(step, goal - now));
  // Adds the distance really covered, which can be shorter than `step` if something blocks the
  // controller. Otherwise the return would end beside the worker.
  OriginToolPos.x += Object()->Position().x - now;
}

void Src_RoleCutGrassWall::Steer() {
  const float ratio = StaffTouchJoystick::CurrentRatio();
  if (const Ref<View_Common_Greenhold> view = ratio != 0 ? UI::getView<View_Common_Greenhold>() : nullptr)
    view->GuideEnd();
  const float boost = IsBoosted() ? 1 + NewConfig::data_SkillBuffConfig().skill_3_speed_value : 1;
  const Vec3 direction = StaffTouchJoystick::Direction3D();
  // Pushing the stick forward moves the saw up the hedge, so the stick's z becomes the velocity's
  // y. Half a push with a skill value of 0.5 gives 0.5 * 1.5 = 0.75 of the work speed.
  SawRb->SetVelocity(Vec3(direction.x, direction.z, 0) * (RoleData::workMoveSpeed() * ratio * boost));
}

void Src_RoleCutGrassWall::Cut() {
  JudgeInteractionUseCell& grid = *m_judgeInteractionUseCell.at(0);
  const std::span<const GridCell> cut =
      grid.SetInteracted2(CutToolHead->Position(), _op->grassCutWallParticleSize / 2, role->ID);
  // With no cells to cut there is no paint, and hasBitten_ stays unset, so the mowing sound gets
  // no new bite.
  if (cut.empty()) return;
  // The brush belongs to the tool on the worker and doesn't move with the copy, so it is brought
  // to the saw before it paints.
  _paintToolTrans->Object()->SetPosition(CutToolHead->Position());
  hasBitten_ = true;
  Paint(*_paintToolTrans, grid);
  ShowTufts(cut, false);
  if (stepLogic->grassObjs() && ShowsClippings()) return;

  NoteCut(grid, cut);
  Vec3& drop = CutGrassData::grassDropPos;
  // Lifts a low stack and pulls it out of the hedge: a drop at y 0.1 and z 4 ends at y 0.3 and z
  // 3.45.
  drop = {drop.x, std::max(drop.y, kLowestStack), drop.z - kStackBeforeWall};
  ThrowClippings(_effectTemplate, CutToolHead);
}

void Src_RoleCutGrassWall::FeedBackUpdate() {
  if (!role->IsLevelPlayer()) return;
  // The state before the update is kept to find the moment of change. This runs in every update,
  // and the vibration is to be started and stopped once, not each time.
  const bool vibrated = steered_.IsOn();
  const bool vibrates = steered_.UpdateFromStick(StaffTouchJoystick::CurrentRatio() > 0);
  if (vibrates && !vibrated) FeedBackManager::Instance()->Loop_Vibrate();
  if (!vibrates && vibrated) FeedBackManager::Instance()->StopLoop_Vibrate();
  _loopingAudioPlayerEmpty->Play(true);
  _loopingAudioPlayerMow->Play(bites_.Update(hasBitten_, kMinBitingSeconds, kBetweenBites));
  // Cut sets the flag in SelfUpdate, which the work state calls just before this method. Left set,
  // one bite would count as biting for good.
  hasBitten_ = false;
}

// Brings the saw to a halt over two seconds and then asks for the return. `left` falls evenly from
// 1 to 0, so it is 0.5 after one second. Freezing pauses it, while auto play or the loss of the
// saw ends the loop early, and the return is requested all the same.
Routine Src_RoleCutGrassWall::SlowDown() {
  Step().ShowBackButton(false);
  for (float left = 1; left > 0 && !*GameTest::s_isPlayAuto && CutToolHead;) {
    if (!role->IsFrozen()) {
      left = std::max(left - Time::FrameSeconds() / kSlowDownSeconds, 0.f);
      // Has to come before the two lines below, because it sets the full velocity and blade speed
      // again. That is also why scaling by `left` doesn't add up over the frames.
      SelfUpdate();
      SawRb->SetVelocity(SawRb->Velocity() * left);
      blade_->speed = left;
    }
    co_await NextFrame();
  }
  if (blur_) blur_->SetActive(false);
  ShouldReturnToWalkState = true;
}

// Also has to work without a body, since SawRb is null until the first copy is made.
void Src_RoleCutGrassWall::Rest() {
  if (SawRb) SawRb->SetVelocity(kZero);
  AudioStop();
  bites_.SwitchOff();
  StopVibration();
}

void Src_RoleCutGrassWall::StopVibration() {
  // The feedback manager is shared. Companions rest too, and as their steered_ is never switched
  // on, they don't end the player's vibration.
  FeedBackManager* feedback = steered_.IsOn() ? FeedBackManager::Instance() : nullptr;
  if (feedback) feedback->StopLoop_Vibrate();
  steered_.SwitchOff();
}

void Src_RoleCutGrassWall::AudioStop() {
  for (LoopingAudioPlayer* loop : {_loopingAudioPlayerMow, _loopingAudioPlayerEmpty}) {
    if (loop) loop->Play(false);
  }
}

void Src_RoleCutGrassWall::PlaySpinAduio() {
  if (!role->IsLevelPlayer()) return;
  _loopingAudioPlayerEmpty->Play(true);
  PlayManager::instance->gameUI->HideRoleHeadInfo();
}

void Src_RoleCutGrassWall::OnLateFrame() {
  if (!cable_) return;
  // The lean grows from 0 at a height of 1.05 to the full 85 degrees at 0.35. At 0.7 it is half,
  // 42.5 degrees.
  const float leans = Clamp01((kLeansBelow - engine::DrawnPosition(CutToolHead).y) / kLeansOver);
  saw_->SetLocalEuler({0, 0, kLeanDegrees * leans});
  // The cable runs from the saw in the hands, which is hidden but still moves with the worker, to
  // the plug on the copy. Both ends move, so it is placed, turned and stretched again in every
  // frame.
  cable_->SetPosition(engine::DrawnPosition(cutToolObjOnRole));
  const Vec3 plug = engine::DrawnPosition(plug_);
  cable_->LookAt(plug);
  // The division cancels the holder's scale: a distance of 3 under a scale of 1.5 needs a local
  // length of 2.
  cable_->SetLocalScale({1, 1, Distance(cable_->Position(), plug) / CutToolObj->WorldScale().z});
}

// Coming down

void Src_RoleCutGrassWall::RetrieveTool() {
  // Comes first, while the body still exists, and silences the loops and the vibration even if the
  // work state was cut short.
  Rest();
  // Takes the head, the body, the collider and the cable with it, as they are all below this
  // holder.
  DestroyNow(CutToolObj);
  cutToolObjOnRole->SetActive(true);
  role->isCutGrass_Vertical = role->noMoveRotation = false;
  // Gives back the control that BeginToRaise took. Without it the worker couldn't walk away.
  role->GetControll();
  SetAbsorb(true);
  if (!role->IsLevelPlayer()) return;
  Cameras().ChangeCutGrassVerticalVcamTarget_BeforeShowPlayer();
  Cameras().ShowPlayerVcam(/*needTransition=*/true);
  Step().ShowBackButton(false);
  if (const Ref<View_Common_Greenhold> view = UI::getView<View_Common_Greenhold>()) {
    view->LowElectricityRedHintSwitch(false);
    view->GuideEnd();
  }
}

// Only called by SwitchOff. Takes the cutter back if the day ends while it is on the hedge.
void Src_RoleCutGrassWall::ShowWork() {
  // RetrieveTool clears isCutGrass_Vertical, so a cutter that has already come down isn't taken
  // back twice.
  if (!IsWorking() && role->isCutGrass_Vertical) RetrieveTool();
}

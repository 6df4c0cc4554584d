/*
 * Controls a role in a level: it steers the role by planner or joystick, keeps its current set of
 * tools, and passes physics contacts on to the working step and the managers. Init has to run
 * before tools are swapped or upgraded, since it creates the animation driver and binds the first
 * set. InitTools then changes between the role's own tools and a cart's, and seats the model to
 * match. Several holders can take control away independently, and their bits are kept in holds_.
 */
#include "level/roles/src_base_role_control.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "characters/staff_role_generator.h"
#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "framework/vela/event_util.h"
#include "level/hiring/employee_manager.h"
#include "level/pause_game.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_level_node.h"
#include "level/props/prop_buff_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/upgrades/upgrade_manager.h"
#include "level/work/base_step_class.h"
#include "state/game_config.h"
#include "state/step_facts.h"

using engine::Animator;
using engine::RigidBody;

namespace {

constexpr float kPlannerStartSeconds = 0.1f;
constexpr Vec3 kToolPullBack{0, 0, -0.5f};
constexpr Vec3 kVacuumReach{0, 0, 1.5f};
constexpr float kProbeAhead = 0.25f;
constexpr float kProbeAside = 0.5f;

// Gives each holder its own bit; the holder with value 2 gets 1 << 2 = 4.
constexpr unsigned BitOf(ControlHolder holder) { return 1u << static_cast<int>(holder); }

BaseStepClass* WorkingStep() {
  return PlayManager::instance ? PlayManager::instance->WorkingStep() : nullptr;
}

// The triggers with which roles probe their surroundings don't count as areas to enter.
bool IsProbe(const Collider* collider) { return collider->GetInParents<Src_BaseRoleControl>(); }

}  // namespace

void Src_BaseRoleControl::OnWake() {
  m_rb = Get<RigidBody>();
  roleToolsField = Get<RoleToolsData>();
  _generator = GetInChildren<StaffRoleGenerator>();
  _moveCtr = GetInChildren<StaffMoveController>();
  // A garden starts in area 0. Elsewhere -1 means that no room is known yet, and OutWall gives up
  // on it.
  curStandingRoomId = PlayManager::instance && PlayManager::instance->gardenLogic ? 0 : -1;
  ChangeJoystickTarget();
}

void Src_BaseRoleControl::OnDestroy() { EventUtil::RemoveListener(this); }

void Src_BaseRoleControl::Init() {
  m_isInRoom = false;
  state = EPlayerState::Wait;
  // The order matters: InitTools writes the animators into the driver made here, and
  // InitCurUseTool reads the references that InitTools binds.
  InitAniControl();
  InitTools(ERoleModelType::Role, nullptr);
  roleToolsLogic->InitToolsConf();
  InitCurUseTool();
}

void Src_BaseRoleControl::InitAniControl() {
  // A second Init keeps the driver, so the component isn't added twice.
  if (playerMoveAndAnimatorController) return;
  auto* driver = Add<IKAnimatorController>();
  driver->player = this;
  driver->ani = ani;
  driver->InitBaseTrigger("idle_base", "walk_base");
  playerMoveAndAnimatorController = driver;
}

// Passing null selects the role's own set; a cart passes its tools. Everything that depends on the
// set is renewed here: references, model, pool brush, cameras and animators.
void Src_BaseRoleControl::InitTools(ERoleModelType type, RoleToolsLogic* tools) {
  carTotalTime = 0;
  roleModel = type;
  const bool isFirst = !roleToolsLogic;
  if (!isFirst) {
    // These calls must reach the old set, so they come before roleToolsLogic changes. Reset also
    // puts the pool cleaner's head back where it belongs.
    roleToolsLogic->HideAllObj();
    roleToolsLogic->Reset();
  }
  roleToolsLogic = tools ? tools : Get<RoleToolsLogic>();
  // Done before the references are copied into roleToolsField, so that they are those of the
  // upgraded model.
  if (isFirst && IsLevelPlayer()) roleToolsLogic->UpgradeRoleModel();
  roleToolsField->InitTools(roleToolsLogic, tools != nullptr);
  // Needs the RoleModel that InitTools has just bound, and finds the animators that are handed to
  // the driver below.
  SeatModel();

  SceneObject* poolBrush = roleToolsField->paintToolPool ? roleToolsField->paintToolPool->Object() : nullptr;
  cleanPool_rg = poolBrush ? poolBrush->Get<RigidBody>() : nullptr;
  // The cameras follow the level's player, so other roles must not redirect them.
  if (Src_VirtualCameraNode* rig = IsLevelPlayer() ? PlayManager::instance->cameraNode.Get() : nullptr) {
    rig->ChangeCleanPoolVcamTarget(poolBrush);
    rig->ShowPlayerVcam(/*needTransition=*/true);
  }
  playerMoveAndAnimatorController->ani = ani;
  playerMoveAndAnimatorController->ani_ToCart = ani_ToCart;
}

void Src_BaseRoleControl::SeatModel() {
  SceneObject& model = *roleToolsField->RoleModel;
  if (roleModel == ERoleModelType::ToolCart) {
    // Finds the cart's animator before the rider, who has one as well, becomes a child of the cart.
    ani = roleToolsLogic->RoleModel->GetInChildren<Animator>(true);
    ani_ToCart = model.GetInChildren<Animator>(true);
    model.SetParent(roleToolsLogic->RiderAnchor());
  } else {
    model.SetParent(Object());
    // The model goes back to the first place because RoleToolsLogic finds the model at child 0 and
    // the work parts at child 1.
    model.SetIndex(0);
    model.SetLocalScale(roleToolsLogic->initLocalScale);
    ani = model.GetInChildren<Animator>(true);
    // Null marks a role on foot; MakeFace then falls back to ani, which is the character's
    // animator in that case.
    ani_ToCart = nullptr;
  }
  model.SetLocalPosition(kZero);
  model.SetLocalRotation(kNoRotation);
}

void Src_BaseRoleControl::InitUpgradeTools() { roleToolsLogic->UpgradeTools(GetCurrentTools()); }

// The tool follows from the level's current step, so it is the same for all roles.
EToolsType Src_BaseRoleControl::GetCurrentTools() {
  return StepFacts::Of(PlayManager::instance->currentStepType).tool;
}

void Src_BaseRoleControl::InitCurUseTool() {
  const RoleToolsData& tools = *roleToolsField;
  const EToolsType tool = GetCurrentTools();
  SceneObject* probe = nullptr;
  if (tool == EToolsType::铲子) probe = tools.CleanerChecker;
  if (tool == EToolsType::吸尘器) probe = tools.RecycleTrashChecker;
  if (tool == EToolsType::清洁器 && tools.paintToolMop) probe = tools.paintToolMop->Object();
  if (!probe) return;
  curToolTrans = probe;
  toolFarPos = probe->LocalPosition();
  // Near a wall the shovel and the cleaner are drawn back: a probe at z = 1 moves to z = 0.5. The
  // vacuum has equal positions and therefore stays in place.
  toolNearPos = tool == EToolsType::吸尘器 ? toolFarPos : toolFarPos + kToolPullBack;
}

void Src_BaseRoleControl::AIInit(bool isOpen) {
  AIController = Object()->GetOrAdd<StaffAIBase>();
  AIController->SetOpenAI(isOpen);
  AIController->StopMove();
  // The planner stands still until the delay has passed. The capsule is read at that moment, and
  // its radius and height become the size with which the planner finds paths.
  Delay(this, kPlannerStartSeconds, [this] {
    const engine::CharacterCapsule* capsule = _moveCtr->Controller();
    AIController->SetAgentParams(capsule->Radius(), capsule->Height())->StartMove();
  });
}

void Src_BaseRoleControl::SelfFixedUpdate() {
  if (isOutControll() || _isCutGrassWallOutControll) return;
  // The planner takes precedence, so a player under its control ignores the joystick. A role that
  // has neither gets no direction here.
  if (IsPlannerOn()) {
    AIController->Steer(_moveCtr);
  } else if (IsLevelPlayer()) {
    _moveCtr->SetDirection(StaffTouchJoystick::Direction3D(), StaffTouchJoystick::CurrentRatio());
  }
}

void Src_BaseRoleControl::SelfUpdate() {
  // Outside all rooms, curStandingRoomId remains the last room.
  if (const std::optional<int> room = PlayManager::instance->RoomOf(*this)) curStandingRoomId = *room;
  if (AIController)
    AIController->SetEnabled(!PauseGame::IsPaused());  // or the planner would think that the role is stuck
  if (playerMoveAndAnimatorController) playerMoveAndAnimatorController->SelfUpdate();
  // Counts riding time weighted by how far the stick is pushed: one second at half deflection adds
  // 0.5 * carTimeSpeed, and standing still adds nothing.
  if (ID == 0 && roleModel == ERoleModelType::ToolCart)
    carTotalTime += StaffTouchJoystick::CurrentRatio() * Time::FrameSeconds() * carTimeSpeed;
}

void Src_BaseRoleControl::SetRotateSpeed(float speed) {
  rotateSpeed = speed;
  if (_moveCtr) _moveCtr->SetRotateSpeed(speed);
}

std::unique_ptr<engine::HeldFace> Src_BaseRoleControl::MakeFace(std::string_view name) const {
  // On the cart, ani belongs to the cart, so the face has to go to the rider's animator.
  return std::make_unique<engine::HeldFace>(ani_ToCart ? ani_ToCart : ani, name);
}

void Src_BaseRoleControl::SetMoveSpeed(float speed) {
  moveSpeed = speed;
  if (_moveCtr) _moveCtr->SetMoveSpeed(speed);
}

void Src_BaseRoleControl::SetHold(ControlHolder holder, bool holds) {
  // One holder letting go doesn't end the hold of another. With bits 0 and 2 set, holds_ is 5;
  // releasing bit 0 leaves 4.
  holds_ = holds ? holds_ | BitOf(holder) : holds_ & ~BitOf(holder);
  ChangeJoystickTarget();
}

bool Src_BaseRoleControl::IsFrozen() const {
  // A hold by Work alone doesn't count as frozen, so isMoving can still report movement during it.
  return (holds_ & ~BitOf(ControlHolder::Work)) || _isCutGrassWallOutControll;
}

void Src_BaseRoleControl::ChangeJoystickTarget() {
  if (_moveCtr) _moveCtr->SetEnabled(!isOutControll());
}

void Src_BaseRoleControl::SetKinematic(bool kinematic) { m_rb->SetKinematic(kinematic); }
void Src_BaseRoleControl::InitVelocity() { m_rb->SetVelocity(kZero); }

bool Src_BaseRoleControl::IsLevelPlayer() const {
  return PlayManager::instance && PlayManager::instance->player.Get() == this;
}

bool Src_BaseRoleControl::IsPlannerOn() const { return AIController && AIController->OpenAI(); }

// Asks for the intention to move, not the actual speed: a role that pushes against a wall is still
// moving.
bool Src_BaseRoleControl::isMoving() const {
  if (IsFrozen()) return false;
  if (IsPlannerOn()) return !engine::SamePosition(AIController->Direction(), kZero);
  return IsLevelPlayer() && StaffTouchJoystick::CurrentRatio() != 0;
}

Ref<StaffMoveController> Src_BaseRoleControl::MoveCtr() const { return _moveCtr; }
RigidBody* Src_BaseRoleControl::Rb() const { return m_rb; }
RigidBody* Src_BaseRoleControl::CleanPool_rg() const { return cleanPool_rg; }

bool Src_BaseRoleControl::OutWall() {
  const PlayManager& level = *PlayManager::instance;
  if (level.gardenLogic || !curToolTrans) return false;
  // Also covers the start value -1, before any room has been entered.
  if (curStandingRoomId < 0 || curStandingRoomId >= std::ssize(level.levelLogic)) return false;

  const Vec3 reach = GetCurrentTools() == EToolsType::吸尘器 ? kVacuumReach : kZero;
  // Measured from the far position even while the tool is drawn back. Using the present position
  // would bring the tool inside again, push it out on the next call, and make it jump back and
  // forth.
  const Vec3 place = curToolTrans->Parent()->ToWorld(toolFarPos + reach);
  const Vec3 aside = curToolTrans->Right() * kProbeAside;
  const Src_LevelNode& room = *level.levelLogic[curStandingRoomId];
  // Tests one point 0.25 ahead and one 0.5 to either side. A single point outside the room is
  // enough.
  const bool isOut = room.IsObjectOutRoom(place + curToolTrans->Forward() * kProbeAhead) ||
                     room.IsObjectOutRoom(place - aside) || room.IsObjectOutRoom(place + aside);
  // The probe is moved only when the answer changes.
  if (isOut != m_isOutWall) {
    m_isOutWall = isOut;
    TryChangeColliderSize();
  }
  return m_isOutWall;
}

void Src_BaseRoleControl::TryChangeColliderSize() {
  curToolTrans->SetLocalPosition(m_isOutWall ? toolNearPos : toolFarPos);
}

// The feet and the tool can be in different areas, and the step should see them as one presence.
// An area that the tool leaves is therefore not reported as left while the feet are still in it.
// Passing null means that the tool is over no area.
void Src_BaseRoleControl::SetAreaUnderTool(Collider* trigger) {
  Collider* left = areaUnderTool_;
  // Stored even when no step is working, so that the next call compares with the right area.
  areaUnderTool_ = trigger;
  BaseStepClass* step = WorkingStep();
  if (!step || left == trigger) return;
  if (left && left != areaUnderFeet_.Get()) step->SelfOnTriggerExit(left, this);
  if (trigger) step->SelfOnTriggerEnter(trigger, this);
}

void Src_BaseRoleControl::OnTriggerEnter(Collider* other) {
  if (IsProbe(other)) return;
  // Remembered before the step is told, so that SetAreaUnderTool already knows about the area if
  // the step calls it.
  if (other->Object()->name == garden::kAreaTrigger) areaUnderFeet_ = other;
  if (BaseStepClass* step = WorkingStep()) step->SelfOnTriggerEnter(other, this);
  EmployeeManager::Instance()->SelfOnTriggerEnter(other, this);
  UpgradeManager::Instance()->SelfOnTriggerEnter(other, this);
  if (PropBuffManager* props = PropBuffManager::Instance()) props->SelfOnTriggerEnter(other, this);
}

void Src_BaseRoleControl::OnTriggerExit(Collider* other) {
  // Cleared before the early return below. If the feet leave while the tool is still over the
  // area, no exit is sent now; SetAreaUnderTool sends it once the tool leaves, because the feet no
  // longer hold it.
  if (other == areaUnderFeet_.Get()) areaUnderFeet_ = nullptr;
  if (IsProbe(other) || other == areaUnderTool_.Get()) return;
  if (BaseStepClass* step = WorkingStep()) step->SelfOnTriggerExit(other, this);
  EmployeeManager::Instance()->SelfOnTriggerExit(other, this);
  // Hides the video build's upgrade button when the player leaves the upgrade area. Other builds don't need
  // this: the player can't move while their upgrade panel is open.
  if (GameConfig::instance && GameConfig::instance->buildType == EBuildType::Video)
    UpgradeManager::Instance()->SelfOnTriggerExit(other, this);
}

void Src_BaseRoleControl::OnCollisionEnter(const Collision& collision) {
  if (BaseStepClass* step = WorkingStep()) step->SelfOnCollisionEnter(collision, this);
}

void Src_BaseRoleControl::Describe(Type<Src_BaseRoleControl>& type) {
  type.Fields<&Src_BaseRoleControl::relationship, &Src_BaseRoleControl::aniPaintToIdleDelTime,
              &Src_BaseRoleControl::aniIdleToPaintDelTime, &Src_BaseRoleControl::ani,
              &Src_BaseRoleControl::angleY>();
}
DESCRIBED(Src_BaseRoleControl);

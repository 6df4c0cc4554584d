/*
 * Moves the player by the stick in each frame until he touches furniture; then an AI mover walks
 * him to a free spot, and the stick is ignored until he arrives or has left the furniture.
 * _isForceMove decides between the two: TryAIMove sets it and EndForceMove clears it. Init needs
 * the components that OnWake finds. Stories switch this component off and end a forced move, so
 * that he starts with the stick again afterwards.
 */
#include "staff/people/staff_role_logic.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "characters/staff_role_generator.h"
#include "characters/staff_touch_joystick.h"
#include "engine/assets/describe.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/debug/debug_draw.h"
#include "engine/physics/collider.h"
#include "framework/tag_layer.h"
#include "staff/activities/side_activities.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_tools.h"
#include "staff/people/staff_ai_move.h"
#include "staff/people/staff_animator_controller.h"
#include "state/game_config.h"
#include "state/save/staff_save_data.h"
#include "state/tables/settings.h"
#include "state/tables/staff_excel_config.h"

namespace {

constexpr float kWalkerRadius = 0.16f;
constexpr float kWalkerHeight = 2;

bool IsFurniture(const Collider* collider) { return collider->Object()->tag == TagLayer::tag_Furniture; }

// Spreading wins if both flags are set, and plain walking is what remains if neither is.
ERoleAniStatus WalkingState() {
  if (*MetaHandler::SceneAnimal::OpenData::canSpread) return ERoleAniStatus::Spread;
  return *MetaHandler::WaterPlant::OpenData::canWater ? ERoleAniStatus::WaterPlant : ERoleAniStatus::Move;
}

}  // namespace

void StaffRoleLogic::Describe(Type<StaffRoleLogic>& type) {
  type.Fields<&StaffRoleLogic::vcam_move, &StaffRoleLogic::vcam_guide, &StaffRoleLogic::vcam_dialog,
              &StaffRoleLogic::vcam_furniture>();
}
DESCRIBED(StaffRoleLogic);

void StaffRoleLogic::OnWake() {
  StaffRoleBase::OnWake();
  if (vcam_move) vcam_move->Object()->SetActive(true);
  for (engine::VirtualCamera* vcam : {vcam_guide, vcam_furniture}) {
    if (!vcam) continue;
    vcam->Object()->SetActive(false);
    vcam->Add<StaffNotCanOperate>();
  }
}

void StaffRoleLogic::Init(Vec3 initPos) {
  _id = 0;
  _generator->Init(_id, /*isShowDisplay=*/true, /*colourName=*/"");
  _moveCtr->ForceSettingPosition(initPos)->ActiveController();
  // Comes after the player has been placed, since this camera follows him.
  if (vcam_move) vcam_move->Cut();
  StaffSaveData::SaveCurrentPos(initPos);
  RefreshSpeed();
}

// Animator and mover get the same speed, so that his steps match the ground he covers. Speed and
// sex both depend on the skin, so this has to run again after each change of skin.
void StaffRoleLogic::RefreshSpeed() {
  const Meta配置& config = *StaffExcelConfig::metaConfig();
  const float speed = Msg_GreenholdToStaff::GetSkinMoveSpeed(0, config.baseMajorMoveSpeed);
  _aniCtr->Init(DisplaySex())->SetAniSpeed(speed);
  _moveCtr->InitData(speed, config.baseMajorRotateSpeed);
}

void StaffRoleLogic::OnFrame() {
  if (!_isForceMove) {
    FollowStick();
  } else if (!_aiMove->aiBase()->IsMoving()) {
    // Arrival ends the forced move even if _triggerCount is still above 0.
    EndForceMove();
  }
}

void StaffRoleLogic::FollowStick() {
  const float ratio = StaffTouchJoystick::CurrentRatio();
  if (ratio > 0) {
    _aniCtr->ChangeState(WalkingState(), ratio);
  } else {
    _aniCtr->ChangeState(ERoleAniStatus::Idle, 1);
  }
  // Called with ratio 0 too, so that the mover learns that the stick was released.
  _moveCtr->SetDirection(StaffTouchJoystick::Direction3D(), ratio);
}

// Stepping aside

void StaffRoleLogic::OnTriggerEnter(Collider* other) {
  if (IsFurniture(other)) TryAIMove();
}

void StaffRoleLogic::OnTriggerExit(Collider* other) {
  // Exits count only during a forced move. EndForceMove has already set the count to 0, so a late
  // exit would take it to -1, and the next entry would bring it only to 0.
  if (!_isForceMove || !IsFurniture(other)) return;
  --_triggerCount;
  // With two pieces entered the count is 2: leaving the first makes it 1 and he walks on, leaving
  // the second ends the walk.
  if (_triggerCount <= 0) EndForceMove();
}

void StaffRoleLogic::TryAIMove() {
  // Looked up at each entry, so a second piece touched on the way gives him a new target.
  const Vec3 target = StaffTools::GetNearestOpenSpace(/*containsPlayerCollider=*/true);
  Log("----->玩家受到家具碰撞，强制移动到： ", "(", target.x, ", ", target.y, ", ", target.z, ")");
  _isForceMove = true;
  if (!_aiMove) _aiMove = Get<StaffAIMove>();
  // Added at most once. Later walks only switch the same component on and off.
  if (!_aiMove) _aiMove = Add<StaffAIMove>()->SetAgentParams(kWalkerRadius, kWalkerHeight);
  _aiMove->SetEnabled(true);
  _aiMove->SetDestination(target);
  _triggerCount++;
}

void StaffRoleLogic::EndForceMove() {
  _triggerCount = 0;
  _isForceMove = false;
  if (_aiMove) _aiMove->SetEnabled(false);
}

// Stories

void StaffRoleLogic::StartStory_Idle() {
  SetEnabled(false);
  _moveCtr->SetEnabled(false);
  EndForceMove();  // or _aiMove would fight the stick after the story
}

void StaffRoleLogic::EndStory_Idle() {
  SetEnabled(true);
  _moveCtr->SetEnabled(true);
}

void StaffRoleLogic::StartStory_Move() {
  SetEnabled(false);
  EndForceMove();
  if (!_aiMove) return;
  // Ends an earlier walk before _aiMove comes on again, so that the story doesn't begin with the
  // old target.
  _aiMove->aiBase()->ForceEndMove();
  // Must follow EndForceMove, which has just switched _aiMove off.
  _aiMove->SetEnabled(true);
}

void StaffRoleLogic::EndStory_Move() {
  SetEnabled(true);
  RefreshSpeed();  // the story may have changed the speed
}

void StaffRoleLogic::RefreshRoleSkin() {
  _generator->RefreshRoleSkin();
  // Comes after the generator's refresh, because the new skin may bring another speed and another
  // set of animations.
  RefreshSpeed();
  EndForceMove();
}

// Draws the two distances from the player at which buy tips change their look.
void StaffRoleLogic::OnDebugGui() {
  using engine::DebugDraw;
  if (!GameConfig::IsDebugOpen() || !StaffManager::Instance()->curStaffScene) return;
  const Meta配置* config = StaffExcelConfig::metaConfig();
  DebugDraw::WireSphere(Object()->Position(), config->innerRadius, DebugDraw::kGreen);
  DebugDraw::WireSphere(Object()->Position(), config->outerRadius, DebugDraw::kBlue);
}

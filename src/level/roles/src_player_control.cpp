/*
 * Sets up the player of a level, lines up companions behind it, passes updates on to them and
 * points a guide arrow at the current goal. Init does the full set-up for the level's player
 * alone; a companion gets its own through AddEmployee. That call must come after the player's
 * Init, because Init puts the first entry into listPlayerAndEmployee, from which places in the
 * formation are counted. Both paths end in Equip, which binds the tools. ArrowUse decides whether
 * the arrow shows and where it points, SteerArrow moves it, and the arrival state kept between
 * calls stops it flickering.
 */
#include "level/roles/src_player_control.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "characters/staff_role_generator.h"
#include "engine/animation/animator_controller.h"
#include "engine/assets/describe.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/character_capsule.h"
#include "engine/scene/drawn_place.h"
#include "framework/vela/event_util.h"
#include "level/pause_game.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/work/base_step_class.h"
#include "state/game_config.h"
#include "state/save/game_data.h"

namespace {

// Squared distances to the guide arrow's target, from the player or from the pool cleaner's head. The arrow
// hides within the first and returns beyond the second. With a single distance it would flicker.
struct Nearness {
  float hides, returns;
};
// As plain distances, the arrow hides within 1 on foot and returns beyond about 1.22, the root of
// 1.5. For the pool head the limits are about 0.32 and 0.5.
constexpr Nearness kArrivedOnFoot{1, 1.5f};
constexpr Nearness kArrivedWithPoolHead{0.1f, 0.25f};
// Squared like the limits above, so it means a distance of 2. kArrowMaxLag is compared with a
// plain distance.
constexpr float kFarAway = 4;

constexpr float kArrowMaxLag = 2;
constexpr float kArrowTurnSpeed = 180;
constexpr float kArrowLongestStep = 1;

}  // namespace

void Src_PlayerControl::OnWake() {
  Src_BaseRoleControl::OnWake();
  ArrowHide();
}

void Src_PlayerControl::Clear() { ArrowHide(); }

void Src_PlayerControl::Init() {
  Src_BaseRoleControl::Init();
  // A companion stops here, so it adds no level-up listener and leaves its own lists empty.
  if (!IsLevelPlayer()) return;

  InitPosition(PlayManager::instance->gardenLogic->playerBornPos);
  MoveCtr()->Controller()->SetEnabled(true);
  AIInit(GameConfig::instance->buildType == EBuildType::AutoTest);
  ID = 0;
  relationship = ERelationship::Self;
  listPlayerAndEmployee.push_back(this);
  Equip();
  EventUtil::AddListener("Player_Levelup_Tools", {this, &Src_PlayerControl::NotifyLevelupTools}, this);
}

// Passes ID to the generator, so both callers set ID first.
void Src_PlayerControl::Equip() {
  if (_generator) _generator->Init(ID, /*isShowDisplay=*/true, /*colourName=*/"");
  roleToolsLogic->BindArtTools();  // _generator may have replaced the character's renderer
  InitUpgradeTools();
  roleToolsField->BindFieldTools(roleToolsLogic);  // InitUpgradeTools may have replaced models
}

// Loops by index, because a companion may join during the loop.
void Src_PlayerControl::SelfUpdate() {
  Src_BaseRoleControl::SelfUpdate();
  // The count is read before the loop, so a companion that joins during it gets its first update
  // in the next call.
  for (size_t i = 0, count = listEmployee.size(); i < count; ++i) listEmployee[i]->SelfUpdate();
}

void Src_PlayerControl::SelfFixedUpdate() {
  Src_BaseRoleControl::SelfFixedUpdate();
  for (size_t i = 0, count = listEmployee.size(); i < count; ++i) listEmployee[i]->SelfFixedUpdate();
}

void Src_PlayerControl::PlaceAt(Vec3 position, Quat rotation) {
  // Both settings are held back until ApplyForceSetting, so the role gets its place and its
  // rotation together.
  MoveCtr()
      ->ForceSettingPosition(position, /*autoApply=*/false)
      ->ForceSettingRotate(rotation, /*autoApply=*/false)
      ->ApplyForceSetting();
  initPosition = position;
  initRotation = rotation;
}

void Src_PlayerControl::InitPosition(Vec3 pos) { PlaceAt(Flat(pos), kNoRotation); }

// Even indices stand on the +x side and odd ones on the -x side, and each pair is one unit wider
// and further back. Indices 0, 1 and 2 give the offsets (0.5, 0, -1), (-0.5, 0, -1) and (1.5, 0,
// -2).
void Src_PlayerControl::InitEmployeePosition(const SceneObject* playerTrans, int index) {
  const float pair = static_cast<float>(index / 2);
  const float side = index % 2 == 0 ? 1 : -1;
  PlaceAt(playerTrans->Position() + Vec3(side * (pair + 0.5f), 0, -(pair + 1)), playerTrans->Rotation());
}

void Src_PlayerControl::AddEmployee(Src_PlayerControl* employee, int id, bool isInit,
                                    ERelationship relation) {
  // Must run before the companion joins the list: the size less one, for the player, is then the
  // number of companions already there, so the first gets index 0.
  if (isInit) employee->InitEmployeePosition(Object(), static_cast<int>(listPlayerAndEmployee.size()) - 1);
  employee->state = state;
  employee->AIInit(true);
  employee->ID = id;
  employee->relationship = relation;
  listEmployee.push_back(employee);
  listPlayerAndEmployee.push_back(employee);
  employee->Equip();
}

void Src_PlayerControl::StopAI() {
  // A role enters this list only after its AIInit, before which AIController is null.
  for (const auto& role : listPlayerAndEmployee) role->AIController->StopMove();
}

void Src_PlayerControl::NotifyLevelupTools(const EventArgs& event) {
  roleToolsLogic->UpgradeTools(event.At<EToolsType>(0));
  roleToolsField->BindFieldTools(roleToolsLogic);
  if (BaseStepClass* step = PlayManager::instance->currentStepClass) step->UpgradeTools();
}

void Src_PlayerControl::ArrowUse(const SceneObject* target, const SceneObject* nextTarget,
                                 bool showTargetArrow) {
  ArrowUse(target->Position(), nextTarget ? nextTarget->Position() : kZero, showTargetArrow);
}

void Src_PlayerControl::ArrowUse(Vec3 targetPos, Vec3 nextTarget, bool showTargetArrow) {
  const bool isOnStage = PlayManager::instance->Phase() == DayPhase::Greeting;
  if (!GameData::isGuideArrowOn || PauseGame::IsPaused() || isOnStage) return ArrowHide();
  if (GameConfig::instance->buildType == EBuildType::Video) return;

  if (const Src_GardenLogic* garden = PlayManager::instance->gardenLogic)
    targetPos = garden->StationAt(targetPos);

  // While the player stands at the pool's edge, the arrow guides the cleaner's head.
  const bool steersHead = isOutControll() && roleToolsField->paintToolPool;
  const Vec3 centre = engine::DrawnPosition(steersHead ? roleToolsField->paintToolPool->Object() : Object());
  if (showTargetArrow) ArrowTargetTrans->SetPosition({targetPos.x, centre.y, targetPos.z});
  ArrowTargetTrans->SetActive(showTargetArrow);

  const float squaredDistance = engine::SquaredLength(Flat(targetPos - centre));
  const Nearness& arrived = steersHead ? kArrivedWithPoolHead : kArrivedOnFoot;
  // The wider limit counts only for an unchanged target. At a squared distance of 1.2 on foot, an
  // arrow that has arrived stays hidden (1.2 <= 1.5), but one for a new target shows (1.2 > 1).
  const bool wasThere = isAtArrowTarget_ && engine::SamePosition(targetPos, arrowTarget_);
  arrowTarget_ = targetPos;
  isAtArrowTarget_ = squaredDistance <= (wasThere ? arrived.returns : arrived.hides);
  // A hidden arrow starts again from the player or the pool head, not from where it was last seen.
  if (!ArrowTrans->IsActiveSelf()) ArrowTrans->SetPosition(centre);
  ArrowTrans->SetActive(!isAtArrowTarget_);
  arrowLastDirection = Normalise(Flat(targetPos - centre));
  if (isAtArrowTarget_) return;

  // Matters only for the pool head: on foot, a squared distance of 1 or less has already counted
  // as arrival. Between its own limit and 1, the head's arrow points ahead to the next target.
  if (squaredDistance <= kArrivedOnFoot.hides && !engine::SamePosition(nextTarget, kZero))
    arrowLastDirection = Normalise(nextTarget - Flat(centre));
  SteerArrow(centre, arrowLastDirection, squaredDistance);
}

void Src_PlayerControl::SteerArrow(Vec3 centre, Vec3 direction, float squaredDistance) {
  SceneObject& arrow = *ArrowTrans;
  const Quat facing = LookRotation(direction);
  // An arrow more than 90 degrees off snaps round at once. Otherwise it turns by 180 degrees a
  // second, which is 3 degrees in a frame of 1/60 second.
  const bool pointsAway = glm::dot(arrow.Forward(), direction) < 0;
  arrow.SetRotation(
      pointsAway ? facing
                 : engine::RotateTowards(arrow.Rotation(), facing, kArrowTurnSpeed * Time::FrameSeconds()));

  const Vec3 place = centre + direction;
  const bool jumps = squaredDistance >= kFarAway || Distance(arrow.Position(), Flat(centre)) > kArrowMaxLag;
  arrow.SetPosition(jumps ? place : engine::MoveTowards(arrow.Position(), place, kArrowLongestStep));
}

void Src_PlayerControl::ArrowHide() {
  if (ArrowTrans) ArrowTrans->SetActive(false);
  if (ArrowTargetTrans) ArrowTargetTrans->SetActive(false);
}

void Src_PlayerControl::Describe(Type<Src_PlayerControl>& type) {
  type.Extends<Src_BaseRoleControl>();
  type.Fields<&Src_PlayerControl::AC_male, &Src_PlayerControl::AC_female, &Src_PlayerControl::ArrowTrans,
              &Src_PlayerControl::ArrowTargetTrans>();
}
DESCRIBED(Src_PlayerControl);

/*
 * Lets a character alternate between standing and walking to random spots. OnFrame counts the idle
 * time down and then switches to Moving, which starts a routine that looks for a walkable spot and
 * passes it to SetDestination. Once the walk has ended or is blocked, OnFrame switches back to
 * Idle. Init must come first, as it supplies the id that decides speed and looks, and the floors
 * to walk on.
 */
#include "staff/people/staff_ai_random_move.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "characters/staff_move_controller.h"
#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/character_capsule.h"
#include "staff/house/staff_tools.h"
#include "staff/people/staff_animator_controller.h"
#include "state/save/staff_save_data.h"
#include "state/tables/settings.h"
#include "state/tables/staff_excel_config.h"

namespace {

constexpr float kFirstIdleSeconds = 0.5f;
constexpr int kIdleSpreadSeconds = 3;
constexpr float kWallMargin = 1.2f;

}  // namespace

void StaffAIRandomMove::OnWake() {
  _moveCtr = Object()->GetOrAdd<StaffMoveController>();
  _aiBase = Object()->GetOrAdd<StaffAIBase>();
  _npcAni = Object()->GetOrAdd<StaffAnimatorController>();
}

void StaffAIRandomMove::Init(int id, int, Planes planes) {
  _id = id;
  // Needs `_id`, which selects the skin's speed and the sex.
  RefreshSpeed();
  engine::CharacterCapsule* capsule = _moveCtr->Controller();
  _aiBase->SetAgentParams(capsule->Radius(), capsule->Height());
  _aiBase->ForceEndMove();  // the old path may lead through the previous house
  // A search still running would send the character to a floor of the old list.
  search_.Stop();

  m_planeList = std::move(planes);
  if (const SceneObject* plane = RandomPlane(m_planeList)) {
    const Vec3 spot = StaffTools::GetRandomPositionInPlane(plane);
    capsule->SetEnabled(false);  // until the character moves
    // Takes the nearest walkable point, or the raw spot if the nav mesh offers none.
    Object()->SetPosition(_aiBase->Agent()->NearestPoint(spot).value_or(spot));
  }
  RefreshStatus(EAIStatus::Idle);
  // Shortens the first wait, so a character with 4 seconds to stand sets off after 0.5. It must
  // follow RefreshStatus, which sets the time anew.
  m_curIdleTime = std::min(m_curIdleTime, kFirstIdleSeconds);
}

void StaffAIRandomMove::RefreshSpeed() {
  const Meta配置& tuning = *StaffExcelConfig::metaConfig();
  const float speed = Msg_GreenholdToStaff::GetSkinMoveSpeed(_id, tuning.baseNpcMoveSpeed);
  _npcAni->Init(StaffSaveData::GetDisplaySexById(_id))->SetAniSpeed(speed);
  _moveCtr->InitData(speed, tuning.baseNPCRotateSpeed);
}

void StaffAIRandomMove::RefreshStatus(EAIStatus status) {
  m_status = status;
  // The status is already Moving while the search runs, before there is a path.
  if (status == EAIStatus::Moving) return RefreshRandomPosition();
  // A total of 5 seconds can shrink to 5 - 3 = 2.
  m_curIdleTime = m_idleTotalTime + Random::Range(-kIdleSpreadSeconds, kIdleSpreadSeconds);
  _npcAni->ChangeState(Random::Range(0, 2) == 0 ? ERoleAniStatus::Thinking : ERoleAniStatus::Idle, 1);
}

void StaffAIRandomMove::SetDestination(Vec3 target) {
  m_status = EAIStatus::Moving;
  _aiBase->GoToTargetPosition(target);
  _npcAni->ChangeState(_aiBase->IsMoving() ? ERoleAniStatus::Move : ERoleAniStatus::Idle, 1);
}

void StaffAIRandomMove::RefreshAI() {
  if (m_status == EAIStatus::Moving) RefreshRandomPosition();
}

void StaffAIRandomMove::OnFrame() {
  if (m_status == EAIStatus::Moving) {
    const bool hasStopped = !_aiBase->IsMoving() || _aiBase->IsCanNotMove();
    // During a search the character has no path yet, and without the second test it would fall
    // back to Idle before a spot was found.
    if (hasStopped && !search_.IsRunning()) RefreshStatus(EAIStatus::Idle);
    return _aiBase->Steer(_moveCtr);
  }
  m_curIdleTime -= Time::FrameSeconds();
  // Without floors the character goes on standing with its time used up, and sets off in the first
  // frame after SetMovePlane brings some.
  if (m_curIdleTime <= 0 && !m_planeList.empty()) RefreshStatus(EAIStatus::Moving);
}

Vec3 StaffAIRandomMove::RandomSpotOn(const SceneObject& plane) {
  const Ref<engine::Renderer> floor = plane.Need<engine::Renderer>();
  // The mesh bounds are local, so the scale turns them into world size. A half width of 5 at scale
  // 1 leaves offsets of up to 5 - 1.2 = 3.8 from the centre.
  const Vec3 half = floor->GetMesh()->LocalBounds().Extents() * plane.WorldScale() - kWallMargin;
  const float x = Random::Range(-half.x, half.x), z = Random::Range(-half.z, half.z);
  return floor->WorldBounds().Centre() + Vec3(x, 0, z);
}

SceneObject* StaffAIRandomMove::RandomPlane(const Planes& planes) {
  if (planes.empty()) return nullptr;
  return planes[Random::Range(0, static_cast<int>(planes.size()))];
}

void StaffAIRandomMove::RefreshRandomPosition() {
  // One search at a time, or two routines would both set a destination.
  search_.Stop();
  if (SceneObject* plane = RandomPlane(m_planeList)) search_ = StartRoutine(WalkToSpotOn(plane));
}

// As long as the nav mesh isn't built, no walkable point is found, and this tries again in the next frame.
Routine StaffAIRandomMove::WalkToSpotOn(Ref<SceneObject> plane) {
  std::optional<Vec3> spot;
  // Each round tries a new random spot. If the plane is gone, the loop ends without one, and
  // OnFrame returns the character to Idle.
  while (!spot && plane) {
    spot = _aiBase->Agent()->NearestPoint(RandomSpotOn(*plane));
    co_await NextFrame();
  }
  if (spot && IsEnabled()) SetDestination(*spot);  // a story may have taken over during the search
}

Ref<StaffMoveController> StaffAIRandomMove::moveCtr() const { return _moveCtr; }
StaffAnimatorController* StaffAIRandomMove::animateCtr() const { return _npcAni; }

void StaffAIRandomMove::Describe(Type<StaffAIRandomMove>& type) {
  type.Fields<&StaffAIRandomMove::m_idleTotalTime>();
}
DESCRIBED(StaffAIRandomMove);

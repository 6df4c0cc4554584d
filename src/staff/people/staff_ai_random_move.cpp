#include "staff/people/staff_ai_random_move.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "characters/elbow_room.h"
#include "characters/staff_move_controller.h"
#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/character_capsule.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_tools.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_role_logic.h"
#include "state/save/staff_save_data.h"
#include "state/tables/settings.h"
#include "state/tables/staff_excel_config.h"

namespace {

constexpr float kFirstIdleSeconds = 0.5f;
constexpr int kIdleSpreadSeconds = 3;
constexpr float kWallMargin = 1.2f;
constexpr float kHiddenBehind = 2.5f;  // the lens looks along z, from not much higher than his head
constexpr float kHiddenSeconds = 0.5f;

}  // namespace

void StaffAIRandomMove::OnWake() {
  _moveCtr = Object()->GetOrAdd<StaffMoveController>();
  _aiBase = Object()->GetOrAdd<StaffAIBase>();
  _npcAni = Object()->GetOrAdd<StaffAnimatorController>();
}

void StaffAIRandomMove::Init(int id, int, Planes planes) {
  _id = id;
  RefreshSpeed();
  engine::CharacterCapsule* capsule = _moveCtr->Controller();
  _aiBase->SetAgentParams(capsule->Radius(), capsule->Height());
  _aiBase->ForceEndMove();  // a path through the house that was shown before
  search_.Stop();

  m_planeList = std::move(planes);
  if (const SceneObject* plane = RandomPlane(m_planeList)) {
    Vec3 spot = StaffTools::GetRandomPositionInPlane(plane);
    capsule->SetEnabled(false);  // until the first step
    Object()->SetPosition(BesidePlayer(_aiBase->Agent()->NearestPoint(spot).value_or(spot)));
  }
  RefreshStatus(EAIStatus::Idle);
  m_curIdleTime = std::min(m_curIdleTime, kFirstIdleSeconds);
}

// Nobody arrives or stops in his back, or before his face.
Vec3 StaffAIRandomMove::BesidePlayer(Vec3 spot) const {
  const Vec3 his = StaffManager::Instance()->roleLogic->Object()->Position();
  const Vec3 way = spot - his;
  if (std::abs(way.z) > kHiddenBehind || std::abs(way.x) >= ElbowRoom::kBesidePlayer) return spot;
  for (const float side : {way.x < 0 ? -1.f : 1.f, way.x < 0 ? 1.f : -1.f}) {
    const Vec3 beside{his.x + side * ElbowRoom::kBesidePlayer, spot.y, spot.z};
    const std::optional<Vec3> ground = _aiBase->Agent()->NearestPoint(beside);
    if (ground && std::abs(ground->x - his.x) >= ElbowRoom::kBesideWorker) return *ground;
  }
  return spot;
}

bool StaffAIRandomMove::IsInLineWithPlayer() const {
  const Vec3 way = Object()->Position() - StaffManager::Instance()->roleLogic->Object()->Position();
  return std::abs(way.z) <= kHiddenBehind && std::abs(way.x) < ElbowRoom::kInPicture;
}

void StaffAIRandomMove::ComeIntoSight() {
  if (!IsInLineWithPlayer()) return;
  _aiBase->ForceEndMove();
  _moveCtr->ForceSettingPosition(BesidePlayer(Object()->Position()));
  RefreshStatus(EAIStatus::Idle);
}

// He has stopped before her, or a story has left her there.
void StaffAIRandomMove::StepIntoSight() {
  hiddenSeconds_ = IsInLineWithPlayer() ? hiddenSeconds_ + Time::Frame() : 0;
  if (hiddenSeconds_ <= kHiddenSeconds) return;
  hiddenSeconds_ = 0;
  const Vec3 here = Object()->Position(), beside = BesidePlayer(here);
  beside == here ? RefreshStatus(EAIStatus::Moving) : SetDestination(beside);
}

void StaffAIRandomMove::RefreshSpeed() {
  const Meta配置& tuning = *StaffExcelConfig::metaConfig();
  const float speed = Msg_GreenholdToStaff::GetSkinMoveSpeed(_id, tuning.baseNpcMoveSpeed);
  _npcAni->Init(StaffSaveData::GetDisplaySexById(_id))->SetAniSpeed(speed);
  _moveCtr->InitData(speed, tuning.baseNPCRotateSpeed);
}

void StaffAIRandomMove::RefreshStatus(EAIStatus status) {
  m_status = status;
  if (status == EAIStatus::Moving) return RefreshRandomPosition();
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
    if (hasStopped && !search_.IsRunning()) RefreshStatus(EAIStatus::Idle);
    return standingRoom_.Steer(*_aiBase, _moveCtr);
  }
  m_curIdleTime -= Time::Frame();
  if (standingRoom_.IsMissing(Object())) m_curIdleTime = 0;
  if (m_curIdleTime <= 0 && !m_planeList.empty()) return RefreshStatus(EAIStatus::Moving);
  StepIntoSight();
}

Vec3 StaffAIRandomMove::RandomSpotOn(const SceneObject& plane) {
  const Ref<engine::Renderer> floor = plane.Need<engine::Renderer>();
  const Vec3 half = floor->GetMesh()->LocalBounds().Extents() * plane.WorldScale() - kWallMargin;
  const float x = Random::Range(-half.x, half.x), z = Random::Range(-half.z, half.z);
  return floor->WorldBounds().Centre() + Vec3(x, 0, z);
}

SceneObject* StaffAIRandomMove::RandomPlane(const Planes& planes) {
  if (planes.empty()) return nullptr;
  return planes[Random::Range(0, static_cast<int>(planes.size()))];
}

void StaffAIRandomMove::RefreshRandomPosition() {
  search_.Stop();
  if (SceneObject* plane = RandomPlane(m_planeList)) search_ = StartRoutine(WalkToSpotOn(plane));
}

// Any spot has a nearest walkable point, unless there is no ground yet: then only the next frame can help.
Routine StaffAIRandomMove::WalkToSpotOn(Ref<SceneObject> plane) {
  std::optional<Vec3> spot;
  while (!spot && plane) {
    spot = _aiBase->Agent()->NearestPoint(RandomSpotOn(*plane));
    co_await NextFrame();
  }
  if (spot && IsEnabled()) SetDestination(BesidePlayer(*spot));  // a story may have taken over meanwhile
}

Ref<StaffMoveController> StaffAIRandomMove::moveCtr() const { return _moveCtr; }
StaffAnimatorController* StaffAIRandomMove::animateCtr() const { return _npcAni; }

void StaffAIRandomMove::Describe(Type<StaffAIRandomMove>& type) {
  type.Fields<&StaffAIRandomMove::m_idleTotalTime>();
}
DESCRIBED(StaffAIRandomMove);

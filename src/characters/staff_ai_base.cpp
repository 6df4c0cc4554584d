/*
 * Plans a path to a target as a list of corners and walks an index along it. Steer gives the mover
 * the current corner and a callback, which advances the index when the corner is reached.
 * Meanwhile OnFrame watches the position: a character that stands still skips a corner, and one
 * that makes too little headway gets a new path at the next GoToTargetPosition. While canNav is
 * false, both the watching and the planning pause.
 */
#include "characters/staff_ai_base.h"

#include "characters/change_room.h"
#include "characters/staff_move_controller.h"
#include "engine/assets/describe.h"
#include "engine/debug/debug_draw.h"
#include "engine/navigation/nav_agent.h"
#include "state/game_config.h"

namespace {
constexpr float kAngularSpeed = 720;
constexpr float kStillSeconds = 0.1f;
constexpr float kMinHeadway = 0.25f;
constexpr float kHeadwaySeconds = 0.5f;
constexpr int kUsualCorners = 16;
constexpr float kCornerMarkRadius = 0.2f;
}  // namespace

using engine::NavAgent;
using engine::SamePosition;

void StaffAIBase::OnWake() {
  m_navAgent = GetInChildren<NavAgent>();
  if (!m_navAgent) m_navAgent = SceneObject::Create("NavAgent", Object())->Add<NavAgent>();
  m_navAgent->angularSpeed = kAngularSpeed;
  m_targetPosition = Object()->Position();
  m_navPath.corners.reserve(kUsualCorners);
  SetOpenAI(true);
  StartMove();
}

void StaffAIBase::OnFrame() {
  if (!MetaHandler::ChangeRoom::OpenData::canNav) return;
  // The mover moves the character, not the agent. FindPath gets only the goal, so the agent must
  // already be where the character is.
  if (m_navAgent) m_navAgent->Warp(Object()->Position());
  if (!m_openAI || m_stopMove) return;
  // CalcStatus must run first: it may reset _tt, to which CalcCanNotMove then adds.
  if (IsMoving()) CalcStatus();
  CalcCanNotMove();
  NoteHeadway();
}

void StaffAIBase::OnDestroy() { Destroy(m_navAgent.Get()); }

// A character that is stuck skips the current corner of its path.
void StaffAIBase::CalcStatus() {
  if (!SamePosition(Object()->Position(), lastPosition)) {
    _tt = 0;
    lastPosition = Object()->Position();
    return;
  }
  // With frames of 0.03 s and _tt at 0, a moving character that stops gets 0.06 s per frame from
  // both methods. The second still frame ends at 0.12 and sets _isCanNotMove; the third reaches
  // 0.15 here and skips the corner.
  _tt += Time::FrameSeconds();
  if (_tt <= kStillSeconds) return;
  _tt = 0;
  // Differs from the real position unless that is the origin, so the next call sees a movement and
  // restarts the time for the new corner.
  lastPosition = kZero;
  EnterNextPathPoint();
}

void StaffAIBase::CalcCanNotMove() {
  if (!SamePosition(Object()->Position(), lastPositionForCanNotMove)) {
    _tt = 0;
    _isCanNotMove = false;
    lastPositionForCanNotMove = Object()->Position();
    return;
  }
  _tt += Time::FrameSeconds();
  if (_tt > kStillSeconds) _isCanNotMove = true;
}

void StaffAIBase::NoteHeadway() {
  const Vec3 here = Object()->Position();
  // Catches a character that jitters on the spot: it never counts as still, but doesn't get
  // kMinHeadway away from its milestone either.
  const bool gainsGround = !IsMoving() || Distance(here, milestone_) >= kMinHeadway;
  sinceMilestone_ = gainsGround ? 0 : sinceMilestone_ + Time::FrameSeconds();
  if (gainsGround) milestone_ = here;
}

void StaffAIBase::GoToTargetPosition(Vec3 target) {
  if (!MetaHandler::ChangeRoom::OpenData::canNav || !m_navAgent || !m_navAgent->IsEnabled()) return;
  const std::optional<Vec3> point = m_navAgent->NearestPoint(target);
  if (!point) return Error("目标点不在导航网格上：", target);
  const bool isHeldUp = _isCanNotMove || sinceMilestone_ > kHeadwaySeconds;
  if (SamePosition(*point, m_targetPosition) && !isHeldUp) return;

  m_targetPosition = *point;
  // The target is already stored, so after a failure, calls with the same target don't search
  // again until the character is held up.
  if (!m_navAgent->FindPath(*point, m_navPath)) return Error("没有路径！");
  // Corner 0 is the start, so the character walks to corner 1 first. Without a corner 1 it is already there.
  m_curPathIndex = 1;
  m_status = CornerCount() > 1 ? EAIStatus::Moving : EAIStatus::Idle;
  _isCanNotMove = false;
  sinceMilestone_ = 0;
  lastPosition = kZero;
}

Vec3 StaffAIBase::Direction() const {
  if (!m_openAI || m_stopMove || m_curPathIndex >= CornerCount()) return kZero;
  return Flat(CurPathPointPosition() - Object()->Position());
}

Vec3 StaffAIBase::CurPathPointPosition() const {
  return m_curPathIndex < CornerCount() ? m_navPath.corners[m_curPathIndex] : kZero;
}

void StaffAIBase::Steer(StaffMoveController* mover) {
  // The mover calls back in a later physics step, when this component may be gone.
  mover->SetDirection(Direction(), 1, CurPathPointPosition(), [self = Ref(this)] {
    if (self) self->EnterNextPathPoint();
  });
}

void StaffAIBase::EnterNextPathPoint() {
  if (++m_curPathIndex >= CornerCount()) m_status = EAIStatus::Idle;
}

void StaffAIBase::StartMove() {
  if (m_curPathIndex < CornerCount()) m_status = EAIStatus::Moving;
  m_stopMove = false;
}

void StaffAIBase::StopMove() {
  m_stopMove = true;
  m_status = EAIStatus::Idle;
}

void StaffAIBase::ForceEndMove() {
  m_status = EAIStatus::Idle;
  // The corners stay in the list, but with the index past the last one, Direction returns zero and
  // StartMove can't resume the path.
  m_curPathIndex = CornerCount();
}

void StaffAIBase::SetOpenAI(bool open) {
  m_openAI = open;
  SetActive(open);
}

void StaffAIBase::SetActive(bool active) {
  if (m_navAgent) m_navAgent->SetEnabled(active);
}

Ref<NavAgent> StaffAIBase::Agent() const { return m_navAgent; }
float StaffAIBase::moveSpeed() const { return m_navAgent ? m_navAgent->speed : 0; }
float StaffAIBase::rotateSpeed() const { return m_navAgent ? m_navAgent->angularSpeed : 0; }

StaffAIBase* StaffAIBase::SetSpeed(float speed) {
  if (m_navAgent) m_navAgent->speed = speed;
  return this;
}

StaffAIBase* StaffAIBase::SetAgentParams(float radius, float height) {
  if (!m_navAgent) return this;
  m_navAgent->radius = radius;
  m_navAgent->height = height;
  return this;
}

StaffAIBase* StaffAIBase::SetAgentTypeId(int id) {
  if (m_navAgent) m_navAgent->agentType = id;
  return this;
}

DESCRIBED(StaffAIBase);

void StaffAIBase::OnDebugGui() {
  using engine::DebugDraw;
  if (!GameConfig::IsDebugOpen()) return;
  for (int i = 0; i < CornerCount(); ++i) {
    DebugDraw::WireSphere(m_navPath.corners[i], kCornerMarkRadius,
                          i + 1 < CornerCount() ? DebugDraw::kRed : DebugDraw::kBlue);
  }
}

#pragma once

#include "engine/navigation/nav_path.h"
#include "framework/engine_names.h"

namespace engine {
class NavAgent;
}
class StaffMoveController;

enum class EAIStatus { Idle, Moving };
DESCRIBED_ENUM(EAIStatus, Idle, Moving)

// Plans a character's path and tells its mover which corner to walk to. Every frame or physics step, its
// owner calls GoToTargetPosition (cheap while the target stays the same) and Steer, then checks IsMoving or
// IsCanNotMove.
class StaffAIBase : public Component {
 public:
  EAIStatus status() const { return m_status; }
  bool IsMoving() const { return m_status == EAIStatus::Moving; }
  bool IsCanNotMove() const { return _isCanNotMove; }  // has stood still for a moment: arrived or blocked
  bool IsStopMove() const { return m_stopMove; }
  bool OpenAI() const { return m_openAI; }
  void SetOpenAI(bool open);
  float moveSpeed() const;
  float rotateSpeed() const;
  Ref<engine::NavAgent> Agent() const;  // null before OnWake

  Vec3 Direction() const;             // horizontal, not normalised; zero while off, stopped or done
  Vec3 CurPathPointPosition() const;  // zero when no corner is left

  void GoToTargetPosition(Vec3 target);    // after StopMove, call StartMove too
  void Steer(StaffMoveController* mover);  // passes the mover a direction and a target for one step
  void EnterNextPathPoint();
  void StartMove();
  void StopMove();      // StartMove continues on the same path
  void ForceEndMove();  // drops the rest of the path

  StaffAIBase* SetSpeed(float speed);
  void SetActive(bool active);  // while inactive, it ignores new targets
  StaffAIBase* SetAgentParams(float radius, float height);
  StaffAIBase* SetAgentTypeId(int id);

  void OnWake() override;
  void OnFrame() override;
  void OnDebugGui() override;
  void OnDestroy() override;

 private:
  int CornerCount() const { return static_cast<int>(m_navPath.corners.size()); }
  void CalcStatus();
  void CalcCanNotMove();
  void NoteHeadway();

  Ref<engine::NavAgent> m_navAgent;
  EAIStatus m_status = EAIStatus::Idle;
  engine::NavPath m_navPath;
  int m_curPathIndex = 0;
  Vec3 m_targetPosition{};  // on the walkable ground
  bool _isCanNotMove = false;
  bool m_openAI = true;
  bool m_stopMove = false;
  Vec3 lastPosition{};
  // Seconds at rest. Both CalcStatus and CalcCanNotMove add to it, and the game's timing relies on that.
  float _tt = 0;
  Vec3 lastPositionForCanNotMove{};
  Vec3 milestone_{};          // the character's position when it last made progress
  float sinceMilestone_ = 0;  // seconds since then; after a while, it plans a new path
};

#pragma once

#include "engine/navigation/nav_path.h"
#include "framework/engine_names.h"

namespace engine {
class NavAgent;
}
class StaffMoveController;

enum class EAIStatus { Idle, Moving };
DESCRIBED_ENUM(EAIStatus, Idle, Moving)

// Plans a character's way and says which corner to walk to; the mover does the walking. Its owner, every
// frame or physics step: GoToTargetPosition (free while the target stays), Steer, then asks IsMoving or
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
  Ref<engine::NavAgent> Agent() const;  // none before it has woken

  Vec3 Direction() const;             // level and not normalised; zero while off, stopped or done
  Vec3 CurPathPointPosition() const;  // zero when no corner is left

  void GoToTargetPosition(Vec3 target);    // after StopMove it also takes a StartMove
  void Steer(StaffMoveController* mover);  // hands it direction, corner and EnterNextPathPoint for one step
  void EnterNextPathPoint();
  void StartMove();
  void StopMove();      // StartMove goes on from there
  void ForceEndMove();  // the path is used up

  StaffAIBase* SetSpeed(float speed);
  void SetActive(bool active);  // while it is not, new targets are ignored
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
  float _tt = 0;  // both stillness checks add to it, and the owners' timing is tuned to that
  Vec3 lastPositionForCanNotMove{};
  Vec3 milestone_{};          // where it last got on, and the seconds since: who creeps along something that
  float sinceMilestone_ = 0;  // has come into the way asks for the way anew
};

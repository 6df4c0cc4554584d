#pragma once

#include <vector>

#include "characters/staff_ai_base.h"
#include "staff/people/staff_animator_controller.h"

enum class EPetStatus { Walk, Idle, Sleep, LookAround, ChaseTail, FootTickle };

// A dog's day: it runs about, stands, does one of four things, and after every second round sleeps at its
// kennel. All of this pauses while the component is disabled.
class StaffPetRandomAction : public Component {
 public:
  using Planes = std::vector<Ref<SceneObject>>;  // pieces of floor

  // Seconds, each varied at random by up to the fraction `action_time_offset`.
  float walk_Time = 0, idle_Time = 0, sleep_Time = 0, look_Around_Time = 0, chase_Tail_Time = 0,
        foot_Tickle_Time = 0, sleep_house_time = 10;
  float action_time_offset = 0;

  EPetStatus curStatus = EPetStatus::Idle;
  int patrolTimes = 0;  // rounds since the last sleep

  void Init(int id, int aiTypeId, Planes planes, Vec3 initPos);  // kZero means any spot
  void RefreshSpeed();
  void SetMovePlane(Planes planes) { m_planeList = std::move(planes); }
  void RefreshAI();
  void GoToPetHouse();  // at once, whatever the dog was doing

  void ChangeToWalkState();
  void ChangeToIdelState();
  void ChangeToIdleActionState(EPetStatus status);
  void SetDestination(Vec3 target);
  void RefreshRandomPosition();

  Ref<StaffAIBase> aiBase() const { return _aiBase; }
  RoutineHandle PetAction() const { return petAction; }

  static void Describe(Type<StaffPetRandomAction>& type);
  void OnWake() override;
  void OnDisable() override;

 private:
  void Begin(Routine routine);
  Routine Patrol();
  Routine BowAndWalkToPetHouse();
  Routine WalkOn(EPetAniStatus gait, float minSeconds);
  void Step(EPetAniStatus gait);
  void Enter(EPetStatus status, float seconds, EPetAniStatus animation);
  float Vary(float seconds) const;

  Ref<StaffMoveController> _moveCtr;
  Ref<StaffAIBase> _aiBase;
  Ref<StaffAnimatorController> _petAni;
  Planes m_planeList;
  // The room where the pet strolls until its next sleep. Without it, the pet would open doors all the time.
  Ref<SceneObject> floor_;
  float actionTime = 0, playTime = 0;  // length of this phase, and the time spent in it
  Vec3 targetPos{};
  RoutineHandle petAction;
};

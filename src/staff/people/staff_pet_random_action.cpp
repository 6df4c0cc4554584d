/*
 * Runs the dog's day as a chain of routines, of which `petAction` holds the current one. Patrol
 * repeats rounds of walking, standing, a random pastime and standing again, then hands over to
 * BowAndWalkToPetHouse, which ends by starting a new Patrol. Enter begins a phase: it sets the
 * status, the varied length in `actionTime` and the animation, and resets `playTime`. While the
 * dog walks, Step must run in each frame, as it does the steering.
 */
#include "staff/people/staff_pet_random_action.h"

#include "characters/staff_move_controller.h"
#include "engine/assets/describe.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/character_capsule.h"
#include "engine/routines/pausing_routine.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_tools.h"
#include "staff/people/staff_ai_random_move.h"
#include "state/tables/settings.h"
#include "state/tables/staff_excel_config.h"

namespace {

using Gait = EPetAniStatus;

constexpr int kRoundsUntilSleep = 2;
constexpr float kSleepYaw = 180;  // towards the camera
constexpr float kTurnSeconds = 0.25f;
constexpr float kLeaveSeconds = 0.2f;
constexpr std::array kPastimes{EPetStatus::Sleep, EPetStatus::LookAround, EPetStatus::ChaseTail,
                               EPetStatus::FootTickle};

Ref<StaffScene> House() { return StaffManager::Instance()->curStaffScene; }

}  // namespace

void StaffPetRandomAction::Describe(Type<StaffPetRandomAction>& type) {
  using Dog = StaffPetRandomAction;
  type.Fields<&Dog::walk_Time, &Dog::idle_Time, &Dog::sleep_Time, &Dog::look_Around_Time,
              &Dog::chase_Tail_Time, &Dog::foot_Tickle_Time, &Dog::sleep_house_time,
              &Dog::action_time_offset>();
}
DESCRIBED(StaffPetRandomAction);

void StaffPetRandomAction::OnWake() {
  _petAni = Object()->GetOrAdd<StaffAnimatorController>();
  _moveCtr = Need<StaffMoveController>();
  _aiBase = Object()->GetOrAdd<StaffAIBase>();
}

// Ends the walking animation, or the dog would run on the spot while a story keeps it still.
void StaffPetRandomAction::OnDisable() {
  // The object is still active when only this component has been switched off; if the whole object
  // is off, the animation is left alone.
  if (_petAni && Object()->IsActive() && curStatus == EPetStatus::Walk) _petAni->ChangePetState(Gait::Idle);
}

void StaffPetRandomAction::Init(int, int, Planes planes, Vec3 initPos) {
  RefreshSpeed();
  SetMovePlane(std::move(planes));
  // Forgets the floor of the previous house, so the next walk picks one from the new list.
  floor_ = nullptr;
  // Zero means that the caller has no position in mind. If there is no floor either, the dog is
  // put at zero.
  if (const SceneObject* plane =
          engine::SamePosition(initPos, kZero) ? StaffAIRandomMove::RandomPlane(m_planeList) : nullptr) {
    const Vec3 spot = StaffTools::GetRandomPositionInPlane(plane);
    initPos = _aiBase->Agent()->NearestPoint(spot).value_or(spot);
  }
  _moveCtr->ForceSettingPosition(initPos);
  _aiBase->SetAgentParams(_moveCtr->Controller()->Radius(), _moveCtr->Controller()->Height());
  _aiBase->ForceEndMove();  // the old path may lead through the previous house
  Begin(Patrol());
}

void StaffPetRandomAction::RefreshSpeed() {
  const Meta配置& tuning = *StaffExcelConfig::metaConfig();
  _petAni->InitPetAninController()->SetAniSpeed(tuning.basePetMoveSpeed);
  _moveCtr->InitData(tuning.basePetMoveSpeed, tuning.basePetRotateSpeed);
}

void StaffPetRandomAction::RefreshAI() {
  if (curStatus == EPetStatus::Walk) ChangeToWalkState();
}

// The dog's day

void StaffPetRandomAction::GoToPetHouse() { Begin(BowAndWalkToPetHouse()); }

void StaffPetRandomAction::Begin(Routine routine) {
  // Two routines at once would both steer the dog and change its phase.
  petAction.Stop();
  petAction = engine::StartPausingRoutine(this, std::move(routine));
}

Routine StaffPetRandomAction::Patrol() {
  do {
    // Sets no target yet. The loop below finds one as soon as the agent reports that it can't go
    // on.
    ChangeToWalkState();
    while (playTime < actionTime) {
      playTime += Time::FrameSeconds();
      // This is true on arrival as well as when blocked, so the dog heads for one spot after
      // another until the phase's time is up.
      if (_aiBase->IsCanNotMove()) RefreshRandomPosition();
      Step(Gait::Walk);
      co_await NextFrame();
    }
    // Time may run out between two spots, so the rest of the path is dropped before the dog
    // stands.
    _aiBase->ForceEndMove();
    ChangeToIdelState();
    // Waits for the length that the line above has just drawn; each phase change sets a new one.
    co_await Seconds(actionTime);
    ChangeToIdleActionState(kPastimes[Random::Range(0, static_cast<int>(kPastimes.size()))]);
    co_await Seconds(actionTime);
    ChangeToIdelState();
    co_await Seconds(actionTime);
    // The count goes 0, 1, 0, so the dog leaves after the second round. Without a kennel it
    // patrols for two more rounds before the test can succeed.
    patrolTimes = (patrolTimes + 1) % kRoundsUntilSleep;
  } while (patrolTimes != 0 || !House()->PetHouseTrans);
  // Must stay the last step, because it stops the very routine that is running here.
  GoToPetHouse();
}

Routine StaffPetRandomAction::BowAndWalkToPetHouse() {
  // After the nap the dog may choose another piece of floor.
  floor_ = nullptr;
  ChangeToWalkState();
  const Vec3 front = House()->PetBornTrans->Position();
  SetDestination(front);
  co_await WalkOn(Gait::Walk, 0);
  // EndStory_Move sends the dog here without asking for a kennel. If there is none, it turns and
  // sleeps at the spot in front.
  if (const Ref<SceneObject> kennel = House()->PetHouseTrans) SetDestination(kennel->Position());
  co_await WalkOn(Gait::Bow, 0);

  const float startYaw = Object()->EulerAngles().y;
  // `t` grows before it is used and the share is clamped, so the last step lands exactly on the
  // final yaw. Frames of 0.1 seconds give shares of 0.4, 0.8 and 1.
  for (float t = 0; t <= kTurnSeconds;) {
    t += Time::FrameSeconds();
    Object()->SetEulerAngles({0, Lerp(startYaw, kSleepYaw, Clamp01(t / kTurnSeconds)), 0});
    co_await NextFrame();
  }
  ChangeToIdleActionState(EPetStatus::Sleep);
  // The nap in the kennel has a length of its own; the `actionTime` drawn from `sleep_Time` isn't
  // used here.
  co_await Seconds(Vary(sleep_house_time));

  SetDestination(front);
  // The minimum keeps the dog stepping even if the agent still reports that it can't move.
  co_await WalkOn(Gait::Bow, kLeaveSeconds);
  Begin(Patrol());
}

// Walks for at least `minSeconds`, and until the dog has arrived or is blocked.
Routine StaffPetRandomAction::WalkOn(Gait gait, float minSeconds) {
  // With a minimum of 0 and a blocked dog there is no step at all. With 0.2 and frames of 0.08
  // seconds there are at least three.
  for (float t = 0; t < minSeconds || !_aiBase->IsCanNotMove(); t += Time::FrameSeconds()) {
    Step(gait);
    co_await NextFrame();
  }
}

// The dog's legs move only while it has somewhere to go.
void StaffPetRandomAction::Step(Gait gait) {
  _aiBase->Steer(_moveCtr);
  _petAni->ChangePetState(_aiBase->IsMoving() ? gait : Gait::Idle);
}

// Phases

float StaffPetRandomAction::Vary(float seconds) const {
  // An offset of 0.2 turns 10 seconds into 8 to 12.
  return seconds * (1 + Random::Range(-action_time_offset, action_time_offset));
}

void StaffPetRandomAction::Enter(EPetStatus status, float seconds, EPetAniStatus animation) {
  curStatus = status;
  actionTime = Vary(seconds);
  playTime = 0;
  _petAni->ChangePetState(animation);
}

void StaffPetRandomAction::ChangeToWalkState() { Enter(EPetStatus::Walk, walk_Time, Gait::Walk); }
void StaffPetRandomAction::ChangeToIdelState() { Enter(EPetStatus::Idle, idle_Time, Gait::Idle); }

void StaffPetRandomAction::ChangeToIdleActionState(EPetStatus status) {
  switch (status) {
    case EPetStatus::Sleep:
      return Enter(status, sleep_Time, Gait::Idle1_Sleep);
    case EPetStatus::LookAround:
      return Enter(status, look_Around_Time, Gait::Idle2_Look_Around);
    case EPetStatus::ChaseTail:
      return Enter(status, chase_Tail_Time, Gait::Idle3_Chase_Tail);
    case EPetStatus::FootTickle:
      return Enter(status, foot_Tickle_Time, Gait::Idle4_Foot_Tickle);
    default:
      // For any other status the current phase and its length stay, and only its clock starts
      // again.
      playTime = 0;
  }
}

void StaffPetRandomAction::SetDestination(Vec3 target) {
  curStatus = EPetStatus::Walk;
  _aiBase->GoToTargetPosition(target);
  _aiBase->StartMove();
  _petAni->ChangePetState(_aiBase->IsMoving() ? Gait::Walk : Gait::Idle);
}

// Without a nav mesh there is no spot. The dog then stands still, and tries again in the next frame.
void StaffPetRandomAction::RefreshRandomPosition() {
  // The piece of floor is kept from call to call, so the dog stays on it until Init or the trip to
  // the kennel clears it.
  if (!floor_) floor_ = StaffAIRandomMove::RandomPlane(m_planeList);
  if (!floor_) return;
  const std::optional<Vec3> spot = _aiBase->Agent()->NearestPoint(StaffAIRandomMove::RandomSpotOn(*floor_));
  if (!spot) return;
  targetPos = *spot;
  SetDestination(targetPos);
}

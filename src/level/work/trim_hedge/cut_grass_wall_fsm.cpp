/*
 * Drives one worker's hedge cutter through a ring of five states: idle, raising, work, return and
 * leave, then idle again. Each state's UpdateState records when it is done, and its ShouldExit
 * turns that into the class of the next state, which the machine enters in its next update. The
 * states share the cutter, whose fields pass requests and positions between them. The order
 * matters, because leaving the raising state creates the copy of the saw that work and return
 * move, and the end of the return destroys it.
 */
#include "level/work/trim_hedge/cut_grass_wall_fsm.h"

#include "characters/staff_touch_joystick.h"
#include "engine/physics/rigid_body.h"
#include "framework/tessel/ui.h"
#include "level/game_manager.h"
#include "level/play_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "level/views/view_game_ui.h"
#include "level/work/grass/cut_grass_data.h"
#include "level/work/grass/garden_views.h"
#include "level/work/grass/open_params.h"
#include "level/work/trim_hedge/src_role_cut_grass_wall.h"
#include "level/work/trim_hedge/step_cut_grass_wall.h"
#include "state/game_config.h"

namespace {

constexpr float kRaiseSeconds = 0.2f;
constexpr float kTurnSeconds = 0.15f;  // the worker must face the hedge before the cutter is up
constexpr float kMinStepAway = 0.01f;

View_GameUI& Hud() { return *PlayManager::instance->gameUI; }
bool HasCharge() { return *CutGrassData::electricity > 0; }
bool IsStickAtRest() { return StaffTouchJoystick::CurrentRatio() == 0; }

class State : public Fsm {
 public:
  State(Src_BaseRoleControl* worker, Src_RoleCutGrassWall* cutter)
      : role(worker), step(cutter), isPlayer(worker->IsLevelPlayer()) {}

 protected:
  // During auto play the player's worker is treated like a companion here: standing still starts
  // nothing, and IsPrepareToCut has to be set instead.
  bool IsSteeredByHand() const { return isPlayer && !*GameTest::s_isPlayAuto; }

  const Ref<Src_BaseRoleControl> role;
  const Ref<Src_RoleCutGrassWall> step;  // despite its name, the cutter; the step itself is step->Step()
  const bool isPlayer;
};

class CutGrassWallIdle : public State {
 public:
  using State::State;
  FsmStateType ShouldExit() override;

  void OnEnter() override {
    // A request made before this point is dropped. It can end the leave state, but raising the
    // cutter needs the flag to be set again while idle.
    step->IsPrepareToCut = false;
    step->AudioStop();
    curTime = 0;
    waitTime = step->OP().grassCheckBeforeWallSec;
  }

  void UpdateState(float deltaTime) override {
    // A frozen worker keeps the time already waited. Once the wait is over, the count stops and
    // ShouldExit reports the change in the next update.
    if (!IsSteeredByHand() || curTime >= waitTime || role->IsFrozen()) return;
    if (step->IsInWorkingArea && IsStickAtRest() && HasCharge()) {
      curTime += deltaTime;
      step->Step().ShowStandingBar();
    } else {
      // The wait has to be unbroken. With a `waitTime` of 1, a nudge of the stick after 0.6
      // seconds means another full second.
      curTime = 0;
      Hud().HideFallBucketBar();
    }
    Hud().SetFallBucketProgress(curTime);  // full after 1 second, so `waitTime` must be 1
    if (!step->IsGuideCompleted) Guide();
  }

  void OnExit() override {
    if (isPlayer) Hud().HideFallBucketBar();
  }

 private:
  // guideHint2 leads the player to the hedge. There, guideHint1 replaces it while the player moves.
  void Guide() {
    const Ref<View_Common_Greenhold> view = UI::getView<View_Common_Greenhold>();
    if (!view) return;
    // Switched on once per visit to this state, because Guide runs in every update and would
    // otherwise bring the hint back after HideGuide12.
    if (!isLedUp) view->guideHint2->SetActive(true);
    isLedUp = true;
    if (!step->IsInWorkingArea || IsStickAtRest()) return view->ShowGuide2();
    view->HideGuide12();
    view->ShowGuide1();
  }

  bool isLedUp = false;
  float curTime = 0;
  float waitTime = 0.5f;
};

class CutGrassWallIdleToWork : public State {
 public:
  using State::State;
  FsmStateType ShouldExit() override;

  void OnEnter() override {
    canEnterWorkState = false;
    curTime = 0;
    step->ShouldReturnToWalkState = false;  // ignores earlier requests to take the cutter down
    rotationBefore = role->Object()->Rotation();
    step->BeginToRaise();
  }

  void UpdateState(float deltaTime) override {
    role->noMoveRotation = true;
    // With updates of 0.06 seconds the arms rise during four of them, up to 0.24. The fifth shows
    // the controls, and the sixth changes to the work state.
    if (curTime < kRaiseSeconds) {
      role->playerMoveAndAnimatorController->EnterWorkState();
      curTime += deltaTime;
      role->Object()->SetRotation(engine::Slerp(rotationBefore, kNoRotation, curTime / kTurnSeconds));
      return;
    }
    if (IsSteeredByHand()) ShowControls();
    canEnterWorkState = true;
  }

  // The copy is made on the way out because the machine calls this before the work state's
  // OnEnter, which reads the position of CutToolHead.
  void OnExit() override { step->DupicliteTool(); }

 private:
  void ShowControls() const {
    // Read before the flag is set in the next line, since the rest of the method depends on
    // whether this is the first time.
    const bool isFirstTime = !step->IsGuideCompleted;
    step->IsGuideCompleted = true;
    step->Step().ShowBackButton(!isFirstTime);
    if (isFirstTime && !role->IsFrozen()) GameManager::SetPlayerCanTouch(true);
    const Ref<View_Common_Greenhold> view = UI::getView<View_Common_Greenhold>();
    if (!view) return;
    view->LowElectricityRedHintSwitch(true);
    if (isFirstTime) view->ShowGuide3();
  }

  Quat rotationBefore = kNoRotation;
  float curTime = 0;
  bool canEnterWorkState = false;
};

class CutGrassWallWork : public State {
 public:
  using State::State;
  FsmStateType ShouldExit() override;

  void OnEnter() override {
    isSlowDown = false;
    // The place the cutter returns to at the end. Sidestep shifts it along with the worker, so it
    // stays in front of them.
    step->OriginToolPos = step->CutToolHead->Position();
  }

  void UpdateState(float) override {
    // The order of these checks matters. Freezing stops everyone, companions cut without looking
    // at the charge, and once the slowdown has begun, its routine calls SelfUpdate itself, so a
    // call from here would be a second one in the same frame.
    if (role->IsFrozen()) return step->Rest();
    if (!isPlayer) return step->SelfUpdate();
    if (isSlowDown) return;
    if (HasCharge()) {
      step->SelfUpdate();
      step->FeedBackUpdate();
    } else {
      isSlowDown = true;
      slowDown_ = step->StartRoutine(step->SlowDown());
    }
  }

  void OnExit() override {
    // The state can end while the saw is still slowing down. A routine left running would go on
    // steering it during the return and could ask for another return later.
    slowDown_.Stop();
    step->Rest();
  }

 private:
  bool isSlowDown = false;
  RoutineHandle slowDown_;
};

class CutGrassWallWorkToLeave : public State {
 public:
  using State::State;
  FsmStateType ShouldExit() override;

  void OnEnter() override {
    canEnterLeaveState = false;
    role->noMoveRotation = false;
    // From here the position is set directly, so physics must not move or turn the saw as well.
    step->SawRb->SetLocks(engine::kLockPosition | engine::kLockRotation);
    startPos = step->CutToolHead->Position();
    // Distance divided by speed: 3 units at a speed of 6 take 0.5 seconds. If the saw hasn't left
    // its starting place, the time is 0 and the first update already puts it back.
    wholeTime = ShareOf(Distance(startPos, step->OriginToolPos), step->OP().returnToPlayerSpd_wall);
    curTime = 0;
  }

  void UpdateState(float deltaTime) override {
    Log("Work To Leave State Updating");
    if (curTime < wholeTime) {
      role->playerMoveAndAnimatorController->EnterWorkState();  // keeps the arms up until the cutter is back
      curTime += deltaTime;
      step->CutToolHead->SetPosition(glm::mix(startPos, step->OriginToolPos, Clamp01(curTime / wholeTime)));
      return;
    }
    // Runs once per return, because the machine asks ShouldExit before it calls UpdateState again.
    // The copy no longer exists after this call, so nothing below may use CutToolHead.
    step->RetrieveTool();
    if (isPlayer) step->Step().UpgradeCapacity();
    canEnterLeaveState = true;
  }

 private:
  Vec3 startPos{};
  float curTime = 0, wholeTime = 0;
  bool canEnterLeaveState = false;
};

// Waits until the worker has moved away. Otherwise the cutter would go back up to the hedge at once.
class CutGrassWallLeave : public State {
 public:
  using State::State;
  FsmStateType ShouldExit() override { return canEnterIdleState ? &typeid(CutGrassWallIdle) : nullptr; }

  void OnEnter() override {
    canEnterIdleState = false;
    // Cleared on entry, so that a skill used while the cutter was still on the hedge doesn't
    // count. It has to be used after the return.
    step->ImmediatelyCut = false;
    lastCutPos = role->Object()->Position();
  }

  void UpdateState(float) override {
    // Without charge the player stays in this state even after stepping away. The distance is
    // measured from the place of the return, so once there is charge again, a player who is
    // already elsewhere goes on to idle at once.
    if (isPlayer && !HasCharge()) return;
    // A companion may cut again from the same place. Its AI then sets IsPrepareToCut.
    canEnterIdleState = Distance(role->Object()->Position(), lastCutPos) >= kMinStepAway ||
                        step->ImmediatelyCut || step->IsPrepareToCut;
  }

 private:
  Vec3 lastCutPos{};
  bool canEnterIdleState = false;
};

class RoleAnyState : public IFsmAnyState {
 public:
  // Ends no state, so each change is decided by the current state alone.
  FsmStateType ShouldExit() override { return nullptr; }
};

// These bodies stand below all the classes because typeid needs the complete type of the next
// state, and most of the states name one that is declared after them.
FsmStateType CutGrassWallIdle::ShouldExit() {
  return (isPlayer && curTime >= waitTime) || step->IsPrepareToCut ? &typeid(CutGrassWallIdleToWork)
                                                                   : nullptr;
}

FsmStateType CutGrassWallIdleToWork::ShouldExit() {
  return canEnterWorkState ? &typeid(CutGrassWallWork) : nullptr;
}

FsmStateType CutGrassWallWork::ShouldExit() {
  return step->ShouldReturnToWalkState ? &typeid(CutGrassWallWorkToLeave) : nullptr;
}

FsmStateType CutGrassWallWorkToLeave::ShouldExit() {
  return canEnterLeaveState ? &typeid(CutGrassWallLeave) : nullptr;
}

}  // namespace

CutGrassWallFSM::CutGrassWallFSM(Src_BaseRoleControl* role, Src_RoleCutGrassWall* cutter) {
  const auto idle = std::make_shared<CutGrassWallIdle>(role, cutter);
  // The idle state has to be in the list as well. The machine looks up its first state there by
  // class, and logs an error and doesn't start if it is missing.
  Init(idle,
       {idle, std::make_shared<CutGrassWallIdleToWork>(role, cutter),
        std::make_shared<CutGrassWallWork>(role, cutter),
        std::make_shared<CutGrassWallWorkToLeave>(role, cutter),
        std::make_shared<CutGrassWallLeave>(role, cutter)},
       std::make_shared<RoleAnyState>());
}

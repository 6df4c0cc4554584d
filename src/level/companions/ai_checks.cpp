/*
 * Decides when a companion has an errand: emptying its load, refilling, picking up pieces or
 * fetching from the tool box. Each of these checks runs a routine that waits for a condition,
 * raises `need` and lowers it once the errand is done. Following works without a routine and only
 * moves targetPos. When the work ends, PrepareEnd replaces or supplements the routine with a last
 * round, after which the check may destroy itself. The setters return the check, so that calls can
 * be chained.
 */
#include "level/companions/ai_checks.h"

#include "characters/staff_ai_base.h"
#include "level/companions/ai_signals.h"
#include "level/companions/com_ai.h"
#include "level/open_params_common.h"
#include "level/play_manager.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/garbage_bag_manager.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"

namespace {
constexpr float kLeftoverPatienceSeconds = 1;  // how long to wait for a last piece that is still in the air
constexpr float kEmptyHandsSeconds = 0.5f;
constexpr float kHeelDistance = 1.5f;
constexpr float kHeelRestSeconds = 1;
}  // namespace

// Carrying to the can

AICom_CheckCleanBagBase* AICom_CheckCleanBagBase::SetCleanBagLocationTs(SceneObject* trigger) {
  _cleanBagLocationTs = trigger;
  return this;
}

AICom_CheckCleanBagBase* AICom_CheckCleanBagBase::SetCleanBagLocationList(std::vector<Vec3> positions) {
  list_cleanBagPos = std::move(positions);
  return this;
}

AICom_CheckCleanBagBase* AICom_CheckCleanBagBase::SetItemContainerTs(SceneObject* container) {
  _itemContainerTs = container;
  return this;
}

// Either carrier may be missing, and without a current step no bag is looked up. The tests below
// therefore check both pointers.
void AICom_CheckCleanBagBase::TakeCarriers() {
  _backCarrierManager = Get<BackCarrierManager>();
  if (const BaseStepClass* step = PlayManager::instance->currentStepClass) {
    _GarbageBagManager = step->GarbageBagManagerDic.Get(role);
  }
}

// A trigger takes precedence over the list of positions. From the list the can nearest to the role
// along the ground wins, so the choice is made anew for each trip. With neither, the last position
// stays.
void AICom_CheckCleanBagBase::CalcClosestPos() {
  if (_cleanBagLocationTs) {
    _closestPos = _cleanBagLocationTs->Position();
  } else if (!list_cleanBagPos.empty()) {
    _closestPos = std::ranges::min(list_cleanBagPos, {}, [this](Vec3 can) { return GroundDistanceTo(can); });
  }
}

void AICom_CheckCleanBagBase::TryThrowInArea() {
  if (AIOutCom_TriggerThrow* thrower = Get<AIOutCom_TriggerThrow>()) thrower->TryThrowInArea();
}

bool AICom_CheckCleanBagBase::HasLoad() const {
  return (_backCarrierManager && _backCarrierManager->CollectedCrashTilesCount() > 0) ||
         (_backCarrierManager && _backCarrierManager->isShovelHasCollect) ||
         (_GarbageBagManager && _GarbageBagManager->CollectedCrashTilesCount() > 0);
}

bool AICom_CheckCleanBagBase::HasLoosePieces() const {
  return _itemContainerTs && _itemContainerTs->ChildCount() > 0;
}

// A full carrier is due at once. A part load waits while loose pieces could still be added: with
// three pieces on the back and two on the ground the role keeps collecting, and it leaves when the
// ground is empty.
bool AICom_CheckCleanBagBase::IsLoadDue() const { return IsAnyFull() || (HasLoad() && !HasLoosePieces()); }

// Carries loads away as they fall due. With Ending::Never it goes on for good, otherwise it ends
// after one quiet second, in which there was neither a load nor a loose piece.
Routine AICom_CheckCleanBagBase::CarryLoads(Ending ending) {
  need = false;
  co_await NextFrame();
  float quietSeconds = 0;
  while (ending == Ending::Never || quietSeconds < kLeftoverPatienceSeconds) {
    if (!IsLoadDue()) {
      // Any loose piece sets the count back to zero, so 0.6 quiet seconds don't count towards the
      // end once another piece turns up.
      quietSeconds = HasLoosePieces() ? 0 : quietSeconds + Time::FrameSeconds();
      co_await NextFrame();
      continue;
    }
    need = true;
    CalcClosestPos();
    co_await NextFrame();
    co_await NextFrame();
    TryThrowInArea();
    co_await Until([this] { return HasArrivedAt(cleanBagLocationTs()); });
    co_await Seconds(op_common->throwWaitSec);
    need = false;
    quietSeconds = 0;
  }
  // From now on the companion must not pick anything up. If a knocked-down player dropped something later,
  // it would stay on the companion's back for good.
  if (SceneObject* collector = role->roleToolsField->sphereTriggerTrans) collector->SetActive(false);
  Destroy(this);
}

void AICom_CheckCleanBag::OnStart() {
  TakeCarriers();
  StartRoutine(EmptyWhenFull());
}

// One carrier with space is enough, so a role that has both a back carrier and a bag goes on until
// both are full.
bool AICom_CheckCleanBag::HasRoom() const {
  return (_backCarrierManager && !_backCarrierManager->IsFull()) ||
         (_GarbageBagManager && !_GarbageBagManager->IsFull());
}

bool AICom_CheckCleanBagBase::IsAnyFull() const {
  return (_backCarrierManager && _backCarrierManager->IsFull()) ||
         (_GarbageBagManager && _GarbageBagManager->IsFull());
}

Routine AICom_CheckCleanBag::EmptyWhenFull() {
  for (;;) {
    co_await Until([this] { return !HasRoom(); });
    need = true;
    CalcClosestPos();
    co_await NextFrame();
    co_await NextFrame();
    TryThrowInArea();
    // The trip starts when no carrier has room, but it ends only when none is full. One that is
    // still full after the throw keeps the role on its errand.
    while (IsAnyFull()) {
      co_await NextFrame();
      if (HasArrivedAt(cleanBagLocationTs())) TryThrowInArea();  // more may have been picked up at the can
    }

    // The throw begins at the edge of the area: the role walks on to the can and waits there.
    for (float waited = 0; waited < op_common->throwWaitSec; waited += Time::FrameSeconds()) {
      // The second test keeps HoldStill from being repeated in each frame once the role has been
      // stopped.
      if (Planner()->IsCanNotMove() && !Planner()->IsStopMove()) HoldStill();
      co_await NextFrame();
    }
    LetGo();
    need = false;
  }
}

void AICom_CheckCleanBag::PrepareEnd() {
  // The routine may be stopped in the middle of its wait at the can, so the role must be let go
  // here or it would stay held. A level player's check then runs on without an end, while the
  // others finish when nothing is left.
  StopAllRoutines();
  LetGo();
  StartRoutine(CarryLoads(role->IsLevelPlayer() ? Ending::Never : Ending::WhenNothingIsLeft));
}

// Unlike AICom_CheckCleanBag, this check doesn't wait for full carriers: from the start, a part
// load is due as soon as no loose piece is left.
void AICom_CheckCleanBagImmediate::OnStart() {
  TakeCarriers();
  StartRoutine(CarryLoads(Ending::Never));
}

// Refilling

AICom_CheckSupply* AICom_CheckSupply::SetSupplyLocationTs(SceneObject* trigger, bool finalNeedFull) {
  _supplyLocationTs = trigger;
  _finalNeedFull = finalNeedFull;
  return this;
}

void AICom_CheckSupply::OnStart() {
  Log("Add AIOutCom_Supply");
  _aiOutCom_supply = Add<AIOutCom_Supply>();
  // A dog starts with nothing, so its first errand is to refill.
  if (role->relationship == ERelationship::Dog) _aiOutCom_supply->SetSupplyPercent(0);
  StartRoutine(RefillWhenEmpty());
}

Routine AICom_CheckSupply::RefillWhenEmpty() {
  for (;;) {
    co_await NextFrame();
    need = false;
    co_await Until([this] { return _aiOutCom_supply->isSupplyEmpty(); });
    need = true;
    // The errand isn't over when the first supplies arrive. The role is held for supplyWaitSec
    // with `need` still raised, which leaves time to take on more.
    co_await Until([this] { return !_aiOutCom_supply->isSupplyEmpty(); });
    HoldStill();
    co_await Seconds(op_common->supplyWaitSec);
    LetGo();
  }
}

void AICom_CheckSupply::PrepareEnd() {
  // Without _finalNeedFull the check ends at once, whatever is left. With it, the check stays
  // until the supply is exactly 1, so 0.99 isn't enough.
  if (_finalNeedFull) {
    StartRoutine(FillUpAndEnd());
  } else {
    Destroy(this);
  }
}

Routine AICom_CheckSupply::FillUpAndEnd() {
  need = true;
  co_await Until([this] { return _aiOutCom_supply->supplyPercent == 1; });
  Destroy(this);
}

// Picking up

AICom_CheckNeedCollect* AICom_CheckNeedCollect::SetCollectContainerTs(SceneObject* container,
                                                                      float waitSeconds) {
  _containerTs = container;
  _waitTime = waitSeconds;
  return this;
}

bool AICom_CheckNeedCollect::HasPiece() const { return _containerTs && _containerTs->ChildCount() > 0; }

Vec3 AICom_CheckNeedCollect::GetCollectPos() const {
  // With nothing to collect, the role's own position is the target, so it has no reason to walk.
  return HasPiece() ? _containerTs->NeedChild(0)->Position() : RolePosition();
}

bool AICom_CheckNeedCollect::IsBackFull() const {
  const BackCarrierManager* back = Get<BackCarrierManager>();
  // A role without a back carrier never counts as full.
  return back && back->IsFull();
}

void AICom_CheckNeedCollect::OnStart() { StartRoutine(CollectInRounds()); }

Routine AICom_CheckNeedCollect::CollectInRounds() {
  for (;;) {
    // The pause lets pieces gather, so that the role fetches several in one round instead of
    // running for each.
    co_await Seconds(_waitTime);
    need = true;
    co_await Until([this] { return IsBackFull() || !HasPiece(); });
    need = false;
  }
}

void AICom_CheckNeedCollect::PrepareEnd() {
  StopAllRoutines();
  StartRoutine(CollectLeftovers());
}

Routine AICom_CheckNeedCollect::CollectLeftovers() {
  while (HasPiece() || role->IsLevelPlayer()) {  // a dinosaur may still knock off the player's load
    // `need` is worked out anew in each frame: it falls while the back is full and rises again
    // after the load has been emptied.
    need = !IsBackFull();
    co_await NextFrame();
  }
  need = false;
  Destroy(this);
}

// Fetching

AICom_CheckHand* AICom_CheckHand::SetToolBoxLocation(SceneObject* toolBox) {
  _toolBoxLocationTs = toolBox;
  return this;
}

void AICom_CheckHand::OnStart() {
  _aiOutCom_hand = Add<AIOutCom_Hand>();
  StartRoutine(FetchWhenEmpty());
}

Routine AICom_CheckHand::FetchWhenEmpty() {
  for (;;) {
    co_await NextFrame();
    need = false;
    co_await Until([this] { return _aiOutCom_hand->handObjCount <= 0; });
    // The hands must have been empty for a moment before the role sets out for the tool box.
    co_await Seconds(kEmptyHandsSeconds);
    need = true;
    co_await Until([this] { return HasArrivedAt(toolBoxLocationTs()); });
    HoldStill();
    co_await Seconds(op_common->handWaitSec);
    LetGo();
  }
}

void AICom_CheckHand::StopCheck() {
  StopAllRoutines();
  // The routine may have been stopped while it held the role or had `need` raised, so both are
  // undone here.
  LetGo();
  need = false;
}

// Following

AICom_CheckFollow* AICom_CheckFollow::SetFollowTarget(SceneObject* target) {
  _targetTs = target;
  return this;
}

// Follows in steps, so that the role doesn't twitch at each small move of its target. Once it is
// nearer than 1.5 it stands still for a second without measuring. If the target is then 2 away,
// targetPos is updated in each call until the role has caught up, and the next rest begins. At
// exactly 1.5 nothing changes.
void AICom_CheckFollow::DoFollow() {
  if (!_isTooFar && _timeNum < kHeelRestSeconds) {
    _timeNum += Com_AI::SelectionSeconds();
    return;
  }
  const float distance = GroundDistanceTo(_targetTs->Position());
  if (distance > kHeelDistance) {
    _isTooFar = true;
    targetPos = _targetTs->Position();
  } else if (distance < kHeelDistance) {
    _isTooFar = false;
    // Its own position as the target makes the role stop where it is, not on top of the one it
    // follows.
    targetPos = RolePosition();
    _timeNum = 0;
  }
}

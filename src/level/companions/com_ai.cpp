/*
 * Decides whether a role that nobody steers runs an errand, works or trails the player. The
 * setters build the checks and the work; OnStart adds a default work if only judges were given,
 * and then waits for the player's first move. From then on, Select regularly asks the checks for
 * an errand and otherwise lets the work act. Finished work is destroyed and checks are told to
 * wind up; once no check is left, AICom_GameEndBehaviour takes over the walking again.
 */
#include "level/companions/com_ai.h"

#include "characters/staff_ai_base.h"
#include "engine/navigation/navigation.h"
#include "engine/routines/tween.h"
#include "level/companions/ai_checks.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_work_com_cut_grass_wall.h"
#include "level/companions/ai_works.h"
#include "level/pause_game.h"
#include "level/play_manager.h"
#include "level/roles/ground_tool.h"
#include "level/roles/src_player_control.h"

namespace {
// kAside must stay below kTrailDistance: at 0.9 beside the player, a companion is within 1 and may
// stop. At 1.2 it would reach its place, still count as left behind and not get out of the walking
// loop.
constexpr float kTrailDistance = 1, kTrailHesitationSeconds = 0.5f;
constexpr float kAside = 0.9f;  // companions trail this far to the player's side, so that nobody is hidden
// Companions who hold a tool trail further aside. ElbowRoom may draw them up to 0.9 nearer to the player, and
// even then the tool must not be in his legs.
constexpr float kAsideWithTool = 1.5f;
constexpr float kFarFromPlace = 0.6f;  // they follow him once they are this far from their place
constexpr float kRoomForTool = 1.5f, kRoomTolerance = 0.1f;
constexpr float kToolTurnSeconds = 0.25f;  // less than the finale's turn to the camera, which must end last

const SceneObject& Player() { return *PlayManager::instance->player->Object(); }
}  // namespace

void AICom_GameEndBehaviour::OnStart() { StartRoutine(TrailPlayer()); }

Routine AICom_GameEndBehaviour::TrailPlayer() {
  const Ref<StaffAIBase> planner = Need<StaffAIBase>();
  for (;;) {
    planner->StartMove();
    // Without a tool, the walk ends as soon as the player is near enough. With one, it goes on
    // past the 0.6 until the role stands still, so that the turn below starts from its final
    // place.
    while (IsLeftBehind() || (HoldsTool() && planner->IsMoving())) {
      planner->GoToTargetPosition(PlaceBesidePlayer());
      co_await NextFrame();
    }
    planner->StopMove();
    if (HoldsTool()) TurnTool();
    co_await Until([this] { return IsLeftBehind(); });
    co_await Seconds(kTrailHesitationSeconds);
  }
}

bool AICom_GameEndBehaviour::HoldsTool() const { return GroundTool::HeldBy(*this); }

Vec3 AICom_GameEndBehaviour::PlaceBesidePlayer() const {
  const Vec3 his = Player().Position();
  const float aside = HoldsTool() ? kAsideWithTool : kAside;
  // Keeps to the side where the role already is, so it needn't pass the player.
  const Vec3 side = kRight * (Object()->Position().x < his.x ? -aside : aside);
  return his + engine::Navigation::MoveAlongSurface(his, side);
}

bool AICom_GameEndBehaviour::IsLeftBehind() const {
  const Vec3 here = Object()->Position();
  // Measured from the place, not from the player: at 1.5 aside, a tool holder would count as left
  // behind even where it belongs.
  if (HoldsTool()) return Length(Flat(PlaceBesidePlayer() - here)) > kFarFromPlace;
  return Length(Flat(Player().Position() - here)) > kTrailDistance;
}

// Turns up or down the screen, as the player faces. If only the other way has room for the tool, turns there.
void AICom_GameEndBehaviour::TurnTool() const {
  const auto hasRoom = [here = Object()->Position()](Vec3 way) {
    // If only 1.2 of the wanted 1.5 can be walked, the difference of 0.3 exceeds the tolerance,
    // and there is no room.
    return Distance(Flat(engine::Navigation::MoveAlongSurface(here, way)), way) < kRoomTolerance;
  };
  Vec3 ahead = kForward * (Player().Forward().z < 0 ? -kRoomForTool : kRoomForTool);
  // With room on neither side, the way the player faces is kept.
  if (!hasRoom(ahead) && hasRoom(-ahead)) ahead = -ahead;
  engine::Tween::Rotate(Object(), engine::ToEuler(LookRotation(ahead)), kToolTurnSeconds);
}

// Setting up

template <class Check>
Check* Com_AI::AddCheck(Ref<Check>& slot) {
  // ChooseErrand uses the slot, which keeps the check's own type; the list tells Select whether
  // any check is left.
  slot = Add<Check>();
  _list_aiCom_Check.push_back(slot);
  return slot;
}

AICom_CheckCleanBagBase* Com_AI::AddCleanBagCheck(SceneObject* container, bool isImmediate) {
  if (isImmediate) return AddCheck(_aiCom_checkCleanBagImmediate)->SetItemContainerTs(container);
  return AddCheck(_aiCom_checkCleanBag)->SetItemContainerTs(container);
}

template <class Work>
Work* Com_AI::AddCellWork() {
  Work* work = Add<Work>();
  // The work gets a copy of the judges as they are now; setting them later doesn't reach it.
  _aiWorkCom = work->SetJudgeInteractionUseCellList(_judgeCellList);
  return work;
}

Com_AI* Com_AI::SetRole(Src_PlayerControl* role) {
  _role = role;
  return this;
}

Com_AI* Com_AI::SetClearBagLocation(SceneObject* trigger, SceneObject* container, bool isImmediate) {
  if (trigger) AddCleanBagCheck(container, isImmediate)->SetCleanBagLocationTs(trigger);
  return this;
}

Com_AI* Com_AI::SetClearBagLocation(const std::optional<std::vector<Vec3>>& positions, SceneObject* container,
                                    bool isImmediate) {
  if (positions) AddCleanBagCheck(container, isImmediate)->SetCleanBagLocationList(*positions);
  return this;
}

Com_AI* Com_AI::SetSupplyLocation(SceneObject* trigger, bool finalNeedFull) {
  if (trigger) AddCheck(_aiCom_checkSupply)->SetSupplyLocationTs(trigger, finalNeedFull);
  return this;
}

Com_AI* Com_AI::SetJudgeInteractionUseCell(CellJudges judges) {
  _judgeCellList = std::move(judges);
  return this;
}

Com_AI* Com_AI::SetJudgeInteractionUseObj(ObjJudges judges) {
  _judgeObjList = std::move(judges);
  return this;
}

Com_AI* Com_AI::SetCheckNeedCollect(SceneObject* container, float waitSeconds) {
  if (container) AddCheck(_aiCom_checkNeedCollect)->SetCollectContainerTs(container, waitSeconds);
  return this;
}

Com_AI* Com_AI::SetHandLocation(SceneObject* toolBox) {
  if (toolBox) AddCheck(_aiCom_checkHand)->SetToolBoxLocation(toolBox);
  return this;
}

Com_AI* Com_AI::SetFollowTarget(SceneObject* target) {
  if (target) AddCheck(_aiCom_checkFollow)->SetFollowTarget(target);
  return this;
}

Com_AI* Com_AI::SetDogAddGrassWork(bool isOpen) {
  if (isOpen) AddCellWork<AIWorkCom_DogAddGrass>();
  return this;
}

Com_AI* Com_AI::SetDogPolishWork(bool isOpen) {
  if (isOpen) AddCellWork<AIWorkCom_DogPolish>();
  return this;
}

Com_AI* Com_AI::SetDogShovelWork(bool isOpen) {
  if (isOpen) AddCellWork<AIWorkCom_DogShovel>();
  return this;
}

Com_AI* Com_AI::SetCutGrassWallWork(SceneObject* workArea) {
  if (workArea) AddCellWork<AIWorkCom_CutGrassWall>()->SetWorkTriggerArea(workArea);
  return this;
}

void Com_AI::OnStart() {
  // Work from a setter comes first, then objects, then cells. With none of them, the role only
  // runs errands.
  if (!_aiWorkCom && !_judgeObjList.empty()) {
    _aiWorkCom = Add<AIWorkCom_FindObj>()->SetJudgeInteractionUseObjList(_judgeObjList);
  } else if (!_aiWorkCom && !_judgeCellList.empty()) {
    AddCellWork<AIWorkCom_Common>();
  }
  StartRoutine(CheckBehaviourCanBegin());
}

Routine Com_AI::CheckBehaviourCanBegin() {
  TrailPlayer();  // until the player's first move
  co_await Until([] { return PlayManager::instance->player->beginWork; });
  DestroyNow(_aiCom_gameEndBehaviour.Get());  // or it could stop the role once more in this frame
  _hasBegin = true;
  _role->AIController->StartMove();
}

void Com_AI::TrailPlayer() {
  // In automatic play the player has this AI too, and he can't trail himself.
  if (_role->IsLevelPlayer()) return;
  if (!_aiCom_gameEndBehaviour) _aiCom_gameEndBehaviour = Add<AICom_GameEndBehaviour>();
}

// Choosing

void Com_AI::OnLateFrame() {
  if (PauseGame::IsPaused() || Time::IsStopped()) return;
  _intervalTimeNum = (_intervalTimeNum + 1) % kFramesPerSelection;
  if (_intervalTimeNum == 0 && _hasBegin) Select();
}

void Com_AI::Select() {
  // Tested before dead entries are removed, so trailing begins one selection after the last check
  // is found gone.
  if (_list_aiCom_Check.empty()) return TrailPlayer();
  std::erase_if(_list_aiCom_Check, [](const AICom_BehaviourBase* check) { return !check; });
  if (Get<AIInterruptCom_SleepMan90>()) return;
  if (_aiWorkCom && Get<AIOutCom_WorkForceEnd>()) EndWork();

  if (const std::optional<Vec3> place = ChooseErrand()) {
    // The work must let go first, or its routine could send the role elsewhere between two
    // selections.
    if (_aiWorkCom) _aiWorkCom->StopWork();
    _role->AIController->GoToTargetPosition(*place);
  } else if (_aiWorkCom) {
    _aiWorkCom->DoWork();
  }
  if (_aiWorkCom && _aiWorkCom->isAllInteracted) EndWork();
}

template <class Marker>
bool Com_AI::Needs(const AICom_BehaviourBase* check) const {
  // Work puts the marker on the role to hold back an errand for a while, as a digging dog does
  // with AIInterruptCom_CleanBag.
  return check && check->need && !Get<Marker>();
}

std::optional<Vec3> Com_AI::ChooseErrand() {
  // The order of these tests is the priority: if the pack and the supply both need something, the
  // pack goes first and the supply waits for a later selection.
  if (Needs<AIInterruptCom_CleanBag>(_aiCom_checkCleanBagImmediate)) {
    return _aiCom_checkCleanBagImmediate->cleanBagLocationTs();
  }
  if (Needs<AIInterruptCom_CleanBag>(_aiCom_checkCleanBag)) return _aiCom_checkCleanBag->cleanBagLocationTs();
  if (Needs<AIInterruptCom_Supply>(_aiCom_checkSupply)) return _aiCom_checkSupply->supplyLocationPos();

  const AICom_CheckNeedCollect* collect = _aiCom_checkNeedCollect;
  // Collecting has no marker; isWorking holds it back instead, for example while the hedge cutter
  // is up.
  const bool isBusy = _aiWorkCom && _aiWorkCom->isWorking;
  if (collect && collect->need && collect->HasPiece() && !isBusy) return collect->GetCollectPos();

  if (Needs<AIInterruptCom_Hand>(_aiCom_checkHand)) {
    if (_aiWorkCom && _aiWorkCom->AllInteracted()) _aiCom_checkHand->StopCheck();
    return _aiCom_checkHand->toolBoxLocationTs();
  }
  if (Needs<AIInterruptCom_Follow>(_aiCom_checkFollow)) {
    _aiCom_checkFollow->DoFollow();
    return _aiCom_checkFollow->targetPos;
  }
  return std::nullopt;
}

void Com_AI::EndWork() {
  // The reference must be empty at once: Select may go on after this, and would otherwise call
  // DoWork on work that has ended.
  DestroyNow(_aiWorkCom.Get());
  CheckWorkCompleted();
}

void Com_AI::CheckWorkCompleted() {
  Log("CheckWorkCompleted");
  // The follow check isn't told to end, so it can still send the role somewhere once the work is
  // over.
  if (_aiCom_checkCleanBag) _aiCom_checkCleanBag->PrepareEnd();
  if (_aiCom_checkNeedCollect) _aiCom_checkNeedCollect->PrepareEnd();
  if (_aiCom_checkSupply) _aiCom_checkSupply->PrepareEnd();
  if (_aiCom_checkHand) _aiCom_checkHand->PrepareEnd();
}

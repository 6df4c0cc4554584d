/*
 * Gives a floor painter its brush and the means to judge the floor below it and to find what is
 * left. TakeBrush must come first, as it sets the step, the worker, the grids and the brush that
 * the other methods use. ReadCheckers turns the cells under the brush into two flags, from which a
 * derived class can decide when to ask for a change of state; OnLateFrame carries that change out
 * after its wait. The AI and the guide arrow share one target cell, which is dropped once it is
 * finished.
 */
#include "level/work/surface/painting_role.h"

#include "characters/staff_ai_base.h"
#include "engine/debug/debug_draw.h"
#include "engine/painting/paint_brush.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/src_player_control.h"
#include "level/upgrades/upgrade_manager.h"
#include "level/work/base_step_class.h"
#include "level/work/surface/src_paint_continuity_decal.h"
#include "state/game_config.h"
#include "state/save/game_data.h"

DESCRIBED_ENUM(EPlayerState, Wait, FallGet, Fall, FallPause, FallEnd, PaintGet, Paint, PaintPause, PaintEnd);

namespace {
constexpr Vec3 kCheckerMarkSize{0.1f};

constexpr float kAIPatienceSeconds = 3;
constexpr int kAIConeDegrees = 135;
constexpr float kAIAloneWithin = 2;  // the AI skips a direction in which another worker is this near
constexpr float kAIArrival = 0.1f;
constexpr char kNothingLeft[] = "没有未涂抹区域";

// Takes a cell's position instead of the cell, because the cell may have been chosen in another grid.
bool IsDone(const JudgeInteractionUseCell& grid, Vec3 corner) {
  // Tests the middle of the cell, as its corner also touches the neighbours. A cell 0.5 wide whose
  // corner is at x = 2 is tested at x = 2.25.
  return grid.IsInteracted(corner + Vec3(grid.CellSize().x, 0, grid.CellSize().y) / 2.f);
}
}  // namespace

void PaintingRole::TakeBrush(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids,
                             engine::PaintBrush* brush, std::string_view checkersName) {
  stepLogic = step;
  role = worker;
  m_judgeInteractionUseCell = std::move(grids);
  sortId = role->ID;
  curPaintTool = brush;
  curPaintTool->Object()->SetActive(true);
  paintContinuityDecal = curPaintTool->Need<Src_PaintContinuityDecal>();
  paintContinuityDecal->UpdatePosition();

  // Emptied before the early return, so that a second call never keeps the checkers of the
  // previous brush. If areas are not judged by cells, the list stays empty and ReadCheckers does
  // nothing.
  areaCheckerCellList.clear();
  if (GameConfig::instance->areaJudge != EAreaJudgeType::Cell) return;
  SceneObject* checkers = curPaintTool->Object()->NeedChild(checkersName);
  checkers->SetActive(true);
  for (SceneObject* checker : checkers->Children()) {
    if (checker->IsActiveSelf()) areaCheckerCellList.push_back(checker);
  }
}

void PaintingRole::SetPaintToolAngle(float nextRY) { curPaintTool->angle = 180 - nextRY; }

RoutineHandle PaintingRole::Delay(float seconds, std::function<void()> action) {
  return engine::Delay(this, seconds, std::move(action));
}

const JudgeInteractionUseCell* PaintingRole::GridUnderfoot() const {
  const int room = role->curStandingRoomId;
  return room >= 0 && room < std::ssize(m_judgeInteractionUseCell) ? m_judgeInteractionUseCell[room].get()
                                                                   : nullptr;
}

void PaintingRole::ReadCheckers() {
  const JudgeInteractionUseCell* grid = GridUnderfoot();
  // Without a grid or checkers, both flags keep their last values.
  if (!grid || areaCheckerCellList.empty()) return;
  m_isCenterPaintCheckColor = grid->IsInteracted(areaCheckerCellList.front()->Position());
  m_isAllPaintCheckColor = true;
  // Doesn't stop at the first open cell, because OnWorkBelow has to hear of each one.
  for (const Ref<SceneObject> checker : areaCheckerCellList) {
    if (grid->IsInteracted(checker->Position())) continue;
    m_isAllPaintCheckColor = false;
    OnWorkBelow(checker->Position());
  }
  // Can only turn the flag from true to false: even with every checker over finished cells, an
  // open cell within the radius still counts as work.
  if (const float radius = FeelingRadius(); m_isAllPaintCheckColor && radius > 0)
    m_isAllPaintCheckColor = !grid->IsNotInteractedByRadius(curPaintTool->Object()->Position(), radius);
}

int PaintingRole::OwnCellCount() const {
  int count = 0;
  for (const auto& grid : m_judgeInteractionUseCell) count += grid->GetBelongCount(sortId);
  return count;
}

void PaintingRole::MarkEllipse(float shareOfBrush) {
  const engine::PaintBrush& brush = *curPaintTool;
  // Goes through the grids of all rooms, not only the one underfoot. With radius 2, scale x 1 and
  // z 0.5, and a share of 0.8, the second argument is 3 and the third has x 1.6 and z 0.8.
  for (const auto& grid : m_judgeInteractionUseCell) {
    grid->SetInteracted(brush.Object()->Position(), (brush.scale.x + brush.scale.z) * brush.radius,
                        shareOfBrush * brush.radius * brush.scale, brush.angle, sortId);
  }
}

void PaintingRole::OnLateFrame() {
  if (!secondsToChange_) return;
  *secondsToChange_ -= Time::FrameSeconds();
  if (*secondsToChange_ > 0) return;
  // The change is cleared before ChangeState runs, so that ChangeState can start a new one without
  // losing it here.
  CancelChange();
  Log("ChangeState Del 1111111111 : ", role->state);
  ChangeState();
}

void PaintingRole::RestartFallPaintIn(float seconds) {
  // An earlier timer has to stop first, or it would allow painting before the new wait is over.
  // With zero seconds or less, painting is allowed at once and no timer starts.
  StopFallPaintIn();
  canCutFallPaintAni = seconds <= 0;
  if (!canCutFallPaintAni) m_fallIn = Delay(seconds, [this] { canCutFallPaintAni = true; });
}

// Finding the work that is left

JudgeInteractionUseCell* PaintingRole::OpenGrid() const {
  const auto open =
      std::ranges::find_if_not(m_judgeInteractionUseCell, &JudgeInteractionUseCell::IsAllInteracted);
  return open == m_judgeInteractionUseCell.end() ? nullptr : open->get();
}

bool PaintingRole::MayBeSteered() const {
  return !stepLogic->isSuccess && stepLogic->player->beginWork && role->IsPlannerOn() && !role->IsFrozen() &&
         !role->AIController->IsStopMove();
}

// Counts frame time, so it expects one call in every frame. A target is replaced after
// kAIPatienceSeconds even if the worker hasn't reached it.
void PaintingRole::ChooseTargetCell(const JudgeInteractionUseCell& grid, Vec3 from) {
  aiChangeTime += Time::FrameSeconds();
  if (!targetCell || aiChangeTime > kAIPatienceSeconds) {
    targetCell = grid.GetRandomRangeUnInteractedCell(role, stepLogic->player->listPlayerAndEmployee,
                                                     kAIConeDegrees, kAIAloneWithin);
    targetCellPos = grid.GetWorldPos(*targetCell);
    aiChangeTime = 0;
  } else if (IsDone(grid, targetCellPos) || Length(Flat(targetCellPos - from)) < kAIArrival) {
    // Only drops the target. The next call sees that it is empty and chooses another without
    // waiting.
    targetCell.reset();
  }
}

void PaintingRole::PointAtWorkLeft(Vec3 from) {
  Src_PlayerControl& player = *stepLogic->player;
  const JudgeInteractionUseCell* grid = OpenGrid();
  if (!grid || stepLogic->progress < stepLogic->autoGuideProgress) return player.ArrowHide();

  // Time counts only while there is no target. Since choosing one sets the timer to zero, the
  // arrow stays hidden for a full interval after its cell is finished, and then points to the
  // next.
  if (!targetCell) guideInterval += Time::FrameSeconds();
  if (!targetCell && guideInterval >= stepLogic->guideIntervalTime) {
    guideInterval = 0;
    const GridCell cell = grid->GetNearestUnInteractedCell(from);
    if (cell == JudgeInteractionUseCell::constNoneVer2) return Warn(kNothingLeft);
    targetCell = cell;
    targetCellPos = grid->GetWorldPos(cell);
  }
  if (targetCell && IsDone(*grid, targetCellPos)) targetCell.reset();
  if (targetCell) {
    player.ArrowUse(targetCellPos, /*showTargetArrow=*/false);
  } else {
    player.ArrowHide();
  }
}

// On false the arrow is left as it was, so the caller can still use it for something else.
bool PaintingRole::PointAtUpgrades() {
  const SceneObject* area = UpgradeManager::Instance()->addToolsTriggerObj;
  if (!area || !GameData::NeedUpgradeGuide()) return false;
  stepLogic->player->ArrowUse(area, nullptr, /*showTargetArrow=*/true);
  return true;
}

void PaintingRole::NoteStroke() {
  // Only strokes that the player makes by hand count; those of employees or of the planner leave
  // the arrow alone.
  if (!role->IsLevelPlayer() || role->IsPlannerOn()) return;
  guideInterval = 0;
  targetCell.reset();
  stepLogic->TryGuideComplete(EGuideState::FirstWork);
}

void PaintingRole::OnDebugGui() {
  using engine::DebugDraw;
  if (!GameConfig::IsDebugOpen()) return;
  for (const Ref<SceneObject> checker : areaCheckerCellList)
    DebugDraw::Box(checker->Position(), kCheckerMarkSize, DebugDraw::kGreen);
}

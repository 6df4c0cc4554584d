#include "level/work/surface/painting_role.h"

#include "engine/debug/debug_draw.h"
#include "engine/painting/paint_brush.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/src_base_role_control.h"
#include "level/work/base_step_class.h"
#include "level/work/surface/src_paint_continuity_decal.h"
#include "state/game_config.h"

namespace {
constexpr Vec3 kCheckerMarkSize{0.1f};
}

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
  if (!grid || areaCheckerCellList.empty()) return;
  m_isCenterPaintCheckColor = grid->IsInteracted(areaCheckerCellList.front()->Position());
  m_isAllPaintCheckColor = true;
  for (const SceneObject* checker : areaCheckerCellList) {
    if (grid->IsInteracted(checker->Position())) continue;
    m_isAllPaintCheckColor = false;
    OnWorkBelow(checker->Position());
  }
}

int PaintingRole::OwnCellCount() const {
  int count = 0;
  for (const auto& grid : m_judgeInteractionUseCell) count += grid->GetBelongCount(sortId);
  return count;
}

void PaintingRole::MarkEllipse(float shareOfBrush) {
  const engine::PaintBrush& brush = *curPaintTool;
  for (const auto& grid : m_judgeInteractionUseCell) {
    grid->SetInteracted(brush.Object()->Position(), (brush.scale.x + brush.scale.z) * brush.radius,
                        shareOfBrush * brush.radius * brush.scale, brush.angle, sortId);
  }
}

void PaintingRole::StartChange(float waitSeconds) {
  CancelChange();
  change_ = Delay(waitSeconds, [this] { ChangeState(); });
}

void PaintingRole::RestartFallPaintIn(float seconds) {
  StopFallPaintIn();
  canCutFallPaintAni = seconds <= 0;
  if (!canCutFallPaintAni) m_fallIn = Delay(seconds, [this] { canCutFallPaintAni = true; });
}

void PaintingRole::OnDebugGui() {
  using engine::DebugDraw;
  if (!GameConfig::IsDebugOpen()) return;
  for (const SceneObject* checker : areaCheckerCellList)
    DebugDraw::Box(checker->Position(), kCheckerMarkSize, DebugDraw::kGreen);
}

/*
 * Measures work by the finished grid cells of all its surfaces and pays gold for that share.
 * Surfaces come first, as they fix the cell total by which progress is divided. Calls in every
 * frame then pay at intervals, and success makes a last payment, starts the wave and cleans up.
 */
#include "level/work/surface/area_step.h"

#include "engine/painting/paint_brush.h"
#include "framework/vela/mesh_tool.h"
#include "level/gold_manager.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/stage/work_wave.h"

using engine::PaintBrush;

namespace {
constexpr float kPaySeconds = 1;  // the shortest time between payments, as each one sends coins flying
constexpr float kRadiusOfEverything = 1000;
}  // namespace

void AreaStep::AddSurface(const SceneObject* plane, int rows, int columns) {
  stepJudgeInteractionUseCellList.push_back(std::make_shared<JudgeInteractionUseCell>(
      plane, rows, columns, EPlaneModel::XZ, /*noUVScale=*/false, /*isGrassObj=*/false));
  totalCellCount += stepJudgeInteractionUseCellList.back()->CellTotalCount();
  totalArea += MeshExtend::GetArea(plane);
}

void AreaStep::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  BaseStepClass::Init(node, thePlayer);
  GoldManager::instance->Init();
}

float AreaStep::GetProgress() {
  // Cells are summed before the division, so big surfaces weigh more: 50 of 100 cells and 0 of 300
  // make 50 of 400, an eighth.
  int done = 0;
  for (const auto& grid : stepJudgeInteractionUseCellList) done += grid->InteractedCount();
  return ShareOf(done, totalCellCount);
}

void AreaStep::PayForProgress() {
  secondsUnpaid_ += Time::FrameSeconds();
  if (secondsUnpaid_ < kPaySeconds) return;
  secondsUnpaid_ = 0;
  GoldManager::instance->EarnGoldByPaint(GetProgress());
}

void AreaStep::GameSuccess() {
  // Ignores the interval of PayForProgress, so that progress since the last timed payment is still
  // paid.
  GoldManager::instance->EarnGoldByPaint(GetProgress());
  WorkWave::Over(*this);  // starts the wave; PaintEverything, called by CleanItems, waits for its end
  CleanItems();
  BaseStepClass::GameSuccess();
}

PaintBrush* AreaStep::AddBrushLike(const PaintBrush& model) const {
  auto* brush = levelNode->Add<PaintBrush>();
  brush->CopySettings(model);
  return brush;
}

void AreaStep::PaintEverything(const PaintBrush& model, Vec3 middle) {
  const Ref<PaintBrush> brush = AddBrushLike(model);
  brush->radius = kRadiusOfEverything;
  // Captures by value, because the delayed call runs after this function has returned.
  const auto paint = [brush, middle] {
    brush->Hit(middle);
    Destroy(brush);
  };
  if (Get<WorkWave>()) {
    Delay(WorkWave::kSeconds, paint);
  } else {
    paint();
  }
}

// Creating the grid, marking cells and counting them. The queries are in judge_cell_queries.cpp.
#include "level/progress/judge_interaction_use_cell.h"

#include "engine/debug/debug_draw.h"
#include "engine/graphics/renderer.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/progress/judge_shapes.h"
#include "level/work/base_step_class.h"
#include "state/spec_level_handle.h"

namespace {

constexpr float kMargin = 0.1f;  // taken off the grid's width and depth, to keep the cells off the walls
constexpr float kCuttingComplete = 0.5f;
constexpr Vec3 kDebugCellSize{0.08f};

Vec3 SizeOf(const SceneObject* floor) {
  const auto* renderer = floor->Get<engine::Renderer>();
  if (!renderer) Error(floor->Path(), ": a grid is laid over it, but it shows no mesh");
  return renderer ? renderer->WorldBounds().Size() : kZero;
}

bool IsPolishing() {
  return MainGameScene::instance && MainGameScene::instance->stepType == EnumGameStepType::抛光;
}

// Factors that stretch a rectangle with these sides to a square; 1 if that isn't wanted.
Vec2 Stretch(Vec2 sides, bool wanted) {
  if (!wanted || *SpecLevelHandle::s_canEnter) return {1, 1};
  // Only the shorter side grows: sides of 2 and 4 give the factors 2 and 1, and a square keeps 1
  // and 1.
  return {sides.x < sides.y ? sides.y / sides.x : 1, sides.y < sides.x ? sides.x / sides.y : 1};
}

}  // namespace

JudgeInteractionUseCell::JudgeInteractionUseCell(const SceneObject* floor, int rows, int columns,
                                                 EPlaneModel model, bool noUVScale, bool isGrassObj)
    : model_(model), floorPos_(floor->Position()) {
  const Vec2 sides = SidesOf(SizeOf(floor));
  const Vec2 stretch = Stretch(sides, !noUVScale && (isGrassObj || !IsPolishing()));
  Log("pos:", floorPos_, " floorHeight:", sides.y, " sizeScale.y:", stretch.y);
  // The margin comes off after the stretch, so it isn't stretched too: 2 by 4 becomes 4 by 4 and
  // then 3.9 by 3.9.
  const Vec2 covered = sides * stretch - kMargin;
  Lay(covered, rows, columns);
  // Must follow Lay, which centres the grid. Only the origin moves, down by half the margin; the
  // cells keep their size, so the whole margin is now left free at the top.
  if (model == EPlaneModel::XY) {
    // Without the margin, because the work on a wall reaches down to the ground.
    originPos_.y = floorPos_.y - (covered.y + kMargin) / 2;
    Log("startZ:", originPos_.y);
  }
}

JudgeInteractionUseCell::JudgeInteractionUseCell(Vec3 pos, Vec3 size, int rows, int columns,
                                                 EPlaneModel model, bool noUVScale)
    : model_(model), floorPos_(pos) {
  const Vec2 sides = SidesOf(size);
  Log("floorWidth:", sides.x, " floorHeight:", sides.y);
  Lay(sides * Stretch(sides, !noUVScale && !IsPolishing()) - kMargin, rows, columns);
}

JudgeInteractionUseCell::JudgeInteractionUseCell(const SceneObject* floor, float interval, EPlaneModel model)
    : model_(model), floorPos_(floor->Position()) {
  const Vec2 sides = SidesOf(SizeOf(floor));
  // Rounding down gives fewer, larger cells: a side of 5 with an interval of 2 gets 2 cells of
  // 2.5. No margin is taken off here.
  Lay(sides, FloorToInt(sides.y / interval), FloorToInt(sides.x / interval));
  // Must follow Lay, which sets this member too. The count check in SetOriginMaskTexturePos then
  // skips the empty set.
  _dic_OriginNotInteracted = {};
}

void JudgeInteractionUseCell::Lay(Vec2 sides, int rows, int columns) {
  // With at least one row and column, the division for cell_ can't be by zero and GetArrayPos has
  // a valid range to clamp to.
  _row = std::max(rows, 1);
  _column = std::max(columns, 1);
  originPos_ = SidesOf(floorPos_) - sides / 2.f;
  cell_ = sides / Vec2(_column, _row);
  m_data.resize(CellTotalCount());
  // The three sets start out alike and then part: Mark always takes cells from open_, takes them
  // from _dic_NotInteracted only on request, and leaves _dic_OriginNotInteracted alone.
  open_ = _dic_NotInteracted = _dic_OriginNotInteracted = CellSet(_row, _column);
}

GridCell JudgeInteractionUseCell::GetArrayPos(Vec3& pos) const {
  pos = ProjectOntoSurface(pos);
  const Vec2 cells = (SidesOf(pos) - originPos_) / cell_;
  // Clamping maps a position beyond the surface to a cell at the edge, so the result can always
  // index m_data.
  return {std::clamp(ToInt(cells.y), 0, _row - 1), std::clamp(ToInt(cells.x), 0, _column - 1)};
}

CellWindow JudgeInteractionUseCell::Around(GridCell centre, int rows, int columns) const {
  return {{std::max(centre.row - rows, 0), std::max(centre.column - columns, 0)},
          {std::min(centre.row + rows, _row - 1), std::min(centre.column + columns, _column - 1)}};
}

CellWindow JudgeInteractionUseCell::ProjectAndReach(Vec3& pos, float alongRows, float alongColumns) const {
  const auto cells = [](float reach, float cell, int max) {
    // A reach of 1 over cells of 0.25 gives 4 + 1 = 5 cells each way; the extra one allows for
    // `pos` lying off its cell's corner. A negative reach gives -1, from which Around builds a
    // window whose low end lies above its high end, so it holds no cell.
    return reach < 0 ? -1 : std::clamp(ToInt(reach / cell), 0, max) + 1;
  };
  return Around(GetArrayPos(pos), cells(alongRows, cell_.y, _row), cells(alongColumns, cell_.x, _column));
}

// Visits open cells only, so a cell that is done keeps its first owner and isn't counted twice.
// markedCells_ is refilled on each call and describes the latest marking alone.
template <class Inside>
void JudgeInteractionUseCell::Mark(const CellWindow& window, int owner, PickList pickList, Inside inside) {
  markedCells_.clear();
  open_.ForEach(window, [&](GridCell cell) {
    if (!inside(cell)) return;
    JudgeInteractionData& data = m_data[cell.row * _column + cell.column];
    data.isInteracted = true;
    data.belongIndex = owner;
    // Removes the cell that ForEach is just visiting, so CellSet must allow that during the walk.
    open_.Remove(cell);
    if (pickList == PickList::Remove) _dic_NotInteracted.Remove(cell);
    markedCells_.push_back(cell);
  });
  if (!markedCells_.empty()) AddBelongCount(owner, static_cast<int>(markedCells_.size()));
}

std::span<const Vec3> JudgeInteractionUseCell::MarkedCorners() {
  markedCorners_.clear();
  for (const GridCell cell : markedCells_) markedCorners_.push_back(GetWorldPos(cell));
  return markedCorners_;
}

void JudgeInteractionUseCell::AddBelongCount(int belong, int count) {
  belongCellDir_[belong] += count;
  if (belong != kNoOwner) interactedCount_ += count;
}

std::span<const Vec3> JudgeInteractionUseCell::SetInteracted(Vec3 pos, float radius, int belongIndex) {
  SetInteracted2(pos, radius, belongIndex);
  return MarkedCorners();
}

std::span<const GridCell> JudgeInteractionUseCell::SetInteracted2(Vec3 pos, float radius, int belongIndex) {
  const CellWindow window = ProjectAndReach(pos, radius, radius);
  // `pos` is already projected here. The distance is to the cell's lower corner, not its middle:
  // with a radius of 1, a cell whose corner is 0.9 away is marked whole.
  Mark(window, belongIndex, PickList::Remove,
       [&](GridCell cell) { return Distance(GetWorldPos(cell), pos) <= radius; });
  return markedCells_;
}

void JudgeInteractionUseCell::SetInteracted(Vec3 centerPos, float radius, Vec3 scale, float angle,
                                            int belongIndex) {
  const CellWindow window = ProjectAndReach(centerPos, radius, radius);
  const Quat turn = Euler(0, angle, 0);
  const Vec2 axes = SidesOf(scale);
  Mark(window, belongIndex, PickList::Remove, [&](GridCell cell) {
    // Turns the cell's offset instead of the ellipse, then adds the squared shares of the half
    // axes. With half axes 2 and 1, a turned offset of (1, 0.5) gives 0.25 + 0.25 and is inside;
    // (2, 0.5) gives 1.25 and is outside.
    const Vec2 offset = SidesOf(turn * (GetWorldPos(cell) - centerPos));
    const Vec2 shares = offset * offset / (axes * axes);
    return shares.x + shares.y <= 1;
  });
}

void JudgeInteractionUseCell::SetInteracted(Vec3 startPos, Vec3 endPos, float radius, int belongIndex) {
  const Vec3 direction = Normalise(endPos - startPos);
  const float step = radius * 4 / 5;
  const float length = Distance(startPos, endPos);
  // Circles sit 0.8 radii apart, and the one at endPos closes the line: with radius 1 and length 2
  // they are at 0, 0.8 and 2. The last gap is at most two steps, or 1.6 radii, so even those two
  // overlap. Testing `step` prevents an endless loop when the radius is 0.
  for (int dab = 0; step > 0 && step * (dab + 1) < length; ++dab) {
    SetInteracted2(startPos + direction * (step * dab), radius, belongIndex);
  }
  SetInteracted2(endPos, radius, belongIndex);
}

std::span<const Vec3> JudgeInteractionUseCell::SetInteractedBySideLength(Vec3 pos, float sideLength,
                                                                         float rotateAngle) {
  return SetInteractedBySideLength(pos, Vec2(sideLength), rotateAngle);
}

std::span<const Vec3> JudgeInteractionUseCell::SetInteractedBySideLength(Vec3 pos, Vec2 sideLength,
                                                                         float rotateAngle) {
  SetInteractedBySideLength2(pos, sideLength, rotateAngle);
  return MarkedCorners();
}

std::span<const GridCell> JudgeInteractionUseCell::SetInteractedBySideLength2(Vec3 pos, Vec2 sideLength,
                                                                              float rotateAngle) {
  const CellWindow window = ProjectAndReach(pos, 2 * sideLength.x, 2 * sideLength.y);
  const TurnedRectangle rectangle(pos, sideLength, rotateAngle);
  Mark(window, 0, PickList::Remove, [&](GridCell cell) { return rectangle.Contains(GetWorldPos(cell)); });
  return markedCells_;
}

void JudgeInteractionUseCell::SetInteracted(Vec3 pos, Vec3 direction, float radius, float angle,
                                            int belongIndex) {
  const CellWindow window = ProjectAndReach(pos, radius, radius);
  // Half the angle lies on either side of `direction`. The cells leave open_ but stay in
  // _dic_NotInteracted, so SetCellHasSkillBuff can still choose them.
  Mark(window, belongIndex, PickList::Keep, [&](GridCell cell) {
    const Vec3 offset = GetWorldPos(cell) - pos;
    return Length(offset) <= radius && Angle(direction, Normalise(offset)) <= angle / 2;
  });
}

void JudgeInteractionUseCell::SetInteracted(Vec3 pos, Vec2 rect, int belongIndex) {
  const Vec3 half = (model_ == EPlaneModel::XZ ? Vec3(rect.x, 0, rect.y) : Vec3(rect, 0)) / 2.f;
  Vec3 min = pos - half, max = pos + half;
  const GridCell centre = GetArrayPos(pos), low = GetArrayPos(min), high = GetArrayPos(max);
  // Rings grow from the centre until clipping to `low` and `high` stops them. With the centre in
  // row 5 and a rectangle over rows 2 to 8, they span rows 4 to 6, 3 to 7 and 2 to 8. The first
  // ring is clipped only to the grid, so it can reach beyond a very small rectangle.
  CellWindow ring = Around(centre, 1, 1);
  for (int k = 2;; ++k) {
    MarkBorder(ring, belongIndex);
    const CellWindow next{{std::max(centre.row - k, low.row), std::max(centre.column - k, low.column)},
                          {std::min(centre.row + k, high.row), std::min(centre.column + k, high.column)}};
    if (next == ring) return;
    ring = next;
  }
}

void JudgeInteractionUseCell::MarkBorder(const CellWindow& ring, int owner) {
  Mark(ring, owner, PickList::Keep, [&](GridCell cell) { return ring.HasOnBorder(cell); });
}

void JudgeInteractionUseCell::SetAllInteracted() {
  // Owner 0 gets just the cells that are still open; those done earlier keep their owners.
  Mark(WholeGrid(), 0, PickList::Keep, [](GridCell) { return true; });
}

void JudgeInteractionUseCell::SetOriginMaskTexturePos(GridCell cell) {
  if (cell.row < 0 || cell.row >= _row || cell.column < 0 || cell.column >= _column) return;
  JudgeInteractionData& data = m_data[cell.row * _column + cell.column];
  data.isInteracted = true;
  data.belongIndex = kNoOwner;
  open_.Remove(cell);
  _dic_NotInteracted.Remove(cell);
  if (_dic_OriginNotInteracted.Count() > 0) _dic_OriginNotInteracted.Remove(cell);
  AddBelongCount(kNoOwner, 1);
}

void JudgeInteractionUseCell::SetCellHasSkillBuff(int count) {
  PickDistinct(count, _dic_NotInteracted.Count(), [&](int index) {
    const GridCell cell = _dic_NotInteracted.At(index);
    m_data[cell.row * _column + cell.column].hasSkillBuff = true;
  });
}

float JudgeInteractionUseCell::GetBelongPercent(int belong) const {
  return ShareOf(GetBelongCount(belong), CellTotalCount());
}

float JudgeInteractionUseCell::GetBelongPercent_NotInteracted(int belong) const {
  // The divisor is what SetNotInteractedCellCount last stored and is 0 before that, so the count
  // must be set first.
  return ShareOf(GetBelongCount(belong), cellCountNotInteracted_);
}

bool JudgeInteractionUseCell::IsAllInteracted() {
  if (isAllInteracted_) return true;
  const bool noneOpen = open_.Count() == 0;
  // In a dinosaur park, the grid also counts as done once the cutting is complete, even if cells are open.
  const BaseStepClass* step = PlayManager::instance ? PlayManager::instance->currentStepClass.Get() : nullptr;
  // The stored result is never taken back. With progressPart1 at 0.6 and 3 cells open in a park,
  // this call stores true but returns false, and the next one returns true at the top.
  isAllInteracted_ =
      noneOpen || (*SpecLevelHandle::s_canEnter && step && step->progressPart1 >= kCuttingComplete);
  return noneOpen;
}

void JudgeInteractionUseCell::DrawDebug() const {
  using engine::DebugDraw;
  const Vec3 lift = model_ == EPlaneModel::XZ ? kUp : kZero;
  for (int row = 0; row < _row; ++row) {
    for (int column = 0; column < _column; ++column) {
      const Vec3 place = GetWorldPos(row, column) + lift;
      if (IsInteracted(row, column)) {
        DebugDraw::Box(place, kDebugCellSize, DebugDraw::kBlue);
      } else {
        DebugDraw::WireBox(place, kDebugCellSize, DebugDraw::kRed);
      }
      if (Data(row, column).hasSkillBuff) DebugDraw::WireBox(place, kOne, DebugDraw::kYellow);
    }
  }
}

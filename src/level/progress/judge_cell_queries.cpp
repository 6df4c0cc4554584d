// Queries for the remaining work on a cell grid.
#include "engine/painting/paint_brush.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_shapes.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"

namespace {

constexpr float kFirstSearchReach = 0.5f;
constexpr float kWayPointSpacing = 1;
constexpr int kMaxTries = 500;
constexpr float kWallDistance = 0.8f;
constexpr int kSweepDegrees = 10;

bool IsAmong(Vec3 corner, std::span<const Vec3> corners) {
  return std::ranges::find(corners, corner) != corners.end();
}

// Where a role works: at its own position or, while it steers the pool cleaner, at the cleaner's head.
const SceneObject* WorkPoint(const Src_BaseRoleControl* role) {
  const engine::PaintBrush* head =
      role->isOutControll() ? role->roleToolsField->paintToolPool.Get() : nullptr;
  return head ? head->Object() : role->Object();
}

}  // namespace

bool JudgeInteractionUseCell::IsInteracted(Vec3 pos) const { return !open_.Contains(GetArrayPos(pos)); }

bool JudgeInteractionUseCell::IsPointInteracted(Vec3 pos) const {
  return _dic_NotInteracted.Contains(GetArrayPos(pos));
}

bool JudgeInteractionUseCell::IsNotInteractedByRadius(Vec3 pos, float radius) const {
  const CellWindow window = ProjectAndReach(pos, radius, radius);
  return open_.Any(window, [&](GridCell cell) { return Distance(GetWorldPos(cell), pos) <= radius; });
}

bool JudgeInteractionUseCell::IsNotInteractedBySideLength(Vec3 pos, float sideLength,
                                                          float rotateAngle) const {
  const CellWindow window = ProjectAndReach(pos, 2 * sideLength, 2 * sideLength);
  const TurnedRectangle square(pos, Vec2(sideLength), rotateAngle);
  return open_.Any(window, [&](GridCell cell) { return square.Contains(GetWorldPos(cell)); });
}

std::optional<Vec3> JudgeInteractionUseCell::ClosestIn(const CellWindow& window, Vec3 pos,
                                                       SkippedCorners dic) const {
  std::optional<Vec3> closest;
  float least = INFINITY;
  open_.ForEach(window, [&](GridCell cell) {
    const Vec3 corner = GetWorldPos(cell);
    const float distance = Distance(corner, pos);
    if (distance >= least || IsAmong(corner, dic)) return;
    least = distance;
    closest = corner;
  });
  return closest;
}

Vec3 JudgeInteractionUseCell::GetClosestPos(Vec3 pos, SkippedCorners dic) const {
  // Searches small windows first, because some work is usually near. A cell found within a window's reach is
  // closer than any cell outside that window.
  for (float reach = kFirstSearchReach;; reach *= 2) {
    const CellWindow window = ProjectAndReach(pos, reach, reach);
    const std::optional<Vec3> closest = ClosestIn(window, pos, dic);
    if (window == WholeGrid() || std::isinf(reach)) return closest.value_or(kZero);
    if (closest && Distance(*closest, pos) <= reach) return *closest;
  }
}

Vec3 JudgeInteractionUseCell::GetClosestPos_New(Vec3 pos, SkippedCorners dic, int radius) const {
  const CellWindow window = ProjectAndReach(pos, radius, radius);
  const Vec3 closest = ClosestIn(window, pos, dic).value_or(kZero);
  // A cell at the world's origin is replaced as well, because callers take zero to mean that there is no
  // cell.
  const bool fallsBack = engine::SamePosition(closest, kZero) && _dic_NotInteracted.Count() > 0;
  return fallsBack ? CloseDontHasNotInteractedPosHandle(dic) : closest;
}

std::span<const Vec3> JudgeInteractionUseCell::GetClosestPos_Path(Vec3 pos, SkippedCorners dic) const {
  pos = ProjectOntoSurface(pos);
  byDistance_.clear();
  open_.ForEach(WholeGrid(), [&](GridCell cell) {
    const Vec3 corner = GetWorldPos(cell);
    if (!IsAmong(corner, dic))
      byDistance_.emplace_back(Distance(corner, pos), cell.row * _column + cell.column);
  });

  // Each way point is the farthest open cell within a certain distance, which grows by kWayPointSpacing each
  // time. The loop ends when no open cell is further away.
  size_t count = 0;
  for (ptrdiff_t beyond = 0; count < wayPoints_.size(); ++count) {
    const float threshold = kWayPointSpacing * (count + 1);
    beyond = std::max(
        beyond + 1, std::ranges::count_if(byDistance_, [&](auto& cell) { return cell.first <= threshold; }));
    if (beyond >= std::ssize(byDistance_)) break;
    const auto last = byDistance_.begin() + beyond - 1;
    std::ranges::nth_element(byDistance_, last);
    wayPoints_[count] = GetWorldPos(last->second / _column, last->second % _column);
  }
  if (count == 0 && _dic_NotInteracted.Count() > 0)
    wayPoints_[count++] = CloseDontHasNotInteractedPosHandle(dic);
  return {wayPoints_.data(), count};
}

Vec3 JudgeInteractionUseCell::CloseDontHasNotInteractedPosHandle(SkippedCorners dic) const {
  Vec3 corner{};
  for (int attempt = 0; attempt < kMaxTries; ++attempt) {
    corner = RandomCornerOf(_dic_NotInteracted);
    if (_dic_NotInteracted.Count() == 1 || !IsAmong(corner, dic)) return corner;
  }
  Log("PreventNum over 500");
  return corner;
}

Vec3 JudgeInteractionUseCell::RandomCornerOf(const CellSet& cells) const {
  return cells.Count() == 0 ? kZero : GetWorldPos(cells.At(Random::Range(0, cells.Count())));
}

Vec3 JudgeInteractionUseCell::RandomNotInteractivePos() const { return RandomCornerOf(_dic_NotInteracted); }

Vec3 JudgeInteractionUseCell::RandomOriginNotInteractivePos() const {
  return RandomCornerOf(_dic_OriginNotInteracted);
}

std::optional<GridCell> JudgeInteractionUseCell::FirstOnBorder(const CellWindow& ring) const {
  const int width = std::max(ring.last.column - ring.first.column, 1);
  for (int row = ring.first.row; row <= ring.last.row; ++row) {
    const int step = row == ring.first.row || row == ring.last.row ? 1 : width;
    for (int column = ring.first.column; column <= ring.last.column; column += step) {
      if (open_.Contains({row, column})) return GridCell{row, column};
    }
  }
  return {};
}

// Searches square rings around the centre, from the second one outwards, until a ring can't grow any more.
std::optional<GridCell> JudgeInteractionUseCell::FirstBeyond(CellWindow ring, GridCell centre) const {
  for (int k = 2;; ++k) {
    const CellWindow next = Around(centre, k, k);
    if (next == ring) return {};
    ring = next;
    if (const std::optional<GridCell> found = FirstOnBorder(ring)) return found;
  }
}

GridCell JudgeInteractionUseCell::GetNearestUnInteractedCell(Vec3 pos) const {
  const GridCell centre = GetArrayPos(pos);
  const CellWindow ring = Around(centre, 1, 1);
  const std::optional<GridCell> found = FirstOnBorder(ring);
  return found ? *found : FirstBeyond(ring, centre).value_or(constNoneVer2);
}

Vec3 JudgeInteractionUseCell::GetNearestUnInteractedPos(Vec3 pos) const {
  const GridCell centre = GetArrayPos(pos);
  // Searches the three columns around the centre first, but only where they meet the grid's edge.
  std::optional<GridCell> found;
  open_.Any(Around(centre, _row, 1), [&](GridCell cell) {
    if (WholeGrid().HasOnBorder(cell)) found = cell;
    return found.has_value();
  });
  if (!found) found = FirstBeyond(WholeGrid(), centre);
  return found ? GetWorldPos(*found) : pos;
}

// How likely a cell is picked: it gets one chance for each square ring around the centre that passes through
// it, from the second ring on. Rings stop growing at the grid's edge, so edge cells get many chances and
// attract workers. Cells in the three nearest columns get another chance if they are kWallDistance from a
// wall.
int JudgeInteractionUseCell::Chances(GridCell cell, GridCell centre) const {
  const int ring = std::max(std::abs(cell.row - centre.row), std::abs(cell.column - centre.column));
  int chances = ring >= 2;
  if (WholeGrid().HasOnBorder(cell)) {
    const int lastRing =
        std::max({2, centre.row, _row - 1 - centre.row, centre.column, _column - 1 - centre.column});
    chances = lastRing - std::max(ring, 2) + 2;  // the last ring counts twice
  }
  if (std::abs(cell.column - centre.column) <= 1) {
    const GridCell inset{ToInt(kWallDistance / cell_.x), ToInt(kWallDistance / cell_.y)};
    const CellWindow line{inset, {_row - 1 - inset.row, _column - 1 - inset.column}};
    chances += cell.row >= line.first.row && cell.row <= line.last.row && line.HasOnBorder(cell);
  }
  return chances;
}

// Counts the chances of all cells that fit, then goes through them again up to the one picked.
template <class Fits>
std::optional<GridCell> JudgeInteractionUseCell::PickRandom(GridCell centre, Fits fits) const {
  const auto any = [&](auto visit) {
    if (!isAllInteracted_) return open_.Any(WholeGrid(), visit);
    for (int index = 0; index < CellTotalCount(); ++index) {
      if (visit(GridCell{index / _column, index % _column})) return true;
    }
    return false;
  };
  int left = 0;
  any([&](GridCell cell) {
    if (fits(cell)) left += Chances(cell, centre);
    return false;
  });
  if (left == 0) return {};

  left = Random::Range(0, left);
  GridCell drawn;
  any([&](GridCell cell) {
    drawn = cell;
    if (fits(cell)) left -= Chances(cell, centre);
    return left < 0;
  });
  return drawn;
}

GridCell JudgeInteractionUseCell::GetRandomRangeUnInteractedCell(Vec3 pos, Vec3 direction, float angle,
                                                                 bool useList2, float distance) const {
  const GridCell centre = GetArrayPos(pos);
  const Cone cone(pos, direction, angle * 0.5f);
  const std::optional<GridCell> ahead =
      PickRandom(centre, [&](GridCell cell) { return cone.Contains(GetWorldPos(cell)); });
  if (ahead || !useList2) return ahead.value_or(constNoneVer2);
  const std::optional<GridCell> anywhere = PickRandom(centre, [](GridCell) { return true; });
  return anywhere ? *anywhere : GridCell{Random::Range(0, _row), Random::Range(0, _column)};
}

GridCell JudgeInteractionUseCell::GetRandomRangeUnInteractedCell(const Src_BaseRoleControl* role,
                                                                 std::span<const Ref<Src_PlayerControl>> list,
                                                                 int angle, float distance) const {
  const Vec3 here = WorkPoint(role)->Position(), forward = WorkPoint(role)->Forward();
  for (int turn = 0; turn < 360 && !isAllInteracted_; turn += kSweepDegrees) {
    const Vec3 direction = Euler(0, turn, 0) * forward;
    const Cone cone(here, direction, angle / 2);
    const bool isTaken = std::ranges::any_of(list, [&](const Src_PlayerControl* mate) {
      return mate && mate != role && (mate->IsInRoom() || mate->isOutControll()) &&
             cone.Contains(WorkPoint(mate)->Position()) &&
             Distance(mate->Object()->Position(), here) <= distance;
    });
    if (isTaken) continue;
    const GridCell cell =
        GetRandomRangeUnInteractedCell(here, direction, angle, /*useList2=*/false, distance);
    if (cell != constNoneVer2) return cell;
  }
  return GetRandomRangeUnInteractedCell(here, forward, angle, /*useList2=*/true, distance);
}

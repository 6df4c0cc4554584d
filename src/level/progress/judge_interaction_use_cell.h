#pragma once

#include <span>

#include "framework/engine_names.h"
#include "level/progress/cell_set.h"

class Src_BaseRoleControl;
class Src_PlayerControl;

struct JudgeInteractionData {
  bool isInteracted = false;
  int belongIndex = -1;  // the ID of the role that has done the cell
  bool hasSkillBuff = false;
};

enum class EPlaneModel {
  XZ,  // horizontal; rows are counted along z
  XY,  // vertical; rows are counted along y
};

// Divides one surface into cells along the world's axes, and records which are done. A done cell stays done.
// A cell's position is its lower corner. Positions passed in are first projected onto the surface.
class JudgeInteractionUseCell {
 public:
  using SkippedCorners = std::span<const Vec3>;  // the corners of cells that the caller could not reach

  static constexpr int kNoOwner = -1;  // for cells that are not done or not part of the work
  static constexpr GridCell constNoneVer2{-1, -1};

  // Covers the square around the surface, as the surface's paint masks do. It covers only the surface itself
  // in three cases: if `noUVScale` is set; in a dinosaur park; on a day of polishing, unless the surface is
  // grass. Despite its name, `noUVScale` must be set if the surface's material has the keyword UVSCALE.
  JudgeInteractionUseCell(const SceneObject* floor, int rows, int columns, EPlaneModel model, bool noUVScale,
                          bool isGrassObj);
  JudgeInteractionUseCell(Vec3 pos, Vec3 size, int rows, int columns, EPlaneModel model, bool noUVScale);
  // Its cells have sides of about `interval`.
  JudgeInteractionUseCell(const SceneObject* floor, float interval, EPlaneModel model);

  int row() const { return _row; }
  int column() const { return _column; }
  EPlaneModel Model() const { return model_; }
  Vec2 CellSize() const { return cell_; }
  const JudgeInteractionData& Data(int row, int column) const { return m_data[row * _column + column]; }

  Vec3 ProjectOntoSurface(Vec3 pos) const {
    return model_ == EPlaneModel::XZ ? Vec3(pos.x, floorPos_.y, pos.z) : Vec3(pos.x, pos.y, floorPos_.z);
  }
  GridCell GetArrayPos(Vec3& pos) const;  // projects `pos` onto the surface; returns the nearest cell
  Vec3 GetWorldPos(int row, int column) const {
    const float x = originPos_.x + cell_.x * column, along = originPos_.y + cell_.y * row;
    return model_ == EPlaneModel::XZ ? Vec3(x, floorPos_.y, along) : Vec3(x, along, floorPos_.z);
  }
  Vec3 GetWorldPos(GridCell cell) const { return GetWorldPos(cell.row, cell.column); }

  void DrawDebug() const;  // done cells blue, open ones red, those that contain a skill yellow

  // Marking. The returned spans list the newly marked cells, row by row, until the next marking.

  std::span<const Vec3> SetInteracted(Vec3 pos, float radius, int belongIndex);
  std::span<const GridCell> SetInteracted2(Vec3 pos, float radius, int belongIndex);
  // An ellipse with the half axes `scale`. `radius` must be at least as long as either.
  void SetInteracted(Vec3 centerPos, float radius, Vec3 scale, float angle, int belongIndex);
  void SetInteracted(Vec3 startPos, Vec3 endPos, float radius, int belongIndex);  // circles along a line
  // A turned rectangle. Its cells get owner 0.
  std::span<const Vec3> SetInteractedBySideLength(Vec3 pos, float sideLength, float rotateAngle);
  std::span<const Vec3> SetInteractedBySideLength(Vec3 pos, Vec2 sideLength, float rotateAngle);
  std::span<const GridCell> SetInteractedBySideLength2(Vec3 pos, Vec2 sideLength, float rotateAngle);
  // Cells marked by these three can still be picked at random.
  void SetInteracted(Vec3 pos, Vec3 direction, float radius, float angle, int belongIndex);  // a sector
  // A rectangle. The cell of `pos` is only marked if it is at the edge of the rectangle or of the grid.
  void SetInteracted(Vec3 pos, Vec2 rect, int belongIndex);
  void SetAllInteracted();
  void SetOriginMaskTexturePos(GridCell cell);  // removes a cell from the work; ignores one outside the grid
  void SetCellHasSkillBuff(int count);

  // Counts

  int CellTotalCount() const { return _row * _column; }
  int InteractedCount() const { return interactedCount_; }  // doesn't count cells excluded from the work
  int GetBelongCount(int belong) const { return belongCellDir_.Get(belong); }
  float GetBelongPercent(int belong) const;
  float GetBelongPercent_NotInteracted(int belong) const;
  int GetTotalWaitInteractedCountNotBelong(int belong) const {
    return CellTotalCount() - GetBelongCount(belong);
  }
  void SetNotInteractedCellCount(int value) { cellCountNotInteracted_ = value; }
  // In a dinosaur park, this returns true once the cutting is done, even if cells are still open. In that
  // case, the first call after the cutting still returns false.
  bool IsAllInteracted();
  bool isAllInteracted() const { return isAllInteracted_; }  // updated by IsAllInteracted

  // Queries for the remaining work. They don't change the grid.

  // The cell must be inside the grid.
  bool IsInteracted(int row, int column) const { return !open_.Contains({row, column}); }
  bool IsInteracted(Vec3 pos) const;
  bool IsPointInteracted(Vec3 pos) const;  // despite its name: whether the cell can be picked at random
  bool IsNotInteractedByRadius(Vec3 pos, float radius) const;
  bool IsNotInteractedBySideLength(Vec3 pos, float sideLength, float rotateAngle) const;

  // These positions are zero if there is no cell to choose.
  Vec3 GetClosestPos(Vec3 pos, SkippedCorners dic = {}) const;
  Vec3 GetClosestPos_New(Vec3 pos, SkippedCorners dic, int radius) const;  // a random one if none is near
  Vec3 RandomNotInteractivePos() const;
  Vec3 RandomOriginNotInteractivePos() const;  // any cell of the work, done or not
  // Up to two way points, about one and two units away, or else one random cell. Valid until the next call.
  std::span<const Vec3> GetClosestPos_Path(Vec3 pos, SkippedCorners dic = {}) const;

  // Searches in square rings around the cell of `pos`. Skips that cell unless it is at the grid's edge.
  GridCell GetNearestUnInteractedCell(Vec3 pos) const;
  Vec3 GetNearestUnInteractedPos(Vec3 pos) const;  // prefers the grid's edge; `pos` if no cell is open

  // A random cell in the cone ahead that isn't done yet. With `useList2`, it falls back to any such cell on
  // the grid, and then to any cell.
  GridCell GetRandomRangeUnInteractedCell(Vec3 pos, Vec3 direction, float angle, bool useList2,
                                          float distance) const;
  // Searches ahead first, then turns step by step through a full circle. Skips directions in which another
  // role of `list` is within `distance`. If that finds nothing, it calls the overload above with `useList2`.
  GridCell GetRandomRangeUnInteractedCell(const Src_BaseRoleControl* role,
                                          std::span<const Ref<Src_PlayerControl>> list, int angle,
                                          float distance) const;

 private:
  enum class PickList { Remove, Keep };  // whether marked cells are removed from `_dic_NotInteracted`

  Vec2 SidesOf(Vec3 size) const { return {size.x, model_ == EPlaneModel::XZ ? size.z : size.y}; }
  void Lay(Vec2 sides, int rows, int columns);
  CellWindow WholeGrid() const { return {{0, 0}, {_row - 1, _column - 1}}; }
  CellWindow Around(GridCell centre, int rows, int columns) const;
  CellWindow ProjectAndReach(Vec3& pos, float alongRows, float alongColumns) const;

  template <class Inside>
  void Mark(const CellWindow& window, int owner, PickList pickList, Inside inside);
  void MarkBorder(const CellWindow& ring, int owner);
  std::span<const Vec3> MarkedCorners();
  void AddBelongCount(int belong, int count);

  std::optional<Vec3> ClosestIn(const CellWindow& window, Vec3 pos, SkippedCorners dic) const;
  Vec3 CloseDontHasNotInteractedPosHandle(SkippedCorners dic) const;
  Vec3 RandomCornerOf(const CellSet& cells) const;
  std::optional<GridCell> FirstOnBorder(const CellWindow& ring) const;
  std::optional<GridCell> FirstBeyond(CellWindow ring, GridCell centre) const;
  int Chances(GridCell cell, GridCell centre) const;
  template <class Fits>
  std::optional<GridCell> PickRandom(GridCell centre, Fits fits) const;

  EPlaneModel model_;
  Vec3 floorPos_;
  Vec2 originPos_{};  // the lower edges of column 0 and of row 0
  Vec2 cell_{};       // the width of a column and the depth of a row
  int _row = 0, _column = 0;

  std::vector<JudgeInteractionData> m_data;
  CellSet open_;                     // not done
  CellSet _dic_NotInteracted;        // cells that can be picked at random
  CellSet _dic_OriginNotInteracted;  // all cells of the work, done or not
  OrderedMap<int, int> belongCellDir_;
  int interactedCount_ = 0;
  int cellCountNotInteracted_ = 0;
  bool isAllInteracted_ = false;

  std::vector<GridCell> markedCells_;
  std::vector<Vec3> markedCorners_;
  mutable std::vector<std::pair<float, int>> byDistance_;  // distance and index; a member to reuse its memory
  mutable std::array<Vec3, 2> wayPoints_{};
};

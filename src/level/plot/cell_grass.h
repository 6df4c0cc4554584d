// On devices that can't draw a lawn's tufts, the grass consists of single objects, one on every few cells of
// a grid.
#pragma once

#include "framework/engine_names.h"

class JudgeInteractionUseCell;

class GrassObjGrid {
 public:
  GrassObjGrid() = default;
  GrassObjGrid(int rows, int columns) : rows_(rows), columns_(columns), cells_(rows * columns) {}

  SceneObject* At(int row, int column) const {  // null on most cells, and outside the grid
    const bool inside = row >= 0 && row < rows_ && column >= 0 && column < columns_;
    return inside ? cells_[row * columns_ + column].Get() : nullptr;
  }
  void Set(int row, int column, SceneObject* grass) { cells_.at(row * columns_ + column) = grass; }

 private:
  int rows_ = 0, columns_ = 0;
  std::vector<Ref<SceneObject>> cells_;
};

// The grass for one kind of work, such as mowing.
struct CellGrass {
  Ref<SceneObject> parent;  // all blades are below it
  bool grows = false;       // true: blades are hidden until watered; false: shown until cut
  std::vector<std::shared_ptr<JudgeInteractionUseCell>> judgeInteractionUseCells;  // one, or one per shrub
  GrassObjGrid grassObjs;
  std::vector<GrassObjGrid> bushGrassObjs;  // one per shrub
};

#pragma once

#include "framework/engine_names.h"

class BackCarrierManager;
class Src_BaseRoleControl;

// The turf that a worker has lifted but not thrown into the can yet. It is shown as pieces on the worker's
// back, and decides when the BackCarrierManager is full. This component is on the worker's object.
class TurfBag : public Component {
 public:
  void Init(Src_BaseRoleControl* worker, int lawnCells);
  void Fill(int cells);
  void Empty();
  void BagGrassRollFlyToGarbage(SceneObject* can);  // throws copies of the visible pieces, one by one

  int Cells() const { return cells_; }
  float bagPercent() const { return ShareOf(cells_, lawnCells_); }  // the share of the lawn, 0 to 1
  bool isBagFull() const;

  void OnFrame() override { BagGrassRollAppearHandle(); }  // the capacity may change at any time

 private:
  float FullMark() const;
  void BagGrassRollAppearHandle();
  Routine IEnum_BagGrassRollFlyToGarbage(Ref<SceneObject> can, int count);

  Ref<Src_BaseRoleControl> role;
  Ref<BackCarrierManager> carrier_;
  Ref<SceneObject> bagGrassRollContainerTs;
  int cells_ = 0;
  int lawnCells_ = 0;
};

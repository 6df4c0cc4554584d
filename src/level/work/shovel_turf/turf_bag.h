#pragma once

#include "framework/engine_names.h"

class BackCarrierManager;
class Src_BaseRoleControl;

// What a worker has lifted since his last throw. It shows as pieces on his back, and makes his carrier full.
// On the worker's object.
class TurfBag : public Component {
 public:
  void Init(Src_BaseRoleControl* worker, int lawnCells);
  void Fill(int cells);
  void Empty();
  void BagGrassRollFlyToGarbage(SceneObject* can);  // copies of the pieces that show now, one by one

  int Cells() const { return cells_; }
  float bagPercent() const { return ShareOf(cells_, lawnCells_); }  // of the lawn, 0 to 1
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

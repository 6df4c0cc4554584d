#pragma once

#include "level/work/surface/painting_step.h"

namespace engine {
class PaintBrush;
}

// Work that is measured by the area it covers (cement, pool).
class AreaStep : public PaintingStep {
 public:
  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  float GetProgress() override;
  void GameSuccess() override;  // calls CleanItems

  // For one big stroke. It is the caller's to destroy.
  engine::PaintBrush* AddBrushLike(const engine::PaintBrush& model) const;

 protected:
  void AddSurface(const SceneObject* plane, int rows, int columns);    // before Init
  void PayForProgress();                                               // in every frame
  void PaintEverything(const engine::PaintBrush& model, Vec3 middle);  // once the wave is through

 private:
  float secondsUnpaid_ = 0;
};

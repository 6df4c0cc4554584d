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

  // Adds a brush for one big stroke. The caller destroys it.
  engine::PaintBrush* AddBrushLike(const engine::PaintBrush& model) const;

 protected:
  void AddSurface(const SceneObject* plane, int rows, int columns);  // call it before Init
  void PayForProgress();                                             // call it in every frame
  // Paints all surfaces with one huge stroke. If there is a WorkWave, this happens at its end.
  void PaintEverything(const engine::PaintBrush& model, Vec3 middle);

 private:
  float secondsUnpaid_ = 0;
};

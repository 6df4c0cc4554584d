#pragma once

#include "framework/engine_names.h"

namespace engine {
class Paintable;
}

// Measures progress as the painted share of masks, in whole percent. Near the goal it adds some progress
// every second, so that nobody has to hunt for the last texels. No step uses it, because counting all texels
// is slower than a grid.
class Src_PaintCounter : public Component {
 public:
  std::vector<Ref<engine::Paintable>> counters;  // if empty, everything that can be painted
  int decimalPlaces = 0;

  float progress() const { return m_curProgress; }
  void Init();
  void SetProgress(bool isAlpha);  // with `isAlpha`, erased texels count, otherwise painted ones
  void SelfFixedUpdate(float curProgress, float targetProgress, bool onRoom);

  static void Describe(Type<Src_PaintCounter>& type);

 private:
  float m_curProgress = 0;
  float obstaclePercent = 0;  // the progress at the start
  float m_addProgress = 0;
  float targetAutoNum = 0;   // once this share of the goal is done, progress is added
  float percentAutoNum = 0;  // how much is added every second
  int64_t totalCountPixel = 0;
  float dt = 0;
};

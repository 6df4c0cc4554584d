#pragma once

#include "framework/engine_names.h"

namespace engine {
class Paintable;
}

// Progress by the painted share of masks, in whole percent. Near the goal it tops itself up every second, so
// that nobody hunts for the last texels. It counts every texel anew: work that has a grid asks that instead.
class Src_PaintCounter : public Component {
 public:
  std::vector<Ref<engine::Paintable>> counters;  // none: all that can be painted
  int decimalPlaces = 0;

  float progress() const { return m_curProgress; }
  void Init();
  void SetProgress(bool isAlpha);  // with `isAlpha` what is erased counts, else what is covered
  void SelfFixedUpdate(float curProgress, float targetProgress, bool onRoom);

  static void Describe(Type<Src_PaintCounter>& type);

 private:
  float m_curProgress = 0;
  float obstaclePercent = 0;  // what was covered from the start
  float m_addProgress = 0;
  float targetAutoNum = 0;   // the share of the goal from which it tops up
  float percentAutoNum = 0;  // a second
  int64_t totalCountPixel = 0;
  float dt = 0;
};

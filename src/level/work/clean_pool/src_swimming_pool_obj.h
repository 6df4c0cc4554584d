#pragma once

#include "framework/engine_names.h"

// The parts of a pool room.
class Src_SwimmingPoolObj : public Component {
 public:
  Ref<SceneObject> floor;  // a plane of 10 x 10, scaled to the pool
  Ref<SceneObject> pool_dirtyPlane, pool_cleanPlane;
  Ref<SceneObject> front, back, left, right;
  Ref<SceneObject> trigger_tips;

  static void Describe(Type<Src_SwimmingPoolObj>& type);
};

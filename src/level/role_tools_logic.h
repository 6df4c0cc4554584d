#pragma once

#include "framework/engine_names.h"

// A role's set of tools.
class RoleToolsLogic : public Component {
 public:
  void ScaleBag(float scaleRatio);  // of its size in the template

  Ref<SceneObject> backGroup;
  Vec3 backGroupScale = kOne;
};

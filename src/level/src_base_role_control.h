#pragma once

#include "framework/engine_names.h"

class IKAnimatorController;
class RoleToolsData;
class RoleToolsLogic;

// The base of all who work in a level.
class Src_BaseRoleControl : public Component {
 public:
  float moveSpeed = 1;
  float aniSpeed = 1;
  float capacity = 65;
  float strength = 1;

  Ref<RoleToolsLogic> roleToolsLogic;
  Ref<RoleToolsData> roleToolsData;
  Ref<IKAnimatorController> playerMoveAndAnimatorController;
};

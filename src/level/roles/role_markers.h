#pragma once

#include "level/roles/src_base_role_control.h"

// Added to a roll of turf. Only the worker who cut the roll may collect it.
class ShovelOwner : public Component {
 public:
  ShovelOwner* SetRole(Src_BaseRoleControl* cutter) {
    role = cutter;
    return this;
  }

  Ref<Src_BaseRoleControl> role;
};

// Marks the dust that a role kicks up.
class Src_RoleDust : public Component {};

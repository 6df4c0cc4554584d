#pragma once

#include "level/roles/src_base_role_control.h"

// On a roll of turf: only the worker who cut it may collect it.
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

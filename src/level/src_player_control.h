#pragma once

#include "level/src_base_role_control.h"

// The role that the player steers.
class Src_PlayerControl : public Src_BaseRoleControl {};

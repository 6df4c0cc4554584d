#pragma once

#include "level/work/trim_hedge/fsm.h"

class Src_BaseRoleControl;
class Src_RoleCutGrassWall;

// The states of one worker's hedge cutter. It is in the worker's hands, then goes up to the hedge, cuts, and
// comes back down. The player must then step away, or use a skill, before it can go up again.
class CutGrassWallFSM : public Fsm {
 public:
  CutGrassWallFSM(Src_BaseRoleControl* role, Src_RoleCutGrassWall* cutter);
};

#pragma once

#include "level/work/trim_hedge/fsm.h"

class Src_BaseRoleControl;
class Src_RoleCutGrassWall;

// The cycle of one worker's hedge cutter: in the hands, going up, on the hedge, coming down, stepping away.
class CutGrassWallFSM : public Fsm {
 public:
  CutGrassWallFSM(Src_BaseRoleControl* role, Src_RoleCutGrassWall* cutter);
};

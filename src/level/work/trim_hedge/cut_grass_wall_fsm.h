#pragma once

#include "level/work/trim_hedge/fsm.h"

class Src_BaseRoleControl;
class Src_RoleCutGrassWall;

// Takes one worker's hedge cutter round and round: in the hands, up, on the hedge, down, stepping away.
class CutGrassWallFSM : public Fsm {
 public:
  CutGrassWallFSM(Src_BaseRoleControl* role, Src_RoleCutGrassWall* cutter);
};

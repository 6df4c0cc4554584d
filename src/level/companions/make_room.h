#pragma once

class Src_PlayerControl;

// Companions don't collide with anybody. Once a physics step, each steps aside from whom he has come too
// near.
void MakeRoom(Src_PlayerControl& companion);

// The kinds of work that can be played. tests/play/every_kind_test.cpp tests each row, and the benchmark
// LevelFrame measures it.
#pragma once

#include <ostream>

#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"

struct PlayedKind {
  const char* name;  // used in the names of its tests and pictures
  int day;           // the first day of this kind in the shipped table
  int largestDay;    // played with all companions, and benchmarked; usually the largest day of this kind
  bool dogsHelp;
  // The moment when an interruption would do most harm. If null: when the first wages arrive and goods are in
  // the air.
  bool (*isWorstMoment)(BaseStepClass& step) = nullptr;
};

inline const PlayedKind kPlayedKinds[] = {
    {"mow_lawn", 1, 27, true},
    {"shovel_turf", 9, 25, true},
    {"grow_lawn", 10, 26, true},
    {"trim_shrubs", 4, 4, true},
    {"trim_hedge", 7, 19, true,
     [](BaseStepClass& step) { return step.progress > 0.1f && step.player->isOutControll(); }},
    {"collect_garbage", 2, 17, false},
    {"break_ground", 5, 21, true},
    {"lay_tiles", 6, 22, true},
    // A slot is claimed, and its box is in the air.
    {"place_furniture", 3, 28, true,
     [](BaseStepClass& step) { return step.guideStateDic.Get(EGuideState::FirstWork); }},
    // The debris of the first blow is in the air.
    {"smash_furniture", 13, 29, true, [](BaseStepClass& step) { return !step.WaitCollectedItems.empty(); }},
    {"clear_old_floor", 14, 30, true},
    {"polish", 8, 23, true},
    {"pour_cement", 15, 31, true},
    // The cleaning head is on its way into the water.
    {"clean_pool", 16, 32, true, [](BaseStepClass& step) { return step.player->isOutControll(); }},
};

inline std::ostream& operator<<(std::ostream& out, const PlayedKind& kind) { return out << kind.name; }

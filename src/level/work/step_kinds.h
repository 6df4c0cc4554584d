#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

class BaseStepClass;
class Src_LevelNode;
class Src_PlayerControl;

// How a kind of work is played.
struct StepKind {
  // Work in rooms has stations (the can before the door, a refill pad) that InitConfTools puts up. Some
  // steps need them in Init, others must run Init first.
  // Some work is done in the rooms, stations first, where the plot has any, and else in the garden.
  enum class Place { Garden, RoomsWithStationsFirst, RoomsWithStationsLast, RoomsIfAny };

  static const StepKind* Find(EnumGameStepType type);  // none for a kind without work

  bool WorksInRooms(bool plotHasRooms) const {
    return place == Place::RoomsIfAny ? plotHasRooms : place != Place::Garden;
  }
  void Begin(BaseStepClass& step, Src_LevelNode* room, Src_PlayerControl* player) const;  // its whole set-up

  EnumGameStepType type;
  const engine::ComponentClass& stepClass;  // derives from BaseStepClass
  Place place;
};

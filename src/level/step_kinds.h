#pragma once

#include "framework/engine_names.h"
#include "state/enums.h"

// How a kind of work is played.
struct StepKind {
  // Work in rooms has stations (the can before the door, a refill pad) that InitConfTools puts up. Some
  // steps need them in Init, others must run Init first.
  enum class Place { Garden, RoomsWithStationsFirst, RoomsWithStationsLast };

  static const StepKind* Find(EnumGameStepType type);  // none for a kind without work

  EnumGameStepType type;
  const engine::ComponentClass& stepClass;  // derives from BaseStepClass
  Place place;
};

#pragma once

#include <span>

#include "level/plot/level_config.h"
#include "state/tables/enums.h"

class BaseStepClass;
class HouseGeneractor;
class Src_LevelNode;
class Src_PlayerControl;

// How a kind of work is played.
struct StepKind {
  // Work in rooms has stations (the can before the door, a refill pad) that InitConfTools puts up. Some
  // steps need them in Init, others must run Init first.
  // Some work is done in the rooms, stations first, where the plot has any, and else in the garden.
  enum class Place { Garden, RoomsWithStationsFirst, RoomsWithStationsLast, RoomsIfAny };

  static std::span<const StepKind> All();              // in the order in which the garden is built
  static const StepKind* Find(EnumGameStepType type);  // may be none

  bool WorksInRooms(bool plotHasRooms) const {
    return place == Place::RoomsIfAny ? plotHasRooms : place != Place::Garden;
  }
  void Begin(BaseStepClass& step, Src_LevelNode* room, Src_PlayerControl* player) const;  // its whole set-up

  EnumGameStepType type;
  const engine::ComponentClass* stepClass;  // derives from BaseStepClass; none for a kind without work
  Place place = Place::Garden;
  std::shared_ptr<Template> LevelConfig::* container = nullptr;  // of a garden with such work

  void (HouseGeneractor::*fillHouse)(int house) = nullptr;  // as the plot is built for this day's work
  // See BaseStepClass.
  void (*furnish)(HouseGeneractor& builder, SceneObject* container) = nullptr;
  void (*showDone)(SceneObject* container) = nullptr;
  void (*showWaiting)(SceneObject* container) = nullptr;
};

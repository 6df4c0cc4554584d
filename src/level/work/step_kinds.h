#pragma once

#include <span>

#include "level/plot/level_config.h"
#include "state/tables/enums.h"

class BaseStepClass;
class HouseGeneractor;
class Src_LevelNode;
class Src_PlayerControl;

// Describes one kind of work, and how to start it.
struct StepKind {
  // Work in rooms has stations (the can outside the door, a refill pad), which InitConfTools sets up. Some
  // steps need them in Init, others must run Init first. RoomsIfAny is like RoomsWithStationsFirst if the
  // plot has rooms, and like Garden if not.
  enum class Place { Garden, RoomsWithStationsFirst, RoomsWithStationsLast, RoomsIfAny };

  static std::span<const StepKind> All();              // in the order in which the garden is built
  static const StepKind* Find(EnumGameStepType type);  // may be null

  bool WorksInRooms(bool plotHasRooms) const {
    return place == Place::RoomsIfAny ? plotHasRooms : place != Place::Garden;
  }
  // Sets up the step, its stations and its tools.
  void Begin(BaseStepClass& step, Src_LevelNode* room, Src_PlayerControl* player) const;

  EnumGameStepType type;
  const engine::ComponentClass* stepClass;  // derives from BaseStepClass; null for a kind without work
  Place place = Place::Garden;
  std::shared_ptr<Template> LevelConfig::* container = nullptr;  // the garden's container for this work

  void (HouseGeneractor::*fillHouse)(int house) = nullptr;  // adds the tiles or furniture of today's work
  // The step class's Furnish, ShowDone and ShowWaiting; see BaseStepClass.
  void (*furnish)(HouseGeneractor& builder, SceneObject* container) = nullptr;
  void (*showDone)(SceneObject* container) = nullptr;
  void (*showWaiting)(SceneObject* container) = nullptr;
};

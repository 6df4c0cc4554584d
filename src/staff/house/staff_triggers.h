#pragma once

#include <vector>

#include "framework/engine_names.h"

namespace engine {
class BoxCollider;
}

// The space above a piece of a room's floor. It detects the colliders on direct children of the player. While
// he touches several rooms, the one that he entered first counts.
class StaffRoomTrigger : public Component {
 public:
  static void InitStaticData() { roomTriggerIdList->clear(); }
  void Init(int roomId) { _roomId = roomId; }

  void OnTriggerEnter(Collider* other) override;
  void OnTriggerExit(Collider* other) override;
  void OnDestroy() override { InitStaticData(); }
  void OnDebugGui() override;

 private:
  static void TellHub();

  static inline PerRun<std::vector<int>> roomTriggerIdList;
  int _roomId = 0;
};

// Keeps furniture passable for a moment after it appears or is bought, and then until nobody stands in it.
class StaffFurnitureTrigger : public Component {
 public:
  float passableSeconds = 1;

  void LetPass();  // for `passableSeconds` from now on
  void TryClose();

  void OnStart() override;
  void OnEnable() override { LetPass(); }
  void OnDisable() override { _triggerCount = 0; }  // a hidden object gets no exit events
  void OnTriggerEnter(Collider* other) override;
  void OnTriggerExit(Collider* other) override;

 private:
  Routine aaa();

  Ref<engine::BoxCollider> _collider;
  RoutineHandle passing_;  // while it runs, the furniture stays passable even if nobody is in it
  int _triggerCount = 0;
};

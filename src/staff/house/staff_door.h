#pragma once

#include <string>

#include "framework/engine_names.h"

namespace engine {
class Animator;
class NavObstacle;
}  // namespace engine

class StaffDoor;

enum class EDoorType { Push, Pull };
DESCRIBED_ENUM(EDoorType, Push, Pull)

enum class EDoorStatus { Close, OutOpen, InnerOpen };

// The area on one side of a door. It counts the colliders inside it.
class StaffDoorTrigger : public Component {
 public:
  void Init(StaffDoor* door);
  int TriggerCount() const { return _triggerCount; }

  void OnTriggerEnter(Collider* other) override;
  void OnTriggerExit(Collider* other) override;

 private:
  int _triggerCount = 0;
  Ref<StaffDoor> _door;
};

// Opens when somebody comes near, and closes when nobody is left. While open, its leaf blocks paths.
class StaffDoor : public Component {
 public:
  EDoorType doorType = EDoorType::Push;
  Ref<StaffDoorTrigger> _innerTrigger, _outTrigger;

  EDoorStatus Status() const { return _doorStatus; }
  void ForceOpenDoor(bool isOutToIn);  // stays open until somebody has come and gone
  void RefreshStatus();
  void RefreshAni(EDoorStatus status);
  void PlayAni(std::string_view name);

  static void Describe(Type<StaffDoor>& type);
  void OnWake() override;
  void OnEnable() override;

 private:
  EDoorStatus WantedStatus() const;
  void BlockPaths(bool block);

  Ref<engine::Animator> _ani;
  EDoorStatus _doorStatus = EDoorStatus::Close;
  Ref<engine::NavObstacle> _navObstacle;
  RoutineHandle _routine;
  int outOpenCount = 0, innerOpenCount = 0;
  std::string lastAniName;
};

#pragma once

#include "framework/engine_names.h"

class Src_BaseRoleControl;

// A worker's pool cleaner: a rod, and a head that is lowered into the pool on a rope. While the head is off
// the rod, it is a child of the worker's pool brush. This component is on the worker's object.
class PoolCleaner : public Component {
 public:
  void Init(Src_BaseRoleControl* worker, const Bounds& poolFloor);

  Routine Lower(Vec3 target);  // the worker turns to the pool meanwhile
  Routine Raise();
  void Stow();      // puts the head back on the rod at once
  void SeatHead();  // attaches the head to the brush; also needed when an upgrade has replaced the head

  // Call these in a physics step. The pool's walls stop the head.
  void Drive(Vec3 velocity);
  void DriveTo(Vec3 place, float speed);

  Vec3 HeadPlace() const;
  float Yaw() const;  // the direction from the worker to the head
  void ShowLight(float roomInTank);
  std::string_view LightColour() const { return light_; }

  void OnLateFrame() override;

 private:
  void AddToolTrigger();
  SceneObject& Brush() const;
  Vec3 Anchor() const;
  Vec3 RestPlace() const;
  void PlaceHead(Vec3 place);

  Ref<Src_BaseRoleControl> role_;
  Ref<SceneObject> headTrigger_;  // a child of the worker, who therefore gets its trigger events
  Bounds reach_;                  // where the head's centre can be
  std::string_view light_ = "green";
};

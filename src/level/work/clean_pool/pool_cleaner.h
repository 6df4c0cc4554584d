#pragma once

#include "framework/engine_names.h"

class Src_BaseRoleControl;

// The machine in a worker's hands: a head that goes into the pool on a rope. Away from the rod it rides on
// his pool brush. On the worker's object.
class PoolCleaner : public Component {
 public:
  void Init(Src_BaseRoleControl* worker, const Bounds& poolFloor);

  Routine Lower(Vec3 target);  // he turns to the pool meanwhile
  Routine Raise();
  void Stow();      // at once
  void SeatHead();  // on the brush; again for the head of a new rank

  // In a physics step. The pool's walls stop it.
  void Drive(Vec3 velocity);
  void DriveTo(Vec3 place, float speed);

  Vec3 HeadPlace() const;
  float Yaw() const;  // from the worker to the head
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
  Ref<SceneObject> headTrigger_;  // the worker's own child, so what it touches he has entered
  Bounds reach_;                  // of the head's middle
  std::string_view light_ = "green";
};

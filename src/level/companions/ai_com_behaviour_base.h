#pragma once

#include <memory>

#include "framework/engine_names.h"

class Src_PlayerControl;
class StaffAIBase;
struct OpenParams_Common;

// The base class of the checks and jobs that Com_AI chooses from. They are components of the role's object.
class AICom_BehaviourBase : public Component {
 public:
  bool need = false;  // set by a check while the role has to go somewhere

  void OnWake() override;
  void OnDestroy() override { LetGo(); }

 protected:
  static constexpr float kArrivalDistance = 0.1f;

  StaffAIBase* Planner() const;
  Vec3 RolePosition() const { return Object()->Position(); }
  float GroundDistanceTo(Vec3 place) const { return Length(Flat(place - RolePosition())); }
  bool HasArrivedAt(Vec3 place) const;  // also true at the walkable point nearest to `place`

  // Keeps the role from walking until LetGo is called. A behaviour that is destroyed calls it itself.
  void HoldStill();
  void LetGo();

  Ref<Src_PlayerControl> role;
  std::shared_ptr<OpenParams_Common> op_common;

 private:
  bool isHolding_ = false;
};

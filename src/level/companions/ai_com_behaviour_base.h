#pragma once

#include <memory>

#include "framework/engine_names.h"

class Src_PlayerControl;
class StaffAIBase;
struct OpenParams_Common;

// The base of the checks and works that Com_AI chooses among. They sit on the role's object.
class AICom_BehaviourBase : public Component {
 public:
  bool need = false;  // of a check: it wants the role now

  void OnWake() override;
  void OnDestroy() override { LetGo(); }

 protected:
  static constexpr float kArrivalDistance = 0.1f;

  StaffAIBase* Planner() const;
  Vec3 RolePosition() const { return Object()->Position(); }
  float GroundDistanceTo(Vec3 place) const { return Length(Flat(place - RolePosition())); }
  bool HasArrivedAt(Vec3 place) const;  // or as near as the walkable ground lets him

  // Stops the role's planner. A behaviour that ends meanwhile lets go, or the role would stand for ever.
  void HoldStill();
  void LetGo();

  Ref<Src_PlayerControl> role;
  std::shared_ptr<OpenParams_Common> op_common;

 private:
  bool isHolding_ = false;
};

/*
 * Gives the checks and jobs their role, a test for arrival, and a way to keep the role from
 * walking that is undone when the behaviour is destroyed.
 */
#include "level/companions/ai_com_behaviour_base.h"

#include "characters/staff_ai_base.h"
#include "engine/navigation/nav_agent.h"
#include "level/open_params_common.h"
#include "level/roles/src_player_control.h"

void AICom_BehaviourBase::OnWake() {
  role = Get<Src_PlayerControl>();
  op_common = OpenParams_Common::Cached();
}

StaffAIBase* AICom_BehaviourBase::Planner() const { return &*role->AIController; }

bool AICom_BehaviourBase::HasArrivedAt(Vec3 place) const {
  if (GroundDistanceTo(place) <= kArrivalDistance) return true;
  const std::optional<Vec3> nearest = Planner()->Agent()->NearestPoint(place);
  return nearest && GroundDistanceTo(*nearest) <= kArrivalDistance;
}

void AICom_BehaviourBase::HoldStill() {
  isHolding_ = true;
  Planner()->StopMove();
}

void AICom_BehaviourBase::LetGo() {
  // OnDestroy ends up here too. Without this test, a behaviour that never held the role would
  // start it walking after something else had stopped it.
  if (!isHolding_) return;
  isHolding_ = false;
  if (role && role->AIController) Planner()->StartMove();
}

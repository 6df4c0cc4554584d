#include "level/companions/ai_com_behaviour_base.h"

#include "characters/elbow_room.h"
#include "characters/staff_ai_base.h"
#include "engine/navigation/nav_agent.h"
#include "level/open_params_common.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"

void AICom_BehaviourBase::OnWake() {
  role = Get<Src_PlayerControl>();
  op_common = OpenParams_Common::Cached();
}

StaffAIBase* AICom_BehaviourBase::Planner() const { return &*role->AIController; }

bool AICom_BehaviourBase::HasArrivedAt(Vec3 place) const {
  if (GroundDistanceTo(place) <= kArrivalDistance || WaitsBesideCompanionAt(place)) return true;
  const std::optional<Vec3> nearest = Planner()->Agent()->NearestPoint(place);
  return nearest && GroundDistanceTo(*nearest) <= kArrivalDistance;
}

bool AICom_BehaviourBase::WaitsBesideCompanionAt(Vec3 place) const {
  return std::ranges::any_of(PlayManager::instance->player->listEmployee, [&](const auto& other) {
    if (!other || other == role) return false;
    const Vec3 theirs = other->Object()->Position();
    return Length(Flat(theirs - place)) < ElbowRoom::kBody &&
           GroundDistanceTo(theirs) <= ElbowRoom::kBody + kArrivalDistance;
  });
}

// To the left or right of him: a station's ring lies before its place, so there one is still inside.
Vec3 AICom_BehaviourBase::PlaceAt(Vec3 station) const {
  const SceneObject* player = PlayManager::instance->player->Object();
  const Vec3 his = Flat(player->Position() - station);
  if (player == Object() || Length(his) >= ElbowRoom::kAtStation) return station;
  const float aside = std::sqrt(ElbowRoom::kAtStation * ElbowRoom::kAtStation - his.z * his.z);
  const float side = std::abs(his.x) < kArrivalDistance ? station.x - RolePosition().x : his.x;
  return station + kRight * (his.x - std::copysign(aside, side));
}

void AICom_BehaviourBase::HoldStill() {
  isHolding_ = true;
  Planner()->StopMove();
}

void AICom_BehaviourBase::LetGo() {
  if (std::exchange(isHolding_, false) && role && role->AIController) Planner()->StartMove();
}

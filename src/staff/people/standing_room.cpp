#include "staff/people/standing_room.h"

#include "characters/elbow_room.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/people/staff_role_logic.h"

namespace {
constexpr float kMomentSeconds = 0.1f;
}  // namespace

bool StandingRoom::IsMissing(const SceneObject* body) {
  const StaffManager& hub = *StaffManager::Instance();
  const auto standsIn = [&](const Component* other) {
    return other && other->Object() != body &&
           Length(Flat(other->Object()->Position() - body->Position())) < ElbowRoom::kBody;
  };
  const bool isPet = hub.petCtr && hub.petCtr->Object() == body;
  const bool isMissing = standsIn(hub.roleLogic.Get()) || (isPet && standsIn(hub.friendCtr.Get()));
  seconds_ = isMissing ? seconds_ + Time::Frame() : 0;
  return seconds_ > kMomentSeconds;
}

// On the way that both have they would go on inside each other.
Vec3 StandingRoom::WayAside(const SceneObject* body) {
  const StaffRoleLogic& player = *StaffManager::Instance()->roleLogic;
  const Vec3 way = Flat(body->Position() - player.Object()->Position());
  if (Length(way) >= ElbowRoom::kBody || player.aniCtr()->AniState() != ERoleAniStatus::Move) return kZero;
  const Vec3 side = player.Object()->Right();
  return glm::dot(way, side) < 0 ? -side : side;
}

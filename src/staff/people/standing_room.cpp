#include "staff/people/standing_room.h"

#include "characters/elbow_room.h"
#include "staff/house/staff_manager.h"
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

/*
 * Measures how close the player is to a given body, and keeps a total in `seconds_` that falls to
 * 0 once they are apart.
 */
#include "staff/people/elbow_room.h"

#include "staff/house/staff_manager.h"
#include "staff/people/staff_role_logic.h"

namespace {
constexpr float kBodyWidth = 0.45f;
constexpr float kMomentSeconds = 0.5f;
}  // namespace

bool ElbowRoom::IsMissing(const SceneObject* body) {
  const Vec3 player = StaffManager::Instance()->roleLogic->Object()->Position();
  // Flat drops the height, so only the ground distance counts.
  const bool isMissing = Length(Flat(player - body->Position())) < kBodyWidth;
  seconds_ = isMissing ? seconds_ + Time::Frame() : 0;
  return seconds_ > kMomentSeconds;
}

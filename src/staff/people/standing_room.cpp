#include "staff/people/standing_room.h"

#include "characters/elbow_room.h"
#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/people/staff_role_logic.h"

namespace {
constexpr float kMomentSeconds = 0.1f;
constexpr float kCrossingSeconds = 0.3f;  // so long is the way through him for who crosses his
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

void StandingRoom::Steer(StaffAIBase& planner, StaffMoveController* mover) {
  const Vec3 aside = WayAside(mover->Object());
  if (aside == kZero)
    planner.Steer(mover);
  else
    mover->SetDirection(aside, 1);
}

// On the way that both have they would go on inside each other. Who only crosses his way keeps to his own,
// and who steps aside does so until there is room: else he would zigzag.
Vec3 StandingRoom::WayAside(const SceneObject* body) {
  const StaffRoleLogic& player = *StaffManager::Instance()->roleLogic;
  const Vec3 way = Flat(body->Position() - player.Object()->Position());
  const bool walks = player.aniCtr()->AniState() == ERoleAniStatus::Move;
  sameWaySeconds_ = walks && Length(way) < ElbowRoom::kBody ? sameWaySeconds_ + Time::Frame() : 0;
  if (!walks || Length(way) >= ElbowRoom::kInPicture) return aside_ = kZero;
  if (aside_ == kZero && sameWaySeconds_ > kCrossingSeconds) {
    const Vec3 side = player.Object()->Right();
    aside_ = glm::dot(way, side) < 0 ? -side : side;
  }
  return aside_;
}

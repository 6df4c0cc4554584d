#include "characters/elbow_room.h"

#include "engine/assets/describe.h"
#include "engine/navigation/navigation.h"
#include "engine/scene/active_list.h"
#include "engine/scene/drawn_place.h"

namespace {
constexpr float kOutSpeed = 4, kBackSpeed = 1;
constexpr float kSpeedPerMetre = 20;  // speed per metre left to the goal, so that people slow down near it
constexpr float kFarthest = 0.9f;
constexpr float kAcceleration = 30;  // smooths the measured speed of people who don't move in physics steps
constexpr float kRestingPace = 0.2f, kPassingPace = 1.5f;
constexpr float kSidestep = 0.9f;     // 1: exactly sideways; 0: straight away from the other person
constexpr float kFromBehind = -0.7f;  // below this cosine of `pass` and `forward`, the person is overtaken

using People = engine::ActiveList<ElbowRoom>;
}  // namespace

void ElbowRoom::Describe(Type<ElbowRoom>& type) {
  type.Fields<&ElbowRoom::centre, &ElbowRoom::width, &ElbowRoom::length, &ElbowRoom::yields>();
}
DESCRIBED(ElbowRoom);

void ElbowRoom::OnEnable() { People::Add(this); }

void ElbowRoom::OnDisable() {
  People::Remove(this);
  aside_ = kZero;
  engine::SetDrawnOffset(Object(), aside_);
}

// Most people only move in physics steps, so their speed is measured here.
void ElbowRoom::OnPhysicsStep() {
  const Vec3 step = Place() - lastPlace_;
  lastPlace_ = Place();
  pace_ = engine::MoveTowards(pace_, step / Time::StepSeconds(), kAcceleration * Time::StepSeconds());
}

void ElbowRoom::OnLateFrame() {
  if (Time::IsStopped()) return;
  if (!yields) {
    aside_ = Flat(engine::DrawnOffset(Object()));  // a pushed tool is drawn aside together with its holder
    return;
  }
  // People at rest stay where they are drawn; otherwise they would slide back without taking a step.
  Vec3 goal = IsAtRest() ? aside_ : engine::MoveTowards(aside_, kZero, kBackSpeed / kSpeedPerMetre);
  for (const ElbowRoom* other : People::All()) goal += PushOutOf(*other, goal);
  if (goal == aside_) return;
  goal = Reach(goal);
  const float speed = std::min(kOutSpeed, kSpeedPerMetre * Distance(aside_, goal));
  aside_ = engine::MoveTowards(aside_, goal, speed * Time::FrameSeconds());
  engine::SetDrawnOffset(Object(), aside_);
}

bool ElbowRoom::IsAtRest() const { return Length(pace_) < kRestingPace; }

// Limits `aside` to a length of kFarthest, and to positions where a person could walk.
Vec3 ElbowRoom::Reach(Vec3 aside) const {
  return engine::Navigation::MoveAlongSurface(Place(), engine::MoveTowards(kZero, aside, kFarthest));
}

float ElbowRoom::ShareOfWay(const ElbowRoom& other) const {
  if (other.Object()->IsWithin(Object())) return 0;
  if (!other.yields) return 1;
  if (IsAtRest() != other.IsAtRest()) return IsAtRest() ? 0 : 1;
  return 0.5f;
}

float ElbowRoom::HalfAlong(Vec3 direction) const {
  return std::lerp(width, length, std::abs(glm::dot(direction, Object()->Forward()))) / 2;
}

// Returns how far this person must step aside for `other`. The step is at right angles to the direction in
// which the two pass each other. If neither moves, the person steps sideways.
Vec3 ElbowRoom::PushOutOf(const ElbowRoom& other, Vec3 aside) const {
  const Vec3 gap = Place() + aside - other.Place() - other.aside_;
  const Vec3 between = Normalise(gap);
  const float room = HalfAlong(between) + other.HalfAlong(between);
  const float share = Length(gap) < room ? ShareOfWay(other) : 0;
  if (share == 0) return kZero;
  Vec3 pass = (pace_ - other.pace_) / std::max(Distance(pace_, other.pace_), kPassingPace);
  const Vec3 forward = Object()->Forward();
  // If this person is overtaken, `pass` points backwards, and adding `forward` would cancel it out.
  const bool isOvertaken = glm::dot(pass, forward) < kFromBehind * Length(pass);
  pass += forward * (isOvertaken ? -kSidestep : kSidestep) * (1 - Length(pass));
  Vec3 side = Normalise(gap - pass * glm::dot(gap, pass));
  if (side == kZero) side = Normalise(Object()->Right() + forward);
  const float across = glm::dot(gap, side);
  const float distance = std::sqrt(across * across - glm::dot(gap, gap) + room * room) - across;
  return side * distance * share;
}

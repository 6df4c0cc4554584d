/*
 * Moves agents along planned paths and keeps them apart. Each frame, OnFrame asks AdvancePath for
 * the next corner, replanning when that is due, and Walk turns the agent and takes one step
 * towards it; KeepApart then undoes overlaps, for agents that stand still too. Agents find each
 * other through the shared `walkers` list, and one agent's frame may move another agent. Position
 * changes go through MoveBy, which gives the pen the last word.
 */
#include "engine/navigation/walking_agent.h"

#include "engine/assets/describe.h"
#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr float kReplanSeconds = 0.5f;  // how often it plans a new path: it may be nudged off the old one
constexpr float kCornerReach = 0.08f;
constexpr float kLookAhead = 0.45f;
constexpr float kFenceLookAhead = 0.2f;
constexpr float kClearance = 0.03f;  // between agents that pass each other
constexpr int kDirections = 40;
// Weight of the way the agent faces when it picks a detour. If it faces 45 degrees left of a
// blocked heading, that direction scores 0.71 + 0.6 = 1.31, and its mirror image on the right only
// 0.71.
constexpr float kStubbornness = 0.6f;
constexpr float kMinProgress = 0.05f;
constexpr int kMaxStalls = 3;
constexpr float kStrangerRadius = 0.14f;
constexpr float kGoldenAngle = 137.5f;

// Holds raw pointers to the enabled agents, so OnDisable must take an agent out before it is
// destroyed. An agent finds itself here too, which is why the loops skip `this`.
PerRun<std::vector<WalkingAgent*>> walkers;

}  // namespace

void WalkingAgent::Describe(Type<WalkingAgent>& type) {
  type.Extends<NavAgent>();
  type.Fields<&WalkingAgent::avoidancePriority>();
}

void WalkingAgent::OnEnable() { walkers->push_back(this); }
void WalkingAgent::OnDisable() { std::erase(*walkers, this); }

void WalkingAgent::SetDestination(Vec3 point) {
  // Zero makes the next frame plan at once. With an infinite shortest way the first plan counts as
  // progress, which also resets stalls left over from an earlier destination.
  destination_ = ClampToPen(point);
  untilReplan_ = 0;
  shortestWay_ = INFINITY;
}

void WalkingAgent::OnFrame() {
  if (const std::optional<Vec3> corner = AdvancePath()) {
    Walk(*corner);
  } else {
    Stop();
    MoveBy(kZero);  // moves out of anything that has been built where it stands
  }
  KeepApart();
}

std::optional<Vec3> WalkingAgent::AdvancePath() {
  if (!destination_) return std::nullopt;
  untilReplan_ -= Time::FrameSeconds();
  if (untilReplan_ <= 0 && !Replan()) return std::nullopt;
  // Compares with the clamped corner, because the agent could never reach one that lies outside
  // its pen.
  for (; corner_ < path_.corners.size(); ++corner_) {
    const Vec3 corner = ClampToPen(path_.corners[corner_]);
    if (Length(Flat(corner - Object()->Position())) > kCornerReach) return corner;
  }
  return std::nullopt;
}

bool WalkingAgent::Replan() {
  untilReplan_ = kReplanSeconds;
  corner_ = 1;
  if (!FindPath(*destination_, path_)) return false;
  float length = 0;
  for (size_t i = 1; i < path_.corners.size(); ++i)
    length += Distance(path_.corners[i - 1], path_.corners[i]);
  // With a shortest way of 3.00, a plan of 2.97 is a stall, as it isn't below 2.95, yet 2.97
  // becomes the new mark. The third stall in a row ends the walk.
  stalls_ = length < shortestWay_ - kMinProgress ? 0 : stalls_ + 1;
  shortestWay_ = std::min(shortestWay_, length);
  return stalls_ < kMaxStalls;
}

// Returns the free direction nearest to `heading`. Favours the current direction, so that the agent doesn't
// keep turning back and forth.
Vec3 WalkingAgent::StepAround(Vec3 heading, float wayLeft) const {
  const float reach = std::min(kLookAhead, wayLeft);
  if (IsFree(heading, reach)) return heading;
  Vec3 best = heading;
  float bestFit = -INFINITY;
  // Tries directions 9 degrees apart. If none is free the heading stands, and IsBlocked decides
  // whether the agent waits.
  for (int index = 1; index < kDirections; ++index) {
    const Vec3 direction = Euler(0, 360.f * index / kDirections, 0) * heading;
    const float fit = glm::dot(direction, heading + Object()->Forward() * kStubbornness);
    if (fit <= bestFit || !IsFree(direction, reach)) continue;
    best = direction;
    bestFit = fit;
  }
  return best;
}

bool WalkingAgent::IsFree(Vec3 direction, float reach) const {
  const Vec3 here = Object()->Position();
  // With 0.1 of room before the fence, the probe at 0.2 is pulled back by 0.1, more than the
  // clearance, so the direction isn't free.
  const Vec3 soon = here + direction * std::min(reach, kFenceLookAhead);
  if (Distance(ClampToPen(soon), soon) > kClearance) return false;
  return std::ranges::none_of(*walkers, [&](const WalkingAgent* other) {
    const Vec3 to = Flat(other->Object()->Position() - here);
    // Measures from the nearest point of the stretch ahead; `direction` must have length 1. With
    // radii of 0.2, an agent 0.5 ahead and 0.3 aside is 0.30 from the end of a 0.45 reach, under
    // the 0.43 needed, so it blocks.
    const float ahead = std::min(glm::dot(to, direction), reach);
    return other != this && ahead > 0 && Length(to - direction * ahead) < radius + other->radius + kClearance;
  });
}

bool WalkingAgent::IsBlocked(Vec3 step) const {
  return std::ranges::any_of(*walkers, [&](const WalkingAgent* other) {
    const Vec3 to = Flat(other->Object()->Position() - Object()->Position());
    // Less important agents don't block, since KeepApart pushes them aside. Ignoring those behind
    // the step lets overlapping agents walk apart.
    return other != this && other->avoidancePriority <= avoidancePriority && glm::dot(to, step) > 0 &&
           Length(to - step) < radius + other->radius;
  });
}

// The agent slows down for a sharp turn, so it never moves sideways.
void WalkingAgent::Walk(Vec3 corner) {
  const Vec3 toCorner = Flat(corner - Object()->Position());
  const Vec3 heading = StepAround(Normalise(toCorner), Length(toCorner));
  Object()->SetRotation(
      RotateTowards(Object()->Rotation(), LookRotation(heading), angularSpeed * Time::FrameSeconds()));
  // Squared below: at 60 degrees off the speed falls to a quarter, and from 90 degrees on the
  // agent turns on the spot.
  const float aligned = Clamp01(glm::dot(Object()->Forward(), heading));
  const Vec3 step =
      Object()->Forward() * std::min(speed * aligned * aligned * Time::FrameSeconds(), Length(toCorner));
  if (!IsBlocked(step)) MoveBy(step);
}

void WalkingAgent::KeepApart() {
  if (givesWayTo) MoveBy(PushOutOf(givesWayTo->Position(), radius + kStrangerRadius));
  for (WalkingAgent* other : *walkers) {
    if (other == this) continue;
    const float clearance = radius + other->radius;
    const Vec3 out = PushOutOf(other->Object()->Position(), clearance);
    if (out == kZero) continue;
    // At equal priority and an overlap of 0.1, `other` backs off 0.05 and this agent takes the
    // remaining 0.05. A more important `other` stays put, and this agent moves the whole 0.1.
    if (other->avoidancePriority >= avoidancePriority)
      other->MoveBy(out * (other->avoidancePriority == avoidancePriority ? -0.5f : -1));
    MoveBy(PushOutOf(other->Object()->Position(), clearance));  // `other` may not have made enough room
  }
}

Vec3 WalkingAgent::PushOutOf(Vec3 centre, float clearance) const {
  const Vec3 away = Flat(Object()->Position() - centre);
  const float overlap = clearance - Length(away);
  if (overlap <= 0) return kZero;
  if (const Vec3 direction = Normalise(away); direction != kZero) return direction * overlap;
  // The angle depends on the index, so that two agents on one spot are pushed in different
  // directions.
  return Euler(0, kGoldenAngle * Object()->Index(), 0) * kForward * overlap;  // the agent is at `centre`
}

Vec3 WalkingAgent::ClampToPen(Vec3 point) const {
  if (!pen) return point;
  // A pen 4 wide leaves a radius of 0.3 a reach of 1.7 from the centre. In a pen narrower than the
  // body the reach is 0, which puts the agent in the middle.
  const Vec3 reach = glm::max(pen->Size() / 2.f - radius, 0.f);
  const Vec3 inside = glm::clamp(point, pen->Centre() - reach, pen->Centre() + reach);
  return {inside.x, point.y, inside.z};
}

void WalkingAgent::MoveBy(Vec3 offset) {
  const Vec3 wanted = ClampToPen(Object()->Position() + offset);
  // Clamps again, because the nearest point may lie outside the pen.
  Warp(ClampToPen(NearestPoint(wanted).value_or(wanted)));
}

}  // namespace engine

DESCRIBED(engine::WalkingAgent);

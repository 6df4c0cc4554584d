#include "level/roles/tool_bumper.h"

#include "characters/elbow_room.h"
#include "characters/staff_move_controller.h"
#include "characters/staff_touch_joystick.h"
#include "engine/assets/describe.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/physics.h"
#include "engine/scene/drawn_place.h"
#include "framework/tag_layer.h"
#include "level/plot/garden_names.h"
#include "level/roles/src_base_role_control.h"

namespace {
constexpr int kUsualTouches = 32;
constexpr float kFeelerRadius = 0.25f;
constexpr float kLongestMove = 0.12f;  // the most a pushed worker moves in a physics step, walking included
constexpr float kLongestJam = 0.2f;    // seconds; then the worker turns even if the tool doesn't fit
constexpr float kMaxOverlap = 0.05f;   // how far the tool may overlap an obstacle after being pushed away
constexpr float kLongestStep = 0.5f;   // if the tool moves further in a step, the worker was put elsewhere
// Probes between worker and tool. They are closer together than the thinnest fence is wide.
constexpr int kFenceFeelers = 10;

// The worker can turn to the left or to the right, and takes the cheaper turn. A turn costs its degrees, and
// more if something is in the tool's way.
constexpr float kDegreesBetweenProbes = 15;
constexpr float kCostOfOverlap = 100;  // for each metre by which the tool would overlap an obstacle
constexpr float kCostBehindFence = 150;
constexpr float kNearlyThere = 25;    // with fewer degrees left, the worker always takes the short way
constexpr float kSameDirection = 30;  // if the stick moves by more degrees, the worker chooses again
}  // namespace

void ToolBumper::Describe(Type<ToolBumper>& type) { type.Fields<&ToolBumper::centre, &ToolBumper::radius>(); }
DESCRIBED(ToolBumper);

void ToolBumper::OnStart() {
  worker_ = GetInParents<Src_BaseRoleControl>();
  found_.reserve(kUsualTouches);
  auto* room = Object()->GetOrAdd<ElbowRoom>();
  room->centre = centre;
  room->width = room->length = 2 * radius;
  room->yields = false;
}

void ToolBumper::OnPhysicsStep() {
  if (!worker_) return;
  if (worker_->isMoving() && !worker_->isOutControll()) {
    worker_->SetAreaUnderTool(AreaBelow());
    if (!worker_->IsPlannerOn()) Turn();
  } else {
    turn_ = 0;
  }
  Remember();
}

void ToolBumper::Remember() {
  lastBall_ = Ball();
  lastPlace_ = worker_->Object()->Position();
  lastRotation_ = worker_->Object()->Rotation();
}

Collider* ToolBumper::AreaBelow() {
  engine::Physics::OverlapSphere(Ball(), kFeelerRadius, found_);
  const auto found = std::ranges::find_if(
      found_, [](const Collider* other) { return other->Object()->name == garden::kAreaTrigger; });
  return found == found_.end() ? nullptr : *found;
}

// In this physics step, the worker has already turned a little towards the stick, the short way round. If the
// tool has more room on the long way, the worker turns that way instead. The choice is kept, or the
// worker could turn to and fro where neither way has room.
void ToolBumper::Turn() {
  if (Distance(Ball(), lastBall_) > kLongestStep) Remember();
  SceneObject* worker = worker_->Object();
  const Vec3 before = lastRotation_ * kForward, now = worker->Forward();
  Quat wanted = worker->Rotation();
  worker->SetRotation(lastRotation_);
  const engine::InterpolatedMove smoothed(worker);

  // Adds two angles, because a single one from `before` to `stick` could have the wrong sign if it is close
  // to 180 degrees: the worker would then turn back instead of going on.
  const Vec3 stick = StaffTouchJoystick::Direction3D();
  const float shortTurn = engine::SignedAngle(before, now, kUp) + engine::SignedAngle(now, stick, kUp);
  const float longTurn = shortTurn - std::copysign(360.f, shortTurn);
  const bool hasChosen =
      turn_ != 0 && std::abs(shortTurn) > kNearlyThere && engine::Angle(stick, chosenFor_) < kSameDirection;
  if (!hasChosen) chosenFor_ = stick;
  const auto isLongTurnBetter = [&] {
    const float cost = TrySwing(shortTurn).cost;
    return std::abs(longTurn) < cost && TrySwing(longTurn).cost < cost;
  };
  // A turn chosen earlier is the one whose angle is closer to `turn_`, the angle left in the last step.
  const bool takesLongTurn = hasChosen ? std::abs(shortTurn - turn_) > 180 : isLongTurnBetter();
  turn_ = takesLongTurn ? longTurn : shortTurn;
  if (takesLongTurn) wanted = lastRotation_ * glm::inverse(wanted) * lastRotation_;

  if (TrySwing(turn_).isFree) {
    worker->SetRotation(wanted);
    jammedSeconds_ = 0;
  } else {
    TurnWithBumps(wanted);
  }
}

// Checks the positions that the ball would pass if the worker turned on the spot.
ToolBumper::Swing ToolBumper::TrySwing(float degrees) {
  const Vec3 worker = worker_->Object()->Position();
  const Vec3 arm = Ball() - worker;
  FindObstacles({worker.x, Ball().y, worker.z}, Length(Flat(arm)) + radius);
  Swing swing{.cost = std::abs(degrees), .isFree = true};
  const int probes = std::max(1, engine::CeilToInt(std::abs(degrees) / kDegreesBetweenProbes));
  for (int i = 1; i <= probes; ++i) {
    const Vec3 ball = worker + engine::AngleAxis(degrees * ShareOf(i, probes), kUp) * arm;
    const float overlap = OverlapAt(ball);
    const bool isBehindFence = overlap == 0 && std::ranges::any_of(found_, [&](const Collider* other) {
                                 return IsBetween(*other, ball);
                               });
    swing.cost += isBehindFence ? kCostBehindFence : overlap * kCostOfOverlap;
    if (isBehindFence || (i == probes && overlap > 0)) swing.isFree = false;
  }
  return swing;
}

// Makes room for the tool, and undoes the turn if there is none. Otherwise the tool could swing over a fence.
// In a corner without any room, the worker turns all the same after a moment.
void ToolBumper::TurnWithBumps(Quat wanted) {
  Bump();
  lastBall_ = Ball();
  worker_->Object()->SetRotation(wanted);
  Bump();
  if (Overlap() <= kMaxOverlap) {
    jammedSeconds_ = 0;
    return;
  }
  if (wanted != lastRotation_ && jammedSeconds_ < kLongestJam) {
    worker_->Object()->SetRotation(lastRotation_);
    jammedSeconds_ += Time::StepSeconds();
  }
  HoldBack(Overlap());
}

void ToolBumper::Bump() {
  FindObstacles(Ball(), radius);
  for (const Collider* other : found_) {
    const Vec3 gap = Ball() - other->ClosestPoint(Ball());
    if (Length(gap) >= radius) continue;
    const Vec3 away = PushOut(*other);
    Push(away * (radius - glm::dot(gap, away)));
  }
}

// A tool can get stuck between two obstacles, such as a fence and a bench, each of which pushes it into the
// other. Then this pushes the worker back from the tool.
void ToolBumper::HoldBack(float overlap) {
  Push(Normalise(Flat(worker_->Object()->Position() - Ball())) * overlap);
}

void ToolBumper::Push(Vec3 offset) {
  const Vec3 place = worker_->Object()->Position();
  const Vec3 goal = engine::MoveTowards(lastPlace_, place + offset, kLongestMove);
  worker_->MoveCtr()->Controller()->Move(Flat(goal - place));
}

void ToolBumper::FindObstacles(Vec3 place, float reach) {
  engine::Physics::OverlapSphere(place, reach, found_);
  std::erase_if(found_, [this](const Collider* other) { return !Stops(*other); });
}

float ToolBumper::Overlap() {
  FindObstacles(Ball(), radius);
  return OverlapAt(Ball());
}

float ToolBumper::OverlapAt(Vec3 ball) const {
  float overlap = 0;
  for (const Collider* other : found_) {
    overlap = std::max(overlap, radius - Distance(ball, other->ClosestPoint(ball)));
  }
  return overlap;
}

// Pushes to the side of the obstacle on which the ball was last. Otherwise, turning the worker could push the
// tool through a fence.
Vec3 ToolBumper::PushOut(const Collider& other) const {
  const auto awayFrom = [&](Vec3 point) { return Normalise(Flat(point - other.ClosestPoint(point))); };
  const Vec3 side = awayFrom(lastBall_);
  if (side == kZero) return awayFrom(worker_->Object()->Position());
  // The tool got behind a fence and must not pull the worker along.
  return IsBetween(other, lastBall_) ? kZero : side;
}

bool ToolBumper::IsBetween(const Collider& other, Vec3 ball) const {
  const Vec3 worker = worker_->Object()->Position();
  for (int i = 1; i < kFenceFeelers; ++i) {
    const Vec3 feeler = Lerp(worker, ball, static_cast<float>(i) / kFenceFeelers);
    if (Flat(feeler) == Flat(other.ClosestPoint(feeler))) return true;
  }
  return false;
}

// Only permanent obstacles: no people, nothing that can be picked up, and nothing that the worker steps over.
// The ground doesn't count either, because a tool touches it while being taken out.
bool ToolBumper::Stops(const Collider& other) const {
  const float low = worker_->Object()->Position().y + worker_->MoveCtr()->Controller()->stepHeight;
  return other.WorldBounds().max.y > low && !other.IsTrigger() && other.IsConvex() && !other.Body() &&
         other.Object()->Layer() == TagLayer::layer_Default();
}

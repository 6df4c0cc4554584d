#include "level/roles/tool_bumper.h"

#include "characters/elbow_room.h"
#include "characters/staff_move_controller.h"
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
constexpr float kLongestMove = 0.12f;  // of a pushed worker in one physics step, including his own step
constexpr float kDegreesAtOnce = 2.5f;
constexpr float kLongestJam = 0.2f;   // seconds; then the worker turns even if the tool doesn't fit
constexpr float kMaxOverlap = 0.05f;  // how far the ball may overlap an obstacle after all pushes
constexpr float kLongestStep = 0.5f;  // a longer step of the ball means that the worker was placed elsewhere
// Probes between worker and tool. They are closer together than the thinnest fence is wide.
constexpr int kFenceFeelers = 10;
}  // namespace

void ToolBumper::Describe(Type<ToolBumper>& type) { type.Fields<&ToolBumper::centre, &ToolBumper::radius>(); }
DESCRIBED(ToolBumper);

void ToolBumper::OnStart() {
  worker_ = GetInParents<Src_BaseRoleControl>();
  touched_.reserve(kUsualTouches);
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
  }
  Remember();
}

void ToolBumper::Remember() {
  lastBall_ = Ball();
  lastPlace_ = worker_->Object()->Position();
  lastRotation_ = worker_->Object()->Rotation();
}

Collider* ToolBumper::AreaBelow() {
  engine::Physics::OverlapSphere(Ball(), kFeelerRadius, touched_);
  const auto found = std::ranges::find_if(
      touched_, [](const Collider* other) { return other->Object()->name == garden::kAreaTrigger; });
  return found == touched_.end() ? nullptr : *found;
}

// The worker has already turned in this physics step. This repeats his turn little by little, as far as he
// can make room for the tool. Otherwise the tool could swing over a fence, or he would be thrown back. In a
// corner without any room, he turns all the same after a moment.
void ToolBumper::Turn() {
  if (Distance(Ball(), lastBall_) > kLongestStep) Remember();
  SceneObject* worker = worker_->Object();
  const Quat wanted = worker->Rotation();
  Quat turned = lastRotation_;
  worker->SetRotation(turned);
  const engine::InterpolatedMove smoothed(worker);
  Bump();
  while (turned != wanted) {
    lastBall_ = Ball();
    const Quat next = engine::RotateTowards(turned, wanted, kDegreesAtOnce);
    worker->SetRotation(next);
    Bump();
    if (Overlap() > kMaxOverlap && jammedSeconds_ < kLongestJam) {
      worker->SetRotation(turned);
      break;
    }
    turned = next;
  }
  if (turned != wanted && turned == lastRotation_) jammedSeconds_ += Time::StepSeconds();
  const float overlap = Overlap();
  if (overlap > kMaxOverlap) {
    HoldBack(overlap);
  } else if (turned == wanted) {
    jammedSeconds_ = 0;
  }
}

void ToolBumper::Bump() {
  engine::Physics::OverlapSphere(Ball(), radius, touched_);
  for (const Collider* other : touched_) {
    if (!Stops(*other)) continue;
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

float ToolBumper::Overlap() {
  engine::Physics::OverlapSphere(Ball(), radius, touched_);
  float overlap = 0;
  for (const Collider* other : touched_) {
    if (Stops(*other)) overlap = std::max(overlap, radius - Distance(Ball(), other->ClosestPoint(Ball())));
  }
  return overlap;
}

// Pushes to the side of the obstacle on which the ball was last. Otherwise, turning the worker could push the
// tool through a fence.
Vec3 ToolBumper::PushOut(const Collider& other) const {
  const auto awayFrom = [&](Vec3 point) { return Flat(point - other.ClosestPoint(point)); };
  const Vec3 worker = worker_->Object()->Position();
  const Vec3 side = awayFrom(lastBall_);
  if (side == kZero) return Normalise(awayFrom(worker));
  for (int i = 1; i < kFenceFeelers; ++i) {
    const Vec3 feeler = Lerp(worker, lastBall_, static_cast<float>(i) / kFenceFeelers);
    // The tool got behind a fence and must not pull the worker along.
    if (awayFrom(feeler) == kZero) return kZero;
  }
  return Normalise(side);
}

// Only permanent obstacles: no people, nothing that can be picked up, and nothing that the worker steps over.
// A tool that is being taken out touches the ground.
bool ToolBumper::Stops(const Collider& other) const {
  const float low = worker_->Object()->Position().y + worker_->MoveCtr()->Controller()->stepHeight;
  return other.WorldBounds().max.y > low && !other.IsTrigger() && other.IsConvex() && !other.Body() &&
         other.Object()->Layer() == TagLayer::layer_Default();
}

#include "level/roles/tool_bumper.h"

#include "characters/staff_move_controller.h"
#include "engine/assets/describe.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/physics.h"
#include "engine/physics/step_smoothing.h"
#include "framework/tag_layer.h"
#include "level/plot/garden_names.h"
#include "level/roles/src_base_role_control.h"

namespace {
constexpr int kUsualTouches = 32;
constexpr float kFeelerRadius = 0.25f;
constexpr float kMostPull = 0.3f;  // a cosine: a tool that has got behind a fence must not draw him after it
}  // namespace

void ToolBumper::Describe(Type<ToolBumper>& type) { type.Fields<&ToolBumper::centre, &ToolBumper::radius>(); }
DESCRIBED(ToolBumper);

void ToolBumper::OnStart() {
  worker_ = GetInParents<Src_BaseRoleControl>();
  touched_.reserve(kUsualTouches);
}

void ToolBumper::OnPhysicsStep() {
  if (!worker_ || !worker_->isMoving() || worker_->isOutControll()) return;
  worker_->SetAreaUnderTool(AreaBelow());
  if (!worker_->IsPlannerOn()) Bump();
}

Collider* ToolBumper::AreaBelow() {
  engine::Physics::OverlapSphere(Object()->ToWorld(centre), kFeelerRadius, touched_);
  const auto found = std::ranges::find_if(
      touched_, [](const Collider* other) { return other->Object()->name == garden::kAreaTrigger; });
  return found == touched_.end() ? nullptr : *found;
}

void ToolBumper::Bump() {
  engine::Physics::OverlapSphere(Object()->ToWorld(centre), radius, touched_);
  for (const Collider* other : touched_) {
    if (!Stops(*other)) continue;
    const Vec3 ball = Object()->ToWorld(centre);
    const Vec3 gap = ball - other->ClosestPoint(ball);
    const Vec3 away = Normalise(Flat(gap));
    if (Length(gap) >= radius || glm::dot(away, worker_->Object()->Forward()) > kMostPull) continue;
    const engine::SteppedMove smoothed(worker_->Object());
    worker_->MoveCtr()->Controller()->Move(away * (radius - Length(gap)));
  }
}

// What stands for good: no people, and nothing that is there to be picked up.
bool ToolBumper::Stops(const Collider& other) {
  return !other.IsTrigger() && other.IsConvex() && !other.Body() &&
         other.Object()->Layer() == TagLayer::layer_Default();
}

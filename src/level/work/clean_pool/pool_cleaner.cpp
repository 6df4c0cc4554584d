#include "level/work/clean_pool/pool_cleaner.h"

#include "engine/animation/animator.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/collider.h"
#include "engine/rope/rope.h"
#include "engine/scene/drawn_place.h"
#include "level/layer_manager.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_base_role_control.h"
#include "state/instance_manager.h"

namespace {

constexpr char kSplash[] = "Assets/Game/Effect/泳池水花.prefab";
constexpr char kOwnAnchor[] = "绳子起点";  // where the rope starts for a worker without a rod
constexpr float kLowerSeconds = 1, kRaiseSeconds = 0.7f;
constexpr float kTurnSeconds = 0.3f;
constexpr float kOffTheWall = 0.42f;  // distance to the wall; the brush still reaches into corners
constexpr float kRedShare = 0.1f, kYellowShare = 0.5f;
constexpr float kTriggerRadius = 0.5f, kTriggerLength = 1.5f;  // relative to the brush's size

// Moves from `from` to the corner over the first half of `share`, and on to `to` over the second.
Vec3 AroundCorner(Vec3 from, Vec3 corner, Vec3 to, float share) {
  const float legs = 2 * Clamp01(share);
  return legs < 1 ? glm::mix(from, corner, legs) : glm::mix(corner, to, legs - 1);
}

}  // namespace

void PoolCleaner::Init(Src_BaseRoleControl* worker, const Bounds& poolFloor) {
  role_ = worker;
  reach_ = {poolFloor.min + kOffTheWall, poolFloor.max - kOffTheWall};
  AddToolTrigger();
}

// The trigger is a child of the worker, so the worker gets OnTriggerEnter when the head touches a stop
// station (see pool_stations.h).
void PoolCleaner::AddToolTrigger() {
  const Vec3 size = role_->roleToolsField->paintToolPool->scale;
  headTrigger_ = SceneObject::Create("ToolHeadTrigger", Object());
  headTrigger_->SetActive(false);
  auto* capsule = headTrigger_->Add<engine::CapsuleCollider>();
  capsule->SetTrigger(true);
  capsule->SetAxis(engine::CapsuleAxis::X);
  capsule->SetRadius(kTriggerRadius * size.y);
  capsule->SetHeight(kTriggerLength * size.x);
}

SceneObject& PoolCleaner::Brush() const { return *role_->roleToolsField->paintToolPool->Object(); }
Vec3 PoolCleaner::HeadPlace() const { return Brush().Position(); }

Vec3 PoolCleaner::Anchor() const {
  const SceneObject* own = Object()->FindChild(kOwnAnchor);
  return (own ? own : role_->roleToolsField->poolCleanerBodyObj->NeedChild(0))->Position();
}

Vec3 PoolCleaner::RestPlace() const {
  const SceneObject& holder = *role_->roleToolsField->poolCleanerBodyLine->Parent();
  return holder.IsActive() ? holder.ToWorld(role_->roleToolsLogic->initToolPoolPos) : Flat(Anchor());
}

float PoolCleaner::Yaw() const {
  const Vec3 offset = HeadPlace() - Object()->Position();
  return glm::degrees(std::atan2(offset.x, offset.z));
}

// Lowering and raising the head

void PoolCleaner::SeatHead() {
  SceneObject& head = *role_->roleToolsField->poolCleanerHeadObj;
  head.SetParent(&Brush());
  head.SetLocalPosition(kZero);
  head.SetLocalRotation(kNoRotation);
  light_ = {};  // ShowLight must set the colour again if the light was hidden or replaced
}

void PoolCleaner::PlaceHead(Vec3 place) {
  Brush().SetPosition(place);
  Brush().SetRotation(Euler(0, Yaw(), 0));
  headTrigger_->SetPosition(place);
  headTrigger_->SetRotation(Brush().Rotation());
}

Routine PoolCleaner::Lower(Vec3 target) {
  const Quat faced = Object()->Rotation();
  const Quat toPool = LookRotation(Flat(reach_.Centre() - Object()->Position()));
  PlaceHead(RestPlace());
  SeatHead();
  role_->roleToolsField->ropeObj->SetActive(true);
  for (float seconds = 0; seconds < kLowerSeconds; seconds += Time::FrameSeconds()) {
    Object()->SetRotation(engine::Slerp(faced, toPool, Clamp01(seconds / kTurnSeconds)));
    PlaceHead(AroundCorner(RestPlace(), Flat(target) + kUp * Anchor().y, target, seconds / kLowerSeconds));
    co_await NextFrame();
  }
  PlaceHead(target);
  headTrigger_->SetActive(true);
  Brush().Need<engine::SphereCollider>()->SetEnabled(true);
  InstanceManager::CreateObj(kSplash, LayerManager::Instance()->StepTempLayer, target);
}

Routine PoolCleaner::Raise() {
  headTrigger_->SetActive(false);
  Brush().Need<engine::SphereCollider>()->SetEnabled(false);  // it would lift anyone it touches
  const Vec3 start = HeadPlace();
  const Vec3 corner(start.x, (start.y + Anchor().y) / 2, start.z);
  for (float seconds = 0; seconds < kRaiseSeconds; seconds += Time::FrameSeconds()) {
    PlaceHead(AroundCorner(start, corner, RestPlace(), seconds / kRaiseSeconds));
    co_await NextFrame();
  }
  Stow();
}

void PoolCleaner::Stow() {
  headTrigger_->SetActive(false);
  role_->roleToolsField->ropeObj->SetActive(false);
  role_->roleToolsField->poolCleanerParticleObj->SetActive(false);
  role_->roleToolsLogic->Reset();
  Brush().SetLocalPosition(kZero);
  Brush().Need<engine::SphereCollider>()->SetEnabled(false);
}

// In the water

void PoolCleaner::Drive(Vec3 velocity) {
  const Vec3 place = HeadPlace() + Flat(velocity) * Time::StepSeconds();
  const engine::InterpolatedMove move(&Brush());
  PlaceHead({std::clamp(place.x, reach_.min.x, reach_.max.x), place.y,
             std::clamp(place.z, reach_.min.z, reach_.max.z)});
}

void PoolCleaner::DriveTo(Vec3 place, float speed) {
  const Vec3 offset = Flat(place - HeadPlace());
  Drive(Normalise(offset) * std::min(speed, Length(offset) / Time::StepSeconds()));
}

void PoolCleaner::ShowLight(float roomInTank) {
  const std::string_view colour = roomInTank <= kRedShare      ? "red"
                                  : roomInTank <= kYellowShare ? "yellow"
                                                               : "green";
  if (light_ == colour) return;
  light_ = colour;
  role_->roleToolsField->poolCleanerHeadLightAni->SetTrigger(colour);
}

// Updates the rope after the arms have moved, and uses the head's drawn position. Otherwise the ends of the
// rope would tremble.
void PoolCleaner::OnLateFrame() {
  const RoleToolsData& tools = *role_->roleToolsField;
  if (!tools.ropeObj->IsActive()) return;
  const Vec3 anchor = Anchor(), eye = engine::DrawnPosition(tools.poolCleanerHeadObj->NeedChild("rope end"));
  tools.ropeStart->SetPosition(anchor);
  tools.ropeEnd->SetPosition(eye - engine::DrawnOffset(tools.ropeEnd));
  tools.ropeCursor->Need<engine::Rope>()->length = Distance(anchor, tools.ropeEnd->Position());
}

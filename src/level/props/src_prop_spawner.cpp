/*
 * Finds a spot for a prop near the player, builds it there with its trigger area and lets it
 * expire if nobody takes it. Init stores the templates and measures the ground that SpotNear
 * clamps to, so it has to run before SpawnProp. Place then does the work as a routine, and ends
 * with DelayHideProp unless the prop was just unlocked. Both the measuring and the placing depend
 * on whether the current step is in the pool.
 */
#include "level/props/src_prop_spawner.h"

#include "engine/assets/template.h"
#include "engine/interface/image.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/routines/tween.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config.h"
#include "level/plot/src_level_node.h"
#include "level/props/prop_buff_manager.h"
#include "level/props/tool_cart_prop.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/work/clean_pool/src_swimming_pool_obj.h"
#include "state/step_facts.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kDistance = 2, kDistanceInPool = 1;
constexpr float kPoolDepth = 1;
constexpr float kHalfPlane = 5;  // half the side of the pool's floor, before scaling
constexpr float kMargin = 1;     // distance to the walls
constexpr float kRoomNeeded = 0.25f;
constexpr Vec3 kInsideTheDoor{0, 0, 3};
constexpr float kTriggerScale = 0.25f;
constexpr float kSwell = 1.1f, kSwellSeconds = 0.2f, kShrinkSeconds = 0.2f;

bool IsInPool() { return StepFacts::Of(PlayManager::instance->currentStepType).isInPool; }

// Unlike std::clamp, this accepts a `low` above `high`, which a very narrow room has.
float ClampInside(float value, float centre, float half) {
  // With centre 0 and half 5, results lie between -4 and 4. With half 0.5, low is 0.5 and high is
  // -0.5: a value of 0 gives 0.5, and a value of 2 gives -0.5.
  const float low = centre - half + kMargin, high = centre + half - kMargin;
  return value < low ? low : std::min(value, high);
}

// The words may stand anywhere in an object's name, so furniture and props with longer names also
// block the spot.
bool IsFree(Vec3 spot) {
  std::vector<Collider*> found;
  engine::Physics::OverlapSphere(spot, kRoomNeeded, found);
  return std::ranges::none_of(found, [](const Collider* collider) {
    const std::string& name = collider->Object()->name;
    return name.find("家具") != name.npos || name.find("道具") != name.npos;
  });
}

}  // namespace

void Src_PropSpawner::Init(std::shared_ptr<Template> prop, std::shared_ptr<Template> area,
                           SceneObject* parent, EItemsType kind) {
  propTemplate = std::move(prop);
  triggerArea = std::move(area);
  propsParent = parent;
  propType = kind;
  InitLW();
}

// Starts from the whole plot and replaces that with the pool or a room where there is one. A
// player who is in no room gets the bounds of room 0.
void Src_PropSpawner::InitLW() {
  const PlayManager& level = *PlayManager::instance;
  const HouseGeneractor& builder = *MainGameScene::instance->houseGeneractor;
  Vec3 half = builder.levelConfig->groundSize / 2.0f + builder.houseOutsideConfig->fenceToHouseDistance;
  if (IsInPool()) {
    centerPos = builder.swimmingPool->floor->Position();
    half = builder.swimmingPool->floor->WorldScale() * kHalfPlane;
  } else if (!level.levelLogic.empty()) {
    const Src_LevelNode& room = *level.levelLogic[level.RoomOf(*level.player).value_or(0)];
    centerPos = room.roomCenterPos;
    half = {room.halfRoomWidth, 0, room.halfRoomLength};
  }
  halfRoomWidth = half.x;
  halfRoomLength = half.z;
}

// Goes the given distance in a random horizontal direction, then clamps x and z. Near a wall the
// spot can therefore end up closer to the origin than `distance`.
Vec3 Src_PropSpawner::SpotNear(Vec3 origin, float distance, float height) const {
  const Vec3 spot = origin + Euler({0, Random::Range(0.0f, 360.0f), 0}) * kForward * distance;
  return {ClampInside(spot.x, centerPos.x, halfRoomWidth), height,
          ClampInside(spot.z, centerPos.z, halfRoomLength)};
}

// The spawner comes by value because the routine can go on over many frames, when a reference to
// the caller's object might no longer be valid.
Routine Src_PropSpawner::Place(Src_PropSpawner spawner, bool isLevelUnlock) {
  const Ref<PlayManager> level = PlayManager::instance;
  Vec3 spot{};
  if (IsInPool()) {
    spot = spawner.SpotNear(level->player->roleToolsField->poolCleanerHeadObj->Position(), kDistanceInPool,
                            -kPoolDepth);
  } else if (!level->levelLogic.empty() && !level->RoomOf(*level->player)) {
    // A player outside every room gets a fixed spot, 3 units along z from the first room's door.
    spot = Flat(level->levelLogic.front()->doorObj->Position()) + kInsideTheDoor;
  } else {
    while (true) {
      spot = spawner.SpotNear(level->player->Object()->Position(), kDistance, 0);
      if (IsFree(spot)) break;
      // Only one spot is tried per frame, so a crowded room delays the prop but doesn't stall the
      // game.
      co_await NextFrame();
    }
  }
  // The parent may have gone during the frames spent looking for a spot.
  if (!spawner.propsParent) co_return;
  const Ref<SceneObject> prop = spawner.Create(spot);
  if (!isLevelUnlock) co_await DelayHideProp(prop, spawner.propType);
}

SceneObject* Src_PropSpawner::Create(Vec3 spot) const {
  const Ref<SceneObject> prop = Copy(propTemplate, propsParent, spot, kNoRotation);
  const Ref<SceneObject> area = Copy(triggerArea, prop, spot, kNoRotation);
  area->SetLocalScale(Vec3(kTriggerScale));
  area->NeedChild(0)->name = Concat(PropBuffManager::kTriggerPrefix, PropKinds::RowOf(propType).name);
  // The super tool's prop holds several models, and only the one that fits the running step's tool
  // is switched on.
  if (const auto* form = propType == EItemsType::超级工具 ? PropKinds::CurrentSuperTool() : nullptr)
    prop->NeedChild(0)->NeedChild(form->model)->SetActive(true);
  return prop;
}

// Empties the ring over item_initial_time: after 4 of 10 seconds it shows 0.6. If the prop is
// destroyed or switched off meanwhile, the routine ends there and leaves the side button alone.
Routine Src_PropSpawner::DelayHideProp(Ref<SceneObject> prop, EItemsType kind) {
  const Ref<engine::Image> ring = prop->NeedInChildren("进度条")->Need<engine::Image>();
  const float seconds = NewConfig::CommonValue("item_initial_time");
  for (float elapsed = 0; elapsed < seconds; elapsed += Time::FrameSeconds()) {
    ring->SetFill(1 - elapsed / seconds);
    co_await NextFrame();
    if (!prop || !prop->IsActiveSelf()) co_return;
  }
  // A battery is also offered on the cart's side button, so that offer has to go when the prop
  // expires.
  if (kind == EItemsType::电池) PropBuffManager::Instance()->cart->HideCartButton();
  engine::Tween::Scale(prop, Vec3(kSwell), kSwellSeconds);
  co_await Seconds(kSwellSeconds);
  engine::Tween::Scale(prop, kZero, kShrinkSeconds).OnComplete([prop] { prop->SetActive(false); });
}

/*
 * Locates the ground before the house and prepares it for areas and vehicles. Door and StreetEdge
 * compute their answers from the current level and its builder, so the layout must have been read
 * and, for work in rooms, levelLogic filled. A trigger from CreateArea can be handed to SizeOf,
 * and a size like that tells MakeRoom how much to clear.
 */
#include "level/plot/forecourt.h"

#include "engine/graphics/renderer.h"
#include "engine/graphics/scenery.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "level/layer_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/roles/src_player_control.h"
#include "state/global_data.h"
#include "state/instance_manager.h"

namespace forecourt {

namespace {
constexpr float kHalfOuterWall = 0.5f;
constexpr float kHeadRoom = 2;
}  // namespace

Vec3 Door() {
  const PlayManager& level = *PlayManager::instance;
  // Without rooms, levelLogic has no front element to read a door from.
  if (level.levelLogic.empty()) return Flat(level.player->initPosition);
  const Src_LevelNode& room = *level.levelLogic.front();
  return Flat(room.doorObj->Position()) + kUp * room.Plane_OriginPlane->Position().y;
}

float StreetEdge() {
  const HouseGeneractor& builder = *MainGameScene::instance->houseGeneractor;
  const HouseOutsideConfig& outside = *builder.houseOutsideConfig;
  // The street is on the negative z side: a ground 20 deep, a fence distance of 3 and a road 4
  // wide give 0.5 - 10 - 3 - 4 = -16.5.
  return kHalfOuterWall - builder.levelConfig->groundSize.z / 2 - outside.fenceToHouseDistance -
         outside.roadWidth;
}

SceneObject* CreateArea(std::string_view file, std::string_view triggerName) {
  const std::string path = Concat(GlobalData::TriggerAreaPath, file, ".prefab");
  SceneObject* trigger =
      InstanceManager::CreateObj(path, LayerManager::Instance()->StepTempLayer)->NeedChild(0);
  trigger->name = triggerName;
  return trigger;
}

Vec3 SizeOf(const SceneObject* trigger) {
  // Scales above the trigger aren't counted, so its parents have to keep a scale of 1.
  return trigger->Need<engine::BoxCollider>()->Size() * trigger->LocalScale();
}

void MakeRoom(Vec3 centre, Vec3 size) {
  const SceneObject* dressing =
      Ref(PlayManager::instance->gardenLogic->GardenContainerTs())->NeedChild(garden::kDecorativeHouse);
  std::vector<Collider*> found;
  // The box is given by half its size: an area of 4 by 6 becomes (2, 2, 3), reaching 2 above and
  // below `centre`.
  engine::Physics::OverlapBox(centre, Flat(size) / 2.f + kUp * kHeadRoom, kNoRotation, found);
  for (const Collider* thing : found) {
    SceneObject* piece = thing->Object();
    const bool isSeen = piece->Get<engine::Renderer>();  // invisible colliders are the plot's borders
    if (!isSeen || !piece->IsWithin(dressing)) continue;
    piece->SetActive(false);
    if (auto* scenery = piece->GetInParents<engine::Scenery>()) scenery->Refresh();
  }
}

}  // namespace forecourt

/*
 * Builds the meshes that mask a floor's shine, once the game has started. OnStart hides the
 * object's own renderer and starts a routine, which picks one of two ways from the level's step
 * and its lists of waiting and completed steps. While tiles are laid and no polishing waits, new
 * mask objects are made from the tiles. When polishing is the current step or a completed one, the
 * object's own mesh becomes the ground with the floor cut out, and its renderer is switched on
 * again. In other cases nothing is built and the object stays hidden.
 */
#include "level/work/polish/mask_furniture_trigger.h"

#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/mesh/subtract.h"
#include "level/game_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"

using engine::MeshRenderer;
using enum EnumGameStepType;

namespace {

constexpr float kTilesLaidSeconds = 1;
constexpr Vec3 kAboveTile{0, 0.02f, 0};
constexpr float kSlabAboveFloor = 0.01f;
constexpr float kSlabThickness = 1;

}  // namespace

void MaskFurnitureTrigger::OnStart() {
  Need<MeshRenderer>()->SetEnabled(false);
  StartRoutine(SetFurnitureMask());
}

Routine MaskFurnitureTrigger::SetFurnitureMask() {
  co_await Until([] { return GameManager::gameStart(); });
  const MainGameScene& level = *MainGameScene::instance;
  if (level.stepType == 铺地板 && std::ranges::count(level.curHouseWaitStep, 抛光) == 0) {
    co_await Seconds(kTilesLaidSeconds);
    MaskTiles();
  } else if (level.stepType == 抛光 || std::ranges::count(level.curHouseCompleteStep, 抛光) > 0) {
    MaskGround();
  }
}

void MaskFurnitureTrigger::MaskTiles() {
  const std::vector<Ref<Src_LevelNode>>& rooms = PlayManager::instance->levelLogic;
  for (const LevelHouseData& house : *LevelConfigData::levelDataArray) {
    const SceneObject* tiles = house.pullTileParentTrans;
    if (!tiles || tiles->ChildCount() == 0) continue;
    if (house.houseId < std::ssize(rooms)) rooms[house.houseId]->groundBurnishingObj->SetActive(true);

    SceneObject* mask = SceneObject::Create("Tile Mask");
    mask->SetLocalPosition(kAboveTile);
    auto* renderer = mask->Add<MeshRenderer>();
    renderer->SetMaterial(maskMaterial);
    renderer->SetMesh(tiles->NeedChild(0)->NeedInChildren<MeshRenderer>(true)->GetMesh());
    // The mask object itself takes the first tile's mesh, so the copies start at index 1.
    for (int i = 1; i < tiles->ChildCount(); ++i) Copy(mask, tiles->Child(i));
  }
}

void MaskFurnitureTrigger::MaskGround() {
  const auto& look = Need<MeshRenderer>()->SharedMaterial();
  if (look && look->shader == engine::Shader::Hidden) return;  // the result would be invisible
  const SceneObject* polish =
      Ref(PlayManager::instance->gardenLogic->GardenContainerTs())->FindChild(EnumName(抛光));
  if (!polish) return;  // special orders have their own plot, without this floor
  const auto* floor = polish->NeedChild(0)->NeedInChildren<MeshRenderer>(true);
  const float top =
      polish->NeedInChildren<Src_LevelNode>(true)->groundBurnishingObj->Position().y + kSlabAboveFloor;
  const Vec3 half = Flat(MainGameScene::instance->houseGeneractor->levelConfig->groundSize) / 2.f;
  // The slab reaches down from just above the shiny floor. With a ground of 10 by 8 and the shine
  // at 0.05, top is 0.06 and the slab runs from (-5, -0.94, -4) to (5, 0.06, 4).
  const Bounds slab{-half + kUp * (top - kSlabThickness), half + kUp * top};

  auto* renderer = Need<MeshRenderer>();
  renderer->SetMesh(engine::Subtract(slab, *floor->GetMesh(), floor->Object()->WorldMatrix()));
  renderer->SetEnabled(true);
  // The slab and the cut are in world coordinates, so the object has to stand at the origin for
  // the mesh to lie around the floor.
  Object()->SetPosition(kZero);
}

void MaskFurnitureTrigger::GenerateBarycentric(SceneObject* go) {
  auto* renderer = go->Get<MeshRenderer>();
  if (!renderer || !renderer->GetMesh()) return;
  const engine::MeshData& source = renderer->GetMesh()->Data();
  engine::MeshData made;
  // Each index gets a vertex of its own, so that a shared corner can have a different colour in
  // each triangle. A quad of 4 vertices and 6 indices becomes 6 vertices, with red at 0 and 3,
  // green at 1 and 4, and blue at 2 and 5.
  for (const uint32_t index : source.indices) {
    const uint32_t k = made.vertices.size();
    engine::Vertex& vertex = made.vertices.emplace_back(source.vertices[index]);
    vertex.red = k % 3 == 0 ? 255 : 0;
    vertex.green = k % 3 == 1 ? 255 : 0;
    vertex.blue = k % 3 == 2 ? 255 : 0;
    vertex.alpha = 0;
    if (!source.uvs.empty()) made.uvs.push_back(source.uvs[index]);
    made.indices.push_back(k);
  }
  renderer->SetMesh(std::make_shared<engine::Mesh>(renderer->GetMesh()->Name(), std::move(made)));
}

void MaskFurnitureTrigger::Describe(Type<MaskFurnitureTrigger>& type) {
  type.Fields<&MaskFurnitureTrigger::maskMaterial>();
}
DESCRIBED(MaskFurnitureTrigger);

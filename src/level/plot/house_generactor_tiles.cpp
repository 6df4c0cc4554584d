// A house's floors: the old one that is broken up, the new one that is laid, and the one in its doorway.

#include "engine/assets/template.h"
#include "engine/graphics/primitives.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "level/plot/src_tile_new.h"
#include "level/plot/tiling_floor.h"

using namespace construction;
using engine::Material;

namespace {

constexpr float kNewTileHeight = -0.05f;
constexpr float kCoveredTileHeight = -0.09f;  // of tiles that a preview covers with garbage or dirt
constexpr float kDoorwayBelowFloor = 0.001f;
constexpr float kDoorwayOverlap = 0.01f;
constexpr float kThresholdHeight = 0.2f;

// Polishing that still waits rules out polished tiles in either case. On the day of 抛光 itself they
// are unpolished, unless isCreateRT is set.
bool AreTilesPolished(bool isCreateRT) {
  const MainGameScene& level = *MainGameScene::instance;
  return (isCreateRT || level.stepType != EnumGameStepType::抛光) &&
         std::ranges::count(level.curHouseWaitStep, EnumGameStepType::抛光) == 0;
}

// Gives tiles a material of their own, so that changes to it don't reach the config's. Null stays
// null.
std::shared_ptr<Material> CopyOf(const std::shared_ptr<Material>& material) {
  return material ? std::make_shared<Material>(*material) : nullptr;
}

// The pattern is a real object in the scene. The caller has to destroy it after tiling.
SceneObject* PatternOf(const std::shared_ptr<Template>& shape, std::shared_ptr<Material> material) {
  SceneObject* pattern = Copy(shape);
  RendererOf(pattern, "its tiles")->SetMaterial(std::move(material));
  return pattern;
}

}  // namespace

// The first call for a house lays the floor. Later calls find its parent and only exchange the
// materials, so the tiles themselves survive a change from dull to polished.
void HouseGeneractor::PullTile(int houseIndex, bool isCreateRT) {
  const HouseConfig& house = *houseConfigs.at(houseIndex);
  const bool isClean = isShowNewTile_Clean || AreTilesPolished(isCreateRT);
  const auto& material = isClean ? house.newPolishTileMaterial : house.newTileMaterial;
  // The config's own material is remembered here, while the tiles get copies.
  pullTileMats[houseIndex] = material;
  if (const SceneObject* laid = pullTileParentTrans[houseIndex]) {
    for (const SceneObject* tile : laid->Children())
      RendererOf(tile, "its tiles")->SetMaterial(CopyOf(material));
    return;
  }

  SceneObject* parent = SceneObject::Create("铺地板父节点", Houses[houseIndex]);
  // Stored even if the house has no tile shape. A later call then finds an empty parent and has
  // nothing to change.
  pullTileParentTrans[houseIndex] = parent;
  if (!house.newTileShapeTemplate) return;
  parent->SetLocalPosition(kUp * (isShowPolish ? kCoveredTileHeight : kNewTileHeight));

  SceneObject* pattern = PatternOf(house.newTileShapeTemplate, CopyOf(material));
  // Taken off the pattern before tiling, and at once, so that the tiles made from it don't have
  // these parts either.
  if (isGenerateOldStep) {
    DestroyNow(pattern->Get<engine::MeshCollider>());
    DestroyNow(pattern->Get<engine::RigidBody>());
  }
  // Takes both the config's flag and 正方, square, in the pattern's name.
  const bool turnsAtRandom = house.isRandomRotate && pattern->name.find("正方") != std::string::npos;
  for (SceneObject* tile : TilingFloor::InstantiateTilingTile(
           housePlaneObjs[houseIndex], parent, house.newFloorTilingType, pattern, turnsAtRandom)) {
    tile->Add<Src_TileNew>();
  }
  DestroyNow(pattern);
}

// A house without an old tile shape still gets its empty parent. With one, the broken shape
// becomes mandatory, because tiling takes a whole and a broken pattern together.
void HouseGeneractor::PullBreakableTile(int houseIndex) {
  const HouseConfig& house = *houseConfigs.at(houseIndex);
  SceneObject* parent = SceneObject::Create("铲地板父节点", Houses[houseIndex]);
  cleanTileParentTrans[houseIndex] = parent;
  if (!house.oldTileShapeTemplate) return;
  parent->SetLocalPosition(kUp * (isShowGarbage ? kCoveredTileHeight : 0));

  const auto& brokenShape = Required(house.breakedTileShapeTemplate, "breakedTileShapeTemplate");
  // Unlike the new tiles, these patterns take the config's materials directly, without a copy.
  SceneObject* whole = PatternOf(house.oldTileShapeTemplate, house.oldTileMaterial);
  SceneObject* broken = PatternOf(brokenShape, house.breakedTileMaterial);
  for (SceneObject* tile : TilingFloor::InstantiateBreakableTile(housePlaneObjs[houseIndex], parent,
                                                                 house.oldFloorTilingType, whole, broken)) {
    tile->tag = TagLayer::tag_Tile;
  }
  DestroyNow(broken);
  DestroyNow(whole);
}

// Fills the doorway with either a raised threshold or a level piece of floor. A doorway of size
// zero gets nothing.
void HouseGeneractor::SetDoorPlane(int houseIndex, bool isShowDoorPlane) {
  const SceneObject* floor = housePlaneObjs.at(houseIndex);
  const Vec3 size = Flat(floorDoorSize[houseIndex]);
  if (size == kZero) return;

  SceneObject* patch =
      isShowDoorPlane ? engine::CreateCube(Houses[houseIndex]) : Copy(floor, Houses[houseIndex]).Get();
  patch->name = isShowDoorPlane ? "门槛" : "门口地面";
  // Without its collider the threshold can't stop anybody in the doorway.
  if (isShowDoorPlane) DestroyNow(patch->Get<Collider>());
  // A cube is scaled by its size, a plane by its size over kPlaneSide with a height of 1. A
  // threshold for a doorway of 1.2 by 0.3 ends up as 1.21 by 0.2 by 0.31 with the overlap.
  const Vec3 scale = isShowDoorPlane ? size + kUp * kThresholdHeight : size / kPlaneSide + kUp;
  patch->SetLocalScale(scale + Vec3(kDoorwayOverlap, 0, kDoorwayOverlap));
  // Slightly below the floor, since two surfaces at the same height would flicker where they
  // overlap.
  patch->SetPosition(Flat(floorDoorCenter[houseIndex]) + kUp * (floor->Position().y - kDoorwayBelowFloor));
}

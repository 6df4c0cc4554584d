/*
 * Fits the planes of a room to its floor and decides which of them are visible, from today's work
 * and the lists of done and waiting work. Init stores the floor, measures it and then starts
 * today's work; that order matters, because the doorway cement is copied from planes that must
 * already be fitted. InitCompleteStepRes and InitWaitStepRes add what other days left behind or
 * will need. House data is looked up by roomId, so Init must have set it before.
 */
#include "level/plot/src_level_node.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/painting/paint_brush.h"
#include "engine/painting/paintable.h"
#include "framework/tag_layer.h"
#include "level/game_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config_data.h"
#include "level/plot/pieces.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/work/pour_cement/src_target_paint.h"

using engine::Renderer;
using enum EnumGameStepType;

namespace {

constexpr float kDirtAboveShine = 0.001f;
constexpr float kRoomVolumeScale = 1.01f;
constexpr float kDirtSettlesSeconds = 0.5f;
constexpr float kDoorwayOverlap = 0.01f;
constexpr float kDoorwaySeconds = 0.3f;
constexpr float kDoorwayBumps = 0.1f;

bool Has(const std::vector<EnumGameStepType>& days, EnumGameStepType kind) {
  return std::ranges::count(days, kind) > 0;
}

// With three houses, ids 0 to 2 give data, and -1 or 3 give null. Callers then skip the part that
// depends on the house.
const LevelHouseData* HouseOf(int roomId) {  // null if the plot has no houses
  return roomId >= 0 && roomId < LevelConfigData::houseCount() ? &LevelConfigData::levelDataArray->at(roomId)
                                                               : nullptr;
}

void SetFallPaint(SceneObject* planeNode) { engine::MakePaintable(planeNode); }

}  // namespace

void Src_LevelNode::HideAll() {
  const int painted = TagLayer::layer_TargetPaint();
  // Both planes of the pair are needed, since the height of one is derived from the other. A
  // polished floor at 0.02 puts the dirt at 0.021, so the two surfaces don't coincide.
  if (SceneObject* dirt = groundBurnishingObj ? Plane_PaintDirtyFloor.Get() : nullptr) {
    dirt->SetLayer(painted);
    dirt->SetPosition(Flat(dirt->Position()) + kUp * (groundBurnishingObj->Position().y + kDirtAboveShine));
  }
  // Checked on its own, because a garden floor has no cement planes.
  if (SceneObject* cement = Plane_PaintPouringCementRootFloor) {
    cement->SetActive(false);
    for (const int plane : {0, 1}) cement->NeedChild(plane)->SetLayer(painted);
  }
}

void Src_LevelNode::Init(int id, SceneObject* plane, SceneObject* door) {
  roomId = id;
  Plane_OriginPlane = plane;
  doorObj = door;
  ResetPlane();
  InitStepRes();
}

void Src_LevelNode::Preview(SceneObject* plane) {
  Plane_OriginPlane = plane;
  ResetPlane();
  StartRoutine(InitPaintCleanPlane(true));
}

// Fits all planes to the floor. The dirt must be exactly as large as the floor, because its material doesn't
// hide the parts that stick out.
void Src_LevelNode::ResetPlane() {
  // Uses world bounds, so the scale of the parents is included. A floor of 6 by 4 around x 10, z 5
  // gives halves of 3 and 2, and IsObjectOutRoom then accepts x 7 to 13 and z 3 to 7.
  roomSize = Plane_OriginPlane->NeedInChildren<engine::MeshRenderer>()->WorldBounds().Size();
  roomCenterPos = Plane_OriginPlane->Position();
  halfRoomWidth = roomSize.x / 2;
  halfRoomLength = roomSize.z / 2;

  const auto fit = [this](SceneObject& plane, float scale = 1) {
    plane.SetLocalScale(Plane_OriginPlane->LocalScale() * scale);
    // Takes x and z from the floor but keeps the plane's own height, which preserves the order of
    // the layers.
    plane.SetPosition(Flat(roomCenterPos) + kUp * plane.Position().y);
  };
  fit(*groundBurnishingObj);
  fit(*Plane_PaintDirtyFloor);
  fit(*Plane_TempPaintCleanFloor);
  for (const int plane : {0, 1}) fit(*Plane_PaintPouringCementRootFloor->NeedChild(plane));
  fit(*isInRoomTrans, kRoomVolumeScale);
}

// Today's work

void Src_LevelNode::InitStepRes() {
  const EnumGameStepType today = MainGameScene::instance->stepType;
  if (today == 抛光) StartRoutine(InitPaintCleanPlane(true));
  if (today != 倒水泥) return;
  Plane_PaintPouringCementRootFloor->SetActive(true);
  // Room 0 gets no cement in its doorway.
  if (roomId > 0) CementDoorway();  // first, because it copies the cement, which must not have a mask yet
  SetFallPaint(Plane_PaintPouringCementRootFloor->NeedChild(0));
}

void Src_LevelNode::CementDoorway() {
  const LevelHouseData* house = HouseOf(roomId);
  // A size of zero means that the house has no doorway to fill.
  if (!house || house->floorDoorSize == kZero) return;
  const Ref<SceneObject> cement = Plane_PaintPouringCementRootFloor;
  const Ref<SceneObject> doorway = Copy(&*cement, cement->Parent());
  doorway->name = Concat("门口_", roomId);
  // Turns a size into a scale and adds a little, so that no gap shows at the edges. If the plane's
  // side were 10, a doorway 2 wide would get 0.2 + 0.01 = 0.21.
  const Vec3 scale = house->floorDoorSize / construction::kPlaneSide + kDoorwayOverlap;
  for (SceneObject* plane : {doorway->NeedChild(0), doorway->NeedChild(1)}) {
    plane->SetPosition(Flat(house->floorDoorCenter) + kUp * plane->Position().y);
    plane->SetLocalScale({scale.x, 1, scale.z});
  }
  SetFallPaint(doorway->NeedChild(0));
  // The reference is captured by value, because this runs after the method has returned.
  Delay(this, kDoorwaySeconds,
        [doorway] { doorway->NeedChild(1)->Need<Src_TargetPaint>()->StartPaint(kDoorwayBumps); });
}

// Shows the dirt at once for polishing today or later, but pulls the tiles only if the flag is
// set, the game has started and the room has a house. InitWaitStepRes passes false, since that
// polishing isn't today's work.
Routine Src_LevelNode::InitPaintCleanPlane(bool isNeedPolishTile) {
  Plane_PaintDirtyFloor->Parent()->SetActive(true);
  groundBurnishingObj->SetActive(true);
  if (const LevelHouseData* house = HouseOf(roomId)) ShowDirtOf(*house->houseConfig);
  co_await Seconds(kDirtSettlesSeconds);
  Plane_TempPaintCleanFloor->SetActive(false);
  if (isNeedPolishTile && GameManager::gameStart() && HouseOf(roomId))
    MainGameScene::instance->houseGeneractor->PullTile(roomId, true);
}

void Src_LevelNode::ShowDirtOf(const HouseConfig& house) {
  // The texture and colour differ from house to house, so they go into the renderer's own material
  // and not the shared one.
  engine::Material& floor = *Plane_PaintDirtyFloor->Need<Renderer>()->OwnMaterial();
  // Without a texture the material keeps the one it has; the colour is set in either case.
  if (house.polishTexture2D) floor.SetTexture("_Texture_2", house.polishTexture2D);
  floor.SetColour("_DirtyColor", house.polishTexture2DColor);
}

// The house's work on other days

void Src_LevelNode::InitCompleteStepRes() {
  const MainGameScene& level = *MainGameScene::instance;
  const auto& done = level.curHouseCompleteStep;
  // The polished floor appears once polishing is done, or once the tiles are laid in a house that
  // has no polishing at all. If polishing is still to come, tiles alone don't show it.
  if (Has(done, 抛光) || (Has(done, 铺地板) && !Has(level.houseAllStep, 抛光)))
    groundBurnishingObj->SetActive(true);
  // Cement is visible only until something covers it: with just 倒水泥 done it shows on a day of 铺地板,
  // but not on a day of 抛光 or after the tiles are laid.
  if (Has(done, 倒水泥) && level.stepType != 抛光 && !Has(done, 铺地板)) InitRender();
}

void Src_LevelNode::InitWaitStepRes() {
  const MainGameScene& level = *MainGameScene::instance;
  // Dirt lies on laid tiles, so it is left out while 铺地板 is still waiting or is today's work.
  if (Has(level.curHouseWaitStep, 抛光) && !Has(level.curHouseWaitStep, 铺地板) && level.stepType != 铺地板)
    StartRoutine(InitPaintCleanPlane(false));
}

// Shows a finished cement floor.
void Src_LevelNode::InitRender() {
  const LevelHouseData* house = HouseOf(roomId);
  if (!house) return;
  SceneObject& cement = *Plane_PaintPouringCementRootFloor;
  cement.SetActive(true);
  SceneObject* poured = cement.NeedChild(0);
  // Must precede the fill below, which needs the Paintable and its mask on this plane.
  SetFallPaint(poured);

  // Fills the mask directly, because a brush as large as this floor would also paint the other floors.
  const engine::PaintBrush& bucket = *PlayManager::instance->player->roleToolsField->paintToolBucket;
  poured->Need<engine::Paintable>()->Mask()->Fill(bucket.color);
  cement.NeedChild(1)->Need<Src_TargetPaint>()->StartPaint(house->bumpNoiseScale);
}

void Src_LevelNode::Describe(Type<Src_LevelNode>& type) {
  type.Fields<&Src_LevelNode::Plane_OriginPlane, &Src_LevelNode::doorObj, &Src_LevelNode::isInRoomTrans,
              &Src_LevelNode::tileParentTrans, &Src_LevelNode::groundBurnishingObj,
              &Src_LevelNode::groundBurnishingMask, &Src_LevelNode::Plane_PaintDirtyFloor,
              &Src_LevelNode::Plane_TempPaintCleanFloor, &Src_LevelNode::GarbageBag_pfb,
              &Src_LevelNode::TrashCanRecyclePos, &Src_LevelNode::Plane_PaintPouringCementRootFloor,
              &Src_LevelNode::roomId>();
}
DESCRIBED(Src_LevelNode);

/*
 * Sets up and runs the pouring of cement: two planes in each room, one that takes the paint and
 * one that shows it, a filling pad by the door, and a bucket on each worker. Init prepares
 * surfaces and masks, then holds the update methods back for a short delay. InitRole records each
 * bucket in m_rolePaintDic, which CleanItems walks at the end to stop the workers before it paints
 * everything. The upgrade methods act on the player's bucket and end in SwitchInit.
 */
#include "level/work/pour_cement/step_paint_pouring_cement.h"

#include "level/play_manager.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_level_node.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/work/door_stations.h"
#include "level/work/pour_cement/src_role_paint_pouring_cement.h"
#include "level/work/pour_cement/src_target_paint.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/tables/conf_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kSacks[] = "Assets/Game/ArtAsset/室外道具/室外道具_水泥袋子.prefab";
constexpr char kPad[] = "Assets/Game/ArtAsset/触发区域/倒水泥触发区域.prefab";
constexpr float kSacksBesidePad = 0.2f;
constexpr float kSecondsBeforeWork = 0.3f;
constexpr int kPouredPlane = 0, kShownPlane = 1;

SceneObject* PlaneOf(int room, int plane) {
  return PlayManager::instance->levelLogic.at(room)->Plane_PaintPouringCementRootFloor->NeedChild(plane);
}

}  // namespace

// Beginning

void Step_PaintPouringCement::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  for (int room = 0; room < LevelConfigData::houseCount(); ++room) {
    const LevelHouseData& house = LevelConfigData::levelDataArray->at(room);
    AddSurface(PlaneOf(room, kShownPlane), house.cell[0], house.cell[1]);
  }
  AreaStep::Init(node, thePlayer);
  InitRender();
}

// The masks are set at once, since a floor without one would look finished for a moment.
void Step_PaintPouringCement::InitRender() {
  for (int room = 0; room < LevelConfigData::houseCount(); ++room) {
    // Pushed in room order, so an index into renderPaint is the room's number.
    renderPaint.push_back(PlaneOf(room, kShownPlane)->Need<Src_TargetPaint>());
    renderPaint.back()->StartPaint(LevelConfigData::levelDataArray->at(room).bumpNoiseScale);
  }
  // Until this runs, both update methods return at once, so nothing is poured or paid for in the
  // first 0.3 seconds.
  Delay(kSecondsBeforeWork, [this] { isInit = true; });
}

void Step_PaintPouringCement::InitConfTools() {
  const DoorStation sacks = PlaceBesideDoor(*levelNode, kSacks, kPad, kBucketTrigger, kSacksBesidePad);
  toolsObj = sacks.prop;
  // Both fields refer to the pad's first child, so the pad's prefab has to keep its trigger there.
  toolsTriggerArea = addToolsTriggerObj = sacks.area->NeedChild(0);
  for (const Ref<SceneObject> part : {sacks.prop, sacks.area})
    part->SetActive(GameConfig::instance->buildType != EBuildType::Video);
}

void Step_PaintPouringCement::InitRole(Src_BaseRoleControl* role) {
  auto* bucket = role->Add<Src_RolePaintPouringCement>();
  bucket->Init(this, role, stepJudgeInteractionUseCellList);
  m_rolePaintDic[role] = bucket;
}

// At work

void Step_PaintPouringCement::SelfUpdate() {
  if (!isInit) return;
  PaintingStep::SelfUpdate();
  PayForProgress();
}

void Step_PaintPouringCement::SelfFixedUpdate() {
  if (isInit) PaintingStep::SelfFixedUpdate();
}

// Upgrades. Each also fills the bucket.

Src_RolePaintPouringCement* Step_PaintPouringCement::PlayersBucket() const {
  return player->Get<Src_RolePaintPouringCement>();
}

void Step_PaintPouringCement::UpgradeCapacity() {
  AreaStep::UpgradeCapacity();
  // Without a bucket, only the base class's upgrade takes effect. The two methods below use Need
  // instead and so expect InitRole to have run.
  if (Src_RolePaintPouringCement* bucket = PlayersBucket()) bucket->SwitchInit(bucket->m_curRemainFallRatio);
}

void Step_PaintPouringCement::UpgradeTools() {
  Src_RolePaintPouringCement& bucket = *player->Need<Src_RolePaintPouringCement>();
  bucket.m_initFallRadius = player->roleToolsLogic->initFallRadius;
  // The tool's value is a percentage on top of the base radius: 0 leaves it as it is, 100 doubles
  // it.
  bucket.fallDiffuseMaxRadius = NewConfig::CommonValue("bucket_spread_max_radius") *
                                (ConfData::GetToolValueById(EToolsType::水泥桶) / 100 + 1);
  bucket.SwitchInit(bucket.m_curRemainFallRatio);
}

void Step_PaintPouringCement::UpgradeRoleAndToolCart() {
  Src_RolePaintPouringCement& bucket = *player->Need<Src_RolePaintPouringCement>();
  // Read before Init, so that SwitchInit gets the amount from before the change, whatever Init and
  // UpgradeTools do to the field.
  const float remaining = bucket.m_curRemainFallRatio;
  bucket.Init(this, player, stepJudgeInteractionUseCellList);
  // On foot, the radii are taken from the player's tools again; on the cart they stay as Init
  // leaves them.
  if (player->roleModel == ERoleModelType::Role) UpgradeTools();
  bucket.SwitchInit(remaining);
}

// The end

void Step_PaintPouringCement::CleanItems() {
  VibrateManager::Instance()->StopLoopVibrate();
  for (const auto& [role, bucket] : m_rolePaintDic) {
    if (!bucket) continue;
    // Set first, so that the worker is already in FallEnd when its bucket is switched off.
    role->state = EPlayerState::FallEnd;
    bucket->SwitchOff();
  }
  PaintEverything(*player->roleToolsField->paintToolBucket, PlaneOf(0, kPouredPlane)->Position());
}

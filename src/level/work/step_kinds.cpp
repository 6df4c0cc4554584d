/*
 * Holds one constant table that ties each kind of work to its step class, its place, its garden
 * container and the static functions that furnish and show it. Callers find a row by its enum
 * value, or walk the whole table in building order, and then let Begin start a step object that
 * they supply. Begin stores the room in the step, runs Init and the station setup in the order
 * that the row's place asks for, and upgrades the tools last.
 */
#include "level/work/step_kinds.h"

#include "level/plot/house_generactor.h"
#include "level/plot/src_level_node.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"
#include "level/work/break_ground/step_break_ground.h"
#include "level/work/clean_pool/step_paint_swimming_pool.h"
#include "level/work/clear_old_floor/step_clean_old_and_collect.h"
#include "level/work/collect_garbage/step_collect_garbage.h"
#include "level/work/grow_lawn/step_add_grass_land.h"
#include "level/work/lay_tiles/step_tiling_logic.h"
#include "level/work/mow_lawn/step_cut_grass_land.h"
#include "level/work/place_furniture/step_transport_furniture.h"
#include "level/work/polish/step_paint_logic.h"
#include "level/work/pour_cement/step_paint_pouring_cement.h"
#include "level/work/shovel_turf/step_shovel_grass_land.h"
#include "level/work/smash_furniture/step_broke_furniture.h"
#include "level/work/trim_hedge/step_cut_grass_wall.h"
#include "level/work/trim_shrubs/step_cut_grass_bush.h"

namespace {

using enum EnumGameStepType;

using enum StepKind::Place;
using Container = std::shared_ptr<Template> LevelConfig::*;
using FillHouse = void (HouseGeneractor::*)(int house);
using House = HouseGeneractor;

// The last three members come from Step by name, so a class that doesn't declare its own Furnish,
// ShowDone or ShowWaiting puts the one it inherits into its row.
template <std::derived_from<BaseStepClass> Step>
constexpr StepKind Row(EnumGameStepType type, Container container, StepKind::Place place = Garden,
                       FillHouse fillHouse = nullptr) {
  const engine::ComponentClass* work = std::same_as<Step, BaseStepClass> ? nullptr : &engine::kClassOf<Step>;
  return {type, work, place, container, fillHouse, &Step::Furnish, &Step::ShowDone, &Step::ShowWaiting};
}

// clang-format off: one row for each kind
constexpr StepKind kKinds[] = {
    Row<Step_CutGrassLand>(割草_草坪, &LevelConfig::template_cutGrassLandObj),
    Row<Step_CutGrassWall>(割草_草墙, &LevelConfig::template_cutGrassWallObj),
    Row<Step_CutGrassBush>(割草_灌木, &LevelConfig::template_cutGrassBushObj),
    Row<Step_AddGrassLand>(长草_草坪, &LevelConfig::template_addGrassLandObj),
    Row<Step_TilingLogic>(铺地板, &LevelConfig::template_tilingObj),
    Row<Step_TransportFurniture>(放家具, &LevelConfig::template_putFurnitureObj, RoomsIfAny,
                                 &House::CreateNewFurnitureParentTrans),
    Row<Step_PaintSwimmingPool>(清洁泳池, &LevelConfig::template_swimmingPoolObj, RoomsWithStationsLast),
    Row<Step_CleanOldAndCollect>(铲地板, &LevelConfig::template_breakTileObj, RoomsWithStationsFirst,
                                 &House::PullBreakableTile),
    Row<BaseStepClass>(铺草皮, &LevelConfig::template_turfingObj),  // has no work to do
    Row<Step_ShovelGrassLand>(铲草皮, &LevelConfig::template_shovelGrassObj),
    Row<Step_CollectGarbage>(吸垃圾, &LevelConfig::template_AbsorbGarbageObj),
    Row<Step_PaintLogic>(抛光, &LevelConfig::template_PolishGroundObj),
    Row<Step_BreakGround>(破碎地面, &LevelConfig::template_breakGroundObj),
    Row<Step_CollectDust>(吸灰尘, nullptr),
    Row<Step_BrokeFurniture>(砸家具, nullptr, RoomsWithStationsFirst,
                             &House::CreateOldFurnitureParentTrans),
    Row<Step_PaintPouringCement>(倒水泥, nullptr, RoomsWithStationsLast),
};
// clang-format on

}  // namespace

std::span<const StepKind> StepKind::All() { return kKinds; }

// A linear search, in which a type without a row gives null. The result points into the static
// table, so it stays valid for the whole run and must not be freed.
const StepKind* StepKind::Find(EnumGameStepType type) {
  const auto found = std::ranges::find(kKinds, type, &StepKind::type);
  return found == std::end(kKinds) ? nullptr : found;
}

void StepKind::Begin(BaseStepClass& step, Src_LevelNode* room, Src_PlayerControl* player) const {
  // InitConfTools takes no room and can run before Init, so the room has to be stored before
  // either of them.
  step.levelNode = room;
  // RoomsIfAny counts as room work only if a room was passed. With a null room, neither this line
  // nor the one after Init sets up stations, and Init runs alone.
  if (place == Place::RoomsWithStationsFirst || (place == Place::RoomsIfAny && room)) step.InitConfTools();
  step.Init(room, player);
  if (place == Place::RoomsWithStationsLast) step.InitConfTools();

  // Comes after Init and the stations for each place, so the upgrade meets a step that is fully
  // set up. Only one of the two upgrades runs.
  if (player->roleModel == ERoleModelType::ToolCart) {
    step.UpgradeRoleAndToolCart();
  } else {
    step.UpgradeTools();
  }
}

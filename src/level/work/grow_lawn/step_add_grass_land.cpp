/*
 * Runs the step in which a lawn is watered until it grows. Init lays the grids of cells, hides the
 * flowers and sends the companions to work, while InitRole gives a role the component that does
 * the watering. From then on, SelfUpdate turns progress into gold and opens flowers on grown
 * cells. The barrel's trigger events are handed to the role's component, and the step reads back
 * from it how much water is used and whether the player needs more. Furnish and ShowDone are
 * static and need no running step.
 */
#include "level/work/grow_lawn/step_add_grass_land.h"

#include "engine/physics/collider.h"
#include "engine/routines/tween.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/work/grass/cut_grass_handler_progress.h"
#include "level/work/grass/open_params.h"
#include "level/work/grow_lawn/src_role_add_grass_land.h"
#include "level/work/idle_guide.h"

namespace {
constexpr char kWaterArea[] = "水补充区域";
constexpr int kWholeLawn = 100;       // percent
constexpr float kMownHeight = 0.07f;  // the lawn's height on the days after this work
// The height of single blades on those days, as a share of their full height.
constexpr float kMownBlades = 0.25f;
constexpr float kBudSeconds = 0.35f, kOpenSeconds = 0.45f;
}  // namespace

// Preparing the garden's container

void Step_AddGrassLand::Furnish(HouseGeneractor& builder, SceneObject* lawn) {
  // Both callbacks capture the parameters of Furnish by reference, so they may be called only
  // before it returns.
  const auto paint = [&] {
    builder.SpawnPaintPlane(lawn, builder.levelConfig->template_addGrassLand_paintPlane, 0);
  };
  builder.CreateGrassSurface(lawn, {.paint = paint,
                                    .plant = [&] { return builder.SpwanNewAddGrass(lawn, /*isWall=*/false); },
                                    .isLeftWhenDone = true});
}

void Step_AddGrassLand::ShowDone(SceneObject* lawn) {
  lawn->SetActive(true);
  SetOnGrass(lawn, "_GrowAll", 1);
  // A lawn built from single blades is shown by switching them all on and squashing their parent
  // to a quarter of its height. Any other lawn gets its height through the material property
  // below.
  if (const CellGrass* built =
          MainGameScene::instance->houseGeneractor->CellGrassOf(EnumGameStepType::长草_草坪)) {
    for (SceneObject* blade : built->parent->Children()) blade->SetActive(true);
    built->parent->SetLocalScale({1, kMownBlades, 1});
    return;
  }
  GrassStep::ShowDone(lawn);
  SetOnGrass(lawn, "_GrassHeight", kMownHeight);
}

void Step_AddGrassLand::CleanAllGrassRenderer() {
  // The counterpart of ShowDone, which sets the same property to 1.
  SetOnGrass(gardenLogic->GardenContainerTs(), "_GrowAll", 0);
}

// Beginning

GrassWork Step_AddGrassLand::Work() {
  const OpenParams_CutGrass& tuning = *OpenParams_CutGrass::Cached();
  return {.toolSize = tuning.addGrassParticleSize,
          .charge = tuning.electricity_addGrassLand,
          .use = tuning.electricityConsume_addGrassLand};
}

void Step_AddGrassLand::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  // Has to come first: the loop below goes through the grids, and the flowers are later checked
  // against them.
  LayLawnGrids(LawnPieces::First);
  // Each grid is given the count of the whole step, not a count of its own.
  for (const auto& grid : stepJudgeInteractionUseCellList) grid->SetNotInteractedCellCount(totalCellCount);
  Log("CutGrass Land Count:", totalCellCount);
  InitCutPlugin(Work());
  GrassStep::Init(node, thePlayer);
  CountItemsBy("mowing_lawn_drop_percent");
  // Must match the scale in SelfUpdate, which reports the progress as 0 to 100.
  GoldManager::instance->SetStepAmount(kWholeLawn);
  SowFlowers();
  StartRoutine(IEnum_CheckArrow());

  // The setup that both companions share: where to get water, which cells to work on and where the
  // fragments are collected.
  const auto sendToWater = [this](AIStepHandler* handler) {
    handler->SetSupplyLocation(TriggerOf(Area(kWaterArea)), /*finalNeedFull=*/false)
        ->SetJudgeInteractionUseCell(stepJudgeInteractionUseCellList)
        ->SetCollectItem(handler_cutGrass->grassFragmentContainerTs);
  };
  sendToWater(Add<AIStepHandler_GirlFriend>());
  sendToWater(Add<AIStepHandler_Dog>()->SetAddGrassWork());
  Log("After AIStepHandler_Dog");
}

void Step_AddGrassLand::InitRole(Src_BaseRoleControl* role) {
  AddBackCarrier(role);
  const RoleToolsData& tools = *role->roleToolsField;
  if (tools.backRack) tools.backRack->SetActive(false);  // the water pack takes its place
  tools.sphereTriggerTrans->SetActive(true);
  role->Add<Src_RoleAddGrassLand>()->Init(this, role);
}

void Step_AddGrassLand::SowFlowers() {
  // The flowers lie two levels down, grouped by sort. Without this child, buds_ stays empty and
  // OpenFlowers has nothing to do.
  const SceneObject* flowers = gardenLogic->currStepTs->FindChild("flowers");
  if (!flowers) return;
  for (const SceneObject* sort : flowers->Children()) {
    for (SceneObject* flower : sort->Children()) {
      flower->SetActive(false);
      buds_.push_back(flower);
    }
  }
}

// At work

void Step_AddGrassLand::SelfUpdate() {
  GrassStep::SelfUpdate();
  // Rounded down to whole percent, so a progress of 0.257 counts as 25.
  GoldManager::instance->EarnGoldByPut(FloorToInt(progress * kWholeLawn),
                                       OpenParams_CutGrass::Cached()->addGrassGetGoldPercentInterval);
  OpenFlowers();
}

void Step_AddGrassLand::OpenFlowers() {
  const JudgeInteractionUseCell& lawn = *stepJudgeInteractionUseCellList.at(0);
  // A flower leaves the list as soon as it opens, so each one opens only once and the list gets
  // shorter as the lawn grows.
  std::erase_if(buds_, [&](const Ref<SceneObject>& flower) {
    if (!lawn.IsInteracted(flower->Position())) return false;
    // Read before the flower is shrunk, because it is the size that the tween must return to. The
    // flower stays at a hundredth of it for 0.35 seconds, then grows for 0.45, and so is open 0.8
    // seconds after its cell.
    const Vec3 size = flower->LocalScale();
    flower->SetLocalScale(size * 0.01f);
    flower->SetActive(true);
    engine::Tween::Scale(flower, size, kOpenSeconds).SetDelay(kBudSeconds).SetEase(engine::Ease::OutBack);
    return true;
  });
}

void Step_AddGrassLand::ReportCapacity() {
  const float used = player->Need<Src_RoleAddGrassLand>()->UsedShare();
  // With a total of 0.1 and 0.04 used, 0.6 is reported.
  SetBasePlayerCurrentCapacityRatio(1 - ShareOf(used, basePlayerTotalRatio));
}

Routine Step_AddGrassLand::IEnum_CheckArrow() {
  return GuideIdlePlayer(this, [this]() -> std::optional<Vec3> {
    // NeedsWater turns false as soon as the filling begins, so the arrow leaves the barrel then,
    // not when the pack is full. With no water needed, an idle player is guided to the nearest
    // open cell.
    if (!player->Need<Src_RoleAddGrassLand>()->NeedsWater()) return {};
    return gardenLogic->currWaterAreaTs->Position();
  });
}

// Water

void Step_AddGrassLand::UpgradeCapacity() {
  // Fills the pack only while the quick-supply skill is in use. After any other upgrade, the
  // larger capacity brings more water from the next fill on. Does nothing if there is no player
  // yet or the player has no pack.
  if (auto* can = player ? player->Get<Src_RoleAddGrassLand>() : nullptr) can->GeWaterFromOther();
}

void Step_AddGrassLand::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  GrassStep::SelfOnTriggerEnter(other, role);
  // Roles without a pack, and colliders of other areas, are ignored.
  if (auto* can = role->Get<Src_RoleAddGrassLand>(); can && IsOfArea(other, kWaterArea))
    can->ComeToSource(other->Object());
}

void Step_AddGrassLand::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  // Only forgets the barrel; a refill that has begun runs to its end.
  if (auto* can = role->Get<Src_RoleAddGrassLand>(); can && IsOfArea(other, kWaterArea)) can->LeaveSource();
}

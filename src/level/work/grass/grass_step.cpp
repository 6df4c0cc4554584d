/*
 * Runs the work that steps on grass have in common, from laying the grids of cells to showing the
 * finished lawn. The grids come first, because their open cells add up to totalCellCount, by which
 * the cut share is divided. InitCutPlugin then creates the handlers for progress and charge, which
 * the companions, the arrow and the recharging rely on. In each update, the step refreshes the
 * progress bar, lets the workers' tools run and reports the player's load before the base class
 * takes its turn. Tools mark cells in the shared grids, and GetProgress turns these and the thrown
 * stacks into one number.
 */
#include "level/work/grass/grass_step.h"

#include "engine/graphics/renderer.h"
#include "engine/graphics/shell_grass.h"
#include "engine/physics/rigid_body.h"
#include "framework/tessel/ui.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/level_goods.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/src_player_control.h"
#include "level/stage/work_wave.h"
#include "level/work/grass/cut_grass_handler_electricity.h"
#include "level/work/grass/cut_grass_handler_progress.h"
#include "level/work/grass/garden_views.h"
#include "level/work/grass/grass_tool.h"
#include "state/role_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr int kCutShells = 2;
constexpr int kStacksPerRow = 2;  // a full load is thrown in three or four rows
constexpr float kRowFlightSeconds = 0.35f;

EnumGameStepType Kind() { return MainGameScene::instance->stepType; }

}  // namespace

// Preparing the garden's container

void GrassStep::Furnish(HouseGeneractor& builder, SceneObject* lawn) {
  // Both lambdas capture the parameters by reference, so they are valid only during this call and
  // must not be stored.
  builder.CreateGrassSurface(
      lawn,
      {.paint =
           [&] { builder.SpawnPaintPlane(lawn, builder.levelConfig->template_cutGrassLand_paintPlane, 0); },
       .plant = [&] { return builder.SpwanNewGrass(lawn, /*isWall=*/false); }});
}

void GrassStep::ShowDone(SceneObject* lawn) {
  lawn->SetActive(true);
  for (engine::ShellGrass* grass : lawn->GetAllInChildren<engine::ShellGrass>()) {
    grass->SetEnabled(true);
    grass->shellCount = kCutShells;
  }
  SetOnGrass(lawn, "_CutAll", 0);
}

// Pieces without a renderer are skipped. The value goes to each renderer's OwnMaterial, while
// AddMaskedGrid reads its mask from the SharedMaterial.
void GrassStep::SetOnGrass(const SceneObject* container, std::string_view property, float value) {
  for (const engine::ShellGrass* grass : container->GetAllInChildren<engine::ShellGrass>()) {
    if (auto* renderer = grass->Get<engine::Renderer>()) renderer->OwnMaterial()->SetFloat(property, value);
  }
}

void GrassStep::CleanAllGrassRenderer() { SetOnGrass(gardenLogic->GardenContainerTs(), "_CutAll", 0); }

// Beginning

const CellGrass* GrassStep::GrassByCells() const {
  return MainGameScene::instance->houseGeneractor->CellGrassOf(Kind());
}

const GrassObjGrid* GrassStep::grassObjs() const {
  const CellGrass* built = GrassByCells();
  return built ? &built->grassObjs : nullptr;
}

// The order of the calls matters, since GrassTool::RoomsGrid uses the room's id as the index into
// this list.
void GrassStep::AddGrid(std::shared_ptr<JudgeInteractionUseCell> grid) {
  // Counts before the move below, which leaves the pointer empty.
  totalCellCount += grid->GetTotalWaitInteractedCountNotBelong(JudgeInteractionUseCell::kNoOwner);
  stepJudgeInteractionUseCellList.push_back(std::move(grid));
}

void GrassStep::AddMaskedGrid(const SceneObject* grass, const engine::Material& material, EPlaneModel plane,
                              const GrassMask& mask) {
  const auto grid =
      std::make_shared<JudgeInteractionUseCell>(grass, CutGrassData::kGridSize, CutGrassData::kGridSize,
                                                plane, CheckUVScale(material), /*isGrassObj=*/false);
  // Marks the bare cells before AddGrid counts the open ones. The count is taken only once, so
  // cells marked later would stay in the total, and the cut share could not reach 1.
  for (const GridCell bare : CutGrassData::LoadMaskTextureCompleted(material.GetTexture(mask.texture).get(),
                                                                    mask.storageName, mask.channel)) {
    grid->SetOriginMaskTexturePos(bare);
  }
  AddGrid(grid);
}

void GrassStep::LayLawnGrids(LawnPieces counted) {
  // Grass made of single objects already has its grids from the builder. They are all added,
  // whatever `counted` says.
  if (const CellGrass* built = GrassByCells()) {
    for (const auto& grid : built->judgeInteractionUseCells) AddGrid(grid);
    return;
  }
  auto meshes = gardenLogic->currStepTs->GetAllInChildren<engine::ShellGrass>();
  // With First, the other meshes get no grid and so don't count towards the progress. The check
  // for an empty list matters because resize(1) would add a null pointer to it.
  if (counted == LawnPieces::First && !meshes.empty()) meshes.resize(1);
  Log("m_judgeInteractionUseCell count:", meshes.size());
  for (const engine::ShellGrass* mesh : meshes) {
    Log("cutScriptArray[i].gameObject:", mesh->Object()->name);
    AddMaskedGrid(mesh->Object(), *mesh->Object()->Need<engine::Renderer>()->SharedMaterial(),
                  EPlaneModel::XZ, {"_TerrainMask", "G", "CutGrassMaskTexture_cutGrassLand"});
    Log("totalCellCount", totalCellCount);
  }
}

// Call this after the grids are laid, as it needs their total, and before InitCompanions, which
// uses handler_cutGrass.
void GrassStep::InitCutPlugin(const GrassWork& work, GrassUpDirection up) {
  if (totalCellCount == 0) Error("The lawn has no grass.");
  // The list is static and shared by all tools, so positions from earlier work have to go before
  // the first cut. The space reserved is enough for each open cell to be noted once.
  CutGrassData::grassPosList->clear();
  CutGrassData::grassPosList->reserve(totalCellCount);
  CutGrassData::SetGrassUpDirection(up);
  handler_cutGrass = Add<CutGrassHandler_Progress>();
  handler_cutGrass->Begin(work);
  handler_electricity = Add<CutGrassHandler_Electricity>();
  handler_electricity->work = work;
}

void GrassStep::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  CarryingStep::Init(node, thePlayer);
  GoldManager::instance->Init();
}

// Divides the percentage to be worked by the percentage per stack. With autoCompleteProgress at 1
// and a table value of 4, this gives 100 / 4 = 25 stacks.
void GrassStep::CountItemsBy(std::string_view dropPercentKey) {
  totalItemCount = ToInt(ShareOf(autoCompleteProgress * 100, NewConfig::CommonValue(dropPercentKey)));
}

void GrassStep::AddStackCarrier(Src_BaseRoleControl* role) {
  BackCarrierManager* carrier = AddBackCarrier(role);
  carrier->singleLayerCapacity = kStacksPerRow;
  carrier->jumpT = kRowFlightSeconds;
  AddThrower(role);
}

// Needs the handler from InitCutPlugin and the finished list of grids. Both companions are sent to
// the same container of stacks, but only the friends get the grids, because dogs don't cut.
AIStepHandler* GrassStep::InitCompanions() {
  SceneObject* stacks = handler_cutGrass->grassFragmentContainerTs;
  AIStepHandler* friends = SendToCan(Add<AIStepHandler_GirlFriend>(), stacks);
  SendToCan(Add<AIStepHandler_Dog>(), stacks)->SetFollowTarget(player->Object());
  return friends->SetJudgeInteractionUseCell(stepJudgeInteractionUseCellList);
}

// At work

void GrassStep::SelfUpdate() {
  // The handler is null until InitCutPlugin has run.
  if (handler_cutGrass) UpdateProgressBar();
  UpdateTools();
  ReportCapacity();
  CarryingStep::SelfUpdate();
}

// Once the charge is used up, the arrow points to the charger. There is nothing else to do then, and the
// charger may be off screen.
void GrassStep::ArrowUpdate() {
  if (!handler_electricity || !handler_electricity->IsEmpty()) return CarryingStep::ArrowUpdate();
  player->ArrowUse(Area(kChargingArea)->Position(), /*showTargetArrow=*/true);
}

// Updates the tools only after the player has met the house owner, so that nobody cuts grass on the way
// there.
void GrassStep::UpdateTools() {
  if (!player->metRoomMaster) return;
  for (const auto& [role, tool] : m_rolePaintDic) {
    if (tool) tool->SelfUpdate();
  }
}

void GrassStep::ReportCapacity() {
  if (const BackCarrierManager* carrier = CarrierOf(player))
    SetBasePlayerCurrentCapacityRatio(
        ShareOf(carrier->CollectedCrashTilesCount(), RoleData::BaseAndSkinData->capacity));
}

// Adds up the cells of all grids before dividing, so a large lawn weighs more than a small one.
// With 30 of 100 and 10 of 300 cells cut, the share is 40 / 400 = 0.1.
float GrassStep::CutShare() const {
  int cut = 0;
  for (const auto& grid : stepJudgeInteractionUseCellList) cut += grid->InteractedCount();
  return ShareOf(cut, totalCellCount);
}

float GrassStep::GetProgress() {
  // Scales the share so that 98 % already fills this half, and caps it there. At 49 % cut, the
  // part is 0.49 / 0.98 = half of kHalf. IsAllCut reads this stored value, so it is only as recent
  // as the last call of GetProgress.
  progressPart1 = std::min(kHalf, CutShare() * kHalf / kCutEnough);
  progressPart2 = ShareOf(throwGarbageNum, LevelGoods()) * kHalf;
  return progressPart1 + progressPart2;
}

void GrassStep::CollectSceneObject(SceneObject* stack, Src_BaseRoleControl* role) {
  BackCarrierManager* carrier = CarrierOf(role);
  // The erase has to stay last. It both tests and claims the stack: it returns 0 if somebody else
  // has already taken it, so no stack is carried twice. If it ran before the other checks, a
  // worker with a full carrier would strike the stack off the list without picking it up.
  if (!carrier || carrier->IsFull() || carrier->IsPull || !std::erase(WaitCollectedItems, stack)) return;
  carrier->AddToBackCarrier(stack, StepData(Kind()).data().item_spacing, /*finalScale=*/1);
  // Removes the body and the first child's collider, so that physics no longer moves the stack or
  // lets it bump into things while it is carried.
  Destroy(stack->Get<engine::RigidBody>());
  Destroy(stack->NeedChild(0)->Get<Collider>());
  // Counts whatever no longer waits as collected, so it has to follow the erase. With 40 stacks in
  // total and 10 waiting, the result is 30 / 40 = 0.75.
  progressInRoom = ShareOf(totalItemCount - std::ssize(WaitCollectedItems), totalItemCount);
  ThrowLastPieces();
}

void GrassStep::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  CarryingStep::SelfOnTriggerEnter(other, role);
  if (IsOfArea(other, kChargingArea)) Recharge(role, other->Object()->Position());
}

// The charge belongs to the step and not to a worker, so `role` makes no difference here.
void GrassStep::Recharge(Src_BaseRoleControl* role, Vec3 station) {
  handler_electricity->ReplenishElectricity(station);
}

// Switches the tools off. They are no longer updated, so they can't notice by themselves that the work has
// ended.
void GrassStep::GameSuccess() {
  CarryingStep::GameSuccess();
  for (const auto& [role, tool] : m_rolePaintDic) {
    if (tool) tool->SwitchOff();
  }
  UI::HideView<View_Common_Greenhold>();

  const CellGrass* built = GrassByCells();
  // Tufts need nothing more. Only grass made of single objects is switched blade by blade below.
  if (!built) return;
  const WorkWave& wave = WorkWave::Over(*this);
  for (const Ref<SceneObject> blade : built->parent->Children()) {
    // Blades that are already in their final state get no timer. If the grass grows, for example,
    // only the hidden blades are scheduled to appear. The lambda copies `blade` and `grows`
    // because it runs after this method has returned.
    if (blade->IsActiveSelf() != built->grows)
      Delay(wave.SecondsUntil(blade), [blade, grows = built->grows] { blade->SetActive(grows); });
  }
}

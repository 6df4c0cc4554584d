/*
 * Prepares a floor for polishing and runs the step in which it is polished. Furnish copies the
 * polish set into the container and fits it to the floor, with the dirty layer on top of the shiny
 * one. In play, LayGrid divides the floor into cells, which the mops, the companions and
 * GetProgress use. Scrubbed cells give progressPart1; progressPart2 comes from the mops when they
 * empty their tanks. At the end the mops are switched off, and the dirty layer is hidden after a
 * delay.
 */
#include "level/work/polish/step_paint_logic.h"

#include "engine/assets/template.h"
#include "engine/painting/paintable.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/main_game_scene.h"
#include "level/plot/garden_names.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/src_player_control.h"
#include "level/stage/work_wave.h"
#include "level/work/door_stations.h"
#include "level/work/grass/cut_grass_data.h"
#include "level/work/idle_guide.h"
#include "level/work/polish/src_role_paint.h"
#include "state/feed_back_manager.h"

using namespace construction;

namespace {

constexpr float kCanBesidePad = 0.2f;
constexpr float kPolishedEnough = 0.98f;
constexpr int kPlainGridSize = 64;   // for a floor without a mask
constexpr float kLayerGap = 0.001f;  // between two floors on top of each other

// The shiny plane lies one gap above the floor and the dirty one two, so dirt hides shine: for a
// floor at 0 and a mesh centred there, 0.001 and 0.002. The mesh is used in its own size, so the
// room's scale must be 1, while the shiny plane covers the full rectangle of groundSize and needs
// its mask.
void FitPolishToMesh(Src_LevelNode& room, const engine::SharedMesh& mesh, Vec3 floor, Vec3 groundSize) {
  room.Object()->SetLocalScale(kOne);
  room.groundBurnishingObj->SetLocalScale({groundSize.x / kPlaneSide, 1, groundSize.z / kPlaneSide});
  room.groundBurnishingObj->SetPosition(floor + kUp * (mesh->LocalBounds().Centre().y + kLayerGap));
  room.groundBurnishingMask->SetActive(true);
  RendererOf(room.Plane_PaintDirtyFloor, "the dirty floor")->SetMesh(mesh);
  room.Plane_PaintDirtyFloor->GetOrAdd<engine::MeshCollider>()->SetMesh(mesh);
  room.Plane_PaintDirtyFloor->SetPosition(floor + kUp * (2 * kLayerGap));
  room.Plane_TempPaintCleanFloor->GetOrAdd<engine::MeshCollider>()->SetMesh(mesh);
}

void FitPolishToBox(Src_LevelNode& room, const Bounds& floor) {
  const Vec3 top = Flat(floor.Centre()) + kUp * floor.max.y;
  room.groundBurnishingObj->SetPosition(top + kUp * kLayerGap);
  room.groundBurnishingObj->SetLocalScale(floor.Size() / kPlaneSide);
  room.Plane_PaintDirtyFloor->SetPosition(top + kUp * (2 * kLayerGap));
  // Flat drops the height and kUp puts a scale of 1 there, so the dirty plane isn't squashed.
  room.Plane_PaintDirtyFloor->SetLocalScale(Flat(floor.Size()) / kPlaneSide + kUp);
}

}  // namespace

// Preparing the garden's container

void Step_PaintLogic::Furnish(HouseGeneractor& builder, SceneObject* container) {
  const LevelConfig& layout = *builder.levelConfig;
  // The outline and the floor are looked up before the set is copied in. In a container with one
  // child the set would become child 1, and a search for 抛光地板 could also find a part of the set.
  const SceneObject* outline = container->Child(1);
  const auto* irregular = outline ? outline->Get<engine::MeshRenderer>() : nullptr;
  const SceneObject* floor = Required(container->FindContaining("抛光地板"), "a 抛光地板 to polish");

  SceneObject* set =
      Copy(Required(layout.template_PolishGroundRealObj, "template_PolishGroundRealObj"), container);
  set->SetActive(true);
  Src_LevelNode& room = *Required(set->GetInChildren<Src_LevelNode>(), "a Src_LevelNode in its polish set");
  RendererOf(room.Plane_PaintDirtyFloor, "the dirty floor")->SetMaterial(layout.mat_PolishGroundDirty);
  if (!builder.houseConfigs.empty()) room.ShowDirtOf(*builder.houseConfigs.front());
  // In a level with another step this floor is only scenery, so its painting is switched off.
  if (auto* paintable = room.Plane_PaintDirtyFloor->Get<engine::Paintable>();
      paintable && MainGameScene::instance->stepType != EnumGameStepType::抛光) {
    paintable->SetEnabled(false);
  }

  if (irregular && irregular->GetMesh()) {
    FitPolishToMesh(room, irregular->GetMesh(), floor->Position(), layout.groundSize);
  } else {
    FitPolishToBox(room, RendererOf(floor, "抛光地板")->WorldBounds());
  }
}

void Step_PaintLogic::ShowDone(SceneObject* container) {
  container->SetActive(true);
  Show(container->FindInChildren("Plane_抛光地板"), false);
}

void Step_PaintLogic::ShowWaiting(SceneObject* container) {
  container->SetActive(true);
  Show(container->FindInChildren("Plane_抛光反射"), false);
  Show(container->FindInChildren("抛光反射遮罩"), false);
  Show(container->FindInChildren("Plane_抛光地板"), true);
}

// Beginning

void Step_PaintLogic::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  // Comes first, because InitRole and InitCompanions pass on the list of grids that it fills.
  LayGrid();
  BaseStepClass::Init(node, thePlayer);
  GoldManager::instance->Init();
  InitCompanions();
  StartRoutine(IEnum_CheckArrow());
}

void Step_PaintLogic::LayGrid() {
  const Src_LevelNode& floors = *gardenLogic->currStepTs->NeedInChildren<Src_LevelNode>();
  floors.groundBurnishingObj->SetPosition(kUp * floors.groundBurnishingObj->Position().y);

  const LevelConfig& layout = *MainGameScene::instance->houseGeneractor->levelConfig;
  std::shared_ptr<JudgeInteractionUseCell> grid;
  if (layout.polishMaskTexture2D) {
    // Unless the scale is 1, the grid is a square over the longer side: a ground of 20 by 12 gets
    // a grid of 20 by 20.
    const bool keepsShape = layout.polishUVScaleValue == 1;
    const Vec3 size =
        keepsShape ? layout.groundSize : Vec3(std::max(layout.groundSize.x, layout.groundSize.z));
    grid = std::make_shared<JudgeInteractionUseCell>(floors.Plane_PaintDirtyFloor->Position(), size,
                                                     CutGrassData::kGridSize, CutGrassData::kGridSize,
                                                     EPlaneModel::XZ, keepsShape);
    Log("polishUVScaleValue:", layout.polishUVScaleValue);
    // The bare cells of the mask have to be registered before the count below. Otherwise they
    // would be part of totalCellCount, and the shares of polished floor would come out too small.
    for (const GridCell bare :
         CutGrassData::LoadMaskTextureCompleted(layout.polishMaskTexture2D.get(), "PolishMaskTexture", "R")) {
      grid->SetOriginMaskTexturePos(bare);
    }
  } else {
    grid = std::make_shared<JudgeInteractionUseCell>(floors.Plane_PaintDirtyFloor, kPlainGridSize,
                                                     kPlainGridSize, EPlaneModel::XZ, /*noUVScale=*/false,
                                                     /*isGrassObj=*/false);
  }
  stepJudgeInteractionUseCellList = {grid};
  // The divisor for the shares of floor, here in GetProgress and in each mop.
  totalCellCount = grid->GetTotalWaitInteractedCountNotBelong(JudgeInteractionUseCell::kNoOwner);
  if (totalCellCount == 0) Error("The floor has nothing to polish.");
}

void Step_PaintLogic::InitConfTools() {
  const DoorStation can = PlaceCanBesideDoor(*levelNode, "PaintTrigger", kCanBesidePad);
  toolsObj = can.prop;
  toolsTriggerArea = can.area->NeedChild(0);
}

void Step_PaintLogic::InitRole(Src_BaseRoleControl* role) {
  auto* mop = role->Add<Src_RolePaint>();
  mop->Init(this, role, stepJudgeInteractionUseCellList);
  m_rolePaintDic[role] = mop;
}

// The companions' supply place is the can, because for them an empty tank is a full supply, as
// Src_RolePaint::SetWaterPercent reports it.
void Step_PaintLogic::InitCompanions() {
  SceneObject* can = gardenLogic->currGabageBarrelAreaTs->NeedChild(garden::kAreaTrigger);
  for (AIStepHandler* handler : std::initializer_list<AIStepHandler*>{
           Add<AIStepHandler_GirlFriend>(), Add<AIStepHandler_Dog>()->SetDogPolishWork()}) {
    handler->SetSupplyLocation(can, /*finalNeedFull=*/true)
        ->SetJudgeInteractionUseCell(stepJudgeInteractionUseCellList);
  }
}

// At work

float Step_PaintLogic::HalfOfProgress(float shareOfFloor) {
  // The min absorbs the last 2 %: a share of 0.49 gives half of kHalf, 0.98 gives kHalf, and so
  // does 1.
  return std::min(kHalf, shareOfFloor * kHalf / kPolishedEnough);
}

// Counts the cells of all workers together. It also refreshes progressPart1, which the mops and
// MustPlayerPour read, while progressPart2 is set by the mops in RecoverGoods.
float Step_PaintLogic::GetProgress() {
  int polished = 0;
  for (const auto& grid : stepJudgeInteractionUseCellList) polished += grid->InteractedCount();
  progressPart1 = HalfOfProgress(ShareOf(polished, totalCellCount));
  return progressPart1 + progressPart2;
}

void Step_PaintLogic::SelfUpdate() {
  PaintingStep::SelfUpdate();
  ArrowUpdateHandle();
}

Src_RolePaint* Step_PaintLogic::PlayersMop() const { return player->Get<Src_RolePaint>(); }

// The water stays the same while the tank grows: 0.15 of the floor fills a tank of 0.25 to 0.6,
// but one of 0.5 only to 0.3. With the quick-recycle skill the tank is then emptied as well.
void Step_PaintLogic::UpgradeCapacity() {
  BaseStepClass::UpgradeCapacity();
  if (Src_RolePaint* mop = PlayersMop()) {
    mop->SwitchInit(mop->UsedRatio());
    mop->RecoverGoodsFromOther();
  }
}

// When the tool rises in rank, it gets a new tank, which has to show the water of the old one.
void Step_PaintLogic::UpgradeTools() {
  if (Src_RolePaint* mop = PlayersMop()) mop->SwitchInit(mop->UsedRatio());
}

void Step_PaintLogic::UpgradeRoleAndToolCart() {
  Src_RolePaint& mop = *player->Need<Src_RolePaint>();
  // Read before Init, which sets the mop up anew.
  const float used = mop.UsedRatio();
  mop.Init(this, player, stepJudgeInteractionUseCellList);
  mop.SwitchInit(used);
}

// Guiding

// The player's tank is full, or contains the last of the dirty water.
bool Step_PaintLogic::MustPlayerPour() const {
  const float water = Ref(PlayersMop())->waterPercent;
  return water >= 1 || (water > 0 && progressPart1 >= kHalf);
}

Routine Step_PaintLogic::IEnum_CheckArrow() {
  // An empty result means that the player has no reason to go to the can, so there is no place to
  // point at.
  return GuideIdlePlayer(this, [this]() -> std::optional<Vec3> {
    if (!MustPlayerPour()) return {};
    return gardenLogic->currGabageBarrelAreaTs->Position();
  });
}

void Step_PaintLogic::ArrowUpdateHandle() {
  if (_v == kZero || IsMainBarProgress100()) {
    player->ArrowHide();
  } else {
    player->ArrowUse(_v, /*showTargetArrow=*/false);
  }
}

// The end

void Step_PaintLogic::CleanItems() {
  VibrateManager::Instance()->StopLoopVibrate();
  // The progress is complete at 98 % of the floor, so this also removes the last patches of dirt.
  gardenLogic->currStepTs->NeedInChildren("Plane_抛光地板")->SetActive(false);
}

// Switches the scrubbers off. They are no longer updated, so they can't notice by themselves that the work
// has ended.
void Step_PaintLogic::GameSuccess() {
  BaseStepClass::GameSuccess();
  for (const auto& [role, mop] : m_rolePaintDic) {
    if (mop) mop->SwitchOff();
  }
  Delay(WorkWave::kSeconds, [this] { CleanItems(); });
}

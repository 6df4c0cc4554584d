/*
 * Takes the player through a fixed series of stages, each with its own speed, capacity and reach.
 * Init sets the number of stages, creates the upgrade area and shows stage 0; the video panel's
 * button asks for the later ones through ShowUpgrade. A stage swaps the tool in the player's hands
 * or, at the end of some kinds of work, the whole role model. The current stage is kept in
 * upgradeCount, which indexes the lists of settings, and OnFrame applies the speed, capacity and
 * cutting radius from them continually.
 */
#include "level/video/test_video_manager.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/cameras/camera_blender.h"
#include "engine/interface/canvas.h"
#include "engine/painting/paint_brush.h"
#include "engine/particles/particle_emitter.h"
#include "framework/vela/tools.h"
#include "level/play_manager.h"
#include "level/roles/garbage_bag_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/upgrades/upgrade_manager.h"
#include "level/video/view_video_ui.h"
#include "level/work/base_step_class.h"
#include "level/work/grass/cut_grass_data.h"
#include "level/work/grass/grass_tool.h"

namespace {

using enum EnumGameStepType;

constexpr int kUsualStages = 5;
// At these stages, counted from 0, UpgradeTools hides the vacuum cleaner's bag or the scrubber's
// pack of dirty water.
constexpr int kStageWithoutBag = 2, kStageWithoutTank = 3;
constexpr float kCameraBeforeArea = 3;
constexpr float kBlendSeconds = 0.5f;
constexpr float kRidingShovelAhead = 0.4f;

EnumGameStepType Kind() { return PlayManager::instance->currentStepType; }
// The area must exist by now. Init creates it through InitHouseTools before ShowUI or a later
// stage asks for its place.
Vec3 AreaPlace() { return UpgradeManager::Instance()->addToolsTriggerObj->Position(); }

GarbageBagManager* BagsOf(Src_BaseRoleControl* role) {  // null except on a day of vacuuming
  const BaseStepClass* step = PlayManager::instance->currentStepClass;
  return step ? step->GarbageBagManagerDic.Get(role).Get() : nullptr;
}

}  // namespace

void TestVideoManager::Describe(Type<TestVideoManager>& type) {
  type.Fields<&TestVideoManager::playerSpeedList, &TestVideoManager::playerWorkSpeedList,
              &TestVideoManager::playerCapacityList, &TestVideoManager::playerCutGrassRadiusList,
              &TestVideoManager::videoVcamObj, &TestVideoManager::UICanvas, &TestVideoManager::videoUI,
              &TestVideoManager::LandToolList, &TestVideoManager::WallToolList,
              &TestVideoManager::BushToolList, &TestVideoManager::PaintToolRadiusList,
              &TestVideoManager::garbageCount, &TestVideoManager::garbagesTemplates, &TestVideoManager::speed,
              &TestVideoManager::CollectGarbageToolRadiusList,
              &TestVideoManager::CollectGarbageToolShrinkTimeList,
              &TestVideoManager::CleanFloorToolRadiusList, &TestVideoManager::levelUpParticle,
              &TestVideoManager::PaintToolList, &TestVideoManager::CollectGarbageToolList,
              &TestVideoManager::CollectGarbageBackList, &TestVideoManager::CleanOldFloorToolList>();
}
DESCRIBED(TestVideoManager);

void TestVideoManager::Init(Src_PlayerControl* levelPlayer) {
  // Must be set before ShowUpgrade below, which changes the tools of this player. Until then,
  // OnFrame does nothing.
  player = levelPlayer;
  Tools::adaptScreen(UICanvas);
  const Models* models = ModelsOfTheDay();
  // Relies on the order of the enum: kinds from 割草_草坪 on have as many stages as their list has
  // models. The kinds before it have five, even if they have a list, and so does work without one.
  upgradeLimit = models && Kind() >= 割草_草坪 ? static_cast<int>(models->size()) : kUsualStages;
  videoUI->SetUpgradeLimit(upgradeLimit);
  videoUI->Init();
  UpgradeManager::Instance()->InitHouseTools();
  // The first stage takes the same path as the later ones, so its tool and reach also come from
  // the lists. `true` leaves out the level-up effect.
  ShowUpgrade(0, true);
  HideUI();
}

void TestVideoManager::OnFrame() {
  if (!player) return;
  // `at` throws beyond the end of a list, so these lists need at least upgradeLimit entries. This
  // matters where the number of models sets the limit, as it may differ from five.
  player->playerMoveAndAnimatorController->SetMoveSpeedByVideo(playerSpeedList.at(upgradeCount),
                                                               playerWorkSpeedList.at(upgradeCount));
  const float capacity = playerCapacityList.at(upgradeCount);
  // Compares first, so that the step hears of a new capacity once and not in every frame.
  if (player->capacity != capacity) {
    player->capacity = capacity;
    if (BaseStepClass* step = PlayManager::instance->currentStepClass) step->UpgradeCapacity();
  }
  CutGrassData::cutRadius = playerCutGrassRadiusList.at(upgradeCount);
  // `shrinkTime` isn't set in ShowUpgrade, because Init calls that before the step creates the bags.
  if (GarbageBagManager* bags = BagsOf(player))
    bags->shrinkTime = CollectGarbageToolShrinkTimeList.at(upgradeCount);
}

void TestVideoManager::ShowUI() {
  const Vec3 place = videoVcamObj->Position();
  // Only z follows the area, and x and y stay as they were placed. With the area at z = 10, the
  // camera stands at z = 7.
  videoVcamObj->SetPosition({place.x, place.y, AreaPlace().z - kCameraBeforeArea});
  const Ref<Src_VirtualCameraNode> cameras = PlayManager::instance->cameraNode;
  cameras->HideAllVcam();
  videoVcamObj->SetActive(true);
  cameras->ChangeVcamCatTime(true, {.style = engine::BlendStyle::Linear, .seconds = kBlendSeconds});
  videoUI->Object()->SetActive(true);
}

// Init calls this too, before anything has been shown, so it can't rely on an earlier ShowUI.
void TestVideoManager::HideUI() {
  videoVcamObj->SetActive(false);
  PlayManager::instance->cameraNode->ShowPlayerVcam(/*needTransition=*/true);
  videoUI->Object()->SetActive(false);
}

// With a null result, ShowUpgrade leaves the models and the reach alone. The stage number still
// rises, and with it the values that OnFrame applies.
auto TestVideoManager::ModelsOfTheDay() const -> const Models* {
  switch (Kind()) {
    case 铲地板:
      return &CleanOldFloorToolList;
    case 吸垃圾:
      return &CollectGarbageToolList;
    case 抛光:
      return &PaintToolList;
    case 割草_草坪:
      return &LandToolList;
    case 割草_草墙:
      return &WallToolList;
    case 割草_灌木:
      return &BushToolList;
    default:
      return nullptr;
  }
}

void TestVideoManager::ShowUpgrade(int stage, bool isInit) {
  // Set before the rest, because JudgeUpgradeMax, UpgradeTools and ApplyReach read the stage from
  // here.
  upgradeCount = stage;
  if (const Models* models = ModelsOfTheDay()) {
    const Template* model = models->at(stage).get();
    // The list of bags may be shorter than the list of tools. Stages beyond its end pass null for
    // the bag.
    const bool hasBag = Kind() == 吸垃圾 && stage < std::ssize(CollectGarbageBackList);
    // True at the last stage: with a limit of 5, that is stage 4, as 4 + 1 = 5. Grass walls and
    // bushes keep to swapping tools even then.
    if (JudgeUpgradeMax() && Kind() != 割草_草墙 && Kind() != 割草_灌木) {
      UpgradeRole(model);
    } else {
      UpgradeTools(model, hasBag ? CollectGarbageBackList[stage].get() : nullptr);
    }
    ApplyReach();
    // Has to follow the swap, so that a GrassTool already on the player binds to the new model and
    // not to the one just replaced.
    if (GrassTool* atWork = player->Get<GrassTool>()) atWork->BindArt();
  }
  if (!isInit) PlayLevelUp();
}

void TestVideoManager::UpgradeTools(const Template* tool, const Template* bag) {
  RoleToolsLogic& set = *player->roleToolsLogic;
  // Takes the field by reference, so that ChangeModel can put the new object into it. Calls for
  // other kinds of work do nothing, which lets all the pairs be listed without branches.
  const auto swap = [&](EnumGameStepType kind, Ref<SceneObject>& held, const Template* model) {
    if (Kind() == kind) RoleToolsLogic::ChangeModel(held, model);
  };
  swap(铲地板, set.mopObj, tool);
  swap(吸垃圾, set.vacuumPortObj, tool);
  swap(吸垃圾, set.vacuumBagObj, bag);
  swap(抛光, set.scrubberObj, tool);
  swap(割草_草坪, set.cutGrassLandArtObj, tool);
  swap(割草_草墙, set.cutGrassWallArtObj, tool);
  swap(割草_灌木, set.cutGrassBushArtObj, tool);
  // New models bring new child objects, so whatever points into the old ones is bound again after
  // the swaps: first the set itself, then the player's field from that set, and last the mouth of
  // the bags.
  set.BindTools();
  player->roleToolsField->BindFieldTools(&set);
  if (GarbageBagManager* bags = BagsOf(player)) bags->FindMouth();

  // Follows the binding above, so that it hides a part of the new model and not of the one it
  // replaced.
  if (Kind() == 吸垃圾 && upgradeCount == kStageWithoutBag) set.vacuumBagObj->SetActive(false);
  if (Kind() == 抛光 && upgradeCount == kStageWithoutTank) set.dirtyWaterPackObj->SetActive(false);
  if (Kind() == 割草_草坪) CutGrassData::cutToolEffectNodeTs = set.cutGrassLandParticleObj;
  if (Kind() == 割草_灌木) CutGrassData::cutToolEffectNodeTs = set.cutGrassBushParticleObj;
}

// Puts a complete role model in the place of the old one, at the same position and rotation. The
// old model is hidden and not destroyed. References to its parts must then be moved to the copy,
// which the branches below do for each kind of work.
void TestVideoManager::UpgradeRole(const Template* roleModel) {
  RoleToolsData& tools = *player->roleToolsField;
  const Ref<SceneObject> old = tools.RoleModel;
  old->SetActive(false);
  const Ref<SceneObject> model = Copy(roleModel->Root(), old->Parent(), old->Position(), old->Rotation());
  model->SetIndex(0);
  tools.RoleModel = model;

  if (Kind() == 铲地板) {
    // Keeps the checker's height but centres it 0.4 ahead of the role. toolFarPos gets the same
    // value, so the two agree.
    player->toolFarPos = {0, tools.CleanerChecker->LocalPosition().y, kRidingShovelAhead};
    tools.CleanerChecker->SetLocalPosition(player->toolFarPos);
    tools.mopParticleObj = model->FindChild("FX_铲地_拖尾");
  } else if (Kind() == 吸垃圾) {
    tools.vacuumParticleObj = model->FindChild("FX_洗地_拖尾");
  } else if (Kind() == 抛光) {
    tools.scrubberParticleObj = model->FindChild("FX_洗地_拖尾");
    SceneObject* brush = tools.paintToolMop->Object();
    // Clears x and keeps the rest, which centres the brush sideways: (0.3, 0.1, 0.8) becomes (0,
    // 0.1, 0.8).
    brush->SetLocalPosition(brush->LocalPosition() * Vec3(0, 1, 1));
  } else if (Kind() == 割草_草坪) {
    tools.cutGrassLandArtObj = model;  // contains the blade, and the point that clippings fly from
    CutGrassData::cutToolEffectNodeTs = model->FindInChildren("特效点位");
  }
}

// Scales from the initial size and not from the current one, so factors don't pile up from stage
// to stage. A factor of 1.5 followed by one of 2 gives twice the initial size, not three times.
void TestVideoManager::ApplyReach() {
  const RoleToolsLogic& set = *player->roleToolsLogic;
  if (Kind() == 铲地板) {
    set.CleanerChecker->SetLocalScale(set.initCleanerCheckerRadius *
                                      CleanFloorToolRadiusList.at(upgradeCount));
  } else if (Kind() == 吸垃圾) {
    set.RecycleTrashChecker->SetLocalScale(set.initRecycleTrashCheckerScale *
                                           CollectGarbageToolRadiusList.at(upgradeCount));
  } else if (Kind() == 抛光) {
    set.paintToolMop->radius = set.initPaintRadius * PaintToolRadiusList.at(upgradeCount);
  }
}

void TestVideoManager::PlayLevelUp() {
  // Copied at the first level-up and reused for the later ones.
  if (!particleObj) particleObj = Copy(levelUpParticle, Object());
  particleObj->SetPosition(AreaPlace());
  particleObj->SetActive(true);
  particleObj->NeedInChildren<engine::ParticleEmitter>()->Play();
}

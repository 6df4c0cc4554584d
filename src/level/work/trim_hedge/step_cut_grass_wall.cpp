#include "level/work/trim_hedge/step_cut_grass_wall.h"

#include "characters/staff_touch_joystick.h"
#include "engine/assets/template.h"
#include "engine/graphics/shell_grass.h"
#include "engine/graphics/wild_leaves.h"
#include "engine/interface/button.h"
#include "engine/physics/collider.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_step_handler.h"
#include "level/companions/ai_work_com_cut_grass_wall.h"
#include "level/play_manager.h"
#include "level/plot/cell_grass.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_manager.h"
#include "level/views/view_game_ui.h"
#include "level/work/grass/cut_grass_handler_electricity.h"
#include "level/work/grass/garden_views.h"
#include "level/work/grass/open_params.h"
#include "level/work/trim_hedge/src_role_cut_grass_wall.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"

using namespace construction;

namespace {

constexpr char kWorkArea[] = "可以割草检测区";
constexpr char kHint[] = "草墙提示";
constexpr char kSpark[] = "Assets/Arts/Prefabs/Fx/Fx_充电.prefab";
constexpr float kPaintMargin = 0.1f;  // added to the scale of the paint plane
constexpr float kFirstHintSeconds = 0.5f, kIdleSeconds = 5;
constexpr float kMinCharge = 0.1f;

Src_RoleCutGrassWall* CutterIn(const Collider* area, const Src_BaseRoleControl* role) {
  return area->Object()->name == kWorkArea ? role->Get<Src_RoleCutGrassWall>() : nullptr;
}

}  // namespace

// Preparing the garden's container

void Step_CutGrassWall::Furnish(HouseGeneractor& builder, SceneObject* container) {
  const auto paint = [&] {
    const SceneObject* hedge = container->NeedInChildren("GrassWall");
    const Vec3 scale = RendererOf(hedge, "GrassWall")->WorldBounds().Size() / kPlaneSide + kPaintMargin;
    Copy(Required(builder.levelConfig->template_cutGrassLand_paintPlane, "a paint plane"), container)
        ->SetLocalPlacement(hedge->LocalPosition(), Euler(-90, 0, 0), {scale.x, 1, scale.y});
  };
  const auto plant = [&] { return builder.SpwanNewGrass(container, /*isWall=*/true); };
  builder.CreateGrassSurface(container, {.paint = paint, .plant = plant});
}

void Step_CutGrassWall::ShowDone(SceneObject* hedge) {
  GrassStep::ShowDone(hedge);
  Show(hedge->FindInChildren(kHint), false);
}

// Beginning

GrassWork Step_CutGrassWall::Work() {
  const OpenParams_CutGrass& tuning = *OpenParams_CutGrass::Cached();
  return {.toolSize = tuning.grassCutWallParticleSize,
          .charge = tuning.electricity_wall,
          .use = tuning.electricityConsume,
          .drains = tuning.isOpenElectricityFunc_wall,
          .humsWhileCharging = true,
          .dropsStacks = true,
          .pushAside = tuning.grassStackDropHorForce_wall,
          .pushUp = tuning.grassStackDropUpForce_wall};
}

void Step_CutGrassWall::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  LayGrid();
  InitCutPlugin(Work(), GrassUpDirection::朝后);
  GrassStep::Init(node, thePlayer);
  CountItemsBy("mowing_hedge_drop_percent");

  view_wall = UI::NeedView<View_Wall_Greenhold>(View_Wall_Greenhold::kPath, UI::Layer::game);
  ShowBackButton(false);
  view_wall->btn_back->Need<engine::Button>()->AddListener([self = Ref(this)] {
    FeedBackManager::Instance()->ClickBtn();
    if (self) self->ReturnToMoveBehaviour();
  });

  StartRoutine(IEnum_CheckArrow());
  InitCompanions()
      ->SetSupplyLocation(TriggerOf(Area(kChargingArea)), /*finalNeedFull=*/false)
      ->SetCutGrassWallWork(gardenLogic->currStepTs->NeedChild(kWorkArea));
}

void Step_CutGrassWall::LayGrid() {
  const SceneObject& hedge = *gardenLogic->currStepTs;
  if (const CellGrass* built = GrassByCells()) {
    AddGrid(built->judgeInteractionUseCells.at(0));
    for (auto* leaves : hedge.GetAllInChildren<engine::WildLeaves>()) leaves->Object()->SetActive(false);
  } else {
    AddMaskedGrid(hedge.NeedInChildren<engine::ShellGrass>(true)->Object(),
                  *hedge.NeedChild(0)->Need<engine::Renderer>()->SharedMaterial(), EPlaneModel::XY,
                  {"_MainTex", "A", "CutGrassMaskTexture_cutGrassWall"});
  }
  Log("CutGrass Wall Count:", totalCellCount);
}

void Step_CutGrassWall::InitRole(Src_BaseRoleControl* role) {
  AddStackCarrier(role);
  role->roleToolsField->RecycleTrashChecker->SetActive(true);
  if (role->relationship != ERelationship::Dog) role->Add<Src_RoleCutGrassWall>()->Init(this, role);
}

Bounds Step_CutGrassWall::Face() const {
  return gardenLogic->currStepTs->NeedChild("GrassWall")->Need<engine::Renderer>()->WorldBounds();
}

// At work

Src_RoleCutGrassWall& Step_CutGrassWall::PlayersCutter() const {
  return *player->Need<Src_RoleCutGrassWall>();
}

void Step_CutGrassWall::UpdateTools() {
  for (const auto& [role, tool] : m_rolePaintDic) {
    if (tool) static_cast<Src_RoleCutGrassWall&>(*tool).Fsm->UpdateState(Time::FrameSeconds());
  }
  // Tells the AI when the tool's charge is used up. The AI also counts a charge of its own, which may last
  // longer.
  if (auto* supply = *CutGrassData::electricity <= 0 ? player->Get<AIOutCom_Supply>() : nullptr)
    supply->SetSupplyPercent(0);

  // The back button is hidden when the player uses the cutter for the first time. It must appear once the
  // hedge is finished, or the player would have to use up the charge to get the cutter down.
  const Src_RoleCutGrassWall& cutter = PlayersCutter();
  if (IsAllCut() && cutter.CutToolHead && !cutter.ShouldReturnToWalkState && !player->IsPlannerOn() &&
      *CutGrassData::electricity > 0) {
    ShowBackButton(true);
  }
}

void Step_CutGrassWall::ShowBackButton(bool shown) {
  if (view_wall) view_wall->btn_back->SetActive(shown);
}

// Shows how long the player has stood still. This uses the HUD's bucket bar, moved because the tool's charge
// is shown in its usual place.
void Step_CutGrassWall::ShowStandingBar() const {
  if (!view_wall) return;
  View_GameUI& hud = *PlayManager::instance->gameUI;
  hud.ShowFallBucketBar();
  hud.FallBucketBar->SetPosition(view_wall->Object()->NeedChild("standing")->Position());
  hud.FallBucketBar->NeedChild("icon")->SetActive(false);
}

void Step_CutGrassWall::ReturnToMoveBehaviour() {
  ShowBackButton(false);
  PlayersCutter().ShouldReturnToWalkState = true;
}

void Step_CutGrassWall::UpgradeCapacity() {
  GrassStep::UpgradeCapacity();
  const ESkillBuffType skill = SkillBuffManager::Instance()->CurrentUseItem;
  if (skill != ESkillBuffType::快速回收 && skill != ESkillBuffType::属性提升) return;
  RecoverPower(player, player->Object()->Position(), /*isTrigger=*/false);
  PlayersCutter().SetImmediatelyCutCheck();
}

// Doesn't call SetHold like the base class: that would disable MoveCtr(), which the cutter needs.
void Step_CutGrassWall::SetPauseRoleControl(bool inControl) {
  if (!player) return;
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) {
    if (role) role->SetCutGrassWallControll(inControl);
  }
}

void Step_CutGrassWall::RecoverPower(Src_BaseRoleControl* role, Vec3 flyTargetPos, bool isTrigger) {
  auto* work = role->Get<AIWorkCom_CutGrassWall>();
  if (work) work->AddFullElectricity();
  if (role == player) {
    if (isTrigger || *GameTest::s_isPlayAuto) return handler_electricity->ReplenishElectricity(flyTargetPos);
    return handler_electricity->ReplenishElectricityNotFly();
  }
  if (!work) return;  // a dog has nothing to charge
  role->Add<SrcOnObj_ElectricityToRole>()
      ->SetShootEffectStartPos(flyTargetPos)
      ->SetLeftPercent(0)
      ->SetFlyObj(Res::Need<Template>(kSpark));
}

void Step_CutGrassWall::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  GrassStep::SelfOnTriggerEnter(other, role);
  if (Src_RoleCutGrassWall* cutter = CutterIn(other, role)) {
    cutter->IsInWorkingArea = true;
    cutter->CheckElectricityUIEffect();
    Log("进入割草检测区");
  }
}

void Step_CutGrassWall::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  GrassStep::SelfOnTriggerExit(other, role);
  if (Src_RoleCutGrassWall* cutter = CutterIn(other, role)) {
    cutter->IsInWorkingArea = false;
    Log("离开割草检测区");
  }
}

// The arrow points to the hedge until the player works there, and again whenever the player is idle. It
// points to the can and the charger when they are needed.
Routine Step_CutGrassWall::IEnum_CheckArrow() {
  const Vec3 hedge = gardenLogic->currStepTs->NeedInChildren(kHint)->Position();
  const Ref<BackCarrierManager> back = CarrierOf(player);
  co_await Seconds(kFirstHintSeconds);
  while (!IsAllCut()) {
    co_await Until([&] { return back->CollectedCrashTilesCount() == 0 || IsAllCut(); });
    _v = hedge;
    co_await Until(
        [&] { return player->playerMoveAndAnimatorController->isWorking || back->IsFull() || IsAllCut(); });
    _v = kZero;
    float idleSeconds = 0;
    for (; !back->IsFull() && !IsAllCut(); co_await NextFrame()) {
      idleSeconds += Time::FrameSeconds();
      if (StaffTouchJoystick::CurrentRatioNoLimit() != 0 || player->isOutControll()) {
        idleSeconds = 0;
        _v = kZero;
      } else if (idleSeconds >= kIdleSeconds) {
        _v = hedge;
      }
      if (*CutGrassData::electricity > 0) continue;
      _v = Area(kChargingArea)->Position();
      co_await Until([this] { return *CutGrassData::electricity >= kMinCharge || IsAllCut(); });
    }
    _v = gardenLogic->currGabageBarrelAreaTs->Position();
    co_await NextFrame();
  }
  for (;; co_await NextFrame()) _v = PlaceOfRest();
}

// Once everything is cut, the arrow points to the next stack on the ground, or to the can.
Vec3 Step_CutGrassWall::PlaceOfRest() const {
  if (player->isCutGrass_Vertical) return kZero;
  const bool picksUp = !Ref(CarrierOf(player))->IsFull() && dropItemContainerTs->ChildCount() > 0;
  return picksUp ? dropItemContainerTs->NeedChild(0)->Position()
                 : gardenLogic->currGabageBarrelAreaTs->Position();
}

// The end

void Step_CutGrassWall::GameSuccess() {
  for (const auto& [role, tool] : m_rolePaintDic) {
    if (tool) tool->SwitchOff();  // the cutters must be back in the hands before the cheer
  }
  GrassStep::GameSuccess();
  gardenLogic->currStepTs->NeedInChildren(kHint)->SetActive(false);
}

void Step_CutGrassWall::OnDestroy() {
  if (view_wall) UI::destroyView<View_Wall_Greenhold>();
  GrassStep::OnDestroy();
}

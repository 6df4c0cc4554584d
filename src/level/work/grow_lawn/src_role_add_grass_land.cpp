/*
 * Waters the lawn for one worker, frame by frame. While there is water and bare ground below,
 * SelfUpdate paints, marks cells as grown and adds them to the worker's count. The pack holds no
 * amount of its own: its level follows from that count and two values stored at the last fill.
 * During a refill, time drives the level instead, until SetFull stores both values anew. Init must
 * run first, because the other methods use the tool parts that it finds.
 */
#include "level/work/grow_lawn/src_role_add_grass_land.h"

#include "characters/staff_ai_base.h"
#include "engine/assets/template.h"
#include "engine/painting/paint_brush.h"
#include "engine/particles/particle_emitter.h"
#include "framework/tessel/res.h"
#include "level/companions/ai_signals.h"
#include "level/level_goods.h"
#include "level/looping_audio_player.h"
#include "level/play_manager.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/skills/skill_buff_manager.h"
#include "level/views/view_game_ui.h"
#include "level/work/grass/cut_grass_handler_electricity.h"
#include "level/work/grass/grass_step.h"
#include "level/work/grass/open_params.h"
#include "state/tables/new_config.h"

namespace {
constexpr char kFlyingWater[] = "Assets/Arts/Prefabs/Fx/Fx_补水.prefab";
constexpr float kPaintOverhang = 0.1f;  // extra radius, so that no cell that counts as grown looks bare
constexpr float kFillSeconds = 1;       // from empty to full
}  // namespace

void Src_RoleAddGrassLand::Init(GrassStep* step, Src_BaseRoleControl* worker) {
  Bind(step, worker);
  curTool = role->roleToolsField->addGrassLand;
  curTool->SetActive(true);
  role->roleToolsField->addGrassLandArtObj->SetActive(true);
  _paintToolTrans = curTool->NeedInChildren<engine::PaintBrush>();
  _paintToolTrans->radius = _op->addGrassParticleSize / 2 + kPaintOverhang;
  drops_ = curTool->NeedChild("Fx_浇水")->Need<engine::ParticleEmitter>();
  // The emitter's own rate is kept because CutHeadAniHandle overwrites it with 0 whenever the
  // worker isn't working.
  _fx_waterOriginPsEmission = drops_->rateOverDistance;
  TakeCheckers(curTool);

  SceneObject* pack = Object()->NeedInChildren("人物操作工具_水背包");
  pack->SetActive(true);
  _waterTs = pack->NeedInChildren("污水");
  _waterOriginScaleY = _waterTs->LocalScale().y;
  // The pack starts full: level_ is 1 and lastPercent is 0 by default, so only the size of this
  // first fill has to be set.
  currWaterCapacityPercent = tankShare();

  _loopingAudioPlayer = CreateLoop(NewConfig::data_GamePlayAudios().种草);
  _loopingAudioPlayer1 = CreateLoop(NewConfig::data_GamePlayAudios().补充水分);
  SetWorkTriggers("idle_work_add_grass_land", "walk_work_add_grass_land");
  ShowWork();
}

// Watering

void Src_RoleAddGrassLand::SelfUpdate() {
  // CheckPositionHasGrass is false without a grid, so it must come before the dereference.
  if (IsReady() && !_isWaterEmpty && CheckPositionHasGrass()) Water(*RoomsGrid());
  if (triggerWaterFull) {
    // WaterCalc has to wait during a refill, or it would overwrite the rising level with the one
    // worked out from the cells. A worker who still has water can go on growing grass meanwhile.
    Refill();
  } else {
    WaterCalc();
  }
  // A worker whose water runs out at the barrel won't enter its trigger again, so the refill begins here.
  if (source_ && !triggerWaterFull && (_isWaterEmpty || IsSupplyEmpty())) BeginRefill();
  ShowWork();
}

// A dog waters by shaking itself, and only where it has stopped.
bool Src_RoleAddGrassLand::IsReady() const {
  return !role->IsFrozen() &&
         (role->relationship != ERelationship::Dog || role->AIController->IsCanNotMove());
}

bool Src_RoleAddGrassLand::CheckPositionHasGrass() const {
  const JudgeInteractionUseCell* grid = RoomsGrid();
  return grid && grid->IsNotInteractedByRadius(areaCheckerCellList.front()->Position(),
                                               _op->addGrassParticleSize / 2);
}

void Src_RoleAddGrassLand::Water(JudgeInteractionUseCell& grid) {
  Paint(*_paintToolTrans, grid);
  role->playerMoveAndAnimatorController->EnterWorkState();
  const std::span<const GridCell> grown =
      grid.SetInteracted2(curTool->Position(), _op->addGrassParticleSize / 2, role->ID);
  // This count is the only record of water use; every level shown is worked out from it.
  currClearJudgeCellNum += static_cast<int>(grown.size());
  ShowTufts(grown, true);
  if (stepLogic->grassObjs()) NoteCut(grid, grown);
}

void Src_RoleAddGrassLand::ShowWork() {
  CutHeadAniHandle();
  PlayAudioByState();
}

void Src_RoleAddGrassLand::CutHeadAniHandle() {
  drops_->rateOverDistance = IsWorking() ? _fx_waterOriginPsEmission : 0;
}

void Src_RoleAddGrassLand::PlayAudioByState() {
  // Both players are created alike in Init, so this one check stands for the two of them.
  if (!_loopingAudioPlayer) return;
  _loopingAudioPlayer->PlayAndVibrate(LooksAtWork());
  _loopingAudioPlayer1->Play(triggerWaterFull && !stepLogic->isSuccess);
}

// The pack

float Src_RoleAddGrassLand::tankShare() const { return ShareOf(role->capacity, LevelGoods()); }

// With 0.30 of the lawn grown by now and 0.25 at the last fill, 0.05 has been used.
float Src_RoleAddGrassLand::UsedShare() const { return curPercent() - lastPercent; }

float Src_RoleAddGrassLand::curPercent() const {
  return ShareOf(currClearJudgeCellNum, stepLogic->totalCellCount);
}

bool Src_RoleAddGrassLand::IsSupplyEmpty() const {
  const AIOutCom_Supply* supply = Get<AIOutCom_Supply>();
  return supply && supply->isSupplyEmpty();
}

// Shows how full the pack is, and stops the work when it is empty. A capacity upgrade makes the pack larger,
// so the same amount of water fills less of it.
void Src_RoleAddGrassLand::WaterCalc() {
  // Say that the last fill was worth 0.1 of the lawn and 0.04 is used: 0.6 of it is left. If an
  // upgrade has since raised tankShare() to 0.2, that fill takes up only half of the pack, so 0.3
  // is shown. The limit of 1 matters when tankShare() drops below the last fill.
  ShowLevel((1 - ShareOf(UsedShare(), currWaterCapacityPercent)) *
            std::min(ShareOf(currWaterCapacityPercent, tankShare()), 1.f));
  // The first test makes the steps below run once per emptying, not in every frame.
  if (_isWaterEmpty || UsedShare() <= currWaterCapacityPercent) return;
  SetEmpty(true);
  role->playerMoveAndAnimatorController->ImmediatelyStopWork();
}

void Src_RoleAddGrassLand::ComeToSource(SceneObject* trigger) {
  // Kept even when the pack is full, so that SelfUpdate can start a refill if the water runs out
  // here.
  source_ = trigger;
  if (!triggerWaterFull && level_ < 1) BeginRefill();
}

// Needs source_ to be set, which both callers ensure. Leaving the barrel doesn't stop the filling,
// since only SetFull clears triggerWaterFull.
void Src_RoleAddGrassLand::BeginRefill() {
  triggerWaterFull = true;
  if (role->IsLevelPlayer()) PlayManager::instance->gameUI->HideRoleHeadInfo();
  Add<SrcOnObj_ElectricityToRole>()
      ->SetShootEffectStartPos(source_->Position())
      ->SetFlyObj(Res::Need<Template>(kFlyingWater));
}

void Src_RoleAddGrassLand::Refill() {
  // Filling goes on from the current level: from 0.4 it takes 0.6 seconds. ShowLevel clamps to 1,
  // so the test below is met exactly when the pack is full.
  ShowLevel(level_ + Time::FrameSeconds() / kFillSeconds);
  if (level_ >= 1) SetFull();
}

void Src_RoleAddGrassLand::GeWaterFromOther() {
  if (SkillBuffManager::Instance()->CurrentUseItem == ESkillBuffType::快速补给) SetFull();
}

void Src_RoleAddGrassLand::SetFull() {
  // Makes UsedShare() zero again. Cells grown during the refill are thereby not charged to the new
  // fill.
  lastPercent = curPercent();
  // A changed capacity brings more or less water only from here on, at the next fill.
  currWaterCapacityPercent = tankShare();
  triggerWaterFull = false;
  ShowLevel(1);
  SetEmpty(false);
}

void Src_RoleAddGrassLand::SetEmpty(bool isEmpty) {
  _isWaterEmpty = isEmpty;
  // A companion's supply knows only empty and full; the levels between aren't passed on.
  if (auto* supply = Get<AIOutCom_Supply>()) supply->SetSupplyPercent(isEmpty ? 0 : 1);
  if (!role->IsLevelPlayer()) return;
  View_GameUI& hud = *PlayManager::instance->gameUI;
  if (!isEmpty) return hud.HideRoleHeadInfo();
  hud.UpdateRoleHeadInfo("空");
  hud.ShowRoleHeadInfo();
}

void Src_RoleAddGrassLand::ShowLevel(float level) {
  const float shown = Clamp01(level);
  // Skips the scene object when nothing has changed, as this is called in each frame.
  if (level_ == shown) return;
  level_ = shown;
  _waterTs->SetActive(level_ > 0);
  if (level_ > 0) _waterTs->SetLocalScale({1, waterScaleY(), 1});
}

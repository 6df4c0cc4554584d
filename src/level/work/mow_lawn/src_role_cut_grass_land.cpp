#include "level/work/mow_lawn/src_role_cut_grass_land.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/template.h"
#include "engine/debug/debug_draw.h"
#include "engine/painting/paint_brush.h"
#include "framework/tessel/alive_duration.h"
#include "framework/tessel/res.h"
#include "level/layer_manager.h"
#include "level/looping_audio_player.h"
#include "level/plot/cell_grass.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/work/grass/cut_grass_data.h"
#include "level/work/grass/open_params.h"
#include "level/work/mow_lawn/step_cut_grass_land.h"
#include "state/game_config.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kClippings[] = "Assets/Arts/Prefabs/后花园割草/Fx_草坪.prefab";
constexpr float kClippingSeconds = 0.5f;
constexpr float kPaintOverhang = 0.11f;  // across, so that no tuft stays on a cell that counts as cut
constexpr float kWorkHoldSeconds = 0.1f;
constexpr Vec3 kCheckerMarkSize{0.1f};

}  // namespace

void Src_RoleCutGrassLand::Init(Step_CutGrassLand* step, Src_BaseRoleControl* worker,
                                std::vector<std::shared_ptr<JudgeInteractionUseCell>> cells) {
  stepLogic = step;
  role = worker;
  m_judgeInteractionUseCell = std::move(cells);
  _op = OpenParams_CutGrass::Cached();
  _effectTemplate = Res::getRes<Template>(kClippings);
  radius_ = _op->grassCutLandParticleSize * 0.5f;

  curTool = role->roleToolsField->cutGrassLand;
  const Ref<SceneObject> art = role->roleToolsField->cutGrassLandArtObj;
  curTool->SetActive(true);
  art->SetActive(true);
  Log("curTool:", art->name);
  _cutToolEffectNodeTs = art->FindInChildren("特效点位");
  blade_ = art->FindContaining("roll");
  shaking_ = art->GetInChildren<engine::ClipPlayer>();
  brush_ = curTool->GetInChildren<engine::PaintBrush>();
  brush_->radius = (_op->grassCutLandParticleSize + kPaintOverhang) * 0.5f;

  if (role->IsLevelPlayer()) {
    _loopingAudioPlayer =
        Res::createObj(LoopingAudioPlayer::kTemplate, LayerManager::Instance()->StepTempLayer)
            ->Get<LoopingAudioPlayer>();
    _loopingAudioPlayer->InitClip(NewConfig::data_GamePlayAudios().割草坪);
  }
  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  driver.InitBaseTrigger("idle_base", "walk_base");
  driver.InitWorkTrigger("idle_base", "walk_work_polish");
  driver.InitWorkTime(kWorkHoldSeconds);
}

void Src_RoleCutGrassLand::SelfUpdate() {
  PlayAudioByState();
  CutHeadAniHandle();
  if (role->isOutControll() || *CutGrassData::electricity <= 0) return;
  JudgeInteractionUseCell* grid = GridWithGrass();
  if (!grid) return;
  Paint(*grid);
  role->playerMoveAndAnimatorController->EnterWorkState();
  Cut(*grid);
}

void Src_RoleCutGrassLand::SwitchOff() {
  role->playerMoveAndAnimatorController->isWorking = false;
  PlayAudioByState();
  CutHeadAniHandle();
}

// A garden is one room, however many lawns it has, and all of them count for the progress.
JudgeInteractionUseCell* Src_RoleCutGrassLand::GridWithGrass() const {
  if (role->curStandingRoomId < 0 || !brush_) return nullptr;
  for (const auto& grid : m_judgeInteractionUseCell) {
    if (grid->IsNotInteractedByRadius(brush_->Object()->Position(), radius_)) return grid.get();
  }
  return nullptr;
}

bool Src_RoleCutGrassLand::CheckPositionHasGrass() const { return GridWithGrass(); }

bool Src_RoleCutGrassLand::IsWorking() const { return role->playerMoveAndAnimatorController->isWorking; }

void Src_RoleCutGrassLand::PlayAudioByState() {
  if (blade_) blade_->SetActive(IsWorking());
  if (_loopingAudioPlayer) _loopingAudioPlayer->PlayAndVibrate(IsWorking());
}

void Src_RoleCutGrassLand::CutHeadAniHandle() {
  if (shaking_) shaking_->SetEnabled(IsWorking());
}

void Src_RoleCutGrassLand::Paint(const JudgeInteractionUseCell& grid) {
  if (GameConfig::instance->isGoogleDevice && !GameConfig::instance->EnablePaintPlane) return;
  // Down on the lawn: a mower that bobs above it would leave a narrower lane than it cuts.
  Vec3 place = brush_->Object()->Position();
  grid.GetArrayPos(place);
  brush_->Hit(place, brush_->Object()->Rotation());
}

void Src_RoleCutGrassLand::Cut(JudgeInteractionUseCell& grid) {
  const std::span<const GridCell> cut = grid.SetInteracted2(curTool->Position(), radius_, role->ID);
  if (cut.empty()) return;

  const bool showsClippings = _coro_grassCutEffect.IsRunning();
  if (const GrassObjGrid* tufts = stepLogic->grassObjs()) {
    for (const GridCell cell : cut) {
      if (SceneObject* tuft = tufts->At(cell.row, cell.column)) tuft->SetActive(false);
    }
    if (showsClippings) return;  // such a device notes the places only with each new burst
  }
  for (const GridCell cell : cut) CutGrassData::grassPosList->push_back(grid.GetWorldPos(cell));
  CutGrassData::grassDropPos = grid.GetWorldPos(cut[Random::Range(0, static_cast<int>(cut.size()))]);
  if (!showsClippings) _coro_grassCutEffect = StartRoutine(grassCutEffect());
}

Routine Src_RoleCutGrassLand::grassCutEffect() {
  if (SceneObject* clippings = Copy(_effectTemplate, _cutToolEffectNodeTs)) {
    clippings->Add<AliveDuration>()->setDuration(kClippingSeconds);
  }
  co_await Seconds(_op->grassCutTimeInterval);
}

void Src_RoleCutGrassLand::OnDebugGui() {
  using engine::DebugDraw;
  if (GameConfig::IsDebugOpen() && brush_)
    DebugDraw::Box(brush_->Object()->Position(), kCheckerMarkSize, DebugDraw::kGreen);
}

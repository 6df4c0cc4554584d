/*
 * Cuts the lawn below one worker's mower while the worker is under control and there is charge
 * left. SelfUpdate looks for a grid with uncut cells around the brush, paints there, and passes
 * the grid to Cut, which marks the cells, hides their tufts and throws clippings. Init has to come
 * first, as it finds the brush and sets both radii.
 */
#include "level/work/mow_lawn/src_role_cut_grass_land.h"

#include <stdexcept>

#include "engine/animation/clip_player.h"
#include "engine/assets/template.h"
#include "engine/painting/paint_brush.h"
#include "framework/tessel/res.h"
#include "level/looping_audio_player.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/work/grass/grass_step.h"
#include "level/work/grass/open_params.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kClippings[] = "Assets/Arts/Prefabs/后花园割草/Fx_草坪.prefab";
constexpr float kPaintOverhang = 0.11f;  // extra width, so that no tuft stays on a cell that counts as cut

}  // namespace

void Src_RoleCutGrassLand::Init(GrassStep* step, Src_BaseRoleControl* worker) {
  Bind(step, worker);
  _effectTemplate = Res::getRes<Template>(kClippings);
  radius_ = _op->grassCutLandParticleSize * 0.5f;

  curTool = role->roleToolsField->cutGrassLand;
  curTool->SetActive(true);
  BindArt();
  brush_ = curTool->NeedInChildren<engine::PaintBrush>();
  areaCheckerCellList = {brush_->Object()};
  // Both sizes are widths, hence the half. With a size of 1, cells are cut within 0.5 and the lawn
  // is painted within 0.555.
  brush_->radius = (_op->grassCutLandParticleSize + kPaintOverhang) * 0.5f;

  _loopingAudioPlayer = CreateLoop(NewConfig::data_GamePlayAudios().割草坪);
  SetWorkTriggers("idle_base", "walk_work_polish");
}

void Src_RoleCutGrassLand::BindArt() {
  const Ref<SceneObject> art = role->roleToolsField->cutGrassLandArtObj;
  // The art itself is required, but its blade and its shaking part may be missing, which
  // CutHeadAniHandle allows for.
  if (!art) throw std::runtime_error(role->Object()->Path() + " needs a 人物操作工具_草坪割草机 in its hand");
  art->SetActive(true);
  Log("curTool:", art->name);
  _cutToolEffectNodeTs = art->FindInChildren("特效点位");
  blade_ = art->FindContaining("roll");
  shaking_ = art->GetInChildren<engine::ClipPlayer>();
}

void Src_RoleCutGrassLand::SelfUpdate() {
  // Comes before the tests, so that blade, shaking and sound are also updated when the mower can't
  // cut.
  ShowWork();
  if (role->isOutControll() || *CutGrassData::electricity <= 0) return;
  JudgeInteractionUseCell* grid = GridWithGrass();
  if (!grid) return;
  Paint(*brush_, *grid);
  role->playerMoveAndAnimatorController->EnterWorkState();
  Cut(*grid);
}

// A garden counts as one room, however many lawns it has, so all of them are searched.
JudgeInteractionUseCell* Src_RoleCutGrassLand::GridWithGrass() const {
  // A negative id means that the worker stands in no room. The brush is null until Init has run.
  if (role->curStandingRoomId < 0 || !brush_) return nullptr;
  for (const auto& grid : m_judgeInteractionUseCell) {
    // The first grid with grass wins, so on the border of two lawns one update cuts only one of
    // them.
    if (grid->IsNotInteractedByRadius(brush_->Object()->Position(), radius_)) return grid.get();
  }
  return nullptr;
}

bool Src_RoleCutGrassLand::CheckPositionHasGrass() const { return GridWithGrass(); }

void Src_RoleCutGrassLand::ShowWork() {
  CutHeadAniHandle();
  PlayAudioByState();
}

void Src_RoleCutGrassLand::CutHeadAniHandle() {
  if (blade_) blade_->SetActive(LooksAtWork());
  if (shaking_) shaking_->SetEnabled(LooksAtWork());
}

void Src_RoleCutGrassLand::PlayAudioByState() {
  if (_loopingAudioPlayer) _loopingAudioPlayer->PlayAndVibrate(LooksAtWork());
}

void Src_RoleCutGrassLand::Cut(JudgeInteractionUseCell& grid) {
  // The search went around the brush, but the cut goes around curTool, so the result can be empty
  // although grass was found.
  const std::span<const GridCell> cut = grid.SetInteracted2(curTool->Position(), radius_, role->ID);
  if (cut.empty()) return;
  ShowTufts(cut, false);
  if (stepLogic->grassObjs() && ShowsClippings()) return;
  NoteCut(grid, cut);
  ThrowClippings(_effectTemplate, _cutToolEffectNodeTs);
}

/*
 * Gives the tools of a grass step their shared parts: finding the grid to work on, painting the
 * cut lane, recording cut cells and throwing clippings. A derived tool calls Bind first, which
 * stores the step, the worker and the grids and enters the tool in the step's table. From then on
 * the step drives it through SelfUpdate and ends it with SwitchOff. The grids are shared with the
 * step, so cells that a tool marks count towards the progress.
 */
#include "level/work/grass/grass_tool.h"

#include "engine/assets/template.h"
#include "engine/debug/debug_draw.h"
#include "engine/painting/paint_brush.h"
#include "framework/tessel/alive_duration.h"
#include "level/looping_audio_player.h"
#include "level/plot/cell_grass.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_base_role_control.h"
#include "level/work/grass/grass_step.h"
#include "level/work/grass/open_params.h"
#include "state/game_config.h"

namespace {
constexpr float kClippingSeconds = 0.5f;
constexpr float kWorkHoldSeconds = 0.1f;
constexpr Vec3 kCheckerMarkSize{0.1f};
}  // namespace

void GrassTool::Bind(GrassStep* step, Src_BaseRoleControl* worker) {
  stepLogic = step;
  role = worker;
  // Copies the list of pointers. The cells stay shared, but a grid that the step adds after this
  // is unknown to the tool.
  m_judgeInteractionUseCell = step->stepJudgeInteractionUseCellList;
  _op = OpenParams_CutGrass::Cached();
  step->m_rolePaintDic[worker] = this;
}

void GrassTool::SetWorkTriggers(std::string_view idle, std::string_view move) const {
  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  driver.InitBaseTrigger("idle_base", "walk_base");
  driver.InitWorkTrigger(idle, move);
  driver.InitWorkTime(kWorkHoldSeconds);
}

LoopingAudioPlayer* GrassTool::CreateLoop(std::shared_ptr<engine::AudioClip> sound) const {
  return role->IsLevelPlayer() ? LoopingAudioPlayer::ForWork(std::move(sound)) : nullptr;
}

void GrassTool::TakeCheckers(const SceneObject* tool) {
  SceneObject* checkers = Ref(tool)->NeedInChildren("检测范围");
  checkers->SetActive(true);
  // Starts afresh, so that a call for a new model drops the checkers of the old one.
  areaCheckerCellList.clear();
  for (SceneObject* checker : checkers->Children()) {
    if (checker->IsActiveSelf()) areaCheckerCellList.push_back(checker);
  }
  if (areaCheckerCellList.empty()) Error(checkers->Path(), " has no active child, so its tool finds no work");
}

void GrassTool::OnDebugGui() {
  if (!GameConfig::IsDebugOpen()) return;
  for (const Ref<SceneObject>& checker : areaCheckerCellList)
    engine::DebugDraw::Box(checker->Position(), kCheckerMarkSize, engine::DebugDraw::kGreen);
}

// Room ids index the grids. With two grids, rooms 0 and 1 have one, while -1 and 2 give null. A
// tool without checkers gets null too, so callers have to test the result.
JudgeInteractionUseCell* GrassTool::RoomsGrid() const {
  const int room = role->curStandingRoomId;
  const bool hasOne =
      room >= 0 && room < std::ssize(m_judgeInteractionUseCell) && !areaCheckerCellList.empty();
  return hasOne ? m_judgeInteractionUseCell[room].get() : nullptr;
}

bool GrassTool::IsWorking() const { return role->playerMoveAndAnimatorController->isWorking; }
bool GrassTool::LooksAtWork() const { return role->playerMoveAndAnimatorController->LooksAtWork(); }

void GrassTool::SwitchOff() {
  // Ends the work before ShowWork, which is to update blades, effects and sounds to the new state.
  role->playerMoveAndAnimatorController->EndWork();
  ShowWork();
}

// Paints at the height of the grid's plane. The brush is a sphere, so a tool that bobs above the plane would
// paint a narrower lane than it cuts.
void GrassTool::Paint(engine::PaintBrush& brush, const JudgeInteractionUseCell& grid) {
  if (GameConfig::instance->isGoogleDevice && !GameConfig::instance->EnablePaintPlane) return;
  brush.Hit(grid.ProjectOntoSurface(brush.Object()->Position()), brush.Object()->Rotation());
}

void GrassTool::NoteCut(const JudgeInteractionUseCell& grid, std::span<const GridCell> cells) {
  // Without a cell there is nothing to pick at random below, and the last drop position stays as
  // it is.
  if (cells.empty()) return;
  for (const GridCell cell : cells) CutGrassData::grassPosList->push_back(grid.GetWorldPos(cell));
  CutGrassData::grassDropPos = grid.GetWorldPos(cells[Random::Range(0, static_cast<int>(cells.size()))]);
}

void GrassTool::ShowTufts(std::span<const GridCell> cells, bool shown) const {
  const GrassObjGrid* tufts = stepLogic->grassObjs();
  if (!tufts) return;
  for (const GridCell cell : cells) {
    if (SceneObject* tuft = tufts->At(cell.row, cell.column)) tuft->SetActive(shown);
  }
}

void GrassTool::ThrowClippings(const std::shared_ptr<Template>& effect, SceneObject* node) {
  // The running routine serves as the time limit: calls are dropped, not queued, until its wait is
  // over.
  if (!ShowsClippings()) _coro_grassCutEffect = StartRoutine(grassCutEffect(effect, node));
}

// Takes its parameters by value, because a routine can outlive the references of its caller.
Routine GrassTool::grassCutEffect(std::shared_ptr<Template> effect, Ref<SceneObject> node) {
  // Each copy removes itself after half a second, whatever the interval is. At an interval of 0.2
  // s, the bursts from 0, 0.2 and 0.4 s are visible together. If there is no copy, the wait still
  // follows.
  if (SceneObject* clippings = Copy(effect, node))
    clippings->Add<AliveDuration>()->setDuration(kClippingSeconds);
  co_await Seconds(_op->grassCutTimeInterval);
}

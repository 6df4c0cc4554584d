/*
 * Trims a hedge in one routine: the role walks up to the work area, raises the cutter and then
 * moves the cutter's head from cell to cell, frame by frame. The cut ends when the charge is used
 * up, all is cut or the head is gone, and StopWork can end it earlier; both ways lead through
 * EndCut. The charge outlives a single cut, and AddFullElectricity restores it.
 */
#include "level/companions/ai_work_com_cut_grass_wall.h"

#include "characters/staff_ai_base.h"
#include "level/companions/ai_signals.h"
#include "level/pause_game.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/src_player_control.h"
#include "level/work/grass/open_params.h"
#include "level/work/trim_hedge/src_role_cut_grass_wall.h"

namespace {
constexpr float kSettleSeconds = 0.2f;
constexpr float kCutterRisesSeconds = 0.3f;
constexpr int kCellSearchRadius = 4;
}  // namespace

AIWorkCom_CutGrassWall* AIWorkCom_CutGrassWall::SetWorkTriggerArea(SceneObject* area) {
  _workTriggerAreaTs = area;
  return this;
}

void AIWorkCom_CutGrassWall::OnStart() {
  _aiOutCom_saw = Add<AIOutCom_CutGrassWallSaw>();
  _op = OpenParams_CutGrass::Cached();
  originElectricity = role->IsLevelPlayer() ? _op->electricity_wall : _op->electricity_wall_friend;
  currElectricity = originElectricity;
  _aiOutCom_supply = Get<AIOutCom_Supply>();
}

void AIWorkCom_CutGrassWall::OnDestroy() {
  AIWorkCom_Base::OnDestroy();
  EndCut();
}

void AIWorkCom_CutGrassWall::AddFullElectricity() {
  SetSupply(1);
  currElectricity = originElectricity;
}

void AIWorkCom_CutGrassWall::SetSupply(float percent) {
  if (_aiOutCom_supply) _aiOutCom_supply->SetSupplyPercent(percent);
}

Ref<SceneObject> AIWorkCom_CutGrassWall::Head() const { return _aiOutCom_saw->sawTs; }

void AIWorkCom_CutGrassWall::DoWork() {
  if (!cutWall_.IsRunning()) cutWall_ = StartRoutine(CutWall());
}

void AIWorkCom_CutGrassWall::StopWork() {
  cutWall_.Stop();
  EndCut();
}

// However a cut ends, the cutter must come down, or the role could never walk again.
void AIWorkCom_CutGrassWall::EndCut() {
  // During the walk nothing is raised yet, and after a finished cut a second call has nothing left
  // to do.
  if (!isWorking) return;
  isWorking = false;
  u_workPos = kZero;
  if (Src_RoleCutGrassWall* worker = Get<Src_RoleCutGrassWall>()) {
    worker->IsPrepareToCut = false;
    worker->ShouldReturnToWalkState = true;  // even if the cutter is still going up
  }
}

Routine AIWorkCom_CutGrassWall::CutWall() {
  // An empty judge list also counts as all interacted, so front() below has an element.
  isAllInteracted = AllInteracted();
  if (isAllInteracted) co_return;

  Vec3 stand = workTriggerAreaPos();
  // Only x comes from the cell. With the area at x 5 and the cell at x 8, the role stands at x 8
  // and keeps the area's depth.
  stand.x = _judgeCellList.front()->GetClosestPos(RolePosition(), _dic_hardPos).x;
  while (!HasArrivedAt(stand)) {
    Planner()->GoToTargetPosition(stand);
    co_await NextFrame();
  }

  isWorking = true;
  co_await Seconds(kSettleSeconds);
  Ref(Get<Src_RoleCutGrassWall>())->IsPrepareToCut = true;
  co_await Seconds(kCutterRisesSeconds);
  while (Head() && (PauseGame::IsPaused() || CutOn())) co_await NextFrame();
  EndCut();
  Log("_path.Clear");
}

bool AIWorkCom_CutGrassWall::CutOn() {
  // A pause skips this call and costs no charge. A charge of 10 with a consumption of 2 lasts 5
  // seconds of cutting.
  currElectricity -= Time::FrameSeconds() * _op->electricityConsume;
  Working();
  SetSupply(currElectricity > 0 ? 1 : 0);
  return currElectricity > 0 && !AllInteracted();
}

void AIWorkCom_CutGrassWall::Working() {
  if (!Head()) return;
  if (u_workPos == kZero || _isWorkPosChanged) ChooseWorkPos();
  if (isAllInteracted) return;

  const Vec3 from = Head()->Position(), to(u_workPos.x, u_workPos.y, from.z);
  // The next call picks another cell; this one still moves the head.
  if (Distance(from, to) < _op->grassCutWallParticleSize / 2) _isWorkPosChanged = true;
  Head()->SetPosition(engine::MoveTowards(from, to, Time::FrameSeconds() * role->moveSpeed));
}

Vec3 AIWorkCom_CutGrassWall::WorkPos() {
  if (_judgeCellList.empty() || !Head()) return kZero;
  const Vec3 head = Head()->Position();
  return _judgeCellList.back()->GetClosestPos_New({head.x, head.y, 0}, _dic_hardPos, kCellSearchRadius);
}

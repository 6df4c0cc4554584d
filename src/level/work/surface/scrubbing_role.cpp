/*
 * Drives a scrubbing brush with a limited tank between two states, PaintPause and Paint.
 * UpdatePaintState reads the checkers and asks DoChangeState for a delayed change; when the wait
 * is over, ChangeState checks the floor again before it switches. While painting, strokes are laid
 * if the brush moves or is still running on after the stick's release, and an empty tank forces
 * the pause at once. Emptying the dirty water is shown as a row of drops while the water sinks.
 */
#include "level/work/surface/scrubbing_role.h"

#include "characters/staff_touch_joystick.h"
#include "engine/painting/paint_brush.h"
#include "engine/routines/tween.h"
#include "level/play_manager.h"
#include "level/roles/src_base_role_control.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "level/work/surface/src_paint_continuity_decal.h"
#include "state/tables/new_config.h"

using enum EPlayerState;

namespace {

constexpr char kCheckers[] = "涂抹范围";
// With less room in the tank, the brush stops as soon as the stick is released (see paintDiffuseDistance).
constexpr float transitionValue = 0.02f;

constexpr int kDropsPerTank = 10;
constexpr float kDropInterval = 0.1f;
constexpr float kDropJumpHeight = 2;
constexpr float kSlowestFlight = 0.5f, kFastestFlight = 0.1f;
constexpr int kSlowDrops = 8;  // the first drops, which fly slowest; each later one is a little faster

// With 10 drops, indexes 0 to 8 take 0.5 seconds and index 9 is halfway to the fastest, 0.3. With
// 8 drops or fewer, the division is never reached.
float FlightSeconds(int index, int count) {
  return Lerp(kSlowestFlight, kFastestFlight,
              index < kSlowDrops ? 0 : ShareOf(index - kSlowDrops, count - kSlowDrops));
}

}  // namespace

void ScrubbingRole::BeginScrubbing(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids,
                                   engine::PaintBrush* brush) {
  TakeBrush(step, worker, std::move(grids), brush, kCheckers);
  paintDiffuseDistance = NewConfig::CommonValue("push_spread_forward_distance");
  paintDiffuseSpeed = NewConfig::CommonValue("push_spread_forward_speed");
  ScrubbingRole::SwitchInit(0);
  CancelChange();  // a pending pause would delay the new brush
  role->state = PaintPause;
  lastPos = brush->Object()->Position();
}

void ScrubbingRole::SwitchInit(float used) {
  lastTotalPaintRatio = m_totalPaintRatio();
  m_curRemainPaintRatio = std::max(0.f, lastTotalPaintRatio - used);
  if (!role->IsLevelPlayer()) return;
  View_GameUI& hud = *PlayManager::instance->gameUI;
  if (m_curRemainPaintRatio > 0) {
    hud.HideRoleHeadInfo();
  } else {
    hud.ShowRoleHeadInfo();
  }
}

// Scrubbing and pausing

bool ScrubbingRole::HasBrushMoved() const {
  return !engine::SamePosition(curPaintTool->Object()->Position(), lastPos);
}

void ScrubbingRole::IsAlphaPaintPosition() {
  // While the brush paints and moves, a result of "all finished" is kept instead of read again.
  // New work below it therefore can't cancel a pending pause until the brush stands still.
  if (role->state != Paint || HasBrushMoved() || !m_isAllPaintCheckColor) ReadCheckers();
}

void ScrubbingRole::UpdatePaintState() {
  if (role->state == PaintPause) {
    IsAlphaPaintPosition();
    if (m_curRemainPaintRatio > 0 && !m_isAllPaintCheckColor) {
      DoChangeState(role->aniIdleToPaintDelTime);
    } else {
      CancelChange();
    }
  } else if (role->state == Paint && canCutFallPaintAni) {
    // Reads before painting, so the checkers judge the floor without the stroke that is about to
    // be made.
    IsAlphaPaintPosition();
    PaintPainting();
    if (m_curRemainPaintRatio > 0) {
      DoChangeState(role->aniPaintToIdleDelTime);
    } else {
      m_curPaintDiffuseDistance = 0;
      CancelChange();
      role->state = PaintPause;
    }
  }
  paintContinuityDecal->UpdatePosition();
  // Must stay last, because HasBrushMoved compares against this position in the calls above.
  lastPos = curPaintTool->Object()->Position();
}

void ScrubbingRole::DoChangeState(float waitSeconds) {
  if (role->state == Paint && !m_isAllPaintCheckColor) return CancelChange();
  // Keeps the wait that is already running. Restarting it on each call would put the change off
  // forever.
  if (IsChangePending()) return;
  // Gives the brush its run-on distance again, to be used up during the wait before the pause.
  if (role->state == Paint) m_curPaintDiffuseDistance = 0;
  StartChange(waitSeconds);
}

void ScrubbingRole::ChangeState() {
  IsAlphaPaintPosition();
  if (role->state == PaintPause && !m_isAllPaintCheckColor) {
    role->state = Paint;
    // The full distance means that nothing is left to run on, so a fresh start doesn't spread
    // paint by itself.
    m_curPaintDiffuseDistance = paintDiffuseDistance;
    RestartFallPaintIn(0);
  } else if (role->state == Paint && m_isAllPaintCheckColor) {
    role->state = PaintPause;
  }
}

void ScrubbingRole::PaintPainting() {
  const bool isSteered = StaffTouchJoystick::CurrentRatio() != 0;
  // After the stick is released, painting goes on without movement until the distance is used up.
  // Otherwise a stroke needs both someone steering and a brush that has moved.
  if (!isSteered && m_curPaintDiffuseDistance < paintDiffuseDistance &&
      m_curRemainPaintRatio > transitionValue) {
    m_curPaintDiffuseDistance =
        std::min(m_curPaintDiffuseDistance + Time::StepSeconds() * paintDiffuseSpeed, paintDiffuseDistance);
  } else if (!(isSteered || role->IsPlannerOn()) || !HasBrushMoved()) {
    return;
  }
  Decal();
  RefreshPaintProgress();
}

// The tank

void ScrubbingRole::ShowWater(float share) {
  const auto [water, fullScale] = GetTank();
  water->SetLocalScale(share > 0 ? fullScale * Vec3(1, std::min(share, 1.f), 1) : kZero);
}

float ScrubbingRole::PushDirtyWaterObj(float amount) {
  if (amount <= 0) return 0;
  const float usePer = ShareOf(amount, m_totalPaintRatio());
  // Half a tank gives 5 drops and a returned time of 0.5 seconds. A fiftieth would round down to
  // none, so at least one drop falls.
  const int count = std::max(ToInt(usePer * kDropsPerTank), 1);
  isPushDirtyWater = true;
  StartRoutine(Pour(count, std::min(usePer, 1.f)));
  return count * kDropInterval;
}

Routine ScrubbingRole::Pour(int count, float shareOfTank) {
  for (int left = count - 1; left >= 0; --left) {
    co_await Seconds(kDropInterval);
    if (stepLogic->isSuccess) co_return;  // or drops would fly past the cheering workers
    ReleaseDrop(GetTank().water->Position(), FlightSeconds(count - 1 - left, count), left == 0);
    // The level follows the drops still to come: for 5 drops from half a tank it goes 0.4, 0.3,
    // 0.2, 0.1, 0. Once the flag is cleared elsewhere, drops go on falling but the water is left
    // alone.
    if (isPushDirtyWater) ShowWater(shareOfTank * left / count);
  }
  isPushDirtyWater = false;
}

void ScrubbingRole::FlingDrop(SceneObject* drop, Vec3 to, float flightSeconds) {
  engine::Tween::Jump(drop, to, kDropJumpHeight, flightSeconds);
}

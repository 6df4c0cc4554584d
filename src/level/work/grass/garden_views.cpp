/*
 * Shows the tool's charge, its warnings and the cutter's hints by switching objects and playing or
 * resetting effects. Both views only carry out orders: when a warning is due or a hint has been
 * followed is decided by their callers.
 */
#include "level/work/grass/garden_views.h"

#include "engine/assets/describe.h"
#include "engine/interface/image.h"
#include "engine/particles/effect_player.h"

namespace {
constexpr float kNoPowerSeconds = 1;
}

// Lists the references only. The warning switch and the timer handle are left out, as they are
// run-time state that starts off and empty.
void View_Common_Greenhold::Describe(Type<View_Common_Greenhold>& type) {
  type.Fields<&View_Common_Greenhold::obj_electricity, &View_Common_Greenhold::img_progressBar,
              &View_Common_Greenhold::ani_redHint, &View_Common_Greenhold::ani_redHintOnce,
              &View_Common_Greenhold::ani_filledFull, &View_Common_Greenhold::ani_noPower,
              &View_Common_Greenhold::ui_noPower, &View_Common_Greenhold::btn_quickFinish,
              &View_Common_Greenhold::guideHint1, &View_Common_Greenhold::guideHint2,
              &View_Common_Greenhold::guideHint3>();
}
DESCRIBED(View_Common_Greenhold);

void View_Common_Greenhold::OnWake() {
  ui_noPower->SetActive(false);
  guideHint1->SetActive(false);
  guideHint3->SetActive(false);
}

void View_Common_Greenhold::SetProgressBar(float value) { img_progressBar->SetFill(value); }

void View_Common_Greenhold::SH_RedHint(bool show) {
  if (!_lowElectricitySwitch) return;
  if (show) {
    ani_redHint->Play();
  } else {
    ani_redHint->Reset();
  }
}

// Resets the warning in both directions. Once the switch is off, SH_RedHint returns early, so it
// could no longer end a warning that is still playing.
void View_Common_Greenhold::LowElectricityRedHintSwitch(bool on) {
  _lowElectricitySwitch = on;
  ani_redHint->Reset();
}

void View_Common_Greenhold::DoAni_FillFull() { ani_filledFull->Play(); }

void View_Common_Greenhold::DoAni_NoPower() {
  if (!Object()->IsActive()) return;  // the day is over
  // Cancels the reset that an earlier call left pending. With calls at 0 s and 0.6 s, that reset
  // would otherwise end the second warning at 1 s instead of 1.6 s.
  _coro_NoPower.Stop();
  ani_noPower->Reset();
  ani_noPower->Play();
  ani_redHintOnce->Play();
  _coro_NoPower = Delay(this, kNoPowerSeconds, [this] { ani_noPower->Reset(); });
}

void View_Common_Greenhold::ShowGuide1() { guideHint1->SetActive(true); }

void View_Common_Greenhold::ShowGuide2() { guideHint1->SetActive(false); }

void View_Common_Greenhold::HideGuide12() {
  guideHint1->SetActive(false);
  guideHint2->SetActive(false);
}

void View_Common_Greenhold::ShowGuide3() {
  HideGuide12();
  guideHint3->SetActive(true);
}

void View_Common_Greenhold::GuideEnd() { guideHint3->SetActive(false); }

void View_Wall_Greenhold::Describe(Type<View_Wall_Greenhold>& type) {
  type.Fields<&View_Wall_Greenhold::btn_back>();
}
DESCRIBED(View_Wall_Greenhold);

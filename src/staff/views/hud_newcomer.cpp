#include "staff/views/hud_newcomer.h"

#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/storage/saves.h"
#include "staff/tasks/staff_task_go_to_guide.h"
#include "state/save/game_data.h"

namespace {
constexpr char kMetKey[] = "HudNewcomerMet";  // the day whose button he has pressed on that day
constexpr float kUntilHand = 1;
constexpr float kHandSeconds = 6;
}  // namespace

void HudNewcomer::Describe(Type<HudNewcomer>& type) { type.Fields<&HudNewcomer::day, &HudNewcomer::hand>(); }
DESCRIBED(HudNewcomer);

void HudNewcomer::Show(bool show) {
  auto* group = Object()->GetOrAdd<engine::CanvasGroup>();
  group->SetAlpha(show ? 1 : 0);
  group->SetCatchesTouches(show);
}

void HudNewcomer::OnStart() {
  for (engine::Button* button : Object()->GetAllInChildren<engine::Button>(true)) {
    button->AddListener([this] {
      if (IsNewToday()) engine::Saves::Preferences().Set(kMetKey, day);
    });
  }
}

void HudNewcomer::OnEnable() {
  Show(GameData::CurrLevel() >= day);
  if (hand && !isIntroduced_ && IsNewToday()) StartRoutine(Introduce());
}

bool HudNewcomer::IsNewToday() const {
  return GameData::CurrLevel() == day && engine::Saves::Preferences().Get(kMetKey, 0) != day;
}

// What takes the HUD away ends it, and what comes in the first second puts it off.
Routine HudNewcomer::Introduce() {
  co_await Seconds(kUntilHand);
  const Ref<StaffTaskGoToGuide> guide = StaffTaskGoToGuide::Instance();
  if (!guide) co_return;  // he has left the house
  isIntroduced_ = true;
  guide->ShowHand(Object());
  const float end = Time::Game() + kHandSeconds;
  co_await Until([this, end] { return Time::Game() >= end || !IsNewToday(); });  // he has pressed it
  if (guide) guide->HideFinger();
}

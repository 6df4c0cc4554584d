/*
 * Works out a short name for what the screen shows in each frame and passes it on through onMoment
 * when it differs from the last one. CurrentMoment() derives the name from the game's state alone;
 * OnFrame() keeps the last name in moment_ and compares.
 */
#include "app/moment_logger.h"

#include "framework/tessel/ui.h"
#include "level/play_manager.h"
#include "staff/stories/staff_story_manager.h"
#include "state/spec_level_handle.h"
#include "views/view_transitions.h"

namespace {

std::string CurrentMoment() {
  const PlayManager* level = PlayManager::instance;
  const View_Transitions* curtain = UI::getView<View_Transitions>();
  // Tested first, so a closed curtain counts as dark both at home and in a level.
  if (curtain && curtain->TouchMask->IsActive()) return "dark";
  if (!level) return StaffStoryManager::IsPlaying() ? "story" : "home";
  const DayPhase phase = level->Phase();
  if (phase == DayPhase::Greeting) return "greeting";
  if (phase == DayPhase::Cheer) return "cheer";
  if (phase == DayPhase::Result) return "result";
  // Any other phase counts as work and is named after the current step's type, with "park_" in
  // front while s_canEnter is set. A change of step therefore starts a new moment too.
  const std::string work = Concat(level->currentStepType);
  return SpecLevelHandle::s_canEnter ? "park_" + work : work;
}

}  // namespace

MomentLogger* MomentLogger::Begin() {
  SceneObject* object = SceneObject::Create("MomentLogger");
  object->KeepAcrossScenes();
  return object->Add<MomentLogger>();
}

void MomentLogger::OnFrame() {
  std::string now = CurrentMoment();
  if (now == moment_) return;
  moment_ = std::move(now);
  // onMoment is called without a check, and an empty std::function throws, so set it right after
  // Begin(). `now` has been moved from, hence moment_.
  onMoment(Time::Real(), moment_);
}

/*
 * Looks up the control that a story wants tapped, and separately watches the story manager to
 * report stories that have ended. The lookups are static and keep no state; only the reporting
 * uses watched_ and name_.
 */
#include "app/story_bot.h"

#include "app/finger.h"
#include "engine/interface/pointer.h"
#include "staff/shop/staff_ui_gift.h"
#include "staff/stories/staff_story_base.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/stories/staff_view_guide.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_view_main_ui.h"

namespace {

SceneObject* GuidedControl() {
  const Ref<StaffView_Guide> guide = StaffView_Guide::Shown();
  return guide ? guide->Control() : nullptr;
}

bool PointsAtPlay() {
  return StaffView_MainUI::UI_ButtonDownProp &&
         GuidedControl() == StaffView_MainUI::UI_ButtonDownProp->btnPlay;
}

}  // namespace

bool StoryBot::WantsAttention() { return StaffStoryManager::IsPlaying() && !PointsAtPlay(); }

// The guide's control goes first, then a free gift that has a point to tap, and last the close
// button of a story's window.
SceneObject* StoryBot::NextTap() {
  if (SceneObject* control = GuidedControl()) return control;
  const Ref<StaffUI_Gift> gift = StaffView_MainUI::UINode_Gift;
  if (gift && gift->bool_FreeGet && engine::TapPointOf(gift->button_RootTs)) return gift->button_RootTs;
  return Finger::CloseButton(Finger::Window::OfAStory);
}

void StoryBot::OnLateFrame() {
  // The story object may be gone by now, which is why its name was saved when it was first seen.
  // Clearing name_ afterwards makes sure that a story is reported once.
  if (!name_.empty() && (!watched_ || watched_->IsCleared())) {
    if (onStory) onStory(name_);
    name_.clear();
  }
  const Ref<StaffStoryManager> stories = StaffStoryManager::Instance();
  // A story that is still current after its report isn't picked up again.
  if (!stories || !stories->currentStory || stories->currentStory == watched_) return;
  watched_ = stories->currentStory;
  const std::string& file = watched_->Object()->name;
  // Keeps what follows the first underscore: "StaffStory_1" becomes "1". Without an underscore,
  // find() returns npos, npos + 1 wraps to 0, and the whole name is kept.
  name_ = file.substr(file.find('_') + 1);
}

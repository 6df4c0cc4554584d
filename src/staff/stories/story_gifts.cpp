/*
 * Keeps the name of one promised story in the staff save until its gift is given; a new promise
 * replaces the one before.
 */
#include "staff/stories/story_gifts.h"

#include "engine/assets/template.h"
#include "engine/storage/saves.h"
#include "staff/stories/staff_story_base.h"
#include "staff/stories/staff_story_manager.h"
#include "state/save/staff_save_data.h"

namespace {
constexpr char kPromisedStory[] = "Key_Staff_Promised_Story";
}

void StoryGifts::Promise(const std::string& storyName) {
  StaffSaveData::File().Set(kPromisedStory, storyName);
}
void StoryGifts::MarkGiven() { Promise(""); }

void StoryGifts::GiveWhatIsOwed() {
  const std::string name = StaffSaveData::File().Get<std::string>(kPromisedStory, "");
  const std::shared_ptr<Template> story = name.empty() ? nullptr : StaffStoryManager::NamedStory(name);
  // A story that isn't loaded yet keeps its promise for a later call.
  if (!story) return;
  MarkGiven();
  story->Root()->Need<StaffStoryBase>()->GiveWithoutScene();
}

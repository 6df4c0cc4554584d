#pragma once

#include <string>

// Some named stories bring a gift: the coupons, the dog, the gold for the farm's first floor. A story plays
// once, some seconds after its task's reward, so a player who is gone by then gets the gift without it
// (StaffStoryBase::GiveWithoutScene).
namespace StoryGifts {

void Promise(const std::string& storyName);  // in the same save as the task's reward
void MarkGiven();                            // the story has saved its gift itself
void GiveWhatIsOwed();                       // on coming home, before the family is made

}  // namespace StoryGifts

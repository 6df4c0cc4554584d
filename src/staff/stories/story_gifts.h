#pragma once

#include <string>

// Some named stories bring a gift: the coupons, the dog, the gold for the farm's first floor. A story plays
// only once, some seconds after its task's reward. A player who quits before that gets the gift without the
// story (StaffStoryBase::GiveWithoutScene).
namespace StoryGifts {

void Promise(const std::string& storyName);  // call it in the frame that pays the task's reward
void MarkGiven();                            // call it when the story itself has saved its gift
void GiveWhatIsOwed();                       // call it on arrival at home, before the family is created

}  // namespace StoryGifts

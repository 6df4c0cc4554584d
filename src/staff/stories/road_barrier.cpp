/*
 * Swings the boom up while a story plays and lets it sink 0.8 seconds after the story has ended.
 */
#include "staff/stories/road_barrier.h"

#include "engine/assets/describe.h"
#include "staff/stories/staff_story_manager.h"

namespace {
constexpr float kRaisedDegrees = 86;
constexpr float kRisingSpeed = 400, kSinkingSpeed = 180;  // degrees per second
constexpr float kUntilCarsHaveLeft = 0.8f;
}  // namespace

DESCRIBED(RoadBarrier);

void RoadBarrier::OnFrame() {
  secondsUp_ = StaffStoryManager::IsPlaying() ? kUntilCarsHaveLeft : secondsUp_ - Time::FrameSeconds();
  const bool isOpen = secondsUp_ > 0;
  const float goal = isOpen ? kRaisedDegrees : 0;
  if (degrees_ == goal) return;
  // The full 86 degrees take about 0.22 seconds upwards and 0.48 downwards.
  degrees_ =
      engine::MoveTowards(degrees_, goal, (isOpen ? kRisingSpeed : kSinkingSpeed) * Time::FrameSeconds());
  Object()->SetLocalRotation(Euler(-degrees_, 0, 0));
}

#include "staff/stories/road_barrier.h"

#include "engine/assets/describe.h"
#include "staff/stories/staff_story_manager.h"

namespace {
constexpr float kRaisedDegrees = 86;
constexpr float kRisingSpeed = 400, kSinkingSpeed = 90;  // degrees a second; a car may be on its way already
}  // namespace

DESCRIBED(RoadBarrier);

void RoadBarrier::OnFrame() {
  const bool isOpen = StaffStoryManager::IsPlaying();
  const float goal = isOpen ? kRaisedDegrees : 0;
  if (degrees_ == goal) return;
  degrees_ = engine::MoveTowards(degrees_, goal, (isOpen ? kRisingSpeed : kSinkingSpeed) * Time::Frame());
  Object()->SetLocalRotation(Euler(-degrees_, 0, 0));
}

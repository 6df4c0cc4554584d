/*
 * Counts `duration` down each frame; left at 0, it destroys the object in the first one.
 */
#include "framework/tessel/alive_duration.h"

#include "engine/assets/describe.h"

void AliveDuration::Describe(Type<AliveDuration>& type) { type.Fields<&AliveDuration::duration>(); }
DESCRIBED(AliveDuration);

void AliveDuration::OnFrame() {
  duration -= Time::FrameSeconds();
  if (duration <= 0) Destroy(Object());
}

#include "engine/animation/clip_events.h"

namespace engine {

void ClipEvents::Pass(const Track& track, bool loop, double from, double to, bool fromCounts) {
  const double low = std::min(from, to), high = std::max(from, to);
  const bool repeats = loop && track.length > 0;
  for (const Track::Event& event : track.events) {
    for (double pass = repeats ? std::floor((low - event.time) / track.length) : 0;; pass++) {
      const double at = event.time + pass * track.length;
      if (at > high) break;
      if (at >= low && (at != from || fromCounts)) Note({std::abs(at - from), &event.name});
      if (!repeats) break;
    }
  }
}

void ClipEvents::Note(Due due) {
  due_.insert(std::ranges::upper_bound(due_, due.after, {}, &Due::after), due);
}

void ClipEvents::Call(SceneObject* object) {
  for (const Due& due : due_) {
    if (object->IsActive()) CallByName(object, *due.name);
  }
  due_.clear();
}

}  // namespace engine

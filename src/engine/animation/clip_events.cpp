#include "engine/animation/clip_events.h"

namespace engine {
namespace {
constexpr int kMostPasses = 64;  // in one frame; more is a speed gone wild
}

void ClipEvents::Pass(const Track& track, bool loop, double from, double to, bool fromCounts) {
  const double low = std::min(from, to), high = std::max(from, to);
  const bool repeats = loop && track.length > 0;
  for (const Track::Event& event : track.events) {
    const double first = repeats ? std::floor((low - event.time) / track.length) : 0;
    for (int pass = 0; pass < (repeats ? kMostPasses : 1); pass++) {
      const double at = event.time + (first + pass) * track.length;
      if (at > high) break;
      if (at >= low && (at != from || fromCounts)) Note({std::abs(at - from), &event.name});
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

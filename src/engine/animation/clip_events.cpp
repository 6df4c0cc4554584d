#include "engine/animation/clip_events.h"

#include <set>

#include "engine/debug/log.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {
constexpr int kMaxPasses = 64;  // passes of a loop in one frame; more can only come from a faulty speed

PerRun<std::set<std::string>> missed;  // operations that a clip has called on an object without them

// Warns once for each operation. If no type at all has the operation, the event only marks a moment in the
// clip, so there is no warning.
void WarnOfMissed(const SceneObject* object, const std::string& operation) {
  if (!missed->insert(operation).second) return;
  const bool exists =
      std::ranges::any_of(AllTypes(), [&](const TypeInfo* type) { return type->FindCall(operation); });
  if (exists) Warn(object->Path(), ": its clip calls ", operation, ", which none of its components has");
}

}  // namespace

void ClipEvents::Pass(const Track& track, bool loop, double from, double to, bool fromCounts) {
  for (const Track::Event& event : track.events)
    Note({.name = &event.name}, event.time, {from, to, fromCounts, loop ? track.length : 0});
}

void ClipEvents::PassAdded(std::string_view clip, float length, bool loop, double from, double to,
                           bool fromCounts) {
  for (const AddedClipEvent& event : added_) {
    if (event.clip == clip)
      Note({.name = &event.name, .text = &event.text}, event.time, {from, to, fromCounts, loop ? length : 0});
  }
}

void ClipEvents::Add(AddedClipEvent event) {
  if (std::ranges::count(added_, event) == 0) added_.push_back(std::move(event));
}

void ClipEvents::Note(Due due, float time, const Span& span) {
  const double low = std::min(span.from, span.to), high = std::max(span.from, span.to);
  const bool repeats = span.period > 0;
  const double first = repeats ? std::floor((low - time) / span.period) : 0;
  for (int pass = 0; pass < (repeats ? kMaxPasses : 1); pass++) {
    const double at = time + (first + pass) * span.period;
    if (at > high) break;
    if (at < low || (at == span.from && !span.fromCounts)) continue;
    due.after = std::abs(at - span.from);
    due_.insert(std::ranges::upper_bound(due_, due.after, {}, &Due::after), due);
  }
}

void ClipEvents::Call(SceneObject* object) {
  for (const Due& due : due_) {
    if (!object->IsActive()) continue;
    const std::any text = due.text ? std::any(*due.text) : std::any();
    const bool isCalled = CallByName(object, *due.name, Args(&text, due.text ? 1 : 0));
    if (!isCalled) WarnOfMissed(object, *due.name);
  }
  due_.clear();
}

}  // namespace engine

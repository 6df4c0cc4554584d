#include "engine/animation/clip_events.h"

#include "engine/debug/log.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {
constexpr int kMaxPasses = 64;  // passes of a loop in one frame; more can only come from a runaway speed

PerRun<std::map<std::string, bool>> missed;  // by operation: whether to report that no component has it

// Whether to warn that no component of the object has this operation. Always false if no type has it: such an
// event only marks a moment.
bool& IsMissed(const std::string& name) {
  const auto [entry, isNew] = missed->try_emplace(name);
  if (isNew) {
    entry->second =
        std::ranges::any_of(AllTypes(), [&](const TypeInfo* type) { return type->FindCall(name); });
  }
  return entry->second;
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
    if (!isCalled && std::exchange(IsMissed(*due.name), false))
      Warn(object->Path(), ": its clip calls ", *due.name, ", which none of its components has");
  }
  due_.clear();
}

}  // namespace engine

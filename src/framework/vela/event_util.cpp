/*
 * Keeps handlers grouped by target and then by event name, and calls them in the order in which
 * the targets first registered. Dispatch walks the shared list by index, so entries are erased
 * only by a registration outside any dispatch or by Clear. Two counters tell it whether a dispatch
 * is running and whether a handler has cleared the list.
 */
#include "framework/vela/event_util.h"

#include "engine/scene/per_run.h"

namespace Vela::Event {
namespace {

engine::PerRun<EventDispatcher> gameDispatcher;

// The destructor lowers the count even when a handler throws; otherwise AddListener would never
// again erase destroyed targets.
struct DepthScope {
  explicit DepthScope(int& counter) : depth(counter) { ++depth; }
  ~DepthScope() { --depth; }

  int& depth;
};

}  // namespace

EventDispatcher& EventUtil::dispatcher() { return *gameDispatcher; }

EventDispatcher::Target* EventDispatcher::Find(ObjectKey target) {
  const auto found = std::ranges::find(dic2, target, &Target::key);
  return found == dic2.end() ? nullptr : &*found;
}

void EventDispatcher::AddListener(std::string_view eventType, EventListener::EventHandler eventHandler,
                                  ObjectKey target) {
  // Removes destroyed targets, except during a dispatch, which relies on the indices in this list.
  if (dispatchDepth_ == 0) std::erase_if(dic2, [](const Target& entry) { return !entry.key.IsAlive(); });
  Target* entry = Find(target);
  if (!entry) entry = &dic2.emplace_back(Target{.key = target});
  entry->listeners[std::string(eventType)].eventHandler += std::move(eventHandler);
}

void EventDispatcher::RemoveListener(std::string_view eventType,
                                     const EventListener::EventHandler& eventHandler, ObjectKey target) {
  Target* entry = Find(target);
  EventListener* listener = entry ? entry->listeners.Find(eventType) : nullptr;
  if (listener) listener->eventHandler -= eventHandler;
}

void EventDispatcher::RemoveListener(ObjectKey target) {
  // Empties the entry but leaves it in the list, so the indices of a running dispatch stay right.
  if (Target* entry = Find(target)) entry->listeners.clear();
}

bool EventDispatcher::HasListener(std::string_view eventType) const {
  return std::ranges::any_of(
      dic2, [&](const Target& entry) { return entry.key.IsAlive() && entry.listeners.Contains(eventType); });
}

bool EventDispatcher::HasListener(std::string_view eventType, ObjectKey target) const {
  const auto found = std::ranges::find(dic2, target, &Target::key);
  return found != dic2.end() && found->listeners.Contains(eventType);
}

void EventDispatcher::DispatchEvent(std::string_view eventType, std::span<const std::any> args) {
  const DepthScope scope(dispatchDepth_);
  const int clearsBefore = clearCount_;
  // Taken before the loop: with 3 targets, one that a handler adds gets index 3 and isn't reached.
  const size_t count = dic2.size();
  // After a Clear, `count` can exceed the size of the list, so a changed clear count ends the loop
  // before the next access.
  for (size_t i = 0; i < count && clearCount_ == clearsBefore; ++i) {
    if (!dic2[i].key.IsAlive()) continue;
    if (const EventListener* listener = dic2[i].listeners.Find(eventType))
      listener->Invoke({eventType, args});
  }
}

void EventDispatcher::Clear() {
  dic2.clear();
  ++clearCount_;
}

}  // namespace Vela::Event

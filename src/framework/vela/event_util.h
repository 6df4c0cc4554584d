// Sends events by name to registered listeners:
//
//   EventUtil::AddListener("Complete", {this, &LoadingScene::TryComplete}, this);
//   EventUtil::DispatchEvent("Player_Add_Employee", {role});
//   void Step::OnHired(const EventArgs& event) { auto* role = event.At<Src_PlayerControl*>(0); }
#pragma once

#include <any>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/ordered_map.h"
#include "framework/delegate.h"
#include "framework/object_key.h"

namespace Vela::Event {

// Only valid while the handler runs.
struct EventArgs {
  std::string_view type;
  std::span<const std::any> args;

  // Throws unless the sender passed exactly a T at this index.
  template <class T>
  T At(size_t index) const {
    if (index >= args.size()) throw std::out_of_range("the event has too few arguments");
    return std::any_cast<T>(args[index]);
  }
};

// The handlers that one target has registered for one event.
struct EventListener {
  using EventHandler = Delegate<const EventArgs&>;

  void Invoke(const EventArgs& eventArgs) const { eventHandler(eventArgs); }
  void Clear() { eventHandler.Clear(); }

  DelegateChain<const EventArgs&> eventHandler;
};

class EventDispatcher {
 public:
  void AddListener(std::string_view eventType, EventListener::EventHandler eventHandler, ObjectKey target);
  void RemoveListener(std::string_view eventType, const EventListener::EventHandler& eventHandler,
                      ObjectKey target);
  void RemoveListener(ObjectKey target);
  bool HasListener(std::string_view eventType) const;
  bool HasListener(std::string_view eventType, ObjectKey target) const;
  void DispatchEvent(std::string_view eventType, std::span<const std::any> args);
  void Clear();

 private:
  struct Target {
    ObjectKey key;
    engine::OrderedMap<std::string, EventListener> listeners;
  };

  Target* Find(ObjectKey target);

  std::vector<Target> dic2;  // in order of first registration
  int dispatchDepth_ = 0;
  int clearCount_ = 0;
};

// The game's only EventDispatcher, which skips destroyed targets. Tessel::EventSystem is another bus.
class EventUtil {
 public:
  static EventDispatcher& dispatcher();

  static void AddListener(std::string_view eventType, EventListener::EventHandler eventHandler,
                          ObjectKey target) {
    dispatcher().AddListener(eventType, std::move(eventHandler), target);
  }
  static void RemoveListener(std::string_view eventType, const EventListener::EventHandler& eventHandler,
                             ObjectKey target) {
    dispatcher().RemoveListener(eventType, eventHandler, target);
  }
  static void RemoveListener(ObjectKey target) { dispatcher().RemoveListener(target); }

  // Stays true after all handlers have been removed one by one.
  static bool HasListener(std::string_view eventType) { return dispatcher().HasListener(eventType); }
  static bool HasListener(std::string_view eventType, ObjectKey target) {
    return dispatcher().HasListener(eventType, target);
  }

  // A target that registers for the first time during a dispatch only receives later events. If a handler
  // calls Clear, only the other handlers of its own target still run. If a handler throws, the dispatch ends
  // and the sender gets the exception.
  static void DispatchEvent(std::string_view eventType, const std::vector<std::any>& args = {}) {
    dispatcher().DispatchEvent(eventType, args);
  }
  static void Clear() { dispatcher().Clear(); }
};

}  // namespace Vela::Event

using Vela::Event::EventArgs;
using Vela::Event::EventListener;
using Vela::Event::EventUtil;

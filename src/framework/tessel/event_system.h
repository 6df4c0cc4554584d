#pragma once

#include <any>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "framework/object_key.h"

namespace Tessel {

// The reflection bus, which sends events to registered objects. The descriptor is the event's name. To
// receive an event, a class calls `type.Receives(descriptor, &Class::Method)` in its Describe, and has a row
// in src/app/types.cpp.
class EventSystem {
 public:
  // Collects the receiving classes again and drops every registration.
  static void GetRegisteEventFunc();

  // An object that registers twice receives each event twice. Destroyed components are skipped; any other
  // object must unregister before it is destroyed.
  template <class T>
  static void AddEvent(T* obj) {
    getReceiveClass(obj, true);
  }
  template <class T>
  static void RemoveEvent(T* obj) {
    getReceiveClass(obj, false);
  }
  // Registers the object if `add`, else unregisters it.
  template <class T>
  static void getReceiveClass(T* obj, bool add) {
    if constexpr (std::derived_from<T, engine::Component>) {
      Change(obj->Description(), {obj, static_cast<engine::Component*>(obj)}, add);
    } else {
      Change(&engine::TypeOf<T>(), {obj, obj}, add);
    }
  }

  // Calls receivers class by class in the order of src/app/types.cpp, then in the order they registered. The
  // list is fixed before the first call. If a receiver throws, the dispatch ends and the sender gets the
  // exception.
  static void goEvent(std::string_view descriptor, const std::vector<std::any>& args = {});

  struct Registration {
    ObjectKey key;
    void* object;
  };

 private:
  static void Change(const engine::TypeInfo* type, const Registration& registration, bool add);
};

class IEventReceiveFunc {
 public:
  virtual ~IEventReceiveFunc() = default;
  virtual void checkEventSwitch(bool on) = 0;
};

}  // namespace Tessel

using Tessel::EventSystem;

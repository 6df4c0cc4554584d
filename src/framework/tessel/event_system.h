#pragma once

#include <any>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "framework/object_key.h"

namespace Tessel {

// The reflection bus. A class says `type.Receives(descriptor, &Class::Method)` in its Describe and has a row
// in src/app/types.cpp; its objects hear the descriptor while they are registered.
class EventSystem {
 public:
  // Finds the receiving classes anew and drops every registration.
  static void GetRegisteEventFunc();

  // Registered twice, an object receives twice. A destroyed component is skipped; any other object must leave
  // before its end.
  template <class T>
  static void AddEvent(T* obj) {
    getReceiveClass(obj, true);
  }
  template <class T>
  static void RemoveEvent(T* obj) {
    getReceiveClass(obj, false);
  }
  template <class T>
  static void getReceiveClass(T* obj, bool add) {
    if constexpr (std::derived_from<T, engine::Component>) {
      Change(obj->Description(), {obj, static_cast<engine::Component*>(obj)}, add);
    } else {
      Change(&engine::TypeOf<T>(), {obj, obj}, add);
    }
  }

  // Class by class in the order of the table, then in order of registering. Who is called is settled before
  // the first call. A receiver that fails ends the dispatch, and the failure reaches the sender.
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

#include "framework/tessel/event_system.h"

#include <algorithm>
#include <unordered_map>

#include "engine/assets/type_info.h"
#include "engine/scene/per_run.h"

namespace Tessel {
namespace {

using engine::TypeInfo;
using Registration = EventSystem::Registration;

struct Call {
  Registration receiver;
  const TypeInfo::Operation* method;
};

struct Bus {
  std::vector<const TypeInfo*> _eventDic;  // all classes with receivers, in the order of src/app/types.cpp
  std::unordered_map<const TypeInfo*, std::vector<Registration>> classDic;
  std::vector<Call> calls;  // shared by all running dispatches, the innermost last, to avoid allocations
};
engine::PerRun<Bus> bus;

// Removes the calls of one dispatch from the shared list, even if a receiver throws.
struct CallScope {
  ~CallScope() { bus->calls.erase(bus->calls.begin() + first, bus->calls.end()); }

  size_t first = bus->calls.size();
};

}  // namespace

void EventSystem::GetRegisteEventFunc() {
  bus->_eventDic.clear();
  bus->classDic.clear();
  for (const TypeInfo* type : engine::AllTypes()) {
    if (!type->receivers.empty()) bus->_eventDic.push_back(type);
  }
}

void EventSystem::Change(const TypeInfo* type, const Registration& registration, bool add) {
  if (!type || type->receivers.empty()) return;
  // A class without its own Describe is registered as its base class. The base class isn't in the list yet
  // if it has no row in src/app/types.cpp.
  if (std::ranges::count(bus->_eventDic, type) == 0) bus->_eventDic.push_back(type);
  std::vector<Registration>& objects = bus->classDic[type];
  std::erase_if(objects, [](const Registration& entry) { return !entry.key.IsAlive(); });
  if (add) {
    objects.push_back(registration);
  } else if (auto found = std::ranges::find(objects, registration.key, &Registration::key);
             found != objects.end()) {
    objects.erase(found);
  }
}

void EventSystem::goEvent(std::string_view descriptor, const std::vector<std::any>& args) {
  const CallScope scope;
  for (const TypeInfo* type : bus->_eventDic) {
    const TypeInfo::Operation* method = type->FindReceiver(descriptor);
    if (!method) continue;
    for (const Registration& receiver : bus->classDic[type]) bus->calls.push_back({receiver, method});
  }
  for (size_t i = scope.first; i < bus->calls.size(); ++i) {
    const Call call = bus->calls[i];
    if (call.receiver.key.IsAlive()) call.method->call(call.receiver.object, args);
  }
}

}  // namespace Tessel

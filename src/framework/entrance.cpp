/*
 * Starts the framework, loads the "default" assets, and only when they are there registers the
 * component for its two test events, which it logs.
 */
#include "framework/entrance.h"

#include "engine/assets/describe.h"
#include "framework/const_strings.h"
#include "framework/tessel/core.h"
#include "framework/tessel/event_system.h"
#include "framework/tessel/res.h"

void Entrance::Describe(Type<Entrance>& type) {
  type.Receives(EventName::velatestEvent, &Entrance::testEvent);
  type.Receives(EventName::velatestEvent2, &Entrance::testEvent2);
}
DESCRIBED(Entrance);

void Entrance::OnStart() {
  Tessel::Entrance();
  // The load can finish after this component is destroyed; the Ref is null then and the callback
  // does nothing.
  Res::loadAddressableRes("default", [self = Ref(this)] {
    if (self) self->loadedCompleted();
  });
}

void Entrance::loadedCompleted() { EventSystem::AddEvent(this); }

void Entrance::testEvent(int a, std::string b) { Log("testEvent", a, b); }
void Entrance::testEvent2(int a, std::string b) { Log("testEvent2", a, b); }

/*
 * Drops every listener registered before this component wakes, whoever owns it.
 */
#include "framework/vela/event_behaviour.h"

#include "engine/assets/describe.h"
#include "framework/vela/event_util.h"

DESCRIBED(Vela::Event::EventBehaviour);

void Vela::Event::EventBehaviour::OnWake() { EventUtil::Clear(); }

#pragma once

#include "framework/engine_names.h"

namespace Vela::Event {

// A scene that holds one starts with an empty string bus.
class EventBehaviour : public Component {
 public:
  void OnWake() override;
};

}  // namespace Vela::Event

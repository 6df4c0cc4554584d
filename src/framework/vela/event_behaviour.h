#pragma once

#include "framework/engine_names.h"

namespace Vela::Event {

// Clears the string bus when its scene starts.
class EventBehaviour : public Component {
 public:
  void OnWake() override;
};

}  // namespace Vela::Event

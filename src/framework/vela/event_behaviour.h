#pragma once

#include "framework/engine_names.h"

namespace Vela::Event {

// Removes all EventUtil listeners when its scene starts.
class EventBehaviour : public Component {
 public:
  void OnWake() override;
};

}  // namespace Vela::Event

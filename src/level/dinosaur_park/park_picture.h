#pragma once

#include "framework/engine_names.h"

// Shows the park that is being played, as its letter did.
class ParkPicture : public Component {
 public:
  void OnWake() override;
};

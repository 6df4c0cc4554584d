#pragma once

#include "framework/engine_names.h"

// Shows the logo of the current park, as its invitation did.
class ParkPicture : public Component {
 public:
  void OnWake() override;
};

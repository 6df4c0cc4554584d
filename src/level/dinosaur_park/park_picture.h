#pragma once

#include "framework/engine_names.h"

// Shows the logo of the current park, which is also on the park's invitation.
class ParkPicture : public Component {
 public:
  void OnWake() override;
};

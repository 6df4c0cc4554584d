#pragma once

#include "framework/engine_names.h"

enum class ELayType {
  SingleVertical,  // a column on the back or in the hands
  Spread,          // a grid on the cart
};

// Carries a step's goods for a role: on the back, in a trail of bags, or in the hands.
class Carrier : public Component {
 public:
  virtual void Clear() = 0;                // called at the end of the level
  virtual void RefreshRoleHeadInfo() = 0;  // shows or hides the "full" tip over the player
  virtual bool IsFull() const = 0;
  virtual int HeldCount() const { return 0; }  // pieces in the hands
};

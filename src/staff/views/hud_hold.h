#pragma once

#include <memory>

// Keeps the house's HUD away; StaffView_MainUI hands them out. A hold ends exactly once: with Release(), or
// with the frame in which its last copy has gone. So it can be a member, a routine's variable or a callback's
// capture, and the HUD comes back even if that object is destroyed, that routine stopped or that callback
// dropped.
class [[nodiscard]] HudHold {
 public:
  // Each takes away all that the one before it does.
  enum class Reach {
    Panels,      // the buttons and the signs in the house
    Experience,  // the experience bar and the temporary layer
    Currency,
  };

  HudHold() = default;  // holds nothing

  bool IsHeld() const { return claim_ && !claim_->released; }
  void Release() const;  // at once and for all copies; harmless when it is not held

 private:
  friend class StaffView_MainUI;

  struct Claim {
    Reach reach;
    bool released = false;
  };

  explicit HudHold(Reach reach) : claim_(std::make_shared<Claim>(reach)) {}
  bool IsAbandoned() const { return claim_.use_count() == 1; }  // asked of the hub's own copy

  std::shared_ptr<Claim> claim_;
};

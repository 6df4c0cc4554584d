#pragma once

#include <memory>

// Hides the house's HUD for as long as it is held. Only StaffView_MainUI creates holds. A hold ends exactly
// once: with Release(), or in the frame in which its last copy is destroyed. So it can be a member, a
// routine's variable or a callback's capture: the HUD comes back even if the object is destroyed, the routine
// stopped or the callback dropped.
class [[nodiscard]] HudHold {
 public:
  // Each also hides everything that the previous one hides.
  enum class Reach {
    Panels,      // the buttons and the signs in the house
    Experience,  // the experience bar and the temporary layer
    Currency,
  };

  HudHold() = default;  // holds nothing

  bool IsHeld() const { return claim_ && !claim_->released; }
  void Release() const;  // ends the hold at once, for all its copies

 private:
  friend class StaffView_MainUI;

  struct Claim {
    Reach reach;
    bool released = false;
  };

  explicit HudHold(Reach reach) : claim_(std::make_shared<Claim>(reach)) {}
  bool IsAbandoned() const { return claim_.use_count() == 1; }  // only StaffView_MainUI still has a copy

  std::shared_ptr<Claim> claim_;
};

#pragma once

#include <optional>

#include "engine/interface/rectangle.h"
#include "framework/engine_names.h"

namespace engine {
class CanvasGroup;
}

// Reserves the part of the screen that its rectangle covers. When the camera moves, signs in the world may
// overlap the HUD or each other. The one with the lower rank must then give way.
class ScreenClaim : public Component {
 public:
  enum class Rank { Hud, Tip, Arrow, Badge };  // the first has priority

  Rank rank = Rank::Hud;
  // Hides its object unless it is fully on screen and uncovered. Older claims of the same rank cover it too.
  bool fades = false;

  bool IsCovered() const { return isCovered_; }
  static bool IsUnderHud(const engine::Rect& pixels);
  static void Fade(engine::CanvasGroup& sign, bool shows);  // one frame of fading in or out

  static void Describe(Type<ScreenClaim>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

 private:
  std::optional<engine::Rect> Measure() const;
  bool IsSeen() const;
  bool MustGiveWay() const;

  std::optional<engine::Rect> box_;  // in pixels
  bool holds_ = false;               // others must give way to this claim
  bool isCovered_ = false;
};
DESCRIBED_ENUM(ScreenClaim::Rank, Hud, Tip, Arrow, Badge)

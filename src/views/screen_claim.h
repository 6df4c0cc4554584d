#pragma once

#include <optional>

#include "engine/interface/rectangle.h"
#include "framework/engine_names.h"

namespace engine {
class CanvasGroup;
}

// Its rectangle wants its part of the screen for itself. Signs that hang in the world drift under the HUD and
// over each other as the camera moves; the ranks say who has to give way.
class ScreenClaim : public Component {
 public:
  enum class Rank { Hud, Tip, Arrow, Badge };  // the first has the most right

  Rank rank = Rank::Hud;
  bool fades = false;  // it shows only while it is whole and free, also of older ones of its own rank

  bool IsCovered() const { return isCovered_; }
  static bool IsUnderHud(const engine::Rect& pixels);
  static void Fade(engine::CanvasGroup& sign, bool shows);  // a frame's share of coming or going

  static void Describe(Type<ScreenClaim>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

 private:
  std::optional<engine::Rect> Measure() const;
  bool IsSeen() const;
  bool MustGiveWay() const;

  std::optional<engine::Rect> box_;  // in pixels
  bool holds_ = false;               // others give way to it
  bool isCovered_ = false;
};
DESCRIBED_ENUM(ScreenClaim::Rank, Hud, Tip, Arrow, Badge)

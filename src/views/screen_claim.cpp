/*
 * Decides each frame which claims on the screen stay visible. Every claim measures its box, checks
 * it against the claims that come before it, and publishes the result in box_ and holds_. Others
 * read these through the shared list, so they see this frame's values of claims already updated
 * and the last frame's values of the rest.
 */
#include "views/screen_claim.h"

#include "engine/assets/describe.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/scene/active_list.h"

namespace {

using engine::CanvasGroup;
using engine::Rect;
using Claims = engine::ActiveList<ScreenClaim>;

constexpr float kFadeSeconds = 0.15f;
constexpr float kComebackScale = 1.2f;  // a covered sign needs more room to reappear, or it would flicker

bool Overlap(const Rect& a, const Rect& b) {
  return a.min.x < b.max.x && b.min.x < a.max.x && a.min.y < b.max.y && b.min.y < a.max.y;
}

}  // namespace

void ScreenClaim::Describe(Type<ScreenClaim>& type) {
  type.Fields<&ScreenClaim::rank, &ScreenClaim::fades>();
}
DESCRIBED(ScreenClaim);

void ScreenClaim::OnEnable() {
  Claims::Add(this);
  // While holds_ is false, nobody reads the box left over from the last showing.
  holds_ = isCovered_ = false;
  if (fades) Object()->GetOrAdd<CanvasGroup>()->SetAlpha(0);
}

void ScreenClaim::OnDisable() { Claims::Remove(this); }

void ScreenClaim::OnLateFrame() {
  box_ = Measure();
  isCovered_ = rank != Rank::Hud && box_ && MustGiveWay();
  if (fades) Fade(*Need<CanvasGroup>(), !isCovered_);
  // Only a claim with a box can hold, so other claims may dereference box_ after checking holds_.
  // A covered sign stops holding at once, even while it is still fading out.
  holds_ = box_ && !isCovered_ && IsSeen();
}

void ScreenClaim::Fade(CanvasGroup& sign, bool shows) {
  // Unscaled time keeps the fade going while the game's time is stopped.
  sign.SetAlpha(
      engine::MoveTowards(sign.Alpha(), shows ? 1 : 0, Time::UnscaledFrameSeconds() / kFadeSeconds));
}

bool ScreenClaim::IsUnderHud(const Rect& pixels) {
  return std::ranges::any_of(Claims::All(), [&](const ScreenClaim* claim) {
    return claim->rank == Rank::Hud && claim->holds_ && Overlap(*claim->box_, pixels);
  });
}

// The returned box is never rotated, even if the node is.
std::optional<Rect> ScreenClaim::Measure() const {
  const Rect local = Need<engine::Rectangle>()->Local();
  const std::optional<Vec2> centre = engine::LocalToScreen(Object(), local.Centre());
  const std::optional<Vec2> corner = engine::LocalToScreen(Object(), local.max);
  if (!centre || !corner || *corner == *centre) return std::nullopt;
  // The distance from centre to corner doesn't change with rotation. An 80 by 60 node whose corner
  // is 100 pixels from its centre gives 0.8 and 0.6 times 200, a box of 160 by 120.
  return Rect::Around(*centre, Normalise(local.Size()) * 2.f * Length(*corner - *centre));
}

bool ScreenClaim::IsSeen() const {
  for (const SceneObject* node = Object(); node; node = node->Parent()) {
    if (const CanvasGroup* group = node->Get<CanvasGroup>(); group && group->Alpha() == 0) return false;
  }
  return true;
}

bool ScreenClaim::MustGiveWay() const {
  const Rect screen{{}, engine::Screen::Size()};
  if (fades && !(screen.Contains(box_->min) && screen.Contains(box_->max))) return true;

  // A covered sign of 100 by 40 needs 120 by 48 free pixels to return.
  const Rect needed = Rect::Around(box_->Centre(), box_->Size() * (isCovered_ ? kComebackScale : 1));
  bool isOlder = true;
  for (const ScreenClaim* other : Claims::All()) {
    // Claims listed before this one count as older; from here on, those of equal rank no longer
    // matter.
    if (other == this) isOlder = false;
    const bool comesFirst = other->rank < rank || (fades && other->rank == rank && isOlder);
    if (comesFirst && other->holds_ && Overlap(*other->box_, needed)) return true;
  }
  return false;
}

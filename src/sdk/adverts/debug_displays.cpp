/*
 * Shows and closes the fake adverts, and places the banner and custom ones on the canvas. A video
 * or interstitial holds the callback from Show until Close, which hides the object and then
 * reports once. Changes to a banner go through SetStyle, which stores advert units and lets
 * UpdateSizeAndPosition convert them, while a custom advert takes canvas units as they come.
 */
#include "sdk/adverts/debug_displays.h"

#include "engine/assets/describe.h"
#include "engine/interface/canvas.h"
#include "sdk/adverts/debug_canvas.h"
#include "sdk/dev_log.h"

namespace Cloudmere::DebugCanvas {

using engine::Rectangle;

void RewardedVideoAdDebugDisplay::Show(std::function<void(bool)> onClose) {
  onClose_ = std::move(onClose);
  Object()->SetActive(true);
}

// The callback runs last, because it may request the next advert.
void RewardedVideoAdDebugDisplay::Close(bool isEnded) {
  // Emptying onClose_ first keeps a repeated Close from reporting twice, and lets a Show made
  // inside the callback store a new one.
  const std::function<void(bool)> onClose = std::exchange(onClose_, {});
  Object()->SetActive(false);
  if (onClose) onClose(isEnded);
}

void RewardedVideoAdDebugDisplay::Describe(Type<RewardedVideoAdDebugDisplay>& type) {
  type.Calls<&RewardedVideoAdDebugDisplay::Complete, &RewardedVideoAdDebugDisplay::Cancel>();
}

void InterstitialAdDebugDisplay::Show(Action onClose) {
  onCloseAction = std::move(onClose);
  Object()->SetActive(true);
}

void InterstitialAdDebugDisplay::Close() {
  const Action onClose = std::exchange(onCloseAction, {});
  Object()->SetActive(false);
  if (onClose) onClose();
}

void InterstitialAdDebugDisplay::Describe(Type<InterstitialAdDebugDisplay>& type) {
  type.Calls<&InterstitialAdDebugDisplay::Close>();
}

void BannerAdDebugDisplay::SetWidth(int value) {
  // The height follows from the limited width: a value of 200 is raised to 300, which gives 300 *
  // 0.347, about 104.
  const int allowed = std::clamp(value, ToInt(MinWidth), ::IAA::ScreenWidth);
  SetStyle(left, top, allowed, ToInt(allowed * Aspect));
}

void BannerAdDebugDisplay::SetHeight(int value) {
  DevLog::Log("[BannerAdDebugDisplay] Height is determined automatically, setting Height to ", value,
              " does nothing");
}

void BannerAdDebugDisplay::SetStyle(int newLeft, int newTop, int newWidth, int newHeight) {
  left = newLeft;
  top = newTop;
  width = newWidth;
  height = newHeight;
  UpdateSizeAndPosition();
}

void BannerAdDebugDisplay::UpdateSizeAndPosition() {
  const Vec2 scale = NeedInParents<engine::Canvas>()->Need<Rectangle>()->Size() /
                     Vec2(::IAA::ScreenWidth, ::IAA::ScreenHeight);
  // The horizontal scale serves both sides, so a canvas of other proportions doesn't distort the
  // banner. The position scales on each axis separately, and `top` changes sign because canvas y
  // grows upwards.
  Need<Rectangle>()->SetSize(Vec2(width, height) * scale.x);
  Need<Rectangle>()->SetAnchoredPosition(Vec2(left, -top) * scale);
}

void CustomAdDebugDisplay::SetPositionAndSize(Vec2 p, Vec2 size) {
  Rectangle* rectangle = Need<Rectangle>();
  // Both anchors go to the parent's lower left corner, so `p` counts from there whatever the
  // template had.
  rectangle->SetAnchors(Vec2(0), Vec2(0));
  rectangle->SetSize(size);
  rectangle->SetAnchoredPosition(p);
}

void CustomAdDebugDisplay::Describe(Type<CustomAdDebugDisplay>& type) {
  type.Fields<&CustomAdDebugDisplay::closeButton>();
  type.Calls<&CustomAdDebugDisplay::Hide>();
}

}  // namespace Cloudmere::DebugCanvas

DESCRIBED(Cloudmere::DebugCanvas::RewardedVideoAdDebugDisplay);
DESCRIBED(Cloudmere::DebugCanvas::InterstitialAdDebugDisplay);
DESCRIBED(Cloudmere::DebugCanvas::BannerAdDebugDisplay);
DESCRIBED(Cloudmere::DebugCanvas::CustomAdDebugDisplay);

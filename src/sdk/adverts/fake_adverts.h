#pragma once

#include <string>

#include "sdk/adverts/debug_canvas.h"
#include "sdk/adverts/iaa.h"

// Adverts for developers, without any advert network. Only the rewarded video has a display on the debug
// canvas.
namespace Cloudmere::IAA::Impl::Debugging {

class RewardedVideoAd {
 public:
  explicit RewardedVideoAd(std::string adUnitId);

  void Show() const;
  bool HasDisplay() const { return ad_; }

  const std::string AdUnitId;
  std::function<void(bool isEnded)> onClose;
  std::function<void(int code)> onError;

 private:
  Ref<DebugCanvas::RewardedVideoAdDebugDisplay> ad_;
};

struct InterstitialAd {
  const std::string AdUnitId;
};

class BannerAd {
 public:
  BannerAd(std::string adUnitId, BannerAdSize bannerAdSize);

  void Show() { IsVisible = true; }
  void Hide() { IsVisible = false; }

  const std::string AdUnitId;
  const BannerAdSize Size;
  bool IsVisible = false;
  Action onClose;
};

class CustomAd {
 public:
  CustomAd(std::string_view label, Vec2 sp);

  void Show() const;
  void Hide() const;

  std::string AdUnitId;
  const Vec2 Position;  // device pixels
  Action onClose;
};

}  // namespace Cloudmere::IAA::Impl::Debugging

#pragma once

#include <string>

#include "sdk/adverts/abstract_adverts.h"
#include "sdk/adverts/debug_canvas.h"
#include "sdk/adverts/iaa.h"

// Adverts for developers, without an advert network. If the debug canvas doesn't exist when an advert is
// created, that advert shows nothing.
namespace Cloudmere::IAA::Impl::Debugging {

class RewardedVideoAd : public AbstractRewardedVideoAd {
 public:
  static constexpr bool IsLoading = false;

  explicit RewardedVideoAd(std::string adUnitId);

  void Show() override;
  void Load() override { LastLoadTime = Time::Real(); }
  void Destroy() override {}
  bool HasDisplay() const { return ad; }

 private:
  Ref<DebugCanvas::RewardedVideoAdDebugDisplay> ad;
};

class InterstitialAd : public AbstractInterstitialAd {
 public:
  explicit InterstitialAd(std::string adUnitId);

  void Show() override;
  void Load() override { LastLoadTime = Time::Real(); }

 private:
  Ref<DebugCanvas::InterstitialAdDebugDisplay> ad;
};

// A hidden banner is just below the screen.
class BannerAd : public AbstractBannerAd {
 public:
  BannerAd(std::string adUnitId, BannerAdSize bannerAdSize);

  void Show() override;
  void Hide() override;

  int X() const { return ad ? ad->Left() : 0; }
  int Y() const { return ad ? ad->Top() : 0; }
  void SetX(int x);
  void SetY(int y);

 private:
  Ref<DebugCanvas::BannerAdDebugDisplay> ad;
};

class CustomAd : public AbstractCustomAd {
 public:
  CustomAd(const std::string& label, Vec2 sp);  // `sp` is in device pixels

  void Show() override;
  void Hide() override;

 private:
  Ref<DebugCanvas::CustomAdDebugDisplay> ad;
};

}  // namespace Cloudmere::IAA::Impl::Debugging

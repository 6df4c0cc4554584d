#pragma once

#include <functional>
#include <string>

#include "framework/engine_names.h"

namespace Cloudmere::IAA {

enum class BannerAdSize { MaxSizeBanner, MinSizeBanner };

// Adverts of the host application. Custom adverts are always faked, and rewarded videos and banners while
// IsDebugging. A label names the placement in the game.
class IAA {
 public:
  using OnClose = std::function<void(bool earned)>;
  using OnNumber = std::function<void(int)>;

  static constexpr int ScreenWidth = 390;  // in advert units: every screen is 390 x 844 of them
  static constexpr int ScreenHeight = 844;

  // Payment calls this for each rewarded video: `if (co_await IAA::RewardedVideo("商城金币1")) Give();`
  // Each request gets one answer. From the request until the advert is gone, nothing else can be touched, and
  // other requests return false at once. If the host is silent for too long, the player gets the game back.
  // The request then stays unanswered until its video has run, which still earns the reward.
  static Task<bool> RewardedVideo(const std::string& label, std::string_view unitIdLabel = "");

  static void Init();
  static bool IsDebugging();
  static void EnableDebugging();
  static void DisableDebugging();

  // With the host's adverts, `onClose` is called for every event: false when shown, true when earned, false
  // when closed.
  static void ShowRewardedVideoAd(OnClose onClose, const std::string& label,
                                  std::string_view unitIdLabel = "");
  static void ShowRewardedVideoAd(OnClose onClose, OnNumber onError, const std::string& label,
                                  std::string_view unitIdLabel = "");
  // `onClose` gets how often this label's advert has been watched.
  static void ShowRewardedVideoAdWithCount(OnNumber onClose, const std::string& label,
                                           std::string_view unitIdLabel = "");
  static void ShowRewardedVideoAdWithCount(OnNumber onClose, OnNumber onError, const std::string& label,
                                           std::string_view unitIdLabel = "");
  static void ClearRewardedVideoCount(std::string_view label);
  static std::string GetRewardedVideoCountPersistKey(std::string_view label);
  static bool IsRewardedVideoAvailable() { return true; }
  static bool IsRewardedVideoError() { return false; }

  // `onClose` is never called: only rewarded videos call back.
  static void ShowInterstitialAd(const std::function<void()>& onClose = {}, std::string_view label = "");
  static void ShowBannerAd(BannerAdSize bannerAdSize = BannerAdSize::MaxSizeBanner);
  static void HideBannerAd();

  // The host application creates its adverts itself; these only log that.
  static void CreateRewardedVideoAd(bool errorCreate = false);
  static void CreateInterstitialAd();
  static void CreateBannerAd(BannerAdSize bannerAdSize = BannerAdSize::MaxSizeBanner);

  // `sp` is in device pixels, and is only used when the advert is created.
  static void CreateCustomAd(const std::string& label, Vec2 sp);
  static void ShowCustomAd(const std::string& label, Vec2 sp);
  static void HideCustomAd(const std::string& label);
  static void HideAllCustomAds();
};

}  // namespace Cloudmere::IAA

using Cloudmere::IAA::BannerAdSize;
using Cloudmere::IAA::IAA;

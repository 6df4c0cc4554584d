/*
 * Plays adverts on the debug canvas instead of fetching them. Each constructor asks the canvas for
 * a display, and without one the later calls leave the display out. The video and the interstitial
 * hand over onClose at Show, so it must be set by then.
 */
#include "sdk/adverts/fake_adverts.h"

#include "sdk/dev_log.h"
#include "sdk/remote_config.h"

namespace Cloudmere::IAA::Impl::Debugging {
namespace {
Ref<DebugCanvas::DebugCanvas> Canvas() { return DebugCanvas::DebugCanvas::Instance(); }
}  // namespace

RewardedVideoAd::RewardedVideoAd(std::string adUnitId) {
  AdUnitId = std::move(adUnitId);
  DevLog::Log("New rewarded video ad: ", AdUnitId);
  if (Canvas()) ad = Canvas()->CreateRewardedVideoAd();
}

void RewardedVideoAd::Show() {
  if (ad) ad->Show(onClose);
}

InterstitialAd::InterstitialAd(std::string adUnitId) {
  AdUnitId = std::move(adUnitId);
  if (Canvas()) ad = Canvas()->CreateInterstitialAd();
}

void InterstitialAd::Show() {
  if (ad) ad->Show(onClose);
}

BannerAd::BannerAd(std::string adUnitId, BannerAdSize bannerAdSize) {
  DevLog::Log("[Debugging.BannerAd] new instance: DC.Instance == null? ", !Canvas());
  AdUnitId = std::move(adUnitId);
  if (Canvas()) ad = Canvas()->CreateBannerAd(bannerAdSize);
  // A top edge at ScreenHeight lies on the screen's lower edge, which keeps the new banner out of
  // sight although its display is active.
  SetY(IAA::ScreenHeight);
}

void BannerAd::Show() {
  if (!ad) return;
  IsVisible = true;
  // Raises the banner by exactly its own height, so that its lower edge meets the screen's.
  SetY(IAA::ScreenHeight - ad->Height());
}

void BannerAd::Hide() {
  IsVisible = false;
  SetY(IAA::ScreenHeight);
}

void BannerAd::SetX(int x) {
  if (ad) ad->SetLeft(x);
}

void BannerAd::SetY(int y) {
  if (ad) ad->SetTop(y);
}

CustomAd::CustomAd(const std::string& label, Vec2 sp) {
  const CustomAdIdConfig* config = RemoteConfig::Instance()->adIdConfig.FindCustomAd(label);
  // An unknown label leaves the advert without a display, so Show and Hide only log.
  if (!config) return;
  AdUnitId = config->adUnitId;
  if (Canvas()) ad = Canvas()->CreateCustomAd(label, sp, DebugCanvas::Utils::GetCustomAdSize(*config));
}

void CustomAd::Show() {
  DevLog::Log("[Debugging.CustomAd] Show");
  if (ad) ad->Object()->SetActive(true);
}

void CustomAd::Hide() {
  DevLog::Log("[Debugging.CustomAd] Hide");
  if (ad) ad->Hide();
}

}  // namespace Cloudmere::IAA::Impl::Debugging

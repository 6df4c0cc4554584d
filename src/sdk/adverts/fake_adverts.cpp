#include "sdk/adverts/fake_adverts.h"

#include "sdk/dev_log.h"
#include "sdk/remote_config.h"

namespace Cloudmere::IAA::Impl::Debugging {

RewardedVideoAd::RewardedVideoAd(std::string adUnitId) : AdUnitId(std::move(adUnitId)) {
  DevLog::Log("New rewarded video ad: ", AdUnitId);
  if (auto* canvas = DebugCanvas::DebugCanvas::Instance()) ad_ = canvas->CreateRewardedVideoAd();
}

void RewardedVideoAd::Show() const {
  if (ad_) ad_->Show(onClose);
}

BannerAd::BannerAd(std::string adUnitId, BannerAdSize bannerAdSize)
    : AdUnitId(std::move(adUnitId)), Size(bannerAdSize) {
  DevLog::Log("[Debugging.BannerAd] new instance: DC.Instance == null? ",
              !DebugCanvas::DebugCanvas::Instance());
}

CustomAd::CustomAd(std::string_view label, Vec2 sp) : Position(sp) {
  if (const auto* config = RemoteConfig::Instance()->adIdConfig.FindCustomAd(label))
    AdUnitId = config->adUnitId;
}

void CustomAd::Show() const { DevLog::Log("[Debugging.CustomAd] Show"); }
void CustomAd::Hide() const { DevLog::Log("[Debugging.CustomAd] Hide"); }

}  // namespace Cloudmere::IAA::Impl::Debugging

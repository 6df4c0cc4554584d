#include "sdk/remote_config.h"

#include "engine/assets/assets.h"
#include "engine/assets/describe.h"
#include "sdk/dev_log.h"
#include "sdk/services.h"

namespace Cloudmere {
namespace {
PerRun<std::shared_ptr<RemoteConfig>> instance;
}

RemoteConfig* RemoteConfig::Instance() {
  if (!*instance) *instance = engine::LoadNow<RemoteConfig>("builtin/RemoteConfig.asset");
  if (!*instance) *instance = std::make_shared<RemoteConfig>();  // the loader has said what is wrong
  return instance->get();
}

Routine RemoteConfig::Load() {
  if (Services::Current().aliCdnDomains.Get(Instance()->Group()).empty()) {
    DevLog::Log("[RemoteConfig] No address is set. Using local default values.");
  } else {
    DevLog::Warn("[RemoteConfig] This build cannot fetch a remote file. Using local default values.");
  }
  co_return;
}

ProjectGroup RemoteConfig::Group() const {
  const std::optional<ProjectGroup> group = engine::ParseEnum<ProjectGroup>(projectGroup);
  if (!group) DevLog::Error("[RemoteConfig] There is no project group '", projectGroup, "'");
  return group.value_or(ProjectGroup::Unknown);
}

const CustomAdIdConfig* AdIdConfig::FindCustomAd(std::string_view label) const {
  const auto found = std::ranges::find(customAdIds, label, &CustomAdIdConfig::label);
  return found == customAdIds.end() ? nullptr : &*found;
}

void RewardedVideoAdConfig::Describe(Type<RewardedVideoAdConfig>& type) {
  type.Field("label", &RewardedVideoAdConfig::label);
  type.Field("adUnitId", &RewardedVideoAdConfig::adUnitId);
}

void CustomAdIdConfig::Describe(Type<CustomAdIdConfig>& description) {
  description.Field("label", &CustomAdIdConfig::label);
  description.Field("adUnitId", &CustomAdIdConfig::adUnitId);
  description.Field("type", &CustomAdIdConfig::type);
  description.Field("direction", &CustomAdIdConfig::direction);
  description.Field("rows", &CustomAdIdConfig::rows);
  description.Field("columns", &CustomAdIdConfig::columns);
}

void AdIdConfig::Describe(Type<AdIdConfig>& type) {
  type.Field("rewardedVideoAdIds", &AdIdConfig::rewardedVideoAdIds);
  type.Field("rewardedVideoAdConfigs", &AdIdConfig::rewardedVideoAdConfigs);
  type.Field("interstitialAdId", &AdIdConfig::interstitialAdId);
  type.Field("bannerId", &AdIdConfig::bannerId);
  type.Field("customAdIds", &AdIdConfig::customAdIds);
}

void RemoteConfig::Describe(Type<RemoteConfig>& type) {
  type.Field("projectGroup", &RemoteConfig::projectGroup);
  type.Field("appId", &RemoteConfig::appId);
  type.Field("appName", &RemoteConfig::appName);
  type.Field("fallbackAppVersion", &RemoteConfig::fallbackAppVersion);
  type.Field("adIdConfig", &RemoteConfig::adIdConfig);
  type.Field("forceLogin", &RemoteConfig::forceLogin);
  type.Field("disableDebuggingFeatures", &RemoteConfig::disableDebuggingFeatures);
  type.Field("logLevel", &RemoteConfig::logLevel);
}

}  // namespace Cloudmere

DESCRIBED(Cloudmere::RewardedVideoAdConfig);
DESCRIBED(Cloudmere::CustomAdIdConfig);
DESCRIBED(Cloudmere::AdIdConfig);
DESCRIBED(Cloudmere::RemoteConfig);

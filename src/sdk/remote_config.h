#pragma once

#include <string>
#include <vector>

#include "framework/engine_names.h"
#include "sdk/orb_enums.h"

namespace Cloudmere {

enum class CustomAdType { Single, Multiple, Matrix };
DESCRIBED_ENUM(CustomAdType, Single, Multiple, Matrix)

enum class MultipleCustomAdDirection { Horizontal, Vertical };
DESCRIBED_ENUM(MultipleCustomAdDirection, Horizontal, Vertical)

struct RewardedVideoAdConfig {
  std::string label;
  std::string adUnitId;

  static void Describe(Type<RewardedVideoAdConfig>& type);
};

struct CustomAdIdConfig {
  std::string label;
  std::string adUnitId;
  CustomAdType type = CustomAdType::Single;
  MultipleCustomAdDirection direction = MultipleCustomAdDirection::Horizontal;
  int rows = 1;
  int columns = 1;

  static void Describe(Type<CustomAdIdConfig>& description);
};

struct AdIdConfig {
  std::vector<std::string> rewardedVideoAdIds;
  std::vector<RewardedVideoAdConfig> rewardedVideoAdConfigs;
  std::string interstitialAdId;
  std::string bannerId;
  std::vector<CustomAdIdConfig> customAdIds;

  const CustomAdIdConfig* FindCustomAd(std::string_view label) const;
  static void Describe(Type<AdIdConfig>& type);
};

// The SDK's settings: builtin/RemoteConfig.asset.
class RemoteConfig : public engine::Asset {
 public:
  std::string projectGroup;  // the name of a ProjectGroup
  std::string appId;
  std::string appName;
  std::string fallbackAppVersion;
  AdIdConfig adIdConfig;
  bool forceLogin = false;
  bool disableDebuggingFeatures = false;
  int logLevel = 0;

  static RemoteConfig* Instance();  // never none
  static Routine Load();

  ProjectGroup Group() const;

  static void Describe(Type<RemoteConfig>& type);
};

}  // namespace Cloudmere

using Cloudmere::RemoteConfig;

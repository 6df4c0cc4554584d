#pragma once

#include <map>
#include <optional>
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

struct GravityEngineConfig {
  std::string accessToken;
  bool autoTrack = false;
  bool debug = false;

  static void Describe(Type<GravityEngineConfig>& type);
};

struct CustomData {
  std::string key;
  std::string value;

  static void Describe(Type<CustomData>& type);
};

enum class DistributionChannel { Own, AppStore, MiniGame, Partner, Web };
DESCRIBED_ENUM(DistributionChannel, Own, AppStore, MiniGame, Partner, Web)

// The SDK's settings: builtin/RemoteConfig.asset, overwritten by the publisher's file once per launch.
class RemoteConfig : public engine::Asset {
 public:
  // If a file doesn't contain the list, the list is empty. If the file says null, it is nullopt, and Copy
  // keeps the old list.
  template <class T>
  using List = std::optional<std::vector<T>>;
  using CustomDataMap = std::map<std::string, std::string, std::less<>>;

  std::string projectGroup;  // the name of a ProjectGroup
  std::string appId;
  std::string appName;
  std::string fallbackAppVersion;
  std::string reviewAppVersion;
  AdIdConfig adIdConfig;
  bool isUnderReview = false;
  bool forceLogin = false;
  bool disableDebuggingFeatures = false;
  float bannerAdDelay = 0;
  float customAdDelay = 0;
  int logLevel = 0;
  float trackRate = 1;
  bool enableClientTracking = true;
  std::string corpId;
  std::string customerServiceUrl;
  bool forceTrueShare = false;
  float pullBackDelay = 40;
  List<std::string> shareTemplateIds{std::in_place};
  List<std::string> shareTitles{std::in_place};
  List<std::string> shareImageUrls{std::in_place};
  GravityEngineConfig gravity;
  bool isUsingHuoSDK = false;
  std::string huosdkappid;
  DistributionChannel SDKChannel = DistributionChannel::Own;
  List<CustomData> customData{std::in_place};

  static RemoteConfig* Instance();  // never null
  static Routine Load();
  static Task<> LoadAsync();

  ProjectGroup Group() const;
  std::string LogStoreUrl() const;
  std::string CdnUrl() const;

  // These find nothing until the publisher's file has been loaded.
  bool HasCustomData(std::string_view key) const { return customDataMap.contains(key); }
  std::string GetCustomString(std::string_view key, std::string defaultVal = "") const;
  int GetCustomInt(std::string_view key, int defaultVal = 0) const;
  int64_t GetCustomLong(std::string_view key, int64_t defaultVal = 0) const;
  float GetCustomFloat(std::string_view key, float defaultVal = 0) const;
  bool GetCustomBool(std::string_view key, bool defaultVal = false) const;

  void Copy(RemoteConfig src);  // keeps projectGroup, SDKChannel and the Huo SDK's fields

  static void Describe(Type<RemoteConfig>& type);

 private:
  struct File;  // the publisher's file, read on the network's thread

  void Apply(File file);
  const std::string* FindCustom(std::string_view key) const;

  CustomDataMap customDataMap;
};

}  // namespace Cloudmere

using Cloudmere::RemoteConfig;

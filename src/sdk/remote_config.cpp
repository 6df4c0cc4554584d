/*
 * Holds the SDK's settings and replaces most of them with the publisher's JSON file. Load picks
 * the hosts by the local project group and downloads the file. File::FromReply parses the reply,
 * and Apply then either keeps the local values or passes the new ones to Copy. Everything works on
 * the one object from Instance(), so readers see the new values once Copy has moved them in. The
 * GetCustom functions read customDataMap, an index of the customData list that Apply rebuilds.
 */
#include "sdk/remote_config.h"

#include <nlohmann/json.hpp>
#include <strings.h>

#include "engine/assets/assets.h"
#include "engine/assets/describe.h"
#include "engine/assets/numbers.h"
#include "sdk/analytics.h"
#include "sdk/dev_log.h"
#include "sdk/http.h"
#include "sdk/orb.h"

namespace Cloudmere {
namespace {

using engine::Json;

// Null until Instance() fills it, so other code goes through Instance().
PerRun<std::shared_ptr<RemoteConfig>> instance;

// The host must come without a scheme. With the appId "abc" the path is /RemoteConfig/abc.json.
std::string FileUrl(const std::string& host, const std::string& appId) {
  return Concat("https://", host, "/RemoteConfig/", appId, ".json");
}

// Removes members that are null, except for lists that may be null.
Json WithoutNulls(const Json& json) {
  // Plain values, including null, end the recursion unchanged. Their parent has already decided
  // whether to keep them.
  if (!json.is_structured()) return json;
  Json kept = json.is_array() ? Json::array() : Json::object();
  for (const auto& [key, member] : json.items()) {
    // Looks the key up in RemoteConfig at every depth. That suffices because no nested type has a
    // field named like one of the four optional lists. In an array the keys are indexes, which
    // match no field, so [1, null, 2] becomes [1, 2].
    const auto* field = engine::TypeOf<RemoteConfig>().FindField(key);
    // A removed member leaves its field at the default, whereas a null list must reach the reader
    // to become nullopt. {"appName": null, "shareTitles": null} becomes {"shareTitles": null}.
    if (member.is_null() && !(field && field->type->kind == engine::ValueType::Kind::Optional)) continue;
    if (json.is_array()) {
      kept.push_back(WithoutNulls(member));
    } else {
      // Appends without searching for the key, as keys are unique.
      kept.get_ref<Json::object_t&>().emplace_back(key, WithoutNulls(member));
    }
  }
  return kept;
}

// Throws if the text is no JSON or doesn't fit the fields. Both steps write their reason to
// problem through place. Members that RemoteConfig doesn't know are skipped, so a file may contain
// more than this build reads.
RemoteConfig Parse(const std::string& text) {
  RemoteConfig config;
  std::string problem;
  const engine::JsonPlace place{.skipUnknown = true, .problem = &problem};
  const std::shared_ptr<const Json> json = engine::ParseJson(text, place);
  if (!json || !engine::Read(config, WithoutNulls(*json), place)) throw std::runtime_error(problem);
  return config;
}

// If a key occurs twice, the later entry wins: a=1 followed by a=2 gives a=2. A nullopt list gives
// an empty map.
RemoteConfig::CustomDataMap MapOf(const RemoteConfig::List<CustomData>& list) {
  RemoteConfig::CustomDataMap map;
  for (const auto& [key, value] : list.value_or(std::vector<CustomData>())) map[key] = value;
  return map;
}

// Falls back both when the key is missing (text is null) and when the text doesn't parse: with a
// fallback of 5, "12" gives 12 and "abc" gives 5. The fallback's type also decides which number
// type is parsed.
template <class Number>
Number NumberOr(const std::string* text, Number otherwise) {
  return text ? engine::ParseNumber<Number>(*text).value_or(otherwise) : otherwise;
}

}  // namespace

// Defined here because it holds a RemoteConfig by value, which isn't possible before that class is
// complete. FromReply touches nothing but its own File, so it needs no lock on the shared instance
// while it runs on the network's thread.
struct RemoteConfig::File {
  static File FromReply(std::string text) {
    File file{std::move(text)};
    try {
      file.config = Parse(file.text);
      file.customDataMap = MapOf(file.config.customData);
    } catch (const std::exception& failure) {
      // Kept as text instead of being thrown on, so that Apply can report it and leave the
      // settings alone.
      file.problem = WithoutQuote(failure);
    }
    return file;
  }

  // Must stay the first member, since FromReply initialises it by position.
  std::string text;
  std::string problem{};  // why the text isn't a valid configuration
  RemoteConfig config{};
  // The index of config.customData, built during parsing so that Apply only has to move it.
  CustomDataMap customDataMap{};
};

// Loads the built-in asset on the first call. If that fails, a blank configuration takes its
// place, which keeps the result non-null and stops later calls from trying again.
RemoteConfig* RemoteConfig::Instance() {
  if (!*instance) *instance = engine::LoadNow<RemoteConfig>("builtin/RemoteConfig.asset");
  if (!*instance) *instance = std::make_shared<RemoteConfig>();  // the loader has logged why
  return instance->get();
}

Routine RemoteConfig::Load() {
  // Taken from the local settings, since the group decides where the file is found. Copy keeps
  // projectGroup, so a downloaded file can't redirect a later load.
  const ProjectGroup group = Instance()->Group();
  std::vector<std::string> hosts{Orb::AliCdnDomains().Get(group), Orb::VolcCdnDomains().Get(group)};
  // Unset hosts are empty texts. Removing them keeps the order, so {"", "b"} becomes {"b"}.
  std::erase(hosts, "");
  if (hosts.empty()) {
    DevLog::Log("[RemoteConfig] No address is set. Using local default values.");
    co_return;
  }

  DevLog::Log("[RemoteConfig] Load: ", FileUrl(hosts.front(), Orb::AppId()));
  // Asks caches on the way to check with the server before they reuse a stored file, so that a
  // newly published one is seen.
  const Http::Headers headers{{"cache-control", "no-cache"}};
  for (const std::string& host : hosts) {
    const std::string url = FileUrl(host, Orb::AppId());
    HttpResponse<File> response = co_await Http::GetAsync<File>(url, headers, /*gzip=*/true);
    const std::optional<std::string> failure = response.Failure();
    // The first host that answers ends the search, even if its file can't be parsed: Apply then
    // keeps the local values and the next host isn't asked. A reply without data is treated as an
    // empty file, which is no valid JSON.
    if (!failure)
      co_return Instance()->Apply(response.data ? std::move(*response.data) : File::FromReply(""));
    DevLog::Error("[RemoteConfig] Failed to load RemoteConfig from ", url, ": ", *failure);
  }
  // Reached only when each host's request has failed. The settings are unchanged.
  Analytics::LogRemoteConfigLoadFail();
}

// The task completes when the routine ends, whether or not a file was loaded.
Task<> RemoteConfig::LoadAsync() { return RoutineRunner::StartAsync(Load()); }

void RemoteConfig::Apply(File file) {
  DevLog::Log("[RemoteConfig] RemoteConfig loaded: ", file.text);
  // Counts the download, not the parsing, so it is also logged for a file with a problem.
  Analytics::LogRemoteConfigLoadComplete();
  if (!file.problem.empty()) {
    DevLog::Warn("[RemoteConfig] Failed to deserialize data: ", file.problem);
    DevLog::Warn("[RemoteConfig] Using local default values.");
    return;
  }
  // Has to come before Copy, which carries this object's map over and empties file.config. If the
  // file's list is null, Copy keeps the old list, so the map is built from that one.
  customDataMap = file.config.customData ? std::move(file.customDataMap) : MapOf(customData);
  Copy(std::move(file.config));
}

// Puts everything that must survive into src and then moves src over this object as a whole. A new
// field that the publisher's file must not change needs a line here.
void RemoteConfig::Copy(RemoteConfig src) {
  // Inherited from Asset; the assignment at the end would otherwise replace it too.
  src.address = address;
  src.projectGroup = projectGroup;
  src.isUsingHuoSDK = isUsingHuoSDK;
  src.huosdkappid = huosdkappid;
  src.SDKChannel = SDKChannel;
  src.customDataMap = customDataMap;
  // Only a null list keeps the old one. An empty list in the file, or a missing one, replaces it
  // with an empty list.
  if (!src.shareTemplateIds) src.shareTemplateIds = shareTemplateIds;
  if (!src.shareTitles) src.shareTitles = shareTitles;
  if (!src.shareImageUrls) src.shareImageUrls = shareImageUrls;
  if (!src.customData) src.customData = customData;
  *this = std::move(src);
}

std::string RemoteConfig::LogStoreUrl() const { return Orb::LogStoreUrls().Get(Group()); }
// Uses the appId of these settings, while Load asks for the file of Orb::AppId().
std::string RemoteConfig::CdnUrl() const { return FileUrl(Orb::CdnDomains().Get(Group()), appId); }

// The result points into customDataMap and is valid until Apply replaces the map, so the callers
// copy or parse it at once.
const std::string* RemoteConfig::FindCustom(std::string_view key) const {
  const auto found = customDataMap.find(key);
  if (found != customDataMap.end()) return &found->second;
  DevLog::Log("[RemoteConfig] Custom data not found: ", key);
  return nullptr;
}

std::string RemoteConfig::GetCustomString(std::string_view key, std::string defaultVal) const {
  const std::string* value = FindCustom(key);
  return value ? *value : defaultVal;
}

int RemoteConfig::GetCustomInt(std::string_view key, int defaultVal) const {
  return NumberOr(FindCustom(key), defaultVal);
}

int64_t RemoteConfig::GetCustomLong(std::string_view key, int64_t defaultVal) const {
  return NumberOr(FindCustom(key), defaultVal);
}

float RemoteConfig::GetCustomFloat(std::string_view key, float defaultVal) const {
  return NumberOr(FindCustom(key), defaultVal);
}

bool RemoteConfig::GetCustomBool(std::string_view key, bool defaultVal) const {
  const std::string* value = FindCustom(key);
  // "1" and "true" in any letter case are true. Any other text, such as "yes", is false;
  // defaultVal is used only for a missing key.
  return value ? *value == "1" || strcasecmp(value->c_str(), "true") == 0 : defaultVal;
}

// Parses the name anew on each call. A name that matches no group is logged and gives Unknown.
ProjectGroup RemoteConfig::Group() const {
  const std::optional<ProjectGroup> group = engine::ParseEnum<ProjectGroup>(projectGroup);
  if (!group) DevLog::Error("[RemoteConfig] There is no project group '", projectGroup, "'");
  return group.value_or(ProjectGroup::Unknown);
}

// Returns the first entry with the label, or null. The pointer goes into customAdIds, so don't
// keep it across a Copy.
const CustomAdIdConfig* AdIdConfig::FindCustomAd(std::string_view label) const {
  const auto found = std::ranges::find(customAdIds, label, &CustomAdIdConfig::label);
  return found == customAdIds.end() ? nullptr : &*found;
}

void RewardedVideoAdConfig::Describe(Type<RewardedVideoAdConfig>& type) {
  type.Fields<&RewardedVideoAdConfig::label, &RewardedVideoAdConfig::adUnitId>();
}

void CustomAdIdConfig::Describe(Type<CustomAdIdConfig>& description) {
  description.Fields<&CustomAdIdConfig::label, &CustomAdIdConfig::adUnitId, &CustomAdIdConfig::type,
                     &CustomAdIdConfig::direction, &CustomAdIdConfig::rows, &CustomAdIdConfig::columns>();
}

void AdIdConfig::Describe(Type<AdIdConfig>& type) {
  type.Fields<&AdIdConfig::rewardedVideoAdIds, &AdIdConfig::rewardedVideoAdConfigs,
              &AdIdConfig::interstitialAdId, &AdIdConfig::bannerId, &AdIdConfig::customAdIds>();
}

void GravityEngineConfig::Describe(Type<GravityEngineConfig>& type) {
  type.Fields<&GravityEngineConfig::accessToken, &GravityEngineConfig::autoTrack,
              &GravityEngineConfig::debug>();
}

void CustomData::Describe(Type<CustomData>& type) { type.Fields<&CustomData::key, &CustomData::value>(); }

// A field is read from JSON only if it is listed here; Parse skips the others without a message.
// customDataMap is left out because it is derived from customData.
void RemoteConfig::Describe(Type<RemoteConfig>& type) {
  type.Fields<&RemoteConfig::projectGroup, &RemoteConfig::appId, &RemoteConfig::appName,
              &RemoteConfig::fallbackAppVersion, &RemoteConfig::reviewAppVersion, &RemoteConfig::adIdConfig,
              &RemoteConfig::isUnderReview, &RemoteConfig::forceLogin,
              &RemoteConfig::disableDebuggingFeatures, &RemoteConfig::bannerAdDelay,
              &RemoteConfig::customAdDelay, &RemoteConfig::logLevel, &RemoteConfig::trackRate,
              &RemoteConfig::enableClientTracking, &RemoteConfig::corpId, &RemoteConfig::customerServiceUrl,
              &RemoteConfig::forceTrueShare, &RemoteConfig::pullBackDelay, &RemoteConfig::shareTemplateIds,
              &RemoteConfig::shareTitles, &RemoteConfig::shareImageUrls, &RemoteConfig::gravity,
              &RemoteConfig::isUsingHuoSDK, &RemoteConfig::huosdkappid, &RemoteConfig::SDKChannel,
              &RemoteConfig::customData>();
}

}  // namespace Cloudmere

DESCRIBED(Cloudmere::RewardedVideoAdConfig);
DESCRIBED(Cloudmere::CustomAdIdConfig);
DESCRIBED(Cloudmere::AdIdConfig);
DESCRIBED(Cloudmere::GravityEngineConfig);
DESCRIBED(Cloudmere::CustomData);
DESCRIBED(Cloudmere::RemoteConfig);

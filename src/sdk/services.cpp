/*
 * Reads the addresses of the SDK's services from a content file and gives each project group an
 * entry. Load empties an address that can't be used, so an empty text means that the service is
 * off. Current() loads at first use and returns the same object afterwards.
 */
#include "sdk/services.h"

#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "engine/net/url.h"

namespace Cloudmere {
namespace {

constexpr const char* kFile = "services.json";

PerRun<std::optional<Services>> current;

// An empty scheme means that the address must bring its own. Otherwise it is a bare host, and one
// that contains "://" is refused, since the prefix would give it two schemes. An empty address is
// accepted silently as a service that isn't set.
void ClearIfInvalid(std::string& address, std::string_view scheme) {
  const bool hasTwoSchemes = !scheme.empty() && address.find("://") != address.npos;
  if (address.empty() || (!hasTwoSchemes && engine::Url::IsValid(Concat(scheme, address)))) return;
  Error(kFile, ": '", address, "' is no ", scheme.empty() ? "http or https address" : "host",
        "; its service stays off");
  address.clear();
}

Services Load() {
  Services services;
  // Without a readable file the services keep their defaults, and the loop below still fills the
  // tables.
  if (const auto json = engine::ReadContentJson(kFile)) engine::Read(services, *json, {.file = kFile});
  for (Services::Table* table : {&services.logStoreUrls, &services.aliStorageBuckets, &services.cdnDomains,
                                 &services.aliCdnDomains, &services.volcCdnDomains}) {
    // Adds an empty address for each group that the file lacks.
    for (const ProjectGroup group : engine::EnumValues<ProjectGroup>()) (*table)[group];
  }
  // Log addresses are complete, scheme included, unlike the hosts below.
  for (auto& [group, url] : services.logStoreUrls) ClearIfInvalid(url, "");
  ClearIfInvalid(services.storageUrl, "");
  for (Services::Table* table : {&services.cdnDomains, &services.aliCdnDomains, &services.volcCdnDomains}) {
    for (auto& [group, host] : *table) ClearIfInvalid(host, "https://");
  }
  ClearIfInvalid(services.gameServiceHost, "https://");
  return services;
}

}  // namespace

const Services& Services::Current() {
  if (!*current) *current = Load();
  return **current;
}

// Lists the members that the file can set.
void Services::Describe(Type<Services>& type) {
  type.Fields<&Services::logStoreUrls, &Services::aliStorageBuckets, &Services::cdnDomains,
              &Services::aliCdnDomains, &Services::volcCdnDomains, &Services::storageUrl,
              &Services::gameServiceHost, &Services::remoteLoadPath>();
}

}  // namespace Cloudmere

DESCRIBED(Cloudmere::Services);

#include "sdk/services.h"

#include "engine/assets/content.h"
#include "engine/assets/describe.h"

namespace Cloudmere {
namespace {

constexpr const char* kFile = "services.json";

PerRun<std::optional<Services>> current;

Services Load() {
  Services services;
  if (const auto json = engine::ReadContentJson(kFile)) engine::Read(services, *json, {.file = kFile});
  for (Services::Table* table : {&services.logStoreUrls, &services.aliStorageBuckets, &services.cdnDomains,
                                 &services.aliCdnDomains, &services.volcCdnDomains}) {
    for (const ProjectGroup group : engine::EnumValues<ProjectGroup>()) (*table)[group];
  }
  return services;
}

}  // namespace

const Services& Services::Current() {
  if (!*current) *current = Load();
  return **current;
}

void Services::Describe(Type<Services>& type) {
  type.Field("logStoreUrls", &Services::logStoreUrls);
  type.Field("aliStorageBuckets", &Services::aliStorageBuckets);
  type.Field("cdnDomains", &Services::cdnDomains);
  type.Field("aliCdnDomains", &Services::aliCdnDomains);
  type.Field("volcCdnDomains", &Services::volcCdnDomains);
  type.Field("storageUrl", &Services::storageUrl);
  type.Field("remoteLoadPath", &Services::remoteLoadPath);
}

}  // namespace Cloudmere

DESCRIBED(Cloudmere::Services);

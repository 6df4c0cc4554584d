#pragma once

#include <string>

#include "framework/engine_names.h"
#include "sdk/orb_enums.h"

namespace Cloudmere {

// The addresses in content/services.json. An empty or malformed address switches its service off. Domains and
// hosts are reached over HTTPS.
struct Services {
  using Table = OrderedMap<ProjectGroup, std::string>;  // with an entry for every group

  Table logStoreUrls;
  Table aliStorageBuckets;
  Table cdnDomains;
  Table aliCdnDomains;
  Table volcCdnDomains;
  std::string storageUrl;       // share counts and cloud storage
  std::string gameServiceHost;  // notice board and feedback
  std::string remoteLoadPath;

  static const Services& Current();
  static void Describe(Type<Services>& type);
};

class AddressableParams {
 public:
  static const std::string& RemoteLoadPath() { return Services::Current().remoteLoadPath; }
};

}  // namespace Cloudmere

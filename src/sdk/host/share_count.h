#pragma once

#include "sdk/host/abstract_implementation.h"

// The service that counts how often a player's shares were opened. `host` must outlive the routines.
namespace Cloudmere::Impl {

Routine ReportShareEntry(const HostState* host, std::string shareQuery);
Routine FetchShareCount(HostState* host, Action onSuccess, Action onFail);

}  // namespace Cloudmere::Impl

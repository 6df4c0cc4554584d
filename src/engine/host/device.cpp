/*
 * Collects facts about the Linux machine from sysfs, sysconf and the standard library when they
 * are first asked for, and keeps them in one record. Callers get a reference to that record, so a
 * change made through it shows in later calls. The network check prefers the record's own value
 * and otherwise looks at the interfaces.
 */
#include "engine/host/device.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <optional>
#include <thread>

#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr long kMegabyte = 1 << 20;
// OpenGL ES doesn't report graphics memory. A GPU without memory of its own can use about half of the
// system's.
constexpr int kMemoryPerGraphicsMemory = 2;

PerRun<std::optional<DeviceInfo>> info;

// A file that is missing or can't be read gives an empty string, which AskSystem treats as
// unknown.
std::string FirstLine(const char* path) {
  std::string line;
  std::ifstream file(path);
  std::getline(file, line);
  return line;
}

bool HasNetwork() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return false;
  bool found = false;
  for (const ifaddrs* one = all; one && !found; one = one->ifa_next) {
    // An entry can come without an address, and loopback is up even on a machine that is offline.
    found = one->ifa_addr && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
  }
  freeifaddrs(all);
  return found;
}

DeviceInfo AskSystem() {
  const std::string model = FirstLine("/sys/class/dmi/id/product_name");
  const std::string vendor = FirstLine("/sys/class/drm/card0/device/vendor");
  // The division comes before the cast because the byte count doesn't fit an int: 4,194,304 pages
  // of 4,096 bytes become 16,384.
  const int memory = static_cast<int>(sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) / kMegabyte);
  // strtol in base 16 accepts a leading 0x, so "0x1a" gives 26, and an empty vendor gives 0.
  return {.model = model.empty() ? "Linux PC" : model,
          .memoryMegabytes = memory,
          .processorCount = static_cast<int>(std::thread::hardware_concurrency()),
          .graphicsVendorId = static_cast<int>(std::strtol(vendor.c_str(), nullptr, 16)),
          .graphicsMemoryMegabytes = memory / kMemoryPerGraphicsMemory,
          .platform = Platform::Linux,
          .appVersion = APP_VERSION,
          .packageId = APP_PACKAGE_ID};
}

}  // namespace

DeviceInfo& Device::Info() {
  if (!*info) *info = AskSystem();
  return **info;
}

bool Device::IsNetworkReachable() {
  return Info().networkReachable ? *Info().networkReachable : HasNetwork();
}

}  // namespace engine

#pragma once

#include <optional>
#include <string>

namespace engine {

enum class Platform { Linux, Android };

struct DeviceInfo {
  std::string model;
  int memoryMegabytes = 0;
  int processorCount = 0;
  int graphicsVendorId = 0;  // as on the PCI bus; 0 when unknown
  int graphicsMemoryMegabytes = 0;
  Platform platform = Platform::Linux;
  std::string appVersion;
  std::string packageId;
  std::optional<bool> networkReachable;  // only set by tests, for IsNetworkReachable
};

// The machine that the game runs on.
class Device {
 public:
  // Read from the system at first use; tests may change it.
  static DeviceInfo& Info();

  static bool IsNetworkReachable();  // checked anew on each call
};

}  // namespace engine

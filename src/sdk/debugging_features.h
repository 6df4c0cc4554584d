#pragma once

#include <string>

namespace Cloudmere {

// Switches that are set in one run and take effect at the start of the next.
class DebuggingFeatures {
 public:
  static void ClearData();
  static void DebugIaaTracking(const std::string& keelId);

  static void Run();
  static void RunDebugIaaTracking();
  static void RunClearData();
  static void CreateDebuggingUI();

  static bool IsDebuggingIaaTracking();
  static const std::string& DebuggingKeelId();
};

}  // namespace Cloudmere

#pragma once

#include <string>

namespace Cloudmere {

// Switches that take effect at the next launch of the game.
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

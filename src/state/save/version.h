#pragma once

// Detects whether the app was updated since the last run.
class Version {
 public:
  static constexpr char File_Version[] = "Version";
  static constexpr char Key_Version[] = "Key_Version";

  static void Init();
  static bool IsUpdatedVersion();    // also true at the very first start
  static void ResetUpdateVersion();  // marks the running version as seen
};

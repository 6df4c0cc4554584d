/*
 * Defines the enums with which the SDK names its host, environment, system, user source and
 * publisher group, and describes each one so that its values can be listed and parsed from text.
 */
#pragma once

#include "engine/assets/type.h"

namespace Cloudmere {

enum class RuntimeHost { Debugging, Wx, Stark, Kwai };
DESCRIBED_ENUM(RuntimeHost, Debugging, Wx, Stark, Kwai)

enum class RuntimeEnv { Develop, Trial, Release };
DESCRIBED_ENUM(RuntimeEnv, Develop, Trial, Release)

enum class RuntimeOS { Unknown, Android, Ios, Windows, Mac };
DESCRIBED_ENUM(RuntimeOS, Unknown, Android, Ios, Windows, Mac)

enum class UserSourceEnum { Unknown, Natural, Advertisement };
DESCRIBED_ENUM(UserSourceEnum, Unknown, Natural, Advertisement)

// The publisher group for which the game is built.
enum class ProjectGroup {
  Tolvane,
  Mirrowen,
  Quellis,
  Brackmoor,
  Fennick,
  Ostrel,
  Cloudmere,
  Varrow,
  Gildern,
  DevOnly,
  Unknown
};
// Repeats the enum's names, so a new group has to be added in both places. RemoteConfig parses its
// projectGroup text into one of them, and Services gives each one a table entry.
DESCRIBED_ENUM(ProjectGroup, Tolvane, Mirrowen, Quellis, Brackmoor, Fennick, Ostrel, Cloudmere, Varrow,
               Gildern, DevOnly, Unknown)

}  // namespace Cloudmere

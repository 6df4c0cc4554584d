#pragma once

#include "engine/debug/log.h"
#include "sdk/web/masking.h"

// The SDK's log, for the main thread. A line begins with a tag such as "[Orb]". No caller has to think of
// secrets: what a line may not show is masked here.
class DevLog {
 public:
  static void Log(const auto&... pieces) {
    if (engine::IsLogVerbose()) engine::Log(Cloudmere::Masked(engine::Concat(pieces...)));
  }
  static void Warn(const auto&... pieces) { engine::Warn(Cloudmere::Masked(engine::Concat(pieces...))); }
  static void Error(const auto&... pieces) { engine::Error(Cloudmere::Masked(engine::Concat(pieces...))); }
};

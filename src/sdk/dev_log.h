#pragma once

#include "engine/debug/log.h"
#include "sdk/web/masking.h"

// The SDK's log, for the main thread only. Lines begin with a tag such as "[Orb]". Secrets are masked here,
// so that callers needn't do it.
class DevLog {
 public:
  static void Log(const auto&... pieces) {
    if (engine::IsLogVerbose()) engine::Log(Cloudmere::Masked(engine::Concat(pieces...)));
  }
  static void Warn(const auto&... pieces) { engine::Warn(Cloudmere::Masked(engine::Concat(pieces...))); }
  static void Error(const auto&... pieces) { engine::Error(Cloudmere::Masked(engine::Concat(pieces...))); }
};

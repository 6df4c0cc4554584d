#pragma once

#include "engine/debug/log.h"

// The SDK's log. A line begins with a tag such as "[Orb]".
class DevLog {
 public:
  static void Log(const auto&... pieces) { engine::Log(pieces...); }
  static void Warn(const auto&... pieces) { engine::Warn(pieces...); }
  static void Error(const auto&... pieces) { engine::Error(pieces...); }
};

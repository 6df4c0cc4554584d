/*
 * Turns counts into short texts with a unit suffix, and seconds into clock texts padded to two
 * digits.
 */
#include "framework/tessel/format.h"

#include <cstdlib>

#include "engine/debug/log.h"

namespace Tessel {
namespace {

struct Unit {
  float from;
  float tenth;
  const char* suffix;
};

// Must run from the largest to the smallest, because numToKMB takes the first unit that the value
// reaches.
constexpr Unit kUnits[] = {{1e18f, 1e17f, "ab"}, {1e15f, 1e14f, "aa"}, {1e12f, 1e11f, "t"},
                           {1e9f, 1e8f, "b"},    {1e6f, 1e5f, "m"},    {1e3f, 1e2f, "k"}};

std::string TwoDigits(int value) {
  return engine::Concat(value < 0 ? "-" : "", std::abs(value) < 10 ? "0" : "", std::abs(value));
}

}  // namespace

std::string Format::numToKMB(uint64_t num) {
  const float value = static_cast<float>(static_cast<double>(num));
  for (const Unit& unit : kUnits) {
    if (value < unit.from) continue;
    // Counts whole tenths of the unit and drops the rest: 12,500,000 / 1e5 is 125, giving "12.5m",
    // while 2,000 gives 20 tenths and the shorter "2k".
    const int tenths = engine::ToInt(value / unit.tenth);
    if (tenths % 10 == 0) return engine::Concat(tenths / 10, unit.suffix);
    return engine::Concat(tenths / 10, '.', tenths % 10, unit.suffix);
  }
  return engine::Concat(num);
}

std::string Format::numToKMB(int num) {
  // Widened to 64 bits first, since the smallest int has no positive counterpart in 32 bits.
  const std::string magnitude = numToKMB(static_cast<uint64_t>(std::abs(int64_t{num})));
  return num < 0 ? "-" + magnitude : magnitude;
}

std::string Format::ConvertFloatToTimeString_MS(float sec) {
  return CommonTools::ConvertTime(engine::ToInt(sec));
}

std::string Format::ConvertFloatToTimeString_HMS(float sec) {
  const int seconds = engine::ToInt(sec);
  // 4503 s is 1 hour and 903 s, so "01:15:03".
  return TwoDigits(seconds / 3600) + ":" + CommonTools::ConvertTime(seconds % 3600);
}

std::string CommonTools::ConvertTime(int time) { return TwoDigits(time / 60) + ":" + TwoDigits(time % 60); }

}  // namespace Tessel

#pragma once

#include <cstdint>
#include <string_view>

namespace engine {
class SaveDocument;
}

// Waits in real time, from moments in the save (UTC seconds). Once a clock that was ahead is put right, such
// a moment is still to come. It then counts as now, or the wait would stand still for as long as the clock
// was ahead. So each of these mends the moment that it is given, also one from before the clock began.
class SavedTime {
 public:
  static int64_t SecondsSince(int64_t& moment);
  static int64_t SecondsSince(engine::SaveDocument& file, std::string_view key);  // kept as text
  static int64_t SecondsUntil(int64_t& moment, int64_t longest);  // of a wait that began at `longest`
  static bool IsBeforeToday(int64_t& moment);                     // on an earlier UTC day
};

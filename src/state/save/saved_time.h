#pragma once

#include <cstdint>
#include <string_view>

namespace engine {
class SaveDocument;
}

// Measures waits in real time from saved moments (UTC seconds). If the device's clock was ahead and has been
// corrected since, a saved moment can be in the future, and the wait would take far too long. These functions
// correct such a moment before they use it.
class SavedTime {
 public:
  static int64_t SecondsSince(int64_t& moment);
  static int64_t SecondsSince(engine::SaveDocument& file, std::string_view key);  // saved as text
  static int64_t SecondsUntil(int64_t& moment, int64_t longest);  // for a wait of at most `longest` seconds
  static bool IsBeforeToday(int64_t& moment);                     // on an earlier UTC day
};

/*
 * Turns saved moments into elapsed or remaining seconds. The moment is corrected in place, so a
 * caller that keeps it in a save must store it again; the overload that takes a document does this
 * itself.
 */
#include "state/save/saved_time.h"

#include "engine/assets/numbers.h"
#include "engine/storage/saves.h"
#include "framework/engine_names.h"

namespace {
constexpr int64_t kDay = 24 * 60 * 60;
}

int64_t SavedTime::SecondsSince(int64_t& moment) {
  const int64_t now = Time::UtcSeconds();
  moment = std::max<int64_t>(std::min(moment, now), 0);
  return now - moment;
}

int64_t SavedTime::SecondsSince(engine::SaveDocument& file, std::string_view key) {
  // Text that isn't a number counts as moment 0, so the wait appears to have begun in 1970.
  const int64_t saved = engine::ParseNumber<int64_t>(file.Get<std::string>(key, "0")).value_or(0);
  int64_t moment = saved;
  const int64_t seconds = SecondsSince(moment);
  if (moment != saved) file.Set(key, std::to_string(moment));
  return seconds;
}

int64_t SavedTime::SecondsUntil(int64_t& moment, int64_t longest) {
  const int64_t now = Time::UtcSeconds();
  moment = std::max<int64_t>(moment, 0);
  // With now = 1000 and longest = 60, a moment of 5000 becomes 1060 and the result is 60.
  if (moment - now > longest) moment = now + longest;
  return std::max<int64_t>(moment - now, 0);
}

bool SavedTime::IsBeforeToday(int64_t& moment) {
  const int64_t seconds = SecondsSince(moment);
  // The sum is the current time, since SecondsSince has already clamped the moment. Division gives
  // the day's number: 86399 is on day 0 and 86400 on day 1.
  return (moment + seconds) / kDay > moment / kDay;
}

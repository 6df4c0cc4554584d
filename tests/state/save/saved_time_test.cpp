/*
 * Checks that saved times recover when the clock was wrong or the stored number is absurd. The
 * functions take the time by reference or by its key in the save and may correct it there, so the
 * order of calls matters: a later result depends on what an earlier call has stored.
 */
#include "state/save/saved_time.h"

#include "engine/storage/saves.h"
#include "support/game_test.h"

namespace {

constexpr int64_t kNow = 2'000'000'000, kDay = 24 * 60 * 60;

using SavedTimes = GameTestBase;

TEST_F(SavedTimes, AfterTheClockIsCorrectedTimeCountsFromThere) {
  engine::SaveDocument& file = engine::Saves::Player();
  for (const int64_t ahead : {int64_t{0}, 3 * kDay}) {
    Time::Script(kNow + ahead);
    int64_t began = Time::UtcSeconds(), ends = Time::UtcSeconds() + 100;
    file.Set("began", std::to_string(began));

    // The pass at 0 seconds must come first: with a start three days ahead it moves the start back
    // to kNow, and the pass at 60 then counts from there.
    for (const int seconds : {0, 60}) {
      Time::Script(kNow + seconds);
      EXPECT_EQ(SavedTime::SecondsSince(began), seconds) << ahead;
      EXPECT_EQ(SavedTime::SecondsSince(file, "began"), seconds) << ahead;
      EXPECT_EQ(SavedTime::SecondsUntil(ends, 100), 100 - seconds) << ahead;
      EXPECT_FALSE(SavedTime::IsBeforeToday(began)) << ahead;
    }
    Time::Script(kNow + kDay);
    EXPECT_TRUE(SavedTime::IsBeforeToday(began)) << ahead;
  }
}

TEST_F(SavedTimes, AnAbsurdTimeEndsAWaitInsteadOfMakingItEndless) {
  engine::SaveDocument& file = engine::Saves::Player();
  Time::Script(kNow);
  for (const int64_t absurd : {INT64_MIN, int64_t{-1}, INT64_MAX}) {
    int64_t began = absurd, ends = absurd;
    file.Set("began", std::to_string(absurd));
    // A negative start counts as 0, so kNow seconds have passed; one in the future counts as now.
    const int64_t waited = absurd < 0 ? kNow : 0;
    EXPECT_EQ(SavedTime::SecondsSince(began), waited);
    EXPECT_EQ(SavedTime::SecondsSince(file, "began"), waited);
    EXPECT_EQ(SavedTime::SecondsUntil(ends, 100), absurd < 0 ? 0 : 100);
    // The call above may have pulled the end back to kNow + 100, so the absurd value is restored
    // before trying a cap whose sum with kNow would overflow.
    ends = absurd;
    EXPECT_EQ(SavedTime::SecondsUntil(ends, INT64_MAX), absurd < 0 ? 0 : INT64_MAX - kNow);
  }
}

}  // namespace

/*
 * Checks the order of a day's phases, from the greeting to the way home, and that a park goes
 * straight to its result. The first test notes each change of phase while it works through a lawn
 * day, and the second ends a park day by winning and by opening the finished view.
 */
#include "level/dinosaur_park/spec_level_views.h"
#include "state/spec_level_handle.h"
#include "support/day_test.h"
#include "support/tables.h"

namespace {

using DayPhases = DayTest;

TEST_F(DayPhases, FollowEachOtherFromTheGreetingToTheWayHome) {
  std::vector<DayPhase> passed;
  const auto passUntil = [&](const std::function<bool()>& done) {
    return WorkUntil([&] {
      // Notes a phase only when it differs from the last one, so that a phase lasting many frames
      // appears once, but one that came back would appear again.
      if (PlayManager::instance && (passed.empty() || passed.back() != Level().Phase()))
        passed.push_back(Level().Phase());
      return done();
    });
  };
  SetLawnDays();
  ASSERT_TRUE(OpenDay(1, Party::Everybody));
  LetHimWork();
  ASSERT_TRUE(passUntil([this] { return TapOn("btn_quickFinish"); })) << Where();
  ASSERT_TRUE(passUntil([] { return Result() != nullptr; }));
  RunFor(1);
  Hud().CloseGame();
  ASSERT_TRUE(passUntil([] { return !PlayManager::instance; }));
  EXPECT_THAT(passed, ElementsAre(DayPhase::Greeting, DayPhase::Work, DayPhase::Finishing, DayPhase::Cheer,
                                  DayPhase::Result, DayPhase::Leaving));
}

TEST_F(DayPhases, AParkShowsItsResultAtOnceAlsoWhenNothingWasWon) {
  for (const bool wins : {true, false}) {
    SpecLevelHandle::s_canEnter = true;
    ASSERT_TRUE(OpenDay(18));
    ASSERT_TRUE(MeetOwner());
    if (wins) {
      Step().Success();
    } else {
      View_SpecLevel_Finished::Open();
    }
    EXPECT_EQ(Level().Phase(), DayPhase::Result) << wins;
    Relaunch();
  }
}

}  // namespace

/*
 * Feeds a Debouncer frame by frame and checks when its output follows the input. The table tests
 * compare whole courses of input and output, the others its behaviour around rests and with a
 * stick.
 */
#include "framework/debouncer.h"

#include "support/game_test.h"

namespace {

// `wished` is the debouncer's input and `shown` its expected output. Each character is a tenth of a second,
// and # means on.
struct Course {
  const char *name, *wished, *shown;
  float lingers;
};
class DebouncerTest : public GameTestBase, public testing::WithParamInterface<Course> {};

TEST_P(DebouncerTest, NeitherAppearsNorVanishesForOnlyAMoment) {
  Debouncer steady;
  std::string shown;
  for (const char wish : std::string_view(GetParam().wished)) {
    int there = 0;
    for (int frame = 0; frame < 5; ++frame) {
      Frames();
      // Five frames make a tenth of a second, so 0.28 is 14 frames, just under three characters. A
      // change therefore holds for three characters: "..#....." comes out as "..###...". A linger
      // of 0.2 instead bridges a gap of one character and adds two at the end.
      const bool isOn = steady.Update(wish == '#', 0.28f, GetParam().lingers);
      if (isOn) ++there;
    }
    // The majority of the five frames decides, so a switch one frame early or late doesn't matter.
    shown += there > 2 ? '#' : '.';
  }
  EXPECT_EQ(shown, GetParam().shown);
}

INSTANTIATE_TEST_SUITE_P(, DebouncerTest,
                         testing::Values(Course{"answers_at_once", "..####..", "..####..", 0},
                                         Course{"a_short_wish_lasts", "..#.....", "..###...", 0},
                                         Course{"a_short_gap_lasts", "####.#####", "####...###", 0},
                                         Course{"flutter", "#.#.#.#.#.#.", "###...###...", 0},
                                         Course{"bridges_what_it_may_linger", "####.###.....",
                                                "##########...", 0.2f}),
                         [](const auto& info) { return info.param.name; });

using SteadyAtRest = GameTestBase;

TEST_F(SteadyAtRest, AfterAPauseItRestsAtOnceAndComesBackAtOnce) {
  Debouncer steady;
  Frames();
  EXPECT_TRUE(steady.Update(true, 1));
  // No frame passes between these calls, so neither change waits for the minimum of one second.
  EXPECT_FALSE(steady.SwitchOff());
  EXPECT_TRUE(steady.Update(true, 1));
}

TEST_F(SteadyAtRest, AStickBridgesATurnAndIsFollowedAtOnceAfterARest) {
  Debouncer steady;
  const auto follow = [&](bool isPushed, int frames) {
    for (int i = 0; i < frames; ++i) {
      Frames();
      steady.UpdateFromStick(isPushed);
    }
    return steady.IsOn();
  };
  EXPECT_TRUE(follow(true, 1));
  // A release of 0.2 seconds is bridged; by 0.3 seconds the output is off.
  EXPECT_TRUE(follow(false, 10));
  EXPECT_FALSE(follow(false, 5));
  EXPECT_TRUE(follow(true, 1));
}

}  // namespace

/*
 * Lets the game play itself on the lawn days and fails when no work gets done for too long. The
 * shared loop watches the count of work rather than the progress, and notes on the way which
 * companions carry something. One test sends the player through several days and seeds, and the
 * other checks that friend and dogs do their share.
 */
#include <set>

#include "engine/interface/pointer.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/back_carrier_manager.h"
#include "state/save/game_data.h"
#include "support/level_test.h"
#include "support/party.h"
#include "support/tables.h"

namespace {

constexpr float kLongestIdleSeconds = 15;

class AutoPlayTest : public LevelTest {
 protected:
  AutoPlayTest() { SetLawnDays(); }

  void Begin(int day, int seed) {
    SceneCommon::Init();
    GameData::SetCurrLevel(day);
    GameTest::s_isPlayAuto = true;
    ASSERT_TRUE(EnterLevel());
    // Seeded after loading, so that random numbers drawn by the loading can't shift the run.
    Random::Seed(seed);
    ASSERT_TRUE(HearGreeting());
  }

  static const JudgeInteractionUseCell& Lawn() { return *Step().stepJudgeInteractionUseCellList[0]; }

  // Counts the work itself, because the progress bar ignores the last 2 % of the grass.
  static int WorkDone() { return Lawn().InteractedCount() + Step().throwGarbageNum; }

  void WorkUntil(float progress) {
    while (Step().GetProgress() < progress) {
      // The count is captured anew in each round of the outer loop, so each round must add at
      // least one piece of work within kLongestIdleSeconds.
      const auto goesOn = [this, before = WorkDone()] {
        static_cast<void>(TapOn("View_SkillBuffUnlock/collect"));
        for (Src_PlayerControl* companion : Player().listEmployee) {
          if (companion->Need<BackCarrierManager>()->CollectedCrashTilesCount() > 0)
            carriers.insert(companion->ID);
        }
        return WorkDone() > before;
      };
      ASSERT_TRUE(RunUntil(goesOn, kLongestIdleSeconds))
          << Concat("stuck at ", Step().GetProgress(), " at ", Player().Object()->Position());
    }
  }

  std::set<int> carriers;
};

class EveryLawnTest : public AutoPlayTest, public testing::WithParamInterface<std::tuple<int, int>> {};

TEST_P(EveryLawnTest, ThePlayerMowsAndCarriesToTheEnd) {
  const auto [day, seed] = GetParam();
  Begin(day, seed);
  WorkUntil(Step().quickFinishPopProgress);
  EXPECT_GT(Step().throwGarbageNum, 0);
  EXPECT_TRUE(RunUntil([] { return engine::FindControl("btn_quickFinish"); }, 2));
  WorkUntil(1);
}

// Days 1 to 3 with seeds 1 and 2 make six runs.
INSTANTIATE_TEST_SUITE_P(DaysAndSeeds, EveryLawnTest,
                         testing::Combine(testing::Range(1, 4), testing::Values(1, 2)));

TEST_F(AutoPlayTest, TheFriendMowsAndTheDogsCarry) {
  BringCompanions();
  Begin(3, 1);
  WorkUntil(1);
  EXPECT_TRUE(carriers.contains(1));
  EXPECT_GE(carriers.size(), 3);  // the dogs race for the same stack, and one may lose every time
  // The friend must own more than a fifth of the cells: of 1000, 200 are too few and 201 are
  // enough.
  EXPECT_GT(Lawn().GetBelongCount(1), Lawn().InteractedCount() / 5);
}

}  // namespace

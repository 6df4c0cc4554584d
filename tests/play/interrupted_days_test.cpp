// Days from launch to home, with a player who is impatient or distracted or leaves.
#include <fstream>
#include <sstream>

#include "app/day_bot.h"
#include "characters/staff_touch_joystick.h"
#include "engine/input/input.h"
#include "engine/interface/pointer.h"
#include "engine/storage/saves.h"
#include "framework/tessel/ui.h"
#include "level/gold_manager.h"
#include "level/pause_game.h"
#include "level/views/view_completed_ui.h"
#include "state/save/game_data.h"
#include "support/late_host.h"
#include "support/level_test.h"
#include "support/tables.h"

namespace {

using engine::AdvertOutcome;
using Stage = DayBot::Stage;

constexpr int kFreeDay = 1, kAdvertDay = 4;  // both on the smallest lawn
// How many times the day's wages a full reward brings, on the free day as well as after an advert.
constexpr int kMultiple = 3;
// Limits each wait, so that a day that gets stuck fails instead of running on.
constexpr float kLongestDay = 200;

// A DayBot plays the day while the test looks on through PlayUntil and interferes at a chosen
// stage. Each test ends by comparing the saved day and gold with the wages noted on the way.
class InterruptedDays : public LevelTest {
 protected:
  void Launch(int day = 0) {
    SetLawnDays();
    // Written before the scene opens, so that the game starts with it. Day 0 leaves the saved
    // chapter as it is, and gold is not touched in either case.
    if (day > 0) engine::Saves::Player().Set("chapter", day);
    OpenScene("LoadingScene");
    Play();
  }

  void Play() {  // plays one day
    wages = 0;
    player = DayBot::Begin(1);
  }

  // Gives up as soon as the bot has ended, and asks done once more to tell success from such an
  // end. A condition with side effects must therefore bear being called again after it was true.
  [[nodiscard]] bool PlayUntil(const std::function<bool()>& done) {
    const auto look = [&] {
      // Noted on each look while the result view is open, so the value outlasts the level. It
      // stays 0 if the day ends before that view.
      if (Result()) wages = GoldManager::instance->levelGetGold;
      return done() || player->HasEnded();
    };
    return RunUntil(look, kLongestDay) && done();
  }
  [[nodiscard]] bool Reach(Stage stage) {
    return PlayUntil([&] { return player->stage() == stage; });
  }

  // Makes the finish button appear after the first wages, for tests of what comes after the work.
  [[nodiscard]] bool WorkAShortDay() {
    if (!Reach(Stage::Work) || !PlayUntil([] { return GoldManager::instance->levelGetGold > 0; }))
      return false;
    Step().quickFinishPopProgress = 0;
    // Applies the new threshold at once instead of waiting for the next piece of work.
    Step().UpdateProgressBar();
    return Reach(Stage::Cheer);
  }

  // A failed ASSERT in here leaves this helper, not the test that called it. The play button is
  // looked for again after the wait, since a late event might have begun another day.
  void ExpectAtHome(int day, uint64_t gold) {
    ASSERT_TRUE(RunUntil([] { return engine::FindControl("btnPlay") != nullptr; }));
    RunFor(3);  // for anything that arrives late
    EXPECT_EQ(GameData::CurrLevel(), day);
    EXPECT_EQ(GameData::CurrGold(), gold);
    EXPECT_TRUE(StaffTouchJoystick::CanTouch());
    EXPECT_EQ(*PauseGame::pauseGameViewNum, 0);
    EXPECT_TRUE(engine::FindControl("btnPlay"));
  }

  // Counts lines, so a piece that occurs twice in one line counts once.
  int TimesLogged(std::string_view piece) const {
    return std::ranges::count_if(logLines,
                                 [&](const std::string& line) { return line.find(piece) != line.npos; });
  }

  static View_CompletedUI* Result() { return UI::getView<View_CompletedUI>(); }
  static bool PiecesFly() { return engine::FindInScene("Thrown row") != nullptr; }

  Ref<DayBot> player;
  int wages = 0;  // the day's wages, known once the result view is open
};

TEST_F(InterruptedDays, FinishingWhilePiecesFlyPaysForThemOnce) {
  Launch();
  ASSERT_TRUE(Reach(Stage::Work));
  ASSERT_TRUE(PlayUntil([] { return Step().progress > 0.7f; }));
  // Keeps the bot from pressing the button before pieces are in the air; the test presses it
  // instead.
  player->SetEnabled(false);
  ASSERT_TRUE(PlayUntil([] { return PiecesFly() && engine::FindControl("btn_quickFinish"); }));
  ASSERT_TRUE(TapOn("btn_quickFinish"));
  ASSERT_TRUE(PiecesFly() && Step().isQuickFinish);
  // Read while the pieces still fly, so the equal wages later show that their landing changes
  // nothing.
  const int earned = GoldManager::instance->levelGetGold;

  player->SetEnabled(true);
  ASSERT_TRUE(Reach(Stage::Done));
  EXPECT_EQ(wages, earned);
  ExpectAtHome(2, kMultiple * earned);
}

TEST_F(InterruptedDays, TheHomeButtonInTheMiddlePaysNothingAndTheDayCanBePlayedAgain) {
  Launch();
  ASSERT_TRUE(Reach(Stage::Work));
  ASSERT_TRUE(PlayUntil(PiecesFly));
  // The bot would otherwise play on while the test uses the menu.
  DestroyNow(player->Object());
  // Without some gold earned, finding none at home would prove nothing.
  ASSERT_GT(GoldManager::instance->levelGetGold, 0);
  ASSERT_TRUE(TapOn("gear"));
  ASSERT_TRUE(RunUntil([&] { return TapOn("in_level/home"); }));
  ExpectAtHome(1, 0);

  // Plays on without a new launch, so that anything left over from the abandoned day would show.
  Play();
  ASSERT_TRUE(Reach(Stage::Work));
  EXPECT_EQ(GoldManager::instance->levelGetGold, 0);
  EXPECT_EQ(Step().progress, 0);
  ASSERT_TRUE(WorkAShortDay() && Reach(Stage::Done));
  ExpectAtHome(2, kMultiple * wages);
}

struct SecondTap {
  int day;
  int framesLater;
};
class EveryButtonTwice : public InterruptedDays, public testing::WithParamInterface<SecondTap> {};

TEST_P(EveryButtonTwice, CountsOnce) {
  const auto [day, framesLater] = GetParam();
  Launch(day);
  int echoes = 0;
  ASSERT_TRUE(PlayUntil([&] {
    if (!engine::Input::Touches().empty()) {
      // Notes the place first, because the bot's touch may be gone after the frames that follow.
      // With framesLater = 1 no frame passes before the echo, with 8 seven do.
      const Vec2 place = engine::Input::PointerPosition();
      Frames(framesLater - 1);
      Tap(place);
      ++echoes;
    }
    return player->stage() == Stage::Done;
  }));
  // Proves that the echoes really happened; the counts below would also hold without them.
  EXPECT_GE(echoes, 3) << "the buttons for play, finish and reward";
  EXPECT_EQ(TimesLogged("PlayManager Awake"), 1);
  EXPECT_EQ(TimesLogged("Adverts: ShowRewardVideoAd"), day == kAdvertDay ? 1 : 0);
  ExpectAtHome(day + 1, kMultiple * wages);
}

INSTANTIATE_TEST_SUITE_P(Days, EveryButtonTwice,
                         testing::Values(SecondTap{kFreeDay, 1}, SecondTap{kAdvertDay, 1},
                                         SecondTap{kAdvertDay, 8}));

TEST_F(InterruptedDays, AnAdvertSurvivesTheLossOfFocus) {
  Launch(kAdvertDay);
  ASSERT_TRUE(WorkAShortDay() && Reach(Stage::TakeReward));
  ASSERT_TRUE(RunUntil([&] { return Logged("Adverts: ShowRewardVideoAd"); }));
  // Loses the focus before every frame, and so between any two messages of the advert.
  ASSERT_TRUE(PlayUntil([&] {
    game->SetPaused(true);
    Time::Skip(600);
    game->SetPaused(false);
    return player->stage() == Stage::GoHome;
  }));
  ASSERT_TRUE(Reach(Stage::Done));
  EXPECT_EQ(TimesLogged("Adverts: ShowRewardVideoAd"), 1);
  ExpectAtHome(kAdvertDay + 1, kMultiple * wages);
}

TEST_F(InterruptedDays, AnAdvertThatBeginsTooLateStillPaysOnTheWayHome) {
  Launch(kAdvertDay);
  ASSERT_TRUE(WorkAShortDay() && Reach(Stage::TakeReward));
  // Exchanged before the request is seen in the log, so that the advert comes from the late host.
  engine::Host::SetApplication(std::make_unique<LateHost>(14.f));
  ASSERT_TRUE(RunUntil([&] { return Logged("ShowRewardVideoAd"); }));
  // Taken by hand, because the waits below do not go through PlayUntil, which normally notes the
  // wages.
  wages = GoldManager::instance->levelGetGold;
  Destroy(player);  // the bot would request the advert again and again
  ASSERT_TRUE(RunUntil([] { return Result() && Result()->button_NoThanks->IsActive(); }));
  ASSERT_TRUE(RunUntil([this] { return TapOn(Result()->button_NoThanks); }, 15));
  ASSERT_TRUE(RunUntil([] { return engine::FindControl("btnPlay") != nullptr; }, kLongestDay));
  ExpectAtHome(kAdvertDay + 1, kMultiple * wages);
}

TEST_F(InterruptedDays, CancelledAndFailedAdvertsLeaveThePlainWagesAndSpoilNoLaterOne) {
  Launch(kAdvertDay);
  int day = kAdvertDay, gold = 0;
  for (const AdvertOutcome outcome :
       {AdvertOutcome::Cancelled, AdvertOutcome::Failed, AdvertOutcome::Earned}) {
    // Launch has already begun the first round; the later ones start from home in the same
    // session.
    if (day > kAdvertDay) Play();
    // Otherwise the request of an earlier round would satisfy the check below.
    logLines.clear();
    Adverts().outcome = outcome;
    ASSERT_TRUE(WorkAShortDay() && Reach(Stage::Done));
    EXPECT_TRUE(Logged("Adverts: ShowRewardVideoAd"));
    // With wages of 10, 12 and 11 the gold grows to 10, 22 and 55.
    gold += outcome == AdvertOutcome::Earned ? kMultiple * wages : wages;
    ++day;
    ExpectAtHome(day, gold);
  }
}

// Each launch plays the same day and quits at a later moment. Gold that was paid by then is kept.
TEST_F(InterruptedDays, QuittingKeepsOnlyWhatWasAlreadyPaid) {
  struct Moment {
    const char* name;
    Stage stage;
    float secondsLater;
    int timesPaid;
  };
  constexpr Moment kMoments[] = {{"on the way", Stage::GoToWork, 0.1f, 0},
                                 {"greeting", Stage::Work, 1, 0},
                                 {"mowing", Stage::Work, 12, 0},
                                 {"cheer", Stage::Cheer, 1, 0},
                                 {"result", Stage::TakeReward, 0, 1},
                                 {"advert", Stage::TakeReward, 1.5f, 1},
                                 {"gold flying", Stage::GoHome, 0.6f, kMultiple},
                                 {"fade", Stage::GoHome, 3, kMultiple}};
  // Grows over the rounds, because Launch resets the chapter but not the gold.
  int gold = 0;
  for (const Moment& moment : kMoments) {
    SCOPED_TRACE(moment.name);
    Launch(kAdvertDay);
    ASSERT_TRUE(RunUntil([] { return engine::FindControl("btnPlay") != nullptr; }));
    ASSERT_TRUE(RunUntil([&] { return !engine::Input::Touches().empty(); }));
    if (moment.stage >= Stage::Cheer) ASSERT_TRUE(WorkAShortDay());
    ASSERT_TRUE(Reach(moment.stage));
    RunFor(moment.secondsLater);
    // If the stage had passed during the wait, the row would test another moment than it names.
    ASSERT_EQ(player->stage(), moment.stage);
    gold += moment.timesPaid * wages;

    Relaunch();
    OpenScene("LoadingScene");
    // The comparison adds 1 to the day once something has been paid: wages and the next day are
    // saved together.
    ExpectAtHome(kAdvertDay + (moment.timesPaid > 0), gold);
    Relaunch();
  }
  EXPECT_GT(gold, 0);
}

// A phone may end the game without warning, so the files on disk must be consistent after every frame.
TEST_F(InterruptedDays, BeingKilledInAnyFrameAroundTheRewardLosesNoHalfDay) {
  Launch(kAdvertDay);
  ASSERT_TRUE(WorkAShortDay());
  std::vector<std::string> saves;
  ASSERT_TRUE(PlayUntil([&] {
    // Brings the file up to date in each frame, so that it shows what a sudden end would leave
    // behind.
    engine::Saves::Flush();
    std::ostringstream save;
    save << std::ifstream(dataFolder / "save.json").rdbuf();
    // Keeps a save only if it differs from the one before, which saves many launches below.
    if (saves.empty() || saves.back() != save.str()) saves.push_back(save.str());
    return player->stage() == Stage::Done;
  }));

  std::vector<std::pair<int, int>> daysAndGold;
  for (const std::string& save : saves) {
    // Quits before the file is replaced, so that the running game cannot write over it.
    Quit();
    std::ofstream(dataFolder / "save.json") << save;
    Relaunch();
    OpenScene("LoadingScene");
    ASSERT_TRUE(RunUntil([] { return engine::FindControl("btnPlay") != nullptr; }));
    const std::pair<int, int> state(GameData::CurrLevel(), GameData::CurrGold());
    if (daysAndGold.empty() || daysAndGold.back() != state) daysAndGold.push_back(state);
  }
  // The day and the gold must change together: with wages of 10 the states are (4, 0), (5, 10) and
  // (5, 30), and nothing in between.
  EXPECT_THAT(daysAndGold, ElementsAre(std::pair(kAdvertDay, 0), std::pair(kAdvertDay + 1, wages),
                                       std::pair(kAdvertDay + 1, kMultiple * wages)));
}

}  // namespace

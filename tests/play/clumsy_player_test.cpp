// A clumsy player, who wavers, dawdles, goes the wrong way and leaves windows open, plays the whole game.
// Whatever would annoy a player makes the Watcher log an error with time and place, which fails the test.
#include "app/home_bot.h"
#include "engine/host/screen.h"
#include "support/careers.h"
#include "support/day_test.h"
#include "support/kinds.h"
#include "support/late_host.h"

namespace {

constexpr float kHalfThePace = 0.5f;
constexpr float kLongestClumsyDay = 900;

HumanTraits ClumsyAndSlow() {
  HumanTraits person = kClumsyPlayer;
  person.pace = kHalfThePace;
  return person;
}

class ClumsyPlayer : public DayTest, public testing::WithParamInterface<PlayedKind> {
 protected:
  // Runs one day with the bot. HasEnded alone isn't success: the stage must be Done, the level one
  // further and some gold in hand.
  void PlayDay(Party party) {
    engine::Screen::SetSize(540, 960);
    ASSERT_TRUE(OpenDay(GetParam().day, party));
    const Ref<DayBot> player = DayBot::Begin(1, ClumsyAndSlow());
    const bool hasEnded = RunUntil([&] { return player->HasEnded(); }, kLongestClumsyDay);
    KeepPicture(Concat("clumsy_end_", GetParam().name, party == Party::Alone));
    // Where() is asked only while a PlayManager exists, that is, at work.
    ASSERT_TRUE(hasEnded) << (PlayManager::instance ? Where() : "at home");
    EXPECT_EQ(player->stage(), DayBot::Stage::Done);
    EXPECT_EQ(GameData::CurrLevel(), GetParam().day + 1);
    EXPECT_GT(GameData::CurrGold(), 0);
  }
};

TEST_P(ClumsyPlayer, ComesToHisRewardAlone) { PlayDay(Party::Alone); }
TEST_P(ClumsyPlayer, ComesToHisRewardWithTheParty) { PlayDay(Party::Everybody); }

constexpr int kLives[] = {1,  2,  3,  5,  6,  8,  11, 13, 14, 15, 16, 18, 19,
                          20, 22, 25, 27, 29, 32, 35, 37, 40, 43, 45, 47};  // the days to start on

using ClumsyMap = LevelTest;
constexpr int kLastDayOfACity = 16;

// Starts at home, on any day of a career.
class ClumsyLife : public TaskTestBase, public testing::WithParamInterface<int> {
 protected:
  // Starts the program afresh, with the saves, screen and random seed set before the loading scene
  // opens. The seed is the day, so a failed run can be repeated. Call it before setting errands,
  // since it creates player_ and its home bot.
  void Launch(int day) {
    Relaunch();
    SaveTasksAsNew();
    SaveStoriesAsNew();
    engine::Screen::SetSize(540, 960);
    Random::Seed(day);
    // On even days the game runs on a phone, where adverts take a while to begin.
    if (day % 2 == 0) engine::Host::SetApplication(std::make_unique<LateHost>(3));
    OpenScene("LoadingScene");
    player_ = DayBot::Begin(1, ClumsyAndSlow());
    player_->home = player_->Add<HomeBot>();
    player_->home->person = ClumsyAndSlow();
  }
  void LiveToTheReward(int day) {
    const bool hasEnded = RunUntil([&] { return player_->HasEnded(); }, kLongestClumsyDay);
    KeepPicture(Concat("clumsy_life_", day));
    ASSERT_TRUE(hasEnded) << (PlayManager::instance ? "at work" : "at home");
    EXPECT_EQ(player_->stage(), DayBot::Stage::Done);
    EXPECT_GT(GameData::CurrLevel(), day);  // a clumsy thumb may start work twice
  }

  Ref<DayBot> player_;
};

TEST_F(ClumsyMap, LeadsToWorkAndOnToTheNextCity) {
  SceneCommon::Init();
  GameData::SetCurrLevel(kLastDayOfACity);
  Relaunch();
  engine::Screen::SetSize(540, 960);
  OpenScene("WorldScene");
  const Ref<DayBot> player = DayBot::Begin(2, ClumsyAndSlow());
  // The bot plays two days here, 16 and 17, so it gets twice the time and must end on day 18, in
  // the next city.
  ASSERT_TRUE(RunUntil([&] { return player->HasEnded(); }, 2 * kLongestClumsyDay));
  EXPECT_EQ(player->stage(), DayBot::Stage::Done);
  EXPECT_EQ(GameData::CurrLevel(), kLastDayOfACity + 2);
}

// The parameter is a special order level here and not a day, so this needs a suite of its own.
class ClumsyPark : public ClumsyLife {};

TEST_P(ClumsyLife, ComesFromHomeToHisReward) {
  using enum HomeBot::Errand;
  if (GetParam() > 1) {
    // Days divisible by 3 start poor with 60 gold, the others rich with 6000; day 1 gets neither
    // gold nor a career.
    GiveGold(GetParam() % 3 == 0 ? 60 : 6000);
    SaveCareerOn(GetParam());
  }
  Launch(GetParam());
  player_->home->errands = {Furnish,    TaskBook, Box,    TaskBook,   Furnish,  TaskBook, Stroll,
                            LookAround, Houses,   Stroll, LookAround, TaskBook, Stroll};
  // Noted before play, because finishing a task must raise the id of the first one.
  const int task = StaffTaskData::GetFirstTaskId();
  LiveToTheReward(GetParam());
  const bool isRich = GetParam() % 3 != 0;
  // Only rich players after day 2 must show a purchase or a finished task. Day 6 is excused for
  // lack of gold, and day 2 although it is rich.
  if (isRich && GetParam() > 2)
    EXPECT_TRUE(player_->home->Bought() > 0 || StaffTaskData::GetFirstTaskId() > task)
        << "he bought nothing and finished no task";
}

TEST_P(ClumsyPark, IsPlayedBeforeTheDay) {
  using enum HomeBot::Errand;
  constexpr int kDay = 19;
  GiveGold(300);
  SaveCareerOn(kDay);
  while (StaffSaveData::SpecialOrderLevel() < GetParam()) StaffSaveData::SpecialOrderLevelIncrease();
  Launch(kDay);
  player_->home->errands = {Mailbox, LookAround, Furnish};
  LiveToTheReward(kDay);
  // Passing the level he was given shows that he finished a special order as well as the day.
  EXPECT_GT(StaffSaveData::SpecialOrderLevel(), GetParam());
}
INSTANTIATE_TEST_SUITE_P(Parks, ClumsyPark, testing::Values(1, 3, 5));

INSTANTIATE_TEST_SUITE_P(Saves, ClumsyLife, testing::ValuesIn(kLives));

INSTANTIATE_TEST_SUITE_P(Days, ClumsyPlayer, testing::ValuesIn(kPlayedKinds),
                         testing::PrintToStringParamName());

}  // namespace

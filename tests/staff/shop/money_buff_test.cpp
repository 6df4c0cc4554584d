/*
 * These tests use the money-doubling buff as a player would, through the hub button and its
 * window, or call GameGlobalBuffSender directly. They then read the handler's saved seconds and
 * remaining uses, and the multiplier. The constructor unlocks the feature first. Time passes
 * through Pause, ComeBackAfter or RunFor, so the same countdown is checked while the game is
 * paused, closed and running.
 */
#include "framework/const_strings.h"
#include "framework/tessel/launch_coms.h"
#include "staff/shop/game_buff_handler.h"
#include "state/spec_level_handle.h"
#include "support/paying_test.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr int kDay = 24 * 60 * 60;

class MoneyBuff : public PayingTestBase {
 protected:
  MoneyBuff() {
    EXPECT_FALSE(HasButton());
    StaffSaveData::SaveFunctionUnlock(EFunction::钞票翻倍增益系统);
    GameGlobalBuffSender::CheckUpdate();
    Frames(2);
  }

  static Ref<GameBuffHandler> Handler() { return LaunchComs::GetCom<GameBuffHandler>(); }
  static const MultiBenifitMoneyData& Data() {
    return Handler()->gameGlobalBuffStorageData.multiBenifitMoneyData;
  }
  static float Multiplier() { return GameGlobalBuffOpenData::multiBenifitMoney_multiplier; }
  static bool HasButton() { return Node("moneyMultipleBtn")->IsActive(); }
  static SceneObject* Countdown() { return Node("btnPlay")->NeedChild("countdown"); }

  // Moves the clock between the two OnPause calls, so the handler sees the seconds only as a
  // difference on its return. A negative value sets the clock back.
  void Pause(int seconds) {
    Handler()->OnPause(true);
    Time::Script(Time::UtcSeconds() + seconds);
    Handler()->OnPause(false);
    Frames(2);
  }
};

TEST_F(MoneyBuff, IsFreeOnceAndThenCostsAWholeAdvert) {
  Use("moneyMultipleBtn");
  EXPECT_FALSE(HudShows());
  EXPECT_THAT(TextOf(Node("about")), HasSubstr(" 10 分钟"));
  KeepPictures("money_free");
  // The second tap must not take another use: five a day minus one leaves 4.
  TapTwice("window/free");
  EXPECT_EQ(Data().leftBuyNum, 4);
  EXPECT_EQ(Multiplier(), 2);
  EXPECT_FALSE(HasButton());
  EXPECT_FALSE(Countdown()->IsActive());
  RunFor(2.2f);
  EXPECT_TRUE(Countdown()->IsActive());
  EXPECT_EQ(TextOf(Countdown()), "00:09:59");
  KeepPictures("money_running");

  ComeBackAfter(700);
  EXPECT_EQ(Multiplier(), 1);
  Use("moneyMultipleBtn");
  EXPECT_FALSE(TapOn("window/free"));
  EXPECT_EQ(TextOf(Node("StaffView_MultiBenifitMoney")->NeedChild("window/left")), "今日剩余：4/5 次");
  KeepPicture("money_advert");
  for (const Outcome outcome : {Outcome::Cancelled, Outcome::Failed}) WatchAdvert("window/advert", outcome);
  // An advert that would pay, but the player leaves right after the tap, so the multiplier stays
  // 1.
  Adverts().outcome = Outcome::Earned;
  Use("window/advert");
  ComeBackAfter(0);
  EXPECT_EQ(Multiplier(), 1);

  Use("moneyMultipleBtn");
  WatchAdvert("window/advert", Outcome::Earned);
  EXPECT_TRUE(HudShows());
  ComeBackAfter(0);
  // A watched advert gives 1800 seconds, against 600 for the free use. The three attempts that
  // didn't pay cost no use, so 4 becomes 3.
  EXPECT_NEAR(Data().leftSec, 1800, 4);
  EXPECT_EQ(Data().leftBuyNum, 3);
}

TEST_F(MoneyBuff, RunsOnThroughPausesAndQuitsAndAClockSetBackGainsNothing) {
  GameGlobalBuffSender::AddMultiBenifityMoney(true);
  GameGlobalBuffSender::AddMultiBenifityMoney(true);
  // Uses add up: twice 600 seconds, and about 2 more.
  EXPECT_NEAR(Data().leftSec, 1202, 1);
  Pause(200);
  EXPECT_NEAR(Data().leftSec, 1002, 1);
  ComeBackAfter(500);
  EXPECT_NEAR(Data().leftSec, 502, 3);
  // Setting the clock back, paused or closed, leaves the 502 seconds as they were. The next 600
  // outlast them.
  Pause(-5000);
  ComeBackAfter(-5000);
  EXPECT_NEAR(Data().leftSec, 502, 4);
  Pause(600);
  EXPECT_EQ(Multiplier(), 1);
  EXPECT_TRUE(HasButton());
}

TEST_F(MoneyBuff, FiveADayComeBackAtMidnightAndNotWithAClockSetBack) {
  // Moves on to the next UTC midnight, so that the later kDay - 2 ends just before a day changes.
  Pause(kDay - static_cast<int>(Time::UtcSeconds() % kDay));
  // The sixth call must add nothing, hence 5 * 1800.
  for (int use = 0; use < 6; use++) GameGlobalBuffSender::AddMultiBenifityMoney(false);
  EXPECT_NEAR(Data().leftSec, 5 * 1800, 3);
  Pause(kDay - 2);
  EXPECT_FALSE(HasButton());
  RunFor(2.5f);
  EXPECT_TRUE(HasButton());

  GameGlobalBuffSender::AddMultiBenifityMoney(false);
  // Two days back refill nothing. One day forward from there does.
  ComeBackAfter(-2 * kDay);
  EXPECT_EQ(Data().leftBuyNum, 4);
  ComeBackAfter(kDay);
  EXPECT_EQ(Data().leftBuyNum, 5);
}

TEST_F(MoneyBuff, CountsDownWithoutAllocating) {
  ASSERT_TRUE(RunUntil([this] { return Logged("游戏内资源加载完成"); }, kMaxLoadSeconds));
  GameGlobalBuffSender::AddMultiBenifityMoney(true);
  RunFor(11);
  int quietFrames = 0;  // frames without allocations; a few others save the game or draw a new digit
  for (int frame = 0; frame < 50; frame++) {
    if (CountAllocations([this] { Frames(); }) == 0) ++quietFrames;
  }
  EXPECT_GE(quietFrames, 45);
}

TEST_F(MoneyBuff, LastsForTheWholeLevelThatBeganWithIt) {
  GameGlobalBuffSender::AddMultiBenifityMoney(true);
  ASSERT_TRUE(TapOn("btnPlay"));
  // The 600 seconds run out on the way to the level, which must still pay double.
  Pause(700);
  ASSERT_TRUE(RunUntil([this] { return Logged("主玩法金币Buff开启"); }, kMaxLoadSeconds));
  RunFor(1.5f);
  const View_GoldAndDiamondUI& bar = *View_GoldAndDiamondUI::Instance();
  EXPECT_TRUE(bar.txt_gameGlobalBuff_multiBenifitMoney_multiplier->Object()->IsActive());
  EXPECT_EQ(bar.txt_gameGlobalBuff_multiBenifitMoney_multiplier->GetText(), "x2");
  KeepPicture("money_in_level");

  SpecLevelHandle::s_canEnter = true;
  OpenScene(ConstSceneName::GameScene);
  EXPECT_FALSE(bar.txt_gameGlobalBuff_multiBenifitMoney_multiplier->Object()->IsActive())
      << "a special order must pay without the buff";
  SpecLevelHandle::s_canEnter = false;

  OpenScene("Staff_MainScene");
  Frames(2);
  EXPECT_EQ(Multiplier(), 1);
  EXPECT_FALSE(bar.effect_gameGlobalBuff_multiBenifitMoney->IsActive());
}

}  // namespace

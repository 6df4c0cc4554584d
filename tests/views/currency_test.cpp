/*
 * Checks how money is shown on the currency bar, from a plain counter change to icons that fly to
 * the counter. The amount shown, the target it heads for and the saved amount are three separate
 * values, and most checks compare two of them at a chosen moment. CurrencyTools moves the target
 * and the text, while GameData and the message bridges hold what is saved. The fixture caches the
 * prefabs, gives 100 gold and only then initialises the bar, so gold starts from a known number.
 * Times matter: a count takes about half a second, and a flight with its count a few.
 */
#include <limits>

#include "bridges/msg_greenhold_to_staff.h"
#include "bridges/msg_staff_to_greenhold.h"
#include "engine/interface/canvas.h"
#include "engine/interface/text.h"
#include "engine/particles/particle_emitter.h"
#include "framework/framework_test.h"
#include "framework/tessel/ui.h"
#include "state/save/game_data.h"
#include "state/scene_common.h"
#include "views/currency_tools.h"
#include "views/gold_effect.h"
#include "views/gold_effect_new.h"
#include "views/pop_effects.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr uint64_t kMax = std::numeric_limits<uint64_t>::max();

class CurrencyTest : public FrameworkTest {
 protected:
  CurrencyTest() {
    SceneCommon::Init();
    for (const char* name : {"View_GoldAndDiamond", "金钱", "钻石"})
      Cache(Concat("Assets/Game/UI/", name, ".prefab"));
    // The gold has to be there before Init, which takes its starting numbers from the saved
    // amounts.
    GameData::GoldIncrease(100);
    bar = View_GoldAndDiamondUI::Instance();
    bar->Init();
  }

  // The number on screen, which lags behind the target while a count runs.
  const std::string& Gold() const { return bar->gold->GetText(); }
  // Sums over all emitters below the interface's container, so a number is exact only while no
  // other effect is playing.
  static int LiveParticles() {
    int count = 0;
    for (auto* emitter : UI::container()->GetAllInChildren<engine::ParticleEmitter>())
      count += emitter->LiveCount();
    return count;
  }

  Ref<View_GoldAndDiamondUI> bar;
};

TEST_F(CurrencyTest, SmallChangesJumpAndLargerOnesCount) {
  EXPECT_EQ(Gold(), "100");
  CurrencyTools::RefreshGold(bar->gold, 5);
  Frames();
  EXPECT_EQ(Gold(), "105");

  // The target falls from 105 to 5 at once while the text still counts. GoldConsume goes by that
  // target: 5 is granted and 6 refused, although the saved gold is 100.
  CurrencyTools::RefreshGold(bar->gold, 100, /*isAdd=*/false, {});
  EXPECT_TRUE(CurrencyTools::GoldConsume(5));
  EXPECT_FALSE(CurrencyTools::GoldConsume(6));
  RunFor(0.24f);
  // An even count over half a second has covered 100 * 0.24 / 0.5 = 48 by now, and 105 - 48 = 57.
  // The margin allows for the length of a frame.
  EXPECT_NEAR(std::stoi(Gold()), 57, 6);
  // The count is still running here, so this covers the frames that change the text.
  EXPECT_EQ(CountAllocations([this] { Frames(5); }), 0);
  RunFor(0.2f);
  EXPECT_EQ(Gold(), "5");

  CurrencyTools::RefreshDiamond(bar->diamond, 100);
  RunFor(0.1f);
  EXPECT_LT(std::stoi(bar->diamond->GetText()), 50);
  // A small change during a count ends it: the text jumps to the full target, 100 + 3, not to the
  // number reached plus 3.
  CurrencyTools::RefreshDiamond(bar->diamond, 3);
  Frames();
  EXPECT_EQ(bar->diamond->GetText(), "103");
}

TEST_F(CurrencyTest, CallbacksWaitForTheNextCountThatEnds) {
  std::string heard;
  // A change of 0 starts no count, so this callback is kept until some later count ends, here one
  // of another currency.
  CurrencyTools::RefreshGold(bar->gold, 0, [&] { heard += "a"; });
  CurrencyTools::RefreshDiamond(bar->diamond, 1, [&] { heard += "d"; });
  RunFor(1);
  CurrencyTools::RefreshCoins(bar->coins, 50, [&] { heard += "b"; });
  RunFor(0.3f);
  // Replaces the running count. The first would have ended after 0.5 s, yet at 0.6 s nothing new
  // is heard; both callbacks come with the end of the second.
  CurrencyTools::RefreshCoins(bar->coins, 50, [&] { heard += "c"; });
  RunFor(0.3f);
  EXPECT_EQ(heard, "d");
  RunFor(0.3f);
  EXPECT_EQ(heard, "dabc");
  EXPECT_EQ(bar->coins->GetText(), "100");
}

TEST_F(CurrencyTest, TheDisplayWrapsAroundAtNeitherEnd) {
  CurrencyTools::RefreshGold(bar->gold, 130, /*isAdd=*/false, {});
  RunFor(0.6f);
  EXPECT_EQ(Gold(), "0");
  // The text stops at 0, but the target keeps the shortfall of 30: 100 - 130 + 50 = 20.
  CurrencyTools::RefreshGold(bar->gold, 50);
  EXPECT_EQ(*CurrencyTools::targetGoldCount, 20);
  // 20 + kMax would wrap around to 19 in 64 bits, so the target has to stop at kMax.
  CurrencyTools::RefreshGold(bar->gold, kMax);
  RunFor(0.6f);
  EXPECT_EQ(*CurrencyTools::targetGoldCount, kMax);
  EXPECT_EQ(Gold(), "18.4ab");
}

TEST_F(CurrencyTest, WriteBackCommitsCoinsAndDiamondsButNotGold) {
  GameData::DiamondIncrease(10);
  bar->Init();
  CurrencyTools::RefreshDiamond(bar->diamond, -4);
  CurrencyTools::RefreshCoins(bar->coins, 30);
  CurrencyTools::RefreshGold(bar->gold, 30);
  CurrencyTools::RefreshLocalData();
  // The second call must find nothing left to commit, or the diamonds would fall to 2 and the
  // coins rise to 60.
  CurrencyTools::RefreshLocalData();
  EXPECT_EQ(GameData::CurrDiamond(), 6);
  EXPECT_EQ(Msg_StaffToGreenhold::CurrCoins(), 30);
  EXPECT_EQ(GameData::CurrGold(), 100);
}

TEST_F(CurrencyTest, AFirstGainFliesCountsAndRevealsItsCounter) {
  EXPECT_EQ(bar->diamondRoot->Alpha(), 0);
  const int children = bar->Object()->ChildCount();
  // 3 diamonds fly as 3 icons, but 250 as only 10. The second round starts from the 3 of the first
  // and ends at 253.
  for (const auto& [amount, icons] : {std::pair{3, 3}, {250, 10}}) {
    const int before = GameData::CurrDiamond();
    GameData::DiamondIncrease(amount);
    GameData::SaveHavingDiamond();
    bool told = false;
    GoldEffectNew::Create(ECurrencyType::Diamond, static_cast<float>(amount), /*parentUI=*/nullptr,
                          /*text=*/nullptr, [&] { told = true; });
    RunFor(0.5f);
    EXPECT_EQ(LiveParticles(), icons);
    // The saved amount has already grown, but the target must wait until the icons arrive.
    EXPECT_EQ(*CurrencyTools::targetDiamondCount, before);
    RunFor(2.7f);
    EXPECT_TRUE(told);
    EXPECT_EQ(bar->diamond->GetText(), Concat(before + amount));
    EXPECT_EQ(bar->diamondRoot->Alpha(), 1);
    EXPECT_EQ(bar->Object()->ChildCount(), children);
  }
}

TEST_F(CurrencyTest, DiamondsWonBehindAWindowAreShownOnceItCloses) {
  bar->SetInRow(true);
  Msg_GreenholdToStaff::DiamondIncrease(20);
  RunFor(2);
  bar->SetInRow(false);
  // No frame runs after the window closes, so SetInRow itself has to bring the text up to date.
  EXPECT_EQ(bar->diamond->GetText(), "20");
}

TEST_F(CurrencyTest, CoinsInTheAirWhenTheHouseOpensCountOnce) {
  Msg_GreenholdToStaff::GoldIncrease(50);
  RunFor(0.2f);
  // Starts the counters afresh from the save while 50 gold is in flight. If the landing added it
  // again, the target would be 200.
  Msg_GreenholdToStaff::InitCurrency();
  RunFor(2);
  EXPECT_EQ(Gold(), "150");
  EXPECT_EQ(*CurrencyTools::targetGoldCount, 150);
}

TEST_F(CurrencyTest, GoldFlyChangesOnlyTheText) {
  bar->GoldFly(0);
  RunFor(1.1f);
  EXPECT_EQ(Gold(), "100");
  // The argument is the number to show, not a gain, so the text becomes 12345 and not 12445. A 0
  // leaves the text alone.
  bar->GoldFly(12345);
  RunFor(0.3f);
  EXPECT_GT(LiveParticles(), 0);
  RunFor(0.8f);
  EXPECT_EQ(Gold(), "12345");
  EXPECT_EQ(*CurrencyTools::targetGoldCount, 100);
}

TEST_F(CurrencyTest, TheCountFollowsTheLandingIcons) {
  for (const float times : {0.5f, 1.f, 6.f}) {
    SceneObject* container = SceneObject::Create("icons", bar->Object());
    bool done = false;
    bar->gold->SetText("100");
    GoldEffect::Create(
        container, kZero, bar->gold->Object(), [&] { done = true; }, times)
        ->setTxtGoldCom(bar->gold, 100, 900);
    // By now all the icons are out, 5, 10 or 60 of them, and none has landed, so the text hasn't
    // moved.
    RunFor(1.45f);
    EXPECT_EQ(container->ChildCount(), ToInt(times * 10));
    EXPECT_EQ(Gold(), "100");
    ASSERT_TRUE(RunUntil([&] { return Gold() == "900"; }));
    EXPECT_EQ(container->ChildCount(), 0);
    // The callback comes a moment after the last icon has landed, not together with the final
    // number.
    EXPECT_FALSE(done);
    RunFor(0.25f);
    EXPECT_TRUE(done);
  }
}

TEST_F(CurrencyTest, ClearTakesIconsAwayAlsoWhenTheirFlightsWereStopped) {
  SceneObject* container = SceneObject::Create("icons", bar->Object());
  GoldEffect::Create(container, {}, 3);
  RunFor(0.4f);
  EXPECT_EQ(container->ChildCount(), 3);
  // With their routines stopped the icons would never land and remove themselves, so Clear has to
  // find them without the routines' help.
  BehaviourSubstitute::instance()->StopAllRoutines();
  GoldEffect::Clear();
  Frames();
  EXPECT_EQ(container->ChildCount(), 0);
}

TEST_F(CurrencyTest, PopsPlayAtEveryShowingAndStreamsEnd) {
  SceneObject* card = SceneObject::Create("card", bar->Object());
  card->Add<PopFeedbackCom>();
  for (int showing = 0; showing < 2; ++showing) {
    Frames();
    EXPECT_LT(card->LocalScale().x, 0.99f);
    RunFor(0.3f);
    EXPECT_EQ(card->LocalScale(), kOne);
    card->SetActive(false);
    card->SetActive(true);
  }
  // Two showings must share one child instead of adding another each time.
  EXPECT_EQ(card->ChildCount(), 1);

  // 20 particles a second for one second: about 10 are alive at half time, and none shortly after
  // the end.
  PopEffectStatic::AddFlyToEffect(card, bar->gold_Obj, nullptr, 20, 1);
  RunFor(0.5f);
  EXPECT_NEAR(LiveParticles(), 10, 1);
  RunFor(0.6f);
  EXPECT_EQ(LiveParticles(), 0);
}

}  // namespace

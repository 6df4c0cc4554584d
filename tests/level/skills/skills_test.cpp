/*
 * Plays short days in the level and checks how skills are given, paid for, used and kept. Begin
 * sets up a day, with a lambda to fill stock or coins beforehand, and Finish or CloseGame ends it.
 * During play, gains and costs show in the skill items and the displayed coins; stock and saved
 * coins follow with the result, and leaving early drops the changes. In stock, 101 is 快速补给, 102 is
 * 快速回收 and 103 is 属性提升. Some tests switch the level off so that values set by hand stay put.
 */
#include "engine/interface/image.h"
#include "level/skills/skill_buff_drop_handle.h"
#include "level/skills/ui_skill_side_btn.h"
#include "level/temp_game_data.h"
#include "state/game_config.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "support/hud_test.h"
#include "support/tables.h"
#include "views/currency_tools.h"

using enum ESkillBuffType;
using Live = ESkillItemLiveState;

namespace {

class SkillsTest : public HudTest {
 protected:
  SkillsTest() { SetLawnDays(); }

  static SkillBuffManager& Skills() { return *SkillBuffManager::Instance(); }
  // Needs a skill that the day offers, since the manager gives null for others. Ask
  // Skills().Item(kind) to test for that.
  static SkillBuffItem& Item(ESkillBuffType kind) { return *Skills().Item(kind); }
  static UI_SkillSideBtn& Button(ESkillBuffType kind) { return *Item(kind).uI_SkillSideBtn; }

  static void GiveCoins(int coins) {
    StaffSaveData::CoinsIncrease(coins);
    StaffSaveData::SaveHavingCoins();
  }

  // Pretends that the player always carries this share of a full load.
  void Carry(float share) {
    // The level is switched off first, or its update could write the real ratio over this one. The
    // frame afterwards lets the skill states follow.
    Level().SetEnabled(false);
    WriteTempGameData::TempGameData().basePlayerCurrentCapacityRatio = share;
    Frames();
  }

  // Brings the box to the player and waits for the button of its view. A failing ASSERT leaves
  // this helper, not the test that called it.
  void TouchBox() {
    Box()->Object()->SetPosition(Player().Object()->Position());
    ASSERT_TRUE(RunUntil([] { return engine::FindControl("collect") != nullptr; }));
    RunFor(0.3f);
  }
};

TEST_F(SkillsTest, TheFirstBoxIntroducesItsSkillWhichIsKeptWithTheResult) {
  Begin(1, [] {}, /*withBox=*/true);
  EXPECT_EQ(Item(快速回收).State(), Live::Nothing);
  EXPECT_EQ(Skills().Item(快速补给), nullptr);
  TouchBox();
  EXPECT_TRUE(Player().isOutControll());
  EXPECT_EQ(UI::getView<View_SkillBuffUnlock>()->txt_num->GetText(), "X2");
  RunFor(3);
  EXPECT_EQ(Item(快速回收).TotalCount(), 0) << "nothing may fly behind the view";

  ASSERT_TRUE(TapTwice("collect"));
  EXPECT_FALSE(Player().isOutControll());
  RunFor(3);
  EXPECT_EQ(Button(快速回收).txt_skillCount->GetText(), "2");
  EXPECT_TRUE(Button(快速回收).ui_Has->IsActive());
  EXPECT_FALSE(Button(属性提升).ui_Has->IsActive());
  EXPECT_EQ(Box(), nullptr);
  // The collected skills are counted in the item, but reach the stock when Finish writes the
  // result.
  EXPECT_EQ(ItemDataSystem::GetStackCount(102), 0);

  Finish(0);
  EXPECT_EQ(ItemDataSystem::GetStackCount(102), 2);
  EXPECT_FALSE(GameData::SkillBuffPopWindowDic().Get(快速回收, true));
}

TEST_F(SkillsTest, AnUnopenedBoxIsMadeUpForAtTheEnd) {
  Begin(2);
  Finish(0);
  EXPECT_EQ(ItemDataSystem::GetStackCount(103), 2);
  EXPECT_EQ(GameData::NearGenerateSkillBoxLevel(), 2);
}

TEST_F(SkillsTest, ABoxThatBurstsAsTheWorkEndsIsCreditedWithoutItsView) {
  Begin(3, [] {}, /*withBox=*/true);
  Box()->Object()->SetPosition(Player().Object()->Position());
  // Long enough to touch the box but too short for its view, so the finish starts in between.
  RunFor(0.1f);
  Step().StartRoutine(Step().QuickFinish());
  EXPECT_FALSE(RunUntil([] { return UI::getView<View_SkillBuffUnlock>() != nullptr; }, 4));
  EXPECT_GT(ItemDataSystem::GetStackCount(102) + ItemDataSystem::GetStackCount(103), 0);
}

TEST_F(SkillsTest, SkillsThatStillFlyAtTheResultAreKeptOnce) {
  Begin(4);
  // Parentheses give six entries of 103; braces would give the two entries 6 and 103. The result
  // credits them while they fly, and their landing must not make the total 12.
  Skills().CreateSkillBUff(kZero, std::vector(6, 103));
  Finish(0);
  EXPECT_EQ(ItemDataSystem::GetStackCount(103), 6);
  RunFor(3);
  EXPECT_EQ(Item(属性提升).TotalCount(), 6);
}

TEST_F(SkillsTest, AnAdvertThatAnswersAfterTheFinishStartsNoBoost) {
  Begin(4, [] { GiveCoins(100); });
  Skills().Using(属性提升);
  Step().StartRoutine(Step().QuickFinish());
  EXPECT_FALSE(RunUntil([] { return Skills().IsUsing(属性提升); }, 4));
}

TEST_F(SkillsTest, OnceTheFinishIsPressedNoSkillLooksUsable) {
  Begin(4, [] { GiveCoins(100); });
  Carry(0.9f);
  // Both must be usable first, or NotUse afterwards would prove nothing about the finish.
  for (const ESkillBuffType kind : {快速回收, 属性提升}) ASSERT_EQ(Item(kind).State(), Live::Wait);
  Step().StartRoutine(Step().QuickFinish());
  Frames();
  for (const ESkillBuffType kind : {快速回收, 属性提升}) EXPECT_EQ(Item(kind).State(), Live::NotUse);
}

TEST_F(SkillsTest, ABoxNeverPromisesWhatTheDaysWorkCannotUse) {
  SetDays({{"割草_草坪"}, {"割草_草坪"}, {"割草_草坪"}});
  Begin(3);
  const std::vector<SSkillBuffData> gifts = Skills().GetGiftSkillIdList();
  ASSERT_FALSE(gifts.empty());
  EXPECT_TRUE(Skills().Item(static_cast<ESkillBuffType>(gifts.front().ID)));
}

TEST_F(SkillsTest, TheBoxsViewDoesNotFollowThePlayerHome) {
  Begin(1, [] {}, /*withBox=*/true);
  Box()->CreateSkillBuffItem();
  RunFor(1);
  ASSERT_TRUE(UI::getView<View_SkillBuffUnlock>());
  Hud().CloseGame();
  ASSERT_TRUE(ComeHome());
  Frames(2);
  EXPECT_FALSE(UI::getView<View_SkillBuffUnlock>());
}

TEST_F(SkillsTest, RecoveryWorksOnlyWithALoadAndThenLocksForTwoSeconds) {
  Begin(4, [] { ItemDataSystem::AddStackableItem(102, 3); });
  EXPECT_FALSE(TapOn(Button(快速回收).ui_Has));
  EXPECT_EQ(Item(快速回收).State(), Live::NotUse);
  Carry(0.5f);
  Skills().Using(快速回收);
  // The second call falls into the lock and must cost nothing, so a stock of 3 becomes 2. After 1
  // of the 2 seconds the mask is half full.
  Skills().Using(快速回收);
  RunFor(1);
  EXPECT_EQ(Item(快速回收).State(), Live::LockUse);
  EXPECT_NEAR(Button(快速回收).skillCdMask->Fill(), 0.5f, 0.05f);
  RunFor(1.2f);
  EXPECT_EQ(Item(快速回收).State(), Live::Wait);
  EXPECT_EQ(Item(快速回收).TotalCount(), 2);
  Finish(0);
  EXPECT_EQ(ItemDataSystem::GetStackCount(102), 2) << "a used skill must not come back";
}

TEST_F(SkillsTest, AtTheGreetingTheButtonsAreOutOfReachAndWithTheFirstStepTheyAnswer) {
  SceneCommon::Init();
  GameData::LevelIncrease(3);
  ItemDataSystem::AddStackableItem(103, 1);
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  EXPECT_FALSE(TapOn(Button(属性提升).ui_Has));
  EXPECT_FALSE(TapOn(Hud().btnSetting));
  Walk("d", 0.1f);
  EXPECT_TRUE(TapOn(Hud().btnSetting) && TapOn(engine::FindControl("Panel_Setting/close")));
  ASSERT_TRUE(TapOn(Button(属性提升).ui_Has));
  Frames(2);
  EXPECT_TRUE(Skills().IsUsing(属性提升));
}

TEST_F(SkillsTest, RecoveryCashesInWhatThePlayerHasMown) {
  Begin(4, [] {
    ItemDataSystem::AddStackableItem(102, 2);
    GameTest::s_isPlayAuto = true;
  });
  ASSERT_TRUE(RunUntil([] { return Item(快速回收).State() == Live::Wait; }, 30));
  const int paid = GoldManager::instance->levelGetGold;
  ASSERT_TRUE(TapTwice("skills/1/skill"));
  EXPECT_TRUE(Sounds("道具按钮点击"));
  RunFor(1);
  EXPECT_GT(GoldManager::instance->levelGetGold, paid);
  EXPECT_EQ(Item(快速回收).TotalCount(), 1);
}

TEST_F(SkillsTest, WithoutStockCoinsPayUntilOnlyAnAdvertCan) {
  Begin(4, [] { GiveCoins(7); });
  Carry(0.5f);
  EXPECT_TRUE(Button(快速回收).obj_coins->IsActive());
  EXPECT_TRUE(Button(属性提升).obj_video->IsActive());
  ASSERT_TRUE(TapOn(Button(快速回收).obj_coins->Parent()));
  RunFor(3);
  // Recovery costs 5, so 7 coins leave 2. That is too little for another one, and the button turns
  // to the advert.
  EXPECT_EQ(*CurrencyTools::targetCoinsCount, 2);
  EXPECT_EQ(StaffSaveData::CurrCoins(), 7) << "the coins must only be saved with the result";
  EXPECT_TRUE(Button(快速回收).obj_video->IsActive());
  Finish(0);
  EXPECT_EQ(StaffSaveData::CurrCoins(), 2);
}

TEST_F(SkillsTest, ABoostForAnAdvertComesOnceLastsItsTimeAndIsSilentAtTheEnd) {
  Begin(4, [] { GiveCoins(100); });
  const float capacity = Player().capacity;
  // A cancelled or failed advert gives nothing and leaves the skill ready for the next press, so
  // three presses log one use.
  for (const auto outcome :
       {engine::AdvertOutcome::Cancelled, engine::AdvertOutcome::Failed, engine::AdvertOutcome::Earned}) {
    EXPECT_EQ(Item(属性提升).State(), Live::Wait);
    Adverts().outcome = outcome;
    ASSERT_TRUE(TapTwice("skills/2/skill"));
    RunFor(2.5f);
  }
  EXPECT_EQ(TimesLogged("道具被使用: 属性提升"), 1);
  EXPECT_FLOAT_EQ(Player().capacity, 1.5f * capacity);
  EXPECT_TRUE(Sounds("属性提升循环"));
  EXPECT_EQ(CountAllocations([&] { Skills().OnFrame(); }), 0);
  RunFor(15);
  EXPECT_EQ(Item(属性提升).State(), Live::Wait);
  EXPECT_EQ(Player().capacity, capacity);
  EXPECT_FALSE(Sounds("属性提升循环"));

  // A unit in hand starts the boost without an advert. The finish then has to stop the loop sound
  // of a boost that is still running.
  Item(属性提升).ForceAddCount(1);
  Skills().Using(属性提升);
  Finish(0);
  EXPECT_FALSE(Sounds("属性提升循环"));
}

TEST_F(SkillsTest, ASupplyIsOfferedWhereThingsAreBroughtAndHelpsOnlyWhileThereIsSomethingToGet) {
  Begin(4, [] { ItemDataSystem::AddStackableItem(101, 1); });
  // The step type is set before the skills are created again, because a lawn day may have no
  // supply item, as the first test shows.
  MainGameScene::instance->stepType = EnumGameStepType::铺地板;
  Skills().CreateSkill();
  // The rows set load and goods against each other. In 铺地板 a full load is no obstacle as long as
  // goods remain. On the lawn the goods don't matter, and the limit lies between a load of 0.85
  // and one of 0.95.
  const struct {
    EnumGameStepType step;
    float load;
    int goodsLeft;
    Live state;
  } cases[] = {{EnumGameStepType::铺地板, 0, 0, Live::NotUse},
               {EnumGameStepType::铺地板, 1, 3, Live::Wait},
               {EnumGameStepType::长草_草坪, 0.95f, 3, Live::NotUse},
               {EnumGameStepType::长草_草坪, 0.85f, 0, Live::Wait}};
  for (const auto& c : cases) {
    MainGameScene::instance->stepType = c.step;
    WriteTempGameData::TempGameData().stepGoodsRemainCount = c.goodsLeft;
    Carry(c.load);
    EXPECT_EQ(Item(快速补给).State(), c.state) << EnumName(c.step) << " " << c.load;
  }
}

TEST_F(SkillsTest, DropsComeAtTheirProgressOnTheFirstDayAndOtherwiseByWeight) {
  Begin(1);
  Level().SetEnabled(false);
  SkillBuffDropHandle::InitData();
  // Each drop is due once. FirstCreate uses up the one due by 0.51, so 0.79 finds nothing, and
  // after the one due by 0.81 even 1 finds nothing.
  for (const auto& [progress, isDue] :
       {std::pair{0.49f, false}, {0.51f, true}, {0.79f, false}, {0.81f, true}, {1, false}}) {
    Step().progress = progress;
    EXPECT_EQ(SkillBuffDropHandle::CheckFirst(), isDue) << progress;
    if (isDue) SkillBuffDropHandle::FirstCreate(kZero);
  }
  // The weights add up to 60, of which the first kind has 40. Draws are rounded down, and 40 still picks it.
  for (const float draw : {40.5f, 41.5f}) {
    Random::Script({draw / 60});
    SkillBuffDropHandle::CheckCreateSkillBuff(kZero);
  }
  RunFor(4);
  // The two drops of the first day and the draw of 40 make three; the draw of 41 gives the other
  // kind.
  EXPECT_EQ(Item(快速回收).TotalCount(), 3);
  EXPECT_EQ(Item(属性提升).TotalCount(), 1);
}

TEST_F(SkillsTest, LeavingEarlyKeepsStockAndCoinsAsTheyWereWhateverIsRunningOrFlying) {
  Begin(4, [] {
    GiveCoins(7);
    ItemDataSystem::AddStackableItem(103, 1);
  });
  Carry(0.5f);
  Skills().Using(快速回收);
  Skills().Using(属性提升);
  // Recovery took 5 of the 7 coins, and the boost took the single 103 from stock. Four more skills
  // are in the air when he leaves, and four seconds at home give them time to land where they
  // shouldn't.
  ASSERT_EQ(*CurrencyTools::targetCoinsCount, 2);
  Skills().CreateSkillBUff(kZero, {102, 102, 102, 103});
  Hud().CloseGame();
  ASSERT_TRUE(ComeHome());
  RunFor(4);
  EXPECT_EQ(ItemDataSystem::GetStackCount(102), 0);
  EXPECT_EQ(ItemDataSystem::GetStackCount(103), 1);
  EXPECT_EQ(*CurrencyTools::targetCoinsCount, 7);
  EXPECT_FALSE(Sounds("属性提升循环"));
  EXPECT_FALSE(UI::getView<View_PopupUI>());
}

TEST_F(SkillsTest, LaterBoxesComeByChanceButNeverStayAwayLong) {
  Begin(4);
  const struct {
    int daysWithout;
    float roll;
    int boxes;
  } cases[] = {{2, 0.49f, 1}, {2, 0.51f, 0}, {3, 0.51f, 1}};
  for (const auto& c : cases) {
    // Sets the last box to the current day and then moves on by the given days. After 2 days a
    // roll of 0.49 brings a box and 0.51 doesn't; after 3 days 0.51 does too.
    GameData::SaveNearGenerateSkillBoxLevel();
    GameData::LevelIncrease(c.daysWithout);
    Random::Script({c.roll});
    EXPECT_EQ(Skills().GetSkillBoxCount(), c.boxes);
    Skills().RefreshLocalData();
    EXPECT_EQ(GameData::CurrLevel() - GameData::NearGenerateSkillBoxLevel(), c.boxes ? 0 : c.daysWithout)
        << "only a day with a box may restart the count";
  }
  // The gifts are drawn at random, hence twenty tries.
  for (int box = 0; box < 20; ++box) {
    const std::vector<SSkillBuffData> gifts = Skills().GetGiftSkillIdList();
    ASSERT_FALSE(gifts.empty());
    for (const SSkillBuffData& gift : gifts) EXPECT_TRUE(Skills().Item(static_cast<ESkillBuffType>(gift.ID)));
  }
}

}  // namespace

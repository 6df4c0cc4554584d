/*
 * Checks how gold is earned during a level from goods delivered, items placed and area painted,
 * and how saved gold is spent. Most tests set a small pay table through Pays, report progress to
 * the manager and compare its running total. That total is kept apart from the saved balance,
 * which earning leaves untouched. One test reads the real day table instead and compares the pay
 * of neighbouring days.
 */
#include "level/gold_manager.h"

#include "engine/interface/text.h"
#include "level/views/view_game_ui.h"
#include "state/save/game_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/game_global_buff_open_data.h"
#include "state/tables/new_config.h"
#include "support/level_test.h"

namespace {

class LevelGold : public LevelTest {
 protected:
  void SetUp() override { ASSERT_TRUE(EnterLevel()); }

  // Fills the row and makes it current before Init, which must run again for new figures to count.
  GoldManager& Pays(const char* gold, int goods) {
    row_.drop = gold;
    row_.level_drop = goods;
    GameData::currentConfLevel = &row_;
    return *GoldManager::instance->Init();
  }
  static engine::Text& Counter() { return *Level().gameUI->gold; }

 private:
  // A member, because the global pointer still refers to it after Pays has returned.
  新关卡表_Entity row_ = {.id = 1};
};

TEST_F(LevelGold, GrowsWithTheGoodsDeliveredAndLosesNothingToRounding) {
  GoldManager& gold = Pays("100", 30);
  // Ten of 30 goods are worth 33.3. The total is rounded down afresh each time; adding 33 three
  // times would end at 99.
  for (const int earned : {33, 66, 100}) {
    gold.EarnGoldByDrop(10);
    EXPECT_EQ(gold.levelGetGold, earned);
  }
  RunFor(1.1f);
  EXPECT_EQ(Counter().GetText(), "100");
  EXPECT_EQ(GameData::CurrGold(), 0u) << "only the result view pays";

  Pays("100", 1).SetStepAmount(22);
  std::vector<int> payouts;
  for (int placed = 1; placed <= 22; ++placed) {
    gold.EarnGoldByPut(placed, 5);
    if (payouts.empty() || payouts.back() != gold.levelGetGold) payouts.push_back(gold.levelGetGold);
  }
  // Gold comes at every fifth item and at the last: 5 of 22 give 22.7, so 22, and 10 give 45.
  EXPECT_THAT(payouts, ElementsAre(0, 22, 45, 68, 90, 100));

  // Multiplying 2000000000 by 3 before dividing by 4 would not fit in 32 bits.
  Pays("2000000000", 4).EarnGoldByDrop(3);
  EXPECT_EQ(gold.levelGetGold, 1500000000);
  EXPECT_EQ(gold.levelLeftGold(), 500000000);
}

TEST_F(LevelGold, NoCoinFliesWhileNothingIsEarned) {
  GoldManager& gold = Pays("100", 30);
  gold.EarnGoldByPaint(0.999f);
  EXPECT_EQ(gold.levelGetGold, 99);
  EXPECT_EQ(CountAllocations([&] {
              // 99.95 still rounds down to 99, so nothing new is earned and nothing may be
              // allocated.
              gold.EarnGoldByPaint(0.9995f);
              gold.EarnGoldByDrop(0);
            }),
            0);

  Pays("100", 0);
  gold.EarnGoldByDrop(1);
  gold.EarnGoldByDrop(1);
  EXPECT_EQ(gold.levelGetGold, 0);
  // Two deliveries in a level without goods must report the problem only once.
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(LevelGold, TheMoneyBuffCountsExceptInASpecialOrder) {
  GameGlobalBuffOpenData::multiBenifitMoney_multiplier = 1.5f;
  // 101 times 1.5 is 151.5, rounded down.
  EXPECT_EQ(Pays("101", 30).levelLeftGold(), 151);

  SpecLevelHandle::s_canEnter = true;
  SpecLevelHandle::s_specLevel = 1;
  const 活动关卡表_Entity& order = SpecLevelHandle::activityLevelConfigData();
  GoldManager& gold = Pays("101", 30);
  gold.EarnGoldByDrop(order.level_drop);
  // The buff is still set, yet only the order's own factor may count.
  EXPECT_EQ(gold.levelGetGold, 101 * order.drop_by_day);
}

TEST_F(LevelGold, EveryDayPaysWhatItsNeighboursDo) {
  const auto& days = NewConfig::data_Level().Level;
  const auto pay = [&](int day) { return std::stof(days.At(day).drop); };
  for (int day = 3; day < 32; ++day) {  // not from 2, whose neighbour, day 1, pays triple
    // With neighbours at 100 and 120 the usual pay is 110; a day paying 130 is 20 off, above its
    // limit of 19.5.
    const float usual = (pay(day - 1) + pay(day + 1)) / 2;
    EXPECT_LE(std::abs(pay(day) - usual), pay(day) * 0.15f)
        << "day " << day << " pays " << pay(day) << ", and the days around it " << usual
        << ": players would notice a difference of more than 15 %";
  }
}

TEST_F(LevelGold, APurchaseTakesSavedGoldAndShowsWhatIsLeft) {
  GameData::GoldIncrease(50);
  GoldManager& gold = Pays("100", 30);
  EXPECT_TRUE(gold.CanEmploy(50));
  // The whole balance may be spent, but not one more.
  EXPECT_FALSE(gold.CanEmploy(51));
  gold.Consume(20);
  RunFor(0.3f);
  EXPECT_EQ(GameData::CurrGold(), 30u);
  EXPECT_EQ(Counter().GetText(), "30");
}

}  // namespace

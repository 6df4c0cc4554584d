/*
 * Runs a series of trades through the exchange window on the map and compares the saved amounts
 * with those the counters head for. Each trade starts from what the one before left, so the order
 * of the table matters.
 */
#include "views/view_currency_exchange.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "framework/tessel/ui.h"
#include "support/map_test.h"
#include "views/currency_tools.h"

namespace {

using enum ECurrencyType;

TEST_F(MapTest, AnExchangeTakesItsPriceOnceOrNotAtAll) {
  const struct {
    SExchangeData reward, cost;
    bool isReallyCost, isOffered;
    const char *stored, *shown;  // diamonds, coins
  } trades[] = {
      {{Coins, 30}, {Diamond, 10}, false, false, "9 0", "9 0"},
      {{Coins, 30}, {Diamond, 4}, true, true, "5 30", "5 30"},
      {{Diamond, 2}, {Coins, 10}, true, true, "7 20", "7 20"},
      {{Coins, 0}, {Diamond, 1}, true, true, "6 20", "6 20"},
      {{Coins, 5}, {AdCoupon, 0}, true, false, "6 20", "6 20"},
      {{Coins, 5}, {Diamond, 6}, false, true, "6 20", "0 25"},
  };
  ASSERT_TRUE(OpenMap(3, [] { GameData::DiamondIncrease(9); }));
  for (const auto& trade : trades) {
    SCOPED_TRACE(trade.shown);
    View_CurrencyExchange::Create(trade.reward, trade.cost, trade.isReallyCost, {});
    ASSERT_TRUE(WaitFor("View_CurrencyExchange/close"));
    RunFor(0.5f);
    if (trade.cost.amount == 4) KeepPictures("exchange");
    // A completed trade closes the window by itself, so the close button can be tapped only where
    // no trade was offered.
    EXPECT_EQ(TapOn("exchange"), trade.isOffered);
    EXPECT_EQ(TapOn("View_CurrencyExchange/close"), !trade.isOffered);
    RunFor(2.5f);
    EXPECT_FALSE(UI::getView<View_CurrencyExchange>());
    EXPECT_EQ(Concat(GameData::CurrDiamond(), " ", Msg_StaffToGreenhold::CurrCoins()), trade.stored);
    // With isReallyCost false only the counters' targets move, as in the last row: 6 - 6 and 20 +
    // 5, while 6 and 20 stay saved.
    EXPECT_EQ(Concat(*CurrencyTools::targetDiamondCount, " ", *CurrencyTools::targetCoinsCount), trade.shown);
  }
}

}  // namespace

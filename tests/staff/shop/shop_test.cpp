/*
 * These tests put a chosen offer into a shop slot, redraw the window, pay by tapping the slot and
 * compare item counts, money and the sold mark before and after. Most work on slot 2 through
 * Stock. ComeBackAfter stands between payment and check wherever the result must survive a quit.
 * Other tests move the clock past the four-hour period, after which the slots are drawn anew.
 */
#include "engine/input/input.h"
#include "engine/interface/image.h"
#include "staff/shop/shop_slot_model.h"
#include "staff/shop/staff_view_game_shop.h"
#include "staff/views/staff_hud_panels.h"
#include "state/ad_manager.h"
#include "state/save/staff_task_data.h"
#include "state/tables/new_config.h"
#include "support/frame_budget.h"
#include "support/paying_test.h"

namespace {

using enum ItemTypeEnum;

constexpr int kPeriod = 4 * 60 * 60;
constexpr int kSkill = 102;
constexpr char kButton[] = "slot2/buyMask";

class Shop : public PayingTestBase {
 protected:
  // Unlocks the shop before coming back, so that the hub starts with the feature.
  Shop() {
    StaffSaveData::SaveFunctionUnlock(EFunction::商城系统);
    ComeBackAfter(0);
  }

  static Ref<StaffView_GameShop> View() { return Tessel::UI::getView<StaffView_GameShop>(); }
  static SceneObject* Part(std::string_view name) { return Node("slot2")->NeedInChildren(name); }
  static bool IsSold() { return StaffTaskData::GetSlotBuyState(2); }
  static int Skills() { return ItemDataSystem::GetStackCount(kSkill); }
  static bool HasDot() { return Node("gameShopBtn")->NeedChild("dot")->IsActiveSelf(); }

  void Open() { Use("gameShopBtn"); }
  // Writes an offer of two pieces into slot 2 and redraws the window. The price follows from the
  // arguments: both zero is free, cost takes coins, adverts takes adverts or a coupon.
  void Stock(int adverts, int cost, int item = kSkill, ItemTypeEnum type = 消耗品) {
    StaffTaskData::WriteSlotStorageModel(2, {.name = "shop_back",
                                             .item_id = item,
                                             .rv_get = adverts,
                                             .cost = cost,
                                             .item_number = 2,
                                             .item_TypeEnum = type,
                                             .index = 2});
    View()->RefreshWindow();
    Frames();
  }
};

TEST_F(Shop, ShowsEveryRowOfItsTableWithinTheBudget) {
  EXPECT_TRUE(HasDot());
  KeepPicture("hub_with_shop");
  Open();
  EXPECT_FALSE(HudShows());
  EXPECT_EQ(StaffTaskData::GameShopSlotDic().size(), 6);
  KeepPictures("shop_poor");
  // Sends each row of the table through the same slot, because only a drawn slot shows whether the
  // row's picture exists.
  for (const 商城表_Entity& row : NewConfig::data_gameShop().shop_limitedTime) {
    StaffTaskData::WriteSlotStorageModel(2, {.name = row.name, .item_id = row.item_id});
    View()->RefreshWindow();
    EXPECT_TRUE(Part("Itemicon")->Need<engine::Image>()->GetSprite()) << row.name;
  }
  // Starts after the loop, so its many redraws don't count against the budget, but closing the
  // window does.
  const FrameBudget budget;
  Frames(5);
  Use("View_GameShop/close");
  EXPECT_TRUE(HudShows());
}

TEST_F(Shop, DrawsByWeightAndGoldGrowsWithTheDaysPay) {
  const int pay = std::stoi(NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).drop);
  Shop_SlotModel slot;
  slot.InitSlot(false, 2);
  int big = 0;
  for (int draw = 0; draw < 1000; draw++) {
    // Gold is compared per advert. With a pay of 100, a sale of 50 and two adverts, the offer must
    // hold 2 * 100 * 1.5 * 2 = 600.
    const Shop_ExcelModel offer = slot.GetExcelModelByWeight();
    if (offer.sale > 0) ++big;
    ASSERT_FLOAT_EQ(offer.item_number / offer.rv_get, 2 * pay * (1 + offer.sale / 100.0f))
        << "each advert must pay as much more as the badge says";
  }
  // The standard deviation of 1000 draws at 30% is about 14.5, so a tolerance of 50 seldom fails
  // by chance.
  EXPECT_NEAR(big, 300, 50);
}

TEST_F(Shop, EachWayToPayDeliversOnceAlsoAcrossAQuit) {
  StaffSaveData::CoinsIncrease(20);
  // The rows share one save, so the coins carry over: 20, then 20 - 8 = 12, which the last two
  // rows leave alone.
  const struct {
    const char* face;
    int adverts, cost, coupons, coinsLeft;
  } cases[] = {{"ButtonFree", 0, 0, 0, 20},
               {"ButtonDiamond", 0, 8, 0, 12},
               {"ButtonBuy", 1, 0, 0, 12},
               {"ButtonBuy2", 2, 0, 2, 12}};
  for (const auto& [face, adverts, cost, coupons, coinsLeft] : cases) {
    SCOPED_TRACE(face);
    if (coupons > 0) GameData::AdCouponIncrease(coupons);
    const int before = Skills();
    Open();
    Stock(adverts, cost);
    EXPECT_TRUE(Part(face)->IsActive());
    if (adverts == 1) {
      WatchAdvert(kButton, Outcome::Earned);
    } else {
      // The second tap must neither deliver again nor cost more. Of two coupons one is left, as a
      // single coupon pays for both adverts.
      TapTwice(kButton);
    }
    if (coupons > 0) {
      RunFor(0.4f);
      KeepPictures("shop_sold");
    }

    // Comes back without waiting, so the delivery must already be in the save.
    ComeBackAfter(0);
    EXPECT_EQ(Skills() - before, 2);
    EXPECT_EQ(StaffSaveData::CurrCoins(), coinsLeft);
    EXPECT_EQ(GameData::CurrAdCoupon(), coupons / 2);
    EXPECT_FALSE(HasDot());
    Open();
    EXPECT_TRUE(Part("itemChoose")->IsActive());
    EXPECT_FALSE(TapOn(kButton));
    Ui().HideGameShop();
  }
}

TEST_F(Shop, NothingIsDeliveredWithoutPayment) {
  Open();
  const int before = Skills();
  // One coin short of the price: the tap is accepted, but nothing is taken.
  StaffSaveData::CoinsIncrease(7);
  Stock(0, 8);
  EXPECT_TRUE(Part("ButtonDiamond2")->IsActive());
  Use(kButton);
  EXPECT_EQ(StaffSaveData::CurrCoins(), 7);

  Stock(1, 0);
  // Without a loaded advert the button can't be tapped, so the handler must be raised with true
  // before the attempts below.
  AdManager::AdLoadHandler->Raise(false);
  EXPECT_FALSE(TapOn(kButton));
  KeepPicture("shop_loading");
  AdManager::AdLoadHandler->Raise(true);
  for (const Outcome outcome : {Outcome::Cancelled, Outcome::Failed}) WatchAdvert(kButton, outcome);
  Adverts().outcome = Outcome::Earned;
  // Leaves right after the tap, before the advert has paid. The count taken at the start covers
  // all these attempts.
  Use(kButton);
  ComeBackAfter(0);
  EXPECT_FALSE(IsSold());
  EXPECT_EQ(Skills(), before);
}

TEST_F(Shop, TheFirstOfTwoAdvertsCountsAfterAQuit) {
  Open();
  // Item 1 adds to the saved gold, so the two pieces show as before + 2. The first advert is
  // stored in the slot, and after the quit one more is enough.
  Stock(2, 0, 1, 基础货币);
  const uint64_t before = SavedGold();
  WatchAdvert(kButton, Outcome::Earned);
  EXPECT_EQ(TextOf(Part("ButtonBuy")), "1 / 2");
  KeepPicture("shop_one_of_two");
  EXPECT_FALSE(IsSold());
  ComeBackAfter(0);
  Open();
  WatchAdvert(kButton, Outcome::Earned);
  EXPECT_TRUE(IsSold());
  EXPECT_EQ(SavedGold(), before + 2);
}

TEST_F(Shop, AnAdvertPaysForTheTappedOfferEvenIfTheShopHasNewOnes) {
  Open();
  Stock(1, 0);
  const int before = Skills();
  Use(kButton);
  // The period ends while the advert runs. The player must get the offer he tapped, and the new
  // one in the same slot must stay unsold.
  Time::Skip(kPeriod + 1);
  RunFor(3);
  EXPECT_EQ(Skills() - before, 2);
  EXPECT_FALSE(IsSold());
}

TEST_F(Shop, ABoughtPackOpensAtOnceWithoutAnOffer) {
  Open();
  Stock(0, 0, 2002, 礼包);
  Use(kButton);
  EXPECT_FALSE(View()->Object()->IsActive());
  // The skins are already his before the first tap. The five taps only lead through the display,
  // and no pack stays in the inventory.
  EXPECT_EQ(SkinCount(), 4);
  for (int tap = 0; tap < 5; tap++) {
    EXPECT_FALSE(HudShows());
    Tap({540, 900});
    RunFor(0.6f);
  }
  EXPECT_TRUE(HudShows());
  EXPECT_EQ(ItemDataSystem::GetStackCount(2002), 0);
}

TEST_F(Shop, DrawsAnewOnlyWhenThePeriodHasPassed) {
  // One minute before a UTC midnight, so that 120 seconds later it is another day but still the
  // same period.
  constexpr int64_t kBeforeMidnight = 21000LL * 24 * 60 * 60 - 60;
  Time::Script(kBeforeMidnight);
  Ui().ShowGameShop();
  EXPECT_EQ(TextOf(Node("View_GameShop")->NeedInChildren("time")), "下次刷新 : 04:00:00");
  // The sold mark serves as a tracer: it disappears when the slot is drawn anew, at 14401 seconds
  // and not yet at 14400.
  StaffTaskData::FreshSlotBuyState(2, true);
  for (const int later : {120, kPeriod, kPeriod + 1}) {
    Time::Script(kBeforeMidnight + later);
    View()->RefreshWindow();
    EXPECT_EQ(IsSold(), later <= kPeriod) << later;
  }
  StaffView_GameShop::SetFresh(false);
  ComeBackAfter(kPeriod + 1);
  EXPECT_TRUE(HasDot());
}

TEST_F(Shop, AnOfferWhoseItemNoLongerExistsIsReplaced) {
  Open();
  Stock(0, 0, 99999);
  // The refresh inside Stock must already have replaced item 99999, which has no row.
  const Shop_ExcelModel offer = StaffTaskData::ReadSlotStorageModel(2);
  EXPECT_TRUE(NewConfig::data_Items().Items.Get(offer.item_id)) << offer.item_id;
  EXPECT_TRUE(Part("Itemicon")->Need<engine::Image>()->GetSprite());
}

TEST_F(Shop, ALongerListScrollsWithoutBuyingAndOpensAtItsTopAgain) {
  engine::Rectangle* content = Node("View_GameShop")->NeedInChildren("content")->Need<engine::Rectangle>();
  // The extra 800 units make the list long enough to scroll.
  content->SetSize(content->Size() + Vec2(0, 800));
  Open();
  // A free offer, so a swipe that counted as a tap would show as a sale.
  Stock(0, 0);
  Swipe(*engine::TapPointOf(Part("buyMask")), {0, 200});
  RunFor(2);
  const float dragged = content->AnchoredPosition().y;
  EXPECT_GT(dragged, 100);
  EXPECT_FALSE(IsSold());
  engine::Input::FeedWheel(1);
  Frames();
  EXPECT_LT(content->AnchoredPosition().y, dragged);

  Use("View_GameShop/close");
  Open();
  EXPECT_EQ(content->AnchoredPosition().y, 0);
}

TEST_F(Shop, AStoryGivesTheFirstOfferAway) {
  Open();
  // Costs 99 coins, yet the story's button must hand it over without payment, and only once
  // although it is tapped twice.
  StaffTaskData::WriteSlotStorageModel(
      1, {.item_id = kSkill, .cost = 99, .item_number = 1, .item_TypeEnum = 消耗品});
  View()->RefreshWindow();
  const int before = Skills();
  View()->StartRoutine(View()->ShowStoryGuide());
  RunFor(1);
  EXPECT_LT(Distance(View()->storyGuideObj->Position(), Node("slot1")->Position()), 0.01f);
  TapTwice("story/buyMask");
  EXPECT_EQ(Skills() - before, 1);
  EXPECT_TRUE(StaffTaskData::GetSlotBuyState(1));
  EXPECT_FALSE(View()->storyGuideObj->IsActive());
  Use("View_GameShop/close");
}

}  // namespace

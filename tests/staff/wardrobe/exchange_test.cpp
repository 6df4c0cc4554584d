/*
 * Checks the exchange of three skins for a new one, from the offers that change with the clock to
 * the payment and the showing of the reward. Activity holds the two current offers and the time
 * they have left; Exchange is the view in which skins are chosen and paid with. Where the hour
 * matters, SetClock comes before Unlock, because the offers depend on it. Several tests relaunch
 * halfway to see whether an exchange was saved as a whole or not at all.
 */
#include "staff/activities/staff_activity_manager.h"
#include "staff/wardrobe/staff_ui_skin_card_loop.h"
#include "staff/wardrobe/staff_view_activity_skin_exchange.h"
#include "state/ad_manager.h"
#include "state/tables/new_config.h"
#include "support/frame_budget.h"
#include "support/late_host.h"
#include "support/wardrobe_test.h"

namespace {

using engine::AdvertOutcome;
using enum StaffView_Activity_SkinExchange::EQualityName;

constexpr int kHour = 3600;
constexpr int kZone = 8 * kHour;

class ExchangeTest : public WardrobeTestBase {
 protected:
  static StaffActivity_SkinExchange& Activity() {
    return *StaffActivityManager::Instance()->activitySkinExchange;
  }
  static StaffView_Activity_SkinExchange& Exchange() { return *StaffView_MainUI::View_SkinExchangePop; }
  static void Unlock() { StaffSaveData::SaveFunctionUnlock(EFunction::皮肤兑换系统); }
  // Row numbers of the green offer and the blue one, in this order.
  static std::pair<int, int> Offers() { return {Activity().SSkinExchangeId, Activity().SSkinExchangeId2}; }
  static int Count(int skin) { return ItemDataSystem::GetStackCount(skin); }
  static void SetClock(int day, int hour, int minute, int second) {
    // The date is meant as local time, so the zone is taken off to get UTC and passed along
    // separately: noon becomes 04:00 UTC, which the game again sees as noon.
    Time::Script(SecondsOf(engine::Date{2030, 5, day, hour, minute, second}) - kZone, kZone);
  }

  void OpenWith(const std::vector<int>& skins) {
    Give(skins);
    Unlock();
    OpenWardrobe();
    RunFor(0.8f);  // until the lock has opened
    Use("btn_exchange");
  }
  // Places count from 0 in the list as the exchange shows it. Tapping a chosen place again puts
  // the skin back.
  void Choose(std::initializer_list<int> places) {
    for (int place : places) ASSERT_TRUE(TapOn(Exchange().list->skinNodes.at(place)->Object())) << place;
  }
  // After the payment: watches the new skin being shown and returns to the exchange.
  void SeeItAndComeBack() {
    ASSERT_TRUE(RunUntil([] { return !Exchange().Object()->IsActive(); }));
    RunFor(1.2f);
    KeepPicture("exchange_won");
    Tap({540, 100});
    RunFor(0.4f);
    EXPECT_THAT(SkinsOn(Wardrobe().list), testing::Contains(Exchange()._rewardSkinId))
        << "the wardrobe must open at the new skin";
    Use("btn_exchange");
  }
};

TEST_F(ExchangeTest, OffersChangeAtNoonAndMidnightWhetherTheGameRunsOrNot) {
  EXPECT_FALSE(Activity().isOpen());
  SetClock(1, 10, 57, 55);
  Unlock();
  // From 10:57:55 to noon it is 1 hour, 2 minutes and 5 seconds.
  EXPECT_EQ(Activity().showTime(), "刷新时间: 01h 02m 05s");
  const auto morning = Offers();
  // Cleared so that the change of offers has to set it again.
  Activity().SetRedPoint(false);

  // This jump passes noon, which is one change. The 0.6 seconds stay short of midnight; the 4
  // seconds further down cross it and bring the second change, with twelve hours to the next.
  SetClock(1, 23, 59, 58);
  RunFor(0.6f);
  const auto evening = Offers();
  EXPECT_NE(evening.first, morning.first);
  EXPECT_NE(evening.second, morning.second);
  EXPECT_TRUE(Activity().redPoint());
  RunFor(4);
  EXPECT_EQ(Offers(), morning) << "each pack has two rows, so the first offers must come back";
  EXPECT_NEAR(Activity().remainTime(), 12 * kHour, 4);

  // At 11 on the next day the offers of midnight still hold; at 12 the next change has come,
  // though the game was not running.
  for (const auto& [hour, expected] : {std::pair(11, morning), std::pair(12, evening)}) {
    Relaunch();
    SetClock(2, hour, 0, 0);
    EnterAndWait();
    EXPECT_EQ(Offers(), expected) << hour;
  }
}

TEST_F(ExchangeTest, AClockThatIsSetBackNeitherDrawsAnewNorStopsTheOffers) {
  SetClock(20, 11, 0, 0);
  Unlock();
  const auto offers = Offers();
  // The time of the last draw now lies 17 days ahead. The offers must stay, but the time left must
  // follow the new clock: from 23:00 it is one hour to midnight.
  SetClock(3, 23, 0, 0);
  RunFor(0.6f);
  EXPECT_EQ(Offers(), offers);
  EXPECT_NEAR(Activity().remainTime(), kHour, 2);
}

TEST_F(ExchangeTest, SavedOffersThatDontFitAreDrawnAnew) {
  SetClock(1, 9, 0, 0);
  Unlock();
  StaffSaveData::File().Set(StaffConst::Key_Staff_Activity_Skin_Id, 3);  // a blue offer, not a green one
  StaffSaveData::File().Set(StaffConst::Key_Staff_Activity_Skin_Id2, 99);
  Activity().Init(true);
  // Only the number 99, which has no row, is reported. The blue row in the green place is replaced
  // without an error.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Key_Staff_Activity_Skin_Id2")));
  EXPECT_THAT(Offers(), testing::Pair(testing::AnyOf(1, 2), testing::AnyOf(3, 4)));
}

TEST_F(ExchangeTest, TheFirstGreenOneIsFreeAndWornSkinsAreNotTaken) {
  Give({kCanvasTop, kCanvasTop, kStripedTop, kWorkTop, kWorkTop});
  Unlock();
  OpenWardrobe();
  WearCard(3);
  RunFor(0.8f);
  Use("btn_exchange");
  EXPECT_FALSE(Activity().redPoint());
  EXPECT_EQ(Exchange().txt_skinExchangeTitle->GetText(), "选择 3 个 上衣");
  EXPECT_THAT(SkinsOn(Exchange().list), ElementsAre(kCanvasTop, kStripedTop, kWorkTop, kWorkTop, kCanvasTop));
  Choose({4, 0, 1});
  EXPECT_FALSE(TapOn("btn_swap")) << "the worn copy must not count";
  KeepPictures("exchange");
  // Places 0 and 1 are still chosen. 2 makes three, 3 is refused, 1 is put back and 3 is then
  // accepted, which leaves 0, 2 and 3: one canvas top and both work tops. The worn canvas top and
  // the striped one remain.
  Choose({2, 3, 1, 3});  // a fourth is refused until one is put back
  AdManager::AdLoadHandler->Raise(true);
  KeepPicture("exchange_ready");
  const int reward = Exchange()._rewardSkinId;
  TapTwice("btn_swap");

  RelaunchToWardrobe();  // quits before the reward is shown; the exchange must still be saved
  EXPECT_THAT(SkinsOn(Wardrobe().list), ElementsAre(kCanvasTop, reward, kStripedTop));
  Use("btn_exchange");
  // The exchange may open at the other offer, and the free one was green, so that one is chosen
  // first.
  if (engine::FindControl("green/plain")) Use("green/plain");
  EXPECT_TRUE(Exchange().Obj_Ads->IsActive()) << "it must only be free once";
}

TEST_F(ExchangeTest, LaterGreenOnesCostACouponOrAWatchedAdvert) {
  StaffSaveData::File().Set(StaffConst::Key_Staff_Activity_Skin_Free_State, false);
  GameData::AdCouponIncrease(1);
  // Nine hats are enough for three exchanges: the coupon takes them to 6, the watched advert to 3,
  // and the last exchange is broken off.
  OpenWith(std::vector<int>(9, kCanvasHat));
  const int reward = Exchange()._rewardSkinId;
  Choose({0, 1, 2});
  TapTwice("btn_swap");
  SeeItAndComeBack();
  EXPECT_EQ(GameData::CurrAdCoupon(), 0u);
  EXPECT_EQ(Count(reward), 1);

  Choose({0, 1, 2});
  for (const AdvertOutcome outcome :
       {AdvertOutcome::Cancelled, AdvertOutcome::Failed, AdvertOutcome::Earned}) {
    // Checked at the start of each round, so the cancelled and the failed advert must have taken
    // nothing. The three hats must also have stayed chosen, as Choose is not repeated.
    EXPECT_EQ(Count(kCanvasHat), 6);
    Adverts().outcome = outcome;
    TapTwice("btn_swap");
    RunFor(engine::DesktopAdverts::kSeconds + 0.5f);
  }
  SeeItAndComeBack();
  Choose({0, 1, 2});
  Use("btn_swap");
  RelaunchToWardrobe();  // during the advert
  EXPECT_EQ(Count(reward), 2);
  EXPECT_EQ(Count(kCanvasHat), 3);
}

TEST_F(ExchangeTest, ClothesPutOnWhileAnAdvertIsOverdueStayOn) {
  StaffSaveData::File().Set(StaffConst::Key_Staff_Activity_Skin_Free_State, false);
  OpenWith({kCanvasHat, kCanvasHat, kCanvasHat});
  const int reward = Exchange()._rewardSkinId;
  Choose({0, 1, 2});
  engine::Host::SetApplication(std::make_unique<LateHost>(14));
  Use("btn_swap");
  // By now the exchange must let itself be closed although the result is still due, so that a hat
  // can be put on before it arrives.
  RunFor(10.5f);
  Use("View_SkinExchangePop/close");
  WearCard(0);
  ASSERT_TRUE(RunUntil([&] { return Count(reward) == 1; }, 10));
  // The reward is still paid, but one of the three chosen hats is now being worn, so only the
  // other two are taken.
  EXPECT_EQ(Count(kCanvasHat), 1);
}

TEST_F(ExchangeTest, ABlueOneCostsCoins) {
  // One coin short of the price of 30: the tap below must close the exchange without taking the
  // tops. With 40 more there are 69, and 69 - 30 = 39 remain.
  StaffSaveData::CoinsIncrease(29);
  OpenWith({kGardenTop, kGardenTop, kGardenTop, kCanvasHat, kCanvasHat, kCanvasHat, kCanvasHat});
  EXPECT_EQ(Exchange()._curSkinQuality, blue) << "if he can have both, the better offer must be shown";
  Choose({0, 1, 2});
  Use("btn_swap");
  EXPECT_FALSE(Exchange().Object()->IsActive());
  EXPECT_EQ(Count(kGardenTop), 3);

  StaffSaveData::CoinsIncrease(40);
  RunFor(2);
  Use("btn_exchange");
  Choose({0, 1, 2});
  KeepPicture("exchange_blue");
  const int reward = Exchange()._rewardSkinId;
  TapTwice("btn_swap");
  SeeItAndComeBack();
  EXPECT_EQ(StaffSaveData::CurrCoins(), 39u);
  EXPECT_EQ(Count(kGardenTop), 0);
  EXPECT_EQ(Count(reward), 1);
  EXPECT_EQ(ItemDataSystem::GetSkinQuality(reward), 3);
  EXPECT_TRUE(Exchange().Obj_FreeGet->IsActive()) << "the free green one must still be available";
}

TEST_F(ExchangeTest, TheCardThatComesToRestInFrontIsTheOffer) {
  OpenWith({kDungarees});
  EXPECT_EQ(Exchange()._curSkinQuality, blue) << "with equal progress the better offer must be shown";
  KeepPictures("exchange_empty");
  const auto& row = NewConfig::data_skinExchangeConfig().Skin_Exchange.At(Activity().SSkinExchangeId2);
  const int rewards[] = {row.item_1, row.item_2, row.item_3, row.item_4};
  // The swipe that moves the cards by exactly 330 once dragSpeed is applied, which must count as
  // one card and not as two or none.
  const float exactlyOne = 330 / Exchange().skinCards->dragSpeed;
  // Each swipe starts from the card where the last one ended: -100 is too short, -200 and
  // -exactlyOne go on by one to 1 and 2, -700 goes on by two past the end to 0, 250 goes back by
  // one to 3, and 0 stays there.
  const std::pair<float, int> swipes[] = {{-100, 0}, {-200, 1}, {-exactlyOne, 2},
                                          {-700, 0}, {250, 3},  {0, 3}};
  for (const auto& [distance, part] : swipes) {
    // Starting half the distance before the middle centres the swipe on the screen, so that -700
    // runs from 890 to 190.
    Swipe({540 - distance / 2, 1250}, {distance, 0});
    RunFor(0.4f);
    const Ref<StaffUI_ItemSwapCard> front = Exchange().skinCards->FrontCard();
    EXPECT_EQ(front->Object()->LocalPosition(), kZero) << distance;
    EXPECT_EQ(front->skinId, rewards[part]) << distance;
    EXPECT_EQ(Exchange()._rewardSkinId, rewards[part]) << distance;
    EXPECT_TRUE(Exchange().skinCards->point->Child(part)->Child(0)->IsActive()) << distance;
  }

  ASSERT_TRUE(TapOn(Exchange().skinCards->FrontCard()->Object()->NeedInChildren("button_mark")));
  RunFor(0.3f);
  EXPECT_FALSE(engine::FindControl("btn_wear"));
  KeepPicture("exchange_details");
  Use("View_ItemPopup/close");
  // Lives to the end of the test, so it covers the closing of the exchange and the return to the
  // wardrobe.
  const FrameBudget budget;
  Use("View_SkinExchangePop/close");
  EXPECT_EQ(Stage().Body()->Object()->LocalEuler().y, 0) << "the swipes must not turn the figure";
  EXPECT_TRUE(engine::FindControl("btn_close") && !HudShows());
}

}  // namespace

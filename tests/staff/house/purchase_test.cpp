/*
 * Plays through the buying of furniture with a finger: stand by a group, tap its tip, let the gold
 * count down into the group, then choose a card. In hotel mode the group's price is paid at the
 * tip before the cards open, and a card may then ask for more gold or for an advert. Many checks
 * compare the gold in the save with the gold on the HUD and with the sum recorded for the group.
 * Several tests walk away, quit or relaunch in the middle and demand that these sums still agree.
 */
#include "app/career_bot.h"
#include "characters/staff_touch_joystick.h"
#include "engine/graphics/texture.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/ui.h"
#include "staff/views/staff_ui_furniture_node.h"
#include "staff/views/staff_ui_top_progress_bar.h"
#include "state/game_config.h"
#include "support/shopping_test.h"
#include "support/tables.h"
#include "views/view_tool_tip_ui.h"

namespace {

class Purchase : public ShoppingTestBase {
 protected:
  static StaffFurnitureNode* Living(int group) { return Group(kLiving, group); }
  // The sum that the save records as paid into the group, which may be only a part of its price.
  static int Paid(int group) { return StaffSaveData::GetCostForFurniture(Living(group)->GroupId()); }
  static std::string PriceOnTip(int group) {
    return Living(group)->btnTip->NeedInChildren("RemainCostMoney")->Need<engine::Text>()->GetText();
  }
  static std::string ExpOnBar() { return StaffView_MainUI::UI_TopProgressBar->txt_exp->GetText(); }
  // Inactive arrows may stay in the layer, so only an active child counts. Null means that nothing
  // is being pointed at.
  static SceneObject* Arrow() {
    for (SceneObject* arrow : StaffView_MainUI::TempBuyFurnitureGuideUILayer->Children()) {
      if (arrow->IsActive()) return arrow;
    }
    return nullptr;
  }

  // The wait for the HUD makes sure that the choice has ended, and the rest lets the counters
  // catch up. A failed ASSERT leaves only this helper, and the calling test goes on.
  void Choose(std::string_view button) {
    ASSERT_TRUE(TapOn(button));
    ASSERT_TRUE(RunUntil(HudShows));
    RunFor(0.6f);
  }
  // OpenChoice gets past the group's price, and Choose takes the card. The default card costs
  // nothing beyond that price, so a test that passes no button can expect exactly PriceOf(group)
  // to be gone.
  void BuyWithFinger(int group, std::string_view button = "card1/btn_select") {
    StepTo(Living(group));
    OpenChoice(Living(group));
    Choose(button);
  }
};

// No save is prepared, so he starts with 0 gold. The refusal must leave the tip's price whole and
// open no choice.
TEST_F(Purchase, ANewPlayerIsToldThatHeHasTooLittleGold) {
  EnterAndWait();
  TapTip(Living(kFloor));
  RunFor(0.3f);
  EXPECT_TRUE(Logged("金币不足!"));
  EXPECT_NE(UI::getView<View_ToolTipUI>(), nullptr);
  EXPECT_FALSE(IsChoosing());
  EXPECT_EQ(SavedGold(), 0);
  EXPECT_EQ(ShownGold(), 0);
  EXPECT_EQ(PriceOnTip(kFloor), Concat(PriceOf(kFloor)));
}

TEST_F(Purchase, FourGroupsBoughtWithTheFingerOpenTheKitchen) {
  PrepareSave(5000);
  LetFourGroupsOpenTheKitchen();
  EnterAndWait();
  EXPECT_FALSE(Bubble(Living(kSofa))) << "floor and walls must come first";
  StepTo(Living(kFloor));
  TapTip(Living(kFloor));
  // The price is taken gradually. At this moment exactly half of it has to be gone from the HUD,
  // and the tip must already ask for less.
  RunFor(0.45f);
  EXPECT_EQ(ShownGold(), 5000 - PriceOf(kFloor) / 2);
  EXPECT_LT(std::stoi(PriceOnTip(kFloor)), PriceOf(kFloor));
  ASSERT_TRUE(RunUntil(IsChoosing, 1));
  RunFor(0.6f);
  EXPECT_FALSE(StaffTouchJoystick::CanTouch());
  // The price has been paid by now, so neither the close button nor the background may end the
  // choice without a variant.
  EXPECT_FALSE(TapOn("btn_close")) << "after paying he must choose";
  EXPECT_FALSE(TapOn("bg"));

  // Tapping a card's body only previews it: index 3 is shown here, but the purchase below must end
  // with 2.
  ASSERT_TRUE(TapOn("card3/normal"));
  EXPECT_EQ(Living(kFloor)->usingIndex(), 3);
  ASSERT_TRUE(TapOn("card2/btn_select"));
  // Half a second after the choice the sparks are still on their way, so the bar must read 0
  // although the purchase has been made.
  RunFor(0.5f);
  EXPECT_NE(UI::container()->FindInChildren("spark"), nullptr);
  EXPECT_EQ(ExpOnBar(), Concat("0/", StarsToOpen(kKitchen))) << "the bar must wait for the stars";
  ASSERT_TRUE(RunUntil(HudShows));
  RunFor(0.6f);
  EXPECT_EQ(ExpOnBar(), Concat(StarsOf(kFloor), "/", StarsToOpen(kKitchen)));
  EXPECT_EQ(Living(kFloor)->usingIndex(), 2);
  EXPECT_EQ(SavedGold(), 5000 - PriceOf(kFloor));

  // This card costs the walls' second price on top of the group's, which is why the sum at the end
  // contains both.
  BuyWithFinger(kWalls, "card2/btn_money");
  BuyWithFinger(kSofa, "card3/btn_reward");
  EXPECT_EQ(StaffSaveData::CurrCoins(), CoinsOf(kSofa));
  EXPECT_EQ(House()->curLockRoomId, kKitchen);
  // The fourth group completes the stars for the kitchen. The room to be opened next becomes the
  // bedroom, and the bar starts again from 0.
  BuyWithFinger(kTable);

  EXPECT_EQ(House()->curLockRoomId, kBedroom);
  EXPECT_EQ(ExpOnBar(), Concat("0/", StarsToOpen(kBedroom)));
  EXPECT_EQ(StaffView_MainUI::UI_TopProgressBar->text->GetText(), "2");
  EXPECT_EQ(SavedGold(), 5000 - PriceOf(kFloor) - PriceOf(kWalls) - SecondPriceOf(kWalls) - PriceOf(kSofa) -
                             PriceOf(kTable));
  EXPECT_EQ(ShownGold(), SavedGold());
  EXPECT_TRUE(StaffTouchJoystick::CanTouch());
  EXPECT_TRUE(Bubble(Group(kKitchen, 0)));
  EXPECT_TRUE(engine::FindControl("btnPlay"));
}

TEST_F(Purchase, TheCardsPicturesDontPileUp) {
  LaunchWithGold(5000);
  // A weak pointer watches the picture without keeping it alive. It starts out empty, which counts
  // as expired, so the first round passes. Later rounds fail if the previous choice's picture is
  // still held somewhere.
  std::weak_ptr<engine::Texture> last;
  for (const int group : {kFloor, kWalls, kSofa}) {
    StepTo(Living(group));
    OpenChoice(Living(group));
    const engine::Image* icon = Choice()->chooseList.front()->Need<Staff_IFurnitureNode>()->img_icon;
    ASSERT_TRUE(RunUntil([&] { return icon->Object()->IsActive(); }));
    Frames(3);
    KeepPicture(Concat("cards_", group));
    EXPECT_TRUE(last.expired()) << group;
    last = icon->GetSprite()->texture;
    Choose("card1/btn_select");
  }
}

TEST_F(Purchase, ACardThatDoesNothingKeepsNoAutomaticPlayerForEver) {
  LaunchWithGold(5000);
  StepTo(Living(kFloor));
  OpenChoice(Living(kFloor));
  // With their listeners gone the buttons can still be tapped, but a tap no longer leads to a
  // purchase.
  for (auto* button :
       StaffView_MainUI::View_FurnitureChoose->Object()->GetAllInChildren<engine::Button>(true))
    button->RemoveAllListeners();
  auto* career = SceneObject::Create("career")->Add<CareerBot>();
  // The bot is asked five times with the same dead cards before it. It must still report that it
  // acted, and its count must come to exactly one and not grow with each try.
  for (int glance = 0; glance < 5; ++glance) {
    EXPECT_TRUE(career->ActAtHome());
    RunFor(0.2f);
  }
  EXPECT_EQ(career->DoneCount(), 1);
}

TEST_F(Purchase, WalkingAwayChargesWhatWasCountedAndTheNextVisitGoesOnFromThere) {
  LaunchWithGold(5000);
  TapTip(Living(kFloor));
  const int price = PriceOf(kFloor);
  // Waits until more than 30% of the price has been counted: with a price of 100 the HUD must show
  // less than 4970.
  ASSERT_TRUE(RunUntil([&] { return ShownGold() < 5000 - price * 0.3f; }, 1));
  // Read before he steps away. The save must later show exactly this sum as spent, so the counting
  // has to stop as soon as he leaves.
  const int paid = 5000 - ShownGold();
  Walk("d", 0.06f);
  RunFor(1);
  EXPECT_EQ(SavedGold(), 5000 - paid);
  EXPECT_EQ(ShownGold(), SavedGold());

  Relaunch();
  EnterAndWait();
  EXPECT_EQ(PriceOnTip(kFloor), Concat(price - paid));
  // The ring shows the paid share, so 40 paid of 100 would fill it to 0.4.
  EXPECT_FLOAT_EQ(Living(kFloor)->btnTip->NeedInChildren("imgProgress")->Need<engine::Image>()->Fill(),
                  static_cast<float>(paid) / price);
  BuyWithFinger(kFloor);
  // Over both visits just one full price may be gone, which fails if the first part is charged
  // again.
  EXPECT_EQ(SavedGold(), 5000 - PriceOf(kFloor));
}

// The drag turns the press into a steering movement, and the finger is lifted over the play
// button. Neither that button nor a leftover state of the stick may swallow the next tap, with
// which the choice is opened.
TEST_F(Purchase, TheFirstTapCountsAlsoAfterTheStickWasLetGoOverAButton) {
  LaunchWithGold(5000);
  Press({540, 500});
  DragTo({540, 470});
  DragTo(*engine::TapPointOf(engine::FindControl("btnPlay")));
  Release();
  RunFor(1);
  OpenChoice(Living(kFloor));
}

// Only 0.3 s pass after Enter(), without the longer wait of the other tests, so the tap comes
// while the house may still be busy with his arrival.
TEST_F(Purchase, ATapRightAfterArrivingPaysTheWholePrice) {
  PrepareSave(5000);
  Enter();
  RunFor(0.3f);
  TapTip(Living(kFloor));
  EXPECT_TRUE(RunUntil(IsChoosing, 2));
}

// Each row gives a price, the gold at the start, the gold left and whether the cards open. With
// 100 asked and 23 owned, all 23 go into the group, 0 are left and the choice stays shut. A price
// of 0 must open it even for an empty purse, and the largest possible amount must lose exactly 60,
// which rounding through a float would spoil.
TEST_F(Purchase, PricesArePaidToTheLastCoinAndNoFurther) {
  const struct {
    const char* price;
    uint64_t gold, left;
    bool opens;
  } cases[] = {{"95", 1000, 905, true},
               {"7", 7, 0, true},
               {"0", 0, 0, true},
               {"100", 23, 0, false},
               {"60", UINT64_MAX, UINT64_MAX - 60, true}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.price);
    PrepareSave(one.gold);
    // The price is the last field of its row, so the comma and the line end in the pattern keep it
    // from matching inside a longer number.
    EditTable("meta家具表_1", Concat(",", PriceOf(kFloor), "\n"), Concat(",", one.price, "\n"));
    EnterAndWait();
    TapTip(Living(kFloor));
    RunFor(2);
    ASSERT_EQ(IsChoosing(), one.opens);
    if (one.opens) ASSERT_TRUE(TapOn("card1/btn_select"));
    EXPECT_EQ(SavedGold(), one.left);
    EXPECT_EQ(ShownGold(), one.left);
    // What left the purse must be recorded for the group, also when it was too little: 23 - 0 = 23
    // in the fourth row.
    EXPECT_EQ(Paid(kFloor), one.gold - one.left);
  }
}

TEST_F(Purchase, GoldThatWentIntoTheGroupDoesNotBuyAVariantToo) {
  // After the group's price he is one coin short of the second variant. The coins already paid
  // into the group must not help him over that gap.
  LaunchWithGold(PriceOf(kWalls) + SecondPriceOf(kWalls) - 1);
  OpenChoice(Living(kWalls));
  ASSERT_TRUE(TapOn("card2/btn_no_money"));
  EXPECT_TRUE(IsChoosing());
  EXPECT_EQ(Living(kWalls)->GetPurchasedCount(), 0);
  // The first card is free once the group is paid, so the rest of his gold stays untouched.
  Choose("card1/btn_select");
  EXPECT_EQ(SavedGold(), SecondPriceOf(kWalls) - 1);
  EXPECT_EQ(ShownGold(), SavedGold());
}

TEST_F(Purchase, APaymentWithoutAPurchaseLeavesBarAndSaveInAgreement) {
  LaunchWithGold(5000);
  OpenChoice(Living(kFloor));
  // Closed from code, because the choice offers no button for it after a payment. Save and HUD
  // must both read 5000 afterwards.
  Choice()->Close();
  RunFor(1);
  EXPECT_EQ(SavedGold(), 5000);
  EXPECT_EQ(ShownGold(), 5000);

  // Two payments are broken off, the first by a tap on another tip and the second by the play
  // button. Each group keeps what was counted for it, and the purse must be short by exactly the
  // sum of the two.
  TapTip(Living(kFloor));
  RunFor(0.25f);
  TapTip(Living(kWalls));
  RunFor(0.25f);
  ASSERT_TRUE(TapOn("btnPlay"));
  RunFor(1.2f);
  EXPECT_FALSE(IsChoosing());
  EXPECT_GT(Paid(kFloor), 0);
  EXPECT_GT(Paid(kWalls), 0);
  EXPECT_EQ(SavedGold(), 5000 - Paid(kFloor) - Paid(kWalls));
  EXPECT_EQ(ShownGold(), SavedGold());
}

// The save on disk after any frame is what a crash or a quit would leave.
TEST_F(Purchase, StoppingAtAnyFrameLosesAndDoublesNothing) {
  // Flushing first makes the file hold the state of this very frame and not that of an earlier
  // write.
  const auto readSave = [&] {
    engine::Saves::Flush();
    std::ifstream file(dataFolder / "save.json");
    return std::string(std::istreambuf_iterator<char>(file), {});
  };
  std::vector<std::string> saves;
  // Looks at the save before each frame and keeps it only if it differs from the last one kept. A
  // state that comes back later is therefore recorded again, and the list stays in the order of
  // events.
  const auto record = [&](float seconds) {
    for (float time = 0; time < seconds; time += kFrame) {
      if (std::string save = readSave(); saves.empty() || save != saves.back())
        saves.push_back(std::move(save));
      Frames();
    }
  };
  LaunchWithGold(5000);
  TapTip(Living(kWalls));
  record(0.35f);
  // A short step breaks off the first payment, so that the recorded saves include an interrupted
  // one and its continuation.
  HoldKey("d");
  record(0.06f);
  ReleaseKey("d");
  record(0.3f);
  TapTip(Living(kWalls));
  record(1.6f);
  ASSERT_TRUE(TapOn("card2/btn_money"));
  record(4);
  ASSERT_GE(saves.size(), 3) << "there must be saves from before, during and after the payment";

  for (const std::string& save : saves) {
    SCOPED_TRACE(&save - saves.data());
    // The game is stopped before the file is replaced, so that it cannot write its own state over
    // the one under test.
    Quit();
    std::ofstream(dataFolder / "save.json") << save;
    Relaunch();
    EnterAndWait();
    const bool bought = Living(kWalls)->GetPurchasedCount() > 0;
    // Gold left, gold in the group and, after a purchase, the variant's price must make 5000 at
    // each point. A save in which the gold has gone but the purchase has not been noted would fall
    // short here.
    EXPECT_EQ(SavedGold() + Paid(kWalls) + (bought ? SecondPriceOf(kWalls) : 0), 5000);
    EXPECT_EQ(StaffSaveData::GetExp(), bought ? StarsOf(kWalls) : 0);
    EXPECT_EQ(Living(kWalls)->usingIndex(), bought ? 2 : 0);
    // A save without the purchase must be able to go on to it, and the whole way must cost the
    // same as without the interruption.
    if (!bought) BuyWithFinger(kWalls, "card2/btn_money");
    EXPECT_EQ(SavedGold(), 5000 - PriceOf(kWalls) - SecondPriceOf(kWalls));
  }
}

TEST_F(Purchase, QuittingInTheMiddleOfTheRoomsOpeningPurchaseEndsInOneOfTwoStates) {
  // The frame in which the card is tapped. The list below has 79 and 81 on either side: quitting
  // at 79 ends the loop before the tap, quitting at 81 plays just the one frame that receives it.
  constexpr int kChooseAt = 80;
  PrepareSave(5000);
  LetFourGroupsOpenTheKitchen();
  EnterAndWait();
  for (int group : {kFloor, kWalls, kSofa}) Buy(kLiving, group);
  const uint64_t before = SavedGold();
  Quit();
  const std::filesystem::path start = dataFolder / "start.json";
  // Each round begins from this copy, with three of the four groups bought, because a round may
  // change the save for good.
  std::filesystem::copy_file(dataFolder / "save.json", start);

  for (int quitAt : {12, 47, 79, 81, 100, 200, 300}) {
    SCOPED_TRACE(quitAt);
    Quit();
    std::filesystem::copy_file(start, dataFolder / "save.json",
                               std::filesystem::copy_options::overwrite_existing);
    Relaunch();
    LetFourGroupsOpenTheKitchen();
    EnterAndWait();
    TapTip(Living(kTable));
    for (int frame = 0; frame < quitAt; frame++) {
      // The tap is only fed in, and the Frames() below plays it, so that it falls into exactly
      // this frame.
      if (frame == kChooseAt) ASSERT_TRUE(engine::FeedTap(engine::FindControl("card1/btn_select")));
      Frames();
    }
    Relaunch();
    // Repeated after each relaunch, so that the four groups make up the kitchen's stars in the
    // restarted game too.
    LetFourGroupsOpenTheKitchen();
    Enter();
    const bool bought = quitAt > kChooseAt;
    EXPECT_EQ(Living(kTable)->usingIndex(), bought ? 1 : 0);
    // Quitting before the card leaves him all his gold, even if the price was already being
    // counted. There is no state in between.
    EXPECT_EQ(SavedGold(), before - (bought ? PriceOf(kTable) : 0));
    // The four groups together give exactly the stars for the kitchen, so without the table just
    // the table's stars are missing.
    EXPECT_EQ(StaffSaveData::GetExp(), StarsToOpen(kKitchen) - (bought ? 0 : StarsOf(kTable)));
    EXPECT_EQ(House()->curLockRoomId, bought ? kBedroom : kKitchen);
    EXPECT_TRUE(HudShows());
  }
}

TEST_F(Purchase, TappingTipAndCardsRapidlyBuysOnce) {
  LaunchWithGold(5000);
  // The coupons make the advert's card usable at once. A second purchase slipping through would
  // show as a missing coupon.
  GameData::AdCouponIncrease(3);
  const Vec2 tip = TipPoint(Living(kWalls));
  while (!IsChoosing() && ShownGold() > 4000) Tap(tip);
  RunFor(0.6f);
  // The points are taken while the cards are open, because the buttons can no longer be found once
  // the first tap has closed them.
  const Vec2 buttons[] = {*engine::TapPointOf(engine::FindControl("card2/btn_money")),
                          *engine::TapPointOf(engine::FindControl("card3/btn_reward")),
                          *engine::TapPointOf(engine::FindControl("card1/btn_select"))};
  // The first tap hits the second card, so that one must win. The other eleven fall on a closing
  // window and must neither buy again nor reach the play button.
  for (int tap = 0; tap < 12; tap++) Tap(buttons[tap % 3]);
  ASSERT_TRUE(RunUntil(HudShows));
  RunFor(1);

  EXPECT_EQ(Living(kWalls)->GetPurchasedCount(), 1);
  EXPECT_EQ(SavedGold(), 5000 - PriceOf(kWalls) - SecondPriceOf(kWalls));
  EXPECT_EQ(GameData::CurrAdCoupon(), 3);
  EXPECT_EQ(StaffSaveData::GetExp(), StarsOf(kWalls));
  EXPECT_FALSE(Logged("OnClickGamePlay"));
  // One new hold must be enough to hide the HUD. If the purchase had released its own hold twice,
  // the balance would be off and the HUD would stay.
  const HudHold hold = StaffView_MainUI::Instance()->HideMainUI();
  EXPECT_FALSE(HudShows()) << "the HUD must only have been released once";
}

TEST_F(Purchase, TheBrushShowsNearbyAndChangesWhatIsOwned) {
  LaunchWithGold(5000);
  BuyWithFinger(kFloor);
  ASSERT_TRUE(Bubble(Living(kFloor)));
  OpenChoice(Living(kFloor));
  ASSERT_TRUE(TapOn("card2/normal"));
  Choose("btn_close");
  EXPECT_EQ(Living(kFloor)->usingIndex(), 1) << "a preview must end with the choice";

  OpenChoice(Living(kFloor));
  // For an owned floor, going to the second card and back costs no gold and brings no more stars.
  Choose("card2/btn_select");
  OpenChoice(Living(kFloor));
  Choose("card1/btn_select");
  EXPECT_EQ(Living(kFloor)->usingIndex(), 1);
  EXPECT_EQ(SavedGold(), 5000 - PriceOf(kFloor));
  EXPECT_EQ(StaffSaveData::GetExp(), StarsOf(kFloor));

  // The eye hides the bubble of the group he owns, while the one that is still for sale keeps its
  // own.
  ASSERT_TRUE(TapOn("eye"));
  RunFor(0.4f);
  EXPECT_FALSE(Bubble(Living(kFloor)));
  EXPECT_TRUE(Bubble(Living(kWalls)));
  ASSERT_TRUE(TapOn("eye_off"));
  RunFor(0.4f);
  EXPECT_TRUE(Bubble(Living(kFloor)));
  // The product drops the height of the tip, and the sum moves him 4 away along z, too far for the
  // bubble to show.
  PutPlayer(Living(kFloor)->uiTipsPos3D * Vec3(1, 0, 1) + Vec3(0, 0, -4));
  RunFor(0.4f);
  EXPECT_FALSE(Bubble(Living(kFloor)));
}

TEST_F(Purchase, TheAdvertsVariantCostsACouponOrAWholeAdvert) {
  LaunchWithGold(5000);
  OpenChoice(Living(kWalls));
  // An advert that is broken off must give nothing and leave the choice open, so that he can still
  // take another card.
  Adverts().outcome = engine::AdvertOutcome::Cancelled;
  ASSERT_TRUE(TapOn("card3/btn_reward"));
  RunFor(3);
  EXPECT_TRUE(IsChoosing());
  Choose("card1/btn_select");

  // The adverts are still set to be cancelled, so the third variant can only come from the coupon.
  GameData::AdCouponIncrease(1);
  StepTo(Living(kWalls));
  OpenChoice(Living(kWalls));
  Choose("card3/btn_reward");
  EXPECT_EQ(GameData::CurrAdCoupon(), 0);
  EXPECT_EQ(Living(kWalls)->usingIndex(), 3);
  OpenChoice(Living(kWalls));
  EXPECT_FALSE(engine::FindControl("card3/btn_reward"));
}

TEST_F(Purchase, WithoutHotelModeOnlyTheVariantIsPaid) {
  // He has just the variant's price. If the group's price were charged as well, he could not
  // afford the card.
  PrepareSave(SecondPriceOf(kWalls));
  ABTestSetting::IsHotelMode = false;
  EnterAndWait();
  OpenChoice(Living(kWalls));
  // Nothing has been paid yet in this mode, so a tap on the background may close the choice.
  Choose("bg");
  EXPECT_EQ(SavedGold(), SecondPriceOf(kWalls));
  OpenChoice(Living(kWalls));
  Choose("card2/btn_money");
  EXPECT_EQ(SavedGold(), 0);
  EXPECT_EQ(Living(kWalls)->usingIndex(), 2);
}

TEST_F(Purchase, ARefusalKeepsClearOfTheTip) {
  EnterAndWait();
  PutPlayer(Flat(Living(kFloor)->uiTipsPos3D) - kForward * 0.5f);
  RunFor(1);
  TapTip(Living(kFloor));
  const Ref<View_ToolTipUI> refusal = UI::getView<View_ToolTipUI>();
  // The message may move while it is shown, so its distance from the tip is measured four times,
  // 0.3 s apart.
  for (int look = 0; look < 4; look++) {
    const float height = engine::LocalToScreen(refusal->txt_Tooltip->Object())->y;
    EXPECT_GT(std::abs(height - TipPoint(Living(kFloor)).y), 110);
    RunFor(0.3f);
  }
}

TEST_F(Purchase, AnArrowAtTheEdgePointsToWhatIsOffTheScreen) {
  EnterAndWait();
  EXPECT_FALSE(Arrow());
  // The step to the right pushes the tip out of the picture on the left.
  PutPlayer(PlayerAt() + Vec3(8, 0, -3));
  RunFor(2);
  ASSERT_TRUE(Arrow());
  const Vec2 place = *engine::ScreenPositionOf(Arrow());
  EXPECT_NEAR(place.x, 24, 1);
  // The arrow's tip is opposite to its Up(), so a strongly negative x means that it points left.
  // The icon on it must stay upright whatever the arrow's turn.
  EXPECT_LT((-Arrow()->Up()).x, -0.6f);
  EXPECT_NEAR(Arrow()->FindContaining("IconShopCart")->Up().y, 1, 1e-3f);
}

}  // namespace

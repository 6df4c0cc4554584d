// Special orders, from the letter to the pay.
#include "level/dinosaur_park/park_test.h"

#include "engine/animation/animator.h"
#include "engine/assets/content.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/texture.h"
#include "engine/host/desktop_adverts.h"
#include "engine/interface/image.h"
#include "engine/physics/collider.h"
#include "framework/tessel/format.h"
#include "level/level_goods.h"
#include "level/roles/back_carrier_manager.h"
#include "support/frame_budget.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr float kHighestThrow = 3.5f;  // how high a stack may fly when a dinosaur hits the player

// The parameter is the park's number. Each park gets its own run of the whole round, with a fresh
// fixture, so a failure names its park.
class EveryPark : public Park, public testing::WithParamInterface<int> {};

TEST_P(EveryPark, IsPlayedFromTheMailboxToTheResultAndPaysOnce) {
  const int park = GetParam();
  // Park 1 is the one played without companions. Odd parks claim the tripled pay and even ones
  // decline it, so both exits are covered: park 3 claims with companions, park 4 declines with
  // them.
  const bool alone = park == 1, claims = park % 2 == 1;
  const std::string name = Concat("park", park, "_");
  Prepare(park, alone ? Party::Alone : Party::Everybody);
  OpenTheLetter();
  if (PicturesAreKept()) ASSERT_TRUE(RunUntil([] { return Panel().mission_icon->Object()->IsActive(); }, 60));
  KeepPicture(name + "letter");
  const 活动关卡表_Entity& order = SpecLevelHandle::activityLevelConfigData();
  // Both balances are read before the order starts, because the checks at the end compare against
  // them plus what was earned.
  const uint64_t gold = GameData::CurrGold(), coins = StaffSaveData::CurrCoins();
  GameTest::s_isPlayAuto = !alone;
  ASSERT_TRUE(TapOn("start"));
  // Once the order is starting, the panel must refuse to close while the park loads behind it.
  EXPECT_FALSE(TapOn(Panel().close_Button));
  ASSERT_TRUE(RunUntil([] { return PlayManager::instance && GameManager::gameStart(); }, kMaxLoadSeconds));

  int wages = 0;
  {
    // The block limits the budget's lifetime to the play itself, so the loading before it and the
    // result screens after it are not covered.
    const FrameBudget budget;
    Arrive(alone ? "tips" : "");
    // When alone, nobody has walked yet and the clock has not begun, so the full time must still
    // be shown.
    if (alone) EXPECT_EQ(Hud().txt_specLevelCountDown->GetText(), TimeAfter(0));
    KeepPicture(name + "start");
    const auto& gifts = Hud().specLevelTs->NeedChild("Special_level_reawrds")->Children();
    const auto x = [](const SceneObject* gift) { return gift->Position().x; };
    // The search looks for a neighbouring pair whose left x is not smaller than the right one.
    // Positions 1, 3, 3 would stop at the second pair; only strictly rising positions reach the
    // end.
    EXPECT_EQ(std::ranges::adjacent_find(gifts, std::greater_equal(), x), gifts.end())
        << "each gift must come later than the one before";
    if (alone) TakeTheStick();
    ASSERT_TRUE(MowUntil([] { return Step().progress > 0.5f; })) << Where();
    KeepPicture(name + "half");
    ASSERT_TRUE(MowUntil([] { return Hud().btn_quickFinish->IsActive(); })) << Where();
    // Read before the finish is tapped, to be compared 1.5 seconds after the result opens. A clock
    // still running would be off by far more than the tolerance of 0.1.
    const float left = Clock()._timeCD;
    // The result may open by itself before the tap lands, so it is checked first, and the tap is
    // repeated until one of the two succeeds.
    ASSERT_TRUE(WorkUntil([&] { return Finished() || TapOn("btn_quickFinish"); }, 10));
    ASSERT_TRUE(WorkUntil([] { return Finished() != nullptr; }, 10));
    RunFor(1.5f);
    EXPECT_NEAR(Clock()._timeCD, left, 0.1f) << "the last gift must stop the clock";
    // Taken while the park is still loaded, since the pay is checked only after the game has gone
    // back to the main scene.
    wages = GoldManager::instance->levelGetGold;
  }
  KeepPicture(name + "result");
  const View_GoldAndDiamondUI& bar = *View_GoldAndDiamondUI::Instance();
  for (SceneObject* counter : {bar.coins_Obj, bar.adCoupon_Obj})
    EXPECT_EQ(engine::ScreenPositionOf(counter)->y, engine::ScreenPositionOf(bar.gold_Obj)->y)
        << "the counters must not cover the title";
  EXPECT_FALSE(Sounds("角色欢呼")) << "the park's own music must go on instead";
  EXPECT_GT(wages, 0);
  // With gifts won there is nothing to try again, so the retry button must not respond.
  EXPECT_FALSE(TapOn("btn_retry"));
  // The second tap must not pay again; the exact balances checked below would reveal a double
  // payment.
  ASSERT_TRUE(TapTwice(claims ? "reward" : "no_thanks"));
  ASSERT_TRUE(RunUntil([] { return StaffView_MainUI::Instance() && Panel().objFinish->IsActive(); },
                       kMaxLoadSeconds));

  // Claiming triples only the gold: wages of 40 become 120 when claimed and stay 40 when declined.
  // The gifts below are the same either way.
  const int paid = wages * (claims ? 3 : 1);
  EXPECT_EQ(GameData::CurrGold(), gold + paid);
  EXPECT_EQ(StaffSaveData::CurrCoins(), coins + order.gift_1_num);
  EXPECT_EQ(ItemDataSystem::GetStackCount(order.gift_2), 1);
  EXPECT_EQ(ItemDataSystem::GetStackCount(order.gift_3), 1);
  // The row is read slot by slot as gold, coins and the two items. Shown puts a space after each
  // slot, hence the one at the end.
  EXPECT_EQ(Shown(Panel().mission_reward),
            Concat("X", Format::numToKMB(paid), " X", order.gift_1_num, " X1 X1 "));
  EXPECT_EQ(StaffSaveData::SpecialOrderLevel(), park + 1);
  ASSERT_TRUE(RunUntil([&] { return TapOn(Panel().close_Button); }));

  // An ordinary day is started next, to prove that the order leaves nothing behind: the saved day
  // and its own first step are back, with no dinosaurs and no gift bar.
  ASSERT_TRUE(RunUntil([&] { return TapOn("btnPlay"); }));
  ASSERT_TRUE(RunUntil([] { return PlayManager::instance && GameManager::gameStart(); }, kMaxLoadSeconds));
  Frames(5);
  EXPECT_EQ(GameData::CurrLevel(), kDay);
  EXPECT_EQ(EnumName(Level().currentStepType), NewConfig::data_Level().Level.At(kDay).step);
  EXPECT_FALSE(Step().Get<DinosaurHandle>());
  EXPECT_FALSE(Hud().specLevelTs->IsActive());
}
// The upper end is excluded, so this runs parks 1 to 5.
INSTANTIATE_TEST_SUITE_P(Parks, EveryPark, testing::Range(1, 6));

// Lays a stack on top of each low enough solid in the park and checks that a player standing in
// front of it can still collect the stack.
TEST_F(Park, AStackIsFetchedFromWhateverItFellOn) {
  for (int park = 2; park <= 5; ++park) {
    Relaunch();
    Begin(park);
    // Without the herd nobody hits the player, so stacks and player stay where the test puts them.
    for (const Ref<Dinosaur> dinosaur : Herd()) dinosaur->Object()->SetActive(false);
    TakeTheStick();
    Player().capacity = INT16_MAX;  // so that the player never has to empty the load into the can
    const SceneObject* clearing = engine::FindInScene("clearings");
    ASSERT_TRUE(clearing);
    for (const Collider* solid : clearing->GetAllInChildren<Collider>()) {
      const Bounds bounds = solid->WorldBounds();
      // A stack cannot come to rest on anything taller than the highest throw: a top at 4 is
      // skipped, one at 3.5 is still tried.
      if (bounds.max.y > kHighestThrow) continue;
      ASSERT_TRUE(MowUntil([] { return !Step().WaitCollectedItems.empty(); }));
      const Ref<SceneObject> stack = Step().WaitCollectedItems.back();
      // Stands the player 0.4 in front of the solid's near face. A solid 2 deep puts the player
      // 1.4 from its centre.
      PutPlayer(Flat(bounds.Centre()) - kForward * (bounds.Size().z / 2 + 0.4f));
      stack->SetPosition({bounds.Centre().x, bounds.max.y + 0.1f, bounds.Centre().z});
      // A collected stack leaves the waiting list, so a count of zero means that it was fetched.
      EXPECT_TRUE(MowUntil([&] { return std::ranges::count(Step().WaitCollectedItems, stack) == 0; }))
          << "park " << park << ", " << bounds.max.y;
    }
  }
}

TEST_F(Park, ASingleCanWillDo) {
  const std::string park = "Assets/Game/ArtAsset/房间_关卡/Garden/特殊关卡/dino_1.asset";
  std::string text = engine::ReadContent(park).value();
  // The new key goes right before an existing one and brings its own comma, which keeps the text
  // valid.
  text.insert(text.find("\"list_savePos"), R"("collectGabageNum": 0, )");
  while (text.find("特殊关卡垃圾桶") != text.npos) {
    // Cuts from the line break before the entry up to the one after it, so one break goes with the
    // line and its neighbours stay apart. The search starts afresh each round because positions
    // shift.
    const size_t line = text.rfind('\n', text.find("特殊关卡垃圾桶"));
    text.erase(line, text.find('\n', line + 1) - line);
  }
  // Must come before Begin, which loads the park from this content.
  engine::SetContent(park, text);
  GameTest::s_isPlayAuto = true;
  Begin();
  KeepOnly("");
  const BackCarrierManager& carrier = *Player().Need<BackCarrierManager>();
  ASSERT_TRUE(MowUntil([&] { return carrier.IsFull(); }));
  PutPlayer({0, 0, 8});
  EXPECT_TRUE(WorkUntil([&] { return !carrier.IsFull(); }, 10)) << Where();
}

TEST_F(Park, TheWaitIsSkippedByACouponOrByAnAdvertThatIsWatchedToItsEnd) {
  for (const bool byCoupon : {false, true}) {
    Relaunch();
    Prepare(1, Party::Alone);
    SpecLevelHandle::SaveLastOrderTime(100);
    // Coupons decide the way in: with two in hand the start button spends one, with none added it
    // plays an advert.
    OpenTheLetter(byCoupon ? 2 : 0);
    if (byCoupon) {
      KeepPicture("order_coupon");
    } else {
      // An advert that is broken off must not open the park. The same button is then tapped again
      // with an advert watched to its end.
      Adverts().outcome = engine::AdvertOutcome::Cancelled;
      ASSERT_TRUE(TapOn("start"));
      RunFor(4);
      EXPECT_FALSE(*SpecLevelHandle::s_canEnter);
      Adverts().outcome = engine::AdvertOutcome::Earned;
    }
    const uint64_t coupons = GameData::CurrAdCoupon();
    ASSERT_TRUE(TapOn("start"));
    Arrive();
    // The flag counts as 1 or 0 here, so the coupon way costs exactly one coupon and the advert
    // way none.
    EXPECT_EQ(GameData::CurrAdCoupon(), coupons - byCoupon);
    EXPECT_GE(SpecLevelHandle::SecondsSinceLastOrder(), 100) << "only the end of an order may start the wait";
  }
}

TEST_F(Park, MoreTimeIsBoughtAndLaterDeclinedWithOneGift) {
  Begin();
  EXPECT_EQ(Hud().txt_specLevelCountDown->GetText(), TimeAfter(1));
  const Color calm = Hud().txt_specLevelCountDown->Colour();
  // The dinosaur must already be walking, or its standing still during the time-out would prove
  // nothing.
  ASSERT_TRUE(RunUntil([] { return First("三角龙").aiCom->_animator->IsInState("walk"); }));
  RunOutOfTime();
  EXPECT_NE(Hud().txt_specLevelCountDown->Colour(), calm);
  EXPECT_EQ(Shown(TimeOut()->rewardContainerTs), "X12 X1 X1 ");
  EXPECT_EQ(TimeOut()->txt_addSecond->GetText(), "延长 1 分钟， 赢得所有特殊奖励！");
  KeepPicture("time_out");
  const Vec3 player = Player().Object()->Position(), dinosaur = First("三角龙").Object()->Position();
  // Holding the key for a second must move neither the player nor the dinosaur while the offer is
  // open.
  Walk("w", 1);
  EXPECT_LT(Distance(Player().Object()->Position(), player), 0.02f);
  EXPECT_LT(Distance(First("三角龙").Object()->Position(), dinosaur), 0.02f);

  ASSERT_TRUE(TapOn("more_time"));
  ASSERT_TRUE(RunUntil([] { return Clock()._timeCD > 0; }));
  EXPECT_NEAR(Clock()._timeCD, 60, 0.1f);
  Frames(3);
  EXPECT_EQ(Hud().txt_specLevelCountDown->Colour(), calm);
  Walk("w", 0.5f);
  EXPECT_GT(Distance(Player().Object()->Position(), player), 1);

  KeepOnly("");
  const Ref<StickBot> stick = TakeTheStick();
  ASSERT_TRUE(MowUntil([] { return Step().progress >= 0.3f; })) << Where();
  EXPECT_TRUE(RunUntil([] { return Sounds("房主任务完成") > 0; }, 1)) << "the first gift must be heard";
  // Started so that its looping sound is playing when time runs out; the loop must last through
  // the offer and end with the result.
  SkillBuffManager::Instance()->Using(ESkillBuffType::属性提升);
  RunOutOfTime();
  EXPECT_TRUE(Sounds("属性提升循环"));
  // The coins are already won by now, so the offer lists only the gold still to be earned and the
  // two remaining gifts.
  EXPECT_EQ(Shown(TimeOut()->rewardContainerTs),
            Concat("X", Format::numToKMB(GoldManager::instance->levelLeftGold()), " X1 X1 "));
  const uint64_t coins = StaffSaveData::CurrCoins();
  ASSERT_TRUE(TapOn("no_thanks"));
  ASSERT_TRUE(RunUntil([] { return Finished() != nullptr; }));
  EXPECT_FALSE(Sounds("属性提升循环"));
  EXPECT_EQ(Shown(Finished()->rewardContainerTs), "X12 - - ");
  EXPECT_FALSE(Finished()->btn_retry->IsActive());
  EXPECT_TRUE(Level().cameraNode->Vcam_Result->IsActive())
      << "with a gift, the result must be shown by its own camera";
  // The coins are saved as soon as the result opens, without waiting for the player to leave it.
  EXPECT_EQ(StaffSaveData::CurrCoins(), coins + 12);
  EXPECT_EQ(ItemDataSystem::GetStackCount(2001), 0);

  // The player quits while the result is still open.
  Relaunch();
  SceneCommon::Init();
  EXPECT_EQ(StaffSaveData::CurrCoins(), coins + 12);
  EXPECT_EQ(StaffSaveData::SpecialOrderLevel(), 2);
  EXPECT_LT(SpecLevelHandle::SecondsSinceLastOrder(), 3600) << "the wait must have begun";
}

TEST_F(Park, NobodyIsAskedForMoreTimeOnceAllIsWon) {
  for (const bool isOver : {false, true}) {
    SCOPED_TRACE(isOver);
    Begin();
    RunOutOfTime();
    Step().throwGarbageNum = 2 * LevelGoods();  // as when the last stacks land in the can
    // Both rounds must close the offer, but only an unfinished step lets the player walk again;
    // after Success the player stays put.
    if (isOver) Step().Success();
    RunFor(0.5f);
    EXPECT_FALSE(TimeOut());
    const Vec3 player = Player().Object()->Position();
    Walk("w", 0.5f);
    EXPECT_EQ(Distance(Player().Object()->Position(), player) > 0.5f, !isOver);
    Relaunch();
  }
}

TEST_F(Park, WithoutAGiftTheOrderIsTriedAgainAndItsGoldTakenBack) {
  Prepare(2, Party::Alone);
  OpenTheLetter();
  ASSERT_TRUE(TapOn("start"));
  Arrive();
  Walk("w", 0.1f);
  const uint64_t gold = GameData::CurrGold();
  // Stands in for gold earned in the park, so that the amount paid and taken back is known.
  GoldManager::instance->levelGetGold = 40;
  RunOutOfTime();
  ASSERT_TRUE(TapOn("no_thanks"));
  RunFor(2);  // until the result view has appeared
  KeepPicture("result_retry");
  const Vec3 face = Player().Object()->Position() + kUp * 1.15f;
  EXPECT_GT(engine::Camera::Main()->WorldToScreen(face).y, engine::Screen::Height() * 0.45f)
      << "the sheet covers the player";
  EXPECT_EQ(GameData::CurrGold(), gold + 40);
  // The gold was paid when the result opened and must be taken back once, even though the button
  // is tapped twice.
  ASSERT_TRUE(TapTwice("btn_retry"));
  Arrive();
  EXPECT_EQ(GameData::CurrGold(), gold);
  EXPECT_EQ(SpecLevelHandle::s_specLevelNo(), 5002);
  EXPECT_EQ(StaffSaveData::SpecialOrderLevel(), 2);
  Walk("w", 0.2f);
  EXPECT_EQ(Hud().txt_specLevelCountDown->GetText(), TimeAfter(1));

  // Goes home through the settings while the last second runs out.
  ASSERT_TRUE(TapOn("gear"));
  RunFor(0.4f);
  // Leaves so little time that the clock would run out during the trip home, where no offer may
  // appear any more.
  Clock()._timeCD = 0.3f;
  ASSERT_TRUE(TapOn("Panel_Setting/home"));
  EXPECT_FALSE(Hud().Panel_Setting->IsActive()) << "the settings would stay open above the curtain";
  ASSERT_TRUE(RunUntil([] { return StaffView_MainUI::Instance() != nullptr; }, kMaxLoadSeconds));
  EXPECT_FALSE(TimeOut());
  EXPECT_FALSE(Panel().Object()->IsActive());
  // An order abandoned through the settings must not begin a new wait.
  EXPECT_GE(SpecLevelHandle::SecondsSinceLastOrder(), Panel().Config().order_cd);
}

TEST_F(Park, WithoutAnyRewardNoTriplingIsOffered) {
  Begin();
  RunOutOfTime();
  ASSERT_TRUE(TapOn("no_thanks"));
  RunFor(2);
  KeepPicture("result_nothing");
  // With neither gold nor gifts there is nothing to triple, so declining is the only way out.
  EXPECT_FALSE(TapOn("reward"));
  EXPECT_TRUE(TapOn("no_thanks"));
}

}  // namespace

/*
 * Plays through the life of the props and the tool cart: a prop appears, the player steps on it,
 * an offer opens, and a tap accepts it for free or for an advert, after which its effect runs out.
 * The tests share the manager's single instance, the HUD and the tables. The tables are changed
 * before the level begins, and the manager gets its HUD, parent object and offer view after that.
 * Props come by themselves in tests that call UpdateData; elsewhere they are dropped by hand.
 */
#include "level/props/prop_buff_manager.h"

#include "engine/host/screen.h"
#include "engine/interface/image.h"
#include "engine/physics/collider.h"
#include "framework/tessel/res.h"
#include "level/plot/src_level_node.h"
#include "level/props/side_button_item.h"
#include "level/props/tool_cart_prop.h"
#include "level/props/view_props_ui.h"
#include "level/roles/cart_tools_logic.h"
#include "level/temp_game_data.h"
#include "support/hud_test.h"
#include "support/late_host.h"
#include "support/tables.h"

using enum EItemsType;
using engine::AdvertOutcome;

namespace {

// No level wires the props up, so the test does.
class PropsTest : public HudTest {
 protected:
  PropsTest() { engine::Screen::SetSize(405, 720); }

  void BeginWithProps() {
    SetTableRows("随机道具表",
                 "3,全体暴走,通用,全体加速,跑得更快,0,0,0,0,1,0,0,0,3,,3\n"
                 "2,吸铁石,\"抛光,割草_草坪\",吸铁石,碎块自动飞进背包,0,0,0,0,1,0,0,0,3,,1\n"
                 "1,无限容量,通用,,,0,1,50,0,1,0,0,0,3,,2\n"
                 "7,超级工具,抛光,,,0,0,0,0,1,0,0,0,3,,0\n"
                 "4,金钱袋子,,一袋钞票,,50,1,0,0,1,0,0,0,0,,4\n"
                 "5,钻石袋子,,,,3.9,1,0,0,1,0,0,0,0,,5\n"
                 "6,工具车,,工具车,,0,0,0,0,1,0,0,0,60,,6\n"
                 "2000,电池,,电池,,\"30,50\",1,0,0,1,0,0,0,0,,7\n");
    // These edits cut the shipped times to a few seconds, for example 60 to 3 and 20 to 4. The
    // waits in the tests are chosen to fall just before and just after them.
    EditTable("通用表", "item_cd,60", "item_cd,3");
    EditTable("通用表", "item_cd_b,45", "item_cd_b,1");
    EditTable("通用表", "item_countdown_red,5", "item_countdown_red,1");
    EditTable("通用表", "item_initial_time,20", "item_initial_time,4");
    EditTable("通用表", "truck_initial_time,30", "truck_initial_time,3");
    Begin(1);
    WireUp();
  }
  // Has to be repeated after each return to a level. A failed ASSERT leaves just this function, so
  // the caller would go on.
  void WireUp() {
    bool loaded = false;
    Res::loadAddressableRes("props", [&] { loaded = true; });
    ASSERT_TRUE(RunUntil([&] { return loaded; }, kMaxLoadSeconds));
    Props().gameUI = &Hud();
    Props().propsParent = SceneObject::Create("props");
    Props().view_PropsUI = UI::addView(View_PropsUI::kPath, UI::Layer::top)->Get<View_PropsUI>();
  }

  // The cart has no mower, so it is tried in a level without work.
  void BeginWithCart() {
    EditTable("新关卡表", "1,割草_草坪", "1,吸灰尘");
    BeginWithProps();
    Props().UpdateData();
    Props().Clear();  // no prop may appear before the cart
  }

  // Spawning takes some time to load, so this waits until the parent has one child more. The new
  // child comes last, which makes its index the earlier count.
  SceneObject* Drop(EItemsType kind) {
    const int before = Props().propsParent->ChildCount();
    Props().SpawnProp(PropKinds::IdOf(kind), false);
    EXPECT_TRUE(RunUntil([&] { return Props().propsParent->ChildCount() > before; }, kMaxLoadSeconds));
    return Props().propsParent->Child(before);
  }

  // Puts the player on the spot and tells whether the offer opened within a second. The extra half
  // second runs in either case.
  [[nodiscard]] bool StepOn(const SceneObject* place) {
    Player().Object()->SetPosition(Flat(place->Position()));
    const bool isOffered = RunUntil([] { return Offer().Object()->IsActive(); }, 1);
    RunFor(0.5f);
    return isOffered;
  }

  static PropBuffManager& Props() { return *PropBuffManager::Instance(); }
  static View_PropsUI& Offer() { return *Props().view_PropsUI; }
  static SceneObject* CartButton() { return Hud().SideButtonItems[4]->Object(); }
};

TEST_F(PropsTest, TheCycleGoesRoundInOrderAndWaitsLongerAfterARefusal) {
  BeginWithProps();
  Props().UpdateData();
  RunFor(0.5f);
  // The rows are listed as 3, 2, 1, but the cycle starts with 2.
  EXPECT_TRUE(Logged("生成道具: 2"));
  std::vector<int> turns;
  for (int turn = 0; turn < 3; ++turn) {
    // The turns change every second, and the first half second shifts each sample to the middle of
    // a turn.
    RunFor(1);
    turns.push_back(Props().random_PropID);
  }
  EXPECT_THAT(turns, ElementsAre(3, 2, 3)) << "prop 1 unlocks today, but only after half of the work";
  EXPECT_TRUE(Hud().SideButtonItems[Hud().GetSideIndex(2)]->Object()->IsActive());
  EXPECT_FALSE(Hud().SideButtonItems[Hud().GetSideIndex(1)]->Object()->IsActive());
  KeepPicture("cycle");

  // The flag stands for a refused offer. The next turn then comes between 2.8 and 3.3 seconds
  // later instead of after one.
  WriteTempGameData::TempGameData().CancelPropsUI = true;
  RunFor(2.8f);
  EXPECT_EQ(Props().random_PropID, 3);
  RunFor(0.5f);
  EXPECT_EQ(Props().random_PropID, 2);
}

TEST_F(PropsTest, AnOldPropCostsAnAdvertAndThenCountsDown) {
  BeginWithProps();
  const Ref<SceneObject> magnet = Drop(吸铁石);
  // A prop lands between about 1 and 3 units from the player.
  EXPECT_NEAR(Distance(magnet->Position(), Flat(Player().Object()->Position())), 2, 1.01f);
  ASSERT_TRUE(StepOn(magnet));
  EXPECT_FALSE(Offer().hideView2->IsActive());
  // A cancelled advert gives nothing and leaves the offer open, now with hideView2 showing, so
  // that the player can try again.
  Adverts().outcome = AdvertOutcome::Cancelled;
  ASSERT_TRUE(TapOn("accept/advert"));
  RunFor(5);
  EXPECT_FALSE(Props().IsPropUsing());
  EXPECT_TRUE(Offer().hideView2->IsActive());
  KeepPicture("offer");

  Adverts().outcome = AdvertOutcome::Earned;
  ASSERT_TRUE(TapTwice("accept/advert"));
  ASSERT_TRUE(RunUntil([] { return Props().GetPropBool(吸铁石); }));
  EXPECT_TRUE(GameManager::playerCanTouch());
  const SceneObject* timer = Hud().PropTimeShow->FindChild("吸铁石");
  RunFor(1.8f);
  EXPECT_EQ(timer->NeedInChildren<engine::Text>()->GetText(), "02");
  KeepPicture("timer");
  // This makes 1.8 + 2.6 = 4.4 seconds with the prop still working; at 4.9 it must have ended and
  // hidden its timer.
  RunFor(2.6f);
  EXPECT_TRUE(Props().GetPropBool(吸铁石));
  RunFor(0.5f);
  EXPECT_FALSE(Props().IsPropUsing() || timer->IsActive());
}

TEST_F(PropsTest, APropWhoseAdvertEndedAtHomeIsFreeNextTime) {
  BeginWithProps();
  ASSERT_TRUE(StepOn(Drop(吸铁石)));
  // The game stops waiting for an advert after ten seconds.
  engine::Host::SetApplication(std::make_unique<LateHost>(14));
  ASSERT_TRUE(TapOn("accept/advert"));
  // After 11 seconds the game has given up waiting, but the advert ends at 14, during the ten
  // seconds spent at home.
  RunFor(11);
  // The test added this view itself, so it also takes it away before leaving.
  UI::destroyView<View_PropsUI>();
  Hud().CloseGame();
  ASSERT_TRUE(ComeHome());
  RunFor(10);

  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(PassGreeting());
  WireUp();
  engine::Host::SetApplication(std::make_unique<LateHost>(1));
  // The late advert earns one free use. The second round has to cost an advert again, which shows
  // that the credit was spent.
  for (const char* price : {"free", "advert"}) {
    ASSERT_TRUE(StepOn(Drop(吸铁石)));
    ASSERT_TRUE(TapOn(Concat("accept/", price)));
    ASSERT_TRUE(RunUntil([] { return Props().GetPropBool(吸铁石); }));
    ASSERT_TRUE(RunUntil([] { return !Props().IsPropUsing(); }));
  }
}

TEST_F(PropsTest, ABagIsFreeOnItsFirstDayAndPaysWhatItsOfferShowsOnce) {
  BeginWithProps();
  for (const EItemsType bag : {金钱袋子, 钻石袋子}) {
    const Ref<SceneObject> prop = Drop(bag);
    ASSERT_TRUE(StepOn(prop));
    ASSERT_TRUE(TapTwice("accept/free"));
    EXPECT_FALSE(prop->IsActive() || Props().IsPropUsing());
  }
  RunFor(3);
  // The 50 in the bag's row comes out as half of the pay. A second payment for the double tap
  // would show here as the whole pay.
  EXPECT_EQ(Offer().money_Text->GetText(), Concat(Pay() / 2));
  EXPECT_EQ(GameData::CurrGold(), Pay() / 2);
  Finish(0);
  // The row says 3.9 and the fraction is dropped. Paying twice would give more than 3.
  EXPECT_EQ(GameData::CurrDiamond(), 3);
}

TEST_F(PropsTest, APropLandsOnFreeFloorOfTheRoomOrInsideItsDoorAndExpires) {
  BeginWithProps();
  const Vec3 here = Flat(Player().Object()->Position());
  auto* room = SceneObject::Create("room")->Add<Src_LevelNode>();
  room->roomCenterPos = here;
  room->halfRoomWidth = 2;
  room->halfRoomLength = 9;
  room->doorObj = SceneObject::Create("door");
  room->doorObj->SetPosition({20, 1, 0});
  Level().levelLogic = {room};
  Spawn(R"({"name": "旧家具", "components": [{"type": "BoxCollider", "size": [9, 1, 4], "trigger": true}]})")
      ->SetPosition(here + kForward);
  for (int i = 0; i < 2; ++i) {
    const Vec3 spot = Drop(全体暴走)->Position() - here;
    // The furniture is 4 deep and centred one unit ahead, so it covers z from -1 to 3 and leaves
    // the floor behind the player. Sideways the half width of 2 is reduced to 1, which keeps the
    // prop off the walls.
    EXPECT_TRUE(spot.z < -1 && std::abs(spot.x) <= 1.001f) << Concat(spot);
    Props().HidePropObj("全体暴走");
  }

  // The room is moved away from the player, so the prop now lands 3 units inside the door, on the
  // floor.
  room->roomCenterPos = {20, 0, 9};
  const Ref<SceneObject> prop = Drop(全体暴走);
  EXPECT_EQ(prop->Position(), Vec3(20, 0, 3));
  // Props lie for 4 seconds here, the value set for item_initial_time.
  RunFor(3.9f);
  EXPECT_TRUE(prop->IsActive());
  RunFor(0.7f);
  EXPECT_FALSE(prop->IsActive());
}

TEST_F(PropsTest, TheCartWaitsOnlyWhileThePlayerPlaysAndItsLeavingStartsTheCycle) {
  BeginWithCart();
  Props().cart->InitToolCart(0);
  // Four seconds are longer than the cart's waiting time of 3, so a clock that ran before the
  // first step would show.
  RunFor(4);
  EXPECT_FALSE(Props().cart->cartTimerObj->IsActive()) << "the player hasn't moved yet";
  Walk("w", 0.1f);
  ASSERT_TRUE(StepOn(Props().cart->cartTriggerObj));
  RunFor(4);
  EXPECT_TRUE(CartButton()->IsActive()) << "its time must not run behind the offer";
  ASSERT_TRUE(TapOn("decline"));
  Walk("w", 0.8f);
  KeepPicture("cart_waits");
  ASSERT_TRUE(RunUntil([] { return !Props().cart->cartTriggerObj->Need<Collider>()->IsEnabled(); }, 3));
  // The cart can no longer be entered but is still in sight, as it leaves before it is hidden.
  EXPECT_TRUE(Props().cart->cartTriggerObj->IsActive() && !CartButton()->IsActive());

  // Gives the cycle a prop to choose once the cart is gone.
  Props().weightDic[3] = 1;
  ASSERT_TRUE(RunUntil([] { return !Props().cart->toolCartObj->IsActive(); }, 2));
  EXPECT_EQ(Props().random_PropID, 3);
}

TEST_F(PropsTest, TheCartIsRiddenUntilItsBatteryAndOneSpareAreFlat) {
  BeginWithCart();
  Walk("w", 0.1f);
  Props().cart->TriggerOpenCam();
  EXPECT_FALSE(GameManager::playerCanTouch());
  RunFor(2.5f);
  KeepPicture("cart_comes");
  ASSERT_TRUE(RunUntil([] { return GameManager::playerCanTouch(); }, 2));
  RunFor(0.5f);
  const Vec3 parked = Props().cart->toolCartObj->Position();
  ASSERT_TRUE(TapTwice("props/5"));
  ASSERT_TRUE(RunUntil([] { return Player().roleModel == ERoleModelType::ToolCart; }));
  EXPECT_LT(Distance(Player().Object()->Position(), parked), 0.2f);
  ASSERT_TRUE(RunUntil([] { return GameManager::playerCanTouch(); }, 1));
  Walk("a", 1);
  EXPECT_NEAR(Player().carTotalTime, 1, 0.1f);
  EXPECT_GT(Distance(Props().cart->toolCartObj->Position(), parked), 1);
  KeepPicture("cart_ridden");

  // The ride's clock is set by hand to skip most of its 60 seconds. At 41.9 no spare battery is
  // offered yet; at 49 one appears.
  Player().carTotalTime = 41.9f;
  Frames(2);
  EXPECT_FALSE(CartButton()->IsActive());
  Player().carTotalTime = 49;
  ASSERT_TRUE(RunUntil([] { return Props().propsParent->ChildCount() == 1; }, kMaxLoadSeconds));
  RunFor(0.5f);
  EXPECT_TRUE(Hud().RedBattery->Object()->IsActive() && !Hud().YellowBattery->Object()->IsActive());
  KeepPicture("cart_low");
  ASSERT_TRUE(TapTwice("props/5"));
  // The battery takes off 30, so 49 becomes 19. The exact match also shows that the clock stood
  // still while the player did.
  EXPECT_FLOAT_EQ(Player().carTotalTime, 19);
  EXPECT_TRUE(Hud().YellowBattery->Object()->IsActive());
  Player().carTotalTime = 59;
  Frames(2);
  EXPECT_FALSE(CartButton()->IsActive()) << "a ride has only one spare battery";

  Player().carTotalTime = 60;
  RunFor(2);
  EXPECT_EQ(Player().roleModel, ERoleModelType::Role);
  EXPECT_TRUE(GameManager::playerCanTouch() && Player().roleToolsLogic->RoleModel->IsActive());
  EXPECT_FALSE(Props().GetPropBool(工具车));
  EXPECT_FALSE(Props().cart->toolCartObj->IsActive());
  EXPECT_FALSE(Hud().BatteryRootObj->IsActive());
}

TEST_F(PropsTest, TheCartShowsTheToolOfTheStep) {
  using enum EnumGameStepType;
  BeginWithCart();
  Props().cart->CreateToolCart(true);
  auto* cart = Props().cart->toolCartObj->GetInChildren<CartToolsLogic>();
  const std::pair<EnumGameStepType, const SceneObject*> tools[] = {
      {铲地板, cart->mopObj},    {吸垃圾, cart->vacuumPortObj},   {铺地板, cart->tillingObj},
      {抛光, cart->scrubberObj}, {倒水泥, cart->bucketObj},       {放家具, cart->transportObj},
      {砸家具, cart->hammerObj}, {清洁泳池, cart->poolCleanerObj}};
  for (const auto& [step, wanted] : tools) {
    Level().currentStepType = step;
    cart->InitToolCart();
    // Every tool is checked after each step, so one left over from the step before would be
    // noticed.
    for (const auto& [other, tool] : tools) EXPECT_EQ(tool->IsActive(), tool == wanted) << EnumName(step);
  }
}

}  // namespace

#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/texture.h"
#include "engine/host/desktop_adverts.h"
#include "engine/host/screen.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/physics/collider.h"
#include "framework/tessel/format.h"
#include "level/dinosaur_park/dinosaur.h"
#include "level/dinosaur_park/player_hit.h"
#include "level/dinosaur_park/spec_level_behaviour.h"
#include "level/dinosaur_park/spec_level_views.h"
#include "level/layer_manager.h"
#include "level/roles/back_carrier_manager.h"
#include "level/skills/skill_buff_manager.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"
#include "staff/views/staff_ui_special_order_button.h"
#include "staff/views/staff_ui_special_order_panel.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "support/day_test.h"
#include "support/frame_budget.h"
#include "views/staff_ui_achieve_task_reward_node.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr int kDay = 18;               // not a day of mowing
constexpr float kHighestThrow = 3.5f;  // of a stack that a dinosaur knocks off his back
constexpr float kLoadSeconds = 600;    // frames do not wait for the loader

class Park : public DayTest {
 protected:
  void Prepare(int park, Party party) {
    party == Party::Everybody ? BringCompanions() : SceneCommon::Init();
    GameData::LevelIncrease(kDay - GameData::CurrLevel());
    StaffSaveData::UnlockSpecialOrder();
    while (StaffSaveData::SpecialOrderLevel() < park) StaffSaveData::SpecialOrderLevelIncrease();
  }
  void OpenTheLetter(int coupons = 0) {
    OpenScene("Staff_MainScene");
    ASSERT_TRUE(RunUntil([] { return StaffManager::Instance() && StaffManager::Instance()->curStaffScene; },
                         kLoadSeconds));
    if (coupons > 0) GameData::AdCouponIncrease(coupons);
    RunFor(1);
    const auto* letter =
        StaffManager::Instance()->curStaffScene->MailBoxTrans->NeedInChildren<StaffUI_SpecialOrderButton>();
    Tap(engine::ScreenPositionOf(letter->unlock_obj->IsActive() ? letter->unlock_obj : letter->countdown_obj)
            .value());
    ASSERT_TRUE(Panel().Object()->IsActive());
    RunFor(0.5f);
  }
  // From the tap on the start until the tips have been read.
  void Arrive(std::string_view pictures = "") {
    ASSERT_TRUE(RunUntil([] { return UI::getView<View_SpecLevel_GameplayTips>() != nullptr; }, kLoadSeconds));
    for (int page = 1; page <= 3; ++page) {
      RunFor(0.3f);
      if (!pictures.empty()) KeepPicture(Concat(pictures, page));
      ASSERT_TRUE(TapOn("btn_next"));
    }
    ASSERT_TRUE(RunUntil([] { return !Herd().empty() && Herd()[0]->aiCom; }, kLoadSeconds));
    Frames(4);
  }
  // Straight into the park, with the clock running.
  void Begin(int park = 1) {
    Prepare(park, Party::Alone);
    ItemDataSystem::AddStackableItem(static_cast<int>(ESkillBuffType::属性提升), 1);
    SpecLevelHandle::s_canEnter = true;
    ASSERT_TRUE(EnterLevel());
    ASSERT_NO_FATAL_FAILURE(Arrive());
    Walk("w", 0.1f);
  }
  // Through the time-outs, buying more.
  [[nodiscard]] bool MowUntil(const std::function<bool()>& done) {
    return WorkUntil(
        [&] {
          if (TimeOut()) std::ignore = TapOn("more_time");
          return done();
        },
        400);
  }
  void RunOutOfTime() {
    Clock()._timeCD = 0.1f;
    ASSERT_TRUE(RunUntil([] { return TimeOut() != nullptr; }));
    RunFor(1);
  }
  static void KeepOnly(std::string_view kind) {
    for (const Ref<Dinosaur> dinosaur : Herd())
      dinosaur->Object()->SetActive(dinosaur->_templateName == kind);
  }
  static Dinosaur& First(std::string_view kind) {
    return **std::ranges::find_if(Herd(), [&](const auto& one) { return one->_templateName == kind; });
  }
  static void PutPlayer(Vec3 at) { Player().MoveCtr()->ForceSettingPosition(at); }
  static bool IsStunned() { return Player().Get<FightCom_Stun>(); }
  static std::string Shown(const SceneObject* row) {
    std::string shown;
    for (const SceneObject* slot : row->Children())
      shown +=
          slot->IsActive() ? slot->Need<StaffUI_AchieveTaskRewardNode>()->txt_amount->GetText() + " " : "- ";
    return shown;
  }

  static const std::vector<Ref<Dinosaur>>& Herd() { return Step().Need<DinosaurHandle>()->list_dinosaurObj; }
  static SpecLevelBehaviour& Clock() {
    return *LayerManager::Instance()->SceneLayer->Need<SpecLevelBehaviour>();
  }
  static std::string TimeAfter(int seconds) {
    const int left = SpecLevelHandle::activityLevelConfigData().mission_time * 60 - seconds;
    return Concat("0", left / 60, left % 60 < 10 ? ":0" : ":", left % 60);
  }
  static View_SpecLevel_TimeOut2* TimeOut() { return UI::getView<View_SpecLevel_TimeOut2>(); }
  static View_SpecLevel_Finished* Finished() { return UI::getView<View_SpecLevel_Finished>(); }
  static StaffUI_SpecialOrderPanel& Panel() {
    return *StaffView_MainUI::Instance()->Special_Order_Panel->Need<StaffUI_SpecialOrderPanel>();
  }
};

class EveryPark : public Park, public testing::WithParamInterface<int> {};

TEST_P(EveryPark, IsPlayedFromTheMailboxToTheResultAndPaysOnce) {
  const int park = GetParam();
  const bool alone = park == 1, claims = park % 2 == 1;
  const std::string name = Concat("park", park, "_");
  Prepare(park, alone ? Party::Alone : Party::Everybody);
  ASSERT_NO_FATAL_FAILURE(OpenTheLetter());
  if (PicturesAreKept()) ASSERT_TRUE(RunUntil([] { return Panel().mission_icon->Object()->IsActive(); }, 60));
  KeepPicture(name + "letter");
  const 活动关卡表_Entity& order = SpecLevelHandle::activityLevelConfigData();
  const uint64_t gold = GameData::CurrGold(), coins = StaffSaveData::CurrCoins();
  GameTest::s_isPlayAuto = !alone;
  ASSERT_TRUE(TapOn("start"));
  EXPECT_FALSE(TapOn(Panel().close_Button));
  ASSERT_TRUE(RunUntil([] { return PlayManager::instance && GameManager::gameStart(); }, kLoadSeconds));

  int wages = 0;
  {
    const FrameBudget budget;
    ASSERT_NO_FATAL_FAILURE(Arrive(alone ? "tips" : ""));
    if (alone) EXPECT_EQ(Hud().txt_specLevelCountDown->GetText(), TimeAfter(0));
    KeepPicture(name + "start");
    if (alone) TakeTheStick();
    ASSERT_TRUE(MowUntil([] { return Step().progress > 0.5f; })) << Where();
    KeepPicture(name + "half");
    ASSERT_TRUE(MowUntil([] { return Hud().btn_quickFinish->IsActive(); })) << Where();
    const float left = Clock()._timeCD;
    ASSERT_TRUE(WorkUntil([&] { return Finished() || TapOn("btn_quickFinish"); }, 10));
    ASSERT_TRUE(WorkUntil([] { return Finished() != nullptr; }, 10));
    RunFor(1.5f);
    EXPECT_NEAR(Clock()._timeCD, left, 0.1f) << "the last gift stops the clock";
    wages = GoldManager::instance->levelGetGold;
  }
  KeepPicture(name + "result");
  const View_GoldAndDiamondUI& bar = *View_GoldAndDiamondUI::Instance();
  for (SceneObject* counter : {bar.coins_Obj, bar.adCoupon_Obj})
    EXPECT_EQ(engine::ScreenPositionOf(counter)->y, engine::ScreenPositionOf(bar.gold_Obj)->y)
        << "clear of the title";
  EXPECT_FALSE(Sounds("角色欢呼")) << "its tune is left to the park's music";
  EXPECT_GT(wages, 0);
  EXPECT_FALSE(TapOn("btn_retry"));
  ASSERT_TRUE(TapTwice(claims ? "reward" : "no_thanks"));
  ASSERT_TRUE(
      RunUntil([] { return StaffView_MainUI::Instance() && Panel().objFinish->IsActive(); }, kLoadSeconds));

  const int paid = wages * (claims ? 3 : 1);
  EXPECT_EQ(GameData::CurrGold(), gold + paid);
  EXPECT_EQ(StaffSaveData::CurrCoins(), coins + order.gift_1_num);
  EXPECT_EQ(ItemDataSystem::GetStackCount(order.gift_2), 1);
  EXPECT_EQ(ItemDataSystem::GetStackCount(order.gift_3), 1);
  EXPECT_EQ(Shown(Panel().mission_reward),
            Concat("X", Format::numToKMB(paid), " X", order.gift_1_num, " X1 X1 "));
  EXPECT_EQ(StaffSaveData::SpecialOrderLevel(), park + 1);
  ASSERT_TRUE(RunUntil([&] { return TapOn(Panel().close_Button); }));

  ASSERT_TRUE(RunUntil([&] { return TapOn("btnPlay"); }));
  ASSERT_TRUE(RunUntil([] { return PlayManager::instance && GameManager::gameStart(); }, kLoadSeconds));
  Frames(5);
  EXPECT_EQ(GameData::CurrLevel(), kDay);
  EXPECT_EQ(EnumName(Level().currentStepType), NewConfig::data_Level().Level.At(kDay).step);
  EXPECT_FALSE(Step().Get<DinosaurHandle>());
  EXPECT_FALSE(Hud().specLevelTs->IsActive());
}
INSTANTIATE_TEST_SUITE_P(Parks, EveryPark, testing::Range(1, 6));

TEST_F(Park, AStackIsFetchedFromWhateverItFellOn) {
  for (int park = 2; park <= 5; ++park) {
    Relaunch();
    ASSERT_NO_FATAL_FAILURE(Begin(park));
    for (const Ref<Dinosaur> dinosaur : Herd()) dinosaur->Object()->SetActive(false);
    TakeTheStick();
    Player().capacity = INT16_MAX;  // he has no need to go to the can
    const SceneObject* clearing = engine::FindInScene("clearings");
    ASSERT_TRUE(clearing);
    for (const Collider* solid : clearing->GetAllInChildren<Collider>()) {
      const Bounds bounds = solid->WorldBounds();
      if (bounds.max.y > kHighestThrow) continue;
      ASSERT_TRUE(MowUntil([] { return !Step().WaitCollectedItems.empty(); }));
      const Ref<SceneObject> stack = Step().WaitCollectedItems.back();
      PutPlayer(Flat(bounds.Centre()) - kForward * (bounds.Size().z / 2 + 0.4f));
      stack->SetPosition({bounds.Centre().x, bounds.max.y + 0.1f, bounds.Centre().z});
      EXPECT_TRUE(MowUntil([&] { return std::ranges::count(Step().WaitCollectedItems, stack) == 0; }))
          << "park " << park << ", " << bounds.max.y;
    }
  }
}

TEST_F(Park, TheWaitIsSkippedByACouponOrByAnAdvertThatIsWatchedToItsEnd) {
  for (const bool byCoupon : {false, true}) {
    Relaunch();
    Prepare(1, Party::Alone);
    SpecLevelHandle::SaveLastOrderTime(100);
    ASSERT_NO_FATAL_FAILURE(OpenTheLetter(byCoupon ? 2 : 0));
    if (byCoupon) {
      KeepPicture("order_coupon");
    } else {
      Adverts().outcome = engine::AdvertOutcome::Cancelled;
      ASSERT_TRUE(TapOn("start"));
      RunFor(4);
      EXPECT_FALSE(*SpecLevelHandle::s_canEnter);
      Adverts().outcome = engine::AdvertOutcome::Earned;
    }
    const uint64_t coupons = GameData::CurrAdCoupon();
    ASSERT_TRUE(TapOn("start"));
    ASSERT_NO_FATAL_FAILURE(Arrive());
    EXPECT_EQ(GameData::CurrAdCoupon(), coupons - byCoupon);
    EXPECT_GE(SpecLevelHandle::SecondsSinceLastOrder(), 100) << "only the order's end starts the wait";
  }
}

TEST_F(Park, MoreTimeIsBoughtAndLaterDeclinedWithOneGift) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  EXPECT_EQ(Hud().txt_specLevelCountDown->GetText(), TimeAfter(1));
  const Color calm = Hud().txt_specLevelCountDown->Colour();
  ASSERT_TRUE(RunUntil([] { return First("三角龙").aiCom->_animator->IsInState("walk"); }));
  ASSERT_NO_FATAL_FAILURE(RunOutOfTime());
  EXPECT_NE(Hud().txt_specLevelCountDown->Colour(), calm);
  EXPECT_EQ(Shown(TimeOut()->rewardContainerTs), "X12 X1 X1 ");
  EXPECT_EQ(TimeOut()->txt_addSecond->GetText(), "延长 1 分钟， 赢得所有特殊奖励！");
  KeepPicture("time_out");
  const Vec3 player = Player().Object()->Position(), dinosaur = First("三角龙").Object()->Position();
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
  const Ref<StickPlayer> stick = TakeTheStick();
  ASSERT_TRUE(MowUntil([] { return Step().progress > 0.31f; })) << Where();
  ASSERT_NO_FATAL_FAILURE(RunOutOfTime());
  EXPECT_EQ(Shown(TimeOut()->rewardContainerTs),
            Concat("X", Format::numToKMB(GoldManager::instance->levelLeftGold()), " X1 X1 "));
  const uint64_t coins = StaffSaveData::CurrCoins();
  ASSERT_TRUE(TapOn("no_thanks"));
  ASSERT_TRUE(RunUntil([] { return Finished() != nullptr; }));
  EXPECT_EQ(Shown(Finished()->rewardContainerTs), "X12 - - ");
  EXPECT_FALSE(Finished()->btn_retry->IsActive());
  EXPECT_TRUE(Level().cameraNode->Vcam_Result->IsActive()) << "a gift is worth a picture";
  EXPECT_EQ(StaffSaveData::CurrCoins(), coins + 12);
  EXPECT_EQ(ItemDataSystem::GetStackCount(2001), 0);

  // He quits without an answer.
  Relaunch();
  SceneCommon::Init();
  EXPECT_EQ(StaffSaveData::CurrCoins(), coins + 12);
  EXPECT_EQ(StaffSaveData::SpecialOrderLevel(), 2);
  EXPECT_LT(SpecLevelHandle::SecondsSinceLastOrder(), 3600) << "the wait has begun";
}

TEST_F(Park, WithoutAGiftTheOrderIsTriedAgainAndItsGoldTakenBack) {
  Prepare(2, Party::Alone);
  ASSERT_NO_FATAL_FAILURE(OpenTheLetter());
  ASSERT_TRUE(TapOn("start"));
  ASSERT_NO_FATAL_FAILURE(Arrive());
  Walk("w", 0.1f);
  const uint64_t gold = GameData::CurrGold();
  GoldManager::instance->levelGetGold = 40;
  ASSERT_NO_FATAL_FAILURE(RunOutOfTime());
  ASSERT_TRUE(TapOn("no_thanks"));
  RunFor(2);  // the sheet leaves the cheer to itself
  KeepPicture("result_retry");
  const Vec3 face = Player().Object()->Position() + kUp * 1.15f;
  EXPECT_GT(engine::Camera::Main()->WorldToScreen(face).y, engine::Screen::Height() * 0.45f)
      << "the sheet covers him";
  EXPECT_EQ(GameData::CurrGold(), gold + 40);
  ASSERT_TRUE(TapTwice("btn_retry"));
  ASSERT_NO_FATAL_FAILURE(Arrive());
  EXPECT_EQ(GameData::CurrGold(), gold);
  EXPECT_EQ(SpecLevelHandle::s_specLevelNo(), 5002);
  EXPECT_EQ(StaffSaveData::SpecialOrderLevel(), 2);
  Walk("w", 0.2f);
  EXPECT_EQ(Hud().txt_specLevelCountDown->GetText(), TimeAfter(1));

  // Home through the settings, while the last second runs out.
  ASSERT_TRUE(TapOn("gear"));
  RunFor(0.4f);
  Clock()._timeCD = 0.3f;
  ASSERT_TRUE(TapOn("Panel_Setting/home"));
  ASSERT_TRUE(RunUntil([] { return StaffView_MainUI::Instance() != nullptr; }, kLoadSeconds));
  EXPECT_FALSE(TimeOut());
  EXPECT_FALSE(Panel().Object()->IsActive());
  EXPECT_GE(SpecLevelHandle::SecondsSinceLastOrder(), Panel().Config().order_cd);
}

TEST_F(Park, NobodyIsOfferedThreeTimesNothing) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  ASSERT_NO_FATAL_FAILURE(RunOutOfTime());
  ASSERT_TRUE(TapOn("no_thanks"));
  RunFor(2);
  KeepPicture("result_nothing");
  EXPECT_FALSE(TapOn("reward"));
  EXPECT_TRUE(TapOn("no_thanks"));
}

TEST_F(Park, ARaptorChasesAndKnocksDownAndTheLoadCanBeGatheredAgain) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  Dinosaur& raptor = First("迅猛龙");
  KeepOnly("迅猛龙");
  raptor.aiCom->SetEnabled(false);
  const BackCarrierManager& carrier = *Player().Need<BackCarrierManager>();
  Ref<StickPlayer> stick = TakeTheStick();
  ASSERT_TRUE(MowUntil([&] { return carrier.CollectedCrashTilesCount() >= 6; }));
  DestroyNow(stick->Object());
  StickPlayer::LetGo();
  PutPlayer(kZero);
  RunFor(1);
  const std::vector<Ref<SceneObject>> load = carrier.CollectedCrashTiles;

  const SceneObject& mower = *Player().Object()->NeedInChildren("人物操作工具_草坪割草机");
  const float wheels = mower.Position().y;

  raptor.aiCom->SetEnabled(true);
  ASSERT_TRUE(WorkUntil([&] { return raptor.aiCom->_animator->IsInState("idle"); }));
  raptor.Need<StaffMoveController>()->ForceSettingPosition({1.5f, 0, 2.8f});
  ASSERT_TRUE(WorkUntil([&] { return raptor.aiCom->_effect_chase->IsActive(); }, 4));
  RunFor(0.3f);
  KeepPicture("chase");
  ASSERT_TRUE(RunUntil(IsStunned, 4));
  const Vec3 hit = Player().Object()->Position();
  EXPECT_LT(Distance(hit, raptor.Object()->Position()), 1.5f);
  HoldKey("w");
  RunFor(0.3f);
  KeepPicture("hit");
  EXPECT_GT(Player().Object()->Position().y, 0.5f);
  RunFor(0.9f);
  KeepPicture("down");
  EXPECT_NEAR(mower.Position().y, wheels, 0.1f);
  EXPECT_NEAR(Length(Flat(Player().Object()->Position() - hit)), 2.4f, 0.2f);
  EXPECT_EQ(carrier.CollectedCrashTilesCount(), 0);
  EXPECT_TRUE(raptor.aiCom->_animator->IsInState("Prancing"));
  for (const Ref<SceneObject>& stack : load) {
    EXPECT_EQ(std::ranges::count(Step().WaitCollectedItems, stack), 1);
    EXPECT_NEAR(stack->Position().y, 0.2f, 0.4f);
  }
  const auto twinkles = [] {
    return std::ranges::count(LayerManager::Instance()->SceneLayer->Children(), "twinkle",
                              &SceneObject::name);
  };
  EXPECT_EQ(twinkles(), std::ssize(load));
  raptor.aiCom->SetEnabled(false);  // one blow is enough
  ReleaseKey("w");
  ASSERT_TRUE(RunUntil([] { return !IsStunned(); }, 5));
  EXPECT_TRUE(GameManager::playerCanTouch());
  PutPlayer(Flat(load[0]->Position()));
  RunFor(0.3f);
  EXPECT_GT(carrier.CollectedCrashTilesCount(), 0);
  EXPECT_LT(twinkles(), std::ssize(load));
  EXPECT_EQ(mower.Parent()->name, "hand.L");
  EXPECT_NEAR(mower.Position().y, wheels, 0.1f);
}

TEST_F(Park, BeforeHisFirstStepTheyGoRoundThePlayer) {
  Prepare(1, Party::Alone);
  SpecLevelHandle::s_canEnter = true;
  ASSERT_TRUE(EnterLevel());
  ASSERT_NO_FATAL_FAILURE(Arrive());
  PutPlayer(kZero);
  for (const Ref<Dinosaur> dinosaur : Herd()) {
    dinosaur->Need<StaffMoveController>()->ForceSettingPosition({0, 0, 3.5f});
    RunFor(6);
    dinosaur->Need<StaffMoveController>()->ForceSettingPosition({0.3f, 0, 0.3f});
    RunFor(0.5f);
    EXPECT_FALSE(IsStunned()) << dinosaur->_templateName;
  }
  EXPECT_FALSE(Player().beginWork);
}

TEST_F(Park, TheyGoRoundWhoLiesOnTheGround) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  KeepOnly("迅猛龙");
  const SceneObject& raptor = *First("迅猛龙").Object();
  PutPlayer(kZero);
  Player().Add<FightCom_Stun>()->SetRole(&Player())->SetStunDuration(8);
  raptor.Need<StaffMoveController>()->ForceSettingPosition({0, 0, 3.5f});
  float nearest = INFINITY;
  for (int frame = 0; frame < 400; ++frame) {
    Frames();
    nearest = std::min(nearest, Length(Flat(raptor.Position() - Player().Object()->Position())));
  }
  EXPECT_GT(nearest, 1);
}

TEST_F(Park, AStunThatEndsBetweenTwoWavesLeavesEachStackCarriedOrWaitingButNotBoth) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  KeepOnly("");
  const BackCarrierManager& carrier = *Player().Need<BackCarrierManager>();
  const Ref<StickPlayer> stick = TakeTheStick();
  ASSERT_TRUE(MowUntil([&] { return carrier.CollectedCrashTilesCount() >= 6; }));
  DestroyNow(stick->Object());
  StickPlayer::LetGo();
  const std::vector<Ref<SceneObject>> load = carrier.CollectedCrashTiles;
  Player().Add<FightCom_Stun>()->SetRole(&Player())->SetStunDuration(0.15f);
  Player().Add<SpecLevelImpact>();
  RunFor(0.45f);
  for (const Ref<SceneObject>& stack : load) {
    const bool onBack = stack->IsWithin(Player().Object());
    EXPECT_EQ(std::ranges::count(carrier.CollectedCrashTiles, stack), onBack);
    EXPECT_EQ(std::ranges::count(Step().WaitCollectedItems, stack), !onBack);
  }
  EXPECT_TRUE(load.front()->IsWithin(Player().Object()));
  EXPECT_FALSE(load.back()->IsWithin(Player().Object()));
}

TEST_F(Park, NeitherGettingUpNorADinosaurSpoilsTheEnd) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  KeepOnly("雷龙");
  Dinosaur& giant = First("雷龙");
  giant.aiCom->Impact();
  RunFor(0.2f);
  Step().Success();  // as when a companion cuts the last of it
  ASSERT_TRUE(RunUntil([] { return !IsStunned(); }, 5));
  Frames(2);
  EXPECT_EQ(Player().ani->StateName(), "success");

  giant.Need<StaffMoveController>()->ForceSettingPosition(Player().Object()->Position());
  EXPECT_FALSE(RunUntil(IsStunned, 0.5f));
}

TEST_F(Park, WhoGetsUpBehindTheTimeOutStaysPutUntilTimeIsBought) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  KeepOnly("雷龙");
  First("雷龙").aiCom->Impact();
  ASSERT_NO_FATAL_FAILURE(RunOutOfTime());
  ASSERT_TRUE(RunUntil([] { return !IsStunned(); }, 5));
  const Vec3 place = Player().Object()->Position();
  Walk("w", 0.5f);
  EXPECT_LT(Distance(Player().Object()->Position(), place), 0.02f);
  ASSERT_TRUE(TapOn("more_time"));
  ASSERT_TRUE(RunUntil([] { return Clock()._timeCD > 0; }));
  Walk("w", 0.5f);
  EXPECT_GT(Distance(Player().Object()->Position(), place), 0.5f);
}

TEST_F(Park, TheShieldHoldsForAsLongAsTheBoost) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  KeepOnly("雷龙");
  const SceneObject& shield = *Player().Need<PlayerAttributeFx>()->_effectOnRole;
  const auto walkIntoIt = [&] {
    PutPlayer(First("雷龙").Object()->Position() - kForward * 3.f);
    HoldKey("w");
    const bool stunned = RunUntil(IsStunned, 1.5f);
    ReleaseKey("w");
    return stunned;
  };
  EXPECT_FALSE(shield.IsActive());
  SkillBuffManager::Instance()->Using(ESkillBuffType::属性提升);
  ASSERT_TRUE(RunUntil([&] { return shield.IsActive(); }, 2));
  EXPECT_FALSE(walkIntoIt());
  EXPECT_TRUE(Logged(Concat("other", Player().Object()->name)));
  KeepPicture("shield");
  PutPlayer({0, 0, -10.5f});
  ASSERT_TRUE(WorkUntil([&] { return !shield.IsActive(); }));
  ASSERT_TRUE(RunUntil([] { return First("雷龙").aiCom->_animator->IsInState("Prancing"); }, 15));
  First("雷龙").Need<StaffMoveController>()->ForceSettingPosition(kZero);
  EXPECT_TRUE(walkIntoIt());
}

// A foot that carries stays where it is while the body goes on.
TEST_F(Park, AllKindsRoamTheParkAroundEachOtherAndTheirFeetDontSlide) {
  ASSERT_NO_FATAL_FAILURE(Begin(5));
  PutPlayer({0, 0, -10.8f});
  struct Tally {
    Vec3 body, foot;
    std::vector<float> slips;  // the foot's way as a share of the body's
  };
  std::vector<Tally> tallies(Herd().size());
  for (int frame = 0; frame < 1500; ++frame) {
    Frames();
    for (size_t i = 0; i < tallies.size(); ++i) {
      SceneObject& body = *Herd()[i]->Object();
      const SceneObject& leg = *body.NeedInChildren("leg_back.L");
      const Vec3 foot = leg.Position() - leg.Up() * (leg.Parent()->LocalPosition().y + leg.LocalPosition().y);
      Tally& tally = tallies[i];
      const float way = Length(Flat(body.Position() - tally.body));
      if (frame > 0 && way > 0.01f) tally.slips.push_back(Length(Flat(foot - tally.foot)) / way);
      tally.body = body.Position();
      tally.foot = foot;
      ASSERT_LT(std::max(std::abs(tally.body.x), std::abs(tally.body.z)), 11.5f);
      for (size_t other = 0; other < i; ++other)
        ASSERT_GT(Distance(tally.body, tallies[other].body), 2.4f) << i << " and " << other;
    }
  }
  for (size_t i = 0; i < tallies.size(); ++i) {
    std::vector<float>& slips = tallies[i].slips;
    ASSERT_GT(slips.size(), 150u) << Herd()[i]->_templateName;
    std::ranges::sort(slips);
    EXPECT_LT(slips[slips.size() / 4], 0.25f) << Herd()[i]->_templateName;  // a foot carries for 40 % or more
  }
  if (!PicturesAreKept()) return;
  PutPlayer({0, 0, 5});
  for (int i = 0; i < std::ssize(Herd()); ++i)
    Herd()[i]->Need<StaffMoveController>()->ForceSettingPosition({i % 2 ? 2.6f : -2.6f, 0, 8.f - 1.8f * i});
  RunFor(0.8f);
  KeepPicture("gate");
}

}  // namespace

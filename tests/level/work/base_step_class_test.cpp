/*
 * Tests what the kinds of work share, using a step whose progress the test dictates.
 * StepBase::Begin opens the first day, removes its real step and the other roles, and puts the
 * scripted step in their place. The tests then report progress, finish, pause or fill the player's
 * back, and watch the HUD, the result and the target of the arrow. Many checks depend on time,
 * because finishing, the bar and the arrow run as routines over several frames.
 */
#include "level/work/base_step_class.h"

#include "framework/tessel/ui.h"
#include "framework/vela/event_util.h"
#include "level/layer_manager.h"
#include "level/open_params_common.h"
#include "level/pause_game.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/temp_game_data.h"
#include "level/views/view_completed_ui.h"
#include "level/views/view_game_ui.h"
#include "level/work/step_kinds.h"
#include "support/level_test.h"
#include "support/physics_props.h"

namespace {

// Counts the calls it receives and leaves the real work of finishing to the base class.
class ScriptedStep : public BaseStepClass {
 public:
  float done = 0;
  int updates = 0, cheers = 0, rolesEquipped = 0;

  void Reach(float share) {
    // `done` must be set before this call, because the base class asks GetProgress for the value.
    done = share;
    UpdateProgressBar();
  }
  float GetProgress() override { return done; }
  void AIUpdate() override { ++updates; }
  void InitRole(Src_BaseRoleControl* role) override { ++rolesEquipped; }
  void GameSuccess() override {
    ++cheers;
    BaseStepClass::GameSuccess();
  }
};

// Notes the order of its set-up calls. The stations also record whether levelNode was already set,
// since they may be built before Init.
struct RoomStep : BaseStepClass {
  void InitConfTools() override { calls.push_back(levelNode ? "stations" : "stations without a room"); }
  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override {
    calls.push_back("init");
    BaseStepClass::Init(node, thePlayer);
  }
  void UpgradeTools() override { calls.push_back("tools"); }

  std::vector<std::string> calls;
};

class ScriptedCarrier : public BackCarrierManager {
 public:
  bool full = false;
  bool IsFull() const override { return full; }
};

// The first day's garden with a scripted step instead of the mowing, and without a greeting.
class StepBase : public LevelTest {
 protected:
  void Begin(float finishPercent = 80) {
    ASSERT_TRUE(EnterLevel());
    // The real step and the other roles have to go before the scripted step is added, or they
    // would work and report progress beside it.
    for (Component* part : LayerManager::Instance()->StepTempLayer->GetAll<Component>()) DestroyNow(part);
    // Goes through a copy, because destroying a role changes the list of children.
    for (SceneObject* role : std::vector(LayerManager::Instance()->RopeLayer->Children())) {
      if (role != Level().playerObj) DestroyNow(role);
    }
    // The threshold and the missing house master must be in place before Init and the wait for the
    // greeting.
    OpenParams_Common::Cached()->appearQuickFinishBtnPercent = finishPercent;
    Level().gardenLogic->houseMasterTemplate = nullptr;
    step = LayerManager::Instance()->StepTempLayer->Add<ScriptedStep>();
    Level().currentStepClass = step;
    step->Init(nullptr, &Player());
    ASSERT_TRUE(HearGreeting());
  }

  static View_GameUI& Hud() { return *Level().gameUI; }
  // Tells the button's two looks apart by the pointing finger, which appears once the work is
  // complete.
  static std::string FinishButton() {
    const SceneObject* button = Hud().btn_quickFinish;
    if (!button->IsActive()) return "hidden";
    return button->NeedChild("Guide_finger")->IsActive() ? "all done" : "early";
  }

  Ref<ScriptedStep> step;
};

class FinishThreshold : public StepBase,
                        public testing::WithParamInterface<std::tuple<float, float, float>> {};

TEST_P(FinishThreshold, BringsTheButton) {
  const auto [percent, tooLittle, enough] = GetParam();
  Begin(percent);
  step->Reach(tooLittle);
  EXPECT_EQ(FinishButton(), "hidden");
  step->Reach(enough);
  EXPECT_EQ(FinishButton(), enough < 1 ? "early" : "all done");
  step->Reach(1);
  EXPECT_EQ(FinishButton(), "all done");
}

// At 80 the button comes slightly early, between 0.785 and 0.795, while at 50 a share of 0.499 is
// still too little. A setting of 150 can't be reached, so there the button must come with the
// whole work, and at once as "all done".
INSTANTIATE_TEST_SUITE_P(StepBase, FinishThreshold,
                         testing::Values(std::tuple{80.f, 0.785f, 0.795f}, std::tuple{50.f, 0.499f, 0.5f},
                                         std::tuple{150.f, 0.999f, 1.f}));

TEST_F(StepBase, TheBarGlidesButStandsAtOnceOnTheHalfAndTheWhole) {
  Begin();
  step->Reach(0.2f);
  RunFor(0.5f);
  // Half a second after 0.2 was reported, the bar is still on its way.
  EXPECT_NEAR(Hud().MainBarProgress(), 0.15f, 0.01f);
  EXPECT_FALSE(WriteTempGameData::TempGameData().hasNoDropItem);
  // A step may report in every frame, so a report must not allocate memory.
  EXPECT_EQ(CountAllocations([&] { step->Reach(0.3f); }), 0);

  // Makes 0.5 a mark of its own. There, and at 1, the bar must arrive within two frames instead of
  // gliding.
  step->progressPart1 = 0.5f;
  for (const float mark : {0.5f, 1.f}) {
    step->Reach(mark);
    Frames(2);
    EXPECT_FLOAT_EQ(Hud().MainBarProgress(), mark);
  }
  EXPECT_EQ(WriteTempGameData::TempGameData().StepCompletePercent, 100);
  EXPECT_TRUE(WriteTempGameData::TempGameData().hasNoDropItem);
}

TEST_F(StepBase, FinishingTwiceCheersOnceAndThenOpensTheResult) {
  Begin();
  step->Reach(0.9f);
  // The player is walking when the finish begins, so the check of the idle animation below means
  // something.
  HoldKey("w");
  RunFor(0.2f);
  // Starts the finish twice, on two different objects, so stopping the routines of one of them
  // wouldn't prevent a double cheer.
  Hud().StartRoutine(step->QuickFinish());
  step->StartRoutine(step->QuickFinish());
  // Progress is frozen once the finish has begun, so this report must leave it at 0.9.
  step->Reach(1);
  EXPECT_EQ(step->progress, 0.9f);
  EXPECT_FALSE(GameManager::playerCanTouch());
  RunFor(0.6f);
  EXPECT_FALSE(step->isSuccess);
  EXPECT_EQ(Player().playerMoveAndAnimatorController->lastAniName, "idle_base")
      << "the player walks on the spot";

  RunFor(0.12f);
  EXPECT_FALSE(GameManager::gameStart());
  ASSERT_GT(step->successAnimTime, 0.5f);
  const int updates = step->updates;
  // Success comes between 0.6 and 0.72 s after the finish began. This wait ends 0.52 s +
  // successAnimTime after that beginning, too early for the result; 0.3 s more is enough.
  RunFor(step->successAnimTime - 0.2f);
  EXPECT_FALSE(UI::getView<View_CompletedUI>());
  RunFor(0.3f);
  EXPECT_TRUE(UI::getView<View_CompletedUI>());
  EXPECT_EQ(step->cheers, 1);
  EXPECT_EQ(step->updates, updates);
}

TEST_F(StepBase, GoingHomeOverridesTheFinishButton) {
  Begin();
  Hud().StartRoutine(step->QuickFinish());
  // Marks the step as successful without the cheer. The routine already under way must notice this
  // when its wait is over.
  step->SetSuccess();
  RunFor(1);
  EXPECT_EQ(step->cheers, 0);
}

TEST_F(StepBase, TheAutomaticRunFinishesAtTheChosenProgress) {
  Begin();
  // With the full hundred asked for, 0.9 isn't enough, although it lies above the 80 percent set
  // by Begin.
  GameTest::isAutoRunDay = GameTest::isAuto100Percent = true;
  step->Reach(0.9f);
  EXPECT_FALSE(step->isQuickFinish);
  GameTest::isAuto100Percent = false;
  step->Reach(1);
  EXPECT_TRUE(step->isQuickFinish) << "it must also finish if the progress skips the early finish";
}

TEST_F(StepBase, EachHolderLetsGoOfItsOwnHoldOnly) {
  Begin();
  // The first holds the player while it is enabled, the second as long as it exists. Closing the
  // settings therefore leaves the popup's hold, and he must not move.
  SceneObject* settings = SceneObject::Create("settings")->Add<PauseGameCom_EnableAndDisable>()->Object();
  SceneObject* popup = SceneObject::Create("popup")->Add<PauseGameCom_AwakeAndDestroy>()->Object();
  const Vec3 start = Player().Object()->Position();
  settings->SetActive(false);
  Walk("w", 0.2f);
  EXPECT_AT(Player().Object()->Position(), start);

  step->SetAllRoleControl(false);
  // With the popup gone, the step's own hold is the last one, and he stays put until the step
  // gives it up.
  DestroyNow(popup);
  EXPECT_TRUE(Player().isOutControll());
  step->SetAllRoleControl(true);
  Walk("w", 0.2f);
  EXPECT_GT(Player().Object()->Position().z, start.z + 0.3f);

  settings->SetActive(true);
  // Starts the count afresh while the settings still hold. Their release must not take it below 0,
  // or a later hold would have no effect.
  PauseGame::EnterGameInit();  // the level begins while the settings are open
  settings->SetActive(false);
  EXPECT_EQ(*PauseGame::pauseGameViewNum, 0);
  EXPECT_FALSE(Player().isOutControll());
}

TEST_F(StepBase, TheArrowLeadsToWorkThenToTheCanThenToPiecesOnTheGround) {
  Begin();
  const Vec3 here = Player().Object()->Position();
  const Vec3 can = step->gardenLogic->currGabageBarrelAreaTs->Position();
  SceneObject *near = props::Node("near", here + kForward), *far = props::Node("far", here + 5.f * kForward);
  // The farther object is listed first, so the arrow must choose by distance and not by order.
  const auto judge = std::make_shared<JudgeInteractionUseObj>(std::vector{far, near});
  step->stepJudgeInteractionUseObjList = {judge};
  ScriptedCarrier* back = Player().Add<ScriptedCarrier>();
  step->BackCarrierManagerDic[&Player()] = back;
  step->SetDropItemContainerTs(SceneObject::Create("drops"));
  step->StartRoutine(step->IEnum_CheckArrowCommon_Obj());
  RunFor(1.1f);
  EXPECT_AT(step->_v, near->Position());

  judge->RemoveObj(near);
  // A full back comes before open work, and the arrow must turn to the can within two frames.
  back->full = true;
  Frames(2);
  EXPECT_AT(step->_v, can);
  back->full = false;
  // When the back is empty again, the arrow stays away at first: nothing after 4.5 s, and the next
  // object by 5.1 s.
  RunFor(4.5f);
  EXPECT_AT(step->_v, kZero);
  RunFor(0.6f);
  EXPECT_AT(step->_v, far->Position());

  judge->RemoveObj(far);
  far->SetParent(step->dropItemContainerTs);
  near->SetParent(step->dropItemContainerTs);
  // Moves `far` behind `near`, so that the nearer piece is also the first child.
  far->SetIndex(1);
  RunFor(5.1f);
  EXPECT_AT(step->_v, near->Position());
  DestroyNow(near);
  DestroyNow(far);
  Frames(2);
  EXPECT_AT(step->_v, can);
}

TEST_F(StepBase, AWorkerHiredLaterIsEquippedUntilTheStepEnds) {
  Begin();
  // The event may carry a role or a number, and the step has to equip a worker in both cases.
  EventUtil::DispatchEvent("Player_Add_Employee", {&Player()});
  EventUtil::DispatchEvent("Player_Add_Employee", {7});
  EXPECT_EQ(step->rolesEquipped, 2);
  step->dispose();
  // Sent before the frame in which the disposed step disappears, so dispose itself must end the
  // subscription.
  EventUtil::DispatchEvent("Player_Add_Employee", {&Player()});
  EXPECT_EQ(step->rolesEquipped, 2);
  Frames();
  EXPECT_FALSE(step);
}

TEST_F(StepBase, TheBarArrivesAlthoughTheStepReportsInEveryFrame) {
  Begin();
  for (const float share : {0.4f, 1.f}) {
    // If each report started the glide anew, the bar would never arrive. Completion is also
    // reported 53 times here but may be announced only once.
    for (int frame = 0; frame < 53; ++frame) {
      step->Reach(share);
      Frames();
    }
    EXPECT_FLOAT_EQ(Hud().MainBarProgress(), share);
  }
  const auto announces = [](const std::string& line) { return line.find("Show100Percent") != line.npos; };
  EXPECT_EQ(std::ranges::count_if(logLines, announces), 1);
}

TEST_F(StepBase, SkippingDuringTheFinishCheersOnce) {
  Begin();
  Hud().StartRoutine(step->QuickFinish());
  // Success comes while the quick finish is still waiting. Neither that routine nor the later call
  // may cheer again.
  step->Success();
  RunFor(1);
  step->Success();
  EXPECT_EQ(step->cheers, 1);
}

TEST_F(StepBase, WorkInRoomsGetsItsStationsBeforeOrAfterItsSetUp) {
  using enum StepKind::Place;
  Begin();
  Src_LevelNode* room = SceneObject::Create("room")->Add<Src_LevelNode>();
  room->doorObj = props::Node("door", {1, 0, 2});
  room->isInRoomTrans = props::Node("marker", kZero);
  const auto begin = [&](StepKind::Place place) {
    RoomStep* made = SceneObject::Create("step")->Add<RoomStep>();
    StepKind{EnumGameStepType::铲地板, &engine::kClassOf<RoomStep>, place}.Begin(
        *made, place == Garden ? nullptr : room, &Player());
    return made;
  };
  EXPECT_THAT(begin(Garden)->calls, ElementsAre("init", "tools"));
  // The stations come before Init here, yet they must already know their room; otherwise the entry
  // would be "stations without a room".
  EXPECT_THAT(begin(RoomsWithStationsFirst)->calls, ElementsAre("stations", "init", "tools"));
  const RoomStep* last = begin(RoomsWithStationsLast);
  EXPECT_THAT(last->calls, ElementsAre("init", "stations", "tools"));
  EXPECT_AT(last->doorPosition, {1, 0, 2});
  EXPECT_FALSE(room->doorObj->IsActive());

  // Until the room is entered in levelLogic, the player counts as being inside. After that its
  // centre and half sizes decide, here a square of 2 by 2 that first misses him and then lies
  // around him.
  EXPECT_TRUE(last->IsRoleInRoom(&Player()));
  Level().levelLogic = {room};
  room->halfRoomWidth = room->halfRoomLength = 1;
  EXPECT_FALSE(last->IsRoleInRoom(&Player()));
  room->roomCenterPos = Player().Object()->Position();
  EXPECT_TRUE(last->IsRoleInRoom(&Player()));
}

TEST_F(StepBase, TheArrowGoesFromLawnToLawnAndToTheNearestOfSeveralCans) {
  Begin();
  const Vec3 here = Flat(Player().Object()->Position());
  auto& lawns = step->stepJudgeInteractionUseCellList;
  // The farther lawn comes first in the list and must be served first. It is 2 wide and centred 8
  // to the right, so it begins at 7; with 20 cells of 0.1, the middle of its nearest cell lies at
  // 7.05.
  for (const float x : {8.f, -4.f}) {
    lawns.push_back(std::make_shared<JudgeInteractionUseCell>(here + kRight * x, Vec3(2, 0, 2), 20, 20,
                                                              EPlaneModel::XZ, /*noUVScale=*/true));
  }
  // Height must not count: the second can is only 3 away on the ground but about 9.5 in space,
  // farther than the other two at 6 and 4.
  step->gardenLogic->allGarbageBarrelPos = {here + 6.f * kForward, here + Vec3(3, 9, 0), here - 4.f * kRight};
  ScriptedCarrier* back = Player().Add<ScriptedCarrier>();
  step->BackCarrierManagerDic[&Player()] = back;
  step->StartRoutine(step->IEnum_CheckArrowCommon_Cell());
  RunFor(1.1f);
  EXPECT_AT(step->_v, here + 7.05f * kRight, 0.1f);

  back->full = true;
  Frames(2);
  EXPECT_AT(step->_v, here + Vec3(3, 9, 0));
  back->full = false;
  // With the first lawn done, the arrow must move on to the second, whose near edge lies 3 to the
  // left.
  lawns[0]->SetAllInteracted();
  RunFor(10.2f);
  EXPECT_AT(step->_v, here - 3.15f * kRight, 0.1f);
}

}  // namespace

/*
 * Puts one companion at a time, or a friend and a dog together, on an open lawn and checks where
 * its AI sends it. A test joins the companion through the fixture, tells the returned step handler
 * which places and work there are, and then lets frames pass. Since no real tools or boxes take
 * part, the tests themselves fill and empty the back, set the supply and mark cells as done. The
 * results are read mostly from the companion's position, its animation and the components it has.
 * Places are given relative to one point of the lawn, where the companion starts.
 */
#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "framework/vela/event_util.h"
#include "level/challenges/game_task_sleep_man.h"
#include "level/companions/ai_checks.h"
#include "level/companions/ai_dog_behaviours.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_work_com_cut_grass_wall.h"
#include "level/companions/com_ai.h"
#include "level/pause_game.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/friends_manager.h"
#include "level/roles/role_tools_data.h"
#include "level/work/trim_hedge/src_role_cut_grass_wall.h"
#include "support/level_test.h"

namespace {

// Join goes by the id: kFriend joins as a friend, and another id joins as a dog.
constexpr int kFriend = 1, kDog = 101;

// The companion joins late, so that the level doesn't send it mowing, and each test can give it other work.
// All positions are on the open lawn.
class CompanionTest : public LevelTest {
 protected:
  void SetUp() override {
    ASSERT_TRUE(EnterLevel());
    ASSERT_TRUE(HearGreeting());
    // Until this is set, companions only trail the player, and the tests below would never see
    // them work.
    Player().beginWork = true;
    middle = Flat(Step().stepJudgeInteractionUseCellList[0]->GetWorldPos(128, 128));
    pieces = SceneObject::Create("pieces");
  }

  // Leaves the role out of the player's list and out of friendList, so that a test can also hire
  // it in another way than Join does.
  void Create(int id) {
    role = FriendsManager::Instance()->CreateFriend(id);
    role->ID = id;
    role->Init();
    role->MoveCtr()->ForceSettingPosition(At(0, 0));
    role->SetMoveSpeed(3);
  }
  template <class Handler>
  Handler* Join(int id) {
    // The handler is created last, when the companion is already an employee, because one who is
    // hired later has to wait for the next handler. The caller sets up the returned handler before
    // the next frame runs.
    Create(id);
    role->MoveCtr()->Controller()->SetEnabled(true);
    Player().AddEmployee(role, id, false, id == kFriend ? ERelationship::Friend : ERelationship::Dog);
    FriendsManager::Instance()->friendList.push_back(role);
    FriendsManager::Instance()->InitFriendsSpeedAndCapacity();
    return SceneObject::Create("step")->Add<Handler>();
  }
  AIStepHandler_GirlFriend* Friend() { return Join<AIStepHandler_GirlFriend>(kFriend); }
  AIStepHandler_Dog* Dog() { return Join<AIStepHandler_Dog>(kDog); }

  Vec3 At(float x, float z) const { return middle + Vec3(x, 0, z); }
  SceneObject* Place(float x, float z, SceneObject* parent = nullptr) const {
    SceneObject* place = SceneObject::Create("place", parent);
    place->SetPosition(At(x, z));
    return place;
  }
  CellJudges Grid(Vec3 centre, Vec3 size, EPlaneModel plane = EPlaneModel::XZ) const {
    return {std::make_shared<JudgeInteractionUseCell>(centre, size, 8, 8, plane, /*noUVScale=*/true)};
  }

  float DistanceTo(Vec3 place) const { return Length(Flat(place - role->Object()->Position())); }
  // One moment within the distance is enough; use StandsFor to check that the companion also stays
  // there.
  [[nodiscard]] bool Reaches(Vec3 place, float within = 0.1f, float maxSeconds = 8) {
    return RunUntil([&] { return DistanceTo(place) <= within; }, maxSeconds);
  }
  [[nodiscard]] bool StandsFor(float seconds) {
    // Two frames let a stop or a new order take effect before the resting place is noted.
    Frames(2);
    const Vec3 before = role->Object()->Position();
    // The condition is that it has moved, so running out of time is the good outcome here.
    return !RunUntil([&] { return DistanceTo(before) > 0.001f; }, seconds);
  }
  [[nodiscard]] bool TrailsThePlayer() { return Reaches(Player().Object()->Position(), 1); }
  [[nodiscard]] bool Plays(std::string_view state, float maxSeconds = 8) {
    const auto* dog = role->Object()->NeedInChildren("狗狗显示节点")->GetInChildren<engine::Animator>();
    return RunUntil([&] { return dog->IsInState(state); }, maxSeconds);
  }

  // The loop only adds pieces. With a capacity of 2, GiveBack(2) fills the back, GiveBack(1)
  // leaves room for one more, and GiveBack(0) just gets the back ready.
  BackCarrierManager* GiveBack(int pieceCount) {
    auto* back = role->Object()->GetOrAdd<BackCarrierManager>();
    back->Init(role, nullptr);
    role->capacity = 2;
    while (back->CollectedCrashTilesCount() < pieceCount) back->CollectedCrashTiles.push_back(Place(0, 0));
    return back;
  }

  Vec3 middle{};
  Ref<SceneObject> pieces;
  Ref<Src_PlayerControl> role;
};

TEST_F(CompanionTest, TrailsThePlayerUntilHeBegins) {
  Player().beginWork = false;
  // The place is known from the start, so only beginWork can keep the friend from going there.
  Friend()->SetHandLocation(Place(2, 2));
  ASSERT_TRUE(TrailsThePlayer());
  EXPECT_TRUE(StandsFor(2));
  Player().beginWork = true;
  EXPECT_TRUE(Reaches(At(2, 2)));
}

TEST_F(CompanionTest, ADogThatNoStepAsksForRunsOnItsOwnLegsAndStandsBehindAView) {
  // Pairs a dog with the friend's handler, so that the step has nothing for dogs.
  Join<AIStepHandler_GirlFriend>(kDog);
  RunFor(0.2f);
  EXPECT_FALSE(role->roleToolsField->RoleModel->IsActive()) << "the dog would wear the step's tool";
  role->AIController->GoToTargetPosition(At(4, 3));
  ASSERT_TRUE(Plays("Dog_Run"));
  SceneObject::Create("view")->Add<PauseGameCom_AwakeAndDestroy>();
  ASSERT_TRUE(Plays("Dog_idle", 0.1f));
  // The window is still open, so the dog must not set off again although it hasn't arrived.
  EXPECT_FALSE(Plays("Dog_Run", 2));
}

TEST_F(CompanionTest, ItsShovelsEdgeStopsNobody) {
  Friend();
  role->AIController->SetOpenAI(false);
  const Ref<SceneObject> edge = role->roleToolsField->CleanerChecker;
  edge->SetActive(true);
  // The player starts one unit in front of the edge and must end more than half a unit behind it,
  // which takes him 1.5 units straight through.
  Player().MoveCtr()->ForceSettingPosition(Flat(edge->Position()) + Vec3(0, 0, 1));
  Walk("s", 1);
  EXPECT_LT(Player().Object()->Position().z, edge->Position().z - 0.5f);
}

TEST_F(CompanionTest, GetsNoAIWhileItsPlannerIsOff) {
  Friend()->SetHandLocation(Place(2, 2));
  // Switched off in the frame in which the friend joins, before the handler can give it an AI.
  role->AIController->SetOpenAI(false);
  Frames(2);
  EXPECT_FALSE(role->Get<Com_AI>());
  EXPECT_FALSE(Player().Get<Com_AI>());
}

TEST_F(CompanionTest, AWorkerHiredDuringTheDayGetsItsAIOnTheNextDay) {
  // Uses Create instead of Join, because Join would also make the new handler that the test holds
  // back until later.
  Create(kFriend);
  Player().AddEmployee(role, kFriend, false, ERelationship::Employee);
  EventUtil::DispatchEvent("Player_Add_Employee", {&*role});
  Frames(2);
  EXPECT_FALSE(role->Get<Com_AI>());
  SceneObject::Create("tomorrow's step")->Add<AIStepHandler_GirlFriend>();
  Frames(2);
  EXPECT_TRUE(role->Get<Com_AI>());
}

// The needs are taken away one by one: a full back sends the friend to the can, an empty supply to
// the supply place, and only then does it go to the hand location. In between, it has to stay
// where it is until the need is met.
TEST_F(CompanionTest, ServesItsNeedsByUrgency) {
  Friend()
      ->SetClearBagLocation({At(-4, 3), At(-2, 0), At(2, 0)}, pieces)
      ->SetSupplyLocation(Place(0, 2), false)
      ->SetHandLocation(Place(2, -2));
  BackCarrierManager* back = GiveBack(2);
  // The AIOutCom_Supply needed in the next line comes with the AI, which takes some frames to be
  // set up.
  Frames(2);
  role->Need<AIOutCom_Supply>()->SetSupplyPercent(0);

  ASSERT_TRUE(Reaches(At(-2, 0), 0.01f));  // both cans are equally near, so it takes the first in the list
  EXPECT_TRUE(StandsFor(2));
  back->Clear();
  ASSERT_TRUE(Reaches(At(0, 2), 0.01f));
  EXPECT_TRUE(StandsFor(2));
  // With false in SetSupplyLocation, a tenth of the supply is enough to leave; a box set with true
  // keeps the companion until it has everything.
  role->Need<AIOutCom_Supply>()->SetSupplyPercent(0.1f);
  EXPECT_TRUE(Reaches(At(2, -2)));
}

TEST_F(CompanionTest, ThrowsAtOnceWhenItFillsUpAtTheCan) {
  Friend()->SetClearBagLocation(Place(0, 0), pieces);
  BackCarrierManager* back = GiveBack(1);
  auto* thrower = role->Add<AIOutCom_TriggerThrow>()->SetRole(role);
  // Clears the back in place of a real throw, so a count of 0 shows that the throw was triggered.
  // SetInArea(true) makes the friend count as standing at the can already.
  thrower->SetThrowAction_SinglePos([back](Src_BaseRoleControl*, bool) { back->Clear(); })->SetInArea(true);
  RunFor(1);
  // One piece out of two isn't a full load, so nothing may be thrown although it stands at the
  // can.
  EXPECT_EQ(back->CollectedCrashTilesCount(), 1);
  GiveBack(2);
  Frames(4);
  EXPECT_EQ(back->CollectedCrashTilesCount(), 0);
}

TEST_F(CompanionTest, GoesUpToTheCanWhileItThrows) {
  constexpr float kPicture = 1 / 60.f;  // shorter than a physics step, so not every frame has one
  Friend()->SetClearBagLocation(Place(3, 0), pieces);
  BackCarrierManager* back = GiveBack(2);
  while (DistanceTo(At(3, 0)) > 1) Frames(1, kPicture);
  // The back is emptied one unit before the can, as if the throw had begun on the way; the friend
  // must still walk the rest, for which it has 40 frames or two thirds of a second.
  back->Clear();
  for (int frame = 0; frame < 40; frame++) Frames(1, kPicture);
  EXPECT_LT(DistanceTo(At(3, 0)), 0.1f);
}

TEST_F(CompanionTest, GoesOnAsBeforeOnceAWindowHasClosed) {
  Friend()->SetCollectItem(pieces)->SetJudgeInteractionUseCell(Grid(At(3, 0), kOne));
  // Reads the current path point anew on each call, so the two calls can be compared.
  const auto target = [&] { return role->AIController->CurPathPointPosition(); };
  ASSERT_TRUE(RunUntil([&] { return DistanceTo(At(0, 0)) > 0.5f; }));
  const Vec3 before = target();
  SceneObject* window = SceneObject::Create("window");
  window->Add<PauseGameCom_AwakeAndDestroy>();
  RunFor(1);
  DestroyNow(window);
  Time::SetScale(0);  // as during an advert
  RunFor(1);
  Time::SetScale(1);
  // Some frames for the planner to choose again. The goal must be exactly the old one, neither
  // lost nor replaced by a neighbouring cell.
  Frames(6);
  EXPECT_EQ(target(), before);
}

TEST_F(CompanionTest, AfterTheWorkItClearsUpAndThenTrailsThePlayer) {
  const auto things = std::make_shared<JudgeInteractionUseObj>(std::vector{Place(1, 1), Place(-1, 2)});
  Friend()
      ->SetClearBagLocation(Place(3, 0), pieces)
      ->SetCollectItem(pieces)
      ->SetJudgeInteractionUseObj({things});
  BackCarrierManager* back = GiveBack(0);
  // A child of pieces, the holder passed to SetCollectItem, so it counts as something to pick up.
  SceneObject* leftover = Place(-3, 0, pieces);

  ASSERT_TRUE(Reaches(At(-3, 0)));  // after the work it picks up pieces without first waiting ten seconds
  EXPECT_FALSE(things->IsHaveUnInteractedObj());
  Destroy(leftover);
  // The back is only half full, but when no work is left, even a part load has to go to the can.
  GiveBack(1);
  ASSERT_TRUE(Reaches(At(3, 0)));
  back->Clear();
  EXPECT_TRUE(TrailsThePlayer());
  // Sets the friend down four units behind the player, from where the straight way would end
  // behind him; it has to come to his side instead.
  role->MoveCtr()->ForceSettingPosition(Player().Object()->Position() - kForward * 4.f);
  ASSERT_TRUE(TrailsThePlayer());
  const Vec3 gap = role->Object()->Position() - Player().Object()->Position();
  EXPECT_GT(std::abs(gap.x), std::abs(gap.z)) << "the companion stands between the player and the camera";
  EXPECT_FALSE(role->Get<AICom_BehaviourBase>());
}

TEST_F(CompanionTest, WithoutAnywhereToGoItTrailsThePlayerAndDoesNoWork) {
  const Vec3 thing = At(-3, 3);
  const auto things = std::make_shared<JudgeInteractionUseObj>(std::vector{Place(-3, 3)});
  Friend()->SetJudgeInteractionUseObj({things});
  Player().MoveCtr()->ForceSettingPosition(At(3, 0));
  ASSERT_TRUE(TrailsThePlayer());
  // The thing lies more than six units from the player, so coming within two units of it would
  // mean that the friend had left him for the work.
  EXPECT_FALSE(Reaches(thing, 2, 4));
  EXPECT_TRUE(things->IsHaveUnInteractedObj());
}

TEST_F(CompanionTest, WorkThatEndsWhileItWaitsAtTheBoxDoesNotFreezeIt) {
  const auto things = std::make_shared<JudgeInteractionUseObj>(std::vector{Place(-3, 3)});
  Friend()
      ->SetHandLocation(Place(1, 0))
      ->SetSupplyLocation(Place(3, 0), true)
      ->SetJudgeInteractionUseObj({things});
  ASSERT_TRUE(Reaches(At(1, 0)));
  ASSERT_TRUE(RunUntil([&] { return role->AIController->IsStopMove(); }));
  // Half a supply, and then the end of the work: the friend must neither leave the box early nor
  // wait there for good.
  role->Need<AIOutCom_Supply>()->SetSupplyPercent(0.5f);
  role->Add<AIOutCom_WorkForceEnd>();

  ASSERT_TRUE(Reaches(At(3, 0), 0.01f));  // waits at the box until it is fully supplied
  EXPECT_TRUE(StandsFor(1));
  role->Need<AIOutCom_Supply>()->SetSupplyPercent(1);
  EXPECT_TRUE(TrailsThePlayer());
}

TEST_F(CompanionTest, ChoosingAndWalkingAllocateNothing) {
  const CellJudges work = Grid(At(0, 0), {7, 0, 7});
  Friend()
      ->SetClearBagLocation(Place(3, 0), pieces)
      ->SetCollectItem(pieces)
      ->SetJudgeInteractionUseCell(work);
  GiveBack(0);
  // Dog() below puts the dog into role, so the friend's object is kept here for the mowing.
  const Ref<SceneObject> walker = role->Object();
  Dog()->SetClearBagLocation(Place(3, 0), pieces)->SetCollectItem(pieces)->SetFollowTarget(walker);
  const auto mow = [&](int frames) {
    for (int i = 0; i < frames; i++) {
      // The test cuts the cells under the friend itself, so that it keeps having to choose new
      // ones.
      work[0]->SetInteracted2(walker->Position(), 0.6f, kFriend);
      Frames();
    }
  };
  mow(150);  // until lists have grown to their final size, because growing allocates
  const int before = work[0]->InteractedCount();
  EXPECT_EQ(CountAllocations([&] { mow(250); }), 0);
  // Without this check, a friend that stood still would pass as well, since standing allocates
  // nothing.
  EXPECT_GT(work[0]->InteractedCount(), before + 10);
}

TEST_F(CompanionTest, TakesARunUpForWorkUnderItsFeet) {
  const CellJudges work = Grid(At(0, 0), {0.6f, 0, 0.6f});
  Friend()->SetCollectItem(pieces)->SetJudgeInteractionUseCell(work);
  const auto isDone = [&] {
    // The tool works 1.3 units ahead with a radius of 0.6, so it covers 0.7 to 1.9 units in front
    // of the friend and misses what lies under its feet. The friend must move away and turn back
    // to finish.
    work[0]->SetInteracted(role->Object()->ToWorld(kForward * 1.3f), 0.6f, kFriend);
    return work[0]->IsAllInteracted();
  };
  EXPECT_TRUE(RunUntil(isDone, 3));
}

TEST_F(CompanionTest, KeepsStillUntilTheSleepingDogHasCalmedDown) {
  Friend()->SetHandLocation(Place(4, 0));
  ASSERT_TRUE(Reaches(At(1, 0)));
  auto* sleeper = pieces->Add<GameTaskObjCom_SleepMan>();
  // Switched off, the component can't change the percentage between the checks.
  sleeper->SetEnabled(false);  // only its wakePercent is needed
  sleeper->wakePercent = 60;
  role->Add<AIInterruptCom_SleepMan90>()->SetBal(sleeper);
  EXPECT_TRUE(StandsFor(1));
  role->AIController->StartMove();  // as the game does once a piece that the companion threw has landed
  Frames();
  // The order to start must not override the interruption while the percentage is still 60.
  EXPECT_TRUE(StandsFor(1));
  sleeper->wakePercent = 0;
  EXPECT_TRUE(Reaches(At(4, 0)));
}

TEST_F(CompanionTest, CutsTheHedgeWhileTheChargeLasts) {
  const CellJudges hedge = Grid(At(2, 3) + kUp, {2, 2, 0}, EPlaneModel::XY);
  Friend()
      ->SetSupplyLocation(Place(-3, 0), false)
      ->SetJudgeInteractionUseCell(hedge)
      ->SetCutGrassWallWork(Place(0, 2));
  auto* worker = role->Add<Src_RoleCutGrassWall>();
  ASSERT_TRUE(RunUntil([&] { return worker->IsPrepareToCut; }));
  // The hedge is two units wide around x = 2 and so begins at x = 1; the friend gets ready close
  // to that end, on the line of the place it was given.
  EXPECT_LT(DistanceTo(At(1.05f, 2)), 0.11f);

  SceneObject* head = Place(0, 2.5f);
  role->Need<AIOutCom_CutGrassWallSaw>()->SetSawTs(head);
  auto* work = role->Get<AIWorkCom_CutGrassWall>();
  // The test marks the cells around the head, about eight at a time with a radius of 0.4 and cells
  // of 0.25. More than 20 can only come from a head that is led along the hedge.
  ASSERT_TRUE(RunUntil([&] {
    hedge[0]->SetInteracted(head->Position(), 0.4f, kFriend);
    return hedge[0]->InteractedCount() > 20;
  }));
  // The head may move across the hedge but not towards it or away from it.
  EXPECT_EQ(head->Position().z, At(0, 2.5f).z);

  PauseGame::pauseGameViewNum = 1;
  const float charge = work->currElectricity;
  EXPECT_LT(charge, work->originElectricity);
  RunFor(1);
  // Compared exactly, because a paused game must not use up the slightest charge.
  EXPECT_EQ(work->currElectricity, charge);
  // The counter is static, so it has to go back to 0 before the work can go on.
  PauseGame::pauseGameViewNum = 0;

  // Just above zero, so that the work itself uses up the rest and ends in its ordinary way.
  work->currElectricity = 0.001f;
  EXPECT_TRUE(Reaches(At(-3, 0)));
  EXPECT_TRUE(worker->ShouldReturnToWalkState);
  EXPECT_FALSE(work->isWorking);
}

TEST_F(CompanionTest, ADogBringsEachPieceAndComesBackToHeel) {
  Dog()->SetClearBagLocation(Place(3, 0), pieces)->SetCollectItem(pieces)->SetFollowTarget(Player().Object());
  BackCarrierManager* back = GiveBack(0);
  ASSERT_TRUE(Reaches(Player().Object()->Position(), 1.5f));
  RunFor(0.2f);
  EXPECT_TRUE(StandsFor(2));
  EXPECT_TRUE(Plays("Dog_idle", 0));

  SceneObject* piece = Place(-2, 0, pieces);
  // The dog lay idle at heel, so a new piece has to get it running within 0.7 seconds.
  EXPECT_TRUE(Plays("Dog_Run", 0.7f));
  ASSERT_TRUE(Reaches(At(-2, 0)));
  // The test takes the piece away and loads the dog by hand, since nothing here picks it up.
  Destroy(piece);
  GiveBack(1);
  ASSERT_TRUE(Reaches(At(3, 0)));
  back->Clear();
  EXPECT_TRUE(Reaches(Player().Object()->Position(), 1.5f));
}

TEST_F(CompanionTest, AWateringDogFillsUpFirstAndEndsItsActBeforeItRefills) {
  Dog()
      ->SetAddGrassWork()
      ->SetSupplyLocation(Place(-2, 0), false)
      ->SetJudgeInteractionUseCell(Grid(At(2, 0), kOne));
  // Nobody has filled the supply yet, so the dog goes to the water before the grass.
  ASSERT_TRUE(Reaches(At(-2, 0)));
  auto* water = role->Get<AIOutCom_Supply>();
  water->SetSupplyPercent(1);
  ASSERT_TRUE(Plays("Dog_addGrass"));
  EXPECT_LT(DistanceTo(At(2, 0)), 0.8f);
  EXPECT_TRUE(role->Object()->FindChild("Fx_狗_浇水"));
  EXPECT_TRUE(role->Object()->FindChild("Fx_狗_湿漉漉"));

  water->SetSupplyPercent(0);
  // The supply is gone, but the act has to play to its end before the dog turns to the water.
  EXPECT_TRUE(StandsFor(0.8f));
  EXPECT_FALSE(role->Object()->FindChild("Fx_狗_湿漉漉"));
  EXPECT_TRUE(Reaches(At(-2, 0)));

  water->SetSupplyPercent(1);
  Frames(2);
  // The work ends right after the dog has filled up, and it still has to shake off the water;
  // success then removes the effect at once.
  role->Add<AIOutCom_WorkForceEnd>();
  RunFor(0.1f);
  EXPECT_TRUE(role->Object()->FindChild("Fx_狗_湿漉漉"));
  Step().Success();
  Frames(2);
  EXPECT_FALSE(role->Object()->FindChild("Fx_狗_湿漉漉")) << "it would drip in the photo";
}

TEST_F(CompanionTest, APolishingDogGetsMuddyAsItsWaterRunsOutButNeverBlack) {
  Dog()
      ->SetDogPolishWork()
      ->SetSupplyLocation(Place(0, 0), true)
      ->SetJudgeInteractionUseCell(Grid(At(2, 0), kOne));
  RunFor(0.5f);
  role->Need<AIOutCom_Supply>()->SetSupplyPercent(0.25f);
  ASSERT_TRUE(Plays("Dog_polish"));
  Frames();
  const auto coat = [&] {
    return role->NeedInChildren<engine::SkinnedMeshRenderer>()->SharedMaterial()->GetColour("_Color");
  };
  const Color muddy = coat();
  // The blue part of the coat's colour stands for the dirt: the less water is left, the lower it
  // gets, but never below 0.3.
  EXPECT_LT(muddy.b, 0.75f);
  role->Need<AIOutCom_Supply>()->SetSupplyPercent(0);
  Frames();
  EXPECT_LT(coat().b, muddy.b);
  EXPECT_GE(coat().b, 0.3f);
}

TEST_F(CompanionTest, ADiggingDogKeepsItsLoadUntilItHasDug) {
  Dog()
      ->SetDogShovelWork()
      ->SetClearBagLocation(Place(-2, 0), pieces)
      ->SetJudgeInteractionUseCell(Grid(At(2, 0), kOne));
  GiveBack(0);
  RunFor(0.5f);
  ASSERT_TRUE(Plays("Dog_Dig"));
  // The back is filled in the middle of digging; the dog has to finish the hole first and only
  // then go to the can.
  GiveBack(2);
  EXPECT_TRUE(StandsFor(0.9f));
  EXPECT_TRUE(Reaches(At(-2, 0)));
}

TEST_F(CompanionTest, BehindAWindowADogNeitherBeginsToDigNorGoesOn) {
  Dog()
      ->SetDogShovelWork()
      ->SetClearBagLocation(Place(-2, 0), pieces)
      ->SetJudgeInteractionUseCell(Grid(At(2, 0), kOne));
  // The window must open while the dog is on its way, so that it could arrive behind it and begin
  // to dig.
  ASSERT_TRUE(RunUntil([&] { return DistanceTo(At(0, 0)) > 0.5f; }));
  Ref<SceneObject> window = SceneObject::Create("window");
  window->Add<PauseGameCom_AwakeAndDestroy>();
  EXPECT_FALSE(Plays("Dog_Dig", 2));
  DestroyNow(window);
  ASSERT_TRUE(Plays("Dog_Dig"));
  // The second window opens during the digging, which must give way to idling within a tenth of a
  // second.
  SceneObject::Create("window")->Add<PauseGameCom_AwakeAndDestroy>();
  EXPECT_TRUE(Plays("Dog_idle", 0.1f));
}

TEST_F(CompanionTest, ADogThatIsPushedOffItsHoleStillCarriesToTheCan) {
  Dog()
      ->SetDogShovelWork()
      ->SetClearBagLocation(Place(-2, 0), pieces)
      ->SetJudgeInteractionUseCell(Grid(At(2, 0), kOne));
  GiveBack(0);
  RunFor(0.5f);
  ASSERT_TRUE(Plays("Dog_Dig"));
  // Both the goal and the place are changed, so the dog isn't simply walking back to its hole.
  role->AIController->GoToTargetPosition(At(2, 3));
  role->MoveCtr()->ForceSettingPosition(At(2, 3));
  GiveBack(2);
  EXPECT_TRUE(Reaches(At(-2, 0)));
}

TEST_F(CompanionTest, AFetchingDogGoesToTheBoxOnlyAfterThePlayer) {
  const auto slots = std::make_shared<JudgeInteractionUseObj>(std::vector{Place(-3, 2)});
  SceneObject* box = Place(2, 0);
  box->name = "GetTileTrigger";
  box->Add<engine::SphereCollider>()->SetTrigger(true);
  Dog()
      ->SetDogCheckTilingFurniture()
      ->SetHandLocation(box)
      ->SetJudgeInteractionUseObj({slots})
      ->SetFollowTarget(Player().Object());
  // The player is still away from the box, so for three seconds the dog must not go there by
  // itself.
  EXPECT_FALSE(Reaches(At(2, 0), 0.1f, 3));

  Player().MoveCtr()->ForceSettingPosition(At(2.3f, 0));
  // The player stands 0.3 units from the box, so the dog can't reach its middle and gets a wider
  // tolerance.
  ASSERT_TRUE(Reaches(At(2, 0), 0.4f));  // beside the player
  role->Need<AIOutCom_Hand>()->SetHandObjCount(1);
  EXPECT_TRUE(Reaches(At(-3, 2)));  // the player's hands are empty, so the dog lays its own tile
}

// Wakes the dog from within its own OnFrame, and then switches itself off so that the next frame
// doesn't add a second AICom_SleepDog.
class Alarm : public Component {
  void OnFrame() override {
    Add<AICom_SleepDog>();
    SetEnabled(false);
  }
};

// The dog is woken in the middle of a frame, and the physics step that comes next needs its role.
TEST_F(CompanionTest, AWokenDogHasItsRoleBeforeItsFirstStepAndChasesThePlayer) {
  // The dog isn't hired, so no handler gives it an AI; what it does comes from AICom_SleepDog.
  Create(kDog);
  role->Object()->Child(0)->SetActive(false);
  role->Add<Alarm>();
  Frames(2);
  EXPECT_THAT(TakeErrors(), IsEmpty());

  const Vec3 player = Player().Object()->Position();
  // The dog has to start further away than the 2.5 units at which it barks, or no chase would be
  // seen.
  ASSERT_GT(DistanceTo(player), 3);
  ASSERT_TRUE(Plays("Dog_bark"));
  EXPECT_NEAR(DistanceTo(player), 2.5f, 0.1f);
  EXPECT_LT(Angle(role->Object()->Forward(), Flat(player - role->Object()->Position())), 1);
  Player().MoveCtr()->ForceSettingPosition(At(3, 3));
  // The player has gone, but the dog first finishes barking and rests for at least 3.5 seconds
  // before it chases him again.
  EXPECT_TRUE(Plays("Dog_idle", 3.1f));
  EXPECT_TRUE(StandsFor(3.5f));
  EXPECT_TRUE(Reaches(At(3, 3), 2.5f));
}

}  // namespace

/*
 * Plays the race event from its button in the main interface through start, running, finish and
 * prize. The fixture sets a fixed clock, removes the stored race and loads the home scene, so each
 * test begins in the same morning without a race. Days of work move the player and passing time
 * moves the rivals. The stored steps and the figures in the venue are read separately, because
 * figures catch up with the record only when the window is opened.
 */
#include <set>

#include "app/day_bot.h"
#include "engine/animation/animator.h"
#include "engine/graphics/camera.h"
#include "engine/scene/scenes.h"
#include "framework/const_strings.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "staff/activities/race_event_behaviour.h"
#include "staff/activities/race_gift_reward.h"
#include "support/frame_budget.h"
#include "support/wardrobe_test.h"

namespace {

class Race : public WardrobeTestBase {
 protected:
  static constexpr int kMinute = 60, kDay = 24 * 60 * kMinute;
  // Eight in the morning, in seconds, on a fixed day. Tests count from it: 300 and then 600
  // minutes later it is 23:00 of the same day.
  static constexpr int64_t kMorning = 20'000 * int64_t{kDay} + 8 * 60 * kMinute;
  // Figures run towards negative z, so dividing a position by this gives steps: z = -5 is five
  // steps.
  static constexpr float kStep = -1;  // how far a step moves a figure along z

  Race() {
    // The clock and the empty record must be in place before the scene loads, since loading is
    // when the race reads them.
    Time::Script(kMorning);
    StaffSaveData::File().Remove(ConstStrings::MetaHandle_RaceEventStorageData);
    ComeHome();
  }

  void AwaitRace() {
    ASSERT_TRUE(RunUntil([] { return Hub() && Hub()->isConvertEnd && Event() && Event()->miniGame; },
                         kMaxLoadSeconds));
  }
  void ComeHome(int daysOfWork = 0) {
    // The days are added before the scene is loaded, so the race finds them when the player
    // arrives, as after real work.
    GameData::LevelIncrease(daysOfWork);
    Reload();
    AwaitRace();
  }
  void Reload() {
    UI::destroyView<StaffView_MainUI>();  // as when the player leaves for work
    OpenScene("Staff_MainScene");
  }
  void RelaunchAfter(int seconds) {
    // The target time is worked out before the relaunch and set between it and Enter, so the game
    // loads under the new time. A negative number of seconds puts the clock back.
    const int64_t then = Time::UtcSeconds() + seconds;
    Relaunch();
    Time::Script(then);
    Enter();
    AwaitRace();
  }
  void Wait(int seconds) {
    Time::Skip(seconds);
    // The extra second gives the running game time to notice the jump, so slightly more time
    // passes than was asked for.
    RunFor(1.1f);
  }
  void Start() {
    Use("raceEventBtn");
    Use("RaceStart/btn_start");
  }
  // Picks a card and waits for the buttons. Returns the skins of all three cards.
  std::vector<int> Pick(int card) {
    EXPECT_TRUE(RunUntil([] { return Sounds("宝箱开启"); }));
    EXPECT_TRUE(RunUntil([] { return Node("tip_chooseOne")->IsActive(); }));
    KeepPicture("race_6_cards");
    // Cards are counted from 0 here but from 1 in the interface, so card 0 is card_1. The skins
    // come back in card order, which lets a caller use the same index for the card it picked.
    Use(Concat("RacePrize/card_", card + 1));
    EXPECT_TRUE(RunUntil([] { return engine::FindControl("btn_claimOne"); }));
    std::vector<int> skins;
    for (const auto* item : Node("RacePrize")->GetAllInChildren<StaffItem_RaceEvent_SkinItem>())
      skins.push_back(item->SkinId());
    return skins;
  }

  static Ref<RaceEventBehaviour> Event() { return LaunchComs::GetCom<RaceEventBehaviour>(); }
  static SceneObject* Node(std::string_view name) { return Ui().Object()->NeedInChildren(name); }
  static std::string TextOf(std::string_view window, std::string_view name) {
    return Node(window)->NeedInChildren(name)->NeedInChildren<engine::Text>()->GetText();
  }
  static bool ButtonShows(std::string_view part) {
    return Node("raceEventBtn")->NeedInChildren(part)->IsActive();
  }
  // What the record says. StepsShown reads the figure's place instead, and the two may differ
  // while the window is open or the figures still walk.
  static int Steps(int lane) { return Event()->storageData.miniGameData.manDatas.Get(lane).currForwardNums; }
  // Lane 2 is left out because it is the player's own.
  static std::vector<int> RivalSteps() { return {Steps(0), Steps(1), Steps(3), Steps(4)}; }
  static int AllRivalSteps() { return Steps(0) + Steps(1) + Steps(3) + Steps(4); }
  static SceneObject* Venue() { return engine::FindInScene("RaceVenue"); }
  static SceneObject* Figure(int lane) { return Venue()->NeedChild("RoleNode")->NeedChild(lane); }
  static float StepsShown(int lane) { return Figure(lane)->LocalPosition().z / kStep; }
  static std::string_view Does(int lane) {
    return Figure(lane)->NeedInChildren<engine::Animator>()->StateName();
  }
};

TEST_F(Race, RivalsAWholeRaceAheadOrBehindAreInView) {
  Start();
  RunFor(2);
  const auto* camera = Venue()->NeedInChildren<engine::Camera>();
  for (const int lane : {0, 4}) {
    for (const int steps : {-5, 5}) {
      // Tries the outermost lanes at five steps either way, the length of a race, at face height.
      // Both screen coordinates must lie between 0.03 and 0.97 of the picture.
      const Vec3 face = Figure(lane)->Position() + Vec3(0, 1.8f, kStep * steps);
      const Vec2 seen = Vec2(camera->WorldToScreen(face)) / camera->PixelSize();
      EXPECT_NEAR(seen.x, 0.5f, 0.47f) << lane << " at " << steps;
      EXPECT_NEAR(seen.y, 0.5f, 0.47f) << lane << " at " << steps;
    }
  }
}

TEST_F(Race, IsWonByPlayingDaysAndItsPrizeIsInTheWardrobe) {
  EXPECT_TRUE(ButtonShows("dot"));
  EXPECT_FALSE(ButtonShows("Icon_Medal"));
  Use("raceEventBtn");
  KeepPicture("race_1_start");
  Use("RaceStart/btn_start");
  EXPECT_EQ(TextOf("RaceRunning", "timer"), "00:30:00");
  RunFor(2);
  KeepPicture("race_2_running");
  Use("btn_goOn");
  EXPECT_TRUE(ButtonShows("Icon_Medal"));
  EXPECT_FALSE(ButtonShows("dot"));

  const Ref<DayBot> player = DayBot::Begin(5);
  ASSERT_TRUE(RunUntil([&] { return player->HasEnded(); }, 2000));
  AwaitRace();
  RunFor(3);
  // The trailing space belongs to the object's name.
  EXPECT_TRUE(ButtonShows("dot") && ButtonShows("TextFinished "));
  Use("raceEventBtn");
  EXPECT_EQ(TextOf("RaceFinish", "rank"), "#1");
  RunFor(6);
  EXPECT_NEAR(StepsShown(kPlayerLane), 5, 1e-3);
  EXPECT_EQ(Does(kPlayerLane), "success");
  KeepPicture("race_5_won");

  // Closing the window must not lose the prize or the pose: the dot goes, but opening it again
  // shows the winner as before.
  Use("RaceFinish/btn_close");  // without taking the prize yet
  RunFor(1);
  EXPECT_FALSE(Venue()->IsActive() || ButtonShows("dot"));
  Use("raceEventBtn");
  EXPECT_EQ(Does(kPlayerLane), "success");
  Use("RaceFinish/btn_continue");

  std::vector<int> prize = Pick(0);
  KeepPicture("race_7_picked");
  // Tapping twice must pay once, which the stack counts of 1 at the end confirm. The first box
  // gives all three cards and the second only the picked one, so four different skins are
  // expected.
  TapTwice("btn_claimAll");
  const std::vector<int> second = Pick(1);
  EXPECT_EQ(TextOf("RacePrize", "boxTip"), "0");
  TapTwice("btn_claimOne");
  prize.push_back(second[1]);
  ASSERT_TRUE(RunUntil([] { return !Node("RacePrize")->IsActive(); }));
  EXPECT_EQ(std::set(prize.begin(), prize.end()).size(), 4u);
  EXPECT_FALSE(Node("raceEventBtn")->IsActive());

  RunFor(1);
  Use("btnSkin");
  EXPECT_TRUE(Wardrobe().Object()->IsActive());
  EXPECT_THAT(ItemDataSystem::GetTypeItemsFromSaveData(ItemTypeEnum::皮肤), testing::ElementsAreArray(prize));
  for (const int skin : prize) EXPECT_EQ(ItemDataSystem::GetStackCount(skin), 1);
}

TEST_F(Race, BoxesThatWereNotClaimedWaitBehindTheButtonAndEachPaysOnce) {
  const auto skinsOwned = [] { return ItemDataSystem::GetTypeItemsFromSaveData(ItemTypeEnum::皮肤).size(); };
  Start();
  Time::Skip(kDay);  // a race started yesterday and won today can be run again today
  ComeHome(5);
  Use("raceEventBtn");
  Use("RaceFinish/btn_continue");
  Pick(0);

  // A card was picked but nothing claimed, so after the relaunch the same box must be offered
  // again.
  RelaunchAfter(kMinute);
  EXPECT_TRUE(ButtonShows("dot") && ButtonShows("TextFinished "));
  Use("raceEventBtn");
  Pick(0);
  ASSERT_TRUE(TapOn("btn_claimAll"));

  RelaunchAfter(kMinute);  // while the cards fly; the prize must come before the next race
  EXPECT_EQ(skinsOwned(), 3u);
  Use("raceEventBtn");
  Pick(1);
  ASSERT_TRUE(TapOn("btn_claimOne"));
  ASSERT_TRUE(RunUntil([] { return !Node("RacePrize")->IsActive(); }));
  EXPECT_EQ(skinsOwned(), 4u);
  RunFor(1);
  Start();
  EXPECT_TRUE(Node("RaceRunning")->IsActive());
}

TEST_F(Race, IsLostByTheClockWhileHeWatchesAndCanBeRunAgain) {
  Start();
  // Together with the seven seconds below this stays just short of the 30 minutes of a race. The
  // next wait takes the clock past the end.
  Wait(29 * kMinute);
  EXPECT_TRUE(Node("RaceRunning")->IsActive());
  EXPECT_EQ(AllRivalSteps(), 9);
  RunFor(7);
  for (int lane = 0; lane < kRaceLanes; ++lane)
    EXPECT_EQ(StepsShown(lane), 0) << "the new steps must only be shown when he opens the window again";
  Wait(kMinute);
  RunFor(1);
  ASSERT_TRUE(Node("obj_fail")->IsActive());
  EXPECT_FALSE(Node("RaceRunning")->IsActive() || Node("obj_win")->IsActive());
  // Rivals level with the player do not push him down. He has no steps, so with rivals at 3, 2, 4
  // and 0 one is level and he is 5 - 1 = 4th.
  EXPECT_EQ(TextOf("RaceFinish", "rank"), Concat("#", 5 - std::ranges::count(RivalSteps(), 0)));
  EXPECT_EQ(Does(kPlayerLane), "idle_base");
  RunFor(5);
  KeepPicture("race_8_lost");

  Use("RaceFinish/btn_continue");
  EXPECT_EQ(TextOf("RaceStart", "timer"), "24:00:00");
  EXPECT_FALSE(Node("RacePrize")->IsActive());
  Use("RaceStart/btn_start");
  // The figures of the lost race must be gone, not standing beside those of the new one.
  ASSERT_EQ(Venue()->NeedChild("RoleNode")->ChildCount(), kRaceLanes);
  for (int lane = 0; lane < kRaceLanes; ++lane) EXPECT_EQ(StepsShown(lane), 0);
  EXPECT_EQ(Event()->miniGame->manDataHandler.playerRank, 1);
}

TEST_F(Race, DaysWorkedAfterALossMoveOnlyTheRivals) {
  Start();
  ComeHome(2);
  Wait(31 * kMinute);
  ASSERT_TRUE(MetaHandler::RaceEvent::OpenData::finishData().isFail);
  // With the two days from before the loss this would make seven, enough to win. The race is
  // already lost, so his figure must stay at 2 while the rivals' results still show.
  ComeHome(5);
  Use("raceEventBtn");
  EXPECT_NE(TextOf("RaceFinish", "rank"), "#1");
  RunFor(7);
  KeepPicture("race_8_lost_and_worked");
  EXPECT_NEAR(StepsShown(kPlayerLane), 2, 1e-3);
  for (int lane = 0; lane < kRaceLanes; ++lane)
    EXPECT_EQ(Does(lane), Steps(lane) == 5 ? "success" : "idle_base") << "lane " << lane;
}

TEST_F(Race, GoesOnAfterARelaunchAndTheFiguresWalkOnlyTheNewSteps) {
  Start();
  GameData::LevelIncrease(2);
  RelaunchAfter(10 * kMinute + 20);
  EXPECT_EQ(Steps(kPlayerLane), 2);
  EXPECT_EQ(AllRivalSteps(), 3);
  KeepPicture("race_3_button");

  const engine::Camera* house = engine::Camera::Main();
  const Vec3 houseEye = house->Object()->Position();
  Use("raceEventBtn");
  // 30:00 less 10:20 leaves 19:40, and the seconds spent loading stay within the same minute.
  EXPECT_THAT(TextOf("RaceRunning", "timer"), testing::StartsWith("00:19:"));
  const SceneObject* lens = Venue()->NeedChild("RaceCamera_Real");
  const Vec3 firstLook = lens->Position();
  EXPECT_EQ(Figure(kPlayerLane)->Need<StaffNpcGenerator>()->head, Hub()->roleLogic->generator()->head);
  // The camera moves first and the figures wait at the start. Only then do they walk, so 2.25
  // seconds after opening the player has made one of his two steps.
  RunFor(1.35f);
  EXPECT_EQ(StepsShown(kPlayerLane), 0);
  EXPECT_GT(Distance(lens->Position(), firstLook), 1);
  RunFor(0.9f);
  EXPECT_NEAR(StepsShown(kPlayerLane), 1, 0.1);

  // Opens the window again while the figures are walking.
  const Ref<SceneObject> figure = Figure(kPlayerLane);
  ASSERT_TRUE(TapOn("RaceRunning/btn_close"));
  Use("raceEventBtn");
  RunFor(3);
  // Opening the window again must keep the same figures and finish their walk, not build new ones.
  // The house camera must stay the main one and unmoved throughout.
  EXPECT_EQ(Figure(kPlayerLane), figure.Get());
  for (int lane = 0; lane < kRaceLanes; ++lane) EXPECT_NEAR(StepsShown(lane), Steps(lane), 1e-3);
  EXPECT_TRUE(figure->NeedInChildren("arrow 1")->IsActive());
  EXPECT_EQ(engine::Camera::Main(), house);
  EXPECT_LT(Distance(house->Object()->Position(), houseEye), 0.01f);
  KeepPicture("race_4_ahead");
}

TEST_F(Race, GoesOnThroughShortVisitsAfterAClockThatWasAheadIsPutRight) {
  Time::Script(kMorning + 3 * kDay);
  Start();
  RelaunchAfter(-3 * kDay);
  // Four visits of two minutes make 8, so 22 minutes less a few seconds remain. Putting the clock
  // back three days must neither use up nor add to the 30 minutes.
  for (int visit = 0; visit < 4; ++visit) RelaunchAfter(2 * kMinute);
  Use("raceEventBtn");
  EXPECT_THAT(TextOf("RaceRunning", "timer"), testing::StartsWith("00:21:"))
      << "the visits must not restart the clock";
  EXPECT_GT(AllRivalSteps(), 0);
}

TEST_F(Race, FinishedWorkWinsEvenIfHeComesHomeLateAndTheNextRaceIsOnANewDay) {
  Start();
  // Seven days are more than the five steps of a race, so the surplus must be cut off. They also
  // count before the clock does, although 300 minutes have passed.
  GameData::LevelIncrease(7);
  RelaunchAfter(300 * kMinute);
  // The rivals were due 20 steps, enough for all four to finish. Each is held at 4 at most, so
  // that none shares the line with a winner.
  EXPECT_TRUE(Logged("Npc要走几次?:20 "));
  EXPECT_EQ(Steps(kPlayerLane), 5);
  EXPECT_THAT(RivalSteps(), testing::Each(testing::Le(4)));

  // The player has every skin but one, which must be offered along with two others.
  std::vector<int> skins = AllSkins();
  std::erase(skins, kFineShoes);
  Give(skins);
  Use("raceEventBtn");
  Use("RaceFinish/btn_continue");
  const std::vector<int> offered = Pick(2);
  EXPECT_THAT(offered, testing::Contains(kFineShoes));
  EXPECT_EQ(std::set(offered.begin(), offered.end()).size(), 3u);

  Use("btn_claimOne");
  Pick(0);
  Use("btn_claimOne");

  RelaunchAfter(600 * kMinute);  // until an hour before midnight
  EXPECT_FALSE(Node("raceEventBtn")->IsActive());
  // This passes midnight while he is at home. A new day alone does not bring the button back;
  // loading the scene does.
  Wait(61 * kMinute);
  EXPECT_FALSE(Node("raceEventBtn")->IsActive()) << "the button must only appear when he comes home";
  ComeHome();
  Start();
  EXPECT_TRUE(Node("RaceRunning")->IsActive());
  EXPECT_EQ(Steps(kPlayerLane), 0);
}

TEST_F(Race, RivalsCrossTheLineOnlyOfALostRaceAndStopThere) {
  // Adds 1440 minutes to the race, so it still runs after the four hours below and the rivals can
  // be seen waiting one step before the line.
  Event()->op->progressCountDownMins += kDay / kMinute;
  Start();
  Use("btn_goOn");
  for (int hour = 0; hour < 4; ++hour) Wait(60 * kMinute);
  EXPECT_THAT(RivalSteps(), testing::Each(4));
  Wait(kDay);
  // The first day already ends the race. The second shows that the rivals stay at 5 afterwards.
  Wait(kDay);
  ASSERT_TRUE(MetaHandler::RaceEvent::OpenData::finishData().isFail);
  EXPECT_THAT(RivalSteps(), testing::Each(5));
  EXPECT_EQ(MetaHandler::RaceEvent::OpenData::playerRank(), 5);
}

TEST_F(Race, TheVenueOverAnyFurnishedHouseKeepsTheBudget) {
  MeetCompanion();
  engine::Saves::Player().Set(ConstStrings::petList, std::vector{101});
  Start();
  Use("btn_goOn");
  for (int house = 1; house <= 4; ++house) {
    SwitchTo(house);
    OpenAllRooms();
    for (const Ref<StaffRoom> room : House()->rooms) {
      for (const Ref<StaffFurnitureNode> group : room->StaffFurnitureNodes()) group->Using2(3);
    }
    PutPlayer(house == 4 ? Vec3(13, 0, -3.2f) : Vec3(0, 0, 4));
    RunFor(4);
    // A new budget for each house, started only after the house has settled, so that furnishing it
    // does not count. The race stays running, so the button opens the running window each time.
    const FrameBudget budget;
    RunFor(0.2f);  // the first frames of a house also draw its shadow maps
    Use("raceEventBtn");
    RunFor(2);
    Use("btn_goOn");
  }
}

TEST_F(Race, ARecordWithAnUnknownRunnerIsReportedAndTheRaceCanStillBeRun) {
  Start();
  // Spoils one runner and saves it, so that the next homecoming loads a record that cannot be
  // used. Exactly one error naming the record is expected, and a new race must start from a clean
  // state.
  Event()->storageData.miniGameData.manDatas[3].runningManIdx = 17;
  Event()->SaveStorageData();
  ComeHome();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("MetaHandle_RaceEventStorageData")));
  Start();
  EXPECT_TRUE(Node("RaceRunning")->IsActive());
}

TEST_F(Race, TheRulesCanBeShownAndClosed) {
  Use("raceEventBtn");
  Use("RaceStart/btn_rules");
  KeepPicture("race_9_rules");
  Use("RaceDetails/btn_close");
  EXPECT_TRUE(!Node("RaceDetails")->IsActive() && Node("RaceStart")->IsActive());
}

TEST_F(Race, SwitchedOffItNeverShowsItsButton) {
  Event()->op->isOpen = false;
  // ComeHome cannot be used here, because it waits for the event to exist, and with the event
  // switched off the test expects that there is none.
  Reload();
  ASSERT_TRUE(RunUntil([] { return Hub() && Hub()->isConvertEnd && !Event(); }, kMaxLoadSeconds));
  EXPECT_FALSE(Node("raceEventBtn")->IsActive());
}

}  // namespace

/*
 * Plays the world map through its own controls and checks what a player would see: the stages of
 * the houses, the car, the buttons, the marker and the camera. OpenMap puts a test on a given day,
 * and loops over separate days call Relaunch first so that each case starts from a new launch.
 * SkipDay and DriveOn replace the map, so the helpers ask for Map() and View() anew at each use
 * instead of keeping them. Several tests create a FrameBudget only after OpenMap has returned,
 * which leaves the first loading out of it.
 */
#include "engine/animation/path.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "state/game_config.h"
#include "state/tables/new_config.h"
#include "support/frame_budget.h"
#include "support/map_test.h"
#include "support/tables.h"
#include "world_map/world_room.h"
#include "world_map/world_view_parts.h"

namespace {

class WorldMap : public MapTest {
 protected:
  // The stage that each house shows, counted from 1.
  static std::string Stages() {
    // Each active stage adds a digit, so "2111" means that house 1 shows its second stage and the
    // others their first. A house with two active stages would make the string longer and fail the
    // comparison.
    std::string stages;
    for (const Ref<WorldRoom>& house : Map().houses) {
      for (const SceneObject* stage : house->workNodeRoot->Children()) {
        if (stage->IsActiveSelf()) stages += Concat(stage->Index() + 1);
      }
    }
    return stages;
  }
  static int CarAt() {
    // The match is exact, so a car between two houses gives 0, as does one that has not yet
    // reached its first house.
    for (const Ref<WorldRoom>& house : Map().houses) {
      if (Map().cm_dollyCart->Position() == house->roleTargetPointIndex) return house->houseId;
    }
    return 0;
  }
  static Vec3 Eye() { return engine::Camera::Main()->Object()->Position(); }

  // Taps Play, which in this build leads straight back to the map, a day later.
  [[nodiscard]] bool SkipDay() {
    GameConfig::instance->buildType = EBuildType::WorldTest;
    // The Ref turns false once the old manager is gone. Without that wait, ReachMap could be
    // satisfied by the map that is about to close.
    const Ref<WorldSceneManager> old = &MapManager();
    return WaitAndTap("btnPlay") && RunUntil([&] { return !old; }) && ReachMap();
  }
  [[nodiscard]] bool DriveOn() {
    const Ref<World_MapNode> old = &Map();
    return WaitAndTap("drive_on") && RunUntil([&] { return !old; }, kMaxLoadSeconds);
  }
  void Swipe(float fromHeight, float toHeight) {
    const Vec2 screen = engine::Screen::Size();
    Press(screen * Vec2(0.5f, fromHeight));
    for (int i = 1; i <= 10; ++i) DragTo(screen * Vec2(0.5f, Lerp(fromHeight, toHeight, i / 10.f)));
    // The finger rests before it lifts, and the second after the release lets the camera settle
    // before a test reads Eye().
    Frames(20);
    Release();
    RunFor(1);
  }
};

TEST_F(WorldMap, ALaunchShowsTheSavedDayAtRest) {
  const struct {
    int day;
    const char* stages;
    // A house's stage follows the days done there. On day 8 seven days are done: four at house 1
    // give stage 4, three at house 2 give stage 3. daysDone counts within the city only: on day 29
    // it is 28 less the 16 of the first city, so 12.
    int car, daysDone;
  } days[] = {
      {3, "2111", 1, 2}, {8, "4311", 2, 7}, {17, "4444", 4, 16}, {23, "4211", 2, 6}, {29, "4441", 4, 12}};
  for (const auto& day : days) {
    SCOPED_TRACE(day.day);
    Relaunch();
    ASSERT_TRUE(OpenMap(day.day));
    EXPECT_EQ(Stages(), day.stages);
    EXPECT_EQ(CarAt(), day.car);
    EXPECT_FALSE(Map().numbersObjList[day.car - 1]->IsActive());
    const auto& table = NewConfig::data_Level().Level;
    const auto daysOfCity = std::ranges::count(table, table.At(day.day - 1).city, &新关卡表_Entity::city);
    // lround rounds halves up here: 2 days of 16 are 12.5 percent and must read "13%".
    EXPECT_EQ(View().cityBar->textPaintProgress->GetText(),
              Concat(std::lround(100.0 * day.daysDone / daysOfCity), "%"));
    // On day 17 the first city is complete but not yet left, so driving on takes the place of Play
    // and no house is marked.
    const bool cityIsDone = day.day == 17;
    EXPECT_EQ(engine::FindControl("btnPlay") != nullptr, !cityIsDone);
    EXPECT_EQ(engine::FindControl("drive_on") != nullptr, cityIsDone);
    EXPECT_EQ(View().tempLayer->ChildCount(), cityIsDone ? 0 : 1);
    RunFor(1);
    KeepPictures(Concat("map_day_", day.day));
    if (cityIsDone && TapOn("unlock_ui/close")) KeepPictures("map_city_done");
  }
}

TEST_F(WorldMap, HousesGetBetterAndTheCarDrivesOn) {
  ASSERT_TRUE(OpenMap(1));
  EXPECT_EQ(CarAt(), 0);  // a new player's car is still on its way to house 1
  const FrameBudget budget;
  for (const char* after : {"1111", "2111", "3111", "4111"}) {
    const std::string before = Stages();
    ASSERT_TRUE(SkipDay());
    // The map first comes back as it was left. The better stage and the Play button follow within
    // the next two seconds.
    EXPECT_EQ(Stages(), before);
    EXPECT_FALSE(View().play_button->IsActive());
    RunFor(2);
    EXPECT_EQ(Stages(), after);
    // After the first three days the car stays at house 1 and Play returns. After the fourth the
    // level is 5 and the car sets off, so the two conditions must not both hold.
    EXPECT_EQ(CarAt() == 1 && View().play_button->IsActive(), GameData::CurrLevel() < 5) << after;
  }
  ASSERT_TRUE(WaitFor("btnPlay", 2));
  EXPECT_EQ(CarAt(), 2);
  EXPECT_TRUE(Map().numbersObjList[0]->IsActive());
  EXPECT_FALSE(Map().numbersObjList[1]->IsActive());
  // Four of the city's 16 days are done.
  EXPECT_EQ(View().cityBar->MainBarProgress(), 0.25f);
  EXPECT_EQ(TextOf(View().tempLayer), "破碎旧地面");
}

TEST_F(WorldMap, TheFirstDayAtAHouseShowsToo) {
  // Each house takes four days, so 1, 5, 9 and so on up to 29 are the first days at the eight
  // houses of both cities.
  for (int day = 1; day < 32; day += 4) {
    SCOPED_TRACE(day);
    Relaunch();
    ASSERT_TRUE(OpenMap(day));
    // Day 17 opens on the finished first city, which has to be left before there is a Play button
    // to tap.
    if (GlobalData::IsMapEnd) ASSERT_TRUE(DriveOn());
    const auto house = [] { return Map().House(GlobalData::current_house); };
    const FrameBudget budget;
    ASSERT_TRUE(SkipDay());
    EXPECT_TRUE(house()->asFound->IsActive());
    RunFor(2.5f);
    EXPECT_FALSE(house()->asFound->IsActive());
    // A house may have no begun object, and then there is nothing to check.
    EXPECT_TRUE(!house()->begun || house()->begun->IsActive());
    KeepPicture(Concat("map_begun_", day));
  }
  Relaunch();
  // By day 30 one day at house 4 of the second city is done, so its first look must be gone right
  // from the launch.
  ASSERT_TRUE(OpenMap(30));
  EXPECT_FALSE(Map().House(4)->asFound->IsActive());
}

TEST_F(WorldMap, TheMiddleOfACityKeepsTheBudget) {
  for (const int firstDay : {5, 21}) {
    Relaunch();
    ASSERT_TRUE(OpenMap(firstDay));
    for (int day = firstDay; day < firstDay + 4; ++day) {
      SCOPED_TRACE(day);
      // A new budget for each day, covering the return to the map and the four seconds after it.
      const FrameBudget budget;
      ASSERT_TRUE(SkipDay());
      RunFor(4);
    }
  }
}

TEST_F(WorldMap, TheMarkerOnlyAppearsWithThePlayButton) {
  ASSERT_TRUE(OpenMap(4) && SkipDay());
  engine::Screen::SetSize(540, 960);
  const auto alpha = [] { return View().tempLayer->NeedInChildren<engine::CanvasGroup>()->Alpha(); };
  RunFor(1);
  EXPECT_EQ(alpha(), 0);
  ASSERT_TRUE(WaitFor("btnPlay"));
  EXPECT_EQ(alpha(), 1);
}

TEST_F(WorldMap, ACityLeadsToTheNextAndTheLastOneToItself) {
  SceneCommon::Init();
  // Day 16 ends the first city and the table's last row ends the second, which has no successor
  // and starts over. That is why both cases expect the same map 2 below.
  for (const int lastDay : {16, NewConfig::data_Level().Level.size()}) {
    SCOPED_TRACE(lastDay);
    Relaunch();
    ASSERT_TRUE(OpenMap(lastDay));
    const FrameBudget budget;
    ASSERT_TRUE(SkipDay());
    RunFor(2);
    EXPECT_EQ(Stages(), "4444");
    ASSERT_TRUE(WaitAndTap("unlock_ui/close"));
    EXPECT_FALSE(View().play_button->IsActive());
    ASSERT_TRUE(TapOn("btnMap"));
    ASSERT_TRUE(DriveOn());
    ASSERT_TRUE(WaitFor("btnPlay", 5));
    EXPECT_EQ(Stages(), "1111");
    EXPECT_EQ(CarAt(), 1);
    // The finished map must be destroyed and not just covered by the new one.
    EXPECT_EQ(MapManager().mapLayer->GetAllInChildren<World_MapNode>().size(), 1u);
    EXPECT_FALSE(Res::CheckRes(WorldSceneManager::MapPath(1)));
    EXPECT_TRUE(Res::CheckRes(WorldSceneManager::MapPath(2)));
    EXPECT_TRUE(GameData::IsSwitchMap());
    EXPECT_EQ(View().cityBar->MainBarProgress(), 0);
  }
}

TEST_F(WorldMap, TheLastHouseOfACityCountsItsOwnDays) {
  SetDays({{"割草_草坪", 1, 1},
           {"割草_草坪", 1, 1},
           {"割草_草坪", 1, 1},
           {"割草_草坪", 1, 1},
           {"割草_草坪", 1, 2}});
  ASSERT_TRUE(OpenMap(4));
  ASSERT_TRUE(SkipDay());
  EXPECT_EQ(Stages()[0], '3');
  RunFor(2);
  EXPECT_EQ(Stages()[0], '4');
}

TEST_F(WorldMap, AMapWithTooFewHousesSaysSoAndCanBePlayed) {
  // The second day asks for house 5, while the map has four.
  SetDays({{"割草_草坪", 1, 1}, {"割草_草坪", 5, 1}});
  ASSERT_TRUE(OpenMap(2));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("地图中的房子数量比配置中表房子（house）数量少了！")));
  EXPECT_TRUE(engine::FindControl("btnPlay"));
}

TEST_F(WorldMap, TheFingerMovesTheCameraWithinTheCity) {
  for (const int day : {16, 32, 19}) {
    Relaunch();
    ASSERT_TRUE(OpenMap(day));
    // Wait for the loading, which allocates.
    ASSERT_TRUE(RunUntil([] { return Res::CheckRes(View_GameUI::kPath); }, kMaxLoadSeconds));
    const FrameBudget budget;
    const Vec3 atCar = Eye();
    for (const auto& [from, to] : {std::pair{0.35f, 0.8f}, {0.8f, 0.35f}}) {
      // Three swipes are enough to reach the end of the city, so a fourth must leave the camera
      // exactly where it is.
      for (int i = 0; i < 3; ++i) Swipe(from, to);
      const Vec3 atEdge = Eye();
      Swipe(from, to);
      EXPECT_EQ(Eye(), atEdge);
      // Swiping from 0.35 to 0.8 makes the second factor negative, so z must have fallen; the way
      // back must raise it above the car's. Together the two passes cover both ends.
      EXPECT_GT((atEdge.z - atCar.z) * (from - to), 0);
      EXPECT_EQ(Vec2(atEdge), Vec2(atCar));
    }
    // This finger lifts while still moving, unlike in Swipe, so the camera may be gliding when the
    // tap comes.
    Press({540, 900});
    for (int i = 1; i <= 5; ++i) DragTo({540, 900 + 20 * i});
    Release();
    Tap({540, 900});
    const Vec3 stopped = Eye();
    RunFor(1);
    EXPECT_EQ(Eye(), stopped) << "a tap must stop the camera";

    ASSERT_TRUE(TapOn("btnMap"));
    RunFor(2.5f);
    EXPECT_NEAR(Eye().z, atCar.z, 0.01f);
    // The camera is back at the car by now, and a frame of the resting map must not allocate.
    EXPECT_EQ(CountAllocations([&] { game->Advance(kFrame); }), 0);

    ASSERT_TRUE(TapOn("gear"));
    RunFor(0.5f);
    // The settings window is open, so this swipe must not reach the map behind it.
    Swipe(0.4f, 0.6f);
    EXPECT_NEAR(Eye().z, atCar.z, 0.01f);
  }
}

TEST_F(WorldMap, WheelAndKeysMoveItOnlyWhileNoWindowCoversIt) {
  ASSERT_TRUE(OpenMap(8));
  const auto distanceMoved = [&] {
    const Vec3 before = Eye();
    engine::Input::FeedWheel(1);
    HoldKey("up");
    RunFor(0.3f);
    ReleaseKey("up");
    // Leaves time for any glide to end, so that the second measurement does not pick up movement
    // from the first.
    RunFor(2);
    return Distance(before, Eye());
  };
  EXPECT_GT(distanceMoved(), 1);
  ASSERT_TRUE(TapOn("gear"));
  EXPECT_EQ(distanceMoved(), 0);
}

TEST_F(WorldMap, TheFlagPointsOutTheHouseEvenIfItIsInView) {
  ASSERT_TRUE(OpenMap(6));
  const SceneObject& marker = *View().tempLayer->NeedChild(0);
  ASSERT_TRUE(TapOn("btnMap"));
  RunFor(0.15f);
  // The marker swells for a moment and must be back at exactly its normal size 0.55 seconds after
  // the tap.
  EXPECT_GT(marker.LocalScale().x, 1.1f);
  KeepPicture("map_flag");
  RunFor(0.4f);
  EXPECT_EQ(marker.LocalScale(), kOne);
}

TEST_F(WorldMap, AButtonComesOnItsDayAndSparklesOnce) {
  const struct {
    // The tools button sparkles only on day 4, when it first appears; a launch on day 5 shows it
    // without the effect.
    int day;
    bool tools, map, toolsAreNew;
  } launches[] = {{3, false, false, false}, {4, true, false, true}, {5, true, true, false}};
  for (const auto& launch : launches) {
    Relaunch();
    ASSERT_TRUE(OpenMap(launch.day));
    EXPECT_EQ(View().tools_button->IsActive(), launch.tools);
    EXPECT_EQ(View().map_button->IsActive(), launch.map);
    EXPECT_EQ(View().tools_button_effect->IsActive(), launch.toolsAreNew);
    EXPECT_FALSE(engine::FindControl("btnSkin"));
  }
}

TEST_F(WorldMap, PlayZoomsInOnceAndHomeLeadsBack) {
  ASSERT_TRUE(OpenMap(6));
  const Vec3 before = Eye();
  ASSERT_TRUE(TapOn("btnPlay"));
  // A second request while the first is under way must be ignored, which the count of log lines
  // below confirms.
  View().EnterRoom();
  RunFor(1.2f);
  EXPECT_THAT(before.y - Eye().y, testing::AllOf(testing::Gt(1), testing::Lt(6)));
  ASSERT_TRUE(ReachLevel());
  EXPECT_EQ(std::ranges::count_if(
                logLines, [](const std::string& line) { return line.ends_with("---请求进入游戏---"); }),
            1);

  PlayManager::instance->gameUI->CloseGame();
  ASSERT_TRUE(ReachMap() && WaitFor("btnPlay", 3));
  RunFor(1);
  // Leaving the level does not finish the day: five days are still done, four at house 1 and one
  // at house 2.
  EXPECT_EQ(Stages(), "4111");
  EXPECT_EQ(Eye(), before);
  ASSERT_TRUE(TapOn("gear"));
  RunFor(0.5f);
  EXPECT_FALSE(engine::FindControl("in_level/home"));
  KeepPicture("map_settings");
}

TEST_F(WorldMap, TheLoadingBoxFillsEvenlyInFrontOfAll) {
  ASSERT_TRUE(OpenMap(6));
  EXPECT_FALSE(View().loadingNode->IsActive());
  View().ShowTransitionUI(2);
  RunFor(0.5f);
  EXPECT_TRUE(View().loadingNode->IsActive());
  EXPECT_EQ(View().loadingNode->Index(), View().loadingNode->Parent()->ChildCount() - 1);
  // Half a second of a two-second filling is a quarter.
  EXPECT_NEAR(View().loadingBar->Fill(), 0.25f, 0.02f);
  KeepPicture("map_loading_box");

  View().ShowLoadingGameUI(0.7f, false);
  RunFor(0.5f);
  // Had the first filling gone on, it would be at about one half by now.
  EXPECT_EQ(View().loadingBar->Fill(), 0) << "the earlier filling must have ended";
  View().HideLoadingGameUI();
  EXPECT_TRUE(engine::FindControl("btnPlay"));
}

TEST_F(WorldMap, TheFingerPointsWithoutTakingTapsAndStaysBehindWithTheMap) {
  ASSERT_TRUE(OpenMap(6));
  constexpr char kFinger[] = "Assets/Game/UI/View_Guide.prefab";
  Res::loadAddressableRes({kFinger}, [] {});
  ASSERT_TRUE(RunUntil([&] { return Res::CheckRes(kFinger); }, kMaxLoadSeconds));
  const Ref<World_Guide> guide = UI::NeedView<World_Guide>(kFinger, UI::Layer::game);
  guide->SetGuidePosition(View().play_button->Position(), nullptr);
  Frames(2);
  EXPECT_LT(Distance(engine::ScreenPositionOf(guide->fingerGuideObj).value(),
                     engine::ScreenPositionOf(View().play_button).value()),
            1);
  KeepPicture("map_finger");
  // The finger lies right over the button, so this tap works only if the finger lets it through.
  ASSERT_TRUE(TapOn("btnPlay") && ReachLevel());
  EXPECT_FALSE(guide);
}

TEST_F(WorldMap, TheAutoTestBuildGoesOnByItself) {
  // Day 17 opens on a finished city, so reaching a level without a tap includes the drive to the
  // next city.
  ASSERT_TRUE(OpenMap(17, [] { GameConfig::instance->buildType = EBuildType::AutoTest; }));
  ASSERT_TRUE(ReachLevel());
  EXPECT_TRUE(GameData::IsSwitchMap());
  EXPECT_FALSE(UI::getView<View_WorldUI>());
}

}  // namespace

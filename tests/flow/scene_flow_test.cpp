/*
 * Drives the game from the loading screen to the hub, into a level and home again, and checks what
 * is loaded, saved and shown on the way. StartHub waits for a new line in the log, ReachesLevel
 * for the name of the active scene. Entering a level takes two calls on WorldSceneEntry:
 * RequestEnterGameScene starts the loading, and ShowLoadProgress lets the change happen. The
 * AssetLists tests open no scene; they ask AddressableManager directly which files it would load.
 */
#include "bridges/msg_greenhold_to_staff.h"
#include "engine/interface/image.h"
#include "engine/interface/rectangle.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "flow/loading_scene.h"
#include "flow/world_scene_entry.h"
#include "framework/tessel/res.h"
#include "state/addressable_manager.h"
#include "state/game_config.h"
#include "state/global_data.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/scene_common.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "state/tables/staff_excel_config.h"
#include "support/game_test.h"
#include "support/tables.h"
#include "views/currency_tools.h"
#include "views/ui_loading_canvas.h"

namespace {

using testing::Contains;
using testing::EndsWith;
using testing::IsSupersetOf;
using testing::Not;
using AssetLists = GameTestBase;

// Tests the changes from scene to scene, with an empty hub and an empty level.
class SceneFlow : public GameTestBase {
 protected:
  // The start of a line that is logged when the hub starts; the tests count these lines to tell
  // one start from the next.
  static constexpr char kHubStarted[] = "levelConfigResName:";

  SceneFlow() { SetScenes(); }

  // Two tests call this again after a relaunch, before they start the hub.
  static void SetScenes() {
    engine::SetContent("scenes/GameScene.scene", R"({"nodes": [{"name": "level"}]})");
  }

  int Count(std::string_view line) const {
    return std::ranges::count_if(logLines,
                                 [&](const std::string& logged) { return logged.starts_with(line); });
  }
  // Waits for one line more than before, because lines of earlier starts are still in the log. A
  // failed ASSERT leaves just this helper, and the calling test goes on.
  void StartHub(std::string_view firstScene = "LoadingScene") {
    const int before = Count(kHubStarted);
    OpenScene(firstScene);
    ASSERT_TRUE(RunUntil([&] { return Count(kHubStarted) > before; }));
  }
  bool ReachesLevel() {
    return RunUntil([] { return engine::ActiveSceneName() == "GameScene"; });
  }
  static bool LoadingScreenShows() { return UI_LoadingCanvas::Instance()->Object()->IsActive(); }
};

TEST_F(SceneFlow, LaunchFillsTheBarAndHandsOverOnce) {
  ItemDataSystem::AddStackableItem(11107, 2);
  OpenScene("LoadingScene");
  std::vector<float> fills;
  // The fill is noted at each check while the screen shows. The values must not fall, and the bar
  // must be seen at exactly 0.3 and 1.
  ASSERT_TRUE(RunUntil([&] {
    if (LoadingScreenShows()) fills.push_back(UI_LoadingCanvas::Instance()->loadingBar->Fill());
    return Logged(kHubStarted);
  }));
  EXPECT_TRUE(std::ranges::is_sorted(fills));
  EXPECT_THAT(fills, IsSupersetOf({0.3f, 1.f}));
  EXPECT_FALSE(LoadingScreenShows());
  EXPECT_FALSE(LoadingScene::IsInitialized());
  EXPECT_FALSE(*GlobalData::isFromLoadingScene);
  EXPECT_EQ(engine::ActiveSceneName(), "Staff_MainScene");
  EXPECT_EQ(StaffExcelConfig::metaConfig()->baseMajorMoveSpeed, 3);
  EXPECT_EQ(ItemDataSystem::OwnedItems().Get(11107), StackableItem(2, 0));

  // This event fills the bar at once during loading. Sent after the hub has started, it must not
  // start the hub a second time.
  EventUtil::DispatchEvent("Complete");
  Frames(5);
  EXPECT_EQ(Count(kHubStarted), 1);
}

TEST_F(SceneFlow, TheSkyBehindTheBarDriftsAndRepeatsItself) {
  OpenScene("LoadingScene");
  Frames();
  auto& sky = *UI_LoadingCanvas::Instance()->NeedInChildren<BackgroundUIMove>();
  const auto at = [&] { return sky.Need<engine::Rectangle>()->AnchoredPosition(); };
  const Vec2 before = at();
  Frames(5);
  EXPECT_GT(at().x, before.x);
  // The picture moves up twice as fast as it moves sideways.
  EXPECT_NEAR(at().y, 2 * at().x, 0.01f);
  // Three frames on from 511.9 the position must have started again near 0; without the repeat it
  // would be above 511.
  sky.offset.y = 511.9f;
  Frames(3);
  EXPECT_LT(at().y, 5);
}

TEST_F(SceneFlow, EveryStepOfTheBarIsDrawnHoweverSlowTheFrames) {
  // The bar is looked at once per drawn picture. If half a second of loading were played in
  // several steps within one picture, some of the values expected below would be skipped.
  for (const float picture : {1 / 60.f, 0.5f}) {
    Relaunch();
    engine::LoadScene("LoadingScene");
    game->Advance(1 / 60.f);
    std::vector<float> fills;
    for (int i = 0; i < 100 && LoadingScene::IsInitialized(); ++i) {
      game->Advance(picture);
      if (LoadingScreenShows()) fills.push_back(UI_LoadingCanvas::Instance()->loadingBar->Fill());
    }
    EXPECT_THAT(fills, IsSupersetOf({0.f, 0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 1.f})) << picture;

    const int64_t before = Time::FrameCount();
    game->Advance(0.04f);
    EXPECT_EQ(Time::FrameCount() - before, 2);  // after loading, a slow frame is played as several short ones
  }
}

TEST_F(SceneFlow, AWorldMapBuildLaunchesIntoTheMapAndKnowsTheHouseAfterADay) {
  SceneCommon::Init();
  GameConfig::instance->mainSceneType = EMainSceneType::World_Map;
  StartHub();
  EXPECT_EQ(engine::ActiveSceneName(), "WorldScene");

  const std::string house = AddressableManager::GetStaffHouseRes(StaffSaveData::CurrentHouseId());
  EXPECT_FALSE(Res::CheckRes(house));
  // Stands for coming back from a level. The house's file, not loaded after the launch into the
  // map, must be there after this second start.
  GlobalData::isFromGameScene = true;
  StartHub("WorldScene");
  EXPECT_TRUE(Res::CheckRes(house));
}

TEST_F(SceneFlow, ALevelThatIsReadyWaitsForTheFadeAndNeedsNoBar) {
  StartHub();
  RunFor(1);
  // The second tap must not start the loading again; the count of the log line below shows a
  // single start.
  for (int tap = 0; tap < 2; ++tap) WorldSceneEntry::Instance()->RequestEnterGameScene();
  RunFor(1.5f);
  // Two and a half seconds after the hub's start the level is still held back, because
  // ShowLoadProgress hasn't been called.
  EXPECT_EQ(engine::ActiveSceneName(), "Staff_MainScene");

  int arrivals = 0;
  // Called twice, but the level is entered once and a single callback runs, so arrivals ends at 1.
  for (int tap = 0; tap < 2; ++tap) WorldSceneEntry::Instance()->ShowLoadProgress([&] { ++arrivals; });
  EXPECT_FALSE(LoadingScreenShows());
  ASSERT_TRUE(ReachesLevel());
  Frames(2);
  EXPECT_EQ(arrivals, 1);
  EXPECT_EQ(Count("---开始游戏场景加载---"), 1);
  EXPECT_TRUE(*GlobalData::isFromWorldScene);
  EXPECT_FALSE(WorldSceneEntry::IsInitialized());
}

TEST_F(SceneFlow, AnEarlyTapShowsTheBarAndArrivesWheneverItFills) {
  for (bool fillsAtOnce : {false, true}) {
    Relaunch();
    SetScenes();
    SetDays({{"吸垃圾"}});  // the tool for this work is loaded between the level's files and its scene
    StartHub("Staff_MainScene");
    // No time passes between the two calls, so the level's files can't be ready and the bar has to
    // show.
    WorldSceneEntry::Instance()->RequestEnterGameScene();
    WorldSceneEntry::Instance()->ShowLoadProgress({});
    EXPECT_TRUE(LoadingScreenShows());
    // Here the bar is full before the loading has ended; in the other round it fills by itself.
    // The level must be reached either way, with the loading screen gone.
    if (fillsAtOnce) EventUtil::DispatchEvent("Complete");
    ASSERT_TRUE(ReachesLevel());
    EXPECT_FALSE(LoadingScreenShows());
  }
}

TEST_F(SceneFlow, ComingHomeLetsGoOfTheLevelsFilesAndKeepsNewItemsNew) {
  constexpr char kLevelFile[] = "Assets/Greenhold/settings/礼包配置.asset";
  StartHub();
  Res::loadAddressableRes(kLevelFile, [] {});
  // Ties the file to the level: it must still be loaded after entering and be let go on the way
  // home.
  AddressableManager::Instance()->AddHouseDependentRes(kLevelFile);
  WorldSceneEntry::Instance()->RequestEnterGameScene();
  WorldSceneEntry::Instance()->ShowLoadProgress({});
  ASSERT_TRUE(ReachesLevel());
  ASSERT_TRUE(Res::CheckRes(kLevelFile));

  // Gained during the level, the item must still count as new once the hub has started again.
  ItemDataSystem::AddStackableItem(11107, 1);
  GameData::LevelIncrease(1);
  GlobalData::isFromGameScene = true;
  StartHub("Staff_MainScene");
  EXPECT_EQ((*GameData::currentConfLevel)->id, 2);
  EXPECT_FALSE(Res::CheckRes(kLevelFile));
  EXPECT_EQ(ItemDataSystem::GetAllNewAbleCount(), 1);
}

TEST_F(SceneFlow, TheHouseChangesSaveAndCurrencyBarAlike) {
  StartHub();
  // The save has the 100 at once, while the currency bar waits for the two seconds given here:
  // after 1.9 seconds its target is still 0.
  Msg_GreenholdToStaff::GoldIncrease(100, kZero, 2);
  GameData::AdCouponIncrease(1);
  EXPECT_EQ(GameData::CurrGold(), 100u);
  EXPECT_TRUE(*GameData::isAdCouponOn);
  RunFor(1.9f);
  EXPECT_EQ(*CurrencyTools::targetGoldCount, 0u);
  RunFor(3);
  // A price above what is owned is refused whole. Nothing is taken, so the 60 that follow leave 40
  // of the 100.
  EXPECT_FALSE(Msg_GreenholdToStaff::GoldConsume(101));
  EXPECT_TRUE(Msg_GreenholdToStaff::GoldConsume(60));
  EXPECT_EQ(*CurrencyTools::targetGoldCount, 40u);

  // Refusing two coupons when there is one must leave that one usable.
  EXPECT_FALSE(GameData::AdCouponConsume(2));
  EXPECT_TRUE(*GameData::isAdCouponOn);
  EXPECT_TRUE(GameData::AdCouponConsume());
  EXPECT_FALSE(GameData::AdCouponConsume() || GameData::isAdCouponOn);
  EXPECT_EQ(*CurrencyTools::targetAdCouponCount, 0u);
}

TEST_F(SceneFlow, OldFurnitureBecomesGroupsOfTheFirstHouseOnce) {
  using enum EFurnitureStatue;
  using Old = OrderedMap<std::string, std::vector<EFurnitureStatue>>;
  const int all = LastId("meta家具表_1");
  // Each UnLock in the old lists counts as one group, whatever furniture it belongs to; Using and
  // Lock don't count. The second case has two from the sofa and one from the bed, so three groups.
  // Forty are more than the table has rows for, so the number stops at the table's last id.
  const std::pair<Old, int> cases[] = {
      {{{"sofa", {Using, Lock}}, {"empty", {}}}, 0},
      {{{"sofa", {UnLock, Using, UnLock}}, {"bed", {Using, Lock, UnLock}}}, 3},
      {{{"all", std::vector(40, UnLock)}}, all},
  };
  for (const auto& [old, groups] : cases) {
    // The coins due for the conversion are the sum of one column over the rows 1 to groups.
    uint64_t coins = 0;
    for (int row = 1; row <= groups; ++row)
      coins += ToInt(TableNumber("meta家具表_1", row, "get_skillCoin3"));
    StaffSaveData::File().Clear();
    StaffSaveData::File().Set(StaffConst::Key_Staff_UsingFurniture, old);
    // The second run finds the save already converted and must give the same groups and coins, so
    // nothing is paid twice.
    for (int run = 0; run < 2; ++run) {
      Relaunch();
      SetScenes();
      StartHub();
      // With three groups, id 3 gives 3 and id 4 gives 0. An id outside the table gives -1: id 0
      // in the first case, and the one after the last row in the third.
      EXPECT_EQ(StaffSaveData::GetUsingFurniture(groups), groups > 0 ? 3 : -1);
      EXPECT_EQ(StaffSaveData::GetUsingFurniture(groups + 1), groups < all ? 0 : -1);
      EXPECT_EQ(StaffSaveData::CurrCoins(), coins);
      EXPECT_EQ(*CurrencyTools::targetCoinsCount, coins);
    }
  }
}

TEST_F(SceneFlow, TheSdkStartsFirstAndItsEventsAreLogged) {
  engine::Saves::Preferences().Set("canFallStepStandPaint", 1);
  // The flag stored above must still be read as set although this one is stored too.
  engine::Saves::Preferences().Set("Debug.ClearData", 1);
  StartHub();
  EXPECT_TRUE(*GameData::CanFallStepStandPaint);
  EXPECT_TRUE(Logged("LogEvent 首场景启动") && Logged("LogEvent 激活"));
}

TEST_F(SceneFlow, ALevelsListDoesNotReleaseWhatLoadsOnlyOnceARun) {
  constexpr char kShared[] = "Assets/Game/UI/View_ToolTipUI.prefab";
  StartHub();
  // Puts a file that is loaded once a run on a level's list as well. Unloading the level's files
  // must pass it over, or later scenes would miss it.
  AddressableManager::Instance()->GetLevelRes(-1, {kShared});
  AddressableManager::Instance()->UnloadHouseDependentRes();
  EXPECT_TRUE(Res::CheckRes(kShared));
}

TEST_F(AssetLists, NameSharedLabelsOnlyOnceARun) {
  SceneCommon::Init();
  ItemDataSystem::AddStackableItem(11207, 1);
  AddressableManager* lists = AddressableManager::Instance();
  EXPECT_THAT(lists->GetMainSceneRes(),
              IsSupersetOf({"default", "audio", "Staff_Game", "Assets/Arts/房间装扮/装扮房间_house1_b.prefab",
                            "Assets/Arts/装扮皮肤功能/prefabs/部件/帆布_上衣_1.prefab"}));
  // The manager remembers what it has handed out: the same call a second time leaves the shared
  // label out but still names the files of the scene. The level's list does the same with "game".
  EXPECT_THAT(lists->GetMainSceneRes(), Not(Contains("default")));
  GameConfig::instance->mainSceneType = EMainSceneType::World_Map;
  EXPECT_THAT(lists->GetMainSceneRes(), Contains(EndsWith("/帆布_上衣_1.prefab")));
  EXPECT_THAT(lists->GetLevelRes(),
              IsSupersetOf({"game", "CutGrass", "Assets/Game/ArtAsset/房间_关卡/Garden/GD_1_1.asset"}));
  EXPECT_THAT(lists->GetLevelRes(), Not(Contains("game")));
  EXPECT_THAT(AddressableManager::GetStaffHouseRes(4), EndsWith("house4.prefab"));
}

TEST_F(AssetLists, FollowTheToolsRankTheSpecialOrderAndTheCityShown) {
  SetDays({{"割草_草坪"}, {"砸家具"}, {"吸垃圾", 1, 2}});
  // Set before Init so that the game begins on the second of the three days, whose work needs the
  // hammer.
  engine::Saves::Player().Set("chapter", 2);
  SceneCommon::Init();
  AddressableManager* lists = AddressableManager::Instance();
  EXPECT_THAT(lists->GetDynamicsRes(),
              ElementsAre("Assets/Game/ArtAsset/人物工具/砸家具_锤子/锤子_lv1.prefab"));

  GameData::LevelIncrease(1);
  // The level of the tool is not the number in the file name: at level 5 the vacuum cleaner and
  // its bag use the lv2 models.
  GameData::AddToolLevelById(EToolsType::吸尘器, 5);
  EXPECT_THAT(lists->GetDynamicsRes(),
              ElementsAre(EndsWith("/吸尘器_lv2.prefab"), EndsWith("/吸尘器_Bag_lv2.prefab")));
  EXPECT_EQ(lists->GetCurCityId(), 1);
  GameData::MapSwitch();
  EXPECT_EQ(lists->GetCurCityId(), 2);

  GlobalData::InitLevelData();
  // With the special level open, the list holds its files and CutGrass, although the work of the
  // current day is vacuuming.
  SpecLevelHandle::s_canEnter = true;
  EXPECT_THAT(lists->GetLevelRes(),
              IsSupersetOf({"CutGrass", "Assets/Game/ArtAsset/房间_关卡/Garden/特殊关卡/dino_1.asset"}));
}

}  // namespace

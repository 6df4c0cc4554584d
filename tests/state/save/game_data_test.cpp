/*
 * Checks the player's saved state and the rules that read it: balances, settings, the order of
 * skins, days and cities, the shared tables and the choices made for a device. Most tests prepare
 * a save or a table, start the common objects with SceneCommon::Init and then ask for the result.
 * Relaunch stands for the next run of the game, so what is still true after it must have come from
 * the save. Tables have to be set before Init and set again after a relaunch.
 */
#include "state/save/game_data.h"

#include "engine/host/device.h"
#include "engine/storage/saves.h"
#include "framework/vela/event_util.h"
#include "state/game_config.h"
#include "state/global_data.h"
#include "state/save/mini_game_task.h"
#include "state/save/staff_save_data.h"
#include "state/save/version.h"
#include "state/scene_common.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "support/game_test.h"
#include "support/tables.h"

namespace {

using engine::Saves;
using PlayerSave = GameTestBase;
using Days = GameTestBase;
using CommonObject = GameTestBase;

constexpr uint64_t kMax = UINT64_MAX;

TEST_F(PlayerSave, StartsEmptyAndKeepsAllButDiamondsForTheNextRun) {
  SceneCommon::Init();
  EXPECT_EQ(GameData::CurrLevel(), 1);
  EXPECT_EQ(GameData::CurrGold(), 0u);
  EXPECT_TRUE(*GameData::isSoundOn);
  EXPECT_TRUE(*GameData::isMusicOn);
  EXPECT_TRUE(GameData::IsSwitchMap());
  EXPECT_TRUE(GameData::GetSkinUnlockById(1));
  EXPECT_FALSE(*GameData::isAdCouponOn);
  EXPECT_FALSE(GameData::IsHavingAdCoupon());
  EXPECT_FALSE(GameData::GetSkinUnlockById(2));

  // An amount this large shows that the save keeps all 64 bits.
  GameData::GoldIncrease(kMax - 1);
  GameData::DiamondIncrease(40);
  GameData::LevelIncrease(1);
  GameData::isSoundOn = GameData::SwitchSavedValue("isSoundOn");
  GameData::SetBtnUnlockByType(EBtnType::Tools);
  GameData::SaveSkillBuffPopWindowDic({{ESkillBuffType::属性提升, true}});
  EXPECT_TRUE(GameData::IsHavingDiamond());

  Relaunch();
  SceneCommon::Init();
  EXPECT_EQ(GameData::CurrGold(), kMax - 1);
  EXPECT_EQ(GameData::CurrLevel(), 2);
  EXPECT_FALSE(*GameData::isSoundOn);
  EXPECT_FALSE(GameData::IsSwitchMap());
  EXPECT_FALSE(GameData::IsBtnUnlockByType(EBtnType::Map));
  EXPECT_TRUE(GameData::IsBtnUnlockByType(EBtnType::Tools));
  EXPECT_TRUE(GameData::SkillBuffPopWindowDic().Get(ESkillBuffType::属性提升));
  // Unlike gold, diamonds last only for the run in which they were earned.
  EXPECT_EQ(GameData::CurrDiamond(), 0);
  EXPECT_FALSE(GameData::IsHavingDiamond());
}

TEST_F(PlayerSave, TurnsOldGoldIntoText) {
  for (const auto& [old, text] : {std::pair{250, "250"}, {0, "0"}, {INT32_MAX, "2147483647"}, {-5, "0"}}) {
    // Stores the gold as a number, which the next start must turn into text. A negative balance
    // becomes "0".
    Saves::Player().Set("gold", old);
    Relaunch();
    SceneCommon::Init();
    EXPECT_EQ(Saves::Player().TryGet<std::string>("gold"), text);
  }
}

TEST_F(PlayerSave, PaysOnlyWhatIsThere) {
  SceneCommon::Init();
  const struct {
    uint64_t held, price;
    // The pairs cover an exact payment, a price that is one too high, and both cases at the top of
    // the range, where a careless sum would overflow.
    bool paid;
  } cases[] = {{0, 0, true},    {0, 1, false},      {60, 60, true},
               {60, 61, false}, {kMax, kMax, true}, {kMax - 1, kMax, false}};
  for (const auto& [held, price, paid] : cases) {
    // Writes both balances straight into the saves as text, so a case doesn't depend on the one
    // before.
    Saves::Player().Set("gold", std::to_string(held));
    StaffSaveData::File().Set(StaffConst::Key_Staff_Coins, std::to_string(held));
    EXPECT_EQ(GameData::GoldConsume(price), paid);
    EXPECT_EQ(StaffSaveData::CoinsConsume(price), paid);
    // A refused payment must leave the whole balance in place.
    EXPECT_EQ(GameData::CurrGold(), paid ? held - price : held);
    EXPECT_EQ(StaffSaveData::CurrCoins(), paid ? held - price : held);
  }
  GameData::DiamondIncrease(3);
  EXPECT_FALSE(GameData::DiamondConsume(4));
  EXPECT_TRUE(GameData::DiamondConsume(3));
  EXPECT_EQ(GameData::CurrDiamond(), 0);
}

TEST_F(PlayerSave, BalancesNeverWrapAround) {
  SceneCommon::Init();
  GameData::GoldIncrease(10);
  GameData::GoldIncrease(-4);
  EXPECT_EQ(GameData::CurrGold(), 6u);
  // A loss greater than the balance stops at 0 instead of wrapping to a huge amount.
  GameData::GoldIncrease(INT32_MIN);
  EXPECT_EQ(GameData::CurrGold(), 0u);
  // The second pass would exceed each type's range, so every balance must stop at its highest
  // value.
  for (int i = 0; i < 2; ++i) {
    GameData::GoldIncrease(kMax - 1);
    StaffSaveData::CoinsIncrease(kMax - 1);
    GameData::DiamondIncrease(INT32_MAX - 1);
  }
  EXPECT_EQ(GameData::CurrGold(), kMax);
  EXPECT_EQ(StaffSaveData::CurrCoins(), kMax);
  EXPECT_EQ(GameData::CurrDiamond(), INT32_MAX);
}

TEST_F(PlayerSave, ReportsGoldThatItCannotReadAndGoesOn) {
  SceneCommon::Init();
  // The last text is one more than 64 bits can hold. Unreadable gold counts as 0, so adding 1
  // gives exactly 1, with a single error for each text.
  for (const char* text : {"", "-1", "12x", "18446744073709551616"}) {
    Saves::Player().Set("gold", text);
    GameData::GoldIncrease(1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Player/gold: expected an amount")));
    EXPECT_EQ(GameData::CurrGold(), 1u);
  }
}

TEST_F(PlayerSave, DealsEachCritterOnceARound) {
  SceneCommon::Init();
  // Only the set is checked, as the order may differ from round to round. Three rounds also show
  // that a new one starts when all have been dealt.
  for (int round = 0; round < 3; ++round) {
    const std::vector<std::string> dealt{GameData::UseOneWorm(), GameData::UseOneWorm(),
                                         GameData::UseOneWorm()};
    EXPECT_THAT(dealt, testing::UnorderedElementsAre("蟑螂", "蜘蛛", "老鼠"));
  }
}

TEST_F(PlayerSave, AnnouncesAToolsNewLevel) {
  SceneCommon::Init();
  int levelAtNotice = 0;
  EventUtil::AddListener(
      "Player_Levelup_Tools",
      [&](const EventArgs& event) { levelAtNotice = GameData::GetToolLevelById(event.At<EToolsType>(0)); },
      this);
  // The listener reads the level during the notice, so the new level must be stored before the
  // event goes out.
  GameData::AddToolLevelById(EToolsType::小猪扑满, 2);
  EXPECT_EQ(levelAtNotice, 2);
  EXPECT_EQ(GameData::GetToolLevelById(EToolsType::锤子), 0);
}

TEST_F(PlayerSave, KeepsTheOrderOfSkinsThatPointsHaveReached) {
  // The second column of the table ranks the skins 4, 3, 2, 1. With 3 points only skin 4 has moved
  // to its ranked place, with 4 points skin 3 has too, and with 99 the whole order follows the
  // ranks. Skins not yet reached keep the order of the table.
  for (const auto& [points, order] :
       {std::pair{3.f, std::vector{4, 1, 2, 3}}, {4.f, {4, 3, 1, 2}}, {99.f, {4, 3, 2, 1}}}) {
    Relaunch();
    SetTableRows("广告皮肤表", "1,4,a,5\n2,3,b,5\n3,2,c,5\n4,1,d,3\n");
    Saves::Player().Clear();
    SceneCommon::Init();
    GameData::SkinUnlockPointIncrease(points);
    GameData::ResetUnlockSkinSort();
    EXPECT_EQ(GameData::SkinUnlockProgressSortList(), order);
  }
}

TEST_F(Days, PastTheTableRepeatItsEnd) {
  SetDays({{"割草_草坪"}, {"吸垃圾"}, {"抛光"}, {"放家具"}, {"铺地板"}}, 3);
  Saves::Player().Set("chapter", 5);
  SceneCommon::Init();
  // Days after the fifth repeat rows 3 to 5: day 6 gives 3, day 8 gives 5 and day 9 starts at 3
  // again. The highest day is 2147483641 past day 6, which leaves 1 when divided by 3 and so gives
  // row 4.
  for (const auto& [day, row] : {std::pair{0, 0}, {1, 1}, {5, 5}, {6, 3}, {8, 5}, {9, 3}, {INT32_MAX, 4}}) {
    EXPECT_EQ(GlobalData::GetLevelNo(day), row) << day;
  }
  GameData::LevelIncrease(1);
  EXPECT_EQ(GameData::CurrLevel(), 6);
  EXPECT_EQ(GameData::CurrLevelNo(), 3);
  EXPECT_EQ(GlobalData::GetPreviousLevel(), 5);
}

TEST_F(Days, ShowTheFinishedCityUntilThePlayerMovesOn) {
  // Day 1 is in house 1, days 2 and 3 are in house 2, and day 4 opens city 2. Day 3 is thus the
  // second step of the second house.
  SetDays({{"割草_草坪"}, {"吸垃圾", 2}, {"抛光", 2}, {"放家具", 1, 2}});
  Saves::Player().Set("chapter", 3);
  SceneCommon::Init();
  GlobalData::InitLevelData();
  EXPECT_EQ(*GlobalData::current_step_index, 2);
  EXPECT_EQ(*GlobalData::totalHouseCount, 2);
  EXPECT_EQ(*GlobalData::previous_level, 3) << "no day was played, so nothing may be animated";

  GameData::LevelIncrease(1);
  Relaunch();
  // The relaunch drops the edited table, so the same days are set again before Init.
  SetDays({{"割草_草坪"}, {"吸垃圾", 2}, {"抛光", 2}, {"放家具", 1, 2}});
  SceneCommon::Init();
  GlobalData::InitLevelData();
  // Day 4 lies in the next city, but the map still has to show the last step of the old one. Both
  // places are therefore known at once until MapSwitch moves on.
  EXPECT_TRUE(*GlobalData::IsMapEnd);
  EXPECT_EQ(
      std::tuple(*GlobalData::previous_city, *GlobalData::previous_house, *GlobalData::previous_step_index),
      std::tuple(1, 2, 2));
  EXPECT_EQ(std::tuple(*GlobalData::current_city, *GlobalData::totalStepCount), std::tuple(2, 1));

  GameData::MapSwitch();
  GlobalData::InitLevelData();
  EXPECT_FALSE(GlobalData::IsMapEnd);
}

TEST_F(Days, UnlockMiniGamesWhenFinished) {
  Saves::Player().Set("chapter", 12);  // days 5 and 12 unlock a task each
  SceneCommon::Init();
  // Day 12 has been reached but not finished, so only the task of day 5 is open.
  EXPECT_THAT(MiniGameTask::taskUnlockList(), ElementsAre(1));
  GameData::LevelIncrease(1);
  MiniGameTask::SetTaskId();
  MiniGameTask::FinishTask();
  // Finishing the task takes it off the list, and the one that day 12 unlocked remains.
  EXPECT_THAT(GameData::miniGameUnlockTaskList(), ElementsAre(2));
  EXPECT_FALSE(MiniGameTask::IsMiniGameStep());
}

TEST_F(Days, OfSpecialOrdersCycleThroughTheLastFive) {
  std::string parks;
  for (int id = 5001; id <= 5007; ++id) parks += Concat(id, ",1,割草_草坪,dino_1,84,0,3,2,,,,,,,,,\n");
  SetTableRows("活动关卡表", parks);
  SceneCommon::Init();
  // The first seven orders use the rows in turn. Later ones cycle through 5003 to 5007: order 8
  // lands on the third of them, 5005, and order 11 on the first, 5003.
  for (const auto& [order, row] : {std::pair{1, 5001}, {7, 5007}, {8, 5005}, {11, 5003}}) {
    StaffSaveData::File().Set(StaffConst::Key_Staff_Special_Order_Level, order);
    GlobalData::InitLevelData();
    EXPECT_EQ(SpecLevelHandle::activityLevelConfigData().id, row);
  }
}

TEST_F(CommonObject, ExistsOnceAndItsTablesNameMissingFiles) {
  // The tables can't be used before Init has loaded them.
  EXPECT_THROW(NewConfig::data_Level(), std::runtime_error);
  SceneCommon::Init();
  const SceneCommon* first = SceneCommon::instance;
  for (const char* type : {"SceneCommon", "NewConfig", "ABTestSetting"}) {
    const Ref<SceneObject> second = Spawn(Concat(R"({"components": [{"type": ")", type, R"("}]})"));
    Frames();
    // A second copy must remove itself, which empties the reference. The first instance has to
    // stay the valid one.
    EXPECT_FALSE(second) << type;
  }
  EXPECT_EQ(SceneCommon::instance, first);
  EXPECT_EQ(NewConfig::CommonValue("base_turn"), 720);
  // Names are matched with their case, and the error tells both the table and the row that was
  // asked for.
  EXPECT_THAT([] { NewConfig::CommonValue("Base_turn"); },
              testing::ThrowsMessage<std::out_of_range>(HasSubstr("通用表.csv has no row Base_turn")));
}

TEST_F(CommonObject, FollowsTaskChainsButNotInACircle) {
  // Task 1 leads to 3, which ends the chain with 0. Task 2 leads to itself and would never end, so
  // following it must throw.
  SetTableRows("任务表", "1,,,,3,,,,,,,,,,,,\n2,,,,2,,,,,,,,,,,,商城系统\n3,,,,0,,,,,,,,,,,,商城系统\n");
  SceneCommon::Init();
  std::vector<int> chain;
  NewConfig::SetTaskIdListByLockSort(chain, 1);
  EXPECT_THAT(chain, ElementsAre(1, 3));
  EXPECT_THROW(NewConfig::SetTaskIdListByLockSort(chain, 2), std::runtime_error);
  // Tasks 2 and 3 both name this system, and the first of them is the answer. A system that no
  // task names gives the highest number.
  EXPECT_EQ(NewConfig::GetSystemUnlockTaskId("商城系统"), 2);
  EXPECT_EQ(NewConfig::GetSystemUnlockTaskId("宠物系统"), INT32_MAX);
}

TEST_F(CommonObject, KnowsTheDeviceAndDrawsItsGroupOnce) {
  engine::Device::Info().model = "Maker LOW-END-test";
  SceneCommon::Init();
  EXPECT_TRUE(GameConfig::instance->isLowDevice);
  // A weak device takes no part in the draw, so nothing may be saved for it.
  EXPECT_FALSE(Saves::Player().Has("PixelGroup"));
  // The first run draws 0.9 and saves the group. The second would draw 0.1, but the saved group
  // must win and leave the result unchanged.
  for (float draw : {0.9f, 0.1f}) {
    Relaunch();
    engine::Device::Info().model = "google pixel 6 pro";
    Random::Script({draw});
    SceneCommon::Init();
    EXPECT_FALSE(GameConfig::instance->EnablePaintPlane || GameConfig::instance->isLowDevice);
  }
}

TEST_F(CommonObject, NoticesANewVersionUntilItHasBeenSeen) {
  // The same version counts as new only on the first launch, since the reset below records it as
  // seen. A different number makes it new again.
  for (const auto& [version, isNew] : {std::pair{"1.0", true}, {"1.0", false}, {"1.1", true}}) {
    Relaunch();
    engine::Device::Info().appVersion = version;
    SceneCommon::Init();
    EXPECT_EQ(Version::IsUpdatedVersion(), isNew);
    Version::ResetUpdateVersion();
    EXPECT_FALSE(Version::IsUpdatedVersion());
  }
}

}  // namespace

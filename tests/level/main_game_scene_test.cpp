/*
 * Opens the level scene in its different ways and checks which day, step, money and companions it
 * plays and how it is left again. A test opens the scene, sets its fields before the first frame
 * runs, and then waits for GameManager::gameStart or for another scene. Tests of the table logic
 * instead call InitConfData, and where needed SetCurHouseCompleteStep after it, on a scene that is
 * never started. The build type, mayStartAlone and the special order are static, so they can be
 * set before the scene exists.
 */
#include "level/main_game_scene.h"

#include "characters/staff_move_controller.h"
#include "characters/staff_touch_joystick.h"
#include "engine/assets/content.h"
#include "engine/audio/mixer.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "level/roles/friends_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/views/view_game_ui.h"
#include "staff/house/staff_manager.h"
#include "state/save/game_data.h"
#include "state/save/mini_game_task.h"
#include "state/save/staff_save_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "state/tables/tables.h"
#include "support/kinds.h"
#include "support/level_test.h"
#include "support/tables.h"

namespace {

using enum EnumGameStepType;

class LevelScene : public LevelTest {
 protected:
  // Valid from OpenScene on. Fields set through it before the next frame still take effect, as the
  // scene reads them when it starts.
  static MainGameScene& Scene() { return *MainGameScene::instance; }

  // Creates only the scene's root, and doesn't start it.
  static MainGameScene& BareScene() {
    SceneCommon::Init();
    SceneObject* asleep = SceneObject::Create("scene");
    // Has to precede Add, or the component would join an active object and start.
    asleep->SetActive(false);
    return *asleep->Add<MainGameScene>();
  }
};

TEST_F(LevelScene, WithoutAMainSceneBeforeItTheGameLaunchesAnew) {
  // Neither mayStartAlone nor test mode nor the video build is set here; the tests below that open
  // this scene directly set one of them.
  OpenScene("GameScene");
  Frames();
  EXPECT_EQ(engine::ActiveSceneName(), "LoadingScene");
  EXPECT_FALSE(GameManager::gameStart());
}

TEST_F(LevelScene, WithoutItsLayoutItNamesTheFileAndGoesHome) {
  for (const bool isPark : {false, true}) {
    Relaunch();
    const std::string layout =
        Concat("Assets/Game/ArtAsset/房间_关卡/Garden/", isPark ? "特殊关卡/dino_1.asset" : "GD_1_1.asset");
    // A lone brace can't be parsed, so the layout exists but doesn't load.
    engine::SetContent(layout, "{");
    MainGameScene::mayStartAlone = true;
    SpecLevelHandle::s_canEnter = isPark;
    OpenScene("GameScene");
    EXPECT_TRUE(RunUntil([] { return engine::ActiveSceneName() == "Staff_MainScene"; }, kMaxLoadSeconds));
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("without its layout " + layout)));
    // Only the park round can fail here, since the other sets the flag to false itself.
    EXPECT_FALSE(*SpecLevelHandle::s_canEnter) << "the Play button would lead to it again";
  }
}

TEST_F(LevelScene, KnowsTheHousesWorkBeforeAndAfterToday) {
  // An entry is a step, then the house and the city, both 1 if left out. So days 1 to 3 share a
  // house, day 4 has one alone, and days 5 and 6 share one in city 2.
  SetDays({{"割草_草坪"}, {"吸垃圾"}, {"铺地板"}, {"抛光", 2}, {"放家具", 1, 2}, {"nonsense", 1, 2}});
  MainGameScene& scene = BareScene();
  using Steps = std::vector<EnumGameStepType>;
  const std::tuple<int, Steps, EnumGameStepType, Steps> days[] = {
      {1, {}, 割草_草坪, {吸垃圾, 铺地板}},
      {3, {割草_草坪, 吸垃圾}, 铺地板, {}},
      {4, {}, 抛光, {}},
      {6, {放家具}, None, {}},             // house 1 of the second city
      {8, {割草_草坪}, 吸垃圾, {铺地板}},  // past the table's end
  };
  for (const auto& [day, before, today, after] : days) {
    SCOPED_TRACE(day);
    // A day past the six rows starts over: day 8 is row 2, with row 1 before it and row 3 after
    // it.
    GameData::SetCurrLevel(day);
    scene.InitConfData();
    scene.SetCurHouseCompleteStep();
    EXPECT_EQ(scene.curHouseCompleteStep, before);
    EXPECT_EQ(scene.stepType, today);
    EXPECT_EQ(scene.curHouseWaitStep, after);
    // Today's step counts even when its name can't be read: day 6 has one step before it, which
    // makes two in all.
    EXPECT_EQ(scene.houseAllStep.size(), before.size() + 1 + after.size());
  }
}

TEST_F(LevelScene, OnlyTestModeAndSpecialOrdersOverruleTheTable) {
  SetDays({{"割草_草坪"}, {"吸垃圾"}});
  MainGameScene& scene = BareScene();
  GameData::SetCurrLevel(2);
  // Sets stepType anew on each call, because InitConfData overwrites it when the table wins.
  const auto chosen = [&](ESwitchType testModel) {
    scene.TestModel = testModel;
    scene.isOverrideStep = true;
    scene.stepType = 抛光;
    scene.InitConfData();
    return scene.stepType;
  };
  EXPECT_EQ(chosen(ESwitchType::Close), 吸垃圾);
  EXPECT_EQ(chosen(ESwitchType::Open), 抛光);
  EXPECT_EQ(scene.levelConfigResName, "Assets/Game/ArtAsset/房间_关卡/Garden/GD_1_1.asset");

  // A special order beats even the override: the step changes although test mode is still on, and
  // the layout comes from the special folder.
  SpecLevelHandle::s_canEnter = true;
  SpecLevelHandle::s_specLevel = 1;
  EXPECT_EQ(chosen(ESwitchType::Open), 割草_草坪);
  EXPECT_THAT(scene.levelConfigResName, HasSubstr("/Garden/特殊关卡/"));
  scene.SetCurHouseCompleteStep();
  EXPECT_TRUE(scene.curHouseCompleteStep.empty()) << "the order's lawn isn't mown yet";
}

TEST_F(LevelScene, InTestModeItPlaysItsOwnValues) {
  OpenScene("GameScene");
  EXPECT_EQ(GameData::CurrLevelNo(), 1);
  Scene().TestModel = ESwitchType::Open;
  Scene().Chapter = 2;
  // Above the 4,294,967,295 that an unsigned 32-bit number can hold, so a narrower type on the way
  // would show.
  Scene().Gold = 5'000'000'000;
  Scene().miniGameTaskId = 2;
  ASSERT_TRUE(RunUntil([] { return GameManager::gameStart(); }, kMaxLoadSeconds));
  EXPECT_EQ((*GameData::currentConfLevel)->id, 2);
  EXPECT_EQ(GameData::CurrGold(), 5'000'000'000u);
  EXPECT_THAT(GameData::miniGameUnlockTaskList(), ElementsAre(2));
  EXPECT_EQ(MiniGameTask::TaskId(), 2);
  EXPECT_FALSE(Level().currentStepClass) << "a mini-game has no step";
}

TEST_F(LevelScene, InTestModeItPlaysTheWorkThatIsSet) {
  for (const PlayedKind& kind : kPlayedKinds) {
    if (std::string_view(kind.name) == "clean_pool") continue;  // only its own day has a pool
    SCOPED_TRACE(kind);
    Relaunch();
    OpenScene("GameScene");
    Scene().TestModel = ESwitchType::Open;
    // Houses take four days, so day 4 borrows day 3 and day 5 borrows day 6. The step then has to
    // come from the override and not from the day's own row.
    Scene().Chapter = kind.day % 4 == 0 ? kind.day - 1 : kind.day + 1;  // another day at the same house
    Scene().isOverrideStep = true;
    Scene().stepType = *engine::ParseEnum<EnumGameStepType>(NewConfig::data_Level().Level.At(kind.day).step);
    EXPECT_TRUE(RunUntil([] { return GameManager::gameStart() && Level().currentStepClass; }));
    for (const std::string& line : TakeErrors()) ADD_FAILURE() << line;
  }
}

TEST_F(LevelScene, TheVideoBuildStartsByItselfAndShowsNoArrow) {
  SetLawnDays();
  GameConfig::buildTypeOfRun = EBuildType::Video;
  OpenScene("GameScene");
  Scene().Chapter = 3;
  ASSERT_TRUE(RunUntil([] { return GameManager::gameStart(); }, kMaxLoadSeconds));
  EXPECT_EQ((*GameData::currentConfLevel)->id, 3);
  RunFor(2);
  // No key is pressed in this test, so the video build must have set the step going by itself.
  EXPECT_NE(Step()._v, kZero);
  EXPECT_FALSE(Player().ArrowTrans->IsActive());
}

TEST_F(LevelScene, TheWorkBeginsWithThePlayersFirstMove) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(PassGreeting());
  EXPECT_TRUE(Level().gameUI->isOperateTipsShow());
  EXPECT_FALSE(Player().beginWork || GameManager::playerOperateOnce);

  // A move during the pause must not count as the first one, so the same walk is repeated once the
  // pause ends.
  GameManager::SetGamePause(true);
  Walk("d", 0.2f);
  EXPECT_FALSE(Player().beginWork);
  EXPECT_FALSE(*GameManager::playerOperateOnce);
  EXPECT_FALSE(StaffTouchJoystick::CanTouch());
  GameManager::SetGamePause(false);
  Walk("d", 0.2f);
  EXPECT_TRUE(Player().beginWork && GameManager::playerOperateOnce);
  EXPECT_FALSE(Level().gameUI->isOperateTipsShow());
}

TEST_F(LevelScene, AFountainIsHeardNearby) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  const Vec3 fountain = Ref(engine::FindInScene("喷泉"))->Position();
  // Puts the player this far to the right of the fountain and lets two frames pass before asking
  // the mixer. A sound that isn't audible counts as 0.
  const auto loudness = [&](float away) {
    Player().MoveCtr()->ForceSettingPosition(fountain + kRight * away);
    Frames(2);
    for (const auto& sound : engine::Mixer::Audible()) {
      if (sound.name.find("环境_流水声") != std::string::npos) return sound.gain;
    }
    return 0.f;
  };
  EXPECT_EQ(loudness(9), 0);
  const float onTheLawn = loudness(4);
  EXPECT_GT(onTheLawn, 0.2f);
  EXPECT_GT(loudness(2), onTheLawn);
  // Off comes first, so the second round also proves that the sound returns.
  for (const bool on : {false, true}) {
    GameData::isSoundOn = on;
    RunFor(0.5f);
    EXPECT_EQ(loudness(2) > 0, on);
  }
}

TEST_F(LevelScene, AFrameWithoutWorkAllocatesNothing) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  Walk("a", 0.4f);
  RunFor(6);  // until the owner's bubble is hidden and the arrow is shown
  ASSERT_NE(Step()._v, kZero);
  // Counts over all six seconds, so a single allocation in one frame fails the test.
  EXPECT_EQ(CountAllocations([&] { RunFor(6); }), 0);
}

TEST_F(LevelScene, TheFriendAndTheDogsComeAlong) {
  SceneCommon::Init();
  StaffSaveData::UnlockRoleFriends(1);
  // 55 yields no companion and the second 103 is dropped; the others keep the saved order behind
  // the friend.
  engine::Saves::Player().Set(ConstStrings::petList, std::vector{103, 55, 101, 103});
  GameTest::isGirlFriendSuper = true;
  GameTest::girlFriendSuperSpdMultiplier = 2;
  ASSERT_TRUE(EnterLevel());

  std::vector<std::tuple<int, ERelationship, float>> party;
  for (const Src_PlayerControl* role : Player().listEmployee)
    party.emplace_back(role->ID, role->relationship, role->capacity);
  using enum ERelationship;
  const float most = 2 * TableNumber("步骤对应倍率表", "割草_草坪", "capacity_ai");
  const float dogsMost = 2 * TableNumber("步骤对应倍率表", "割草_草坪", "capacity_dog");
  EXPECT_THAT(party, ElementsAre(std::tuple{1, Friend, most}, std::tuple{103, Dog, dogsMost},
                                 std::tuple{101, Dog, dogsMost}));
  EXPECT_TRUE(Player().listEmployee[1]->Object()->NeedInChildren("狗狗显示节点")->FindChild("金毛"));
  EXPECT_GT(Player().listEmployee[0]->playerMoveAndAnimatorController->workSpeeds.move, 0);
}

TEST_F(LevelScene, CompanionsThatAreSwitchedOffStayAtHome) {
  SceneCommon::Init();
  StaffSaveData::UnlockRoleFriends(1);
  engine::Saves::Player().Set(ConstStrings::petList, std::vector{101});
  GameData::isFriendAIOn = GameData::isPetAIOn = false;
  ASSERT_TRUE(EnterLevel());
  EXPECT_THAT(FriendsManager::Instance()->friendList, IsEmpty());
}

TEST_F(LevelScene, AKindWithoutWorkRunsAndCanBeSkippedOrRestarted) {
  GameConfig::buildTypeOfRun = EBuildType::Test;
  OpenScene("GameScene");
  Scene().TestModel = ESwitchType::Open;
  Scene().isOverrideStep = true;
  Scene().stepType = 铺草皮;
  ASSERT_TRUE(RunUntil([] { return GameManager::gameStart(); }, kMaxLoadSeconds));
  EXPECT_FALSE(Level().currentStepClass);
  EXPECT_EQ(Level().Phase(), DayPhase::Work);
  const Vec3 start = Player().Object()->Position();
  Walk("w", 0.3f);
  EXPECT_GT(Player().Object()->Position().z, start.z + 0.5f);

  Tap({250, 1890});
  Frames();
  EXPECT_EQ(GameData::CurrGold(), 100u);
  // Becomes empty when its level is destroyed, which tells the new level from the old one.
  const Ref<PlayManager> first = &Level();
  // The restarted scene no longer has the test mode set above, so it needs this permission to
  // start, and it takes its step from the table again.
  MainGameScene::mayStartAlone = true;
  Tap({530, 1890});
  EXPECT_TRUE(RunUntil([&] { return !first && Level().currentStepClass; }, kMaxLoadSeconds));
}

TEST_F(LevelScene, RestartRemovesTheHudAndDoesNothingOnceTheLevelIsWonOrLeft) {
  constexpr Vec2 kSkip{250, 1890}, kRestart{530, 1890};
  GameConfig::buildTypeOfRun = EBuildType::Test;
  ASSERT_TRUE(EnterLevel());
  Frames();
  const Ref<View_GameUI> hud = Level().gameUI;
  Tap(kRestart);
  EXPECT_FALSE(hud || GameManager::gameStart());

  for (const bool wins : {true, false}) {
    ASSERT_TRUE(EnterLevel());
    Frames();
    const Ref<PlayManager> level = &Level();
    if (wins) {
      Tap(kSkip);
    } else {
      level->gameUI->CloseGame();
    }
    Tap(kRestart);
    // The reference would be empty if the tap had restarted the level.
    EXPECT_TRUE(level) << wins;
  }
}

TEST_F(LevelScene, SkippedInItsVeryFirstFrameItStillHasAResult) {
  // Step can't be used before the step class exists, so that is asked first.
  const auto isOver = [] { return Level().currentStepClass && Step().isSuccess; };
  // A tap takes two frames. So with one of these two pauses, a tap ends exactly in the level's first frame.
  for (const int pause : {0, 1}) {
    Relaunch();
    GameConfig::buildTypeOfRun = EBuildType::Test;
    MainGameScene::mayStartAlone = true;
    OpenScene("GameScene");
    Frames(pause);
    for (int taps = 0; taps < 1000 && !isOver(); ++taps) Tap({250, 1890});
    EXPECT_TRUE(RunUntil([] { return Level().Phase() == DayPhase::Result; }));
  }
}

TEST_F(LevelScene, StartedAloneAndRestartedAtOnceItStillLeadsHome) {
  GameConfig::buildTypeOfRun = EBuildType::Test;
  ASSERT_TRUE(EnterLevel());
  Tap({530, 1890});
  EXPECT_FALSE(GameManager::gameStart());
  ASSERT_TRUE(RunUntil([] { return GameManager::gameStart(); }, kMaxLoadSeconds));
  MainGameScene::GoHome();
  // IsInitialized is asked first, so that Instance isn't used before the manager exists.
  EXPECT_TRUE(RunUntil([] { return StaffManager::IsInitialized() && StaffManager::Instance()->isConvertEnd; },
                       kMaxLoadSeconds));
}

}  // namespace

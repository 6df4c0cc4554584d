// The lawn of day 1, mown with the keys.
#include "app/stick_bot.h"
#include "engine/assets/content.h"
#include "engine/graphics/graphics.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "engine/interface/image.h"
#include "engine/painting/paintable.h"
#include "engine/particles/effect_player.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "framework/tessel/ui.h"
#include "level/gold_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/skills/skill_buff_manager.h"
#include "level/views/view_game_ui.h"
#include "level/work/crash_tile_fragment.h"
#include "level/work/grass/cut_grass_data.h"
#include "level/work/grass/cut_grass_handler_electricity.h"
#include "level/work/grass/cut_grass_handler_progress.h"
#include "level/work/grass/garden_views.h"
#include "level/work/grass/open_params.h"
#include "level/work/grow_lawn/step_add_grass_land.h"
#include "level/work/mow_lawn/src_role_cut_grass_land.h"
#include "level/work/mow_lawn/step_cut_grass_land.h"
#include "level/work/shovel_turf/step_shovel_grass_land.h"
#include "level/work/trim_hedge/step_cut_grass_wall.h"
#include "level/work/trim_shrubs/step_cut_grass_bush.h"
#include "state/save/game_data.h"
#include "state/spec_level_handle.h"
#include "support/level_test.h"
#include "support/path_mask.h"

namespace {

// Gives the tests a way to reach the lawn, walk on it and compare the two records of the work: the
// cells counted in the grid and the cut painted on the surface.
class MowingTest : public LevelTest {
 protected:
  // Starts the work, but disables the day's skill box, whose pop-up would interrupt it.
  [[nodiscard]] bool Begin() {
    if (!EnterLevel()) return false;
    Player().Object()->NeedInChildren("技能盒触发器")->Need<Collider>()->SetEnabled(false);
    return HearGreeting();
  }

  // Replaces the first match only. The text has to occur, as replace() throws when find() returns
  // npos, and the edit must precede Begin(), which loads the level from this content.
  static void Edit(const char* address, std::string_view from, std::string_view to) {
    std::string text = engine::ReadContent(address).value();
    engine::SetContent(address, text.replace(text.find(from), from.size(), to));
  }
  static void SwitchChargingOn() {
    Edit("Assets/Game/OpenParams/OpenParams_CutGrass.asset", R"(Func_land": false)", R"(Func_land": true)");
  }

  // Walks with the keys, so only in eight directions. Gives up after ten seconds.
  void WalkTo(Vec3 goal, float near = 0.15f) {
    for (int frame = 0; frame < 500; ++frame) {
      const Vec3 offset = Flat(goal - Player().Object()->Position());
      if (Length(offset) < near) break;
      // Each axis rests at half the allowed distance. With 0.15, keys are up within 0.075 on both
      // axes, which is at most 0.106 from the goal. The player therefore can't stop with all keys
      // released and still be too far away.
      const float least = near / 2;
      for (const auto& [key, held] : {std::pair{"d", offset.x > least},
                                      {"a", offset.x < -least},
                                      {"w", offset.z > least},
                                      {"s", offset.z < -least}}) {
        if (held) {
          HoldKey(key);
        } else {
          ReleaseKey(key);
        }
      }
      Frames();
    }
    // Also needed after giving up, when some keys are still held.
    for (const char* key : {"w", "a", "s", "d"}) ReleaseKey(key);
  }
  void CutAllAndFillTheBack() {
    // Set before the cells are marked, so that the stacks drop where the player walks next and are
    // picked up there.
    CutGrassData::grassDropPos = Lawn().Centre();
    Grid().SetAllInteracted();
    WalkTo(Lawn().Centre());
    RunFor(2);
  }

  // The cast is unchecked, so use this only on days whose step is mowing.
  static Step_CutGrassLand& Mowing() { return static_cast<Step_CutGrassLand&>(Step()); }
  static JudgeInteractionUseCell& Grid() { return *Step().stepJudgeInteractionUseCellList.at(0); }
  static SceneObject& Surface() { return *Step().gardenLogic->currStepTs->Child(0); }
  static Bounds Lawn() { return Surface().Need<engine::Renderer>()->WorldBounds(); }
  // Counts the painted surface and never asks the grid, so comparing the two shows whether the
  // picture agrees with the progress.
  static float ShareThatLooksMown() {
    const auto counts = Surface().Need<engine::Paintable>()->Count();
    return static_cast<float>(counts.a) / counts.total;
  }
  static BackCarrierManager& Back() { return *Player().Get<BackCarrierManager>(); }
};

TEST_F(MowingTest, TheFirstBiteIsSeenAndHeardAtOnce) {
  ASSERT_TRUE(Begin());
  ASSERT_EQ(Grid().InteractedCount(), 0) << "nothing may be cut during the greeting";
  // Stops short of the lawn's edge, so that the silence is tested with the mower off the grass.
  WalkTo({-1, 0, Lawn().min.z - 2.3f});
  EXPECT_FALSE(Sounds("割草坪"));

  HoldKey("w");
  ASSERT_TRUE(RunUntil([] { return Grid().InteractedCount() > 0; }));
  EXPECT_GT(ShareThatLooksMown(), 0);
  RunFor(0.08f);
  EXPECT_TRUE(Sounds("割草坪"));
  int clippings = 0;
  for (auto* emitter : Player().Object()->GetAllInChildren<engine::ParticleEmitter>())
    clippings += emitter->LiveCount();
  EXPECT_GT(clippings, 0);

  RunFor(2);
  ReleaseKey("w");
  // Gives the sound time to end after the key is released.
  RunFor(1.5f);
  EXPECT_FALSE(Sounds("割草坪")) << "on cut grass the mower must be silent";
  // Painting and grid work at different resolutions, so they are allowed to differ by 1.5
  // percentage points.
  EXPECT_NEAR(ShareThatLooksMown(), static_cast<float>(Grid().InteractedCount()) / Step().totalCellCount,
              0.015f);
  EXPECT_GT(Level().gameUI->MainBarProgress(), 0.02f);
  // A stack may already have been picked up, so the ones on the back and the ones on the ground
  // are added.
  EXPECT_GT(Back().CollectedCrashTilesCount() + std::ssize(Step().WaitCollectedItems), 0);
}

TEST_F(MowingTest, AFrameOfMowingAllocatesOnlyWhenItCreatesSomething) {
  ASSERT_TRUE(Begin());
  WalkTo(Lawn().Centre() - kForward * 2.f);
  HoldKey("w");
  // Lets the mowing get going first, so that what is allocated once at the start isn't counted.
  RunFor(0.2f);
  const int before = Grid().InteractedCount();
  int quiet = 0;
  for (int frame = 0; frame < 40; ++frame) {
    if (CountAllocations([&] { Frames(); }) == 0) ++quiet;
  }
  // Proves that the quiet frames were spent mowing: over 40 frames this is more than 25 cells a
  // frame.
  EXPECT_GT(Grid().InteractedCount(), before + 1000);
  // Clippings account for 10 of the 40 frames, so 25 leaves room for five more that create stacks.
  EXPECT_GE(quiet, 25);  // clippings allocate in two of eight frames, new stacks now and then
}

TEST_F(MowingTest, TheWholeLawnComesToAHundredPercent) {
  ASSERT_TRUE(Begin());
  SceneObject::Create("StickBot")->Add<StickBot>();
  // The bot also has to carry the stacks to the can, since cutting by itself brings the progress
  // only to one half.
  ASSERT_TRUE(RunUntil([] { return Step().IsMainBarProgress100(); }, 400));
  EXPECT_EQ(Step().progress, 1);
  EXPECT_EQ(Step().throwGarbageNum, Goods());
  EXPECT_EQ(GoldManager::instance->levelGetGold, Pay());
  EXPECT_GT(ShareThatLooksMown(), 0.98f);
}

TEST_F(MowingTest, TheOtherLawnsAreUntouchedAfterTheGreeting) {
  for (const int day : {11, 18, 27}) {
    // Each day starts from a fresh launch, and the level is chosen before Begin() enters it.
    Relaunch();
    SceneCommon::Init();
    GameData::SetCurrLevel(day);
    ASSERT_TRUE(Begin());
    EXPECT_EQ(Grid().InteractedCount(), 0) << day;
  }
}

TEST_F(MowingTest, StacksComeWithTheCutAndHopTowardsThePlayer) {
  ASSERT_TRUE(Begin());
  const Vec3 place = Lawn().Centre();
  // All stacks appear at this one point, which makes their later hop measurable.
  CutGrassData::grassDropPos = place;
  // 251 of the 256 rows are just over 98 %, at which the lawn counts as mown.
  for (int row = 0; row < 251; ++row) {
    for (int column = 0; column < 256; ++column)
      Grid().SetInteracted(Grid().GetWorldPos(row, column), 0.001f, 0);
    // Looks only after 26, 250 and 251 rows. The stacks are the rounded-down share of 251, so
    // after 250 rows at least one is still missing, and the last row brings them all.
    if (row != 25 && row < 249) continue;
    Frames(2);
    EXPECT_EQ(std::ssize(Step().WaitCollectedItems), Goods() * (row + 1) / 251);
  }
  // The lawn is fully cut but nothing has been delivered, and cutting makes up half of the
  // progress.
  EXPECT_EQ(Step().progress, 0.5f);
  // The level runs with stronger gravity. It is a global setting, so leaving the scene has to put
  // it back, as the end of this test checks.
  EXPECT_EQ(engine::Physics::Gravity().y, -20);

  const SceneObject* first = Step().WaitCollectedItems[0];
  RunFor(0.1f);
  // Shortly after the drop the stack is still in the air; two seconds later all of them have
  // settled near the ground.
  EXPECT_GT(first->Position().y, 0.3f);
  RunFor(2);
  for (const SceneObject* stack : Step().WaitCollectedItems) EXPECT_NEAR(stack->Position().y, 0.3f, 0.5f);
  // The player stands at the side of smaller z, so hopping towards the player lowers z.
  EXPECT_LT(first->Position().z, place.z - 0.3f);

  OpenScene("Look_Level");
  EXPECT_EQ(engine::Physics::Gravity().y, -9.85f);
}

TEST_F(MowingTest, AFullBackLeavesStacksLyingAndQuickRecycleEmptiesItInSilence) {
  ASSERT_TRUE(Begin());
  CutAllAndFillTheBack();
  // The copy is needed because collecting changes the list, and stacks that no longer fit stay in
  // it.
  for (SceneObject* stack : std::vector(Step().WaitCollectedItems))
    Step().CollectSceneObject(stack, &Player());
  ASSERT_TRUE(Back().IsFull());
  // Read before the boost. The ratio must still use this value: with 10 carried and a capacity
  // raised from 10 to 20, it stays 1 and doesn't drop to 0.5.
  const float most = Player().capacity;
  Player().capacity *= 2;  // as with a boost, which must not delay the skill's offer
  Frames();
  const int carried = Back().CollectedCrashTilesCount();
  EXPECT_EQ(Step().basePlayerCurrentCapacityRatio(), carried / most);
  EXPECT_EQ(std::ssize(Step().WaitCollectedItems), Goods() - carried);
  RunFor(1);

  SkillBuffManager::Instance()->CurrentUseItem = ESkillBuffType::快速回收;
  Step().UpgradeCapacity();
  EXPECT_EQ(Step().throwGarbageNum, carried);
  // The pay follows the delivered share: 10 of 40 stacks at a day's pay of 200 would give 50.
  EXPECT_EQ(GoldManager::instance->levelGetGold, Pay() * carried / Goods());
  EXPECT_EQ(Back().CollectedCrashTilesCount(), 0);
  EXPECT_FALSE(Sounds("钞票增加"));
}

TEST_F(MowingTest, AtTheCanTheLastStackIsThrownToo) {
  ASSERT_TRUE(Begin());
  // Makes room for every stack at once, so the whole harvest can be thrown in one visit.
  Player().capacity = Goods();
  const SceneObject& ring = *Step().gardenLogic->currGabageBarrelAreaTs->NeedChild("触发区域");
  // The player is put into the ring before there is anything to throw and never leaves it, so
  // stacks collected later must be thrown without a new entry.
  Player().Object()->SetPosition(Flat(ring.Position()));
  CutGrassData::grassDropPos = Player().Object()->Position();
  Grid().SetAllInteracted();
  RunFor(2);
  for (SceneObject* stack : std::vector(Step().WaitCollectedItems))
    Step().CollectSceneObject(stack, &Player());
  Frames();
  EXPECT_EQ(Step().progress, 1);
}

TEST_F(MowingTest, BareGroundIsNoWork) {
  SetPathMask();
  // Puts the mask into the material's text ahead of its keywords. This has to be done before the
  // level loads.
  Edit("materials/lawn.mat", R"("keywords")",
       R"("textures": {"_TerrainMask": "test/path_mask.png"}, "keywords")");
  ASSERT_TRUE(Begin());
  // The grid has 256 by 256, or 65536, cells. Bare ones are left out of the total, so about 90
  // percent remain as work.
  EXPECT_NEAR(Step().totalCellCount / 65536.f, 0.9f, 0.02f);
  // A bare cell counts as done from the start, before the mower has moved.
  EXPECT_TRUE(Grid().IsInteracted(10, 128));
  EXPECT_FALSE(Grid().IsInteracted(128, 10));
}

TEST_F(MowingTest, ADeviceWithoutTuftsLosesItsGrassObjects) {
  SceneCommon::Init();
  // Set after Init() and before the level is entered, so that the lawn is built for such a device.
  GameConfig::instance->isGoogleDevice = true;
  ASSERT_TRUE(Begin());
  const SceneObject* grass = Step().gardenLogic->currStepTs->FindChild("Grass parent");
  WalkTo(Lawn().Centre());
  const auto hidden = std::ranges::count(grass->Children(), false, &SceneObject::IsActiveSelf);
  EXPECT_GT(hidden, 0);
  // One grass object stands for four cells: 400 cut cells should hide about 100 objects, give or
  // take 10.
  EXPECT_NEAR(hidden, Grid().InteractedCount() / 4, hidden / 10);
}

TEST_F(MowingTest, AnEmptyMowerWarnsOnceAndChargingKeepsTheLoad) {
  SwitchChargingOn();
  ASSERT_TRUE(Begin());
  const engine::Image& bar = *UI::getView<View_Common_Greenhold>()->img_progressBar;
  RunFor(1);
  EXPECT_EQ(*CutGrassData::electricity, 60);
  WalkTo(Lawn().Centre());
  EXPECT_LT(bar.Fill(), 0.98f);

  // Leaves so little charge that the short walk uses it up.
  CutGrassData::electricity = 0.5f;
  Walk("w", 0.4f);
  EXPECT_EQ(*CutGrassData::electricity, 0);
  // The warning must sound exactly once. Trying to go on with an empty mower gives neither a
  // second warning nor another cut cell.
  EXPECT_EQ(Sounds("低电量提示"), 1);
  const int cut = Grid().InteractedCount();
  Walk("d", 0.5f);
  EXPECT_EQ(Sounds("低电量提示"), 0);
  EXPECT_EQ(Grid().InteractedCount(), cut);
  EXPECT_FALSE(Player().playerMoveAndAnimatorController->isWorking);

  // Puts a load on the back, without which the last check, that charging delivers nothing, would
  // prove nothing.
  for (SceneObject* stack : std::vector(Step().WaitCollectedItems))
    Step().CollectSceneObject(stack, &Player());
  const int carried = Back().CollectedCrashTilesCount();
  ASSERT_GT(carried, 0);
  SceneObject* charger = Spawn(
      R"({"name": "燃料补充区域", "nodes": [{"name": "触发区域", "components": [{"type": "BoxCollider", "trigger": true}]}]})");
  // The charging area is placed on the player, so charging starts without any walking.
  charger->SetPosition(Player().Object()->Position());
  RunFor(0.4f);
  // The bar rises gradually, reaching about 0.4 after 0.4 seconds. The component on the player
  // exists only during this time.
  EXPECT_NEAR(bar.Fill(), 0.4f, 0.1f);
  EXPECT_TRUE(Player().Get<SrcOnObj_ElectricityToRole>());
  RunFor(3);
  EXPECT_EQ(*CutGrassData::electricity, 60);
  EXPECT_FALSE(Player().Get<SrcOnObj_ElectricityToRole>());
  EXPECT_EQ(Step().throwGarbageNum, 0);
}

TEST_F(MowingTest, TheGardenViewWarnsOnlyWhenSwitchedOn) {
  SwitchChargingOn();
  ASSERT_TRUE(Begin());
  View_Common_Greenhold& view = *UI::getView<View_Common_Greenhold>();
  // A low charge alone must not start the red hint; it also takes the switch below.
  CutGrassData::electricity = 1;
  Frames(2);
  EXPECT_FALSE(view.ani_redHint->IsPlaying());
  view.LowElectricityRedHintSwitch(true);
  Frames(2);
  EXPECT_TRUE(view.ani_redHint->IsPlaying());

  view.DoAni_NoPower();
  RunFor(0.5f);
  // Calling again starts the time anew. The warning is still there 1.4 seconds after the first
  // call, and gone 1.1 seconds after the second.
  view.DoAni_NoPower();
  RunFor(0.9f);
  EXPECT_TRUE(view.ani_noPower->IsPlaying() && view.ui_noPower->IsActive());
  RunFor(0.2f);
  EXPECT_FALSE(view.ani_noPower->IsPlaying() || view.ui_noPower->IsActive());

  OpenScene("Look_Level");
  // The view goes with the level, so the reference taken above must not be used from here on.
  EXPECT_EQ(UI::getView<View_Common_Greenhold>(), nullptr);
}

TEST_F(MowingTest, ASecondLawnIsCutToo) {
  ASSERT_TRUE(Begin());
  const auto strip = std::make_shared<JudgeInteractionUseCell>(Player().Object()->Position(), Vec3(4, 0, 4),
                                                               40, 40, EPlaneModel::XZ, /*noUVScale=*/true);
  Step().stepJudgeInteractionUseCellList.push_back(strip);
  // Runs again after the strip was added, so that the mower is set up with both lawns.
  Player().Need<Src_RoleCutGrassLand>()->Init(&Mowing(), &Player());
  Frames(2);
  EXPECT_GT(strip->InteractedCount(), 100);
}

TEST_F(MowingTest, ASpecialOrderCountsItsOwnStacksAndPaysSeveralDays) {
  const std::string layouts = "Assets/Game/ArtAsset/房间_关卡/Garden/";
  // Gives the special order the layout of an ordinary day, so that only its counting and pay
  // differ.
  engine::SetContent(layouts + "特殊关卡/dino_1.asset",
                     engine::ReadContent(layouts + "GD_1_1.asset").value());
  SceneCommon::Init();
  // Has to be set before Init(), which prepares the order.
  SpecLevelHandle::s_canEnter = true;
  SpecLevelHandle::Init();
  ASSERT_FALSE(Begin()) << "the tips come first";
  for (int page = 0; page < 3; ++page) ASSERT_TRUE(RunUntil([&] { return TapOn("btn_next"); }));
  ASSERT_TRUE(HearGreeting());
  CutAllAndFillTheBack();
  const 活动关卡表_Entity& order = SpecLevelHandle::activityLevelConfigData();
  EXPECT_EQ(std::ssize(Step().WaitCollectedItems) + Back().CollectedCrashTilesCount(), order.level_drop);
  // One back can't be relied on to hold the whole order, so collecting and delivering repeat. The
  // assertion in the loop ends the test if a round picks up nothing, which would otherwise go on
  // forever.
  while (Step().throwGarbageNum < order.level_drop) {
    // The table gives this limit in percent while the progress runs from 0 to 1. Below the limit
    // the button has to stay hidden.
    if (Step().progress * 100 < order.gift_3_progress)
      EXPECT_FALSE(Level().gameUI->btn_quickFinish->IsActive()) << Step().progress;
    for (SceneObject* stack : std::vector(Step().WaitCollectedItems))
      Step().CollectSceneObject(stack, &Player());
    ASSERT_GT(Back().CollectedCrashTilesCount(), 0);
    Mowing().RecoverGoods(&Player(), /*isTrigger=*/false, nullptr);
    Frames();
  }
  EXPECT_EQ(Step().progress, 1);
  EXPECT_EQ(GoldManager::instance->levelGetGold, order.drop_by_day * Pay());
}

TEST_F(MowingTest, OnlyTheMagnetTakesAStackInMidAir) {
  ASSERT_TRUE(Begin());
  Mowing().handler_cutGrass->DropGrassStack();
  auto* stack = Step().WaitCollectedItems.at(0)->Get<CrashTileFragment>();
  // No frame has passed since the drop, so the stack is still in the air and has to be refused
  // without the magnet.
  Step().CollectFragment(stack, &Player());
  EXPECT_EQ(Back().CollectedCrashTilesCount(), 0);
  TakeProp(EItemsType::吸铁石);
  Step().CollectFragment(stack, &Player());
  EXPECT_EQ(Back().CollectedCrashTilesCount(), 1);
}

TEST_F(MowingTest, TheHandlersServeEveryKindOfGardenWork) {
  using enum EnumGameStepType;
  struct Case {
    EnumGameStepType kind;
    GrassWork work;
    float toolSize, charge;
    bool dropsStacks;
    bool showsCharge;
  };
  ASSERT_TRUE(Begin());
  const auto tuning = OpenParams_CutGrass::Cached();
  Step().SetSuccess();
  // The level's own handlers are removed, so that every effect below comes from those created in
  // the loop.
  DestroyNow(Mowing().handler_cutGrass);
  DestroyNow(Mowing().handler_electricity);
  // Cutting is worth at most 0.5, so 0.25 means half of the lawn and, where stacks are dropped at
  // all, half of the goods.
  Step().progressPart1 = 0.25f;
  CutGrassData::grassDropPos = Player().Object()->Position() + Vec3(0, 1.5f, -1);

  for (const Case& work :
       {Case{割草_草墙, Step_CutGrassWall::Work(), 1, tuning->electricity_wall, true, true},
        Case{割草_灌木, Step_CutGrassBush::Work(), 0.5f, tuning->electricity_bush, true, true},
        Case{长草_草坪, Step_AddGrassLand::Work(), 1.8f, 100, false, false},
        Case{铲草皮, Step_ShovelGrassLand::Work(), 1.5f, 100, false, false}}) {
    SCOPED_TRACE(EnumName(work.kind));
    CutGrassData::SetGrassUpDirection(work.kind == 割草_草墙 ? GrassUpDirection::朝后
                                                             : GrassUpDirection::朝上);
    SceneObject* host = SceneObject::Create("handlers");
    auto* cutting = host->Add<CutGrassHandler_Progress>();
    cutting->Begin(work.work);
    SceneObject* stacks = cutting->grassFragmentContainerTs;
    auto* battery = host->Add<CutGrassHandler_Electricity>();
    battery->work = work.work;
    Frames(2);
    EXPECT_EQ(*CutGrassData::grassCutParticleSize, work.toolSize);
    // Kinds of work that need no charge still report a full 100, but they open no garden view.
    EXPECT_EQ(*CutGrassData::electricity, work.charge);
    EXPECT_EQ(UI::getView<View_Common_Greenhold>() != nullptr, work.showsCharge);
    EXPECT_EQ(stacks->ChildCount(), work.dropsStacks ? Goods() / 2 : 0);
    float towardsPlayer = 0;
    for (const SceneObject* stack : stacks->Children())
      towardsPlayer += stack->Need<engine::RigidBody>()->Velocity().z;
    // Only the wall throws its stacks towards smaller z; for the shrubs the sum mustn't be
    // negative.
    if (work.dropsStacks) EXPECT_EQ(towardsPlayer < 0, work.kind == 割草_草墙);
    // Removed in every round, so that the next kind of work starts counting from zero.
    DestroyNow(stacks);

    CutGrassData::electricity = work.charge / 2;
    battery->ReplenishElectricityNotFly();
    RunFor(0.2f);
    EXPECT_EQ(Sounds("充电中") > 0, work.kind == 割草_草墙);
    RunFor(0.5f);
    // Work that shows a charge is refilled to 1. For the others the call has no effect, and the
    // half set above remains.
    EXPECT_EQ(battery->leftElectricity(), work.showsCharge ? 1 : 0.5f);
    EXPECT_FALSE(Sounds("充电中"));
    DestroyNow(host);
    Frames();
  }
}

TEST_F(MowingTest, TheDebugSwitchShowsEveryCell) {
  engine::Screen::SetSize(135, 240);
  ASSERT_TRUE(Begin());
  WalkTo(Lawn().Centre());
  RunFor(3);  // until the camera has come to rest
  // The screenshot forces a drawn frame, so that LastFrame() describes the setting just made and
  // not an earlier one.
  const auto vertices = [this](ESwitchType debug) {
    GameConfig::instance->debug = debug;
    Frames();
    engine::Display::TakeScreenshot();
    return engine::Graphics::LastFrame().vertices;
  };
  vertices(ESwitchType::Close);  // the first frame also draws the shadow maps
  const int plain = vertices(ESwitchType::Close);
  // Each cell is drawn as a box of 12 triangles, or 36 vertices, so the extra vertices divided by
  // 36 give the number of cells. The tolerance of 500 allows for other small changes between the
  // frames.
  EXPECT_NEAR((vertices(ESwitchType::Open) - plain) / 36, Grid().CellTotalCount(), 500);
}

}  // namespace

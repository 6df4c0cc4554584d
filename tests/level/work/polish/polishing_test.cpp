// Tests polishing the floors of days 8 and 23.
#include "engine/assets/content.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/paint_brush.h"
#include "engine/painting/paintable.h"
#include "framework/vela/mesh_tool.h"
#include "level/layer_manager.h"
#include "level/looping_audio_player.h"
#include "level/main_game_scene.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/cart_tools_logic.h"
#include "level/roles/role_tools_data.h"
#include "level/work/polish/mask_furniture_trigger.h"
#include "level/work/polish/src_role_paint.h"
#include "support/handwork_test.h"

namespace {

// Polishing is measured in two ways: by the cells that the step counts and by the paint mask that
// the player sees. Several tests compare the two shares, because they are kept separately and
// could drift apart.
class PolishingTest : public HandworkTest {
 protected:
  static Src_RolePaint& Mop() { return *Player().Need<Src_RolePaint>(); }
  static const JudgeInteractionUseCell& Grid() { return *Step().stepJudgeInteractionUseCellList.at(0); }
  static SceneObject& Dirt() {
    return *Level().gardenLogic->GardenContainerTs()->NeedInChildren("Plane_脏地板");
  }
  static float CountedShare() { return ShareOf(Grid().InteractedCount(), Step().totalCellCount); }
  // The mask's alpha holds the dirt that is left, so a sum of three quarters of the total means
  // that a quarter shines.
  static float ShiningShare() {
    const engine::Paintable::Counts mask = Dirt().Need<engine::Paintable>()->Count();
    return 1 - ShareOf(mask.a, mask.total);
  }
  static float WaterHeight() { return Player().roleToolsField->dirtyWaterObj->LocalScale().y; }
  // Drops that are switched off may remain in the layer, so the name alone is not enough.
  static int DropsInTheAir() {
    return std::ranges::count_if(
        LayerManager::Instance()->StepTempLayer->Children(),
        [](const SceneObject* thing) { return thing->name == "倒污水" && thing->IsActive(); });
  }

  // Puts the player at the left edge of the floor, facing right. `behind` is the distance behind its middle.
  void StandBeforeLane(float behind) {
    // The start lies 6.9 to the left of the floor's middle, and the turn of 90 degrees faces the
    // way that the d key walks.
    Player().Object()->SetPosition(Flat(Dirt().Position()) + Vec3(-6.9f, 0, behind));
    Player().Object()->SetEulerAngles({0, 90, 0});
    Frames(3);
  }
  void PolishLane(float behind) {
    StandBeforeLane(behind);
    Walk("d", 4.2f);
  }
  void StepToCan() {
    Player().Object()->SetPosition(Level().gardenLogic->currGabageBarrelAreaTs->Position() - kForward * 0.2f);
  }
};

TEST_F(PolishingTest, TheScrubberWorksAtOnceAndTheCountMatchesTheView) {
  Begin(8);
  EXPECT_EQ(Step().totalCellCount, 64 * 64);
  StandBeforeLane(0);
  // Moves the player onto the dirt, 3.9 left of the middle, so that 0.1 seconds of walking must
  // already count.
  Player().Object()->SetPosition(Player().Object()->Position() + kRight * 3.f);
  Frames(2);
  HoldKey("d");
  RunFor(0.1f);
  EXPECT_GT(Step().progress, 0);
  EXPECT_TRUE(Sounds("抛光"));
  EXPECT_TRUE(Player().roleToolsField->scrubberParticleObj->IsActive());
  RunFor(1.5f);
  ReleaseKey("d");
  HoldKey("s");
  RunFor(0.9f);
  KeepPicture("polishing_at_work");
  ReleaseKey("s");
  RunFor(1);
  EXPECT_FALSE(Sounds("抛光"));
  EXPECT_GT(CountedShare(), 0.06f);
  // The tolerance is relative: at a share of 0.10 the view may differ by 0.007.
  EXPECT_NEAR(ShiningShare(), CountedShare(), 0.07f * CountedShare());
  // Polishing fills the first half of the bar and is complete at 98% of the cells. A share of 0.49
  // therefore gives 0.25.
  EXPECT_FLOAT_EQ(Step().progress, CountedShare() * 0.5f / 0.98f);
}

TEST_F(PolishingTest, TheBrushIsHeardWhileAThumbTurnsBackAndFallsSilentBehindTheSettings) {
  Begin(8);
  StandBeforeLane(0);
  HoldKey("d");
  RunFor(2);
  ReleaseKey("d");
  HoldKey("s");
  for (const char* next : {"w", "s", "w"}) {  // between two keys, the stick reads 0 for a frame
    RunFor(0.4f);
    // Releases the key held since the round before: s, then w, then s. The frame after it has no
    // key down, and the sound has to bridge that gap.
    ReleaseKey(next[0] == 'w' ? "s" : "w");
    Frames();
    EXPECT_TRUE(Sounds("抛光"));
    HoldKey(next);
    Frames();
    EXPECT_TRUE(Sounds("抛光"));
  }
  // The w key is still held here, so the silence comes from the settings and not from a player
  // standing still.
  ASSERT_TRUE(TapOn("gear"));
  Frames(2);
  EXPECT_FALSE(Sounds("抛光"));
}

TEST_F(PolishingTest, TheTankOfANewRankShowsTheWaterOfTheOldOne) {
  Begin(8);
  PolishLane(0);
  RunFor(1);
  const float height = WaterHeight();
  const Ref<SceneObject> old = Player().roleToolsField->dirtyWaterObj;
  GameData::AddToolLevelById(EToolsType::清洁器, 10);
  Frames(3);
  // The reference turns empty once its object is destroyed, which proves that the water below
  // belongs to a new tank.
  EXPECT_FALSE(old);
  EXPECT_FLOAT_EQ(WaterHeight(), height);
}

TEST_F(PolishingTest, AFullTankStopsTheWorkUntilItIsPouredOut) {
  Begin(8);
  EXPECT_EQ(WaterHeight(), 0);
  // Three lanes are more than one tank can take, so the work has to stop by itself at the tank's
  // share of the floor.
  for (const float lane : {4.f, 2.f, 0.f}) PolishLane(lane);
  const float tank = Player().capacity / static_cast<float>(Goods());
  EXPECT_NEAR(CountedShare(), tank, 0.005f);
  EXPECT_NEAR(ShiningShare(), tank, 0.015f);
  EXPECT_FLOAT_EQ(WaterHeight(), 0.8f);
  EXPECT_TRUE(Hud().isShownRoleHeadInfo());
  EXPECT_EQ(Step()._v, Level().gardenLogic->currGabageBarrelAreaTs->Position());
  // Polishing alone earns nothing; the pay comes with the pouring.
  EXPECT_EQ(GoldManager::instance->levelGetGold, 0);

  Player().Object()->SetEulerAngles({0, 180, 0});
  StepToCan();
  RunFor(0.1f);
  EXPECT_FLOAT_EQ(Step().progressPart2, Step().progressPart1);
  // Each part of the progress ends at one half, so doubling turns it into a share of the pay: 0.1
  // poured out pays 20%.
  EXPECT_EQ(GoldManager::instance->levelGetGold, ToInt(Pay() * Step().progressPart2 * 2));
  EXPECT_FLOAT_EQ(Step().pullGarbageTime, 1);
  EXPECT_FALSE(Hud().isShownRoleHeadInfo());
  RunFor(0.5f);
  KeepPicture("polishing_pours");
  EXPECT_GE(DropsInTheAir(), 4);
  EXPECT_TRUE(Sounds("灰尘回收"));
  // The pay is booked at once, but the water sinks over the pouring time. After 0.6 seconds about
  // half of the full height of 0.8 is left.
  EXPECT_NEAR(WaterHeight(), 0.4f, 0.1f);
  RunFor(1.5f);
  EXPECT_EQ(DropsInTheAir(), 0);
  EXPECT_FALSE(Sounds("灰尘回收"));
  EXPECT_EQ(WaterHeight(), 0);

  const float progress = Step().progress;
  Mop().RecoverGoods(true);
  EXPECT_EQ(Step().progress, progress) << "an empty tank must not be paid for";
  // A new lane shows that the emptied tank takes water again.
  PolishLane(-2);
  EXPECT_GT(Step().progress, progress + 0.05f);

  StepToCan();
  RunFor(0.4f);
  EXPECT_GT(DropsInTheAir(), 0);
  // The step ends in the middle of pouring, which must clear the drops and the sound at once
  // instead of letting them run out.
  Step().Success();
  RunFor(0.4f);
  EXPECT_EQ(DropsInTheAir(), 0) << "drops would fly in front of the cheering players";
  EXPECT_FALSE(Sounds("灰尘回收"));
}

TEST_F(PolishingTest, ABetterScrubberAndTheCartAreWiderAndKeepTheWaterAndTheSounds) {
  Begin(8);
  // The tank is made large enough for the whole floor, so that no lane is cut short and the widths
  // can be compared.
  Player().capacity = static_cast<float>(Goods());
  Step().UpgradeCapacity();
  PolishLane(3);
  const float plainLane = CountedShare();
  // Counts the looping sounds, because a tool that is replaced must not leave its player behind
  // next to the new one.
  const auto loops = [] {
    return LayerManager::Instance()->StepTempLayer->GetAllInChildren<LoopingAudioPlayer>().size();
  };
  const size_t loopsBefore = loops();

  Player().roleToolsLogic->UpgradeToolsProperties(EToolsType::清洁器, 1.5f);
  PolishLane(-1);
  // The second lane alone is measured against the first: if the first covers 0.10 of the floor,
  // the second should cover about 0.15.
  EXPECT_NEAR((CountedShare() - plainLane) / plainLane, 1.5f, 0.15f);

  const float onFoot = CountedShare();
  auto* cart = Spawn(R"({"like": "Assets/Game/Role/工具车_1.prefab"})")->NeedInChildren<CartToolsLogic>();
  cart->Object()->Parent()->SetParent(Player().Object(), /*keepWorld=*/false);
  cart->InitToolCart();
  Player().InitTools(ERoleModelType::ToolCart, cart);
  Step().UpgradeRoleAndToolCart();
  // The lanes lie far enough apart not to overlap, since cells that are already clean would not
  // count again.
  PolishLane(-3.6f);
  KeepPicture("polishing_cart");
  EXPECT_NEAR((CountedShare() - onFoot) / plainLane, 1.5f, 0.2f);
  EXPECT_NEAR(ShiningShare(), CountedShare(), 0.07f * CountedShare());
  // The tank holds exactly one floor here, so its filling equals the counted share. Water lost in
  // the change of tools would show as a smaller number.
  EXPECT_NEAR(Mop().waterPercent, CountedShare(), 0.001f);
  EXPECT_EQ(loops(), loopsBefore);
}

TEST_F(PolishingTest, TheFloorWaitsDirty) {
  ASSERT_TRUE(OpenDay(21));
  EXPECT_TRUE(Dirt().IsActive());
  // The dirt can be seen days ahead, but painting is off so that walking over it cleans nothing.
  EXPECT_FALSE(Dirt().Need<engine::Paintable>()->IsEnabled());
}

TEST_F(PolishingTest, TheFloorStaysShining) {
  ASSERT_TRUE(OpenDay(24));
  const Bounds dirt = Dirt().Need<engine::Renderer>()->WorldBounds();
  const SceneObject& floor = *Level().gardenLogic->GardenContainerTs()->NeedChild("抛光/抛光地板");
  EXPECT_TRUE(floor.IsActive() && !Dirt().IsActive());
  const Bounds shine = floor.Need<engine::Renderer>()->WorldBounds();
  // The shining floor must cover the same area as the dirt it replaces; the sum is near zero only
  // if both corners agree.
  EXPECT_LT(Distance(dirt.min, shine.min) + Distance(dirt.max, shine.max), 0.01f);

  const SceneObject* shown =
      Spawn(R"({"components": [{"type": "MeshRenderer"}, {"type": "MaskFurnitureTrigger"}]})");
  Frames(2);
  // The expected size is the 16 by 29 floor less a 13 by 11 part: 464 - 143 = 321.
  EXPECT_NEAR(MeshExtend::GetVolume(shown), 16 * 29 - 13 * 11, 0.01f);
  const SceneObject* unseen = engine::FindInScene("PolishMask");
  EXPECT_FALSE(unseen->Need<engine::Renderer>()->GetMesh()) << "a mesh was cut that nobody sees";
}

TEST_F(PolishingTest, AMaskTakesCellsOutOfTheWork) {
  const char* layout = "Assets/Game/ArtAsset/房间_关卡/Garden/GD_1_2.asset";
  std::string text = engine::ReadContent(layout).value();
  // The mask and the layout that names it are put in place before the day is opened, because the
  // day is built from them.
  engine::SetContent(
      "test/catalog.json",
      R"({"corner.png": {"mask": "#FFFFFF", "shapes": [{"at": [0.25, 0.75], "size": [0.5, 0.5]}]}})");
  engine::SetContent(layout,
                     text.insert(text.find("\"groundSize\""),
                                 R"("polishMaskTexture2D": "test/corner.png", "polishUVScaleValue": 1, )"));
  ASSERT_TRUE(OpenDay(8));
  // This floor has 256 x 256 = 65536 cells and the mask takes out a quarter, which leaves 49152.
  // The tolerance allows for cells on the mask's border.
  EXPECT_NEAR(Step().totalCellCount, 49152, 300);
  EXPECT_EQ(Grid().InteractedCount(), 0);
  // Masked cells read as done from the start, so nobody is sent to them, yet they are not in the
  // count of finished work.
  EXPECT_TRUE(Grid().IsInteracted(200, 50) && !Grid().IsInteracted(50, 200));
  EXPECT_NEAR(Grid().CellSize().x * 256, 15.9f, 0.001f);
  EXPECT_NEAR(Grid().CellSize().y * 256, 25.9f, 0.001f);
}

// Everybody has to bring their last water to the can, the dogs too.
TEST_F(PolishingTest, TheWholePartyPolishesAndPoursToTheEnd) {
  ASSERT_TRUE(OpenDay(8, Party::Everybody));
  LetHimWork();
  ASSERT_TRUE(WorkUntil([] { return Step().IsMainBarProgress100(); })) << Where();
  // Cells are credited to the role that cleaned them. More than 100 of the 4096 shows that the
  // role really took part.
  for (const Src_PlayerControl* role : Player().listPlayerAndEmployee)
    EXPECT_GT(Grid().GetBelongCount(role->ID), 100) << role->ID;
}

TEST_F(PolishingTest, AWorkerWithoutAnAIIsSteeredToTheDirtAndTheCan) {
  Begin(8);
  Player().AIInit(true);
  // The steering is called by hand on each check. The second part of the progress rises only
  // through pouring, so success means that both the dirt and the can were reached.
  const auto cleansWhenSteered = [] {
    Mop().AIUpdate();
    return Step().progressPart2 > 0;
  };
  EXPECT_TRUE(WorkUntil(cleansWhenSteered, 60)) << Where();
}

TEST_F(PolishingTest, TheArrowOnlyAppearsAfterAnIdleMoment) {
  Begin(8);
  StandBeforeLane(0);
  Walk("d", 2);
  Player().Object()->SetEulerAngles({0, -90, 0});  // away from the floor
  Player().Object()->SetPosition(Flat(Dirt().Position()) - kRight * 7.5f);
  // The arrow must still be missing after 4 idle seconds and be there after 6, pointing at dirt
  // close to the player.
  RunFor(4);
  EXPECT_EQ(Step()._v, kZero);
  RunFor(2);
  EXPECT_TRUE(Player().ArrowTrans->IsActive());
  EXPECT_LT(Distance(Step()._v, Player().Object()->Position()), 2.5f);
}

TEST_F(PolishingTest, TheArrowNeverLeadsToDirtThatDoesNotCount) {
  Begin(8);
  RunFor(1.5f);
  EXPECT_TRUE(Player().ArrowTrans->IsActive());
  JudgeInteractionUseCell& grid = *Step().stepJudgeInteractionUseCellList.at(0);
  // Marks cells directly in the grid, from the right end inwards, until the polishing half is
  // full. At most 2% of the cells stay dirty, at the left, and the mop has taken up no water.
  while (Step().GetProgress() < Step().kHalf)
    grid.SetInteracted(grid.GetClosestPos(Dirt().Position() + kRight * 50.f), 0.5f, 1);
  EXPECT_FALSE(grid.IsAllInteracted());
  Frames(2);
  // Neither the leftover dirt nor the empty tank needs the player, so there is nothing to point
  // at.
  EXPECT_FALSE(Player().ArrowTrans->IsActive());

  PolishLane(0);
  EXPECT_EQ(Step()._v, Level().gardenLogic->currGabageBarrelAreaTs->Position())
      << "the last dirty water must be poured out too";
}

TEST_F(PolishingTest, ProtectFastEnterEmptiesTheTankTwoFramesLater) {
  Begin(8);
  PolishLane(0);
  RunFor(1);
  const float room = Mop().m_curRemainPaintRatio;
  // Without some water in the tank the last check would pass even if the routine did nothing.
  ASSERT_LT(room, Mop().m_totalPaintRatio());
  Mop().StartRoutine(Mop().ProtectFastEnter());
  Frames();
  EXPECT_EQ(Mop().m_curRemainPaintRatio, room);
  Frames(2);
  EXPECT_EQ(Mop().m_curRemainPaintRatio, Mop().m_totalPaintRatio());
}

TEST_F(PolishingTest, InARoomThePadLiesLeftOfTheDoorAndTheCanBeyondIt) {
  ASSERT_TRUE(Arrive(8));
  AddRoomWithDoorAt({3, 0, 5});
  // The pad and the can are placed in relation to the door, so the room has to exist before this
  // call.
  Step().InitConfTools();
  EXPECT_EQ(Step().toolsTriggerArea->name, "PaintTrigger");
  const Bounds pad = Step().toolsTriggerArea->Need<Collider>()->WorldBounds();
  // With the door at (3, 0, 5) the pad ends 2 to its left, at x = 1, and 0.5 before it, at z =
  // 4.5.
  EXPECT_NEAR(pad.max.x, 1, 0.01f);
  EXPECT_NEAR(pad.max.z, 4.5f, 0.01f);
  EXPECT_NEAR(Step().toolsObj->NeedInChildren<engine::MeshRenderer>()->WorldBounds().max.x, pad.min.x - 0.2f,
              0.05f);
}

TEST_F(PolishingTest, NewTilesGetMasksUnlessTheyAreStillToBePolished) {
  ASSERT_TRUE(Arrive(6));
  SceneObject* tiles = Spawn(R"({"nodes": [{"plane": [1, 1]}, {"plane": [1, 1]}, {"plane": [1, 1]}]})");
  LevelConfigData::levelDataArray->emplace_back().pullTileParentTrans = tiles;
  // Each call starts a fresh trigger and waits over a second for it to act; the number of children
  // tells which tiles got a mask.
  const auto masksAfterAStart = [&] {
    Spawn(R"({"components": [{"type": "MeshRenderer"}, {"type": "MaskFurnitureTrigger"}]})");
    RunFor(1.1f);
    std::vector<int> counts;
    for (const SceneObject* tile : tiles->Children()) counts.push_back(tile->ChildCount());
    return counts;
  };
  EXPECT_THAT(masksAfterAStart(), ElementsAre(0, 0, 0));
  // An empty waiting list means that no polishing is still to come, so the next start may lay the
  // masks.
  MainGameScene::instance->curHouseWaitStep.clear();
  // The first tile gets no mask. This check must stop the test on failure, because the lines below
  // reach into the third tile's child.
  ASSERT_THAT(masksAfterAStart(), ElementsAre(0, 1, 1));
  const SceneObject& mask = *tiles->NeedChild(2)->NeedChild(0);
  // The mask lies slightly above its tile, as two surfaces at the same height would flicker.
  EXPECT_EQ(mask.LocalPosition(), Vec3(0, 0.02f, 0));
  EXPECT_EQ(mask.Need<engine::Renderer>()->GetMesh(),
            tiles->NeedChild(0)->Need<engine::Renderer>()->GetMesh());
}

TEST_F(GameTestBase, BarycentricCornersAreRedGreenAndBlue) {
  SceneObject* plane = Spawn(R"({"plane": [1, 1]})");
  // The source mesh is kept before the call, which gives the object another one.
  const engine::SharedMesh source = plane->Need<engine::Renderer>()->GetMesh();
  MaskFurnitureTrigger::GenerateBarycentric(plane);
  const engine::MeshData& made = plane->Need<engine::Renderer>()->GetMesh()->Data();
  // Triangles that share a vertex could not give it different colours, so the new mesh has one
  // vertex for each index: two triangles need 6.
  ASSERT_EQ(made.vertices.size(), source->Data().indices.size());
  for (size_t k = 0; k < made.vertices.size(); ++k) {
    const engine::Vertex& corner = made.vertices[k];
    EXPECT_EQ(corner.position, source->Data().vertices[source->Data().indices[k]].position);
    // Column k % 3 of the identity matrix is the corner's colour: k = 4 gives column 1, which is
    // (0, 255, 0), or green.
    EXPECT_EQ(Vec3(corner.red, corner.green, corner.blue), 255.f * glm::mat3(1)[k % 3]);
  }
}

}  // namespace

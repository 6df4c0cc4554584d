// Houses, fences, roads and the pool room, on small layouts of plain boxes.
#include "engine/graphics/renderer.h"
#include "engine/physics/physics.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_environment.h"
#include "level/plot/swimming_pool_generactor.h"
#include "plot_test.h"

namespace {

using testing::FloatNear;
using testing::Pointwise;

// Replaces the shipped pieces with boxes of plain sizes, so that expected positions can be worked
// out by hand. Walls are 1 wide, windows 1.5, doors 2 and fence panels 2; walls and windows are
// 0.5 thick. Changing a size here shifts the numbers in the tests below.
class BuiltHouses : public PlotTest {
 protected:
  BuiltHouses() {
    // The box starts at the pivot and reaches 0.5 along z, so a front wall placed at z -2.5 ends
    // at -2, where a floor of depth 4 begins.
    SetTemplate(
        "wall",
        R"({"parts": [{"colour": "stone", "box": [1, 2, 0.5], "at": [0, 1, 0.25]}], "components": [{"type": "BoxCollider"}]})");
    SetTemplate(
        "window",
        R"({"parts": [{"colour": "stone", "box": [1.5, 2, 0.5], "at": [0, 1, 0.25]}], "components": [{"type": "BoxCollider"}]})");
    SetTemplate(
        "door",
        R"({"parts": [{"colour": "stone", "box": [2, 2, 0.1]}], "nodes": [{"name": "doorstep", "at": [0, 0, -0.3]}]})");
    // Unlike the other pieces, a panel reaches from its pivot to one side only, from x -2 to 0.
    SetTemplate("panel", R"({"parts": [{"colour": "stone", "box": [2, 1, 0.1], "at": [-1, 0.5, 0]}]})");
    engine::SetContent("test/house.asset", R"({"type": "HouseConfig", "diamondTotalCount": 7,
      "Wall": "test/wall.prefab", "Window": "test/window.prefab", "Door": "test/door.prefab"})");
    engine::SetContent("test/outside.asset",
                       R"({"type": "HouseOutsideConfig", "like": "Assets/Greenhold/garden/outside.asset",
      "FenceStraight": "test/panel.prefab", "fenceToHouseDistance": 5, "footpathWidth": 2,
      "Footpath": "test/empty.prefab", "ZebraCrossing": "test/empty.prefab"})");
  }

  // `first` are the fields of the first house, and `more` are other houses.
  static std::string With(std::string_view first, std::string_view more = "") {
    // Only the first house names a config. `more` is pasted in after it as it is, so it has to
    // begin with its own comma.
    return Concat(R"("levelDatas": [{"houseConfig": "test/house.asset", "houseData": {)", first, "}}", more,
                  "]");
  }

  // The start and end of each child with this name, along its parent's x, in order.
  static std::vector<float> Stretches(const SceneObject& root, std::string_view name) {
    std::vector<std::pair<float, float>> found;
    for (const SceneObject* piece : root.Children()) {
      if (piece->name != name) continue;
      // World bounds are brought back into the parent's space, so that a side turned by 90 degrees
      // is measured along its own length too. At other angles the box around the turned box would
      // come out too wide.
      const Bounds box =
          piece->Need<engine::Renderer>()->WorldBounds().Transformed(glm::inverse(root.WorldMatrix()));
      found.push_back({box.min.x, box.max.x});
    }
    std::ranges::sort(found);
    std::vector<float> ends;
    // Neighbours that touch repeat a number, as in -1, 0, 0, 1, while an opening shows as two
    // different numbers in a row.
    for (const auto& [from, to] : found) ends.insert(ends.end(), {from, to});
    return ends;
  }

  // Pointwise also compares the lengths of the lists, so a missing or surplus piece fails the test
  // as well.
  static auto Are(std::vector<float> ends) { return Pointwise(FloatNear(0.001f), ends); }
};

TEST_F(BuiltHouses, WallsAreFilledFromTheCornersUpToTheirOpenings) {
  // The front is longer than the floor by a wall's thickness at both ends: a width of 3.8 gives
  // 4.8, from -2.4 to 2.4. Pieces are laid from the middle or from an opening outwards, and the
  // last one takes up the remainder. 0.4 is too little for a piece of its own and stretches the
  // last to 1.4, while the 0.6 left over at width 4.2 becomes a short wall.
  const struct {
    const char* house;
    std::vector<float> walls, windows;
  } kCases[] = {
      {R"("houseSize": [1, 0, 4])", {-1, 0, 0, 1}, {}},
      {R"("houseSize": [3.8, 0, 4])", {-2.4, -1, -1, 0, 0, 1, 1, 2.4}, {}},
      {R"("houseSize": [4.2, 0, 4])", {-2.6, -2, -2, -1, -1, 0, 0, 1, 1, 2, 2, 2.6}, {}},
      {R"("houseSize": [1.5, 0, 4], "wallWithWindow": {"front": true})",
       {-1.25, -0.75, 0.75, 1.25},
       {-0.75, 0.75}},
      {R"("houseSize": [6, 0, 4], "wallWithWindow": {"front": true}, "wallWithDoor": {"front": true})",
       {-3.5, -2.5, 2.5, 3.5},
       {-2.5, -1, 1, 2.5}},
  };
  for (const auto& [house, walls, windows] : kCases) {
    SCOPED_TRACE(house);
    Build(With(house));
    const SceneObject& front = At("房间_父节点/House 0/Front");
    EXPECT_THAT(front.Position(), IsAt(0, 0, -2.5));
    EXPECT_THAT(Stretches(front, "wall"), Are(walls));
    EXPECT_THAT(Stretches(front, "window"), Are(windows));
  }
  // The last case is still standing here, the only one with a door. Its doorstep lies 0.3 before
  // the front at -2.5.
  EXPECT_THAT(At("房间_父节点/House 0/doorstep").Position(), IsAt(0, -0.13, -2.8));
  EXPECT_THAT(builder->housePlaneObjs[0]->Need<engine::Renderer>()->WorldBounds().Size(), IsAt(6, 0, 4));
}

TEST_F(BuiltHouses, AreEnteredOnlyByTheDoorAndTheirFrontTurnsSeeThrough) {
  Choose(With(R"("houseSize": [4, 0, 4], "wallWithDoor": {"front": true})"));
  builder->Init();
  EXPECT_NEAR(WayBetween({0, 0, -3}, {0, 0, 1}), 4, 0.1);
  // The straight way through the back wall would be 2. Around a house that is 5 x 5 on the outside
  // and in by the door it is about 12.7, even when hugging the corners.
  const float fromBehind = WayBetween({0, 0, 3}, {0, 0, 1});
  EXPECT_GT(fromBehind, 12);
  // An upper limit is needed too, because WayBetween returns infinity when there is no way, and
  // that would pass as a long one.
  EXPECT_LT(fromBehind, 20);

  builder->environment->Transparency(0);
  const auto materialOf = [&](const char* path) {
    return At(path).Need<engine::Renderer>()->SharedMaterial();
  };
  EXPECT_EQ(materialOf("房间_父节点/House 0/Front/wall"), builder->environment->transMat);
  EXPECT_NE(materialOf("房间_父节点/House 0/Back/wall"), builder->environment->transMat);
}

TEST_F(BuiltHouses, StandBesideEachOtherAndAreRegistered) {
  // Neighbours share no wall, so their centres are half of both floors plus one wall and a gap of
  // 0.01 apart: 2 + 6.5 + 0.5 + 0.01 = 9.01 for the second house. The third is placed from the
  // second: x is 1 - (2 + 1 + 0.5 + 0.01) = -2.51, and its offset moves it along z to 7.01.
  Choose(With(R"("houseSize": [4, 0, 4])", R"(,
    {"houseData": {"baseHouseIndex": 0, "houseSide": "Back", "offset": 1, "houseSize": [4, 0, 13]}},
    {"houseData": {"baseHouseIndex": 1, "houseSide": "Left", "offset": -2, "houseSize": [2, 0, 2]}})"));
  builder->Init();
  EXPECT_THAT(builder->Houses[1]->Position(), IsAt(1, 0, 9.01));
  EXPECT_THAT(builder->Houses[2]->Position(), IsAt(-2.51, 0, 7.01));
  // This is the middle of the box around the houses, not the mean of their centres. Along x the
  // floors reach from -3.51 to 3, which gives -0.255.
  EXPECT_THAT(builder->houseLocalCenterPos, IsAt(-0.255, 0, 6.755));
  EXPECT_TRUE(Logged("房间 2 配置 --house\r\n铲地板 --地板铺设方式 平铺"));

  ASSERT_EQ(LevelConfigData::houseCount(), 3);
  // Three houses with 7 diamonds each: those without a houseConfig go by the one given earlier.
  EXPECT_EQ(LevelConfigData::DiamondTotalCount(), 21);
  const LevelHouseData& second = LevelConfigData::levelDataArray->at(1);
  EXPECT_THAT(second.cell, ElementsAre(24, 60));
  EXPECT_EQ(second.bumpNoiseScale, 4);
  EXPECT_EQ(second.floorDoorSize, kZero);

  // Building a plot without houses on the same builder must clear what the first one registered,
  // and leave no second set of parent nodes.
  Choose(R"("doorPosX": 0)");
  builder->Init();
  EXPECT_EQ(LevelConfigData::houseCount(), 0);
  EXPECT_EQ(LevelConfigData::DiamondTotalCount(), 0);
  EXPECT_THAT(NamesIn(*builder->Object()),
              ElementsAre("房间_父节点", "栅栏_父节点", "道路+斑马线_父节点", "草地_父节点", "空气墙_父节点",
                          "其他_父节点", "Door", "GardenContainer"));
}

TEST_F(BuiltHouses, NeighboursCanBeOpenedToEachOther) {
  Build(With(R"("houseSize": [4, 0, 4])",
             R"(, {"houseData": {"houseSide": "Back", "offset": 2, "houseSize": [4, 0, 4]}})"));
  // Including their walls, the houses reach from -2.5 to 2.5 and from -0.5 to 4.5 along x. The
  // shared stretch, 3 wide around x 1, is opened. What remains of each wall is a piece 2 long,
  // around -1.5 and 3.5.
  builder->ResetOverlapWall();
  EXPECT_THAT(NamesIn(*builder->Houses[0]), ElementsAre("地面_基础", "Front", "Left", "Right", "Back0"));
  EXPECT_THAT(At("房间_父节点/House 0/Back0").Position(), IsAt(-1.5, 0, 2.25));
  EXPECT_THAT(At("房间_父节点/House 1/Front1").Position(), IsAt(3.5, 0, 2.26));
  EXPECT_THAT(builder->floorDoorCenter[1], IsAt(1, 0, 2.25));
  EXPECT_THAT(builder->floorDoorSize[1], IsAt(3, 1, 0.5));
  EXPECT_EQ(builder->doors.size(), 2);
}

TEST_F(BuiltHouses, ABadLayoutSaysWhatItLacks) {
  // The second string must occur in the exception's message. In the second case the house is to
  // stand beside itself, as index 1 is its own.
  const std::pair<std::string, const char*> kCases[] = {
      {R"("levelDatas": [{}])", "houseConfig"},
      {With(R"("houseSize": [2, 0, 2])", R"(, {"houseData": {"baseHouseIndex": 1}})"), "an earlier house"},
      {R"("hasOtherDoor": [1])", "hasOtherDoor"},
      {R"("hasSwimmingPool": true)", "SwimmingPoolTemplate"},
      {R"("template_cutGrassBushObj": "test/empty.prefab")", "BallPlatform"},
      {R"("template_decorativeHouseObj": null)", "template_decorativeHouseObj"},
  };
  for (const auto& [fields, lack] : kCases) {
    EXPECT_THAT([&] { Build(fields); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr(lack)));
  }
  EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("houseSize")));

  Choose(With(R"("houseSize": [2, 0, 2])", R"(, {"houseData": {"houseSize": [2, 0, 2]}})"));
  // An unknown direction is set after loading. Unlike the cases above it doesn't throw: the error
  // is logged and the house stays at the origin.
  builder->levelConfig->levelDatas[1].houseData.houseSide = static_cast<HouseSide>(7);
  builder->InitHouse();
  EXPECT_THAT(TakeErrors(), ElementsAre("第1个房间给了错误的方向"));
  EXPECT_EQ(builder->Houses[1]->Position(), kZero);
}

TEST_F(BuiltHouses, TheFenceLeavesItsGatesOpen) {
  // The fence stands 5 outside the ground, at 5.7 and 5.3 from the middle. The gate in front
  // leaves 2 open around x 0.5, and the third entries of the other doors put one on the right
  // around z -4.
  Build(R"("houseOutsideConfig": "test/outside.asset", "groundSize": [1.4, 0, 0.6], "doorPosX": 0.5,
           "hasOtherDoor": [0, 0, 1], "otherDoorPos": [0, 0, -4])");
  // Whole panels start at the gate and the corner gets the remainder. The 5.2 on the left make two
  // panels and a short one of 1.2, whereas the 4.2 on the right make one panel and one stretched
  // to 2.2.
  EXPECT_THAT(Stretches(At("栅栏_父节点/Front"), "panel"),
              Are({-5.7, -4.5, -4.5, -2.5, -2.5, -0.5, 1.5, 3.5, 3.5, 5.7}));
  EXPECT_THAT(Stretches(At("栅栏_父节点/Left"), "panel"),
              Are({-5.3, -3.3, -3.3, -1.3, -1.3, 0.7, 0.7, 2.7, 2.7, 5.3}));
  // There is no room for a panel before this gate.
  EXPECT_THAT(Stretches(At("栅栏_父节点/Right"), "panel"), Are({-3, -1, -1, 1, 1, 3, 3, 5.3}));
  EXPECT_EQ(std::ranges::count(NamesIn(At("栅栏_父节点/Front")), "post"), 6);
  EXPECT_THAT(At("Door2").Position(), IsAt(1.7, 0, -4));

  // The colliders span whole stretches of fence rather than single panels. The first runs from
  // -5.7 to -0.5, so its middle is -3.1; lengths are 0.1 more than the stretch, as in 4.2 + 0.1 =
  // 4.3.
  EXPECT_THAT(At("空气墙_父节点/栅栏碰撞 前1").Position(), IsAt(-3.1, 0, -5.3));
  EXPECT_THAT(At("空气墙_父节点/栅栏碰撞 前2").LocalScale(), IsAt(4.3, 20, 0.1));
  EXPECT_THAT(At("空气墙_父节点/栅栏碰撞 右2").Position(), IsAt(5.7, 0, 1.15));
  EXPECT_THAT(At("空气墙_父节点/栅栏碰撞 后").LocalScale(), IsAt(11.5, 20, 0.1))
      << "it must be as long as its fence";
}

TEST_F(BuiltHouses, RoadsAndMeadowsLieAroundAndThereIsGroundUpToTheLastWall) {
  Build(R"("houseOutsideConfig": "test/outside.asset")");
  const auto boundsOf = [&](const char* path) {
    return At(path).NeedInChildren<engine::Renderer>()->WorldBounds();
  };
  EXPECT_THAT(Flat(boundsOf("道路+斑马线_父节点/马路_前").min), IsAt(-100, 0, -14.5));
  EXPECT_THAT(Flat(boundsOf("道路+斑马线_父节点/马路_左").max), IsAt(-9.5, 0, 100));
  ASSERT_EQ(builder->grassParent->ChildCount(), 8);
  EXPECT_THAT(builder->grassParent->Child(0)->Position(), IsAt(-24, 0, -24));

  for (int degrees = 0; degrees < 360; degrees += 5) {
    const Vec3 direction = Euler(0, degrees, 0) * kForward;
    // The fence stands 7 from the middle, so its corners are 9.9 away. Starting 10 out puts the
    // ray beyond the fence in all directions, and it finds the outer wall instead.
    const auto wall = engine::Physics::Raycast({direction * 10.f + kUp, direction});
    ASSERT_TRUE(wall) << degrees;
    // The second ray starts just inside that wall and points down, so it fails where the ground
    // ends too early.
    EXPECT_TRUE(engine::Physics::Raycast({wall->point - direction * 0.01f, kDown})) << degrees;
  }

  builder->GenerateFootpathFromDoorToRoad(Bounds::Around(kZero, {4, 0, 4}));
  EXPECT_THAT(builder->footpath->Position(), IsAt(0, -0.14, -6.75));
  EXPECT_THAT(builder->GenerateZebraCrossing(kZero, kZero, kOne, "zebra")->Child(1)->Position(),
              IsAt(2.5, 0, -7.5));
}

TEST_F(BuiltHouses, APathLeadsOverTheSlabButNotThroughAPanel) {
  Choose(R"("doorPosX": 0)");
  builder->Init();
  EXPECT_NEAR(WayBetween({-1.5, 0, 1}, {1.5, 0, 1}), 3, 0.05);
  EXPECT_NEAR(WayBetween({0, 0, -2}, {0, 0, -5}), 3, 0.05);
  // The second path is near the corner, where only the panel's own collider blocks it.
  for (const Vec3 behind : {Vec3(0, 0, 4.5), Vec3(2.8, 0, 4.5)}) {
    // The straight way would be 2, across the fence at z 3.5. The only other way is out by the
    // front gate and around.
    const float length = WayBetween({behind.x, 0, 2.5}, behind);
    EXPECT_GT(length, 15);
    EXPECT_LT(length, 25);
  }
}

TEST_F(BuiltHouses, ThePoolRoomMovesBehindTheFrontEdgeAndIsFencedIn) {
  SetTemplate("pool", R"({"components": [{"type": "Src_SwimmingPoolObj", "floor": "floor"}], "nodes": [
    {"name": "floor", "scale": [0.6, 0, 0.8]}, {"name": "泳池周围"},
    {"name": "墙", "nodes": [{"like": "test/wall.prefab", "at": [0, 0, -4.5]}, {"like": "test/wall.prefab", "at": [0, 0, 40]}]}]})");
  Build(R"("hasSwimmingPool": true, "SwimmingPoolTemplate": "test/pool.prefab")");
  // A floor scaled by 0.6 and 0.8 is 6 x 8, so its back edge is at 3.5 + 4 = 7.5. The wall at z 40
  // doesn't stretch the bounds.
  EXPECT_THAT(At("pool").Position(), IsAt(0, 0.1, 3.5));
  EXPECT_THAT(builder->swimmingPoolBounds.max, IsAt(3, 2.1, 7.5));
  EXPECT_FALSE(At("pool/泳池周围").IsActive());
  // The fence keeps 1.5 away from the pool at the back and sides. The left side runs from -3.5,
  // which is 1.5 before the ground, to 9, so its middle is 2.75.
  EXPECT_THAT(At("栅栏_父节点/Back").Position(), IsAt(0, 0, 9));
  EXPECT_THAT(At("栅栏_父节点/Left").Position(), IsAt(-4.5, 0, 2.75));
}

TEST_F(BuiltHouses, ThePoolToolSinksFourWalls) {
  level->stepType = EnumGameStepType::清洁泳池;
  auto* tool =
      Spawn(
          R"({"nodes": [{"name": "door"}, {"name": "ground"}], "components": [{"type": "SwimmingPoolGeneractor",
    "RoomLenght": 6, "RoomWidth": 4, "Offset": [1, 2], "houseConfig": "test/house.asset", "door": "door", "foundation": "ground"}]})")
          ->Get<SwimmingPoolGeneractor>();
  tool->GenerateSwimmingPool();
  // The second run must replace the first house, leaving the door, the foundation and one house.
  tool->GenerateSwimmingPool();
  EXPECT_EQ(tool->Object()->ChildCount(), 3);
  EXPECT_THAT(tool->door->Position(), IsAt(1, 0, -0.25));
  const Bounds right = tool->House->NeedChild("Right/wall")->Need<engine::Renderer>()->WorldBounds();
  // The room is 6 x 4 around (1, 2), so the right wall starts at x 4. It covers the corners too,
  // from z -0.5 to 4.5, and its top is level with the ground.
  EXPECT_THAT(right.min, IsAt(4, -2, -0.5));
  EXPECT_THAT(right.max, IsAt(4.5, 0, 4.5));
}

}  // namespace

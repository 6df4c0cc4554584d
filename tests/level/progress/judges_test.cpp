/*
 * Tests the two judges that keep track of work: a grid of cells laid over a floor, which shapes
 * mark as done, and a collection of scene objects that are taken away one by one. Both are asked
 * for the nearest or a random piece of remaining work, also for a companion who should keep away
 * from a mate's direction. Most grid tests use cells of one unit and mask out all but a few, so
 * that the expected answer can be worked out by hand from rows and columns.
 */
#include <set>

#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/src_player_control.h"
#include "state/spec_level_handle.h"
#include "support/game_test.h"

namespace {

using Grid = JudgeInteractionUseCell;

class JudgeTest : public GameTestBase {
 protected:
  SceneObject* Floor(float width, float depth, Vec3 at = kZero) {
    SceneObject* floor = Spawn(Concat(R"({"plane": [)", width, ",", depth, "]}"));
    floor->SetPosition(at);
    return floor;
  }

  // Cells of one unit, so that the corner of each is (column, 0, row).
  Grid Units(int side) { return Grid(Floor(side, side, {side / 2.f, 0, side / 2.f}), 1.f, EPlaneModel::XZ); }

  // Masks every cell that isn't in open, so those listed are the only work left. A GridCell is
  // {row, column}, thus {1, 2} has its corner at x 2, z 1.
  Grid UnitsWithOnly(int side, std::vector<GridCell> open) {
    Grid grid = Units(side);
    for (int i = 0; i < side * side; ++i) {
      const GridCell cell{i / side, i % side};
      if (std::ranges::find(open, cell) == open.end()) grid.SetOriginMaskTexturePos(cell);
    }
    return grid;
  }

  // The grid as seen from above, with the last row first.
  static std::string Picture(const Grid& grid) {
    std::string picture;
    for (int row = grid.row() - 1; row >= 0; --row) {
      for (int column = 0; column < grid.column(); ++column)
        picture += grid.IsInteracted(row, column) ? '#' : '.';
      picture += row > 0 ? " " : "";
    }
    return picture;
  }

  static Src_PlayerControl* Role(Vec3 at) {
    SceneObject* object = SceneObject::Create("role");
    object->SetActive(false);  // it must not wake, because it has no body
    object->SetPosition(at);
    return object->Add<Src_PlayerControl>();
  }

  // The bearing is in degrees around the vertical, counted from forward, and the distance is
  // measured from the origin.
  static SceneObject* Thing(float bearing, float distance) {
    SceneObject* thing = SceneObject::Create("thing");
    thing->SetPosition(Euler(0, bearing, 0) * kForward * distance);
    return thing;
  }
};

TEST_F(JudgeTest, AGridCoversTheSquareAroundItsFloorUnlessToldOtherwise) {
  SceneObject* floor = Floor(10, 20, {1, 2, 3});
  const Grid square(floor, 256, 256, EPlaneModel::XZ, /*noUVScale=*/false, /*isGrassObj=*/false);
  // The longer side of 20, less a margin of 0.1, sets the cell size for both axes, so the grid
  // reaches 9.95 from the centre even across the narrow side. With noUVScale each axis keeps its
  // own length, 9.9 and 19.9.
  EXPECT_EQ(square.CellSize(), Vec2(19.9f / 256));
  EXPECT_LT(Distance(square.GetWorldPos(0, 0), Vec3(1 - 9.95f, 2, 3 - 9.95f)), 1e-5f);
  EXPECT_EQ(Grid(floor, 256, 256, EPlaneModel::XZ, /*noUVScale=*/true, /*isGrassObj=*/false).CellSize(),
            Vec2(9.9f, 19.9f) / 256.f);

  floor->SetEulerAngles({-90, 0, 0});
  const Grid wall(floor, 10, 10, EPlaneModel::XY, /*noUVScale=*/true, /*isGrassObj=*/false);
  EXPECT_LT(Distance(wall.GetWorldPos(0, 0), Vec3(1 - 4.95f, 2 - 10, 3)), 1e-4f)
      << "there must be no margin at the foot";
  // A point outside is clamped to the nearest border cell: far to the right gives column 9, below
  // the foot gives row 0. The argument itself is changed too, as its z is moved onto the wall at
  // 3.
  Vec3 far{1e30f, -50, 9};
  EXPECT_EQ(wall.GetArrayPos(far), (GridCell{0, 9}));
  EXPECT_EQ(far.z, 3);

  // This grid is made from two vectors instead of a floor. With the flag set it is expected to
  // keep 9.9 and 19.9 apart although noUVScale is false.
  SpecLevelHandle::s_canEnter = true;
  EXPECT_EQ(Grid(kZero, {10, 0, 20}, 256, 256, EPlaneModel::XZ, /*noUVScale=*/false).CellSize(),
            Vec2(9.9f, 19.9f) / 256.f);
}

TEST_F(JudgeTest, EachShapeMarksItsCorners) {
  // The middle lies at height 7 while the floor is at 0, so the shapes that use it also show that
  // height is ignored.
  constexpr Vec3 kMiddle{2, 7, 2};
  // Edges differ between shapes: a circle of radius 1 includes corners exactly 1 away, but a
  // square of side 4 leaves out those exactly 2 away and marks 3 by 3 cells. The sector of 100
  // degrees reaches 50 to each side, which takes in the diagonals at 45. For the same 45 degrees
  // the ellipse and the rectangle lean opposite ways.
  const struct {
    const char* shape;
    std::function<void(Grid&)> mark;
    const char* picture;
  } cases[] = {
      {"circle", [&](Grid& g) { g.SetInteracted(kMiddle, 1.f, 1); }, "..... ..#.. .###. ..#.. ....."},
      {"beside the grid", [&](Grid& g) { g.SetInteracted({-1, 0, 2}, 1.f, 1); },
       "..... ..... #.... ..... ....."},
      {"negative reach", [&](Grid& g) { g.SetInteracted(kMiddle, -0.5f, kOne, 0, 1); },
       "..... ..... ..... ..... ....."},
      {"ellipse", [&](Grid& g) { g.SetInteracted(kMiddle, 2.f, Vec3(2, 0, 1), 0, 1); },
       "..... ..#.. ##### ..#.. ....."},
      {"turned ellipse", [&](Grid& g) { g.SetInteracted(kMiddle, 2.f, Vec3(2, 0, 0.5f), 45, 1); },
       "..... ...#. ..#.. .#... ....."},
      {"square", [&](Grid& g) { g.SetInteractedBySideLength(kMiddle, 4.f, 0); },
       "..... .###. .###. .###. ....."},
      {"turned rectangle", [&](Grid& g) { g.SetInteractedBySideLength(kMiddle, Vec2(4, 1), 45); },
       "..... .#... ..#.. ...#. ....."},
      {"stroke", [&](Grid& g) { g.SetInteracted(kZero, Vec3(4, 0, 4), 0.5f, 1); },
       "....# ...#. ..#.. .#... #...."},
      {"sector", [&](Grid& g) { g.SetInteracted(kMiddle, kForward, 2.f, 100.f, 1); },
       "..#.. .###. ..#.. ..... ....."},
      {"rings", [&](Grid& g) { g.SetInteracted(kMiddle, Vec2(4, 2), 1); }, "..... ##### ##.## ##### ....."},
  };
  for (const auto& [shape, mark, picture] : cases) {
    Grid grid = Units(5);
    mark(grid);
    EXPECT_EQ(Picture(grid), picture) << shape;
    // The count is kept by the grid itself, so it is compared with the marks in the picture.
    EXPECT_EQ(grid.InteractedCount(), std::ranges::count(std::string(picture), '#')) << shape;
  }
}

TEST_F(JudgeTest, ACellBelongsToItsFirstRoleAndBareCellsAreNoWork) {
  Grid grid = Units(70);  // a row takes more than one machine word
  for (const GridCell bare : {GridCell{5, 64}, {70, 0}, {0, -1}}) grid.SetOriginMaskTexturePos(bare);
  // Of 70 * 70 = 4900 cells one is bare. The other two masked positions lie outside the grid and
  // must be ignored, which leaves 4899.
  EXPECT_EQ(grid.GetTotalWaitInteractedCountNotBelong(-1), 4899);

  // The circle covers five corners, but {5, 64} is bare and isn't reported. The next circle
  // overlaps it and gets three cells, because {5, 63} already belongs to role 0 and a cell doesn't
  // change hands. Together they make 4 + 3 = 7.
  EXPECT_THAT(grid.SetInteracted2({63, 0, 5}, 1, 0),
              ElementsAre(GridCell{4, 63}, GridCell{5, 62}, GridCell{5, 63}, GridCell{6, 63}));
  EXPECT_THAT(grid.SetInteracted({64, 0, 5}, 1.f, 7),
              ElementsAre(Vec3(64, 0, 4), Vec3(65, 0, 5), Vec3(64, 0, 6)));
  EXPECT_EQ(grid.Data(5, 63).belongIndex, 0);
  EXPECT_EQ(grid.GetBelongCount(7), 3);
  EXPECT_EQ(grid.InteractedCount(), 7);
  EXPECT_FALSE(grid.IsNotInteractedByRadius({64, 0, 5}, 1));
  // The diagonals are 1.41 away, so the wider radius takes in open cells such as {4, 65}.
  EXPECT_TRUE(grid.IsNotInteractedByRadius({64, 0, 5}, 1.5f));

  EXPECT_FALSE(grid.IsAllInteracted());
  grid.SetAllInteracted();
  EXPECT_EQ(grid.InteractedCount(), 4899);
  EXPECT_TRUE(grid.IsAllInteracted());
  EXPECT_TRUE(grid.IsPointInteracted({1, 0, 1})) << "a cell must stay marked when all are";
}

TEST_F(JudgeTest, TheClosestCellIsThatOfAWalkOverTheWholeGrid) {
  Grid grid(Floor(12, 7, {3, 0, 9}), 100, 130, EPlaneModel::XZ, /*noUVScale=*/true, /*isGrassObj=*/false);
  while (!grid.IsAllInteracted()) {
    const Vec3 from{Random::Range(-8.f, 14.f), 0, Random::Range(0.f, 18.f)};
    // A plain search serves as the yardstick. The strict comparison keeps the first of equally
    // near corners in row order, so the grid has to settle ties in the same way.
    Vec3 closest{1000};
    for (int i = 0; i < grid.CellTotalCount(); ++i) {
      const Vec3 corner = grid.GetWorldPos(i / 130, i % 130);
      if (!grid.IsInteracted(i / 130, i % 130) && Distance(corner, from) < Distance(closest, from))
        closest = corner;
    }
    // The query is lifted by one unit, yet the answer must be the same as on the floor.
    ASSERT_EQ(grid.GetClosestPos(from + kUp), closest);
    // Marking around an open cell has to finish at least one cell each time, otherwise the loop
    // would not end.
    ASSERT_THAT(grid.SetInteracted(grid.RandomNotInteractivePos(), 1.5f, 0), testing::Not(IsEmpty()));
  }
  // With no work left the zero vector stands for "nothing found".
  EXPECT_EQ(grid.GetClosestPos(kOne), kZero);
  EXPECT_EQ(grid.RandomNotInteractivePos(), kZero);
  EXPECT_NE(grid.RandomOriginNotInteractivePos(), kZero);
}

TEST_F(JudgeTest, SkippedCornersAreOnlyTheLastResort) {
  const Grid grid = UnitsWithOnly(20, {{1, 1}, {15, 15}});
  const std::vector<Vec3> near{{1, 0, 1}}, both{{1, 0, 1}, {15, 0, 15}};
  EXPECT_EQ(grid.GetClosestPos(kZero, near), both[1]);
  // When every open corner is to be skipped, GetClosestPos gives up with zero, whereas
  // GetClosestPos_New returns one of the skipped corners after logging a message.
  EXPECT_EQ(grid.GetClosestPos(kZero, both), kZero);
  EXPECT_EQ(grid.GetClosestPos_New(kZero, {}, 2), both[0]);
  EXPECT_EQ(grid.GetClosestPos_New(kZero, near, 2), both[1]);
  EXPECT_FALSE(Logged("PreventNum over 500"));
  EXPECT_THAT(both, testing::Contains(grid.GetClosestPos_New(kZero, both, 2)));
  EXPECT_TRUE(Logged("PreventNum over 500"));
}

TEST_F(JudgeTest, WayPointsAreTheLastCellsBeforeOneAndTwoUnits) {
  const auto path = [&](std::vector<GridCell> open) {
    const Grid grid = UnitsWithOnly(8, open);
    // A span doesn't own its points, so they are copied before the local grid goes out of scope.
    const std::span<const Vec3> points = grid.GetClosestPos_Path({0.5f, 0, 0});
    return std::vector(points.begin(), points.end());
  };
  // Seen from x 0.5 the cells are 0.5, 1.5 and 2.5 away. The last below one unit and the last
  // below two become the way points.
  EXPECT_THAT(path({{0, 1}, {0, 2}, {0, 3}}), ElementsAre(Vec3(1, 0, 0), Vec3(2, 0, 0)));
  EXPECT_THAT(path({{0, 1}, {0, 4}}), ElementsAre(Vec3(1, 0, 0)));
  // Here no cell is within one unit, so the closest, 1.5 away, comes first. The other, about 1.8
  // away, is the last before two units.
  EXPECT_THAT(path({{0, 2}, {1, 2}, {0, 3}}), ElementsAre(Vec3(2, 0, 0), Vec3(2, 0, 1)));
  EXPECT_THAT(path({{5, 5}}), ElementsAre(Vec3(5, 0, 5)));
  EXPECT_THAT(path({}), IsEmpty());
}

TEST_F(JudgeTest, RingsFindTheNearestCellButNotTheOneBelow) {
  constexpr Vec3 kAt{4, 0, 4};
  // {5, 6} is about 2.2 away, {6, 2} about 2.8 and {0, 4} 4.
  EXPECT_EQ(UnitsWithOnly(9, {{0, 4}, {5, 6}, {6, 2}}).GetNearestUnInteractedCell(kAt), (GridCell{5, 6}));
  EXPECT_EQ(UnitsWithOnly(9, {{4, 4}}).GetNearestUnInteractedCell(kAt), Grid::constNoneVer2);
  EXPECT_EQ(UnitsWithOnly(9, {{8, 4}, {5, 6}}).GetNearestUnInteractedPos(kAt), Vec3(4, 0, 8));
  // Without work the answer is the asking position, put down on the floor.
  EXPECT_EQ(UnitsWithOnly(9, {}).GetNearestUnInteractedPos(kAt + kUp), kAt);
}

TEST_F(JudgeTest, ACompanionTakesTheFirstDirectionWithWorkAndWithoutAMate) {
  constexpr Vec3 kAt{10, 0, 10};
  constexpr GridCell kAhead{15, 10}, kAlsoAhead{17, 11}, kToTheRight{10, 15};
  Grid grid = UnitsWithOnly(21, {kAhead, kAlsoAhead, kToTheRight});
  // Both cells ahead lie inside the cone, at 0 and about 8 degrees, so repeated draws must bring
  // up each of them and nothing else.
  std::set<int> rows;
  for (int i = 0; i < 40; ++i)
    rows.insert(
        grid.GetRandomRangeUnInteractedCell(kAt, kForward, 45, /*useList2=*/false, /*distance=*/0).row);
  EXPECT_THAT(rows, ElementsAre(15, 17));
  EXPECT_EQ(grid.GetRandomRangeUnInteractedCell(kAt, -kForward, 45, /*useList2=*/false, /*distance=*/0),
            Grid::constNoneVer2);
  EXPECT_FALSE(grid.IsInteracted(grid.GetWorldPos(
      grid.GetRandomRangeUnInteractedCell(kAt, -kForward, 45, /*useList2=*/true, /*distance=*/0))));

  const Ref<Src_PlayerControl> party[] = {Role(kAt), Role(kAt + Vec3(0.4f, 0, 2))};
  // The mate is about 2 units away and roughly ahead. Within a distance of 3 that rules out the
  // forward direction, so the cell to the right is taken; with a distance of 1 the mate doesn't
  // matter.
  EXPECT_EQ(grid.GetRandomRangeUnInteractedCell(party[0], party, 45, 3), kToTheRight);
  EXPECT_GT(grid.GetRandomRangeUnInteractedCell(party[0], party, 45, 1).row, 10)
      << "the mate is too far away to count";

  grid.SetAllInteracted();
  ASSERT_TRUE(grid.IsAllInteracted());
  EXPECT_GT(grid.GetRandomRangeUnInteractedCell(party[0], party, 45, 3).row, 10)
      << "once all work is done, finished cells must do";
}

TEST_F(JudgeTest, SkillFlagsGoToDifferentCells) {
  Grid grid = UnitsWithOnly(4, {{1, 2}, {3, 0}});
  // Five flags are asked for where two cells are open: both get one, and the call must still come
  // to an end.
  grid.SetCellHasSkillBuff(5);
  EXPECT_TRUE(grid.Data(1, 2).hasSkillBuff && grid.Data(3, 0).hasSkillBuff);
  EXPECT_FALSE(grid.Data(0, 0).hasSkillBuff);
}

TEST_F(JudgeTest, MowingAndAskingAllocateNothing) {
  Grid grid(Floor(10, 10), 256, 256, EPlaneModel::XZ, /*noUVScale=*/true, /*isGrassObj=*/false);
  // This call comes before the count starts, so that whatever a first marking has to set up isn't
  // counted.
  grid.SetInteracted({-4, 0, 0}, 0.8f, 0);
  EXPECT_EQ(CountAllocations([&] {
              for (Vec3 at{-4, 0, 0}; at.x < 4; at.x += 0.06f) {
                grid.IsNotInteractedByRadius(at, 0.8f);
                grid.SetInteracted(at, 0.8f, 0);
              }
              grid.GetClosestPos(kZero);
              grid.GetClosestPos_New(kZero, {}, 1);
              grid.RandomNotInteractivePos();
              grid.GetRandomRangeUnInteractedCell(kZero, kForward, 45, /*useList2=*/true, /*distance=*/0);
            }),
            0);
}

TEST_F(JudgeTest, ThingsWaitUntilTheyAreRemoved) {
  SceneObject *near = Thing(0, 1), *far = Thing(0, 5), *gone = Thing(0, 0.5f);
  // near is listed twice but makes a single entry, hence three in all.
  JudgeInteractionUseObj judge(std::vector{far, near, near, gone});
  EXPECT_EQ(judge.objDic().size(), 3u);
  DestroyNow(gone);
  // gone was the closest at 0.5, so a destroyed object has to be passed over.
  EXPECT_EQ(judge.GetNearestObj(kZero), near);

  // An object being worked on is no longer offered, yet it isn't finished either; removal is what
  // makes it count as done.
  judge.SetObjInteracted(near, JudgeInteractionUseObj::InteractState::Interacting);
  EXPECT_EQ(judge.GetNearestObj(kZero), far);
  EXPECT_FALSE(judge.IsInteracted(near));
  judge.RemoveObj(far);
  EXPECT_TRUE(judge.IsInteracted(far));
  EXPECT_FALSE(judge.IsHaveUnInteractedObj());
  judge.AddObj(far);
  EXPECT_TRUE(judge.IsHaveUnInteractedObj());
}

TEST_F(JudgeTest, ThingsAreDrawnFromAConeOfWholeDegrees) {
  // Half of 45 would be 22.5 and let both in. As 21.8 is drawn and 22.2 is not, the limit is a
  // whole 22 degrees.
  SceneObject *inside = Thing(21.8f, 3), *outside = Thing(-22.2f, 3), *right = Thing(95, 3);
  JudgeInteractionUseObj judge(std::vector{outside, inside, right});
  for (int i = 0; i < 10; ++i)
    EXPECT_EQ(judge.GetRandomRangeObj(kZero, kForward, 45, /*useList2=*/true, /*distance=*/0), inside);
  EXPECT_EQ(judge.GetRandomRangeObj(kZero, -kForward, 45, /*useList2=*/false, /*distance=*/0), nullptr);
  EXPECT_NE(judge.GetRandomRangeObj(kZero, -kForward, 45, /*useList2=*/true, /*distance=*/0), nullptr);

  // No distance is passed here, so even a mate 50 units ahead blocks the forward direction.
  const Ref<Src_PlayerControl> party[] = {Role(kZero), Role(kForward * 50.f)};
  EXPECT_EQ(judge.GetRandomRangeObj(party[0], party, 45), right);
}

}  // namespace

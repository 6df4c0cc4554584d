/*
 * Puts walls on a flat lawn, builds the ground and checks the length, status and corners of paths
 * across it, or the nearest open point. Paths keep their distance from obstacles, so many expected
 * numbers are a wall's face plus a margin of about 0.24. Plan leaves its result in the fixture's
 * path, which the tests read afterwards and the next plan overwrites.
 */
#include "engine/navigation/navigation.h"

#include "support/game_test.h"
#include "support/physics_props.h"

namespace {

using namespace props;
using namespace engine;

class NavigationTest : public GameTestBase {
 protected:
  // Finds a path and returns its length.
  float Plan(Vec3 from, Vec3 to) {
    EXPECT_TRUE(Navigation::FindPath(from, to, path));
    float length = 0;
    for (size_t i = 1; i < path.corners.size(); ++i) length += Distance(path.corners[i - 1], path.corners[i]);
    return length;
  }

  // Builds four walls around a room that extends from 2 to 6 along x and z.
  static void SealedRoom() {
    for (const float side : {2.0f, 6.0f}) {
      Wall({side, 1, 4}, {0.1f, 2, 4});
      Wall({4, 1, side}, {4, 2, 0.1f});
    }
  }

  NavPath path;
};

TEST_F(NavigationTest, TheSlabLeavesTheLawnAndAFencePanelIsWalkedAround) {
  Slab()->Add<NavObstacle>();
  Wall({0, 0.5f, 0}, {6, 1, 0.05f});
  Lawn()->Build();
  EXPECT_NEAR(Plan({-5, 0, -5}, {5, 0, -5}), 10, 0.1f);
  // The straight way is 2 long. Past the fence's end at x = 3, with the margin, it is about 3.3
  // out, 0.5 across and 3.3 back.
  EXPECT_NEAR(Plan({0, 0, -1}, {0, 0, 1}), 7.1f, 0.3f);
  EXPECT_EQ(path.status, NavPathStatus::Complete);
  EXPECT_AT(path.corners.front(), {0, 0, -1});
  EXPECT_AT(path.corners.back(), {0, 0, 1});
}

TEST_F(NavigationTest, OnlyObstaclesThatCantBeSteppedOnOrPassedBelowCarve) {
  // A top at 0.2 is low enough to step on and one at 0.25 is not. A bottom at 1.5 is too low to
  // pass below and one at 2.1 is high enough.
  const std::tuple<float, float, bool> rows[] = {
      {0, 0.2f, false}, {0, 0.25f, true}, {1.5f, 1.6f, true}, {2.1f, 3, false}};
  Lawn()->Build();
  for (const auto& [bottom, top, carves] : rows) {
    NavObstacle* thing = Wall({0, (bottom + top) / 2, 0}, {1, top - bottom, 1});
    thing->Object()->SetLocalEuler({0, 30, 0});
    Frames(3);
    // Where the box carves, the nearest open point is half its side plus the margin away, 0.5 +
    // 0.24.
    EXPECT_NEAR(Length(*Navigation::NearestPoint(kZero)), carves ? 0.74f : 0, 0.05f) << top;
    DestroyNow(thing->Object());
  }
}

TEST_F(NavigationTest, PathsAtTheEdge) {
  EXPECT_FALSE(Navigation::FindPath(kZero, kRight, path));
  EXPECT_FALSE(Navigation::NearestPoint(kZero));
  SealedRoom();
  Lawn()->Build();

  // A path that ends where it starts is a single point, even so close to a wall that no other path could end
  // there.
  for (const Vec3 own : {Vec3(-3, 0.01f, 1), Vec3(1.75f, 0.01f, 4)}) {
    Plan(own, own);
    EXPECT_EQ(path.corners.size(), 1u);
  }

  // The goal lies in the sealed room. The open point nearest to it is behind the wall at x = 6, at
  // 6.05 + 0.24 = 6.29, and the path goes round the room to get there.
  Plan({-3, 0, 4}, {5, 0, 4});
  EXPECT_EQ(path.status, NavPathStatus::Partial);
  EXPECT_AT(path.corners.back(), {6.29f, 0, 4}, 0.06f);

  Plan({-3, 0, 4}, {-1, 5, 0});
  EXPECT_AT(path.corners.back(), {-1, 0, 0});
  EXPECT_AT(*Navigation::NearestPoint({-5000, 70, 3}), {-10, 0, 3}, 0.06f);
  EXPECT_FALSE(Navigation::NearestPoint({NAN, 0, 0}));
}

TEST_F(NavigationTest, TheWayOutOfASofaDoesNotLeadThroughTheWallBehindIt) {
  SealedRoom();
  // The sofa reaches from x = 2.05 to 3.15 and the path starts inside it. The nearest open ground
  // is outside the room, about 0.6 away through the wall, while the sofa's front is about 1.1
  // away.
  Wall({2.6f, 0.4f, 4}, {1.1f, 0.8f, 2});
  Lawn()->Build();
  Plan({2.3f, 0, 4}, {5, 0, 4});
  EXPECT_EQ(path.status, NavPathStatus::Complete);
  ASSERT_GE(path.corners.size(), 3u);
  EXPECT_EQ(path.corners[0], Vec3(2.3f, 0, 4));
  EXPECT_GT(path.corners[1].x, 3);
}

TEST_F(NavigationTest, ObstaclesComeInCrowdsMoveAndGo) {
  Lawn()->Build();
  SceneObject* fence = Node("fence", kZero);
  // The panels are 0.2 wide and cover x from -10 to 10, the lawn's full width, so there is no way
  // round.
  for (int i = 0; i < 100; ++i) Wall({i * 0.2f - 9.9f, 0.5f, 0}, {0.2f, 1, 0.1f}, fence);
  const auto isOpen = [&] {
    Plan({0, 0, -3}, {0, 0, 3});
    return path.status == NavPathStatus::Complete;
  };
  Frames(5);
  EXPECT_FALSE(isOpen());
  for (int i = 1; i <= 10; ++i) {
    fence->SetPosition({0, 0, i * 0.5f});
    Frames();
  }
  Frames(12);
  EXPECT_TRUE(isOpen());
  EXPECT_GT(Distance(*Navigation::NearestPoint({0, 0, 5}), {0, 0, 5}), 0.2f);
  fence->SetActive(false);
  Frames(5);
  EXPECT_AT(*Navigation::NearestPoint({0, 0, 5}), {0, 0, 5});
}

TEST_F(NavigationTest, AGroundThatIsLaidAgainKnowsOnlyTodaysObstacles) {
  NavSurface* lawn = Lawn();
  NavObstacle* fence = Wall({0, 0.5f, 0}, {6, 1, 0.05f});
  lawn->Build();
  const int laidAgain = CountAllocations([&] { lawn->Build(); });
  EXPECT_NEAR(Plan({0, 0, -1}, {0, 0, 1}), 7.1f, 0.3f);

  fence->Object()->SetPosition({0, 0.5f, 5});
  // Laying the ground with unchanged obstacles must allocate less than laying it after one has
  // moved.
  const int carved = CountAllocations([&] { lawn->Build(); });
  EXPECT_NEAR(Plan({0, 0, -1}, {0, 0, 1}), 2, 0.01f);
  EXPECT_NEAR(Plan({0, 0, 4}, {0, 0, 6}), 7.1f, 0.3f);
  if (!AllocationsAreCounted()) GTEST_SKIP() << "this build counts no allocations";
  EXPECT_GT(carved, laidAgain) << "tiles must only be carved now";
}

TEST_F(NavigationTest, OfHousesInOnePlaceOnlyTheShownOneAnswers) {
  SceneObject* a = Node("A", kZero);
  Wall(kUp, {6, 2, 0.1f}, a);
  Lawn(a)->Build();
  a->SetActive(false);
  EXPECT_FALSE(Navigation::NearestPoint(kZero));

  SceneObject* b = Node("B", kZero);
  Lawn(b)->Build();
  Frames(5);
  EXPECT_NEAR(Plan({0, 0, -1}, {0, 0, 1}), 2, 0.01f);
  b->SetActive(false);
  a->SetActive(true);
  // No frame has run since the switch: the ground of A has to answer at once, with its wall still
  // carved out.
  EXPECT_GT(Plan({0, 0, -1}, {0, 0, 1}), 6);
  Frames(5);
  EXPECT_GT(Plan({0, 0, -1}, {0, 0, 1}), 6);
}

}  // namespace

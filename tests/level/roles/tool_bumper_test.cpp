/*
 * Drives the player and the mower he pushes against fences, benches and the edges of the lawn, and
 * checks where they end up. The tests start a given day, place him with Put, steer by held keys or
 * by the stick, and read positions and angles back. Yaw 0 faces +z, the way of "w", and 90 faces
 * +x, the way of "d". A held key lasts until ReleaseKey, so it also acts during a Walk with
 * another key.
 */
#include "app/finger.h"
#include "engine/scene/drawn_place.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "support/lawn_day_test.h"

namespace {

class ToolBumperTest : public LawnDayTest {
 protected:
  // The two benches at the front fence of the first day's lawn.
  static std::vector<engine::BoxCollider*> Benches() {
    auto benches =
        MainGameScene::instance->houseGeneractor->Object()->GetAllInChildren<engine::BoxCollider>();
    // Benches are known by their boxes: solid, on layer 0, at most 2.2 long, 0.7 to 1.3 high, and
    // beginning no further in than the lawn's near edge. One 0.9 high passes, one 1.5 high does
    // not.
    std::erase_if(benches, [](const engine::BoxCollider* one) {
      const Bounds box = one->WorldBounds();
      const Vec3 size = box.Size();
      return one->IsTrigger() || one->Object()->Layer() != 0 || std::max(size.x, size.z) > 2.2f ||
             size.y < 0.7f || size.y > 1.3f || box.min.z > Lawn().min.z;
    });
    return benches;
  }
  void Push(float yaw, float share, int frames) {
    const Vec3 direction = Euler(0, yaw, 0) * kForward;
    for (; frames > 0; --frames) {
      Finger::Push({direction.x, direction.z}, share);
      Frames();
    }
  }
  // The share of the mower's deck that is inside the bench, seen from above.
  static float ShareInside(const Collider& bench, const SceneObject& mower) {
    int inside = 0, points = 0;
    for (int x = -5; x <= 5; ++x) {
      for (int z = -5; z <= 5; ++z, ++points) {
        // An 11 by 11 grid over -0.5 to 0.5 in the mower's own space, at a height of 0.3. A point
        // inside the collider is its own closest point. Of the 121 points, the limit of 0.12 used
        // below allows 14 inside and rejects 15.
        const Vec3 point = mower.ToWorld(Vec3(x, 3, z) / 10.f);
        if (bench.ClosestPoint(point) == point) ++inside;
      }
    }
    return ShareOf(inside, points);
  }
};

TEST_F(ToolBumperTest, BetweenTheFenceAndABenchTheMowerStaysInsideAndCanBePulledOut) {
  ASSERT_TRUE(BeginWork(1));
  constexpr float kFence = -14;
  const SceneObject& mower = *Player().Object()->NeedInChildren("mower");
  for (const auto& [outward, back, side] : {std::tuple("a", "d", -1), {"d", "a", 1}}) {
    for (const float from : {4.f, 5.f, 6.f, 7.f}) {
      SCOPED_TRACE(Concat("from ", side * from));
      Put({side * from, 0, kFence + 1}, side * 90.f);
      float nearest = INFINITY;
      HoldKey(outward);
      // Thirty frames outward, thirty outward and into the fence, thirty outward again. The
      // smallest distance is kept throughout, so a mower that dips in and comes out is caught.
      for (int frame = 0; frame < 90; ++frame) {
        if (frame == 30) HoldKey("s");
        if (frame == 60) ReleaseKey("s");
        Frames();
        nearest = std::min(nearest, mower.Position().z - kFence);
      }
      ReleaseKey(outward);
      EXPECT_GT(nearest, 0.25f) << "the mower reaches into the fence, or the bench is too close to it";
      const Vec3 squeezed = Player().Object()->Position();
      Walk(back, 0.8f);
      EXPECT_GT(Distance(Player().Object()->Position(), squeezed), 1.5f);
    }
  }
}

// The mower is still being raised into the player's hands, and touches the ground.
TEST_F(ToolBumperTest, TheFirstStepGoesWhereTheStickPoints) {
  for (const int day : {1, 11, 18, 27}) {
    SCOPED_TRACE(Concat("day ", day));
    Relaunch();
    ASSERT_TRUE(BeginWork(day));
    const Vec3 start = Player().Object()->Position();
    Walk("w", 0.5f);
    const Vec3 path = Player().Object()->Position() - start;
    EXPECT_GT(path.z, 1);
    EXPECT_LT(std::abs(path.x), 0.02f);
  }
}

// Shrubs, benches and fences stand along both edges of the lawn.
TEST_F(ToolBumperTest, APlayerWhoTurnsBackIsNotCarriedOnByHisTool) {
  ASSERT_TRUE(BeginWork(1));
  const Bounds lawn = Lawn();
  for (const auto& [side, edge] : {std::pair("a", lawn.min.x), {"d", lawn.max.x}}) {
    for (float z = lawn.min.z; z < lawn.max.z - 1; z += 0.5f) {
      SCOPED_TRACE(Concat(side, " from ", z));
      Put({edge, 0, z}, 0);
      HoldKey(side);
      Walk("w", 0.5f);
      ReleaseKey(side);
      const float start = Player().Object()->Position().z;
      Walk("s", 0.2f);
      EXPECT_LT(Player().Object()->Position().z, start);
    }
  }
}

// The player is in a place where the tool has no room to swing round, either left or right.
TEST_F(ToolBumperTest, APlayerWhoPressesAgainstAFenceFacesIt) {
  ASSERT_TRUE(BeginWork(17));
  Put({-4.2f, 0, -19}, 45);
  Push(135, 0.5f, 100);
  Push(-150, 1, 100);
  Push(-105, 0.5f, 100);
  Push(-75, 1, 20);
  Push(135, 1, 60);
  EXPECT_NEAR(Player().Object()->EulerAngles().y, 135, 1);
  Finger::LetGo();
}

TEST_F(ToolBumperTest, AStickThatJumpsBackALittleDoesNotSpinThePlayerRound) {
  ASSERT_TRUE(BeginWork(1));
  Put(Lawn().Centre(), 0);
  Push(0, 1, 10);
  Push(12, 1, 1);
  // The stick goes from 12 to -16, a change of 28 degrees. The angle is read after each frame,
  // since a turn the long way round would still end up right.
  for (int frame = 0; frame < 30; ++frame) {
    Push(-16, 1, 1);
    EXPECT_LT(std::abs(engine::DeltaAngle(0, Player().Object()->EulerAngles().y)), 20);
  }
  Finger::LetGo();
}

TEST_F(ToolBumperTest, NobodyIsStuckInACornerWhereTheToolHasNoRoomToTurn) {
  for (const auto& [day, place, yaw] :
       {std::tuple(2, Vec3(-6.8f, 0, -8.9f), 195.f), {14, {-7.1f, 0, -10.75f}, 180.f}}) {
    SCOPED_TRACE(Concat("day ", day));
    Relaunch();
    ASSERT_TRUE(BeginWork(day));
    Walk("w", 0.5f);
    Put(place, yaw);
    Walk("a", 1);
    EXPECT_NEAR(Player().Object()->EulerAngles().y, 270, 1);
  }
}

TEST_F(ToolBumperTest, ThePlayerTurnsSmoothlyAtAFence) {
  constexpr float kFramesPerSecond = 60, kDegreesPerSecond = 720;
  const auto yaw = [] {
    const engine::DrawnPlacements drawn;
    return Player().Object()->EulerAngles().y;
  };
  ASSERT_TRUE(BeginWork(18));
  Put({9, 0, -9}, 90);
  Walk("d", 0.5f);
  for (const char* key : {"s", "d", "w", "a"}) {
    HoldKey(key);
    for (int frame = 0; frame < 30; ++frame) {
      const float last = yaw();
      Frames(1, 1 / kFramesPerSecond);
      // 720 degrees a second at 60 frames are 12 a frame, with 1 more tolerated. The quarter turn
      // from one key to the next takes about 8 of the 30 frames.
      EXPECT_LT(std::abs(engine::DeltaAngle(last, yaw())), kDegreesPerSecond / kFramesPerSecond + 1);
    }
    ReleaseKey(key);
  }
}

TEST_F(ToolBumperTest, AMowerThatIsSwungRoundStaysOutOfTheBenches) {
  ASSERT_TRUE(BeginWork(1));
  const SceneObject& mower = *Player().Object()->NeedInChildren("mower");
  const std::vector<engine::BoxCollider*> benches = Benches();
  ASSERT_GE(benches.size(), 2);
  constexpr const char* kKeys[] = {"w", "d", "s", "a"};
  int turns = 0, stuck = 0;
  for (const engine::BoxCollider* bench : benches) {
    for (int place = 0; place < 48; ++place) {
      // The heading is 1, 2, 3 or 0 quarter turns from the facing. Place 5 faces 1 ("d") and heads
      // for (1 + 1 + 1) % 4 = 3 ("a"), a half turn, from 1.5 away. This needs kKeys in the order
      // of the yaws 0, 90, 180 and 270.
      const int facing = place % 4, heading = (place / 4 + facing + 1) % 4;
      const Vec3 offset = Euler(0, place * 37.5f, 0) * kForward * (0.9f + 0.3f * (place % 3));
      Put(bench->WorldBounds().Centre() + offset, facing * 90.f);
      Frames(2);
      // A start that already overlaps the bench says nothing about swinging into it.
      if (ShareInside(*bench, mower) > 0) continue;
      HoldKey(kKeys[heading]);
      RunFor(0.3f);
      ReleaseKey(kKeys[heading]);
      Frames(2);
      ++turns;
      if (ShareInside(*bench, mower) > 0.12f) ++stuck;
    }
  }
  // Without this, skipped places could let the test pass on few turns. The limit below is rounded
  // down: 59 turns allow 2 stuck, 60 allow 3.
  EXPECT_GT(turns, 40);
  EXPECT_LE(stuck, turns / 20) << "of " << turns;
}

}  // namespace

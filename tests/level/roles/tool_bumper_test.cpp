#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "support/lawn_day_test.h"

namespace {

class ToolBumperTest : public LawnDayTest {
 protected:
  // Two stand at the front fence of the first day's lawn.
  static std::vector<engine::BoxCollider*> Benches() {
    auto benches =
        MainGameScene::instance->houseGeneractor->Object()->GetAllInChildren<engine::BoxCollider>();
    std::erase_if(benches, [](const engine::BoxCollider* one) {
      const Bounds box = one->WorldBounds();
      const Vec3 size = box.Size();
      return one->IsTrigger() || one->Object()->Layer() != 0 || std::max(size.x, size.z) > 2.2f ||
             size.y < 0.7f || size.y > 1.3f || box.min.z > Lawn().min.z;
    });
    return benches;
  }
  // Of the mower's deck, seen from above.
  static float ShareInside(const Collider& bench, const SceneObject& mower) {
    int inside = 0, points = 0;
    for (int x = -5; x <= 5; ++x) {
      for (int z = -5; z <= 5; ++z, ++points) {
        const Vec3 point = mower.ToWorld(Vec3(x, 3, z) / 10.f);
        inside += bench.ClosestPoint(point) == point;
      }
    }
    return ShareOf(inside, points);
  }
};

TEST_F(ToolBumperTest, AMowerThatIsSwungRoundStaysOutOfTheBenches) {
  ASSERT_TRUE(BeginWork(1));
  const SceneObject& mower = *Player().Object()->NeedInChildren("mower");
  const std::vector<engine::BoxCollider*> benches = Benches();
  ASSERT_GE(benches.size(), 2);
  constexpr const char* kKeys[] = {"w", "d", "s", "a"};
  int turns = 0, stuck = 0;
  for (const engine::BoxCollider* bench : benches) {
    for (int place = 0; place < 48; ++place) {
      const int facing = place % 4, way = (place / 4 + facing + 1) % 4;
      const Vec3 offset = Euler(0, place * 37.5f, 0) * kForward * (0.9f + 0.3f * (place % 3));
      Put(bench->WorldBounds().Centre() + offset, facing * 90.f);
      Frames(2);
      if (ShareInside(*bench, mower) > 0) continue;
      HoldKey(kKeys[way]);
      RunFor(0.3f);
      ReleaseKey(kKeys[way]);
      Frames(2);
      ++turns;
      stuck += ShareInside(*bench, mower) > 0.12f;
    }
  }
  EXPECT_GT(turns, 40);
  EXPECT_LE(stuck, turns / 20) << "of " << turns;
}

}  // namespace

// Tests critters, the cleaning car and the pane in the room of day 13.
#include "level/props/room_props.h"

#include "engine/assets/assets.h"
#include "engine/assets/template.h"
#include "level/plot/src_random_move.h"
#include "level/props/clean_car.h"
#include "level/roles/role_tools_data.h"
#include "support/handwork_test.h"

namespace {

// Every test begins on day 13 with the items cleaned up and a short step made; ASSERT_TRUE ends
// the set-up early if the day can't be reached.
class RoomProps : public HandworkTest {
 protected:
  void SetUp() override {
    ASSERT_TRUE(Arrive(13));
    Step().CleanItems();
    Walk("a", 0.1f);
  }

  // The centre of a room that isn't at the origin.
  static constexpr Vec3 kMiddle{1, 0, 1};
  static constexpr float kHalf = 3;
  // Copies the critter's prefab to the place and adds the movement to the copy, so a test can
  // still change its fields before the first frame runs. The room is given by its centre and half
  // sizes: 1 - 3 = -2 to 1 + 3 = 4 on both x and z.
  static Src_RandomMove& Release(std::string_view kind, Vec3 place) {
    const auto pattern = engine::LoadNow<Template>(Concat("Assets/Game/Tile/垃圾/", kind, ".prefab"));
    auto* critter = Copy(pattern, nullptr, place)->Add<Src_RandomMove>();
    critter->Init(kMiddle, kHalf, kHalf, 10);
    return *critter;
  }

  // Spawns a car, shows that a key alone doesn't move it, and only then puts the player on it to
  // become the driver. The caller has to destroy the car.
  CleanCar& BoardCar(bool reverses) {
    CleanCar& car = *Spawn(Concat(R"({"nodes": [{"name": "driver"}], "components": [
      {"type": "RigidBody", "kinematic": true, "useGravity": false}, {"type": "BoxCollider", "trigger": true},
      {"type": "CleanCar", "role_trans": "driver", "needBackControl": )",
                                  reverses ? "true" : "false", "}]}"))
                         ->Need<CleanCar>();
    Walk("d", 0.2f);
    EXPECT_EQ(car.Object()->Position(), kZero) << "it drove without a driver";
    StandAt(kZero);
    StandAt({3, 0, -2});
    return car;
  }
};

TEST_F(RoomProps, CrittersWanderAndRestInsideTheirRoom) {
  for (const char* kind : {"蟑螂", "蜘蛛", "老鼠"}) {
    SCOPED_TRACE(kind);
    const Src_RandomMove& critter = Release(kind, kMiddle);
    int walking = 0, resting = 0;
    for (int frame = 0; frame < 500; ++frame) {
      const Vec3 before = critter.Object()->Position();
      Frames();
      const Vec3 now = critter.Object()->Position();
      // A resting critter keeps exactly the same position, so plain equality tells resting from
      // walking.
      ++(now == before ? resting : walking);
      ASSERT_LE(Distance(before, now), critter.baseSpeed * kFrame + 1e-4f);
      ASSERT_TRUE(glm::all(glm::lessThanEqual(glm::abs(now - kMiddle), Vec3(kHalf))));
    }
    EXPECT_GT(walking, 50);
    EXPECT_GT(resting, 45);
  }
}

TEST_F(RoomProps, ACritterFleesInBurstsAndFreezesInACorner) {
  StandAt(kMiddle + Vec3(-2.5f, 0, 0));
  Src_RandomMove& mouse = Release("老鼠", kMiddle + Vec3(-2, 0, 0));
  mouse.radius = 20;
  // With bursts of 0.7 s, the looks after 0.3 s and 0.6 s fall inside the burst and the one after
  // 1.5 s falls behind it.
  mouse.SpeedUpTime = 0.7f;
  mouse.ChangeTime = 4;
  const SceneObject* trail = mouse.Object()->NeedChild("小动物加速_拖尾");
  const SceneObject* fright = mouse.Object()->NeedChild("fright");
  RunFor(0.3f);
  KeepPicture("critter_flees");
  EXPECT_GT(mouse.speed, 2 * mouse.baseSpeed);
  EXPECT_TRUE(trail->IsActive() && fright->IsActive());
  RunFor(0.3f);
  EXPECT_TRUE(trail->IsActive() && !fright->IsActive());
  RunFor(0.9f);
  EXPECT_FALSE(trail->IsActive());
  EXPECT_EQ(mouse.speed, mouse.baseSpeed);
  // The player stands on its left, so it runs right and aims half a unit short of the wall: 1 + 3
  // - 0.5 = 3.5.
  EXPECT_FLOAT_EQ(mouse.targetPos.x, kMiddle.x + kHalf - 0.5f);

  const Vec3 corner = kMiddle + Vec3(-2.5f, 0, -2.5f);
  // The corner is (-1.5, 0, -1.5) and the player stands at z = 0.3, so the spider has nowhere to
  // flee: it must stay and face the middle.
  StandAt(corner + kForward * 1.8f);
  const Src_RandomMove& spider = Release("蜘蛛", corner);
  RunFor(1);
  EXPECT_EQ(spider.Object()->Position(), corner);
  EXPECT_GT(glm::dot(spider.Object()->Forward(), Normalise(kMiddle - corner)), 0.99f);
  StandAt({3, 0, 3});
  RunFor(0.3f);
  EXPECT_NE(spider.Object()->Position(), corner);
}

TEST_F(RoomProps, TheCarTurnsRoundOrReversesAndStandsWhileItCheers) {
  for (const bool reverses : {false, true}) {
    SCOPED_TRACE(reverses);
    CleanCar& car = BoardCar(reverses);
    // A car that reverses keeps its heading, so its forward z stays above 0; the other one turns
    // round first.
    Walk("s", 1.2f);
    EXPECT_EQ(car.IsMoveForward(), !reverses);
    EXPECT_LT(car.Object()->Position().z, -1);
    EXPECT_EQ(car.Object()->Forward().z > 0, reverses);

    const Vec3 place = car.Object()->Position();
    // SoHappy() runs before the key goes down and returns the length of the cheer; stopping 0.2 s
    // short keeps the walk inside it.
    Walk("w", car.SoHappy() - 0.2f);
    EXPECT_EQ(car.Object()->Position(), place);

    SceneObject* dump =
        Spawn(R"({"components": [{"type": "BoxCollider", "trigger": true, "size": [0.2, 1, 0.2]},
                                                 {"type": "GetTrashBagTrigger"}]})");
    dump->SetPosition(place);
    StandAt({3, 0, 3});
    EXPECT_EQ(car.Object()->Position(), kZero);
    EXPECT_FALSE(car.role_trans->IsActive());
    // Both must go before the next pass, which spawns another car in the same place.
    DestroyNow(dump);
    DestroyNow(car.Object());
  }
}

TEST_F(RoomProps, APaneCountsAHitOnlyAfterAPause) {
  Player().roleToolsField->CleanerChecker->SetActive(true);
  SceneObject* pane =
      Spawn(R"({"nodes": [{"name": "whole"}, {"name": "cracked"}, {"name": "broken"}], "components": [
    {"type": "BoxCollider", "size": [2, 2, 0.1]},
    {"type": "GlassesOnRoomWaitCrash", "Mesh_Glasses": "whole", "Cracking_Glasses": "cracked", "Broken_Glasses": "broken"}]})");
  // Each pair holds the pause before a hit and the look after it. The first hit needs no pause,
  // one after 1 s changes nothing, one after 1.6 s breaks the pane, and a broken pane stays
  // broken.
  const std::pair<float, const char*> hits[] = {
      {0, "cracked"}, {1, "cracked"}, {1.6f, "broken"}, {1.6f, "broken"}};
  for (const auto& [pause, look] : hits) {
    StandAt({0, 0, -3});
    RunFor(pause);
    StandAt({0, 0, -1.15f});
    for (const SceneObject* child : pane->Children())
      EXPECT_EQ(child->IsActive(), child->name == look) << pause;
  }
}

}  // namespace

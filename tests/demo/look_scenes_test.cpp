/*
 * Lets the strollers of two scenes walk until they have come round, and checks on the way that the
 * lawn gets mown, that particles fly and that a running scene allocates nothing.
 */
#include "demo/look_stroller.h"
#include "engine/painting/paintable.h"
#include "engine/particles/particle_emitter.h"
#include "engine/scene/lifecycle.h"
#include "support/game_test.h"

namespace {

class LookScenesTest : public GameTestBase {
 protected:
  template <class T>
  std::vector<T*> All() {
    std::vector<T*> all;
    for (SceneObject* root : engine::Lifecycle::SceneRoots()) {
      std::ranges::copy(root->GetAllInChildren<T>(), std::back_inserter(all));
    }
    return all;
  }

  // The list is gathered once. An empty one fails, because all_of would otherwise be true of a
  // scene without strollers.
  bool EverybodyComesRound() {
    const std::vector<LookStroller*> strollers = All<LookStroller>();
    return !strollers.empty() &&
           RunUntil([&] { return std::ranges::all_of(strollers, &LookStroller::Laps); }, 40);
  }
};

TEST_F(LookScenesTest, TheWorkerMowsTheLawn) {
  OpenScene("Look_Level");
  engine::Paintable* lawn = All<engine::Paintable>().at(0);
  const int mownAtFirst = lawn->Count().a;
  RunFor(1);
  EXPECT_GT(All<engine::ParticleEmitter>().at(0)->LiveCount(), 10);
  // Measured only after a first second has passed, so allocations made while the scene starts up
  // don't count.
  EXPECT_EQ(CountAllocations([&] { RunFor(1); }), 0);
  EXPECT_TRUE(EverybodyComesRound());
  // With a total of 9000, more than 3000 must have been added since the start.
  EXPECT_GT(lawn->Count().a, mownAtFirst + lawn->Count().total / 3);
}

TEST_F(LookScenesTest, EverybodyInTheRoomWalksHisRounds) {
  OpenScene("Look_Room");
  EXPECT_TRUE(EverybodyComesRound());
}

}  // namespace

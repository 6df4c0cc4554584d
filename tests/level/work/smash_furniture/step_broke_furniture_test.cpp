// Tests the work of day 13: smashing old furniture with a hammer. Each piece breaks in several stages.
#include "level/work/smash_furniture/step_broke_furniture.h"

#include "engine/particles/particle_emitter.h"
#include "engine/physics/rigid_body.h"
#include "level/level_goods.h"
#include "level/plot/level_config_data.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/work/smash_furniture/src_broke_furniture.h"
#include "support/handwork_test.h"

namespace {

// A draw this high makes an ordinary blow, while 0 makes a lucky one.
constexpr float kNoLuck = 0.99f;

// Fixture for the tests with the hammer. They either let the player swing by standing near a
// piece, or call HitModel() to land blows without any swing.
class Smashing : public HandworkTest {
 protected:
  // Casting to a reference throws if the open day has other work, so it is of use only on the days
  // of smashing.
  static Step_BrokeFurniture& Work() { return dynamic_cast<Step_BrokeFurniture&>(Step()); }
  // The name must belong to a piece of the open day, because the result of the search is used
  // unchecked.
  static Src_BrokeFurniture& Piece(std::string_view name) {
    return **std::ranges::find(Work().brokeFurnitureList, name,
                               [](const auto& piece) { return std::string_view(piece->Object()->name); });
  }
  // The draw is scripted right before the blow, so that the blow is the one to use it.
  static void Strike(Src_BrokeFurniture& piece, float luck = kNoLuck) {
    Random::Script({luck});
    piece.HitModel(&Player());
  }
  void StandBefore(const Src_BrokeFurniture& piece) {
    StandAt(piece.Object()->Position() - kForward * 0.75f);
  }
};

TEST_F(Smashing, EachSwingLandsOneBlowButNotWithHisBackToItNorBehindTheSettings) {
  ASSERT_TRUE(Arrive(13));
  // Without strength the sink can't break, so he has the same target for all the swings counted
  // here.
  Player().strength = 0;
  Src_BrokeFurniture& sink = Piece("sink");
  // Same spot as in StandBefore(), but turned by 180 degrees, with his back to the sink.
  Player().Object()->SetPosition(sink.Object()->Position() - kForward * 0.75f);
  Player().Object()->SetRotation(Euler(0, 180, 0));
  // Runs the game frame by frame and counts how often the hammer's particles appear, not how long
  // they show. Particles already showing at the start would count as a new blow, so the calls need
  // a pause after a blow. The luck is scripted anew in every frame, since the blow may fall in any
  // of them.
  const auto countBlows = [&](float seconds) {
    int blows = 0;
    bool wasShown = false;
    for (float left = seconds - kFrame; left > 0; left -= kFrame) {
      Random::Script({kNoLuck});
      Frames();
      const bool isShown = Player().roleToolsField->hammerParticleObj->IsActive();
      if (isShown && !wasShown) ++blows;
      wasShown = isShown;
    }
    return blows;
  };
  EXPECT_EQ(countBlows(1.5f), 0);

  StandBefore(sink);
  EXPECT_EQ(countBlows(0.5f), 1);
  EXPECT_TRUE(Sounds("砸家具"));
  const SceneObject* chips =
      LevelConfigData::levelDataArray->at(0).oldFurnitureParentTrans->NeedChild("splinters/chips");
  EXPECT_GT(chips->Need<engine::ParticleEmitter>()->LiveCount(), 0);
  KeepPicture("smash_blow");
  RunFor(0.4f);
  EXPECT_EQ(countBlows(2.4f), 3);

  // The settings are open from here on, with the player still in front of the sink.
  ASSERT_TRUE(TapOn("gear"));
  RunFor(0.4f);
  EXPECT_EQ(countBlows(2), 0);
}

TEST_F(Smashing, NobodyReachesThroughTheWall) {
  for (const int day : {13, 29}) {
    if (day != 13) Relaunch();
    ASSERT_TRUE(Arrive(day));
    int begun = 0;
    for (const Src_BrokeFurniture* piece : Work().brokeFurnitureList) {
      // Tries the two side walls and the back wall.
      for (const Vec3 side : {kRight, -kRight, kForward}) {
        SCOPED_TRACE(Concat("day ", day, ", ", piece->Object()->name, " from ", side));
        // Moves from the piece towards the wall in steps of 0.1 until the spot is outside. Pieces
        // that need more than 1 are skipped, as they stand too far from that wall.
        Vec3 outside = piece->Object()->Position();
        while (!Step().levelNode->IsObjectOutRoom(outside)) outside += side * 0.1f;
        if (Distance(outside, piece->Object()->Position()) > 1) continue;
        Player().Object()->SetRotation(LookRotation(-side));
        // If the search ends at x = 4.1, he stands at 4.4 behind the wall and must not work. Then
        // he is put at 3.9, inside, where he may.
        Player().Object()->SetPosition(Flat(outside + side * 0.3f));
        RunFor(0.5f);
        EXPECT_FALSE(Player().playerMoveAndAnimatorController->isWorking);
        Player().Object()->SetPosition(Flat(outside - side * 0.2f));
        RunFor(0.2f);
        // The player doesn't swing at every piece: sometimes he is too near to face it.
        if (Player().playerMoveAndAnimatorController->isWorking) ++begun;
        // Takes him out of reach so that work on this piece has ended before the next check.
        Player().Object()->SetPosition(Step().doorPosition - kForward * 2.f);
        RunFor(1);
      }
    }
    // Proves that the spots were close enough for work, so that the wall is what kept him from it.
    EXPECT_GT(begun, 2);
  }
}

TEST_F(Smashing, BlowsAddUpToStagesAndALuckyOneTakesAllThatIsLeft) {
  ASSERT_TRUE(Arrive(13));
  EXPECT_EQ(Work().totalBrokeCount(), LevelGoods());
  Player().strength = 0.4f;
  Src_BrokeFurniture& table = Piece("table");
  // With a strength of 0.4 the damage is 0.4, 0.8, then 1.2, which breaks a stage. The next two
  // blows bring 0.4 and 0.8. If the surplus of 0.2 were kept, the fifth blow would reach 1 and
  // break a second stage.
  for (const int broken : {0, 0, 1, 1, 1}) {  // the third blow breaks off a stage; surplus damage is lost
    Strike(table);
    EXPECT_EQ(table.CurHitCount(), broken);
  }
  EXPECT_EQ(Work().WaitCollectedItems.size(), 3);
  EXPECT_TRUE(table.Object()->NeedChild("家具模型节点/2")->IsActive());
  EXPECT_FALSE(table.Object()->NeedChild("家具模型节点/1")->IsActive());

  // A draw of 0 makes both blows lucky. After them the table is gone and 9 pieces of debris lie
  // there, against 3 after its first stage.
  Strike(table, 0);
  Strike(table, 0);
  EXPECT_FALSE(table.Object()->IsActive());
  EXPECT_EQ(Work().WaitCollectedItems.size(), 9);
  // Smashing alone earns no progress. Only debris that is taken away lowers the remaining count.
  EXPECT_EQ(Work().GetProgress(), 0);
  Work().RemoveFragment(Work().WaitCollectedItems.front());
  EXPECT_EQ(Work().remainBrokeCount(), Goods() - 1);
}

TEST_F(Smashing, AllDebrisComesToRestOnTheFloorOfTheRoom) {
  for (const int seed : {1, 2, 3, 4}) {
    SCOPED_TRACE(seed);
    if (seed > 1) Relaunch();
    // Odd seeds play day 13, even ones day 29.
    ASSERT_TRUE(Arrive(seed % 2 ? 13 : 29));
    Random::Seed(seed);
    // Puts the television just inside the door, where its debris could most easily fly out.
    Piece("television").Object()->SetPosition(Step().doorPosition + kForward * 0.6f);
    for (int stage = 0; stage < 3; ++stage) {  // some debris lands on furniture that still stands
      for (Src_BrokeFurniture* piece : Work().brokeFurnitureList) piece->HitModel(&Player());
      RunFor(2.5f);
    }
    // Three rounds must have broken every piece completely, or some debris would go unchecked
    // below.
    ASSERT_EQ(Work().WaitCollectedItems.size(), LevelGoods());
    for (const SceneObject* debris : Work().WaitCollectedItems) {
      EXPECT_FALSE(Step().levelNode->IsObjectOutRoom(debris->Position())) << Concat(debris->Position());
      EXPECT_GT(debris->Position().y, -0.1f);
      EXPECT_LT(debris->Need<Collider>()->WorldBounds().min.y, 0.4f);  // a long piece may lean in a corner
    }
  }
}

TEST_F(Smashing, TheCartSwingsItsOwnHammerAndGathers) {
  ASSERT_TRUE(Arrive(13));
  MountCart();
  StandBefore(Piece("sink"));
  RunFor(0.3f);
  KeepPicture("smash_cart");
  EXPECT_TRUE(RunUntil([] { return Piece("sink").IsBrokeOver(); }, 3));
  // Progress comes from debris taken away, so this shows that the cart also gathers what it broke.
  EXPECT_TRUE(RunUntil([] { return Step().progress > 0; }, 2));
}

}  // namespace

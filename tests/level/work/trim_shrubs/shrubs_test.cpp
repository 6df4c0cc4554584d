/*
 * Plays the shrub day and checks the trimmer's cutting, sound, pose and charge, and then tests the
 * mowing tool alone on two small grounds. The shrub tests walk up to one shrub and some circle it
 * pressed close, because here the player cuts by walking and not by steering a saw. The mowing
 * test needs no level: it spawns the grounds and the tool from JSON and watches the markers and
 * emitters.
 */
#include "framework/tessel/ui.h"
#include "level/roles/ik_animator_controller.h"
#include "level/work/grass/garden_views.h"
#include "level/work/trim_shrubs/grass_mowing_tool.h"
#include "level/work/trimming_test.h"

namespace {

constexpr int kDay = 4;
constexpr int kShrub = 1;  // the one nearest to the gate

class ShrubsTest : public TrimmingTest {
 protected:
  // The index kShrub picks both the child node here and the cell grid in ShareCut, so the two
  // lists must keep the same order.
  static SceneObject& Shrub() { return *Container().NeedChild(1)->NeedChild(kShrub); }
  static float ShareCut() { return ShareOf(Grid(kShrub).InteractedCount(), Grid(kShrub).CellTotalCount()); }
  static const std::string& Pose() { return Player().playerMoveAndAnimatorController->lastAniName; }

  [[nodiscard]] bool WalkUp() {
    return WalkTo({Shrub().Position().x + 0.8f, 0, Here().z + 1}) &&
           WalkTo(Shrub().Position() - kForward * 1.5f);
  }
  // Walks around the shrub, pressed against it. If `sense` is 1, the shrub is on the player's left.
  void Circle(float sense, float seconds) {
    for (float time = 0; time < seconds; time += kFrame) {
      const Vec3 in = Flat(Shrub().Position() - Here());
      const Vec2 towards = glm::normalize(Vec2(in.x, in.z));
      // The first vector runs at right angles to the direction of the shrub, and the second
      // presses inwards, harder when he is more than 1.1 away. With the shrub straight ahead at
      // 1.0 and a sense of 1 this steers (1, 0.4), which is to the right with the shrub on his
      // left.
      Steer(Vec2(towards.y, -towards.x) * sense + towards * (Length(in) > 1.1f ? 3 : 0.4f));
    }
  }
};

TEST_F(ShrubsTest, TheFirstBiteIsSeenAndHeardAtOnceAndOnlyWhileHeMoves) {
  ASSERT_TRUE(Begin(kDay));
  KeepPicture("shrubs_1_start");
  ASSERT_TRUE(WalkUp());
  ASSERT_EQ(ShareCut(), 0);
  Steer({0, 1});
  ASSERT_TRUE(RunUntil([] { return ShareCut() > 0; }, 1));
  EXPECT_GT(TexelsCut(), 0);
  RunFor(0.08f);
  EXPECT_TRUE(Sounds("割灌木"));
  EXPECT_GT(ClippingsBelow(Player().Object()), 0);

  LetGo();
  RunFor(0.2f);
  const float cut = ShareCut(), charge = CutGrassData::electricity;
  RunFor(1);
  EXPECT_FALSE(Sounds("割灌木"));
  EXPECT_EQ(*CutGrassData::electricity, charge);
  // With no charge, a second of circling must leave the share as it was.
  CutGrassData::electricity = 0;
  Circle(1, 1);
  EXPECT_EQ(ShareCut(), cut);
}

TEST_F(ShrubsTest, AnEmptyTrimmerIsLedToItsCharger) {
  ASSERT_TRUE(Begin(kDay) && WalkUp());
  const auto isLedToCharger = [] {
    const SceneObject& marker = *Player().ArrowTargetTrans;
    return marker.IsActive() && Length(Flat(marker.Position() - Charger())) < 1.5f;
  };
  CutGrassData::electricity = 0;
  RunFor(0.2f);
  EXPECT_TRUE(isLedToCharger());
  EXPECT_FALSE(UI::getView<View_Common_Greenhold>()->ui_noPower->IsActive());
  KeepPicture("shrubs_4_empty");
  CutGrassData::electricity = 50;
  RunFor(0.2f);
  EXPECT_FALSE(isLedToCharger());
}

class OneRoundTest : public ShrubsTest, public testing::WithParamInterface<float> {};

TEST_P(OneRoundTest, TrimsAShrubWithTheTrimmerOnItsSide) {
  const float sense = GetParam();
  ASSERT_TRUE(Begin(kDay) && WalkUp());
  Circle(sense, 1.3f);
  EXPECT_EQ(Pose(), sense > 0 ? "work_cut_grass_bush_left" : "work_cut_grass_bush_right");
  KeepPicture(sense > 0 ? "shrubs_2_left" : "shrubs_2_right");
  // Both walks together give him 3.2 seconds to cut every cell of the shrub.
  Circle(sense, 1.9f);
  EXPECT_EQ(ShareCut(), 1);
  EXPECT_FALSE(Shrub().NeedChild("uncut")->IsActive());
  KeepPicture("shrubs_3_one_done");
}
INSTANTIATE_TEST_SUITE_P(BothWays, OneRoundTest, testing::Values(1, -1));

using MowingToolTest = GameTestBase;

TEST_F(MowingToolTest, MowsTheMarkersBelowItAndFallsSilentOffTheGrass) {
  const char* ground = R"({"at": [{0}, 0, 0], "plane": [2, 2], "layer": "CutGrassGround",
    "components": [{"type": "BoxCollider", "size": [2, 0.1, 2]}{1}]})";
  const auto with = [&](std::string_view x, std::string_view more) {
    std::string text = ground;
    text.replace(text.find("{1}"), 3, more);
    return Spawn(text.replace(text.find("{0}"), 3, x));
  };
  // The reference points at the component's own list, so the size checked below is what the tool
  // has left in it.
  const auto& markers =
      with("0", R"(, {"type": "MowingMarkers", "spacing": 1})")->Need<MowingMarkers>()->markersPos;
  with("5", "");
  SceneObject* tool = Spawn(
      R"({"at": [0.55, 3, 0.55], "nodes": [{"name": "burst", "components": [{"type": "ParticleEmitter", "loop": true}]}],
    "components": [{"type": "ParticleEmitter", "loop": true}, {"type": "GrassMowingTool", "particleFeedback": "burst"}]})");
  const auto* own = tool->Need<engine::ParticleEmitter>();
  const auto* feedback = tool->NeedChild("burst")->Need<engine::ParticleEmitter>();
  Frames(3);
  EXPECT_EQ(markers.size(), 3) << "on a lawn the height must not matter";
  EXPECT_TRUE(CutGrassData::grassPosList->empty()) << "only shrubs may drop stacks by markers";
  EXPECT_TRUE(feedback->IsEmitting());
  RunFor(0.3f);
  // The burst is set to loop, so it ends only if the tool stops it.
  EXPECT_TRUE(own->IsEmitting() && !feedback->IsEmitting());

  // This ground has the same layer and collider but no markers, so it is the markers that decide
  // whether the tool works.
  tool->SetPosition({5, 3, 0});
  Frames();
  EXPECT_FALSE(own->IsEmitting());
}

}  // namespace

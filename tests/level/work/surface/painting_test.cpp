/*
 * Tests the two parts between a tool and a painted surface: the trail that turns a tool's movement
 * into strokes, and the counter that turns a painted mask into progress. Both work on a small
 * floor whose mask is read or written texel by texel.
 */
#include "engine/painting/paint_brush.h"
#include "engine/painting/paintable.h"
#include "level/work/surface/src_paint_continuity_decal.h"
#include "level/work/surface/src_paint_counter.h"
#include "state/scene_common.h"
#include "support/game_test.h"

namespace {

// A floor of 10 x 10 with ten texels per unit.
class ToolTrailTest : public GameTestBase {
 protected:
  // Reads the middle row of the mask: x = -4 is texel 10 and x = 2 is texel 70.
  bool IsPaintedAt(float x) { return floor->Mask()->Pixel(ToInt(50 + x * 10), 50).a > 0.5f; }

  Ref<engine::Paintable> floor =
      Spawn(R"({"plane": [10, 10], "components": [{"type": "Paintable", "size": 100}]})")
          ->Need<engine::Paintable>();
};

TEST_F(ToolTrailTest, AStrokeJoinsTheLastPlaceUnlessTheToolWasLifted) {
  SceneObject* tool = Spawn(R"({"at": [-4, 0, 0],
    "components": [{"type": "PaintBrush", "radius": 0.3}, {"type": "Src_PaintContinuityDecal"}]})");
  Src_PaintContinuityDecal& trail = *tool->Need<Src_PaintContinuityDecal>();
  Frames();
  tool->SetPosition({-1, 0, 0});
  // Joins -4 to -1 in one stroke. UpdatePosition() then moves the trail to 2 without painting, so
  // the next dab covers only 1.7 to 2.3 and leaves the gap at 0.5.
  trail.Decal();
  tool->SetPosition({2, 0, 0});
  trail.UpdatePosition();
  trail.Decal();
  EXPECT_TRUE(IsPaintedAt(-3.9f));
  EXPECT_TRUE(IsPaintedAt(-2.5f));
  EXPECT_TRUE(IsPaintedAt(2));
  EXPECT_FALSE(IsPaintedAt(0.5f) || IsPaintedAt(3));

  trail.preview = true;
  tool->SetPosition({3, 0, 0});
  trail.Decal();
  EXPECT_FALSE(IsPaintedAt(3));
  trail.preview = false;
  tool->SetPosition({2, 0, 0});
  trail.UpdatePosition();

  // The new brush reaches 1.5 from the tool at 2, so 3 is now covered.
  trail.SetRoot(Spawn(R"({"components": [{"type": "PaintBrush", "radius": 1.5}]})"));
  trail.Decal();
  EXPECT_TRUE(IsPaintedAt(3));
}

TEST_F(ToolTrailTest, TheCounterCountsWholePercentAndTopsUpNearTheGoal) {
  SceneCommon::Init();
  // Paints 33 full rows and 30 texels, 33.3 percent of the mask, which counts as 0.33.
  for (int i = 0; i < 3330; ++i) floor->Mask()->SetPixel(i % 100, i / 100, {1, 1, 1, 1});
  Src_PaintCounter& counter = *floor->Add<Src_PaintCounter>();
  counter.Init();
  EXPECT_FLOAT_EQ(counter.progress(), 0.33f);
  counter.SetProgress(true);
  EXPECT_FLOAT_EQ(counter.progress(), 0.66f);

  const auto after = [&](int steps, float progress, bool onRoom) {
    for (int i = 0; i < steps; ++i) counter.SelfFixedUpdate(progress, 1, onRoom);
    return counter.progress();
  };
  // Neither low progress nor being off the room may count towards the top-up. It comes after 45 to
  // 55 steps that meet both conditions.
  EXPECT_FLOAT_EQ(after(100, 0.5f, true), 0.66f);
  EXPECT_FLOAT_EQ(after(100, 0.95f, false), 0.66f);
  EXPECT_FLOAT_EQ(after(45, 0.95f, true), 0.66f);
  EXPECT_FLOAT_EQ(after(10, 0.95f, true), 1);
}

}  // namespace

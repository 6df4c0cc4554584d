/*
 * Presses a brush on planes of ten by ten units and reads the paint back from their masks.
 * ColourAt takes a point in world space through the renderer's mask frame to a texel, and
 * PaintedArea turns the share of painted texels into square units. Tests that leave the brush as
 * it is made rely on a radius of 0.5.
 */
#include "engine/graphics/primitives.h"
#include "engine/painting/paint_brush.h"
#include "engine/painting/paintable.h"
#include "support/game_test.h"

namespace engine {
namespace {

class PaintingTest : public GameTestBase {
 protected:
  static float AlphaAt(Paintable* surface, Vec3 point) { return ColourAt(surface, point).a; }

  static Color ColourAt(Paintable* surface, Vec3 point) {
    const MaskFrame frame = surface->Need<Renderer>()->GetMaskFrame();
    const auto texel = [&](Vec4 row) { return ToInt(glm::dot(row, Vec4(point, 1)) * surface->size); };
    return surface->Mask()->Pixel(texel(frame.RowU()), texel(frame.RowV()));
  }

  // The factor of 100 is the plane's area at scale one, so the result is wrong for a scaled plane.
  static float PaintedArea(Paintable* plane) { return 100.f * plane->Count().a / plane->Count().total; }

  Ref<Paintable> floor = MakePaintable(CreatePlane());
  Ref<PaintBrush> brush = SceneObject::Create("brush")->Add<PaintBrush>();
};

TEST_F(PaintingTest, ADabHasTheAreaOfItsShape) {
  struct Case {
    BrushShape shape;
    Vec3 scale, at;
    float area;
  };
  // An ellipse with half axes 2 and 0.5 has the area pi again. At height 0.6 a sphere of radius 1
  // cuts the plane in a circle of radius 0.8, hence 0.64 pi. On the plane's corner a quarter
  // remains, and from 1.5 up the sphere does not reach. The box covers 2 x 1.
  for (const Case& dab :
       {Case{BrushShape::Sphere, kOne, {1, 0, 2}, kPi}, Case{BrushShape::Sphere, {2, 1, 0.5f}, kZero, kPi},
        Case{BrushShape::Sphere, kOne, {0, 0.6f, 0}, kPi * 0.64f},
        Case{BrushShape::Sphere, kOne, {5, 0, 5}, kPi / 4}, Case{BrushShape::Sphere, kOne, {0, 1.5f, 0}, 0},
        Case{BrushShape::Sphere, kZero, kZero, 0}, Case{BrushShape::Sphere, Vec3(1000), {40, 3, 0}, 100},
        Case{BrushShape::Box, {1, 1, 0.5f}, kZero, 2}}) {
    floor->Clear();
    brush->radius = 1;
    brush->shape = dab.shape;
    brush->scale = dab.scale;
    brush->Hit(dab.at);
    EXPECT_NEAR(PaintedArea(floor), dab.area, 0.07f) << Concat(dab.scale, dab.at);
  }
}

TEST_F(PaintingTest, LinesHaveNoGapsAndEqualEndsGiveOneDab) {
  const Quat lookingDown = LookRotation(kDown, kUp);
  brush->HitLine({2, 0, 2}, {2, 0, 2}, lookingDown);
  EXPECT_NEAR(PaintedArea(floor), kPi / 4, 0.03f);

  brush->radius = 0.1f;
  brush->HitLine({-3, 0, -1}, {0, 0, -1}, lookingDown);
  for (float x = -3; x <= 0; x += 0.02f) ASSERT_EQ(AlphaAt(floor, {x, 0, -1}), 1) << x;
  EXPECT_EQ(AlphaAt(floor, {-1, 0, -1.2f}), 0);
}

TEST_F(PaintingTest, FollowsTheSurfaceAndTheBrushsAngle) {
  floor->Object()->SetLocalPlacement({20, 1, 0}, Euler(0, 30, 0), {2, 1, 0.5f});
  brush->scale = {0.4f, 1, 3};
  brush->angle = 180 - 45;  // the angle of a mop while the player faces (1, 0, 1)
  brush->Hit({20, 1, 0});
  // The brush reaches 0.2 to its sides and 1.5 along its length. Both points are 1.13 from its
  // centre, the first along its length and the second across it, so a wrong sign in the angle
  // would swap them.
  EXPECT_EQ(AlphaAt(floor, {20.8f, 1, 0.8f}), 1);
  EXPECT_EQ(AlphaAt(floor, {20.8f, 1, -0.8f}), 0);

  Paintable* wall = MakePaintable(CreatePlane());
  wall->Object()->SetLocalEuler({-90, 0, 0});
  brush->scale = kOne;
  brush->Hit({1, 3, 0});
  EXPECT_EQ(AlphaAt(wall, {1, 3, 0}), 1);
  EXPECT_EQ(AlphaAt(wall, {1, -3, 0}), 0);
}

TEST_F(PaintingTest, EachObjectHasItsOwnMaskAndBrushesKeepToTheirLayers) {
  Paintable* copy = Copy(floor->Object())->Get<Paintable>();
  Paintable* switchedOff = MakePaintable(CreatePlane());
  for (Paintable* target : {copy, switchedOff}) target->Object()->SetLayer(LayerNumber("TargetPaint"));
  switchedOff->SetEnabled(false);
  brush->CopySettings(
      *Spawn(R"({"active": false, "components": [{"type": "PaintBrush", "layers": ["TargetPaint"]}]})")
           ->Get<PaintBrush>());
  brush->Hit(kZero);

  // The floor is on another layer, and the third plane shares the brush's layer but is switched
  // off.
  EXPECT_EQ(AlphaAt(copy, kZero), 1);
  EXPECT_EQ(AlphaAt(floor, kZero), 0);
  EXPECT_EQ(AlphaAt(switchedOff, kZero), 0);
  // Asking for a paintable where there is one already returns it, with its paint kept.
  EXPECT_EQ(MakePaintable(copy->Object()), copy);
  EXPECT_EQ(AlphaAt(copy, kZero), 1);
  EXPECT_EQ(copy->Need<Renderer>()->SharedMaterial()->GetTexture("_MainTex"), copy->Mask());
  EXPECT_EQ(floor->Need<Renderer>()->SharedMaterial()->GetTexture("_MainTex"), floor->Mask());
}

TEST_F(PaintingTest, BlendsWorkBothWays) {
  brush->color = {1, 0, 0, 1};
  brush->opacity = 0.5f;
  brush->Hit(kZero);
  EXPECT_NEAR(AlphaAt(floor, kZero), 0.5f, 0.01f);
  brush->Hit(kZero);
  // Alpha adds up, 0.5 + 0.5 = 1. Laid over each other, two half coats would give 0.75.
  EXPECT_EQ(ColourAt(floor, kZero), brush->color);

  brush->blend = PaintBlend::Erase;
  brush->opacity = 1;
  brush->Hit(kZero);
  EXPECT_EQ(floor->Count(0.6f).a, 0);

  brush->blend = PaintBlend::Replace;
  brush->color = {0, 0, 1, 0.2f};
  brush->Hit(kZero);
  EXPECT_EQ(Texel::Of(ColourAt(floor, kZero)), Texel::Of(brush->color));
}

TEST_F(PaintingTest, MowingBackAndForthLeavesStripesWithoutAllocating) {
  brush->blend = PaintBlend::Mow;
  EXPECT_EQ(CountAllocations([&] {
              for (float x = -3; x < 3; x += 0.05f) brush->Hit({x, 0, 0});
              for (float x = 3; x > -3; x -= 0.05f) brush->Hit({x, 0, 0.8f});
            }),
            0);
  // This point is 0.35 from the first lane and 0.45 from the second, within the radius of both,
  // and has to keep the mark of the first.
  EXPECT_EQ(ColourAt(floor, {0, 0, 0.35f}).g, 1);
  EXPECT_EQ(ColourAt(floor, {0, 0, 0.8f}).g, 0);
}

}  // namespace
}  // namespace engine

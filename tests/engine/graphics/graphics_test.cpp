// Tests that need no graphics context.
#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/look.h"
#include "engine/graphics/primitives.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"
#include "engine/host/screen.h"
#include "support/game_test.h"
#include "support/path_mask.h"

namespace engine {
namespace {

using GraphicsTest = GameTestBase;

constexpr const char* kLevelCamera =
    R"({"tag": "MainCamera", "at": [2, 14, -5], "turn": [45, 0, 0], "components": [{"type": "Camera"}]})";

// Works for Vec2 and Vec3 alike, in pixels or in world units.
MATCHER_P(IsNear, point, "") { return Distance(arg, point) < 0.01f; }

TEST_F(GraphicsTest, ScreenAndWorldAgreeWithWhatIsDrawn) {
  Camera* camera = Spawn(kLevelCamera)->Get<Camera>();
  const Vec3 point(3, 1, 10);
  for (const bool orthographic : {false, true}) {
    camera->orthographic = orthographic;
    const Vec3 onScreen = camera->WorldToScreen(point);
    const Vec4 drawn = camera->Projection() * camera->View() * Vec4(point, 1);
    // Dividing by w gives -1 to 1, and halving and adding 0.5 gives 0 to 1, which the screen's
    // size turns into pixels.
    EXPECT_THAT(Vec2(onScreen), IsNear((Vec2(drawn) / drawn.w * 0.5f + 0.5f) * Screen::Size()));
    // The point lies to the right of the camera's axis and above it, so a mirrored axis would be
    // noticed.
    EXPECT_GT(onScreen.x, Screen::Width() / 2);
    EXPECT_GT(onScreen.y, Screen::Height() / 2);
    EXPECT_THAT(camera->ScreenToWorld(onScreen), IsNear(point));
    const Ray ray = camera->ScreenToRay(onScreen);
    EXPECT_THAT(ray.At(Distance(ray.origin, point)), IsNear(point));
    // This point is behind the camera: from (2, 14, -5) it lies 6 up and 6 back, against the line
    // of sight. A negative z is how callers can tell.
    EXPECT_LT(camera->WorldToScreen({2, 20, -11}).z, 0);
  }
}

TEST_F(GraphicsTest, NarrowScreensKeepTheWidthAndWideOnesTheHeight) {
  Camera* camera = Spawn(kLevelCamera)->Get<Camera>();
  // The upper right corner of the original screen, 10 units away. The screen's shape there is 9 to
  // 16, and the two sizes below have to keep that area in view.
  const Vec3 corner = camera->ScreenToWorld({Screen::Size(), 10});
  // A width of 900 needs a height of 900 * 16 / 9 = 1600. Centred in 2400, it ends at 1200 + 800 =
  // 2000.
  Screen::SetSize(900, 2400);
  EXPECT_THAT(Vec2(camera->WorldToScreen(corner)), IsNear(Vec2(900, 2000)));
  // A height of 1600 needs a width of 1600 * 9 / 16 = 900. Centred in 2000, it ends at 1000 + 450
  // = 1450.
  Screen::SetSize(2000, 1600);
  EXPECT_THAT(Vec2(camera->WorldToScreen(corner)), IsNear(Vec2(1450, 1600)));
}

TEST_F(GraphicsTest, TheMainCameraIsTheFirstActiveOneWithItsTag) {
  Camera* overlay =
      Spawn(R"({"components": [{"type": "Camera", "kind": "Overlay", "layers": ["UI"]}]})")->Get<Camera>();
  // A mask has one bit for each layer, and 32 is bit 5, the layer "UI".
  EXPECT_EQ(overlay->cullingMask, 32u);
  EXPECT_EQ(Camera::Main(), nullptr);
  Camera* first = Spawn(kLevelCamera)->Get<Camera>();
  Camera* second = Spawn(kLevelCamera)->Get<Camera>();
  EXPECT_EQ(Camera::Main(), first);
  first->Object()->SetActive(false);
  EXPECT_EQ(Camera::Main(), second);
  EXPECT_THAT(Camera::All(), ElementsAre(overlay, second));
}

TEST_F(GraphicsTest, ShadowsMoveByWholeTexelsAsTheCameraFollows) {
  Camera* camera = Spawn(kLevelCamera)->Get<Camera>();
  const auto texelOfAPost = [&] {
    const ShadowFit fit = ShadowFit::InSightOf(camera->Projection() * camera->View());
    // The map spans -1 to 1, so half its size turns a position into texels. A shift by a fraction
    // of a texel would make the edges of still shadows shimmer while the camera moves.
    return Vec2(fit.shadowView * Vec4(2, 0, 8, 1)) * (Look::Current().shadowSize / 2.f);
  };
  const Vec2 before = texelOfAPost();
  camera->Object()->SetPosition({3.137f, 14, -4.29f});
  const Vec2 shift = texelOfAPost() - before;
  // Without this, a map that didn't follow the camera at all would pass with a shift of 0.
  EXPECT_GT(Length(shift), 10);
  EXPECT_THAT(shift, IsNear(glm::round(shift)));
}

TEST_F(GraphicsTest, TheShadowMapsReachIntoTheCornersOfAWideView) {
  Camera* camera = Spawn(kLevelCamera)->Get<Camera>();
  Screen::SetSize(2100, 700);
  const ShadowFit fit = ShadowFit::InSightOf(camera->Projection() * camera->View());
  for (const Vec2 corner : {Vec2(0, 0), {0, 1}, {1, 0}, {1, 1}}) {
    const Ray ray = camera->ScreenToRay(corner * Screen::Size());
    // Follows the ray down to height 0. From a height of 14, a direction that falls by 0.7 for
    // each unit gets there after 20.
    const Vec4 ground(ray.At(-ray.origin.y / ray.direction.y), 1);
    for (const Mat4& map : {fit.shadowView, fit.skyView}) {
      // Inside the map each coordinate is between -1 and 1, depth included, so the largest
      // absolute value decides.
      const Vec3 place = glm::abs(map * ground);
      EXPECT_LE(std::max({place.x, place.y, place.z}), 1.001f) << Concat(corner);
    }
  }
}

TEST_F(GraphicsTest, AnOwnMaterialIsCopiedOnceAndSurvivesASwap) {
  const auto shared = LoadNow<Material>("materials/lawn.mat");
  Renderer* lawn = CreatePlane()->Get<Renderer>();
  lawn->SetMaterial(shared);
  const std::shared_ptr<Material> own = lawn->OwnMaterial();
  own->SetFloat("_CutAll", 0);
  EXPECT_EQ(shared->GetFloat("_CutAll"), 1);

  const auto before = lawn->SharedMaterials();
  lawn->SetMaterials({LoadNow<Material>("materials/see_through.mat")});
  // Putting the old list back must also bring back the renderer's claim to its own material.
  // Otherwise OwnMaterial would copy it a second time and code that holds `own` would change the
  // wrong one.
  lawn->SetMaterials(before);
  EXPECT_EQ(lawn->OwnMaterial(), own);

  Renderer* copy = Copy(lawn->Object())->Get<Renderer>();
  EXPECT_EQ(copy->GetMesh(), lawn->GetMesh());
  // A copied object shares the material until it asks for its own. Only then is a separate one
  // made.
  EXPECT_EQ(copy->SharedMaterial(), own);
  EXPECT_NE(copy->OwnMaterial(), own);
}

TEST_F(GraphicsTest, BoundsFollowAtOnceAlsoWhileHidden) {
  SceneObject* parent = SceneObject::Create("parent");
  parent->SetActive(false);
  Renderer* plane = CreatePlane(parent)->Get<Renderer>();
  parent->SetLocalPlacement({1, 2, 3}, Euler(0, 90, 0), {2, 1, 1});
  EXPECT_THAT(plane->WorldBounds().Centre(), IsNear(Vec3(1, 2, 3)));
  // The plane is 10 by 10. Scaled by 2 it is 20 along its own x, which the quarter turn lays along
  // the world's z.
  EXPECT_THAT(plane->WorldBounds().Size(), IsNear(Vec3(10, 0, 20)));

  SceneObject* person = Copy(Spawn(R"({"model": "character", "who": "worker"})"));
  // Moves a bone and not the renderer, so the bounds have to be worked out from the skeleton's
  // present pose.
  person->NeedInChildren("head")->SetPosition({0, 9, 0});
  EXPECT_TRUE(person->NeedInChildren<SkinnedMeshRenderer>()->WorldBounds().Contains({0, 9.2f, 0}));
}

TEST_F(GraphicsTest, TexturesComeFromCatalogsAndBrokenOnesAreReported) {
  SetPathMask();
  const auto mask = LoadNow<Texture>("test/path_mask.png");
  ASSERT_TRUE(mask);
  EXPECT_EQ(mask->Pixel(128, 20).g, 0);
  EXPECT_EQ(mask->Pixel(128, 235).g, 1);
  // Each load makes a new sprite, even from the same file.
  EXPECT_NE(LoadNow<Sprite>("test/path_mask.png"), LoadNow<Sprite>("test/path_mask.png"));

  // The bytes that open a PNG file and nothing after them, so the type is recognised but the
  // decoding fails.
  SetContent("cut_off.png", "\x89PNG\r\n");
  EXPECT_EQ(LoadNow<Texture>("cut_off.png"), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cut_off.png")));
}

}  // namespace
}  // namespace engine

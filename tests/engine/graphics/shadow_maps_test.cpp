/*
 * Checks that shadow maps are reused while nothing changes and that reuse never alters the
 * picture. The tests share one pattern: they change something, draw with whatever maps are kept,
 * call WorldView::ForgetShadowMaps and draw again from scratch. Both pictures must then agree.
 * Other checks compare the draw calls or vertices of successive frames, where fewer mean that
 * cached maps were used, so the order and the number of frames drawn are part of each test.
 */
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/drawing_test.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/scenery.h"
#include "engine/graphics/texture.h"
#include "engine/graphics/world_view.h"

namespace engine {
namespace {

TEST_F(DrawingTest, ShadowMapsAreDrawnAgainOnlyAfterAChange) {
  LookDown();
  CreatePlane();
  SceneObject* garden = SceneObject::Create("garden");
  garden->Add<Scenery>();
  SceneObject *merged = RedCube({0, 1, 0}, garden)->Object(), *loose = RedCube({0, 1, 3})->Object();
  SceneObject* person = Spawn(R"({"model": "character", "who": "worker", "at": [2, 0, 0]})");
  ASSERT_TRUE(Display::EnsureContext());
  const gpu::Texture texture(gpu::Format::Rgba8, Screen::Size());
  const gpu::Target target(texture, true);
  const auto draw = [&] {
    target.Bind();
    Display::Draw(DrawMode::Still);
    return Graphics::LastFrame().drawCalls;
  };
  // The first frame has to make the maps and the second finds them ready, so the order of these
  // two calls matters.
  const int withMaps = draw(), without = draw();
  EXPECT_LT(without, withMaps / 2);

  const std::function<void()> changes[] = {
      [&] { loose->SetPosition({1, 1, 3}); },
      [&] { loose->SetActive(false); },
      [&] { merged->SetActive(false); },
      [&] { person->NeedInChildren("spine")->SetLocalEuler({60, 0, 0}); },
      [&] { Camera::Main()->Object()->SetPosition({1, 20, 0}); },
  };
  // The changes add up, as none is undone. On failure the position in the list is printed, from 0
  // for moving the loose cube to 4 for moving the camera.
  for (const auto& change : changes) {
    change();
    draw();
    const std::vector<uint8_t> kept = target.ReadPixels();
    WorldView::ForgetShadowMaps();
    draw();
    EXPECT_TRUE(kept == target.ReadPixels()) << &change - changes;
  }

  // The loop ended with a frame that had to draw its maps from nothing, so this is the full cost.
  // A turn of the spine by one degree must come out cheaper.
  const int whole = Graphics::LastFrame().drawCalls;
  person->NeedInChildren("spine")->SetLocalEuler({61, 0, 0});
  EXPECT_LT(draw(), whole) << "a breath must not redraw the sky's shadow map";
}

TEST_F(DrawingTest, AMeshAtTheAddressOfAFreedOneCastsItsOwnShadow) {
  LookDown();
  CreatePlane();
  Renderer* thing = RedCube({0, 1, 0});
  std::optional<Mesh> mesh;
  const auto show = [&](Vec2 size) {
    // `emplace` destroys the old mesh and builds the new one in the same place, so the address
    // stays the same while the shape changes. The pointer made here owns nothing, and `mesh` keeps
    // the lifetime to itself. A cache that went by the address alone would show the shadow of the
    // 1 by 1 plane under the 4 by 4 one.
    thing->SetMesh(SharedMesh(SharedMesh(), &mesh.emplace("thing", PlaneMesh(size)->Data())));
    return Display::TakeScreenshot();
  };
  show({1, 1});
  const Screenshot kept = show({4, 4});
  WorldView::ForgetShadowMaps();
  EXPECT_TRUE(kept.pixels == Display::TakeScreenshot().pixels);
  // The renderer outlives `mesh`, so it has to let go of the pointer before this function ends.
  thing->SetMesh(nullptr);
}

TEST_F(DrawingTest, TheScenerysShadowsAreCachedAndFollowItsChangesAndTheCamera) {
  LookDown();
  SceneObject* camera = Camera::Main()->Object();
  CreatePlane()->SetLocalScale(Vec3(20));
  SceneObject* garden = SceneObject::Create("garden");
  Scenery* scenery = garden->Add<Scenery>();
  SceneObject* tree = Spawn(R"({"model": "tree/tall", "at": [44, 0, 0]})");
  tree->SetParent(garden);
  SceneObject *moved = RedCube({0, 1, 0}, garden)->Object(), *loose = RedCube({2, 1, 3})->Object();
  // How much darker the ground is in the thing's shadow than 2.5 units to its left. The shadow
  // lies where the sun's direction, followed from the thing, reaches height 0: with a height of
  // 1.3 and sun.y = -0.65, that is 2 times the direction.
  const auto shadeOf = [](Vec3 thing) {
    const Vec3 sun = Look::Current().block.sunDirection;
    return SeenAt(Flat(thing) + Vec3(-2.5f, 0, 0)).b - SeenAt(thing - sun * (thing.y / sun.y)).b;
  };
  EXPECT_GT(shadeOf({0, 1.3f, 0}), 15);

  const std::function<void()> changes[] = {
      [&] { camera->SetPosition({44, 20, 0}); },  // far enough for cached tiles to be replaced
      [&] { tree->SetActive(false); },
      [&] {
        tree->SetActive(true);
        // Takes the tree, which dropped out when it was hidden, back into the scenery.
        scenery->Refresh();
      },
      [&] { camera->SetPosition({21, 20, 3}); },
      [&] {
        moved->SetPosition({22, 1, 2});
        scenery->Refresh();
      },
      [&] { garden->SetActive(false); },
      [&] { garden->SetActive(true); },
  };
  for (const auto& change : changes) {
    change();
    const Screenshot kept = Display::TakeScreenshot();
    WorldView::ForgetShadowMaps();
    const Screenshot fresh = Display::TakeScreenshot();
    // Cached and fresh tiles may differ a little at the edges of shadows, so channels may be up to
    // 11 apart.
    const auto isNear = [](int a, int b) { return std::abs(a - b) < 12; };
    EXPECT_TRUE(std::ranges::equal(kept.pixels, fresh.pixels, isNear)) << &change - changes;
  }
  EXPECT_GT(shadeOf({22, 1.3f, 2}), 15);

  moved->SetPosition({42, 1, 0});
  scenery->Refresh();
  camera->SetPosition({44, 20, 0});
  loose->SetPosition({44, 1, 3});
  // This frame draws the scenery near the new camera position into the cache. After the next one,
  // moving just the loose cube must redraw its shadow without the scenery's vertices, which saves
  // more than 500.
  Display::DrawDry();
  const int withScenery = Graphics::LastFrame().vertices;
  Display::DrawDry();
  loose->SetPosition({44, 1, 4});
  Display::DrawDry();
  EXPECT_LT(Graphics::LastFrame().vertices, withScenery - 500);
}

TEST_F(DrawingTest, ACameraWithATextureLeavesTheScreensShadowMapsAlone) {
  LookDown();
  RedCube({0, 1, 0});
  Camera* second = Copy(Camera::Main()->Object())->Get<Camera>();
  // The copy would otherwise carry the tag of the main camera as well.
  second->Object()->tag = "";
  second->Object()->SetPosition({1, 15, 0});
  second->targetTexture = std::make_shared<Texture>(glm::ivec2(64, 32), nullptr);
  Display::DrawDry();
  Display::DrawDry();
  EXPECT_EQ(Graphics::LastFrame().targetsMade, 0);
  // One call for the cube in each camera's picture. A higher number would mean that the two
  // cameras keep replacing each other's shadow maps.
  EXPECT_EQ(Graphics::LastFrame().drawCalls, 2);
}

TEST_F(DrawingTest, TheShadowsOfACoveredWorldAreReadyBeforeItShows) {
  LookDown();
  RedCube({0, 1, 0});
  Frames();
  Graphics::CoverWorld(Graphics::Behind::AboutToShow);
  Display::DrawDry();
  // The world itself is still covered, so these calls are the shadow maps being prepared.
  EXPECT_GT(Graphics::LastFrame().drawCalls, 0);
  Frames();
  Display::DrawDry();
  const int firstShown = Graphics::LastFrame().drawCalls;
  Display::DrawDry();
  // Had the first visible frame still needed to draw maps, it would have taken more calls than the
  // one after it.
  EXPECT_EQ(Graphics::LastFrame().drawCalls, firstShown);
}

}  // namespace
}  // namespace engine

/*
 * Draws small scenes and checks them by the colour at chosen points and by the counts of draw
 * calls and vertices. Most tests call LookDown, add a few objects and read points through SeenAt,
 * which takes a new screenshot each time. Graphics::LastFrame() then describes that very frame, so
 * its numbers have to be read or copied before something else is drawn. Where just the counts
 * matter, Display::DrawDry takes the place of a screenshot, and WorldView::ForgetShadowMaps puts
 * frames on an equal footing when cached shadows would distort a comparison.
 */
#include "engine/graphics/drawing_test.h"

#include <SDL2/SDL_video.h>
#include <nlohmann/json.hpp>

#include <fstream>
#include <set>

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/debug/debug_draw.h"
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/ground.h"
#include "engine/graphics/picture.h"
#include "engine/graphics/scenery.h"
#include "engine/graphics/shell_grass.h"
#include "engine/graphics/wild_leaves.h"
#include "engine/graphics/world_view.h"
#include "engine/painting/paint_brush.h"
#include "engine/painting/paintable.h"
#include "support/frame_budget.h"
#include "support/path_mask.h"

namespace engine {
namespace {

TEST_F(DrawingTest, WildLeavesSinkWhereTheirSheetIsPaintedAndShareOneCall) {
  LookDown();
  Renderer* sheet = CreateCube()->Get<Renderer>();
  sheet->Object()->SetLocalScale({8, 0.01f, 8});
  sheet->OwnMaterial()->shader = Shader::Hidden;
  // The sheet carries the paint and the coats read it through `paintedOn`, so one brush stroke on
  // the sheet sinks the leaves above it.
  MakePaintable(sheet->Object());
  const auto plant = [&](Vec3 at) {
    Renderer* coat = RedCube(at);
    coat->OwnMaterial()->shader = Shader::Leaves;
    coat->Add<WildLeaves>()->paintedOn = sheet;
  };
  const Vec3 left{-2, 0, 0}, right{2, 0, 0};
  plant(left);
  EXPECT_GT(SeenAt(left).r, 100);
  // Counted with one coat in place. The second coat must leave the number as it is, which shows
  // that both go into the same call.
  const int withLightMaps = Graphics::LastFrame().drawCalls;
  plant(right);
  EXPECT_GT(SeenAt(right).r, 100);
  EXPECT_EQ(Graphics::LastFrame().drawCalls, withLightMaps);

  PaintBrush* brush = SceneObject::Create("brush")->Add<PaintBrush>();
  // The coats stand 4 apart, so a stroke of radius 1 at the left one can't reach the right one.
  brush->radius = 1;
  brush->Hit(left);
  EXPECT_LT(SeenAt(left).r, 30);
  EXPECT_EQ(Graphics::LastFrame().drawCalls, withLightMaps) << "the shadow must vanish with the leaves";
  EXPECT_GT(SeenAt(right).r, 100);

  // Zero counts the whole sheet as painted, including the place of the right coat, which the brush
  // never touched.
  sheet->OwnMaterial()->SetFloat("_CutAll", 0);
  EXPECT_LT(SeenAt(right).r, 30);
}

TEST_F(DrawingTest, TheShowcasesAreDrawnWithinTheBudget) {
  for (const char* scene : {"Look_Level", "Look_Room"}) {
    SCOPED_TRACE(scene);
    OpenScene(scene);
    Frames(2);
    Display::TakeScreenshot();
    Frames(2);
    const Screenshot picture = Display::TakeScreenshot();
    EXPECT_LE(Graphics::LastFrame().drawCalls, kAnyFrame.drawCalls);
    EXPECT_LE(Graphics::LastFrame().vertices, kAnyFrame.vertices);
    // The lower bound keeps the budget check from passing on a scene that failed to load.
    EXPECT_GE(Graphics::LastFrame().vertices, 30000);

    // The dry frames let buffers grow to their full size first. Forgetting the shadow maps then
    // makes the measured frame redraw them too, so the costlier kind of frame is the one that must
    // not allocate.
    for (int frame = 0; frame < 2; frame++) Display::DrawDry();
    WorldView::ForgetShadowMaps();
    EXPECT_EQ(CountAllocations(Display::DrawDry), 0);

    std::set<int> colours;
    int green = 0;
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
      const uint8_t* pixel = &picture.pixels[i];
      // Keeps the upper four bits of each channel, so slight shading doesn't count as a new
      // colour. For example (200, 100, 40) gives 12, 6 and 2, packed as 12 * 256 + 6 * 16 + 2 =
      // 3170.
      colours.insert(pixel[0] / 16 << 8 | pixel[1] / 16 << 4 | pixel[2] / 16);
      if (pixel[1] > pixel[0] + 20 && pixel[1] > pixel[2] + 40) ++green;
    }
    EXPECT_GT(colours.size(), 200u);
    EXPECT_GT(green, picture.width * picture.height / 10);
  }
}

TEST_F(DrawingTest, TheSkyIsBehindEverythingUnlessTheCameraHasABackground) {
  SceneObject* eye = SceneObject::Create("camera");
  eye->tag = "MainCamera";
  eye->SetLocalPlacement({0, 2, 0}, Euler(-8, 0, 0), kOne);
  Camera* camera = eye->Add<Camera>();
  // `height` is the slope of the line of sight: the point lies 100 units ahead and 100 * height
  // above the eye, so 0 would be the horizon.
  const auto seenAt = [&](float height) { return SeenAt(eye->Position() + Vec3(0, height, 1) * 100.f); };
  const glm::ivec3 high = seenAt(0.35f), low = seenAt(0.06f), hills = seenAt(-0.05f);
  EXPECT_TRUE(high.b > high.r + 80 && low.r > high.r + 40) << "blue above, pale below";
  EXPECT_TRUE(hills.g > hills.r + 20 && hills.g > hills.b) << "green where the land begins";

  // The wall is 30 high around the eye's own height and 60 away, so its top is at a slope of about
  // 15 / 60 = 0.25. The look at 0.06 hits it, while the one at 0.48 passes over it into the sky.
  RedCube({0, 2, 60})->Object()->SetLocalScale({30, 30, 1});
  EXPECT_GT(seenAt(0.06f).r, seenAt(0.06f).b + 80);
  EXPECT_EQ(seenAt(0.48f), high) << "above the wall";
  camera->background = kRed;
  EXPECT_EQ(seenAt(0.48f), glm::ivec3(255, 0, 0));
}

// In this direction the dot product of two unit vectors is often rounded to more than 1.
TEST_F(DrawingTest, ASurfaceThatFacesTheCameraHasNoBlackPixels) {
  const Quat slant = Euler(41, 27, 0);
  SceneObject* eye = SceneObject::Create("camera");
  // The camera backs off along its own line of sight, so it faces the cube's front squarely. One
  // degree at 20 units spans about 0.35 units, less than the cube's face, so each pixel of the
  // picture has to be red.
  eye->SetLocalPlacement(slant * Vec3(0, 0, -20), slant, kOne);
  eye->Add<Camera>()->fieldOfView = 1;
  RedCube(kZero)->Object()->SetRotation(slant);

  const Screenshot picture = Display::TakeScreenshot();
  int spoilt = 0;
  for (size_t red = 0; red < picture.pixels.size(); red += 4) {
    if (picture.pixels[red] < 100 || picture.pixels[red + 1] > 100) ++spoilt;
  }
  EXPECT_EQ(spoilt, 0);
}

TEST_F(DrawingTest, ADryRunCountsWhatARealOneDraws) {
  OpenScene("Look_Level");
  Frames(2);
  {
    // Lives just for this block, so that the screenshot below is drawn for real.
    const gpu::DryRun dryRun;
    Display::Draw(DrawMode::Still);
  }
  // A copy, because the screenshot replaces the numbers of the last frame.
  const FrameStats dry = Graphics::LastFrame();
  Display::TakeScreenshot();
  EXPECT_EQ(dry.vertices, Graphics::LastFrame().vertices);
  EXPECT_EQ(dry.drawCalls, Graphics::LastFrame().drawCalls);
}

TEST_F(DrawingTest, AfterALostContextThePictureIsTheSame) {
  OpenScene("Look_Level");
  Spawn(R"({"canvas": "screen", "nodes": [{"text": "割草 12", "size": 200, "at": [540, 300]},
                                          {"picture": "沙发/lv2", "size": 500, "at": [540, 1500]}]})");
  Frames(2);
  const Screenshot before = Display::TakeScreenshot();

  // Swapping the context takes the textures, buffers and shaders with it. ForgetContext has to
  // follow once the new one is current, so that handles from the old context are not used again.
  // The icon must then be drawn anew, which the count of one picture confirms.
  SDL_Window* window = SDL_GL_GetCurrentWindow();
  SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
  ASSERT_TRUE(SDL_GL_CreateContext(window));
  gpu::ForgetContext();
  EXPECT_TRUE(Display::TakeScreenshot().pixels == before.pixels);
  EXPECT_EQ(Graphics::LastFrame().pictures, 1);
}

TEST_F(DrawingTest, EqualMeshesShareADrawCallAndThoseOutOfViewCostNone) {
  LookDown();
  RedCube({0, 1, 0});
  Display::TakeScreenshot();
  const FrameStats one = Graphics::LastFrame();
  RedCube({500, 1, 0});
  RedCube({2, 1, 0})->SetEnabled(false);
  // The first count came from a frame that drew its shadow maps. Dropping them here makes this
  // frame do the same work, so equal vertices mean that neither the distant cube nor the disabled
  // one was drawn.
  WorldView::ForgetShadowMaps();
  Display::TakeScreenshot();
  EXPECT_EQ(Graphics::LastFrame().vertices, one.vertices);

  Renderer* flashing = RedCube({0, 1, 3});
  // A dim tint leaves room above it, so the emission can raise the red by more than 30 before it
  // reaches 255. Neither the tint nor the cube's own material may cost it a separate draw call.
  flashing->SetTint({0.4f, 0, 0, 1});
  const int resting = SeenAt({0, 1.5f, 3}).r;
  flashing->OwnMaterial()->SetColour("_EmissionColor", {12, 12, 12, 1});
  WorldView::ForgetShadowMaps();
  EXPECT_GT(SeenAt({0, 1.5f, 3}).r, resting + 30);
  EXPECT_EQ(Graphics::LastFrame().drawCalls, one.drawCalls);
}

TEST_F(DrawingTest, OnlyTuftsInViewAreDrawn) {
  LookDown();
  Renderer* lawn = CreatePlane()->Get<Renderer>();
  lawn->SetMaterial(LoadNow<Material>("materials/lawn.mat"));
  lawn->Add<ShellGrass>()->tufts = 64;
  MakePaintable(lawn->Object());
  Texture& mask = *lawn->SharedMaterial()->Mask();
  // The second frame is the one counted, when the shadow maps are already there. What remains
  // after the 4 vertices of the plane is 6 for each tuft.
  const auto tufts = [] {
    for (int frame = 0; frame < 2; frame++) Display::DrawDry();
    return (Graphics::LastFrame().vertices - 4) / 6;
  };
  SceneObject* camera = Camera::Main()->Object();
  camera->SetPosition({0, 40, 0});
  EXPECT_EQ(tufts(), 64 * 64 / 2) << "from afar";
  // At this height a field of view of 30 degrees reaches 14 * tan(15°) = 3.75 to each side of the
  // centre. The plane, scaled from 10 to 7 units, reaches 3.5, so it fits into the square view
  // entirely.
  camera->SetPosition({0, 14, 0});
  Screen::SetSize(240, 240);
  Camera::Main()->fieldOfView = 30;
  lawn->Object()->SetLocalScale(Vec3(0.7f));
  EXPECT_EQ(tufts(), 64 * 64);
  // Mown ground keeps a quarter of its tufts: 4096 / 4 = 1024.
  mask.Fill({0, 0, 0, 1});
  EXPECT_EQ(tufts(), 64 * 64 / 4);
  // One unmown pixel brings back the full density of its tile. A tile of 64 tufts goes from 16
  // back to 64, which adds 48 and makes 1072.
  mask.SetPixel(70, 70, {0, 0, 0, 0});
  EXPECT_EQ(tufts(), 64 * 64 / 4 + 48) << "one tile has grown again";
  // The lawn now begins at 9 - 3.5 = 5.5, beyond the 3.75 that the camera sees.
  lawn->Object()->SetPosition({9, 0, 0});
  EXPECT_LT(tufts(), 64 * 64 / 8);
}

TEST_F(DrawingTest, AScaledTextureRepeatsAndAPictureFileComesBackUpright) {
  LookDown();
  Material& material = *CreatePlane()->Need<Renderer>()->OwnMaterial();
  // Row 0 is the bottom one: rows 0 to 7 are red and 8 to 15 blue. On the plane, which is 10 units
  // long, this makes the half with negative z red.
  auto stripes = std::make_shared<Texture>(1, 16, kRed);
  for (int y = 8; y < 16; y++) stripes->SetPixel(0, y, {0, 0, 1, 1});
  material.SetTexture("_MainTex", stripes);
  const auto redAt = [](float z) { return SeenAt({0, 0, z}).r > SeenAt({0, 0, z}).b; };
  EXPECT_TRUE(redAt(-1.2f) && !redAt(1.2f));

  const std::filesystem::path file = dataFolder / "shot.png";
  ASSERT_TRUE(Display::SaveScreenshot(file));
  std::ifstream bytes(file, std::ios::binary);
  const auto read = Texture::Decode(std::string(std::istreambuf_iterator<char>(bytes), {}));
  ASSERT_TRUE(read);
  // A decoded texture counts its rows from the bottom, as WorldToScreen does, so the point needs
  // no flipping here, unlike in SeenAt.
  const glm::ivec2 red = Camera::Main()->WorldToScreen({0, 0, -1.2f});
  EXPECT_GT(read->Pixel(red.x, red.y).r, read->Pixel(red.x, red.y).b);
  EXPECT_TRUE(Texture::Decode("P5 1080 6000 255\n" + std::string(1080 * 6000, ' ')))
      << "a tall picture must load";

  // The plane now shows the stripes twice. At z = -1.2 the texture coordinate is 0.38 * 2 = 0.76,
  // which is blue, and at z = 1.2 it is 0.62 * 2 = 1.24, which wraps round to 0.24 and is red
  // again.
  material.SetTextureScale("_MainTex", {1, 2});
  EXPECT_TRUE(redAt(-3.7f));
  EXPECT_FALSE(redAt(-1.2f));
  EXPECT_TRUE(redAt(1.2f));
  EXPECT_FALSE(redAt(3.7f));
}

TEST_F(DrawingTest, AFloorShowsItsOwnDirtUntilItIsWorked) {
  LookDown();
  Material& floor = *CreatePlane()->Need<Renderer>()->OwnMaterial();
  floor.shader = Shader::Surface;
  // The left half is transparent and the right half opaque, so the plane is clean at x = -4 and
  // dirty at x = 4.
  auto dirt = std::make_shared<Texture>(2, 1, Color{0, 0, 0, 0});
  dirt->SetPixel(1, 0, {0.5f, 0.5f, 0.5f, 1});
  floor.SetTexture("_Texture_2", dirt);
  const Vec3 clean{-4, 0, 0}, dirty{4, 0, 0};
  EXPECT_GT(SeenAt(clean).g, SeenAt(dirty).g + 60);
  const Color done = floor.GetColour("_After");
  // NaN survives even a multiplication by zero, so it would spoil the clean spot if the shader
  // merely blended this colour with a weight of nothing.
  floor.SetColour("_After", {NAN, NAN, NAN, 1});
  EXPECT_GT(SeenAt(clean).g, 100) << "a colour that doesn't show was used";
  floor.SetColour("_After", done);
  floor.SetColour("_DirtyColor", kRed);
  EXPECT_GT(SeenAt(dirty).r, SeenAt(dirty).g + 60);
  EXPECT_NEAR(SeenAt(clean).r, SeenAt(clean).g, 20);
  // This treats the whole floor as worked, so the dirt and its red tint have to be gone and both
  // spots look alike.
  floor.SetFloat("_CutAll", 0);
  EXPECT_NEAR(SeenAt(clean).g, SeenAt(dirty).g, 3);
}

// Of two surfaces at the same depth, the one that is drawn first stays visible.
TEST_F(DrawingTest, TheUppermostFloorIsDrawnFirst) {
  LookDown();
  MeshData data = PlaneMesh({4, 4})->Data();
  // Belongs to no triangle, but raises the top of the bounds, which decides the order of drawing.
  data.vertices.push_back({.position = kUp});
  const SharedMesh meshes[] = {std::make_shared<const Mesh>("one", data),
                               std::make_shared<const Mesh>("other", data)};
  // Both floors lie at height 0. Scaling y by 2 moves the top of the bounds from 1 to 2 without
  // moving the visible plane. The second round gives the other mesh that role, so neither the
  // order of creation nor that of the meshes can decide the result.
  for (const int upper : {0, 1}) {
    // The pairs are centred on -2.5 and 2.5 and are 4 wide, so the second pair doesn't cover the
    // first.
    const Vec3 at(5 * upper - 2.5f, 0, 0);
    for (const int i : {0, 1}) {
      Renderer* floor = CreatePlane()->Get<Renderer>();
      floor->SetMesh(meshes[i]);
      floor->Object()->SetLocalPlacement(at, Euler(0, 0, 0), {1, i == upper ? 2 : 1, 1});
      floor->OwnMaterial()->shader = Shader::Surface;
      floor->OwnMaterial()->SetColour("_Before", i == upper ? kRed : Color{0, 0, 1, 1});
    }
    EXPECT_GT(SeenAt(at).r, SeenAt(at).b + 100) << upper;
  }
}

TEST_F(DrawingTest, AnIconDoesNotUploadTheMeshesThatItShows) {
  LookDown();
  SceneObject* sofa = Spawn(R"({"model": "沙发/lv2", "merge": true, "active": false})");
  Spawn(R"({"canvas": "screen", "nodes": [
      {"picture": [{"model": "沙发/lv2", "merge": true}], "size": 500, "at": [540, 900]}]})");
  Frames(2);
  const Screenshot picture = Display::TakeScreenshot();
  EXPECT_EQ(Graphics::LastFrame().pictures, 1);
  EXPECT_GT(std::ranges::max(picture.pixels | std::views::take(picture.pixels.size() / 2)), 150);
  // The inactive sofa uses the same model as the icon, so its mesh would tell if drawing the icon
  // had uploaded or baked it.
  EXPECT_FALSE(sofa->Need<Renderer>()->GetMesh()->uploaded);
  EXPECT_FALSE(sofa->Need<Renderer>()->GetMesh()->IsBaked());
}

TEST_F(DrawingTest, AWorldCoveredByTheInterfaceIsNotDrawnInThatFrame) {
  LookDown();
  RedCube({0, 1, 0});
  Frames();
  // Covering lasts for the current frame. After the next Frames() the world is drawn again without
  // a further call.
  Graphics::CoverWorld();
  Display::DrawDry();
  EXPECT_EQ(Graphics::LastFrame().drawCalls, 0);
  Frames();
  Display::DrawDry();
  EXPECT_GT(Graphics::LastFrame().drawCalls, 0);
}

TEST_F(DrawingTest, ASlowMachineDrawsTheWorldSmallerBelowASharpInterface) {
  // The texture and target below need a context, and nothing has been drawn yet that would have
  // made one.
  ASSERT_TRUE(Display::EnsureContext());
  Screen::SetSize(720, 1280);
  LookDown();
  RedCube(kZero)->Object()->SetLocalPlacement({1, 1, -5}, Euler(0, 20, 0), {4, 1, 4});
  Spawn(R"({"canvas": "world", "at": [0, 2, 5], "nodes": [{"text": "割草", "size": 300}]})");
  Frames(2);
  const int width = Screen::Width(), row = 4 * width;  // `row` is in bytes
  const gpu::Texture picture(gpu::Format::Rgba8, Screen::Size());
  const gpu::Target window(picture, true);
  const auto film = [&] {
    window.Bind();
    Display::Draw();
    return window.ReadPixels();
  };
  // The average position in the lower half of the picture, weighted by red, so it can tell shifts
  // of less than a pixel. Red 100 at x = 10 and red 50 at x = 13 give (1000 + 650) / 150 = 11.
  const auto middleOfCube = [&](const std::vector<uint8_t>& pixels) {
    Vec3 sum(0);
    for (int i = 0; i < Screen::Height() / 2 * width; i++)
      sum += Vec3(i % width, i / width, 1) * float(pixels[4 * i]);
    return Vec2(sum) / sum.z;
  };
  // The rows here run from the bottom, so this keeps those from z = 3 upwards, with the text and
  // without the cube.
  const auto text = [&](const std::vector<uint8_t>& pixels) {
    return std::vector(pixels.begin() + int(Camera::Main()->WorldToScreen({0, 1, 3}).y) * row, pixels.end());
  };
  Graphics::CoverWorld();
  film();  // creates the glyphs
  // Ten seconds' worth of slow frames, more than enough to lower the resolution of a world that
  // isn't covered.
  for (int i = 0; i < 200; i++) Graphics::AdaptResolution(0.05f);
  Frames();
  const std::vector<uint8_t> sharp = film();
  EXPECT_EQ(Graphics::LastFrame().resolutionScale, 1)
      << "while the world is covered, slow frames must not lower its resolution";
  EXPECT_GT(std::ranges::count_if(text(sharp), [](uint8_t part) { return part > 0 && part < 255; }), 50);

  // `picture` is the time that one frame takes, `seconds` how long this goes on and `worldSize`
  // the scale expected at the end. The rows build on each other, so their order matters. Being
  // behind for 4.5 seconds changes nothing, and the quick spell after it starts the wait afresh.
  // The next 4.5 seconds and one more make 5.5 in a row, and the scale drops to 0.7. A further
  // step gives 0.7 * 0.7 = 0.49.
  constexpr struct {
    const char* what;
    float picture, seconds, worldSize;
    int displayRate = 60;
  } kTimes[] = {{"60 a second", 1 / 60.f, 20, 1},
                {"a display that takes 30", 1 / 30.f, 20, 1},
                {"one long hitch", 20, 20, 1},
                {"behind, but not for long", 0.05f, 4.5f, 1},
                {"quick again", 1 / 60.f, 5, 1},
                {"behind", 0.05f, 4.5f, 1},
                {"still behind", 0.05f, 1, 0.7f},
                {"quick, but not for long", 1 / 60.f, 14, 0.7f},
                {"a display that takes 30", 1 / 30.f, 20, 0.7f},
                {"quick for good", 1 / 60.f, 36, 1},
                {"busy for half a minute", 0.05f, 30, 0.49f},
                {"quick, as it had been before", 1 / 60.f, 20, 0.49f},
                {"a while later", 1 / 60.f, 80, 1},
                {"a display that takes 24", 1 / 24.f, 20, 1, 24},
                {"too slow for that one too", 1 / 12.f, 6, 0.7f, 24},
                {"no more", 1 / 24.f, 150, 1, 24}};
  for (const auto& [what, seconds, total, worldSize, displayRate] : kTimes) {
    SCOPED_TRACE(what);
    for (float played = 0; played < total; played += seconds) Graphics::AdaptResolution(seconds, displayRate);
    const std::vector<uint8_t> shown = film();
    EXPECT_EQ(Graphics::LastFrame().resolutionScale, worldSize);
    // The picture may be identical to the sharp one just at full scale. The text must be identical
    // at each scale, because it is drawn over the enlarged world at the window's own resolution.
    EXPECT_EQ(shown == sharp, worldSize == 1);
    EXPECT_TRUE(text(shown) == text(sharp));
    EXPECT_LT(Length(middleOfCube(shown) - middleOfCube(sharp)), 0.12f) << "pixels";
  }

  const auto play = [](float picture, float seconds) {
    for (float played = 0; played < seconds; played += picture) Graphics::AdaptResolution(picture);
    Display::DrawDry();
    return Graphics::LastFrame().resolutionScale;
  };
  play(1 / 60.f, 620);
  int changes = 0;
  // Acts as a machine that is slow at full resolution and quick below it, the case that invites
  // endless switching. The first 900 seconds are for learning and don't count. In the 900 after
  // them two changes are allowed, one up and one down.
  for (int second = 0; second < 1800; second++) {
    const float before = Graphics::LastFrame().resolutionScale;
    if (play(before == 1 ? 0.05f : 1 / 60.f, 1) != before && second > 900) ++changes;
  }
  EXPECT_LE(changes, 2) << "a machine that is only fast at low resolution keeps switching";

  EXPECT_EQ(play(0.05f, 30), 0.49f);
  Display::TakeScreenshot();
  EXPECT_EQ(Graphics::LastFrame().resolutionScale, 1) << "a screenshot must always be sharp";
  // The smallest scale depends on the window: 720 * 0.49 still leaves about 353 pixels across,
  // while 540 * 0.49 would leave about 265.
  Screen::SetSize(540, 960);
  EXPECT_EQ(play(0.05f, 30), 0.7f) << "in such a small window faces would be blots";
  play(1 / 30.f, 10);
  Screen::SetSize(720, 1280);
  EXPECT_EQ(play(1 / 30.f, 1), 0.7f) << "by now the machine keeps up";
}

TEST_F(DrawingTest, AChangedObjectDropsOutOfItsScenery) {
  LookDown();
  SceneObject* garden = SceneObject::Create("garden");
  garden->Add<Scenery>();
  Renderer *staying = RedCube({0, 1, 0}, garden), *moving = RedCube({0, 1, 2}, garden);
  Renderer *hidden = RedCube({0, 1, 4}, garden), *destroyed = RedCube({0, 1, -2}, garden);
  // A cube at height 1 has its top at 1.5, and this is the point that the camera sees.
  EXPECT_GT(SeenAt({0, 1.5f, 2}).r, 200);
  EXPECT_TRUE(moving->IsMerged());

  moving->Object()->SetPosition({2, 1, 2});
  hidden->Object()->SetActive(false);
  DestroyNow(destroyed->Object());
  // The background is black, so any red left at the three old places would come from a stale
  // merged mesh.
  for (const float z : {2.f, 4.f, -2.f}) EXPECT_EQ(SeenAt({0, 1.5f, z}).r, 0) << z;
  hidden->Object()->SetActive(true);
  for (const Vec3 at : {Vec3(0, 1.5f, 0), Vec3(2, 1.5f, 2), Vec3(0, 1.5f, 4)}) EXPECT_GT(SeenAt(at).r, 200);
  EXPECT_TRUE(staying->IsMerged());
}

TEST_F(DrawingTest, OverlaysDrawTheirLayersOnTopAndWallsCanBeSeenThrough) {
  LookDown();
  Renderer* roof = RedCube({0, 3, 0});
  Renderer* below = RedCube({0, 0, 0});
  below->SetTint({0, 0, 1, 1});
  EXPECT_LT(SeenAt(kZero).b, 50);
  roof->SetMaterial(LoadNow<Material>("materials/see_through.mat"));
  EXPECT_GT(SeenAt(kZero).b, 100);
  EXPECT_GT(SeenAt(kZero).r, 50);
  // The roof hides the lower cube again, so that the blue below can come from the overlay alone.
  roof->SetMaterial(nullptr);

  Camera* overlay = Copy(Camera::Main()->Object())->Get<Camera>();
  overlay->kind = CameraKind::Overlay;
  overlay->cullingMask = MaskOf({"UI"});
  Camera::Main()->stack.push_back(overlay);
  // The cube stays 3 units under the roof. The overlay draws its layer after the main camera is
  // done, so depth doesn't hide it.
  below->Object()->SetLayer(LayerNumber("UI"));
  EXPECT_GT(SeenAt(kZero).b, 200);
}

TEST_F(DrawingTest, ALawnShowsWhereItIsMownAndWhereItIsBare) {
  SetPathMask();
  LookDown();
  Renderer* lawn = CreatePlane()->Get<Renderer>();
  lawn->SetMaterial(LoadNow<Material>("materials/lawn.mat"));
  lawn->OwnMaterial()->SetTexture("_TerrainMask", LoadNow<Texture>("test/path_mask.png"));
  lawn->Add<ShellGrass>()->tufts = 64;
  MakePaintable(lawn->Object());
  // Mown grass is brighter in red than standing grass, and 140 separates the two.
  const auto isMown = [](Vec3 at) { return SeenAt(at).r > 140; };
  EXPECT_GT(SeenAt(kZero).r, SeenAt(kZero).g);
  EXPECT_FALSE(isMown({2, 0, 3}));

  PaintBrush* brush = lawn->Add<PaintBrush>();
  brush->blend = PaintBlend::Mow;
  brush->Hit({2, 0, 3});
  EXPECT_TRUE(isMown({2, 0, 3}));
  EXPECT_FALSE(isMown({-2, 0, 3}));
  lawn->OwnMaterial()->SetFloat("_CutAll", 0);
  EXPECT_TRUE(isMown({-2, 0, 3}));

  SceneObject* mark = Spawn(R"({"at": [2, 0, 3], "components": [{"type": "GroundMark"}]})");
  // From a height of 2 the mark's edge is large enough to tell apart two points that are 0.045
  // units from each other: one on the blue line and one just outside it.
  Camera::Main()->Object()->SetPosition({3, 2, 3});
  EXPECT_GT(SeenAt({3.015f, 0, 3}).b, 180) << "colour-blind players can't see gold alone on the lawn";
  EXPECT_LT(SeenAt({3.06f, 0, 3}).b, 120) << "the line is too thick";
  mark->Need<GroundMark>()->hem = false;
  EXPECT_LT(SeenAt({3.015f, 0, 3}).b, 120);
}

TEST_F(DrawingTest, EveryShippedMaterialDrawsSomething) {
  LookDown();
  Renderer* floor = CreatePlane()->Get<Renderer>();
  floor->Add<ShellGrass>()->tufts = 16;
  for (const char* name : {"water", "polish", "turf", "growing_lawn", "cement"}) {
    floor->SetMaterial(LoadNow<Material>(Concat("materials/", name, ".mat")));
    // The background is black, so a material that draws nothing would give a green of 0.
    EXPECT_GT(SeenAt(kZero).g, 40) << name;
  }
  floor->SetMaterial(nullptr);
  MakePaintable(floor->Object(), "_MainTex", kRed);
  EXPECT_LT(SeenAt(kZero).g, 60);
}

TEST_F(DrawingTest, AnIconOfAModelIsDrawnAtItsFirstUseOnATransparentGround) {
  static PerRun<std::shared_ptr<Texture>> icon;
  // Binding the picture within a frame is its first use, and this is what gets it drawn.
  // MakePicture alone doesn't, so the screenshot has to come before the pixels are read.
  AddDrawPass(DrawStage::Screen, [](const DrawView&) { (*icon)->Bind(0); });
  SetContent("models/test/brick.json", R"({"parts": [{"box": [2, 1, 1], "colour": "#E05030"}]})");
  SetContent("brick.prefab", R"({"model": "brick"})");
  for (const char* subject : {"brick", "brick.prefab"}) {
    icon = MakePicture({{"picture", subject}, {"size", 32}}, {});
    Display::TakeScreenshot();

    const std::vector<uint8_t> pixels = gpu::Target((*icon)->Upload()).ReadPixels();
    // Column 16 of row 16 in a picture 32 wide, with 4 bytes to a pixel. Byte 3 is the alpha of a
    // corner, which the brick must leave transparent.
    const uint8_t* middle = &pixels[(16 * 32 + 16) * 4];
    EXPECT_EQ(pixels[3], 0);
    EXPECT_EQ(middle[3], 255);
    EXPECT_GT(middle[0], middle[2] + 30);
  }
}

TEST_F(DrawingTest, ACamerasTextureKeepsItsLastFrame) {
  LookDown();
  Renderer* cube = RedCube({0, 15, 0});
  const auto texture = std::make_shared<Texture>(glm::ivec2(9), nullptr);
  Camera::Main()->targetTexture = texture;
  Display::TakeScreenshot();
  // With camera and cube both off, the second screenshot can't renew the texture, so red at its
  // centre must be left over from the first.
  Camera::Main()->SetEnabled(false);
  cube->SetEnabled(false);
  Display::TakeScreenshot();
  EXPECT_GT(gpu::Target(texture->Upload()).ReadPixels()[(4 * 9 + 4) * 4], 200);
}

TEST_F(DrawingTest, DebugShapesLieOverTheWorldForOneFrame) {
  LookDown();
  RedCube({0, 5, 0});
  DebugDraw::Box(kZero, kOne, DebugDraw::kBlue);
  DebugDraw::WireBox({0, 0, 4}, {3, 0.01f, 3}, DebugDraw::kGreen);
  DebugDraw::WireSphere({0, 0, -4}, 2, DebugDraw::kGreen);
  EXPECT_EQ(SeenAt(kZero), glm::ivec3(0, 0, 255));
  // The box is 3 wide, so its edge runs at 1.5, next to 1.47. The other point is 1.41 from the
  // sphere's centre in both x and z, a distance of about 2, which is the radius.
  for (const Vec3 onLine : {Vec3(1.47f, 0, 4), Vec3(1.41f, 0, -2.59f)}) EXPECT_GT(SeenAt(onLine).g, 100);
  for (const Vec3 inside : {Vec3(0, 0, 4), Vec3(0.8f, 0, -3.2f)}) EXPECT_EQ(SeenAt(inside).g, 0);
  Frames();
  EXPECT_GT(SeenAt(kZero).r, 100);
}

}  // namespace
}  // namespace engine

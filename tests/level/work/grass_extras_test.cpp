/*
 * Tests the grass effects twice: in their own demo scene, and as handlers added to a running
 * level. In the demo, keys and taps drive a field of single blades, a lawn drawn in shells and a
 * cash pile, and the results are read from the components, the frame statistics and the pixels. In
 * the level, the handlers need the player, the gold manager and a loaded day, so those tests wait
 * for the greeting and for the grass component before they act.
 */
#include <fstream>

#include "engine/graphics/blades.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/material.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/shell_grass.h"
#include "engine/graphics/texture.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "framework/tessel/event_system.h"
#include "level/gold_manager.h"
#include "level/work/grass/extras/grass.h"
#include "level/work/grass/extras/grass_handlers.h"
#include "support/day_test.h"
#include "support/scene_test.h"

namespace {

class GrassDemo : public SceneTest {
 protected:
  GrassDemo() {
    OpenScene("GrassDemo");
    Frames(2);
  }
};

TEST_F(GrassDemo, TheDogLeavesALaneAndCashPilesUpInLayers) {
  Grass& field = *Named("field")->Need<Grass>();
  // The result is an optional that stays empty until something was cut, which is why value() is
  // called only after the walk.
  EXPECT_FALSE(field.CheckNewCutPos());
  HitKey("up", 3.5f);
  const std::vector<Vec3> cut = field.CheckNewCutPos().value();
  EXPECT_GT(cut.size(), 300u);
  for (const Vec3 root : cut) ASSERT_LE(std::abs(root.x), 0.55f);
  // As many blades are down as places were reported, so no cut is lost or reported twice.
  EXPECT_EQ(std::ranges::count(field.Need<engine::Blades>()->All(), 0, &engine::Blades::Blade::stands),
            std::ssize(cut));

  ASSERT_TRUE(TapOn("Cash") && TapOn("Cash"));
  RunFor(0.5f);
  const SceneObject* pile = Named("castContainerTs");
  ASSERT_EQ(pile->ChildCount(), 14);
  // Two taps make 14 notes, seven each, so index 7 is the first note of the second tap and must
  // lie in a raised layer.
  EXPECT_THAT(pile->NeedChild(7)->Position(), IsAround(Vec3(1, 0.3f, -2.6f), 0.01f));
  KeepPicture("GrassDemo");
}

TEST_F(GrassDemo, BladesAreDrawnUntilTheyAreCut) {
  engine::Blades& blades = *Named("field")->Need<engine::Blades>();
  const auto drawn = [&](bool isOn) {
    blades.SetEnabled(isOn);
    for (int frame = 0; frame < 2; frame++) engine::Display::DrawDry();
    return engine::Graphics::LastFrame();
  };
  const engine::FrameStats without = drawn(false), with = drawn(true);
  // The whole field costs a single draw call, with seven vertices for each of its 4096 blades,
  // 28672 in all.
  EXPECT_EQ(with.drawCalls - without.drawCalls, 1);
  EXPECT_EQ(with.vertices - without.vertices, 7 * 4096);

  // A colour that the meadow doesn't have, so that the pixels of grass can be counted.
  blades.material = std::make_shared<engine::Material>();
  for (const char* name : {"_GrassRoot", "_GrassTip"}) blades.material->SetColour(name, {1, 0, 1, 1});
  const auto seen = [] {
    const engine::Screenshot picture = engine::Display::TakeScreenshot();
    int count = 0;
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
      const int green = picture.pixels[i + 1];
      // The pixels are four bytes each. Magenta has red and blue far above green, and the margin
      // of 60 tolerates shading.
      if (picture.pixels[i] > green + 60 && picture.pixels[i + 2] > green + 60) ++count;
    }
    return count;
  };
  const int standing = seen();
  EXPECT_GT(standing, 5000);
  // Cuts every second blade. The pixels needn't halve, because blades overlap: of 10000 standing
  // pixels, anything between 3000 and 8500 may be left.
  for (size_t blade = 0; blade < blades.All().size(); blade += 2) blades.Cut(blade);
  const int left = seen();
  EXPECT_LT(left, standing * 0.85);
  EXPECT_GT(left, standing * 0.3);
}

// The frame time alone sets the number of shells here: two seconds at 60 frames a second bring it
// down to 10, half a second at 120 brings it up to 16.
TEST_F(GrassDemo, SlowFramesThinTheLawnAndFastOnesBringItBack) {
  const engine::ShellGrass& lawn = *Named("BallPlatform")->Need<engine::ShellGrass>();
  Frames(120, 1 / 60.f);
  EXPECT_EQ(lawn.shellCount, 10);
  Frames(60, 1 / 120.f);
  EXPECT_EQ(lawn.shellCount, 16);
}

TEST_F(GrassDemo, SpaceSavesTheCaptureWithoutPixelsThatHaveLittleRed) {
  engine::Screen::SetSize(54, 96);
  HitKey("space");
  std::ifstream file(dataFolder / "ShaderResult.png", std::ios::binary);
  const auto picture = engine::Texture::Decode(std::string(std::istreambuf_iterator<char>(file), {}));
  ASSERT_TRUE(picture);
  const auto clear = std::ranges::count(picture->Texels(), engine::Texel{});
  // The saved picture has 54 by 96, or 5184, pixels. Some must have been cleared, but fewer than
  // 2592, and the logged count has to match the file exactly.
  EXPECT_GT(clear, 0);
  EXPECT_LT(clear, 54 * 96 / 2);
  EXPECT_TRUE(Logged(Concat("count:", clear)));
  EXPECT_FALSE(Named("CameraForTexture")->IsActive());
}

class GrassHandlers : public DayTest {};

TEST_F(GrassHandlers, TheyActInALevelThatCarriesThem) {
  ASSERT_TRUE(OpenDay(4));
  LetHimWork();
  SceneObject* host = SceneObject::Create("handlers");
  const auto* sower = host->Add<CutGrassHandler_CS>();
  host->Add<CutGrassHandler_AutoCutLeftGrass>();
  // The grass component isn't there right after Add, so its fields can be read only after this
  // wait.
  ASSERT_TRUE(RunUntil([&] { return sower->_com_grass != nullptr; }));
  EXPECT_EQ(sower->_com_grass->offset, Ref(engine::FindInScene("BallPlatform"))->Position());
  EXPECT_EQ(sower->_com_grass->eraser.Get(), Player().Object());

  const auto effect = [] { return engine::FindInScene("割草粒子_自动切除桩位附近") != nullptr; };
  EventSystem::goEvent("AutoCutLeftGrass_SetClearPoint", {Vec3(1, 0, 2)});
  ASSERT_TRUE(WorkUntil(effect)) << Where();
  EXPECT_GE(Step().progress, 0.05f);

  SceneObject* pile = Spawn(R"({"nodes": [{"name": "note"}, {"name": "note"}, {"name": "note"}]})");
  const int delivered = GoldManager::instance->currAmount;
  const Ref<Component> collector = host->Add<SrcOnObj_FlyCashToRole>()->SetCashContainer(pile);
  RunFor(0.6f);
  EXPECT_EQ(GoldManager::instance->currAmount, delivered + 3);
  // The collector removes itself when the last note has been paid in, which turns this Ref null.
  EXPECT_FALSE(collector || engine::FindInScene("note"));
}

TEST_F(GrassHandlers, TheDemosButtonsSetThemOffUntilItsLevelEnds) {
  const auto tapButton = [&](int index) {
    Finger::LetGo();
    // The three buttons share the width equally, so their centres lie at 1/6, 1/2 and 5/6 of it.
    Tap(Vec2(engine::Screen::Size()) * Vec2((index + 0.5f) / 3, 0.805f));
    Frames(3);
  };
  OpenScene("LawnEffectsDemo");
  ASSERT_TRUE(RunUntil([] { return engine::FindInScene("handlers") != nullptr; }, kMaxLoadSeconds));
  ASSERT_TRUE(HearGreeting());
  Walk("a", 0.8f);
  RunFor(2);

  tapButton(1);
  const Ref<CutGrassHandler_CS> sower = Ref(engine::FindInScene("sower"))->Need<CutGrassHandler_CS>();
  ASSERT_TRUE(RunUntil([&] { return sower->_com_grass != nullptr; }, kMaxLoadSeconds));
  RunFor(0.5f);
  KeepPicture("LawnEffectsDemo_blades");

  // Read before the tap, as each of its nine notes adds one to the amount on arrival.
  const int delivered = GoldManager::instance->currAmount;
  tapButton(0);
  RunFor(0.5f);
  EXPECT_EQ(Ref(engine::FindInScene("castContainerTs"))->ChildCount(), 9);
  KeepPicture("LawnEffectsDemo_cash");
  RunFor(1.5f);
  EXPECT_EQ(GoldManager::instance->currAmount, delivered + 9);
  EXPECT_FALSE(engine::FindInScene("castContainerTs"));

  const Ref<StickBot> stick = TakeTheStick();
  ASSERT_TRUE(WorkUntil([] { return Step().progress >= 0.05f; })) << Where();
  // The bot has to go first: while it works, cutting would keep the effect alive, and the button
  // couldn't be shown to start it.
  Destroy(stick);
  Frames(2);
  EXPECT_FALSE(engine::FindInScene("割草粒子_自动切除桩位附近"));
  tapButton(2);
  EXPECT_TRUE(engine::FindInScene("割草粒子_自动切除桩位附近"));
  RunFor(0.15f);
  KeepPicture("LawnEffectsDemo_clippings");

  tapButton(0);  // the level ends while there is cash on the ground
  OpenScene("AddressableTest");
  Frames(3);
  EXPECT_FALSE(engine::FindAnywhere("demo"));
}

}  // namespace

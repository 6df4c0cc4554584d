/*
 * Draws views and checks the resulting pixels, because many mistakes in clipping, order or
 * sampling show nowhere else. Look() runs a frame and stores a screenshot, and Seen() reads that
 * stored picture, so a change must be followed by Look() before it can be checked. Positions are
 * given in the 1080 x 1920 units of view files and divided by kShrink to find a pixel.
 */
#include "engine/assets/content.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/texture.h"
#include "engine/host/display.h"
#include "engine/interface/glyphs.h"
#include "engine/interface/interface_test.h"
#include "engine/interface/painter.h"
#include "engine/scene/scenes.h"

using namespace engine;

namespace {

constexpr int kShrink = 4;  // the screen is smaller by this factor, so that it is drawn faster

class InterfacePictureTest : public InterfaceTest {
 protected:
  InterfacePictureTest() {
    Screen::SetSize(1080 / kShrink, 1920 / kShrink);
    // On a black background, a place where nothing is drawn reads as "".
    Spawn(
        R"({"tag": "MainCamera", "at": [0, 0, -10], "components": [{"type": "Camera", "background": "#000000"}]})");
  }

  void Look() {
    Frames();
    picture = Display::TakeScreenshot();
    ASSERT_FALSE(picture.pixels.empty());
  }
  // Returns the colour at a point, which is in the coordinates of view files. "rg" is yellow, "" is black.
  std::string Seen(int x, int y) const {
    // Four bytes per pixel, with rows from the top. Dividing before multiplying matters: y must
    // become a whole row first. Seen(540, 960) reads row 240, column 135 of a picture 270 wide.
    const uint8_t* pixel = &picture.pixels[(y / kShrink * picture.width + x / kShrink) * 4];
    return Concat(pixel[0] > 128 ? "r" : "", pixel[1] > 128 ? "g" : "", pixel[2] > 128 ? "b" : "");
  }

  Screenshot picture;
};

TEST_F(InterfacePictureTest, FillsClipsTexturesAndWorldCanvasesLandWhereTheyShould) {
  // Measures the draw calls of the empty scene, to which the views may add two.
  Look();
  const int callsWithout = Graphics::LastFrame().drawCalls;
  Open(R"({"box": [800, 100], "at": [540, 200], "colour": "#FF0000", "progress": 0.5},
          {"name": "pie", "box": [200, 200], "at": [200, 500], "colour": "#00FF00", "progress": 0.25},
          {"clip": [100, 100], "at": [600, 500], "nodes": [{"box": [400, 400], "colour": "#0000FF"}]},
          {"name": "photo", "box": [200, 200], "at": [900, 500]},
          {"alpha": 0.3, "nodes": [{"box": [100, 100], "at": [200, 1500]}]},
          {"box": [100, 100], "at": [590, 960], "colour": "#FF00FF"})");
  // Twenty canvases in the world must still share a single draw call.
  for (int i = 0; i < 20; i++)
    Spawn(R"({"canvas": "world", "turn": [60, 20, 0], "box": [200, 200], "colour": "#FFFF00"})");
  At<Image>("pie")->SetFillMode(Image::FillMode::Circle);
  auto texture = std::make_shared<Texture>(1, 2, Color{1, 0, 0});
  // Row 1 of a texture is its upper one, so the photo is cyan above and red below.
  texture->SetPixel(0, 1, {0, 1, 1});
  At<Image>("photo")->SetSprite(Sprite::Create(texture, {}));
  Look();

  // The bar spans 140 to 940 and is half full, so it ends at 540. The quarter pie fills its upper
  // right, and the clip cuts blue off at 650. White at alpha 0.3 gives about 77, which is below
  // the 128 that Seen() asks for.
  const struct {
    int x, y;
    const char* colour;
  } places[] = {{520, 200, "r"},  {560, 200, ""}, {250, 450, "g"},  {250, 550, ""},  {150, 450, ""},
                {640, 540, "b"},  {670, 500, ""}, {900, 420, "gb"}, {900, 580, "r"}, {200, 1500, ""},
                {450, 870, "rg"}, {420, 960, ""}, {590, 960, "rb"}};
  for (const auto& [x, y, colour] : places) EXPECT_EQ(Seen(x, y), colour) << x << ", " << y;
  EXPECT_EQ(Graphics::LastFrame().drawCalls, callsWithout + 2) << "one for the world, one for the screen";

  DestroyNow(view);
  // The clip's edge at 540 - 51 = 489 falls inside a pixel, which it covers partly. White lies
  // over blue, so a pixel with more blue than red shows the lower box through the upper one.
  Open(R"({"clip": [102, 102], "nodes": [{"box": [200, 200], "colour": "#0000FF"}, {"box": [200, 200]}]},
          {"name": "photo", "box": [64, 64], "at": [272, 1600]})");
  Look();
  for (size_t red = 0; red < picture.pixels.size(); red += 4)
    ASSERT_GE(picture.pixels[red], picture.pixels[red + 2]) << "covered things show at its edge";

  // The 64 columns are drawn 16 pixels wide, so one pixel covers four columns, two of them red.
  // Their average is about 128, whereas a single sample would give 0 or 255.
  auto stripes = std::make_shared<Texture>(64, 1, Color{0, 0, 0});
  for (int x = 0; x < 64; x++) stripes->SetPixel(x, 0, {x % 4 == 1 || x % 4 == 2 ? 1.f : 0.f, 0, 0});
  At<Image>("photo")->SetSprite(Sprite::Create(stripes, {}));
  Look();
  const uint8_t* pixel = &picture.pixels[(1600 / kShrink * picture.width + 272 / kShrink) * 4];
  EXPECT_NEAR(pixel[0], 128, 30) << "it samples only every other stripe";

  const std::string shader = ReadContent("shaders/interface.frag").value();
  int reads = 0;
  for (size_t at = 0; (at = shader.find("textureLod(", at)) != std::string::npos; ++at) ++reads;
  EXPECT_EQ(reads, 5) << "one per texture: without a graphics chip, every pixel executes all of them";
  // If "vInClip" were gone, rfind would return the largest number and the check would fail too.
  EXPECT_LT(shader.rfind("vInClip"), shader.rfind("Textured("))
      << "calculated after a texture is read, it halves the number of threads on a phone";
}

TEST_F(InterfacePictureTest, APressedButtonShrinksAndItsFaceSinksIntoTheLip) {
  Open(R"({"use": "button", "text": "", "scale": 4, "colours": {"buttonLip": "#0000FF"}, "click": true})");
  Look();
  EXPECT_EQ(Seen(540 + 490, 960), "rg");
  EXPECT_EQ(Seen(540, 960 + 196), "b");
  Press(PixelOf("button"));
  // The button needs a moment to sink before it is looked at.
  RunFor(0.1f);
  Look();
  // The pressed button has become narrower, so its old side is empty. The face now covers the
  // place where the lip was, and the lip shows further down.
  EXPECT_EQ(Seen(540 + 490, 960), "");
  EXPECT_EQ(Seen(540, 960 + 196), "rg");
  EXPECT_EQ(Seen(540, 960 + 209), "b");

  Button& button = *At<Button>("button");
  button.SetTransition(Button::Transition::ColorTint);
  const auto red = [&] { return picture.pixels[(960 / kShrink * picture.width + 540 / kShrink) * 4]; };
  // The lambda reads the picture that Look() took last, so this is the button before it is
  // disabled.
  const int live = red();
  button.SetInteractable(false);
  Look();
  EXPECT_LT(red(), live - 50) << "a disabled button looks live";
}

TEST_F(InterfacePictureTest, ABubbleStaysOnTheScreenUntilItsTailLeavesIt) {
  SceneObject* sign = Spawn(R"({"canvas": "world", "nodes": [
    {"name": "box", "use": "bubble", "at": [0, -120], "text": "", "click": true, "components": [{"type": "KeepOnScreen"}]}]})");
  const auto pointAt = [&](float x, float y) {
    // The camera is at depth -10, so a distance of 10 puts the sign at depth 0. The result is
    // scaled back to the units of view files.
    sign->SetPosition(Camera::Main()->ScreenToWorld({Design(x, y) / float(kShrink), 10}));
    Look();
    return ScreenPositionOf(sign->Child(0)).value() * float(kShrink);
  };
  EXPECT_THAT(pointAt(540, 960), IsNear(540, 1080));

  // The box is 560 wide and keeps 24 from the edge, so its centre stops at 776 while its tail
  // still points at 900.
  EXPECT_THAT(pointAt(900, 960), IsNear(1080 - 24 - 280, 1080));
  EXPECT_EQ(Seen(520, 840), "rgb");
  EXPECT_EQ(Seen(1070, 840), "");
  EXPECT_EQ(Seen(900, 950), "rgb") << "the tail";
  EXPECT_EQ(Seen(776, 950), "");
  // Touches must find the box where it is drawn, not where its file puts it.
  EXPECT_EQ(FindHandler(FrontHitAt(Design(520, 840) / float(kShrink)), PointerEventKind::Click),
            sign->Child(0));
  // While nothing moves, frames must neither allocate memory nor paint the canvas again.
  const int painting = sign->Need<Canvas>()->Content().revision;
  EXPECT_EQ(CountAllocations([&] { Frames(); }), 0);
  Look();
  EXPECT_EQ(sign->Need<Canvas>()->Content().revision, painting);

  EXPECT_THAT(pointAt(100, 100), IsNear(24 + 280, 1920 - 24 - 92));
  // Once the target is off the screen, the box goes with it: it stands at 304 for a target at 0
  // and at 304 - 700 for one at -700.
  EXPECT_THAT(pointAt(-700, 960), IsNear(24 + 280 - 700, 1080));
  Screen::SetInsets({.top = 120 / kShrink});
  EXPECT_THAT(pointAt(540, 100), IsNear(540, 1920 - 120 - 24 - 92)) << "the notch hides a part of it";
}

TEST_F(InterfacePictureTest, AModelIsDrawnBetweenTheViews) {
  // The model's side is 3 x 100 = 300, so it reaches 150 from the centre. The samples at 200, 100
  // and 0 therefore meet the view behind, the model and the view in front.
  Open(R"({"box": [600, 600], "colour": "#0000FF"},
          {"layer": "UI", "scale": 100, "parts": [{"box": [3, 3, 3], "colour": "#FF0000"}]},
          {"box": [100, 100], "colour": "#00FF00"})");
  Look();
  EXPECT_EQ(Seen(540 + 200, 960), "b");
  EXPECT_EQ(Seen(540 + 100, 960), "r");
  EXPECT_EQ(Seen(540, 960), "g");
}

TEST_F(InterfacePictureTest, TextSurvivesAnAtlasThatStartsOver) {
  Open(R"({"text": "一", "size": 800, "colour": "white"})");
  Look();
  const Screenshot before = picture;
  EXPECT_NE(std::ranges::count(before.pixels, 255), before.width * before.height)
      << "the letter must show: white sets more than the alpha bytes to 255";
  Glyphs& glyphs = Glyphs::Current();
  // Asks for ever new letters until the atlas is full and starts over, which raises its generation
  // from 0. The letter on the screen must then be placed anew.
  for (char32_t letter = U'龍'; glyphs.Generation() == 0; letter--) glyphs.Get(letter);
  Look();
  // The letter may now lie elsewhere in the atlas, so small differences in its edges are allowed.
  EXPECT_TRUE(
      std::ranges::equal(picture.pixels, before.pixels, [](int a, int b) { return std::abs(a - b) <= 4; }));
}

TEST_F(InterfacePictureTest, NewLettersAppearWithoutDelayingAFrame) {
  Open(R"({"text": "一", "size": 800, "colour": "white"})");
  Frames();
  // The texture and the target below need a graphics context.
  ASSERT_TRUE(Display::EnsureContext());
  const gpu::Texture texture(gpu::Format::Rgba8, Screen::Size());
  const gpu::Target target(texture, true);
  const auto shows = [&] {
    target.Bind();
    // The loop draws without running game frames, so the letters have to turn up through drawing
    // alone.
    Display::Draw(DrawMode::Live);
    const std::vector<uint8_t> pixels = target.ReadPixels();
    return std::ranges::count(pixels, 255) > std::ssize(pixels) / 4;  // alpha is 255 in every pixel
  };
  constexpr int kPatience = 2000;  // frames; on an idle machine the first or second shows the letters
  int pictures = 0;
  while (pictures < kPatience && !shows()) pictures++;
  EXPECT_LT(pictures, kPatience);
}

TEST_F(InterfacePictureTest, TheShowcasesAnswerATap) {
  for (const auto& [scene, control] : {std::pair{"Look_Level", "recover"}, {"Look_Room", "play"}}) {
    OpenScene(scene);
    Frames();
    // Makes the scene's own interface the view that At() and TapOn() search.
    view = FindInScene("interface")->Child(0);
    const float fill = At<Image>("bar/value")->Fill();
    ASSERT_TRUE(TapOn(control));
    EXPECT_EQ(At<Text>("money/text")->GetText(), "1.3k");
    EXPECT_GT(At<Image>("bar/value")->Fill(), fill);
  }
}

}  // namespace

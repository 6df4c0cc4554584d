/*
 * Runs a debug panel inside a small game, taps and types on it, and checks what the rest of the
 * game still receives. Cheats redraws its controls in OnDebugGui and records clicks and text in
 * its fields, which the tests read after the frames have run. Screen::SetSize comes before
 * Frames(2) in the constructor, so the first layout already uses 200 by 400.
 */
#include "engine/debug/debug_gui.h"

#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/interface/pointer.h"
#include "support/game_test.h"

namespace {

using engine::DebugGui;
using engine::Input;

struct Cheats : Component {
  void OnDebugGui() override {
    DebugGui::SetFontSize(30);
    if (DebugGui::Button({0, 0, 200, 50}, Concat("金币 ", Time::FrameCount()))) ++clicks;
    DebugGui::TextField({0, 100, 200, 50}, giftId);
    DebugGui::Panel({0, 200, 50, 50}, {0, 0, 1, 1});
    DebugGui::Label({0, 200, 50, 50}, sign);
  }

  int clicks = 0;
  std::string giftId;
  std::string sign;
};

class DebugGuiTest : public GameTestBase {
 protected:
  DebugGuiTest() {
    engine::Screen::SetSize(200, 400);
    Frames(2);
  }

  Ref<Cheats> cheats = SceneObject::Create("cheats")->Add<Cheats>();
};

TEST_F(DebugGuiTest, AButtonTakesItsTapAwayFromTheInterface) {
  const SceneObject* view = Spawn(R"({"canvas": "screen", "nodes": [
      {"name": "below", "use": "button", "at": [540, 100], "click": true},
      {"name": "free", "use": "button", "at": [540, 1700], "click": true}]})");
  EXPECT_FALSE(engine::TapPointOf(view->Child(0)));
  EXPECT_TRUE(engine::TapPointOf(view->Child(1)));

  // Touches count y from the bottom and the panel counts it from the top: 400 - 375 = 25 lies
  // within the button's 0 to 50.
  Press({100, 375});
  EXPECT_TRUE(Input::Touches().empty());
  Release();
  EXPECT_EQ(cheats->clicks, 1);

  // A touch that begins beside the button (400 - 20 = 380 from the top) stays with the game, so
  // dragging it onto the button and letting go there adds no click.
  Press({100, 20});
  EXPECT_EQ(Input::Touches().size(), 1);
  DragTo({100, 375});
  Release();
  EXPECT_EQ(Input::Touches().size(), 1);
  EXPECT_EQ(cheats->clicks, 1);

  cheats->SetEnabled(false);
  Frames();
  Press({100, 375});
  EXPECT_EQ(Input::Touches().size(), 1);
}

TEST_F(DebugGuiTest, TypingGoesIntoTheFieldAndNotIntoTheStick) {
  Tap({100, 275});
  Input::FeedText("礼w2");
  HoldKey("w");
  Frames();
  // Backspace removes the "2" as one whole character, and the held "w" must not push the stick
  // while the field has the focus.
  HoldKey("backspace");
  Frames();
  EXPECT_EQ(cheats->giftId, "礼w");
  EXPECT_EQ(Input::Stick(), Vec2(0));
}

TEST_F(DebugGuiTest, ChineseIsDrawnWithItsOwnGlyphs) {
  const auto whitePixelsOf = [&](std::string sign) {
    cheats->sign = sign;
    Frames(2);
    const engine::Screenshot picture = engine::Display::TakeScreenshot();
    int white = 0;
    // Rows run from the top here, so 200 to 249 are those of the label.
    for (int y = 200; y < 250 && y < picture.height; ++y) {
      for (int x = 0; x < 50; ++x) {
        if (picture.pixels[(y * picture.width + x) * 4] > 128) ++white;
      }
    }
    return white;
  };
  EXPECT_EQ(whitePixelsOf(""), 0);
  const int oneStroke = whitePixelsOf("一");
  EXPECT_GT(oneStroke, 20);
  EXPECT_GT(whitePixelsOf("圆"), 3 * oneStroke);
}

}  // namespace

/*
 * Drives text fields, sliders and dropdowns with the taps, keys and text a player would produce,
 * then checks their values and looks. Text and keys reach a field only after a tap has started its
 * editing, and until editing ends the held direction keys steer nothing.
 */
#include "engine/input/input.h"
#include "engine/input/text_input.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/interface_test.h"
#include "engine/interface/slider.h"
#include "engine/interface/text_field.h"

namespace {

using engine::Input;

class ControlsTest : public InterfaceTest {
 protected:
  void Write(std::string_view text) {
    Input::FeedText(text);
    Frames();
  }
  // A key held for longer than one frame repeats, which a test uses to empty a whole field with
  // one strike.
  void Strike(std::string_view key, float heldSeconds = kFrame) {
    HoldKey(key);
    RunFor(heldSeconds);
    ReleaseKey(key);
    Frames();
  }
};

TEST_F(ControlsTest, AFieldIsEditedByLettersNotBytes) {
  Open(
      R"({"name": "field", "at": [540, 300], "size": [600, 80], "components": [{"type": "TextField", "mostLetters": 8}]})");
  auto* field = At<engine::TextField>("field");
  Write("unheard");
  ASSERT_TRUE(TapOn("field"));
  // The line break is dropped. Two steps left put the caret behind the emoji, and one backspace
  // removes all four of its bytes.
  Write("你好\r\n😀世界");
  Strike("left");
  Strike("left");
  Strike("backspace");
  Write("，");
  EXPECT_EQ(field->GetText(), "你好，世界");

  // The field begins at 540 - 300 = 240, so this tap puts the caret behind the first letter.
  // Delete leaves four letters, and the limit of 8 then admits "1234".
  Tap(Design(240 + 46, 300));
  Strike("delete");
  Write("123456789");
  EXPECT_EQ(field->GetText(), "你1234，世界");

  *engine::TextInput::composing = "ni";
  Strike("backspace");
  EXPECT_EQ(field->GetText(), "你1234，世界") << "that key belonged to the input method";
  engine::TextInput::composing->clear();
  Frames();
  Strike("end");
  Strike("backspace", 1);
  EXPECT_EQ(field->GetText(), "");
}

TEST_F(ControlsTest, KeysSteerOnlyWhileNoFieldIsEdited) {
  Open(R"({"name": "line", "at": [540, 300], "size": [600, 80], "components": [{"type": "TextField"}]},
          {"name": "page", "at": [540, 800], "size": [600, 300], "components": [{"type": "TextField", "wraps": true}]})");
  HoldKey("w");
  // Hiding the view comes last, because its fields can't be tapped afterwards.
  const std::function<void()> endings[] = {[&] { Strike("return"); }, [&] { Strike("escape"); },
                                           [&] { Tap({10, 10}); }, [&] { view->SetActive(false); }};
  for (const auto& end : endings) {
    ASSERT_TRUE(TapOn("page"));
    // Return breaks the line in a wrapping field but ends editing in a plain one, so four rounds
    // leave four line breaks.
    Strike("return");
    ASSERT_TRUE(TapOn("line"));
    EXPECT_EQ(Input::Axes(), Vec2(0));
    end();
    EXPECT_EQ(Input::Axes(), Vec2(0, 1));
  }
  EXPECT_EQ(At<engine::TextField>("page")->GetText(), "\n\n\n\n");
}

TEST_F(ControlsTest, ASliderFollowsTheFingerToItsEnds) {
  Open(R"({"name": "slider", "box": [400, 40], "at": [500, 300], "nodes": [{"name": "knob", "use": "dot"}],
           "components": [{"type": "Slider", "fill": "slider", "handle": "slider/knob"}]})");
  // The slider reaches from 300 to 700, so 400 is a quarter of the way.
  Press(Design(400, 300));
  EXPECT_NEAR(At<engine::Image>("slider")->Fill(), 0.25f, 1e-4f);
  DragTo(Design(900, 500));
  Release();
  EXPECT_EQ(At<engine::Slider>("slider")->Value(), 1);
  EXPECT_THAT(PixelOf("slider/knob"), IsNear(700, 1620));
}

TEST_F(ControlsTest, ADropdownsListLiesAboveAllAndClosesOnAnyTap) {
  Open(
      R"({"name": "choice", "like": "builtin/Sdk/Dropdown.prefab", "at": [540, 300], "components": [{"type": "Dropdown", "options": ["甲", "乙"]}]},
          {"name": "below", "use": "button", "at": [540, 560], "click": true})");
  auto* choice = At<engine::Dropdown>("choice");
  ASSERT_TRUE(TapOn("choice"));
  EXPECT_FALSE(TapOn("below"));
  ASSERT_TRUE(TapOn("乙") && TapOn("choice"));
  // A tap elsewhere closes the list and keeps the choice.
  Tap({10, 10});
  EXPECT_TRUE(TapOn("below"));
  EXPECT_EQ(choice->label->GetText(), "乙");

  // Minus one means no choice and empties the label, while an index past the end becomes the last
  // one.
  choice->SetValue(-1);
  EXPECT_EQ(choice->label->GetText(), "");
  choice->SetValue(9);
  EXPECT_EQ(choice->Value(), 1);
}

}  // namespace

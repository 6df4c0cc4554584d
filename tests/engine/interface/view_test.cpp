/*
 * Tests how JSON nodes become a canvas that is laid out and painted. Most tests pass nodes to
 * Open(), find the results in view by path with At() and PixelOf(), and compare them with numbers
 * worked out for a design of 1080 x 1920. Node positions count down from the top while pixels
 * count up from the bottom, so an expected height is often 1920 minus the node's y. Tests replace
 * content files through SetContent(), and those that expect mistakes collect them with
 * TakeErrors().
 */
#include <nlohmann/json.hpp>

#include "engine/assets/content.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/texture.h"
#include "engine/interface/canvas_walk.h"
#include "engine/interface/interface_test.h"
#include "engine/interface/kit.h"

using namespace engine;

namespace {

using ViewTest = InterfaceTest;

// Puts one more entry into the kit, in front of "pill". The widget must be a complete name and
// value without a trailing comma, which is added here. The kit must contain "pill", because
// inserting at npos throws.
void AddToKit(std::string_view widget) {
  std::string kit = ReadContent("interface/kit.json").value();
  kit.insert(kit.find(R"("pill")"), Concat(widget, ","));
  SetContent("interface/kit.json", kit);
}

TEST_F(ViewTest, ElementsKeepToTheirEdgesOnEveryScreenAlsoWhenItChanges) {
  const char* nodes = R"({"name": "shade", "box": [1080, 1920], "stretch": "xy"},
      {"name": "gold", "use": "money", "at": [888, 118], "anchor": "top right"},
      {"name": "group", "nodes": [{"name": "go", "use": "button", "at": [144, 1716], "anchor": "bottom left"}]})";
  // Expected pixels follow from scale and anchor. At 540 x 960 the scale is 0.5, so gold lies at
  // 888 / 2 = 444 and 960 - 118 / 2 = 901. At 1080 x 2400 the notch lowers gold to 2400 - 100 -
  // 118 = 2182, while shade still covers the whole screen. At 1920 x 1920 the scale is 1 and gold
  // keeps its 192 units from the right edge, 1920 - 192 = 1728.
  const struct {
    Vec2 screen;
    float notch;
    Vec2 gold, go, shade;
  } cases[] = {
      {{540, 960}, 0, {444, 901}, {72, 102}, {1080, 1920}},
      {{1080, 2400}, 100, {888, 2182}, {144, 204}, {1080, 2400}},
      {{1920, 1920}, 0, {1728, 1802}, {144, 204}, {1920, 1920}},
  };
  // This view is opened before the loop sets a size and lives through all the changes, whereas the
  // loop opens a fresh one after each change. Both must end up with the same layout.
  SceneObject* early = Open(nodes);
  early->Add<SafeArea>();
  for (const auto& [screen, notch, gold, go, shade] : cases) {
    Screen::SetSize(ToInt(screen.x), ToInt(screen.y));
    Screen::SetInsets({.top = notch});
    Frames();
    Open(nodes)->Add<SafeArea>();
    for (SceneObject* opened : {view.Get(), early}) {
      // At() and PixelOf() search in view, so it has to point to the one being checked.
      view = opened;
      EXPECT_THAT(At<Rectangle>("shade")->Size(), IsNear(shade.x, shade.y));
      EXPECT_THAT(PixelOf("shade"), IsNear(screen.x / 2, screen.y / 2));
      EXPECT_THAT(PixelOf("gold"), IsNear(gold.x, gold.y));
      EXPECT_THAT(PixelOf("group/go"), IsNear(go.x, go.y));
    }
  }
}

TEST_F(ViewTest, TheScalerMixesWidthAndHeight) {
  using enum CanvasScaler::ScreenMatch;
  // The width asks for 540 / 1080 = 0.5 and the height for 1920 / 1920 = 1. A match of 0.25 mixes
  // them linearly, 0.5 * 0.75 + 1 * 0.25 = 0.625, and Shrink takes the larger one.
  const Vec2 screen{540, 1920};
  EXPECT_FLOAT_EQ((CanvasScaler{.screenMatch = Mix, .match = 0.25f}.FactorFor(screen)), 0.625f);
  EXPECT_FLOAT_EQ(CanvasScaler{.screenMatch = Shrink}.FactorFor(screen), 1);
  // With a constant factor the canvas is the screen divided by it: 1080 x 1920 becomes 540 x 960.
  canvas->Need<Canvas>()->SetScaler({.mode = CanvasScaler::Mode::Constant, .constant = 2});
  EXPECT_THAT(canvas->Need<Rectangle>()->Size(), IsNear(540, 960));
}

TEST_F(ViewTest, RectanglesAreRightInTheSameCall) {
  Rectangle* outer = SceneObject::Create("outer", canvas)->Add<Rectangle>();
  Rectangle* inner = SceneObject::Create("inner", outer->Object())->Add<Rectangle>();
  // No frame runs in this test and inner is inactive, so its layout has to be right whenever it is
  // read, not after some later update.
  inner->Object()->SetActive(false);
  // These anchors span the top edge of outer. At 400 x 200 the width is 400 - 10 - 10 = 380, the
  // height is 30, and the centre lies 100 - 15 = 85 above that of outer.
  inner->SetAnchors({0, 1}, {1, 1});
  inner->SetOffsets({10, -30}, {-10, 0});
  outer->SetSize({400, 200});
  EXPECT_THAT(inner->Size(), IsNear(380, 30));
  EXPECT_THAT(inner->Object()->LocalPosition(), IsNear(0, 85));

  // The canvas is wider than outer, so the old offsets would stretch inner. A change of parent has
  // to keep the size instead.
  inner->Object()->SetParent(canvas);
  EXPECT_THAT(inner->Size(), IsNear(380, 30));
  outer->Object()->SetLocalEuler({0, 0, 90});
  outer->Object()->SetLocalScale(Vec3(2));
  // Turned by 90 degrees and doubled, (50, 0) becomes (0, 100), counted from the middle of the
  // screen at (540, 960).
  EXPECT_THAT(*LocalToScreen(outer->Object(), {50, 0}), IsNear(540, 1060));
  EXPECT_THAT(*ScreenToLocal(outer->Object(), {540, 1060}), IsNear(50, 0));
}

TEST_F(ViewTest, PinsAndThePlaneFollowTheMainCamera) {
  SceneObject* eye = Spawn(
      R"({"tag": "MainCamera", "at": [0, 9, -9], "turn": [45, 0, 0], "components": [{"type": "Camera"}]})");
  Screen::SetSize(540, 1200);
  Open(
      R"({"name": "tip", "use": "tip_full", "over": [1, 0, 2], "at": [0, -60]}, {"name": "coin", "use": "coin"})");
  // The camera moves after the view was opened, so the pin has to follow it.
  eye->SetPosition({0.5f, 9, -9});
  Frames();
  const Vec3 seen = eye->Need<Camera>()->WorldToScreen({1, 0, 2});
  // The scale is 540 / 1080 = 0.5 here, so 60 units up are 30 pixels.
  EXPECT_THAT(PixelOf("tip"), IsNear(seen.x, seen.y + 30));
  // The point on the canvas plane must appear at the same pixel as the world point it was made
  // from.
  const Vec3 onPlane = canvas->Need<Canvas>()->WorldToPlane({1, 0, 2});
  view->Child(1)->SetPosition(onPlane);
  EXPECT_THAT(PixelOf("coin"), IsNear(seen.x, seen.y));
  EXPECT_THAT(canvas->Need<Canvas>()->camera->WorldToScreen(onPlane), IsNear(seen.x, seen.y));
}

TEST_F(ViewTest, EveryWidgetAndIconOfTheKitCanBeUsed) {
  const std::shared_ptr<const Json> kit = ReadContentJson("interface/kit.json");
  for (const char* kind : {"widgets", "icons"}) {
    for (const auto& [name, entry] : (*kit)[kind].items()) {
      // Both lists share one key: an icon can be used like a widget, and a widget has a sprite
      // like an icon.
      EXPECT_TRUE(Open(Concat(R"({"use": ")", name, R"("})"))->Child(0)->GetInChildren<Graphic>()) << name;
      EXPECT_TRUE(KitSprite(name)) << name;
      DestroyNow(view);
    }
  }
}

TEST_F(ViewTest, PartsBecomeChildrenThatAnotherFileCanChange) {
  // The shape is repeated for each of the four entries, one step apart, at x = -60, -20, 20 and
  // 60. The copies are numbered from 1, so number 4 lies at 540 + 60 = 600.
  AddToKit(R"("dots": {"size": [160, 32], "shapes": [{"name": "dots", "use": "page_dot", "at": [-60, 0],
      "step": [40, 0], "each": [{"colours": {"quiet": "accent"}}, {}, {}, {}]}]})");
  SetContent("Side.prefab", R"({"use": "side", "set": {"label": {"text": "双倍"}},
                                "nodes": [{"name": "label", "components": [{"type": "CanvasGroup"}]}]})");
  // A node named like a part of the widget changes that part. The set of side is merged with the
  // one in Side.prefab, so the label keeps its text while the icon is hidden. For plate, another
  // widget is chosen and null clears the inherited set.
  Open(R"({"name": "bar", "use": "bar_level", "text": "3/25", "set": {"level": {"text": "7"}},
           "nodes": [{"name": "text", "colour": "#FF0000"}]},
          {"name": "side", "like": "Side.prefab", "at": [100, 200], "set": {"icon": {"hidden": true}}},
          {"name": "plate", "like": "Side.prefab", "use": "plate", "set": null},
          {"use": "dots"})");
  EXPECT_EQ(At<Text>("bar/text")->GetText(), "3/25");
  EXPECT_EQ(At<Text>("bar/text")->Colour(), Color::Hex(0xFF0000));
  EXPECT_EQ(At<Text>("bar/level")->GetText(), "7");
  // The text does not move the bar: 3/25 would be 0.12.
  EXPECT_FLOAT_EQ(At<Image>("bar/value")->Fill(), 0.62f);
  EXPECT_EQ(At<Text>("side/label/text")->GetText(), "双倍");
  EXPECT_TRUE(At<CanvasGroup>("side/label"));
  EXPECT_FALSE(view->NeedChild("side/icon")->IsActive());
  EXPECT_THAT(PixelOf("side/label"), IsNear(100, 1920 - 264));
  // Not even the label node listed in Side.prefab may remain.
  EXPECT_EQ(view->NeedChild("plate")->ChildCount(), 0);
  EXPECT_THAT(PixelOf("dots/dots/4"), IsNear(600, 960));
}

TEST_F(ViewTest, MistakesAreNamedAndTheRestStands) {
  AddToKit(R"("blot": {"size": [9, 9], "shapes": [{"text": "好", "colour": "blak"}]})");
  Open(R"({"name": "a", "use": "buton"}, {"name": "b", "use": "side", "set": {"lable": {}}},
          {"name": "c", "use": "button", "click": "NoSuchCall"}, {"name": "d", "text": "好", "colour": "purpel"},
          {"name": "e", "use": "blot"})");
  // ElementsAre also checks number and order: one message for each mistake, in the order of the
  // nodes. The last one names the file that holds the mistake together with the node that uses it.
  EXPECT_THAT(TakeErrors(),
              ElementsAre(HasSubstr("buton"), HasSubstr("lable"), HasSubstr("NoSuchCall"),
                          HasSubstr("purpel"), HasSubstr("interface/kit.json, node e/text, field colour")));
  EXPECT_EQ(At<Text>("d")->GetText(), "好");
  DestroyNow(view);

  // The keys are names within the catalog's own folder, so icon.png is used as t/icon.png.
  SetContent("t/catalog.json", R"({"icon.png": {"shapes": [{"box": [9, 9], "rond": 3}]},
    "tree.png": {"picture": "tree/tall", "zom": 2}, "mask.png": {"mask": "white", "shapes": [{"siz": [1, 1]}]}})");
  Open(R"({"name": "a", "use": "side", "set": {"label": {"txt": "双倍"}}},
          {"name": "b", "line": [{"use": "cash"}, {"text": "好", "colur": "bad"}]},
          {"name": "c", "image": "t/icon.png"}, {"name": "d", "image": "t/tree.png"}, {"name": "e", "image": "t/mask.png"})");
  // A field is given as a path, with list positions counted from 0: the second entry of line is
  // line.1.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("node a, field set.label.txt: there is no such key"),
                                        HasSubstr("node b, field line.1.colur: there is no such key"),
                                        "t/icon.png, field shapes.0.rond: there is no such key",
                                        "t/tree.png, field zom: there is no such key",
                                        "t/mask.png, field shapes.siz: there is no such key"));
  EXPECT_EQ(At<Text>("b/text")->GetText(), "好");
}

TEST_F(ViewTest, ALineStaysCentredAndWithinItsButton) {
  Open(R"({"name": "buy", "use": "button_price", "at": [540, 960]})");
  Text* price = At<Text>("buy/text");
  for (const char* text : {"1", "1250", "123456789"}) {
    price->SetText(text);
    Frames();
    // The line fits into its button by scaling its children, so both halves below are scaled: 30
    // for the icon and half the natural width for the text. Being centred on 540 means that left +
    // right is 1080.
    const float scale = price->Object()->LocalScale().x;
    const float left = PixelOf("buy/cash").x - 30 * scale;
    const float right = PixelOf("buy/text").x + price->NaturalWidth() / 2 * scale;
    EXPECT_NEAR(left + right, 1080, 0.1f) << text;
    EXPECT_LE(right - left, 210.1f) << text;
  }
  view->NeedChild("buy/cash")->SetActive(false);
  EXPECT_THAT(PixelOf("buy/text"), IsNear(540, 960));

  DestroyNow(view);
  Open(R"({"name": "plate", "use": "label", "size": [156, 44], "text": "今日工钱"},
          {"name": "count", "use": "badge", "text": "128"})");
  EXPECT_EQ(At<Text>("plate/text")->Layout().Shrink(), 1) << "its plate has room";
  Text* count = At<Text>("count/text");
  // Here the layout shrinks the text, not the object's scale, so the drawn width is the natural
  // width times Shrink().
  EXPECT_LE(count->NaturalWidth() * count->Layout().Shrink(), 44.1f);
}

TEST_F(ViewTest, TextsShrinkWrapAndKnowTheirTags) {
  Open(R"({"name": "one", "text": "", "size": 50, "width": 200},
          {"name": "many", "text": "", "size": 50, "width": 200, "lines": 3})");
  // A Chinese character is as wide as the size, so four of 50 fill the width of 200. Five need 200
  // / 250 = 0.8. Ten would need 0.4, but shrinking stops at 0.6. With three lines, 15 characters
  // shrink until five fit on each: 200 / (5 * 40) = 1, hence 0.8.
  const struct {
    const char *node, *text;
    int letters, lines;
    float shrink;
  } cases[] = {
      {"one", "四个汉字", 4, 1, 1},
      {"one", "五个汉字呀", 5, 1, 0.8f},
      {"one", "十个汉字十个汉字十个", 10, 1, 0.6f},
      {"one", "上\n下", 3, 2, 1},
      {"one", "<color=#ff1111>红<size=100>大</size></color>{标}", 3, 1, 1},
      {"one", "<a>\xE4\xB8", 4, 1, 1},
      {"many", "五个汉字呀", 5, 2, 1},
      {"many", "十五个汉字十五个汉字十五个汉字", 15, 3, 0.8f},
  };
  // A line break counts as a letter, a known tag does not, and a name in braces counts as one. The
  // unknown tag stays as three letters, and the cut UTF-8 sequence after it adds a fourth.
  for (const auto& [node, text, letters, lines, shrink] : cases) {
    Text* label = At<Text>(node);
    label->SetText(text);
    EXPECT_EQ(label->LetterCount(), letters) << text;
    EXPECT_EQ(label->Layout().LineCount(), lines) << text;
    EXPECT_NEAR(label->Layout().Shrink(), shrink, 0.051f) << text;
  }
  Text* label = At<Text>("many");
  // Four characters fill the first line, which leaves the comma, letters[4], as the one that would
  // start the next. After the closing tag a letter has no colour of its own.
  label->SetText("<color=#ff1111>四</color>个汉字，好呀");
  const auto& letters = label->Layout().Letters();
  EXPECT_EQ(letters[0].colour, Color::Hex(0xFF1111));
  EXPECT_FALSE(letters[1].colour);
  EXPECT_EQ(letters[4].pen.y, letters[3].pen.y) << "a comma never begins a line";
  // Four characters would fit, but the line already breaks after the comma, letters[2]. Heights
  // grow upwards, so the lower line has the smaller y.
  label->SetText("好的，请修剪吧");
  const auto& clauses = label->Layout().Letters();
  EXPECT_LT(clauses[3].pen.y, clauses[2].pen.y) << "a line ends with its clause";

  // With the other text empty, one quad for each visible letter is all that may be painted.
  At<Text>("one")->SetText("");
  label->SetVisibleLetters(2);
  EXPECT_EQ(CanvasWalk::Paint(*canvas->Get<Canvas>()).quads.size(), 2u);
}

TEST_F(ViewTest, OnlyAChangeRepaints) {
  Open(R"({"name": "bar", "use": "bar", "alpha": 1}, {"name": "off", "use": "money", "hidden": true})");
  const auto repaints = [&](const std::function<void()>& change) {
    // The revision is read again before each change, so that every change is judged on its own.
    const int before = CanvasWalk::Paint(*canvas->Get<Canvas>()).revision;
    change();
    Frames();
    return CanvasWalk::Paint(*canvas->Get<Canvas>()).revision != before;
  };
  // The bar already shows 46%, so this text changes nothing.
  EXPECT_FALSE(repaints([&] { At<Text>("bar/text")->SetText("46%"); }));
  EXPECT_FALSE(repaints([&] { At<Text>("off/text")->SetText("7"); }));
  EXPECT_TRUE(repaints([&] { At<Text>("bar/text")->SetText("47%"); }));
  EXPECT_TRUE(repaints([&] { At<Image>("bar/value")->SetFill(1); }));
  EXPECT_TRUE(repaints([&] { At<CanvasGroup>("bar")->SetAlpha(0.5f); }));
  // The order matters from here on: off must be active before a change to its icon can be seen,
  // and SetIndex(0) makes it the child that the last line destroys.
  EXPECT_TRUE(repaints([&] { view->Child(1)->SetActive(true); }));
  EXPECT_TRUE(repaints([&] { view->NeedChild("off/icon")->SetLocalScale(Vec3(2)); }));
  EXPECT_TRUE(repaints([&] { view->Child(1)->SetIndex(0); }));
  EXPECT_TRUE(repaints([&] { Destroy(At<Text>("bar/text")); }));
  EXPECT_TRUE(repaints([&] { Destroy(view->Child(0)); }));
}

TEST_F(ViewTest, CountingUpAllocatesNothing) {
  Open(R"({"name": "buy", "use": "button_price", "text": "1"}, {"name": "bar", "use": "bar"})");
  const auto frame = [&] {
    Frames();
    CanvasWalk::Paint(*canvas->Get<Canvas>());
  };
  Text* price = At<Text>("buy/text");
  // Digits allocate when they are drawn for the first time.
  for (const char* digit : {"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"}) {
    price->SetText(digit);
    frame();
  }
  EXPECT_EQ(CountAllocations([&] {
              // The values 1, 7, 49, 343, 2401 and 16807 grow to five digits, though only single
              // digits were drawn before, so a longer text must not allocate either.
              for (int value = 1; value < 100000; value *= 7) {
                price->SetText(std::to_string(value));
                At<Image>("bar/value")->SetFill(value / 1e5f);
                frame();
                frame();
              }
            }),
            0);
}

}  // namespace

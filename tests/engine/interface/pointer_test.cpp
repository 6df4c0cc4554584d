/*
 * Checks which object a finger reaches and which events it gets, from plain taps to drags, double
 * taps and scrolling lists. Tests log events as text or count purchases in a small shop component,
 * then compare the order. Down, drag and release usually take a frame each, and several tests
 * depend on the time or distance between them. Places given to Tap() and Press() are pixels from
 * below, while those in JSON count from the top.
 */
#include "engine/assets/describe.h"
#include "engine/input/input.h"
#include "engine/interface/interface_test.h"
#include "engine/interface/scroll_view.h"

using namespace engine;
using enum PointerEventKind;

class PointerTestShop : public Component {
 public:
  // Makes Buy callable by name, which a "click" entry such as ["Buy", 7] in a view's JSON needs.
  static void Describe(Type<PointerTestShop>& type) { type.Calls<&PointerTestShop::Buy>(); }
  void Buy(int item) { bought.push_back(item); }
  std::vector<int> bought;
};
DESCRIBED(PointerTestShop);

namespace {

constexpr TypeRow kTypes[] = {&TypeOf<PointerTestShop>};
// Open() puts this on the view itself, so tests find the shop through `view`.
constexpr const char* kShop = R"({"type": "PointerTestShop"})";
// Ten up, ten back and turned down by 45 degrees, the camera looks straight at the origin.
constexpr const char* kCamera =
    R"({"tag": "MainCamera", "at": [0, 10, -10], "turn": [45, 0, 0], "components": [{"type": "Camera"}]})";

class PointerTest : public InterfaceTest {
 protected:
  PointerTest() { AddTypes(kTypes); }

  // Logs each of the given kinds as the object's name and the event, such as "card click". One
  // PointerEntries component serves all kinds of an object.
  void Record(SceneObject* object, std::initializer_list<PointerEventKind> kinds) {
    for (const PointerEventKind kind : kinds) {
      object->GetOrAdd<PointerEntries>()->Add(kind, [this, object](const PointerEvent& event) {
        // Indexed by the event's kind, so the order must match PointerEventKind.
        constexpr const char* kNames[] = {"down", "up", "click", "begin", "drag", "end", "cancel"};
        heard.push_back(Concat(object->name, " ", kNames[static_cast<int>(event.kind)]));
      });
    }
  }

  std::vector<std::string> heard;
};

TEST_F(PointerTest, AGuideOnButtonAndEntriesEndsOnceAfterTheButtonsOwnAction) {
  Open(R"({"name": "home", "nodes": [{"name": "go", "use": "button", "at": [300, 1500], "click": true}]},
          {"name": "mask", "box": [1080, 1920], "stretch": "xy"},
          {"name": "finger", "at": [100, 100], "nodes": [{"use": "finger", "size": 2000}]})");
  SceneObject* control = view->FindChild("home/go");
  Button* button = control->Get<Button>();
  button->AddListener([&] { heard.push_back("own"); });
  // The mask lies over the button and takes the tap.
  EXPECT_FALSE(TapOn("go"));

  control->SetParent(view->FindChild("finger"));
  // The button now lies above the mask but behind the finger picture, which has to let the tap
  // through.
  control->SetIndex(0);
  int listener = 0, entry = 0;
  // Both the listener and the entry call this. Whichever comes first removes the other as well, so
  // "guide" is heard once even though it happens in the middle of the same click.
  const auto endGuide = [&] {
    heard.push_back("guide");
    button->RemoveListener(listener);
    control->Need<PointerEntries>()->Remove(entry);
    control->SetParent(view->FindChild("home"));
  };
  listener = button->AddListener(endGuide);
  entry = control->Add<PointerEntries>()->Add(Click, [&](const PointerEvent&) { endGuide(); });
  Tap(Design(300, 1500));
  EXPECT_THAT(heard, ElementsAre("own", "guide"));
  // The button changed parents twice and must still be where it was, at 1920 - 1500 = 420 from
  // below.
  EXPECT_THAT(PixelOf("home/go"), IsNear(300, 420));
}

TEST_F(PointerTest, ACopiedCardKeepsOnlyWhatItsFileBound) {
  Open(R"({"name": "card", "use": "item_unknown", "at": [300, 900], "click": ["Buy", 7]})", kShop);
  At<Button>("card")->AddListener([&] { heard.push_back("added"); });
  Record(view->Child(0), {Click});
  // The copy is to take over the purchase bound in the file, but neither the listener nor the
  // recorder added by code.
  SceneObject* copy = Copy(view->Child(0), view.Get());
  copy->SetLocalPosition({200, 0, 0});

  ASSERT_TRUE(TapOn(copy));
  EXPECT_THAT(view->Need<PointerTestShop>()->bought, ElementsAre(7));
  EXPECT_THAT(heard, IsEmpty());

  // The card must still call the shop when it is no longer a child of the view.
  view->Child(0)->SetParent(canvas);
  // The card was attached last, so it is the canvas's last child. Being the one that was copied,
  // it still has everything added by code.
  ASSERT_TRUE(TapOn(canvas->Children().back()));
  EXPECT_THAT(view->Need<PointerTestShop>()->bought, ElementsAre(7, 7));
  EXPECT_THAT(heard, ElementsAre("added", "card click"));
}

TEST_F(PointerTest, ListenersMayDestroyTheControlThrowOrAddOthers) {
  Open(R"({"name": "go", "use": "button", "at": [540, 960], "click": true})");
  Button* button = At<Button>("go");
  // The new listener must not run in the click that adds it. Destroying the view also destroys the
  // button, yet the remaining listeners of this click still get their turn.
  button->AddListener([&] {
    button->AddListener([&] { heard.push_back("too late"); });
    DestroyNow(view);
  });
  // An exception is reported as an error and must not keep the recorder after it from hearing the
  // click.
  button->AddListener([] { throw std::runtime_error("broken"); });
  Record(button->Object(), {Click});
  ASSERT_TRUE(TapOn("View/go"));
  EXPECT_THAT(heard, ElementsAre("go click"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken")));
}

TEST_F(PointerTest, SomeElementsBlockTouchesAndOthersLetThemThrough) {
  // The element comes after the button and so lies in front of it. Full transparency or a disabled
  // button still blocks, while hidden elements and those of zero size don't. The clip leaves its
  // huge box touchable from 50 to 150 only, far from the button.
  const struct {
    const char* inFront;
    bool reaches;
  } cases[] = {
      {R"({"box": [1080, 1920], "alpha": 0})", false},
      {R"({"box": [1080, 1920], "hidden": true})", true},
      {R"({"box": [1080, 1920], "blocks": false})", true},
      {R"({"box": [1080, 1920], "scale": 0})", true},
      {R"({"use": "sheet"})", false},
      {R"({"use": "badge", "scale": 9})", true},
      {R"({"text": "好", "size": 400, "width": 900})", true},
      {R"({"clip": [100, 100], "at": [100, 100], "nodes": [{"box": [4000, 4000]}]})", true},
      {R"({"components": [{"type": "CanvasGroup", "catchesTouches": false}], "nodes": [{"use": "sheet"}]})",
       true},
      {R"({"use": "grey", "scale": 2, "components": [{"type": "Button", "interactable": false}]})", false},
  };
  for (const auto& [inFront, reaches] : cases) {
    Open(Concat(R"({"name": "go", "use": "button", "click": ["Buy", 1]},)", inFront), kShop);
    // The search for a free point and a real tap must agree on what is reachable.
    EXPECT_EQ(TapPointOf(view->Child(0)).has_value(), reaches) << inFront;
    RunFor(0.4f);  // or the next tap would be ignored as the second of a double tap
    Tap({540, 960});
    EXPECT_EQ(view->Need<PointerTestShop>()->bought.size(), reaches) << inFront;
    DestroyNow(view);
  }
}

TEST_F(PointerTest, ASecondTapOnlyCountsOnTheControlThatTheFirstHit) {
  // Buys twice quickly on one sheet, which must count twice, then replaces the sheet and taps
  // again. Returns how many purchases the new sheet got, so 0 means that the tap was taken for a
  // leftover of the double tap.
  const auto tapOnANewSheet = [&](float secondsLater, float beside, float held = 0) {
    Open(R"({"use": "sheet"}, {"name": "go", "use": "button", "click": ["Buy", 1]})", kShop);
    RunFor(1);
    Tap({540, 960});
    Press({540, 960});
    RunFor(held);
    Release();
    EXPECT_EQ(view->Need<PointerTestShop>()->bought.size(), 2);
    DestroyNow(view);
    Open(R"({"use": "sheet"}, {"name": "go", "use": "button", "size": 900, "click": ["Buy", 1]})", kShop);
    RunFor(secondsLater);
    Tap({540 + beside, 960});
    const size_t bought = view->Need<PointerTestShop>()->bought.size();
    DestroyNow(view);
    return bought;
  };
  EXPECT_EQ(tapOnANewSheet(0.1f, 0), 0);
  EXPECT_EQ(tapOnANewSheet(0.1f, 200), 1);
  EXPECT_EQ(tapOnANewSheet(0.35f, 0), 1);
  // The second tap was held for 0.1 seconds, so the gap from press to press is about 0.35 again,
  // as in the case above.
  EXPECT_EQ(tapOnANewSheet(0.25f, 0, 0.1f), 1) << "quick hands tap like this";

  // After 400 days the clock stands above 34 million seconds, where a 32-bit float moves in steps
  // of 4 seconds. Times kept that way couldn't tell these taps apart.
  Time::Skip(400 * 86400);
  EXPECT_EQ(tapOnANewSheet(0.35f, 0), 1) << "in a process that has run for a long time";
}

TEST_F(PointerTest, ASmallButtonHasRoomForAFingerSinksAndSwingsBack) {
  Open(R"({"name": "go", "use": "cross", "size": 40, "scale": 0.6, "click": ["Buy", 1]})", kShop);
  Button* button = At<Button>("go");
  // The button is drawn 40 x 0.6 = 24 wide, so this press is 65 from its centre and far outside
  // the picture, but within the room left for a finger.
  Press({605, 960});
  RunFor(0.1f);
  EXPECT_EQ(button->Pressure(), 1);
  // Rolls 18 further, which still counts as a tap.
  DragTo({623, 960});
  Release();
  // The button swings past its resting place before it settles at exactly 0.
  EXPECT_TRUE(RunUntil([&] { return button->Pressure() < -0.05f; }, 0.3f));
  RunFor(0.5f);
  EXPECT_EQ(button->Pressure(), 0);

  // At 72 from the centre, a tap begins outside that room and buys nothing.
  Tap({612, 960});
  Press({540, 960});
  DragTo({700, 960});
  RunFor(0.5f);
  EXPECT_EQ(button->Pressure(), 0) << "the finger is elsewhere";
  Release();
  EXPECT_THAT(view->Need<PointerTestShop>()->bought, ElementsAre(1))
      << "only the tap that rolled off the button counts";

  // The same start as before, but with a roll of 30 instead of 18.
  Press({605, 960});
  DragTo({635, 960});
  Release();
  EXPECT_THAT(view->Need<PointerTestShop>()->bought, ElementsAre(1)) << "no fingertip rolls that far";

  Press({540, 960});
  DragTo({700, 960});
  DragTo({550, 960});
  RunFor(0.1f);
  EXPECT_EQ(button->Pressure(), 1) << "the finger is back";
  Release();
  EXPECT_THAT(view->Need<PointerTestShop>()->bought, ElementsAre(1, 1));
}

TEST_F(PointerTest, EachKindGoesToTheNearestThatTakesItAndADragSpoilsAnothersClick) {
  Open(R"({"name": "layer", "nodes": [{"name": "card", "box": [400, 400]}]})");
  // The layer takes drags and clicks, the card inside it takes no drags. A drag on the card
  // therefore goes to the layer.
  Record(view->Child(0), {Click, BeginDrag, Drag, EndDrag, Cancel});
  Record(view->FindChild("layer/card"), {Down, Up, Click});
  // Returns a copy of what one swipe caused; the log is emptied first.
  const auto swipe = [&](Vec2 from, float distance) {
    heard.clear();
    Press(from);
    DragTo(from + Vec2(distance, 0));
    Release();
    return heard;
  };
  for (const float roll : {5.f, 17.f})
    EXPECT_THAT(swipe({540, 960}, roll), ElementsAre("card down", "card up", "card click"));
  // At 32 the layer's drag begins. The card gets its "up" but no click, as the drag belongs to
  // another object.
  EXPECT_THAT(swipe({540, 960}, 32),
              ElementsAre("card down", "card up", "layer begin", "layer drag", "layer end"));
  // Here the layer takes both the drag and the click, so its drag doesn't spoil its own click.
  EXPECT_THAT(swipe({50, 50}, 50), ElementsAre("layer begin", "layer drag", "layer click", "layer end"));

  heard.clear();
  Press({50, 50});
  DragTo({90, 50});
  // A second finger taps the card while the first still drags the layer, and the two must not
  // disturb each other.
  Input::FeedTouch({.id = 1, .phase = TouchPhase::Down, .position = {540, 960}});
  Input::FeedTouch({.id = 1, .phase = TouchPhase::Up, .position = {540, 960}});
  Frames();
  // Letting go from outside ends the running drag with "cancel" in place of "end".
  Input::ReleaseAll();
  Frames();
  EXPECT_THAT(heard,
              ElementsAre("layer begin", "layer drag", "card down", "card up", "card click", "layer cancel"));

  DestroyNow(view);
  Open(R"({"name": "stick"})");
  Record(view->Child(0), {BeginDrag});
  // With no click to protect, 10 is enough to begin a drag, although 17 wasn't on the card.
  EXPECT_THAT(swipe({540, 960}, 10), ElementsAre("stick begin")) << "there is nothing to tap";
}

TEST_F(PointerTest, AThumbThatSlidesAlongAWideButtonDoesntPressIt) {
  Open(R"({"name": "play", "box": [800, 200]})");
  Record(view->Child(0), {Click});
  // Both slides end on the button, which spans 140 to 940. The short one still counts as a tap and
  // the long one doesn't.
  for (const float distance : {60.f, 300.f}) {
    Press({300, 960});
    DragTo({300 + distance, 960});
    Release();
  }
  EXPECT_THAT(heard, ElementsAre("play click"));
}

TEST_F(PointerTest, AFingerThatCameDownOnACoverMayDragOnceItHasGoneButClicksNothing) {
  Open(R"({"name": "stick"}, {"name": "cover", "box": [1080, 1920]})");
  Record(view->Child(0), {Down, Up, Click, BeginDrag, Drag, EndDrag});
  Press({540, 960});
  DragTo({640, 960});
  view->Child(1)->SetActive(false);
  // The 100 travelled on the cover don't count towards a drag of the stick: 5 more are too few to
  // begin one.
  DragTo({645, 960});
  EXPECT_THAT(heard, IsEmpty());
  DragTo({660, 960});
  Release();
  // The press went to the cover, so the stick hears neither down, up nor click.
  EXPECT_THAT(heard, ElementsAre("stick begin", "stick drag", "stick end"));
}

TEST_F(PointerTest, ScreenThenWorldCanvasThenCollidersNearestFirst) {
  Spawn(kCamera);
  Open(R"({"name": "layer"})");
  SceneObject* tip =
      Spawn(R"({"canvas": "world", "turn": [45, 30, 0], "nodes": [{"name": "tip", "use": "tip_price"}]})");
  SceneObject* behind =
      Spawn(R"({"canvas": "world", "at": [0, -1, 1], "nodes": [{"name": "behind", "use": "tip_price"}]})");
  SceneObject* far = Spawn(R"({"name": "far", "components": [{"type": "BoxCollider"}]})");
  // The colliders stand on the line from the origin to the camera, so one touch at the screen's
  // centre meets them all. The one at height 4 is nearest but takes no events, and must be left
  // out.
  SceneObject* near = Spawn(R"({"name": "near", "at": [0, 2, -2], "components": [{"type": "BoxCollider"}]})");
  Spawn(R"({"name": "deaf", "at": [0, 4, -4], "components": [{"type": "BoxCollider"}]})");
  SceneObject* control = tip->Child(0);
  SceneObject* covered = behind->Child(0);
  for (SceneObject* object : {view->Child(0), control, covered, far, near}) Record(object, {Click});

  std::vector<SceneObject*> hits;
  HitsAt({540, 960}, hits);
  // Drops the inner parts of the two tips, as only the order of the recorded objects matters here.
  std::erase_if(hits, [&](SceneObject* hit) { return hit->Parent() == control || hit->Parent() == covered; });
  EXPECT_THAT(hits, ElementsAre(view->Child(0), control, covered, near, far));
  // Clicks without any touch, so it works although other things cover the object.
  EXPECT_TRUE(SendClick(far));

  view->Child(0)->SetActive(false);
  Tap({540 + 100, 960});  // on `tip`, which is drawn upright and 214 wide, although its canvas is turned
  behind->SetActive(false);
  // Moved from the world to the screen canvas, the tip must be clickable at its new place, 540 +
  // 300 = 840.
  control->SetParent(view);
  control->SetLocalPosition({300, 0, 0});
  Tap({840 + 100, 960});
  ASSERT_TRUE(TapOn(near));
  EXPECT_THAT(heard, ElementsAre("far click", "tip click", "tip click", "near click"));
}

TEST_F(PointerTest, AListScrollsGlidesAndSpringsBack) {
  Open(R"({"name": "list", "clip": [600, 500], "at": [540, 960], "scroll": "y", "nodes": [
            {"name": "content", "size": [600, 0], "nodes": [{"use": "reward", "click": ["Buy", 1]}],
             "components": [{"type": "GridLayout", "cellSize": [200, 200], "grows": true}]}]})",
       kShop);
  SceneObject* content = view->FindChild("list/content");
  // With the first, 30 rewards in three columns make ten rows of 200, hence a height of 2000. The
  // window shows 500, so the list scrolls by 1500 in all.
  for (int i = 1; i < 30; i++) Copy(content->Child(0), content);
  Frames(2);
  ScrollView* list = At<ScrollView>("list");
  EXPECT_THAT(content->Need<Rectangle>()->Size(), IsNear(600, 2000));
  // The fifth reward is in the middle of the second row, 300 below the upper edge at 960 + 250 =
  // 1210.
  EXPECT_THAT(*ScreenPositionOf(content->Child(4)), IsNear(540, 910));
  EXPECT_FLOAT_EQ(list->NormalizedPosition().y, 1);
  EXPECT_FALSE(TapPointOf(content->Child(12)));

  Press({540, 800});
  // The finger moves 150, but its first step of 15 passes before the drag begins. The list scrolls
  // 135, and 1 - 135 / 1500 = 0.91.
  for (int i = 1; i <= 10; i++) DragTo({540, 800 + i * 15});
  EXPECT_NEAR(list->NormalizedPosition().y, 0.91f, 1e-3f) << "the list must not leap after the finger";
  Release();
  RunFor(3);
  // The finger alone gave 0.91, so the rest must come from gliding on after the release.
  EXPECT_LT(list->NormalizedPosition().y, 0.8f);

  Press({540, 800});
  for (int i = 1; i <= 5; i++) DragTo({540, 800 + i * 25});
  Release();
  Frames(5);
  const float caught = list->NormalizedPosition().y;
  Press({540, 960});
  Frames(5);
  EXPECT_NEAR(list->NormalizedPosition().y, caught, 0.02f) << "a finger must stop it";
  Release();
  EXPECT_THAT(view->Need<PointerTestShop>()->bought, IsEmpty())
      << "the finger that stops it must not tap anything";

  const auto touch = [&](int id, TouchPhase phase, float y) {
    Input::FeedTouch({.id = id, .phase = phase, .position = {540, y}});
    Frames();
  };
  list->SetNormalizedPosition({0, 1});
  touch(0, TouchPhase::Down, 800);
  touch(0, TouchPhase::Move, 900);
  touch(1, TouchPhase::Down, 800);
  touch(1, TouchPhase::Move, 950);
  // The first thumb scrolled 100, and the second scrolls 150 before and 150 after this release,
  // which makes 400.
  touch(0, TouchPhase::Up, 900);
  touch(1, TouchPhase::Move, 1100);
  EXPECT_NEAR(list->NormalizedPosition().y, 1 - 400 / 1500.f, 1e-3f)
      << "the list must follow the second thumb";

  touch(0, TouchPhase::Down, 800);
  touch(0, TouchPhase::Move, 850);
  touch(0, TouchPhase::Up, 850);
  touch(1, TouchPhase::Move, 1090);
  const float left = list->NormalizedPosition().y;
  // From 1090 down to 940 is 150, a tenth of the 1500 that can be scrolled.
  touch(1, TouchPhase::Move, 940);
  EXPECT_NEAR(list->NormalizedPosition().y, left + 0.1f, 1e-3f) << "the remaining thumb must go on scrolling";
  touch(1, TouchPhase::Up, 940);

  list->SetNormalizedPosition({0, 0});
  Press({540, 800});
  // Pulls the list beyond its end, which it allows while it is held. After the release it must
  // return to exactly 0, with the last reward in reach.
  DragTo({540, 1100});
  EXPECT_LT(list->NormalizedPosition().y, 0);
  Release();
  RunFor(1.5f);
  EXPECT_EQ(list->NormalizedPosition().y, 0);
  EXPECT_TRUE(TapOn(content->Child(29)));
}

}  // namespace

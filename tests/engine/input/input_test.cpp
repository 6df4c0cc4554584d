/*
 * Feeds touches and keys straight into Input and checks what the game reads from them in its
 * frames: pointer, pinch, stick and the list of touches. Fed events gather until a frame takes
 * them, so several can share one frame, and one advance of the game may run several frames.
 */
#include "engine/input/input.h"

#include "support/game_test.h"

namespace {

using engine::Input;
using engine::TouchPhase;
using InputTest = GameTestBase;

TEST_F(InputTest, TheFirstFingerIsThePointerAndTheSecondPinches) {
  Press({100, 100});
  EXPECT_TRUE(Input::PointerPressed());
  EXPECT_EQ(Input::PointerDelta(), Vec2(0, 0));

  // The second finger lands and moves within the same frame as the first one's drag. The gap grows
  // from 200 - 100 = 100 to 230 - 90 = 140, hence a pinch of 40.
  Input::FeedTouch({7, TouchPhase::Down, {200, 100}});
  Input::FeedTouch({7, TouchPhase::Move, {230, 100}});
  DragTo({90, 100});
  EXPECT_FALSE(Input::PointerPressed());
  EXPECT_EQ(Input::PointerDelta(), Vec2(-10, 0));
  EXPECT_EQ(Input::Pinch(), 40);
  // The list holds events rather than fingers: two of finger 7 and one of the first.
  EXPECT_EQ(Input::Touches().size(), 3);

  Input::FeedTouch({7, TouchPhase::Up, {230, 100}});
  Frames();
  EXPECT_TRUE(Input::PointerHeld());
  Release();
  EXPECT_TRUE(Input::PointerReleased());
  EXPECT_FALSE(Input::PointerHeld());
}

TEST_F(InputTest, ATapWithinOneFrameIsNotLostAndReachesOnlyOneGameFrame) {
  struct Counter : Component {
    void OnFrame() override {
      frames += 1;
      edges += Input::PointerPressed() + Input::PointerReleased() + Input::KeyPressed("space");
    }
    int frames = 0, edges = 0;
  };
  const Counter* counter = SceneObject::Create("counter")->Add<Counter>();
  Input::FeedTouch({0, TouchPhase::Down, {5, 5}});
  Input::FeedTouch({0, TouchPhase::Up, {5, 5}});
  Input::FeedHover({300, 300});
  HoldKey("space");
  // One call runs three frames. Press, release and key count once each, which makes 3; edges
  // repeated in every frame would make 9.
  game->Advance(0.06f);
  EXPECT_EQ(counter->frames, 3);
  EXPECT_EQ(counter->edges, 3);
}

TEST_F(InputTest, KeysMakeAStickThatRestsAtExactlyZero) {
  const std::pair<std::vector<const char*>, Vec2> cases[] = {{{}, {0, 0}},
                                                             {{"w"}, {0, 1}},
                                                             {{"left", "a"}, {-1, 0}},
                                                             {{"a", "right"}, {0, 0}},
                                                             {{"down", "d"}, Normalise(Vec2(1, -1))}};
  for (const auto& [keys, stick] : cases) {
    for (const char* key : keys) HoldKey(key);
    Frames();
    // Two keys for one direction count once and opposite ones cancel out. A diagonal has length 1
    // and may be off by rounding, but rest must be exactly zero.
    EXPECT_THAT(Distance(Input::Stick(), stick), testing::Le(stick == Vec2(0) ? 0 : 1e-6f));
    for (const char* key : keys) ReleaseKey(key);
  }
}

TEST_F(InputTest, APauseLetsGoOfFingersAndKeys) {
  HoldKey("w");
  Press({10, 10});
  game->SetPaused(true);
  game->SetPaused(false);
  Frames();
  EXPECT_EQ(Input::Stick(), Vec2(0));
  ASSERT_EQ(Input::Touches().size(), 1);
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Cancel);

  Release();  // the window also reports the release of the cancelled finger
  EXPECT_TRUE(Input::Touches().empty());
}

}  // namespace

/*
 * Checks two components that decide who receives a touch. One keeps the walking stick off while a
 * popup is active. It shares static state among the popups, which must stay right when they are
 * hidden, shown again, destroyed or left over from before a reset. The other hands a tap on a
 * covering layer to the front button beneath it, but not the end of a drag.
 */
#include "staff/house/staff_behaviours.h"

#include "characters/staff_touch_joystick.h"
#include "engine/input/input.h"
#include "engine/interface/button.h"
#include "support/game_test.h"

namespace {

using StaffBehaviours = GameTestBase;

TEST_F(StaffBehaviours, TheStickWaitsForTheLastPopupEvenAcrossAReset) {
  const auto open = [] { return SceneObject::Create("popup")->Add<StaffNotCanOperate>()->Object(); };
  SceneObject* first = open();
  SceneObject* second = open();
  first->SetActive(false);
  EXPECT_FALSE(StaffTouchJoystick::CanTouch());

  // The reset happens while the second popup is still open. Hiding that one afterwards must not be
  // set off against the next popup, or the stick would work although the first is showing again.
  StaffNotCanOperate::InitStaticData();
  EXPECT_TRUE(StaffTouchJoystick::CanTouch());
  second->SetActive(false);
  first->SetActive(true);
  EXPECT_FALSE(StaffTouchJoystick::CanTouch());
  DestroyNow(first);
  EXPECT_TRUE(StaffTouchJoystick::CanTouch());
}

TEST_F(StaffBehaviours, ATapFallsThroughToOneElementButTheEndOfADragDoesNot) {
  const SceneObject* view = Spawn(R"({"view": true, "canvas": "screen", "nodes": [
    {"name": "back", "use": "button", "at": [540, 960], "click": true},
    {"name": "front", "use": "button", "at": [540, 960], "click": true},
    {"name": "layer", "components": [{"type": "StaffClickEventPenetration"}]}]})");
  std::vector<std::string> clicked;
  for (const char* name : {"back", "front"}) {
    // The name is captured by value because the loop variable is gone by the time of a click.
    view->NeedChild(name)->Need<engine::Button>()->AddListener([&, name] { clicked.push_back(name); });
  }
  int drags = 0;
  view->NeedChild("layer")->GetOrAdd<engine::PointerEntries>()->Add(
      engine::PointerEventKind::BeginDrag, [&](const engine::PointerEvent&) { drags++; });
  Frames();
  Press({200, 200});
  DragTo({540, 960});
  Release();
  EXPECT_THAT(clicked, IsEmpty());
  Tap({540, 960});
  EXPECT_THAT(clicked, ElementsAre("front"));
  Press({540, 960});
  // A movement of 17 pixels over the button still counts as a tap.
  DragTo({557, 960});
  Release();
  EXPECT_THAT(clicked, ElementsAre("front", "front")) << "a fingertip that rolls must still tap";

  drags = 0;
  for (const Vec2 place : {Vec2(540, 960), Vec2(200, 200)}) {
    Press(place);
    DragTo(place + Vec2(12, 0));
    // After 12 pixels the drag must have begun on the empty spot, but not yet over the buttons,
    // where it could still become a tap.
    EXPECT_EQ(drags, place.x == 200) << "a stick may only start at once where nothing is behind it";
    Release();
  }

  clicked.clear();
  using enum engine::TouchPhase;
  const auto touch = [this](int id, engine::TouchPhase phase, Vec2 place) {
    engine::Input::FeedTouch({id, phase, place});
    Frames();
  };
  // Both fingers land beside the button and slide to 500 and 580, on either side of its centre at
  // 540.
  for (const auto phase : {Down, Move, Up}) {
    touch(0, phase, {phase == Down ? 200 : 500, 960});
    touch(1, phase, {phase == Down ? 880 : 580, 960});
  }
  EXPECT_THAT(clicked, IsEmpty()) << "two fingers that meet over a button must not press it";
  touch(0, Down, {200, 200});
  touch(0, Move, {300, 200});
  touch(1, Down, {540, 960});
  touch(0, Move, {320, 200});
  touch(1, Up, {540, 960});
  EXPECT_THAT(clicked, ElementsAre("front")) << "a tap must count while the other thumb steers";
}

}  // namespace

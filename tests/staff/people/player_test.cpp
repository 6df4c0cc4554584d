/*
 * Drives the touch joystick and the player's character and checks what comes out. The first group
 * spawns only the stick on a canvas, feeds it touches or keys, and reads the ratio, angle and
 * direction it publishes as static values. The second group works in the house, where the same
 * input moves the character, and compares the ground he covers with the movement of his feet. It
 * also checks that stories and skin changes leave him in the right clip.
 */
#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/scene/drawn_place.h"
#include "staff/people/staff_animator_controller.h"
#include "support/house_test.h"

namespace {

using Stick = StaffTouchJoystick;
constexpr Vec2 kThumb{500, 600};
// The base's radius is thus 90 / 0.6 = 150, the limit the knob is held to below.
constexpr float kFullSpeedAt = 90;  // canvas units; 0.6 of the radius of the stick's base

class Joystick : public GameTestBase {
 protected:
  // The stick's zero lies where this drag ends, not where the press began: right afterwards the
  // ratio is 0, and the tests measure their offsets from kThumb.
  void Grab() {
    Press(kThumb - Vec2(0, 20));
    DragTo(kThumb);
  }
  float Opacity() const { return canvas->NeedInChildren<engine::CanvasGroup>()->Alpha(); }

  SceneObject* canvas = Spawn(
      R"({"canvas": "screen", "nodes": [{"name": "stick", "like": "Assets/Game/UI/Joystick.prefab"}]})");
};

TEST_F(Joystick, PublishesWhereTheFingerHasGone) {
  // Offsets are divided by kFullSpeedAt: 360 to the left gives 360 / 90 = 4 without limit, 1 with
  // it, and an angle of -90. Angle 0 points up the screen and grows clockwise.
  const struct {
    Vec2 offset;
    float ratio, noLimit, angle;
  } cases[] = {
      {{0, 45}, 0.5f, 0.5f, 0}, {{90, 0}, 1, 1, 90}, {{-360, 0}, 1, 4, -90}, {{0, -9}, 0.1f, 0.1f, -180}};
  Grab();
  EXPECT_EQ(Stick::CurrentRatio(), 0);
  EXPECT_EQ(Opacity(), 1);
  for (const auto& one : cases) {
    DragTo(kThumb + one.offset);
    EXPECT_NEAR(Stick::CurrentRatio(), one.ratio, 1e-3f);
    EXPECT_NEAR(Stick::CurrentRatioNoLimit(), one.noLimit, 1e-3f);
    // Compared as a turn, because -180 and 180 are the same direction.
    EXPECT_NEAR(std::abs(engine::DeltaAngle(Stick::CurrentAngle(), one.angle)), 0, 0.1f);
    EXPECT_LT(Distance(Stick::Direction3D(), Normalise(Vec3(one.offset.x, 0, one.offset.y))), 1e-3f);
    EXPECT_LE(Length(canvas->NeedInChildren("knob")->LocalPosition()), 150.01f);
  }
  Release();
  EXPECT_EQ(Stick::CurrentRatio(), 0);
  EXPECT_EQ(Stick::Direction3D(), kZero);
  // Without a direction the angle reads 180, which is also a real direction, so only the ratio
  // tells whether the stick is in use.
  EXPECT_NEAR(std::abs(Stick::CurrentAngle()), 180, 0.1f);
  EXPECT_EQ(Opacity(), 0);

  engine::Screen::SetSize(540, 960);
  Frames();
  Grab();
  // The finger moves 90 / 4 = 22.5 pixels, but a ratio of 0.5 takes 45 canvas units, so each pixel
  // must now count as two.
  DragTo(kThumb - Vec2(kFullSpeedAt / 4, 0));
  EXPECT_NEAR(Stick::CurrentRatio(), 0.5f, 1e-3f) << "the stick must adapt to a resized window";
}

TEST_F(Joystick, LetsGoWhenBlockedOrHiddenAndIgnoresASecondFinger) {
  Grab();
  DragTo(kThumb + Vec2(200, 0));
  using enum engine::TouchPhase;
  // Finger 1 goes down, moves up the screen and lifts. If the stick followed it, the direction
  // would leave the right, and its lifting must not end the first finger's drag.
  for (const engine::Touch& touch :
       {engine::Touch{1, Down, {100, 100}}, {1, Move, {100, 400}}, {1, Up, {100, 400}}}) {
    engine::Input::FeedTouch(touch);
    Frames();
  }
  EXPECT_GT(Stick::Direction3D().x, 0.99f);

  // Blocking ends the drag for good: the finger is still down after unblocking, yet it moves
  // nothing until it lifts and presses again.
  Stick::SetCanTouch(false);
  EXPECT_EQ(Stick::CurrentRatio(), 0);
  Stick::SetCanTouch(true);
  DragTo(kThumb + Vec2(250, 0));
  EXPECT_EQ(Stick::CurrentRatio(), 0);
  Release();

  Grab();
  DragTo(kThumb + Vec2(200, 0));
  canvas->SetActive(false);
  EXPECT_EQ(Stick::CurrentRatio(), 0);
}

TEST_F(Joystick, KeysStandInForTheFinger) {
  HoldKey("w");
  HoldKey("left");
  Frames();
  EXPECT_EQ(Stick::CurrentRatio(), 1);
  // Up is 0 and left is -90, so both together give -45, while the ratio stays 1 and a diagonal is
  // no faster.
  EXPECT_NEAR(Stick::CurrentAngle(), -45, 0.01f);
  Stick::SetCanTouch(false);
  Frames();
  EXPECT_EQ(Stick::CurrentRatio(), 0);
  Stick::SetCanTouch(true);
  Time::SetScale(0);
  Frames();
  EXPECT_EQ(Stick::CurrentRatio(), 0) << "behind an advert he must not walk on the spot";
  Time::SetScale(1);
  Frames();
  EXPECT_EQ(Stick::CurrentRatio(), 1);
  ReleaseKey("w");
  ReleaseKey("left");
  Frames();
  EXPECT_EQ(Stick::CurrentRatio(), 0);
}

class HousePlayer : public HouseTestBase {
 protected:
  static constexpr float kPicture = 1.0f / 60;
  static constexpr Vec3 kOnTheRoad{-5, 0, -3.6f};

  static StaffRoleLogic* Role() { return Hub()->roleLogic; }
  static std::string_view Playing() { return Role()->aniCtr()->animator()->StateName(); }

  // Returns the distance covered in one second, and how far the left toe slides at most while it is on the
  // ground.
  std::pair<float, float> MeasureWalk() {
    constexpr Vec3 kToe{0, -0.1f, 0.185f};
    // Half a second passes unmeasured, so that setting off doesn't count.
    Frames(30, kPicture);
    const Vec3 start = engine::DrawnPosition(Role()->Object());
    std::optional<Vec3> planted;
    float slide = 0, crept = 0;
    int touches = 0;
    for (int picture = 0; picture < 60; picture++) {
      Frames(1, kPicture);
      // Nothing reads this object. It works through its lifetime, so it must be declared before
      // the toe's place is taken.
      const engine::DrawnPlacements asSeen;
      const Vec3 toe = Role()->Object()->NeedInChildren("foot.L")->ToWorld(kToe);
      // A toe more than 0.005 above the player's level is in the air. Forgetting the planted point
      // makes each step count from its own touchdown.
      if (toe.y - PlayerAt().y > 0.005f) {
        planted.reset();
        crept = 0;
        continue;
      }
      if (!planted) planted = toe;
      // Counted one frame late, to leave out the toe's last frame on the ground, in which it pushes off.
      slide = std::max(slide, crept);
      // If the toe has crept 0, 0.004 and 0.05 before it lifts, `slide` has taken in 0.004, and
      // the reset above drops the 0.05.
      crept = Length(Flat(toe - *planted));
      touches++;
    }
    // Without any touches the slide would stay 0 and the callers' limits would prove nothing.
    EXPECT_GT(touches, 10);
    const float distance = Distance(start, engine::DrawnPosition(Role()->Object()));
    RecordProperty(Concat("slide_at_", RoundToInt(distance * 10)), Concat(slide));
    return {distance, slide};
  }
};

TEST_F(HousePlayer, HisFeetKeepUpWithStickAndKeysAndThenHeStandsStill) {
  EnterAndSettle();
  PutPlayer(kOnTheRoad);
  HoldKey("d");
  const auto [fullWay, fullSlide] = MeasureWalk();
  EXPECT_NEAR(fullWay, 3, 0.03f);
  EXPECT_LT(fullSlide, 0.01f);
  EXPECT_EQ(Playing(), "move");
  ReleaseKey("d");

  Press(kThumb - Vec2(0, 20));
  DragTo(kThumb);
  // After the same start as in Joystick::Grab, 45 of 90 units give a ratio of 0.5, hence half of
  // the 3 units per second.
  DragTo(kThumb - Vec2(kFullSpeedAt / 2, 0));
  const auto [halfWay, halfSlide] = MeasureWalk();
  EXPECT_NEAR(halfWay, 1.5f, 0.03f);
  EXPECT_LT(halfSlide, 0.01f);
  EXPECT_LT(Role()->Object()->Forward().x, -0.99f);
  EXPECT_EQ(CountAllocations([&] { Frames(20); }), 0);

  Release();
  // He gets two frames to stop, because the comparison after it is exact.
  Frames(2);
  const Vec3 stood = PlayerAt();
  RunFor(3);
  EXPECT_EQ(PlayerAt(), stood);
  EXPECT_EQ(Playing(), "idle");
}

TEST_F(HousePlayer, AStoryTakesHimOverAndGivesHimBack) {
  EnterAndSettle();
  const Vec3 start = PlayerAt();
  Role()->StartStory_Idle();
  Walk("d", 0.2f);
  Role()->EndStory_Idle();
  Role()->StartStory_Move();
  Walk("d", 0.2f);
  EXPECT_EQ(PlayerAt(), start);
  Role()->aniCtr()->ChangeState(ERoleAniStatus::Talk, 1);
  Frames();
  Role()->EndStory_Move();
  EXPECT_EQ(Playing(), "talk") << "the arms would drop in one frame";
  Role()->RefreshRoleSkin();
  HoldKey("d");
  RunFor(0.2f);
  // At 3 units per second he could cover 0.6 in this time, so 0.4 leaves room for setting off.
  EXPECT_GT(PlayerAt().x, start.x + 0.4f);
  Role()->RefreshRoleSkin();
  Frames(2);
  EXPECT_EQ(Playing(), "move");
  ASSERT_EQ(Role()->DisplaySex(), ESex::男);
  Role()->aniCtr()->Init(ESex::女);
  Frames(2);
  EXPECT_EQ(Playing(), "move") << "a new controller starts afresh and must be set to walking again";
}

}  // namespace

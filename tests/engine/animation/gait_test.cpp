// Tests the shipped animations on the shipped characters.
#include "engine/animation/animator.h"
#include "engine/animation/poise.h"
#include "engine/assets/assets.h"
#include "support/game_test.h"

namespace engine {
namespace {

// Short frames make the moment of touching the ground exact enough for limits of a few
// millimetres.
constexpr float kFineFrame = 0.005f;
constexpr float kWalkSpeed = 3;  // at playback speed 1

class GaitTest : public GameTestBase {
 protected:
  // Moves first and then runs the frame, so the animation sees the step it has to match. At speed
  // 3 that is 0.015 a frame.
  void Walk(float speed) {
    role->SetPosition(role->Position() + kForward * (speed * kFineFrame));
    Frames(1, kFineFrame);
  }

  // The furthest that any point of the left sole slides over the ground while the foot carries weight.
  float Slide(std::string_view state, float speed, float legPlayback) {
    constexpr Vec3 kSole[] = {{0, -0.1f, -0.095f}, {0, -0.1f, 0.185f}};  // heel and toe
    constexpr float kTouches = 0.005f;
    const Track& walk = *LoadNow<Motion>("motion/humanoid.motion")->Find("legs/walk");
    // The part of a pass, from x to y, in which the left foot bears weight.
    const Vec2 carries = walk.down.Get("foot.L");
    const SceneObject* foot = role->FindInChildren("foot.L");
    Walk(speed);
    animator->Play(state);
    // Where heel and toe came down, kept separately because the heel lands and lifts at another
    // time than the toe.
    std::optional<Vec3> planted[std::size(kSole)];
    float slide = 0;
    int touches = 0;
    for (int frame = 1; frame <= 300; frame++) {
      Walk(speed);
      // The test works out the place in the pass by itself, so legPlayback has to match the speed
      // at which the legs really play.
      const float time = walk.TimeInPass(frame * kFineFrame * legPlayback, true);
      for (size_t point = 0; point < std::size(kSole); point++) {
        const Vec3 place = foot->ToWorld(kSole[point]);
        if (time < carries.x || time > carries.y || place.y > kTouches) {
          // A lifted point forgets its place. Otherwise the next step would be measured from the
          // last one and the stride would count as sliding.
          planted[point].reset();
          continue;
        }
        if (!planted[point]) planted[point] = place;
        // Height is left out, only the way over the ground counts.
        slide = std::max(slide, Length(Flat(place - *planted[point])));
        touches++;
      }
    }
    // With no touches the slide would stay 0 and pass without having measured anything.
    EXPECT_GT(touches, 100);
    return slide;
  }

  // The role is the node that gets moved and the model below it is the one that is animated, as
  // the tests push the first and watch the bones of the second.
  SceneObject* role = Spawn(R"({"nodes": [{"name": "model", "model": "character", "who": "worker",
    "components": [{"type": "Animator", "controller": "motion/worker.controller"}],
    "nodes": [{"name": "人物操作工具_草坪割草机", "below": "hand.L", "active": false}]}]})");
  Animator* animator = role->GetInChildren<Animator>();
};

TEST_F(GaitTest, AStandingFootDoesNotSlide) {
  constexpr float kMaxSlide = 0.005f;
  EXPECT_LT(Slide("walk_base", kWalkSpeed, 1), kMaxSlide);
  EXPECT_GT(Slide("walk_base", 2.2f, 1), 0.05f) << "legs that move by time must only fit one walking speed";
  EXPECT_LT(Slide("移动砸家具", 2.2f, 2.2f / kWalkSpeed), kMaxSlide)
      << "legs that move by distance must fit any walking speed";
  animator->SetSpeed(1.2f);
  // At playback 1.2 the legs fit 1.2 times the walking speed, 3.6.
  EXPECT_LT(Slide("move_with_tool", 1.2f * kWalkSpeed, 1.2f), kMaxSlide);
}

TEST_F(GaitTest, GroundLegsComeToStand) {
  animator->SetTrigger("work_cut_grass_bush_left");
  for (int i = 0; i < 70; i++) Walk(2);
  RunFor(0.3f);
  // The ankle is 0.1 above the sole, so this height means that the foot is flat on the ground.
  for (const char* foot : {"foot.L", "foot.R"})
    EXPECT_NEAR(role->NeedInChildren(foot)->Position().y, 0.1f, 0.01f);
}

TEST_F(GaitTest, AStandingRoleStepsOnlyWhenItIsPushedOverTheGround) {
  // Pushes the role for the given number of frames but watches for 40, since a step may come late.
  // The role's own height and the 0.1 of a standing foot are taken off, so that only the lift
  // remains.
  const auto lifted = [&](Vec3 step, int frames) {
    float highest = 0;
    for (int frame = 0; frame < 40; frame++) {
      if (frame < frames) role->SetPosition(role->Position() + step);
      Frames();
      highest = std::max(highest, role->NeedInChildren("foot.L")->Position().y - role->Position().y - 0.1f);
    }
    return highest;
  };
  Frames(10);
  // The push covers 1.2 units over 30 frames. The cases below are too short, too sudden or not
  // along the ground, and the feet must stay down.
  EXPECT_GT(lifted(kRight * 0.04f, 30), 0.05f);
  EXPECT_LT(lifted(kRight * 0.01f, 3), 0.01f) << "a nudge";
  EXPECT_LT(lifted(kRight * 0.5f, 1), 0.01f) << "placed";
  EXPECT_LT(lifted((kRight + kUp) * 0.04f, 30), 0.01f) << "in the air";
}

TEST_F(GaitTest, WheelsRollOnWhileTheMotorShakesThem) {
  SceneObject* mower = Spawn(R"({"model": "mower", "components": [
    {"type": "ClipPlayer", "motion": "motion/things.motion", "clip": "mower_works"}]})");
  const SceneObject* wheel = mower->FindInChildren("wheel_back.L");
  Frames();
  const Quat before = wheel->LocalRotation();
  for (int frame = 0; frame < 10; frame++) {
    // For a wheel with radius 0.17, this way is half its circumference, so ten frames turn it by
    // 180 degrees. The shaking up and down cancels out and must add nothing.
    mower->SetPosition(mower->Position() + kForward * (0.17f * glm::pi<float>() / 10) +
                       kUp * (frame % 2 ? 0.003f : -0.003f));
    Frames();
  }
  EXPECT_GT(Angle(before, wheel->LocalRotation()), 170) << "half a turn";
}

TEST_F(GaitTest, TheFeetContinueFromOneWalkToTheNext) {
  // The twin keeps to the first walk and shows where the feet would be without the change.
  SceneObject* twin = Copy(role);
  animator->SetTrigger("walk_base");
  twin->NeedInChildren<Animator>()->SetTrigger("walk_base");
  Frames(17);
  animator->SetTrigger("move_with_tool");
  for (int frame = 0; frame < 10; frame++) {
    Frames();
    ASSERT_LT(
        Distance(role->NeedInChildren("foot.R")->Position(), twin->NeedInChildren("foot.R")->Position()),
        1e-4);
  }

  const float pass = LoadNow<Motion>("motion/humanoid.motion")->Find("arms/free_walk")->length;
  const Vec3 left = twin->NeedInChildren("hand.L")->Position();
  // 50 frames that make up exactly half a pass, after which the right hand must be where the left
  // one was. The mirroring at x 0 works because the twin was never moved from there.
  Frames(50, pass / 2 / 50);
  EXPECT_LT(Distance(twin->NeedInChildren("hand.R")->Position(), left * Vec3(-1, 1, 1)), 0.01f)
      << "the right arm must swing like the left one";
}

TEST_F(GaitTest, AHeldToolKeepsFreeHandsStill) {
  SceneObject* mower = role->FindInChildren("人物操作工具_草坪割草机");
  mower->SetActive(true);
  for (const char* trigger : {"idle_base", "walk_base"}) {
    animator->SetTrigger(trigger);
    RunFor(0.2f);
    for (int frame = 0; frame < 50; frame++) {
      Frames();
      // The role itself stays in place, so the tool's position in the world can be compared with a
      // fixed one.
      ASSERT_LT(Distance(mower->Position(), {-0.19f, 0.8f, 0.5f}), 0.005f) << trigger;
    }
  }
}

TEST_F(GaitTest, TheHeadLeadsTurnsAndTheBodyFollowsStepsSmoothly) {
  SceneObject* twin = Copy(role);
  // Added after copying, so the twin turns without it and its head shows the plain direction.
  role->Child(0)->Add<Poise>();
  const auto headLead = [&] {
    return SignedAngle(Flat(twin->NeedInChildren("head")->Forward()),
                       Flat(role->NeedInChildren("head")->Forward()), kUp);
  };
  for (int frame = 0; frame < 15; frame++) {
    // 6 degrees a frame up to 84, for both alike, so a difference between the heads can only come
    // from Poise.
    for (SceneObject* person : {role, twin}) person->SetEulerAngles({0, 6.f * frame, 0});
    Frames();
  }
  EXPECT_GT(headLead(), 15);
  role->SetPosition({0, 0.1f, 0});
  Frames();
  // The role jumps up by 0.1 at once, but after one frame the body may have done less than half of
  // it.
  EXPECT_LT(role->Child(0)->Position().y, 0.05f);
  RunFor(1);
  EXPECT_NEAR(headLead(), 0, 0.1f);
  EXPECT_NEAR(role->Child(0)->Position().y, 0.1f, 1e-4);
}

TEST_F(GaitTest, ChangingStatesAllocatesNothing) {
  const auto work = [&] {
    for (const char* trigger : {"walk_base", "move_with_tool", "broke_move_furniture", "idle_base"}) {
      animator->ResetTriggers();
      animator->SetTrigger(trigger);
      // 120 frames are 0.6 seconds, time to get through the change of state and into the new walk.
      for (int i = 0; i < 120; i++) Walk(kWalkSpeed);
    }
  };
  work();  // the first run may allocate, to remember events that no component handles
  EXPECT_EQ(CountAllocations(work), 0);
}

}  // namespace
}  // namespace engine

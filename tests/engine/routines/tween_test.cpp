/*
 * Runs tweens frame by frame and checks their values, their callbacks and what ends them early.
 * Bar makes a tween without a target that reads and writes the fixture's own number, and callbacks
 * leave words in calls. The timing relies on frames of 0.02 s, so a tween of 0.2 s takes 10 of
 * them.
 */
#include "engine/routines/tween.h"

#include <stdexcept>

#include "support/game_test.h"

namespace engine {
namespace {

class TweenTest : public GameTestBase {
 protected:
  Tween Bar(float to, float seconds) {
    return Tween::Float(nullptr, [this] { return bar; }, [this](float value) { bar = value; }, to, seconds);
  }

  float bar = 0;
  std::vector<std::string> calls;
};

TEST_F(TweenTest, ReadsItsStartAtTheFirstTick) {
  bar = 0.3f;
  Bar(1, 1);
  // Had the start been read on creation, the first tick would pull the value back towards 0.3.
  // Read at the first tick, it goes from 1 to 1.
  bar = 1;
  for (int frame = 0; frame < 60; frame++) {
    Frames();
    ASSERT_EQ(bar, 1);
  }
}

TEST_F(TweenTest, EasesAndEndsOnTime) {
  const std::pair<Ease, float> halfWays[] = {
      {Ease::Linear, 0.5f},  {Ease::InSine, 0.2929f}, {Ease::OutSine, 0.7071f}, {Ease::InOutSine, 0.5f},
      {Ease::InQuad, 0.25f}, {Ease::OutQuad, 0.75f},  {Ease::InBack, -0.0877f}, {Ease::OutBack, 1.0877f}};
  for (const auto& [ease, halfWay] : halfWays) {
    bar = 0;
    const Tween tween = Bar(1, 0.2f).SetEase(ease).SetDelay(0.1f);
    // 10 frames make 0.2 s, of which 0.1 s is delay, so half of the duration has passed. InSine,
    // for example, gives 1 - cos(45°) = 0.2929. Another 5 frames reach the end at 0.3 s.
    Frames(10);
    EXPECT_NEAR(bar, halfWay, 1e-3) << EnumName(ease);
    Frames(5);
    EXPECT_EQ(bar, 1);
    EXPECT_FALSE(tween.IsRunning());
  }
}

TEST_F(TweenTest, WithoutADurationItStepsAndEndsAtTheFirstTick) {
  Bar(5, 0).OnStep([&] { calls.push_back(Concat("step ", bar)); }).OnComplete([&] {
    calls.push_back("end");
  });
  EXPECT_THAT(calls, IsEmpty());
  Frames(3);
  EXPECT_THAT(calls, ElementsAre("step 5", "end"));
}

TEST_F(TweenTest, RunsWhileHiddenAndEndsSilentlyWithItsTarget) {
  SceneObject* tile = SceneObject::Create("tile");
  SceneObject* lost = SceneObject::Create("lost");
  tile->SetActive(false);
  Tween::Float(tile, [this] { return bar; }, [this](float glow) { bar = glow; }, 12, 0.5f);
  Tween::Jump(lost, {1, 0, 0}, 2, 0.3f).OnComplete([&] { calls.push_back("lost"); });
  Frames(2);
  EXPECT_GT(bar, 0);

  tile->SetActive(true);
  Tween::Move(tile, {3, 0, 0}, 0.3f).OnComplete([&] { calls.push_back("tile"); });
  // The jump loses its target before its time is up, so its OnComplete is not called.
  Destroy(lost);
  RunFor(1);
  EXPECT_THAT(calls, ElementsAre("tile"));
  EXPECT_EQ(tile->Position(), Vec3(3, 0, 0));
}

TEST_F(TweenTest, JumpEndsExactlyWhileTheParentMovesOn) {
  SceneObject* back = SceneObject::Create("back");
  SceneObject* stacked = SceneObject::Create("stacked", back);
  SceneObject* thrown = SceneObject::Create("thrown", back);
  Tween::LocalJump(stacked, {0.1f, 0.7f, 0}, 2, 0.4f);
  Tween::Jump(thrown, {4, 0, 4}, 2, 0.4f);
  for (int frame = 1; frame <= 20; frame++) {
    back->SetPosition({0.25f * frame, 0, 0});
    Frames();
    // The start is read in the first frame, when the parent has already carried the object to x =
    // 0.25. Halfway to 4 is 2.125, and the parent's later moves do not count; the full jump height
    // of 2 is reached here.
    if (frame == 10) EXPECT_LT(Distance(thrown->Position(), {2.125f, 2, 2}), 1e-4);
  }
  EXPECT_EQ(stacked->LocalPosition(), Vec3(0.1f, 0.7f, 0));
  EXPECT_TRUE(SamePosition(thrown->Position(), {4, 0, 4}));
}

TEST_F(TweenTest, KillingCompletesNothingAndCallbacksMayStartMore) {
  SceneObject* tile = SceneObject::Create("tile");
  Tween::Scale(tile, Vec3(2), 0.1f).OnComplete([&] {
    // The move is due in the same tick but comes after the scaling, so it is killed before its
    // last step and x stays below 9. The hundred new tweens are added while the running ones are
    // being worked through.
    KillTweens(tile);
    for (int i = 0; i < 100; i++) Tween::Rotate(tile, {0, 90, 0}, 0.1f);
  });
  Tween::LocalMove(tile, {9, 0, 0}, 0.1f).OnComplete([&] { calls.push_back("moved"); });
  Bar(1, 1).SetId("bar").OnComplete([&] { calls.push_back("bar"); });
  // Killed before its first tick, the tween leaves the value at 0 rather than jumping to its end.
  KillTweens("bar");
  RunFor(2);
  EXPECT_THAT(calls, IsEmpty());
  EXPECT_EQ(bar, 0);
  EXPECT_LT(tile->LocalPosition().x, 9);
  EXPECT_LT(Distance(tile->Forward(), kRight), 1e-4);
}

TEST_F(TweenTest, AFailingOneEndsAlone) {
  Tween::Timer(nullptr, 1).OnStep([] { throw std::runtime_error("broken"); });
  Bar(1, 0.1f);
  RunFor(0.2f);
  EXPECT_EQ(bar, 1);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken")));
}

TEST_F(TweenTest, ReplacingABarAllocatesNothing) {
  const auto play = [&] {
    for (int i = 0; i < 60; i++) {
      KillTweens("the bar of the whole level");
      Bar(0.01f * i, 1).SetId("the bar of the whole level");
      if (i % 3 == 0) Frames();
    }
  };
  // The first two rounds let storage grow to the size it needs; only the third is counted. The id
  // is too long for the buffer inside a usual std::string, so a copy made anew each time would
  // show up.
  play();
  play();
  EXPECT_EQ(CountAllocations(play), 0);
}

}  // namespace
}  // namespace engine

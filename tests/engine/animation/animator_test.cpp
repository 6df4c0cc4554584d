/*
 * Checks how controllers and single clips move nodes, switch them on and off and call events,
 * using small objects written as JSON. The tests start a state with a trigger or Play, advance a
 * known number of frames and compare the pose with the value worked out from the track. Tracks add
 * to the rest pose of a node, and much of the code is about when that rest pose comes back: after
 * hiding, without a controller, in a copy, or when the screen changes in mid-move. The positions
 * fit a default frame of 0.02 seconds.
 */
#include "engine/animation/animator.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "engine/interface/rectangle.h"
#include "support/game_test.h"
#include "support/probe.h"

namespace engine {
namespace {

// Counts the Knock events of a clip and can destroy its own object from inside such a call, which
// is the hardest moment for the player.
class Ear : public Component {
 public:
  // Registers Knock by name, as the tracks name their events in text.
  static void Describe(Type<Ear>& type) { type.Calls<&Ear::Knock>(); }
  void Knock() {
    knocks++;
    // Must stay the last step, because this component goes away together with its object.
    if (leaves) DestroyNow(Object());
  }

  int knocks = 0;
  bool leaves = false;
};

// The face rests at x 1. "up" raises it by 2 within a second and switches the glow on halfway, and
// "far" shifts it by 10. A trigger bears the name of the state it leads to. "once" can only be
// entered from "far", plays at double speed and goes on to "rest", and "hidden" needs the number
// hide to be 1.
constexpr std::string_view kTip = R"({
  "nodes": [{"name": "face", "at": [1, 0, 0]}, {"name": "glow", "active": false}],
  "components": [{"type": "Animator", "controller": {
    "tracks": {
      "up": {"length": 1, "move": {"face": [[0], [1, 0, 2, "line"]]}, "active": {"glow": [[0, 0], [0.5, 1]]}},
      "far": {"length": 0, "move": {"face": [[0, 10]]}},
      "knock": {"length": 0.1, "loop": true, "events": {"Knock": 0}}
    },
    "states": {
      "rest": {},
      "can_buy_near": {"track": "up", "clip": "rise"},
      "far": {"track": "far", "blend": 0.2},
      "once": {"track": "up", "speed": 2, "from": ["far"], "then": "rest"},
      "hidden": {"track": "far", "when": {"hide": 1}},
      "knock": {"track": "knock"}
    }}}]})";

class AnimatorTest : public GameTestBase {
 protected:
  Vec3 Face() const { return tip->Child(0)->LocalPosition(); }

  // Declared before animator, whose initializer uses it.
  SceneObject* tip = Spawn(kTip);
  Animator* animator = tip->Get<Animator>();
};

TEST_F(AnimatorTest, ValuesSetWhileHiddenAreKeptAndHidingResetsTheState) {
  tip->SetActive(false);
  animator->SetTrigger("can_buy_near");
  Frames();
  tip->SetActive(true);
  Frames(30);
  // The name is also accepted with the layer in front. 30 frames are 0.6 seconds, so the face is
  // up by 1.2 and the glow, due at 0.5, is on.
  EXPECT_TRUE(animator->IsInState("Base Layer.can_buy_near"));
  EXPECT_LT(Distance(Face(), {1, 1.2f, 0}), 1e-4);
  EXPECT_TRUE(tip->Child(1)->IsActive());

  // If this number outlived the hiding, the animator would enter "hidden" in the next frame
  // instead of staying at rest.
  animator->SetInt("hide", 1);
  animator->SetEnabled(false);  // keeps the pose until the object is hidden
  tip->SetActive(false);
  tip->SetActive(true);
  animator->SetEnabled(true);
  Frames();
  EXPECT_EQ(animator->StateName(), "rest");
  EXPECT_EQ(animator->GetInt("hide"), 0);
  EXPECT_EQ(Face(), Vec3(1, 0, 0));
  EXPECT_FALSE(tip->Child(1)->IsActive());
}

TEST_F(AnimatorTest, ATriggerWaitsUntilItIsUsed) {
  animator->SetTrigger("once");
  Frames(5);
  EXPECT_EQ(animator->StateName(), "rest");
  // "once" was refused while the state was "rest". Now that its source state plays, the waiting
  // trigger is taken in the next frame and used up.
  animator->Play("far");
  Frames();
  EXPECT_EQ(animator->StateName(), "once");
  EXPECT_EQ(animator->GetInt("once"), 0);
  // The track of one second takes half a second at speed 2, so the state has ended and moved on.
  RunFor(0.56f);
  EXPECT_EQ(animator->StateName(), "rest");

  animator->SetTrigger("far");
  animator->ResetTriggers();
  Frames();
  EXPECT_EQ(animator->StateName(), "rest");
}

TEST_F(AnimatorTest, TimeKeepsGrowingAndSwitchingOffHoldsThePose) {
  EXPECT_EQ(animator->ClipLength("rise"), 1);
  // A clip is found by its whole name only, and an unknown one has length 0.
  EXPECT_EQ(animator->ClipLength("ris"), 0);
  animator->Play("can_buy_near");
  animator->SetSpeed(2);
  Frames(10);
  animator->SetEnabled(false);
  Frames(10);
  // 10 frames at speed 2 are 0.4 seconds of the clip, a height of 0.8. The 10 frames while it was
  // switched off add nothing.
  EXPECT_NEAR(Face().y, 0.8f, 1e-4);
  animator->SetEnabled(true);
  Frames(65);
  // 75 frames have counted by now: 75 * 0.02 * 2 = 3. The state's time runs on past the end of the
  // clip while the pose stays at its last key.
  EXPECT_NEAR(animator->StateTime(), 3, 1e-4);
  EXPECT_EQ(Face().y, 2);

  // Without a controller there is no state, triggers lead nowhere and the face returns to its
  // rest.
  animator->SetController(nullptr);
  animator->SetTrigger("far");
  Frames();
  EXPECT_EQ(animator->StateName(), "");
  EXPECT_EQ(Face().y, 0);
}

TEST_F(AnimatorTest, FadesWithoutAJumpAlsoWhenCutShort) {
  Frames();
  animator->SetTrigger("far");
  Frames(5);
  // Half of the 0.2 second blend: midway between 1 and 11.
  EXPECT_NEAR(Face().x, 6, 1e-3);
  animator->CrossFade("rest", 0.2f);
  Frames();
  // The new fade must start from the mixed pose, not from either of the two states.
  EXPECT_NEAR(Face().x, 6, 0.2);
  Frames(10);
  EXPECT_EQ(Face().x, 1);
}

TEST_F(AnimatorTest, CallsAnEventOnceAPassAtAnyFrameRate) {
  Ear* ear = tip->Add<Ear>();
  // Each pair lasts 0.95 seconds, so the passes begin at 0, 0.1 and so on up to 0.9: ten knocks,
  // even when a single frame spans several passes.
  for (const auto& [count, seconds] : {std::pair(190, 0.005f), {19, 0.05f}, {2, 0.475f}}) {
    ear->knocks = 0;
    animator->Play("knock");
    Frames(count, seconds);
    EXPECT_EQ(ear->knocks, 10) << seconds;
  }
  const Ref<SceneObject> kept = tip;
  ear->leaves = true;
  // This frame spans several knocks, and the first one destroys the object. The animator must not
  // go on with the others.
  Frames(1, 0.5f);
  EXPECT_FALSE(kept);
}

TEST_F(AnimatorTest, AnAbsurdSpeedNeitherHangsNorLasts) {
  const Ear* ear = tip->Add<Ear>();
  for (const float speed : {NAN, INFINITY, 1e30f}) {
    animator->Play("knock");
    animator->SetSpeed(speed);
    const int before = ear->knocks;
    Frames(10);
    EXPECT_GT(ear->knocks, before) << speed;
    // NaN and infinity are reported once each, not once a frame, and 1e30 is accepted as it is
    // finite. The clip keeps knocking in all three cases.
    EXPECT_EQ(TakeErrors().size(), std::isfinite(speed) ? 0 : 1) << speed;
  }
}

TEST_F(AnimatorTest, ACopyInMidMoveAndAMovedNodeKeepTheirRest) {
  animator->Play("can_buy_near");
  Frames(20);
  SceneObject* copy = Copy(tip);
  // Moving a node that is being animated moves its rest. The track then ends 2 above the new
  // place, while the copy, made in mid-move, must know the old rest and not the pose it was copied
  // in.
  tip->Child(0)->SetLocalPosition({5, 0, 0});
  RunFor(1);
  EXPECT_EQ(copy->Child(0)->LocalPosition(), Vec3(1, 0, 0));
  EXPECT_EQ(Face(), Vec3(5, 2, 0));
}

TEST_F(AnimatorTest, ASlidingSheetKeepsItsPlaceWhenTheScreenChanges) {
  SceneObject* view =
      Spawn(R"({"nodes": [{"name": "sheet"}], "components": [{"type": "Animator", "controller": {
    "tracks": {"in": {"length": 1, "move": {"sheet": [[0, 0, -900], [1, "line"]]}}},
    "states": {"in": {"track": "in"}}}}], "active": false})");
  Rectangle* screen = view->Add<Rectangle>();
  Rectangle* sheet = view->Child(0)->Add<Rectangle>();
  sheet->SetAnchors({0.5f, 0}, {0.5f, 0});
  // The slide starts 900 below this place, at -600, and after 0.3 seconds it is still at about
  // -330, so the size changes while the sheet is moving.
  sheet->SetAnchoredPosition({0, 300});

  for (const bool isHiddenAtOnce : {false, true}) {
    view->SetActive(true);
    RunFor(0.3f);
    ASSERT_LT(sheet->AnchoredPosition().y, 0);
    screen->SetSize({1080, isHiddenAtOnce ? 1920 : 2400.7f});
    // In the second round the view is hidden before another frame can run, so the place has to be
    // restored by the hiding itself.
    if (isHiddenAtOnce) view->SetActive(false);
    RunFor(1);
    EXPECT_NEAR(sheet->AnchoredPosition().y, 300, 0.01f) << isHiddenAtOnce;
    view->SetActive(false);
  }
}

TEST_F(AnimatorTest, MistakesAreNamedAndTheRestPlays) {
  SetContent("bad.controller",
             R"({"motion": "gone.motion",
    "tracks": {"a": {"length": 1, "turn": {"x": [[0, "sideways"]]}}, "b": {"length": 2}},
    "states": {"one": {"track": "a", "then": "nowhere"}, "two": {"track": "b"}}})");
  EXPECT_EQ(LoadNow<AnimatorController>("bad.controller")->ClipLength("two"), 2);
  // One mistake leads to the next: track a is dropped for its unknown curve, so state one finds no
  // track. State two is unaffected and keeps its length of 2.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("bad.controller, field motion[0]"), HasSubstr("sideways"),
                                        HasSubstr("no track is called a"), HasSubstr("nowhere")));
}

TEST_F(AnimatorTest, GoingBackToRestWhileBeingHiddenSwitchesNothingOn) {
  SceneObject* lamp = Spawn(R"({"nodes": [{"name": "arm", "nodes": [{"name": "bulb"}]}],
    "components": [{"type": "Animator", "controller": {
      "tracks": {"dark": {"length": 1, "active": {"bulb": [[0, 0]]}}}, "states": {"dark": {"track": "dark"}}}}]})");
  SceneObject* bulb = lamp->FindInChildren("bulb");
  bulb->Add<Probe>();
  Frames();
  // Drops what the bulb recorded when the track switched it off, so that only the hiding is looked
  // at.
  Probe::TakeTrace();
  lamp->SetActive(false);
  // The bulb gets its own switch back, but it is under a hidden lamp, so its components must not
  // notice.
  EXPECT_TRUE(bulb->IsActiveSelf());
  EXPECT_THAT(Probe::TakeTrace(), IsEmpty());
}

using ClipPlayerTest = GameTestBase;

TEST_F(ClipPlayerTest, HiddenWhileSwitchedOffItStillBeginsAnew) {
  SceneObject* blade = Spawn(R"({"components": [{"type": "ClipPlayer", "clip": "go", "motion": {"tracks": {
    "go": {"length": 1, "move": {"self": [[0], [1, 10, "line"]]}}}}}]})");
  Frames(20);
  blade->Need<ClipPlayer>()->SetEnabled(false);
  blade->SetActive(false);
  blade->SetActive(true);
  blade->Need<ClipPlayer>()->SetEnabled(true);
  Frames(5);
  // 5 frames from the start give 1. Going on from the 20 frames before would give 5.
  EXPECT_NEAR(blade->Position().x, 1, 1e-4);
}

// OnPageNext is an operation of the task book, which is missing here. "step" isn't an operation, so nobody
// needs to handle it.
TEST_F(ClipPlayerTest, ACallThatNobodyAnswersIsReportedOnce) {
  Spawn(R"({"name": "page", "components": [{"type": "ClipPlayer", "clip": "turn", "motion": {"tracks": {
    "turn": {"length": 0.1, "loop": true, "events": {"OnPageNext": 0.05, "step": 0.05}}}}}]})");
  RunFor(1);
  // The clip passes about ten times in this second, yet the line may appear only once.
  EXPECT_EQ(std::ranges::count(logLines, "page: its clip calls OnPageNext, which none of its components has"),
            1);
  EXPECT_FALSE(Logged("step"));
}

TEST_F(ClipPlayerTest, PlaysBothWaysAndHoldsItsLastPose) {
  SceneObject* curtain =
      Spawn(R"({"components": [{"type": "ClipPlayer", "clip": "fall", "motion": {"tracks": {
    "fall": {"length": 0.4, "move": {"self": [[0], [0.4, 4, "line"]]}, "events": {"Knock": 0.4}}}}}]})");
  ClipPlayer* player = curtain->Get<ClipPlayer>();
  Ear* ear = curtain->Add<Ear>();
  Frames(5);
  player->SetEnabled(false);
  Frames(5);
  player->SetEnabled(true);
  Frames(5);
  // 10 of the 15 frames count, 0.2 of 0.4 seconds, which is half the way.
  EXPECT_NEAR(curtain->Position().x, 2, 1e-4);
  RunFor(1);
  EXPECT_EQ(curtain->Position().x, 4);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(ear->knocks, 1);

  // With a negative speed, Play begins at the end: from 4 back to 3 after 0.1 seconds. The event
  // at 0.4 lies on that starting point and is called once more.
  player->speed = -1;
  player->Play();
  Frames(5);
  EXPECT_NEAR(curtain->Position().x, 3, 1e-4);
  RunFor(1);
  EXPECT_EQ(curtain->Position().x, 0);
  EXPECT_EQ(ear->knocks, 2);
}

}  // namespace
}  // namespace engine

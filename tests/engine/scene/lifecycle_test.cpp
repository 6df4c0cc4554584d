/*
 * Pins down the order in which components wake, are enabled, start, run and are destroyed, also
 * when callbacks change the scene meanwhile. Probes write "name moment" lines to a shared trace,
 * and TakeTrace hands these over and empties it, so each check sees only what came after the last
 * one. Probe::When attaches a reaction to such a line, which lets a test step in at an exact
 * moment. Waking and enabling happen while an active object is being made; starting waits for the
 * next frame.
 */
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "engine/scene/scenes.h"
#include "support/game_test.h"
#include "support/probe.h"

namespace {

constexpr engine::TypeRow kTypes[] = {&engine::TypeOf<Probe>};
constexpr char kFamily[] = R"({"name": "a", "components": [{"type": "Probe"}], "nodes": [
  {"name": "b", "components": [{"type": "Probe"}]}, {"name": "c", "components": [{"type": "Probe"}]}]})";

class Lifecycle : public GameTestBase {
 protected:
  // The scene texts name "Probe" as a type, so it has to be registered before a test spawns them.
  Lifecycle() { engine::AddTypes(kTypes); }

  static Probe* Make(const char* name, SceneObject* parent = nullptr) {
    return SceneObject::Create(name, parent)->Add<Probe>();
  }
};

TEST_F(Lifecycle, AFrameRunsStartsStepFrameRoutinesLateFrameAndDestruction) {
  Probe* a = Make("a");
  a->tracesFrames = Make("b")->tracesFrames = true;
  Delay(a, 0, [] { Probe::trace->push_back("routine"); });
  // Destroy only marks the object: it still goes through the whole frame, and its disable and
  // destroy come last.
  Destroy(a->Object());
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a wake", "a enable", "b wake", "b enable"));
  Frames();
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a start", "b start", "a step", "b step", "a frame", "b frame",
                                              "routine", "a late", "b late", "a disable", "a destroy"));
}

TEST_F(Lifecycle, ComponentsAddedInAFrameStartBeforeTheirFirstPhysicsStep) {
  Probe::When("a frame", [](Probe* a) {
    // The reaction comes in each frame, though "a" does not trace its frames; the counter lets
    // only the first one make something.
    if (a->number++ == 0) Make("late")->tracesFrames = true;
  });
  Make("a");
  Frames();
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a wake", "a enable", "a start", "late wake", "late enable"));
  Frames();
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("late start", "late step", "late frame", "late late"));
}

TEST_F(Lifecycle, ComponentsAddedInOnStartStartInTheSamePassAfterTheOthers) {
  Probe::When("a start", [](Probe*) { Make("c"); });
  Make("a");
  Make("b");
  Probe::TakeTrace();
  Frames();
  // "c" wakes inside the start of "a" but lines up behind "b" for its own start, still in the same
  // frame.
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a start", "c wake", "c enable", "b start", "c start"));
}

TEST_F(Lifecycle, AChildSwitchedOffByItsWakingParentWakesAtItsFirstActivation) {
  Probe::When("a wake", [](Probe* a) { a->Object()->NeedChild("b")->SetActive(false); });
  SceneObject* a = Spawn(kFamily);
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a wake", "a enable", "c wake", "c enable"));
  a->SetActive(false);
  // Under an inactive parent this sets only the child's own switch. The child wakes when the
  // parent is switched on again, in its place between "a" and "c", while "c" is merely enabled and
  // does not wake twice.
  a->Child(0)->SetActive(true);
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a disable", "c disable"));
  EXPECT_TRUE(a->Child(0)->IsActiveSelf() && !a->Child(0)->IsActive());
  a->SetActive(true);
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a enable", "b wake", "b enable", "c enable"));
}

TEST_F(Lifecycle, ASecondCopyThatGivesUpOnWakingLeavesTheFirstUnharmed) {
  const Ref<SceneObject> first = Spawn(kFamily);
  Probe::When("a wake", [](Probe* a) { DestroyNow(a->Object()); });
  Probe::TakeTrace();
  EXPECT_EQ(Spawn(kFamily), nullptr);
  // The root was never enabled, so it gets no disable, and the children never woke, so they are
  // not told of their destruction.
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a wake", "a destroy"));
  Frames();
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a start", "b start", "c start"));
  EXPECT_THAT(engine::SceneRoots(), testing::Contains(first.Get()));
}

TEST_F(Lifecycle, DestroyedChildrenCountUntilTheFrameEndsAndMovedOnesLeaveAtOnce) {
  SceneObject* a = Spawn(kFamily);
  const Ref<SceneObject> old = a->Child(0);
  for (SceneObject* child : a->Children()) Destroy(child);
  for (const char* name : {"x", "y", "z"}) SceneObject::Create(name, a);
  // The two children marked for destruction still count beside the three new ones: 2 + 3 = 5.
  EXPECT_EQ(a->ChildCount(), 5);
  a->NeedChild("y")->SetParent(nullptr);
  EXPECT_EQ(a->ChildCount(), 4);
  EXPECT_TRUE(old);
  Frames();
  EXPECT_THAT(a->Children(), ElementsAre(a->FindChild("x"), a->FindChild("z")));
  // New objects may take over the freed place, and the old reference must not mistake one of them
  // for its own.
  for (int i = 0; i < 10; ++i) Make("takes a freed slot");
  EXPECT_FALSE(old);
}

TEST_F(Lifecycle, AnythingMayBeDestroyedFromAnyCallback) {
  const std::function<void(Probe*)> deeds[] = {
      [](Probe* probe) { DestroyNow(probe); },
      [](Probe* probe) { DestroyNow(probe->Object()); },
      [](Probe* probe) { DestroyNow(probe->Object()->Root()); },
      [](Probe* probe) { DestroyNow(probe->Object()->Root()->FindChild("c")); },
      [](Probe* probe) { Make("orphan", probe->Object()); },
  };
  for (const char* moment : {"wake", "enable", "start", "step", "frame", "late", "disable", "destroy"}) {
    for (const auto& deed : deeds) {
      // Without this the reactions of earlier rounds would go on acting in later ones.
      Probe::reactions->clear();
      Probe::When(Concat("b ", moment), deed);
      const Ref<SceneObject> a = Spawn(kFamily);
      Frames();
      // The deed may have destroyed the family already, in which case the reference is empty here.
      Destroy(a);
      Frames();
      const std::vector<std::string> trace = Probe::TakeTrace();
      for (const char* name : {"a", "b", "c", "orphan"}) {
        const auto count = [&](const char* what) {
          return std::ranges::count(trace, Concat(name, " ", what));
        };
        // Whatever the deed did, each wake needs its destroy and each enable its disable. Equal
        // counts also cover objects that never woke, with 0 on both sides.
        EXPECT_EQ(count("wake"), count("destroy")) << name << " after " << moment;
        EXPECT_EQ(count("enable"), count("disable")) << name << " after " << moment;
      }
      EXPECT_THAT(engine::SceneRoots(), IsEmpty());
    }
  }
}

TEST_F(Lifecycle, ACopyPointsInnerReferencesAtItselfAndKeepsOuterOnes) {
  SceneObject* original = Spawn(kFamily);
  Probe* outside = Make("outside");
  Probe* added = original->Add<Probe>();
  added->number = 7;
  added->node = original->Child(1);
  added->others = {original->Child(0)->Get<Probe>(), outside};
  original->Child(1)->SetActive(false);

  const SceneObject* copy = Copy(original, outside->Object(), {1, 2, 3});
  // The copied root has two probes, the one from the text and the one added above, which is at
  // index 1.
  const Probe* twin = copy->GetAll<Probe>().at(1);
  EXPECT_EQ(twin->number, 7);
  EXPECT_EQ(twin->node, copy->Child(1));
  EXPECT_THAT(twin->others, ElementsAre(copy->Child(0)->Get<Probe>(), outside));
  EXPECT_FALSE(copy->Child(1)->IsActiveSelf());
  EXPECT_EQ(copy->Position(), Vec3(1, 2, 3));
  // Four probes were copied, two on the root and one on each child. The switched-off child is left
  // out unless inactive objects are asked for.
  EXPECT_EQ(copy->GetAllInChildren<Probe>().size(), 3u);
  EXPECT_EQ(copy->GetAllInChildren<Probe>(true).size(), 4u);
}

TEST_F(Lifecycle, ACallbackThatThrowsIsLoggedWithItsPathAndEndsAlone) {
  // The node was never set, so using it throws inside the callback of "b"; "c" must start all the
  // same.
  Probe::When("b start", [](Probe* b) { b->node->SetActive(false); });
  Spawn(kFamily);
  Probe::TakeTrace();
  Frames();
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("a start", "b start", "c start"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("a/b: used a reference")));
}

TEST_F(Lifecycle, AHeldSceneAllowedEarlyWakesThenGivesNoticeThenStarts) {
  engine::SetContent("scenes/Next.scene",
                     R"({"nodes": [{"name": "new", "components": [{"type": "Probe"}]}]})");
  Make("old");
  Probe* kept = Make("kept");
  kept->Object()->KeepAcrossScenes();
  SceneObject* hidden = SceneObject::Create("hidden", kept->Object());
  hidden->SetActive(false);
  hidden->Add<Probe>();
  // The hidden probe was added to an inactive object and has not woken yet. It wakes while the old
  // scene is being taken down, before anything of the new one.
  Probe::When("old disable", [hidden](Probe*) { hidden->SetActive(true); });
  Frames();
  Probe::TakeTrace();
  // The listener reads the token only when it is called, by which time it has its value, and
  // removes itself from within its own call.
  const int token = engine::AddSceneLoadedListener([&](const std::string&) {
    Make("noticed");
    engine::RemoveSceneLoadedListener(token);
  });

  const auto load = engine::LoadSceneHeld("Next");
  load->allowActivation = true;
  Frames(2);
  EXPECT_TRUE(load->isDone);
  EXPECT_EQ(engine::ActiveSceneName(), "Next");
  EXPECT_THAT(Probe::TakeTrace(), ElementsAre("old disable", "old destroy", "hidden wake", "hidden enable",
                                              "new wake", "new enable", "noticed wake", "noticed enable",
                                              "hidden start", "new start", "noticed start"));

  const auto held = engine::LoadSceneHeld("Next");
  Frames(5);
  // Without permission the load stops at 0.9 and nothing of the new scene wakes.
  EXPECT_EQ(held->progress, 0.9f);
  EXPECT_THAT(Probe::TakeTrace(), IsEmpty());
}

TEST_F(Lifecycle, PauseAndQuitReachWhatIsKeptAcrossScenes) {
  std::vector<std::string> heard;
  for (const char* line : {"a pause", "a resume", "a quit", "a disable", "a destroy"}) {
    Probe::When(line, [&heard, line](Probe*) { heard.push_back(line); });
  }
  Make("a")->Object()->KeepAcrossScenes();
  game->SetPaused(true);
  // Pausing while already paused is not reported a second time, so "a pause" is heard once.
  game->SetPaused(true);
  game->SetPaused(false);
  Quit();
  EXPECT_THAT(heard, ElementsAre("a pause", "a resume", "a quit", "a disable", "a destroy"));
}

TEST_F(Lifecycle, SlowFramesArePlayedAsSeveralGameFrames) {
  const struct {
    int picturesASecond, gameFrames, steps;
  } cases[] = {{60, 60, 50}, {50, 50, 50}, {30, 60, 50}, {20, 60, 50}, {10, 30, 30}};
  Make("a")->tracesFrames = true;
  for (const auto& c : cases) {
    for (int i = 0; i < c.picturesASecond; ++i) game->Advance(1.f / c.picturesASecond);
    const std::vector<std::string> trace = Probe::TakeTrace();
    EXPECT_EQ(std::ranges::count(trace, "a frame"), c.gameFrames) << c.picturesASecond;
    EXPECT_EQ(std::ranges::count(trace, "a step"), c.steps) << c.picturesASecond;
  }
}

}  // namespace

/*
 * Checks when coroutines and delays hosted by a component resume, in which order, and what ends
 * them. Actor supplies the routines, and the tests hand it deeds that mostly append a word to the
 * fixture's trace, which is then compared with the expected order. Starting a routine runs it at
 * once up to its first real wait; from there on it goes forward only while frames are run.
 */
#include "engine/assets/content.h"
#include "engine/scene/scenes.h"
#include "support/game_test.h"

namespace {

using Deed = std::function<void()>;

class Actor : public Component {
 public:
  // The deed is taken by value because the coroutine keeps its parameters across the wait, when a
  // reference to the caller's temporary would dangle.
  Routine After(float seconds, Deed deed) {
    co_await Seconds(seconds);
    deed();
  }
  Routine Between(Deed before, Deed after) {
    const std::string onTheFrame(100, 'x');  // if it is freed too early or never, the sanitizer reports it
    before();
    EXPECT_EQ(onTheFrame.back(), 'x');
    co_await NextFrame();
    after();
  }
  // The many awaits of a routine that is already finished would overflow the stack if each one
  // left something on it. The deed then runs one routine deeper, so an exception from it has to
  // travel through the awaiting one.
  Routine Nested(Deed deed) {
    for (int i = 0; i < 100'000; ++i) co_await AtOnce();
    co_await After(0, deed);
  }
  Routine AtOnce() { co_return; }
  Routine Await(Task<int> task) { sum += co_await task; }
  Routine Count() {
    while (true) {
      co_await Until([] { return true; });
      co_await Seconds(0.03f);
      Object()->SetLocalPosition({++sum, 0, 0});
    }
  }
  void OnFrame() override {
    // The deed is taken out before it is called, so it runs in one frame only.
    if (inFrame) std::exchange(inFrame, nullptr)();
  }

  Deed inFrame;
  int sum = 0;
};

class Routines : public GameTestBase {
 protected:
  Deed Note(const char* what) {
    return [this, what] { trace.push_back(what); };
  }

  Ref<Actor> actor = SceneObject::Create("actor")->Add<Actor>();
  std::vector<std::string> trace;
};

TEST_F(Routines, NothingResumesInTheFrameInWhichItBeganToWait) {
  actor->inFrame = [&] {
    Delay(actor, 0, Note("delay"));
    actor->StartRoutine(actor->Between(Note("at once"), Note("routine")));
  };
  Frames();
  EXPECT_THAT(trace, ElementsAre("at once"));
  Frames();
  EXPECT_THAT(trace, ElementsAre("at once", "delay", "routine"));
}

TEST_F(Routines, DelaysGoByDueTimeAndRoutinesByOrderOfStarting) {
  Delay(actor, 0.1f, Note("d2"));
  Delay(actor, 0.09f, Note("d1"));
  Delay(actor, 0.1f, Note("d3"));
  actor->StartRoutine(actor->After(0.1f, Note("r1")));
  actor->StartRoutine(actor->After(0.09f, Note("r2")));
  // Four frames make 0.08 s, and the fifth makes everything due at once. Delays then go by due
  // time, with d2 before d3 as made, while r1 precedes r2 although it is due later.
  Frames(4);
  EXPECT_THAT(trace, IsEmpty());
  Frames();
  EXPECT_THAT(trace, ElementsAre("d1", "d2", "d3", "r1", "r2"));
}

TEST_F(Routines, OneThatEndsItsHostRunsOnToItsNextWait) {
  engine::SetContent("scenes/Next.scene", "{}");
  const Deed endings[] = {
      [&] { DestroyNow(actor->Object()); },
      [&] { actor->StopAllRoutines(); },
      [&] { actor->Object()->SetActive(false); },
  };
  for (const Deed& end : endings) {
    actor = SceneObject::Create("actor")->Add<Actor>();
    trace.clear();
    const Deed deed = [&] {
      end();
      engine::LoadScene("Next");
      trace.push_back("went on");
    };
    // Without this the scene change would end the host in each round, and a missing "resumed"
    // would prove nothing about the ending under test.
    actor->Object()->KeepAcrossScenes();
    const RoutineHandle handle = actor->StartRoutine(actor->Between(deed, Note("resumed")));
    // The handle is not empty although its routine was ended before StartRoutine returned.
    EXPECT_TRUE(handle && !handle.IsRunning());
    Frames(2);
    EXPECT_THAT(trace, ElementsAre("went on"));
    EXPECT_EQ(engine::ActiveSceneName(), "Next");
  }
}

TEST_F(Routines, TheyOutliveTheComponentsSwitchButNotTheObjects) {
  actor->StartRoutine(actor->After(0, Note("disabled")));
  actor->StartRoutine(actor->After(0.1f, Note("hidden")));
  actor->StartRoutine(actor->After(0, Note("stopped"))).Stop();
  actor->SetEnabled(false);
  Frames();
  actor->Object()->SetActive(false);
  // A refused routine does not even run its first part, so "inactive" is missing from the trace.
  // "hidden" is missing too: switching the object on again does not revive a routine.
  EXPECT_FALSE(actor->StartRoutine(actor->Between(Note("inactive"), Note("inactive"))).IsRunning());
  actor->Object()->SetActive(true);
  RunFor(1);
  EXPECT_THAT(trace, ElementsAre("disabled"));
  EXPECT_TRUE(Logged("cannot start on actor"));
}

TEST_F(Routines, AFailureDeepInsideEndsThatRoutineAlone) {
  const RoutineHandle failing = actor->StartRoutine(actor->Nested([] { throw std::runtime_error("broke"); }));
  actor->StartRoutine(actor->Nested(Note("other")));
  Frames();
  EXPECT_FALSE(failing.IsRunning());
  EXPECT_THAT(TakeErrors(), ElementsAre("actor: broke"));
  EXPECT_THAT(trace, ElementsAre("other"));
}

TEST_F(Routines, ATaskCompletesOnceAndCostsNoFrameWhenItIsDone) {
  actor->StartRoutine(actor->Await(Task<int>::Done(1)));
  EXPECT_EQ(actor->sum, 1);
  const Task<int> task;
  actor->StartRoutine(actor->Await(task));
  Frames(2);
  // The routine holds a copy of the task, yet completing this one wakes it, so copies share their
  // state. The second completion is ignored: 1 + 10 = 11.
  task.Complete(10);
  task.Complete(100);
  Frames();
  EXPECT_EQ(actor->sum, 11);
}

TEST_F(Routines, AFrameInWhichNothingIsCreatedAllocatesNothing) {
  actor->StartRoutine(actor->Count());
  Frames(5);
  EXPECT_EQ(CountAllocations([&] { Frames(50); }), 0);
  EXPECT_GT(actor->sum, 20);
  // Where nothing is counted, the zero above says nothing and the check below would fail.
  if (!AllocationsAreCounted()) GTEST_SKIP() << "this build counts no allocations";
  EXPECT_GT(CountAllocations([&] { SceneObject::Create("counted"); }), 0);
}

}  // namespace

/*
 * Exercises the framework's start, its launch components, the host's timers and the event bus.
 * Small components append letters to one shared per-run string as they wake or receive an event,
 * so a single comparison checks both who ran and in which order. The bus tests call
 * Tessel::Entrance() before they register listeners, and Rain() empties the string before it sends
 * its event.
 */
#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "framework/entrance.h"
#include "framework/framework_test.h"
#include "framework/tessel/event_system.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "state/save/game_data.h"

namespace {

PerRun<std::string> heard;

struct Everywhere : Component {
  static void Describe(Type<Everywhere>& type) { type.LaunchAlways(); }
  void OnWake() override { *heard += "E"; }
};

// Answers with the name of its object and then runs the optional hook, through which a test
// changes the bus while an event is still being delivered.
struct Gardener : Component {
  static void Describe(Type<Gardener>& type) {
    type.LaunchIn("Yard");
    type.Receives("Rain", &Gardener::OnRain);
  }
  void OnWake() override { *heard += "G"; }
  void OnRain(int) {
    *heard += Object()->name;
    if (then) then();
  }

  std::function<void()> then;
};

struct Apprentice : Gardener {};

struct Roofer : Component {
  static void Describe(Type<Roofer>& type) {
    type.LaunchIn("Yard");
    type.Receives("Rain", &Roofer::OnRain);
  }
  void OnWake() override { *heard += "R"; }
  void OnRain(int drops) { *heard += Concat("roof", drops); }
};

struct Unlisted : Component {
  static void Describe(Type<Unlisted>& type) { type.Receives("Rain", &Unlisted::OnRain); }
  void OnRain(int) { *heard += "u"; }
};

class CoreTest : public GameTestBase {
 protected:
  CoreTest() {
    // The row order matters: Gardener before Roofer is what makes G wake before R and puts
    // gardeners ahead of roofers on the bus.
    static constexpr engine::TypeRow kRows[] = {&engine::TypeOf<Gardener>, &engine::TypeOf<Everywhere>,
                                                &engine::TypeOf<Roofer>};
    engine::AddTypes(kRows);
    engine::SetContent("scenes/Yard.scene", "{}");
    engine::SetContent("scenes/Street.scene", "{}");
  }

  template <class T>
  static T* Listening(const char* name) {
    T* receiver = SceneObject::Create(name)->Add<T>();
    EventSystem::AddEvent(receiver);
    return receiver;
  }

  static std::string Rain() {
    heard->clear();
    EventSystem::goEvent("Rain", {3});
    return *heard;
  }
};

TEST_F(CoreTest, IsBuiltOnceAndAgainWhenItsRootIsGone) {
  EXPECT_EQ(LaunchComs::GetCom<Everywhere>(), nullptr);
  Tessel::Entrance();
  const Ref<SceneObject> root = *Core::RootNode;
  Listening<Gardener>("a");
  Tessel::Entrance();
  EXPECT_EQ(Core::RootNode->Get(), root.Get());
  EXPECT_EQ(Rain(), "a");
  EXPECT_NE(root->FindChild("UICanvas(Tessel)/top"), nullptr);

  DestroyNow(root);
  Tessel::Entrance();
  EXPECT_EQ(BehaviourSubstitute::instance()->Object(), Core::RootNode->Get());
  EXPECT_EQ(Rain(), "");
}

TEST_F(CoreTest, LaunchesInTheOrderOfTheTableAtEveryLoad) {
  OpenScene("Yard");
  Tessel::Entrance();
  // Everywhere wakes first although it is the second row; the pair bound to Yard follows in row
  // order. Going through Street and back adds just GR, which gives EGRGR.
  EXPECT_EQ(*heard, "EGR");
  const Ref<Everywhere> lasting = LaunchComs::GetCom<Everywhere>();
  const Ref<Roofer> first = LaunchComs::GetCom<Roofer>();
  EXPECT_EQ(first->Object()->name, "LaunchSequenceNode(ExistInScene)");

  OpenScene("Street");
  EXPECT_EQ(LaunchComs::GetCom<Roofer>(), nullptr);
  OpenScene("Yard");
  EXPECT_EQ(*heard, "EGRGR");
  EXPECT_NE(LaunchComs::GetCom<Roofer>(), nullptr);
  EXPECT_TRUE(lasting);
}

TEST_F(CoreTest, ARebuiltFrameworkLaunchesASceneOnlyOnce) {
  Tessel::Entrance();
  // Only the reference is dropped, the old root is not destroyed, so a load hook still active from
  // the first build would show up as GRGR.
  Core::RootNode = nullptr;
  Tessel::Entrance();
  heard->clear();
  OpenScene("Yard");
  EXPECT_EQ(*heard, "GR");
}

TEST_F(CoreTest, HostWaitsAcrossScenesAndStampsTheTimeOfAPause) {
  Tessel::Entrance();
  int calls = 0;
  // A wait of zero seconds is still deferred, so calls is 0 right after both requests. The waits
  // then have to survive the change of scene.
  BehaviourSubstitute::waitForSeconds(0, [&] { ++calls; });
  BehaviourSubstitute::waitForSeconds(1, [&] { ++calls; });
  EXPECT_EQ(calls, 0);
  OpenScene("Street");
  RunFor(1.1f);
  EXPECT_EQ(calls, 2);

  Time::Script(1'800'000'000);
  game->SetPaused(true);
  EXPECT_EQ(GameData::LastPlayTimeStamp(), 1'800'000'000);
  Time::Skip(60);
  Relaunch();
  EXPECT_EQ(GameData::LastPlayTimeStamp(), 1'800'000'060);
}

TEST_F(CoreTest, BusCallsByClassThenByRegistration) {
  Tessel::Entrance();
  Listening<Roofer>("");
  Gardener* a = Listening<Gardener>("a");
  Listening<Apprentice>("b");
  EventSystem::AddEvent(a);
  // The object a is registered twice, so it is called twice, with b in between. The roofer
  // registered first, but its class comes later. Removing a once takes its earliest entry and
  // leaves "ba".
  EXPECT_EQ(Rain(), "abaroof3");
  EventSystem::RemoveEvent(a);
  EXPECT_EQ(Rain(), "baroof3");
  DestroyNow(a->Object());
  Listening<Unlisted>("");
  EXPECT_EQ(Rain(), "broof3u");
}

TEST_F(CoreTest, BusChoosesItsListenersBeforeTheFirstCallAndPassesFailuresOn) {
  Tessel::Entrance();
  Gardener* a = Listening<Gardener>("a");
  Gardener* b = Listening<Gardener>("b");
  a->then = [&] {
    EventSystem::RemoveEvent(a);
    EventSystem::RemoveEvent(b);
    EventSystem::AddEvent(SceneObject::Create("")->Add<Roofer>());
    EventSystem::goEvent("Rain", {1});
  };
  // The hook removes b and adds a roofer in mid-delivery. The nested event reaches just the
  // roofer, with 1, while the outer one still calls b and leaves the new roofer out.
  EXPECT_EQ(Rain(), "aRroof1b");

  EventSystem::AddEvent(b);
  b->then = [] { throw std::runtime_error("leak"); };
  EXPECT_THROW(Rain(), std::runtime_error);
  EXPECT_EQ(*heard, "b");
  b->then = nullptr;
  EXPECT_EQ(Rain(), "broof3");
  EXPECT_ANY_THROW(EventSystem::goEvent("Rain"));
}

TEST_F(CoreTest, BootComponentReceivesOnlyAfterItsLoad) {
  SceneObject::Create("boot")->Add<Entrance>();
  Frames();
  const auto isHeard = [this] {
    EventSystem::goEvent("velatestEvent", {7, std::string("x")});
    return Logged("testEvent7x");
  };
  EXPECT_FALSE(isHeard());
  EXPECT_TRUE(RunUntil(isHeard));
}

}  // namespace

/*
 * Checks how EventUtil orders, adds, removes and drops listeners, through one event whose
 * listeners write into a shared string, so that the order of calls reads as text. Each Ear
 * registers with itself as the target, and Go empties the string before it dispatches. As targets
 * are components, destroying one or changing the listeners during a dispatch is covered too.
 */
#include "framework/vela/event_util.h"

#include "framework/vela/event_behaviour.h"
#include "support/game_test.h"

namespace {

struct Ear : Component {
  void Hear(const EventArgs& event) {
    *heard += event.args.empty() ? Object()->name : Concat(event.At<int>(0));
  }

  std::string* heard = nullptr;
};

class EventUtilTest : public GameTestBase {
 protected:
  Ear* MakeEar(const char* name) {
    Ear* ear = SceneObject::Create(name)->Add<Ear>();
    ear->heard = &heard;
    return ear;
  }
  static void Listen(Ear* ear) { EventUtil::AddListener("Go", {ear, &Ear::Hear}, ear); }
  std::string Go(const std::vector<std::any>& args = {}) {
    heard.clear();
    EventUtil::DispatchEvent("Go", args);
    return heard;
  }

  std::string heard;
  Ear* a = MakeEar("a");
  Ear* b = MakeEar("b");
};

TEST_F(EventUtilTest, TargetsKeepThePlaceOfTheirFirstRegistration) {
  Listen(a);
  Listen(b);
  Listen(a);
  EXPECT_EQ(Go(), "aab");
  EXPECT_EQ(Go({4}), "444");
  EXPECT_EQ(CountAllocations([this] { Go(); }), 0);
  EventUtil::RemoveListener("Go", {a, &Ear::Hear}, a);
  EXPECT_EQ(Go(), "ab");
  EventUtil::RemoveListener("Go", {a, &Ear::Hear}, a);
  // Both registrations are gone, yet the emptied entry counts until the target itself is removed.
  EXPECT_TRUE(EventUtil::HasListener("Go", a));
  EventUtil::RemoveListener(a);
  EXPECT_FALSE(EventUtil::HasListener("Go", a));
  EXPECT_TRUE(EventUtil::HasListener("Go"));
  Listen(a);
  // Even after its removal, a returns to its old place before b.
  EXPECT_EQ(Go(), "ab");
  DestroyNow(a->Object());
  EXPECT_EQ(Go(), "b");
  b->Add<Vela::Event::EventBehaviour>();
  EXPECT_FALSE(EventUtil::HasListener("Go"));
}

TEST_F(EventUtilTest, AHandlerMayAddAndRemoveListeners) {
  // The change runs ahead of a's and b's own listeners. A second listener for the waiting b is
  // heard at once (abb), a new target isn't (ab).
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[this] { EventUtil::RemoveListener(a); }, "ab"},
      {[this] { EventUtil::RemoveListener(b); }, "a"},
      {[this] { Listen(b); }, "abb"},
      {[this] { Listen(MakeEar("c")); }, "ab"},
      {[this] {
         EventUtil::Clear();
         Listen(MakeEar("c"));
         Listen(b);
       },
       "a"},
      {[this] { DestroyNow(a->Object()); }, "b"}};
  for (const auto& [change, expected] : cases) {
    EventUtil::Clear();
    EventUtil::AddListener("Go", [&change](const EventArgs&) { change(); }, a);
    Listen(a);
    Listen(b);
    EXPECT_EQ(Go(), expected);
  }
}

TEST_F(EventUtilTest, AFailureEndsTheDispatchAndReachesTheSender) {
  // Go passes no arguments, so At throws before a is reached.
  EventUtil::AddListener("Go", [](const EventArgs& event) { event.At<int>(0); }, this);
  Listen(a);
  EXPECT_THROW(Go(), std::out_of_range);
  EXPECT_EQ(heard, "");
}

}  // namespace

#include "engine/host/host.h"

#include <sys/resource.h>

#include <thread>

#include "engine/assets/describe.h"
#include "engine/host/device.h"
#include "engine/host/main_loop.h"
#include "engine/host/screen.h"
#include "engine/host/window.h"
#include "support/game_test.h"

namespace {

using engine::Host;
using HostTest = GameTestBase;

struct Mailbox : Component {
  void Hear(std::string text) { heard.push_back(text); }
  void OnFrame() override {
    if (std::exchange(posts, false)) Host::Post("mailbox", "Hear", "from a frame");
  }
  static void Describe(Type<Mailbox>& type) {
    type.Calls<&Mailbox::Hear>();
    type.Call("Secret", &Mailbox::Hear);
  }

  bool posts = false;
  std::vector<std::string> heard;
};

TEST_F(HostTest, MessagesArriveInOrderInALaterFrame) {
  Mailbox* mailbox = SceneObject::Create("mailbox")->Add<Mailbox>();
  Host::Allow("mailbox", "Hear");
  Host::Post("mailbox", "Hear", "first");
  std::thread([] { Host::Post("mailbox", "Hear", "from a thread"); }).join();
  mailbox->posts = true;
  EXPECT_THAT(mailbox->heard, IsEmpty());
  Frames();
  EXPECT_THAT(mailbox->heard, ElementsAre("first", "from a thread"));
  Frames();
  EXPECT_THAT(mailbox->heard, ElementsAre("first", "from a thread", "from a frame"));
}

TEST_F(HostTest, OnlyAllowedMessagesAreDeliveredAndNoneReachesTheNextRun) {
  const Mailbox* mailbox = SceneObject::Create("mailbox")->Add<Mailbox>();
  Host::Allow("mailbox", "Hear");
  Host::Allow("nobody", "Hear");
  Host::Post("mailbox", "Secret", "");
  Host::Post("nobody", "Hear", "");
  Frames();
  EXPECT_THAT(mailbox->heard, IsEmpty());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("not allowed"), HasSubstr("nobody takes")));

  Host::Post("mailbox", "Hear", "late");
  Relaunch();
  Frames();
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(HostTest, TheNetworkIsCheckedAnewEachTime) {
  engine::Device::Info().networkReachable.reset();
  if (!engine::Device::IsNetworkReachable()) GTEST_SKIP() << "this machine has no network to lose";

  // A process that isn't allowed to open sockets finds no network.
  rlimit usual;
  ASSERT_EQ(getrlimit(RLIMIT_NOFILE, &usual), 0);
  const rlimit none{0, usual.rlim_max};
  ASSERT_EQ(setrlimit(RLIMIT_NOFILE, &none), 0);
  const bool wasReachableMeanwhile = engine::Device::IsNetworkReachable();
  ASSERT_EQ(setrlimit(RLIMIT_NOFILE, &usual), 0);

  EXPECT_FALSE(wasReachableMeanwhile);
  EXPECT_TRUE(engine::Device::IsNetworkReachable());
}

TEST_F(HostTest, SoftwareRenderersAreToldFromGraphicsChips) {
  using engine::Window;
  EXPECT_FALSE(Window::HasGpu("llvmpipe (LLVM 19.1.7, 256 bits)"));
  EXPECT_FALSE(Window::HasGpu("zink Vulkan 1.4(llvmpipe (LLVM 19.1.7, 256 bits) (MESA_LLVMPIPE))"));
  EXPECT_TRUE(Window::HasGpu("Mali-G52 (Panfrost)"));
}

TEST_F(HostTest, OneLateFrameDoesNotDelayTheNextOnes) {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::microseconds kFrameTime{16'667}, kLate{300};
  const Clock::time_point start;
  Clock::time_point due = start;
  for (int picture = 0; picture < 100; ++picture) due = engine::NextFrameTime(due, due + kLate);
  EXPECT_EQ(due - start, 100 * kFrameTime);

  const Clock::time_point afterAHitch = due + std::chrono::seconds(2);
  due = engine::NextFrameTime(due, afterAHitch);
  EXPECT_EQ(due, afterAHitch) << "after a hitch the next frame is due at once";
  EXPECT_EQ(engine::NextFrameTime(due, afterAHitch), afterAHitch + kFrameTime);
  const Clock::time_point early = due - kFrameTime / 2;
  EXPECT_EQ(engine::NextFrameTime(due, early), early + kFrameTime) << "a display may refresh sooner";
}

TEST_F(HostTest, AHeadlessRunEndsAtItsTimeOrWhenTheGameQuits) {
  EXPECT_EQ(RunMainLoop(*game, {.headless = true, .width = 300, .height = 400, .endAfterSeconds = 2}), 0);
  EXPECT_EQ(Time::FrameCount(), 120);
  EXPECT_EQ(engine::Screen::Size(), Vec2(300, 400));

  Delay(SceneObject::Create("quitter")->Add<Mailbox>(), 1, [] { engine::Quit(3); });
  EXPECT_EQ(RunMainLoop(*game, {.headless = true}), 3);
}

}  // namespace

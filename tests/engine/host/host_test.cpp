/*
 * Tests the host layer from outside: messages posted by name, the network check, renderer names,
 * window events, frame pacing and the headless main loop. Posted messages and pushed SDL events
 * wait in queues, so a test has to run frames before it can see their effect. The window test
 * compares pixels counted from the lower left, while SDL gives points or fractions counted from
 * the upper left. Rejected messages are read back through TakeErrors().
 */
#include "engine/host/host.h"

#include <SDL2/SDL_events.h>
#include <sys/resource.h>

#include <thread>

#include "engine/assets/describe.h"
#include "engine/host/device.h"
#include "engine/host/display.h"
#include "engine/host/main_loop.h"
#include "engine/host/screen.h"
#include "engine/host/window.h"
#include "engine/input/input.h"
#include "support/game_test.h"

// Replaces SDL's own function. Invisible windows have one pixel per point, but here they get two, like a
// window on a sharp display.
void SDL_GL_GetDrawableSize(SDL_Window* window, int* width, int* height) {
  SDL_GetWindowSize(window, width, height);
  *width *= 2;
  *height *= 2;
}

namespace {

using engine::Host;
using HostTest = GameTestBase;

struct Mailbox : Component {
  void Hear(std::string text) { heard.push_back(text); }
  void OnFrame() override {
    // The exchange clears the flag while reading it, so setting `posts` once sends one message,
    // not one per frame.
    if (std::exchange(posts, false)) Host::Post("mailbox", "Hear", "from a frame");
  }
  static void Describe(Type<Mailbox>& type) {
    type.Calls<&Mailbox::Hear>();
    // The component accepts this second name for the same method, so a rejected "Secret" shows the
    // effect of Host's own list and not of a missing method.
    type.Call("Secret", &Mailbox::Hear);
  }

  bool posts = false;
  std::vector<std::string> heard;
};

TEST_F(HostTest, MessagesArriveInOrderInALaterFrame) {
  Mailbox* mailbox = SceneObject::Create("mailbox")->Add<Mailbox>();
  Host::Allow("mailbox", "Hear");
  Host::Post("mailbox", "Hear", "first");
  // Joining at once fixes the order of the two posts; without it the thread could come first.
  std::thread([] { Host::Post("mailbox", "Hear", "from a thread"); }).join();
  // The mailbox posts during the next frame. That message must wait for the frame after it, so the
  // first Frames() delivers two messages and the second one delivers the third.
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
  // This name is allowed although no object bears it, so its message passes the first check and
  // fails at delivery. That gives two different errors, in the order of the posts.
  Host::Allow("nobody", "Hear");
  Host::Post("mailbox", "Secret", "");
  Host::Post("nobody", "Hear", "");
  Frames();
  EXPECT_THAT(mailbox->heard, IsEmpty());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("not allowed"), HasSubstr("nobody takes")));

  // No frame runs between this post and the relaunch, so the message is still waiting when the run
  // ends.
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
  // Lowers just the soft limit. An ordinary process can't raise its hard limit again, so it must
  // stay as it was for the restoring call to work.
  const rlimit none{0, usual.rlim_max};
  ASSERT_EQ(setrlimit(RLIMIT_NOFILE, &none), 0);
  // The result is kept and judged later, so that nothing else has to run while new file
  // descriptors are refused.
  const bool wasReachableMeanwhile = engine::Device::IsNetworkReachable();
  ASSERT_EQ(setrlimit(RLIMIT_NOFILE, &usual), 0);

  EXPECT_FALSE(wasReachableMeanwhile);
  EXPECT_TRUE(engine::Device::IsNetworkReachable());
}

TEST_F(HostTest, SoftwareRenderersAreToldFromGraphicsChips) {
  using engine::Window;
  EXPECT_FALSE(Window::HasGpu("llvmpipe (LLVM 19.1.7, 256 bits)"));
  // The software renderer is named inside the brackets here, so looking at the start of the name
  // isn't enough.
  EXPECT_FALSE(Window::HasGpu("zink Vulkan 1.4(llvmpipe (LLVM 19.1.7, 256 bits) (MESA_LLVMPIPE))"));
  EXPECT_TRUE(Window::HasGpu("Mali-G52 (Panfrost)"));
}

TEST_F(HostTest, TheWindowPassesOnMouseFingerAndKeys) {
  using enum engine::TouchPhase;
  ASSERT_TRUE(engine::Display::EnsureContext());
  // Declared before `window`, so it is destroyed after it and the SDL window outlives its wrapper.
  const std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> invisible(
      SDL_CreateWindow("", 0, 0, 400, 800, SDL_WINDOW_HIDDEN), SDL_DestroyWindow);
  engine::Window window(invisible.get());
  const auto happens = [&](SDL_Event event) {
    SDL_PushEvent(&event);
    window.PumpEvents(/*wait=*/false);
    Frames();
  };

  // The window has 400 x 800 points and therefore 800 x 1600 pixels. The mouse at (100, 200) is at
  // pixel (200, 400) from the top, which is (200, 1600 - 400) = (200, 1200) from below. SDL gives
  // fingers as fractions of the window, so (0.25, 0.25) is the same place.
  const struct {
    const char* what;
    engine::TouchPhase phase;
    Vec2 place;                   // pixels from the lower left
    SDL_Event byMouse, byFinger;  // from the upper left
  } touches[] = {{"press",
                  Down,
                  {200, 1200},
                  {.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 100, .y = 200}},
                  {.tfinger = {.type = SDL_FINGERDOWN, .x = 0.25f, .y = 0.25f}}},
                 {"drag",
                  Move,
                  {600, 1200},
                  {.motion = {.type = SDL_MOUSEMOTION, .state = SDL_BUTTON_LMASK, .x = 300, .y = 200}},
                  {.tfinger = {.type = SDL_FINGERMOTION, .x = 0.75f, .y = 0.25f}}},
                 {"release",
                  Up,
                  {600, 400},
                  {.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_LEFT, .x = 300, .y = 600}},
                  {.tfinger = {.type = SDL_FINGERUP, .x = 0.75f, .y = 0.75f}}}};
  // The three steps make one gesture and depend on their order. After a release the next press
  // must again be the sole touch.
  for (const bool isMouse : {true, false}) {
    for (const auto& [what, phase, place, byMouse, byFinger] : touches) {
      SCOPED_TRACE(Concat(what, isMouse ? " by mouse" : " by finger"));
      happens(isMouse ? byMouse : byFinger);
      ASSERT_EQ(engine::Input::Touches().size(), 1) << "it is lost";
      const engine::Touch& touch = engine::Input::Touches()[0];
      EXPECT_EQ(touch.phase, phase);
      EXPECT_EQ(Concat(touch.position), Concat(place)) << "it counts in the wrong place";
    }
  }

  for (const SDL_Scancode key : {SDL_SCANCODE_W, SDL_SCANCODE_UP}) {
    SCOPED_TRACE(SDL_GetScancodeName(key));
    happens({.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = key}}});
    EXPECT_EQ(engine::Input::Axes(), Vec2(0, 1)) << "the key does nothing";
    happens({.key = {.type = SDL_KEYUP, .keysym = {.scancode = key}}});
    EXPECT_EQ(engine::Input::Axes(), Vec2(0)) << "the key still counts as held";
  }

  EXPECT_TRUE(window.hasFocus);
  happens({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
  EXPECT_FALSE(window.hasFocus) << "the game wouldn't pause";
}

TEST_F(HostTest, OneLateFrameDoesNotDelayTheNextOnes) {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::microseconds kFrameTime{16'667}, kLate{300};
  const Clock::time_point start;
  Clock::time_point due = start;
  // Every picture comes 300 microseconds late. If the next time were counted from the late moment,
  // 100 pictures would drift by 30 milliseconds; counted from the due time, they don't drift at
  // all.
  for (int picture = 0; picture < 100; ++picture) due = engine::NextFrameTime(due, due + kLate);
  EXPECT_EQ(due - start, 100 * kFrameTime);

  const Clock::time_point afterAHitch = due + std::chrono::seconds(2);
  due = engine::NextFrameTime(due, afterAHitch);
  EXPECT_EQ(due, afterAHitch) << "after a hitch the next frame is due at once";
  EXPECT_EQ(engine::NextFrameTime(due, afterAHitch), afterAHitch + kFrameTime);
  // Half a frame too early, the schedule moves forward with the display instead of holding on to
  // the old due time.
  const Clock::time_point early = due - kFrameTime / 2;
  EXPECT_EQ(engine::NextFrameTime(due, early), early + kFrameTime) << "a display may refresh sooner";
}

TEST_F(HostTest, AHeadlessRunEndsAtItsTimeOrWhenTheGameQuits) {
  // Two seconds at 60 frames per second make the 120 frames expected below.
  EXPECT_EQ(RunMainLoop(*game, {.headless = true, .width = 300, .height = 400, .endAfterSeconds = 2}), 0);
  EXPECT_EQ(Time::FrameCount(), 120);
  EXPECT_EQ(engine::Screen::Size(), Vec2(300, 400));

  // This run has no end time, so the delayed Quit() has to end it, and its argument becomes the
  // main loop's result. The mailbox merely owns the delay.
  Delay(SceneObject::Create("quitter")->Add<Mailbox>(), 1, [] { engine::Quit(3); });
  EXPECT_EQ(RunMainLoop(*game, {.headless = true}), 3);
}

}  // namespace

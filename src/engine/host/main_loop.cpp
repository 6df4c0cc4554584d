/*
 * Runs the game frame by frame, either with a fixed time step and no window, or in a window with
 * measured time. Both loops advance the engine until a time limit or a call to Quit ends them;
 * closing the window or a signal ends them as well. In a window each pass handles events, decides
 * on pausing, advances, draws, presents and sleeps until the next frame is due. RunMainLoop picks
 * the loop, may save a last screenshot, and returns the requested exit code.
 */
#include "engine/host/main_loop.h"

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <thread>

#include "engine/audio/mixer.h"
#include "engine/audio/recording.h"
#include "engine/audio/sound_output.h"
#include "engine/catch_up.h"
#include "engine/debug/log.h"
#include "engine/engine.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "engine/host/window.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::microseconds kFrameTime{16'667};
constexpr std::chrono::microseconds kSlack{1'500};  // the shortest time worth sleeping until the next frame
constexpr double kSettledSeconds = 1;               // after this, a new window has the focus or won't get it

PerRun<std::optional<int>> requestedExit;
// A signal handler may portably write only to an object of this kind, so it just sets the flag and
// the loop does the rest.
volatile std::sig_atomic_t interrupted = 0;

bool IsOver(const LoopSettings& settings, double secondsPlayed) {
  return requestedExit->has_value() ||
         (settings.endAfterSeconds && secondsPlayed >= *settings.endAfterSeconds);
}

// Returns false if the recording failed.
bool RunHeadless(Engine& engine, const LoopSettings& settings) {
  std::unique_ptr<Recording> recording;
  if (!settings.recording.empty()) {
    recording = Recording::Begin(settings.recording);
    if (!recording) return false;
  }
  if (settings.width > 0) Screen::SetSize(settings.width, settings.height);
  interrupted = 0;
  for (int number : {SIGINT, SIGTERM}) std::signal(number, [](int) { interrupted = 1; });
  const float frameSeconds = std::chrono::duration<float>(kFrameTime).count();
  // With a limit of 0.04 seconds the sum reaches 0.042 after two frames, and the game ends at
  // 0.033. Starting from 0 would add a third frame and end at 0.05, which is further off.
  double secondsPlayed = frameSeconds / 2;  // so that the game ends at the frame nearest to endAfterSeconds
  do {
    engine.Advance(frameSeconds);
    // Quit only notes the exit code; the loop's condition ends the game after this frame.
    if (recording && !recording->Add(frameSeconds)) Quit(EXIT_FAILURE);
    secondsPlayed += frameSeconds;
  } while (!interrupted && !IsOver(settings, secondsPlayed));
  // From here on a further Ctrl+C ends the process at once, even while the recording is being
  // finished.
  for (int number : {SIGINT, SIGTERM}) std::signal(number, SIG_DFL);
  // An interrupted run still finishes its recording, but exits with a failure unless another code
  // was requested earlier.
  if (interrupted) Quit(EXIT_FAILURE);
  if (!recording || recording->Finish()) return true;
  Error("The recording ", settings.recording, " cannot be written");
  return false;
}

void OpenSound() {
  std::unique_ptr<SoundOutput> output = SoundOutput::Open();
  if (!output) Warn("There is no sound device; playing without sound.");
  Mixer::SetOutput(std::move(output));
}

void RunInWindow(Engine& engine, Window& window, const LoopSettings& settings) {
  double secondsPlayed = 0;
  bool isPaused = false;
  // Set one frame back, so that the first frame advances the game by about 1/60 second instead of
  // nothing.
  Clock::time_point lastFrame = Clock::now() - kFrameTime, due = lastFrame;
  while (!window.closeRequested && !IsOver(settings, secondsPlayed)) {
    const bool wasPaused = isPaused;
    // While paused this blocks until an event arrives, so the loop doesn't spin. Each event then
    // leads to one redraw.
    window.PumpEvents(/*wait=*/wasPaused);
    // Without the focus the game pauses, except on the loading screen, where CatchesUp is false.
    isPaused =
        settings.pausesWithoutFocus && !window.hasFocus && secondsPlayed >= kSettledSeconds && CatchesUp();
    engine.SetPaused(isPaused);

    const Clock::time_point now = Clock::now();
    if (!isPaused) {
      // The first frame after a pause counts as one normal frame, because the time spent waiting
      // for events must not pass in the game.
      const float seconds = std::chrono::duration<float>(wasPaused ? kFrameTime : now - lastFrame).count();
      if (CatchesUp()) Graphics::AdaptResolution(seconds, window.DisplayRate());
      engine.Advance(seconds);
      secondsPlayed += seconds;
    }
    lastFrame = now;
    Display::Draw();
    window.Present();
    due = NextFrameTime(due, now);
    // Short remainders aren't slept through, since a sleep can overrun and make the frame late.
    if (Clock::now() < due - kSlack) std::this_thread::sleep_until(due);
  }
}

}  // namespace

int RunMainLoop(Engine& engine, const LoopSettings& settings) {
  // Declared out here so that the window still exists when the last screenshot is taken.
  std::unique_ptr<Window> window;
  if (settings.headless) {
    if (!RunHeadless(engine, settings)) return EXIT_FAILURE;
  } else {
    std::string error;
    window = Window::Open(settings.title, settings.width, settings.height, error);
    if (!window) {
      Error("Cannot start: ", error, "; --data DIR --headless --play-days 1 runs without one.");
      return EXIT_FAILURE;
    }
    OpenSound();
    RunInWindow(engine, *window, settings);
  }
  if (!settings.screenshotAtEnd.empty() && !Display::SaveScreenshot(settings.screenshotAtEnd))
    return EXIT_FAILURE;
  return requestedExit->value_or(EXIT_SUCCESS);
}

Clock::time_point NextFrameTime(Clock::time_point due, Clock::time_point now) {
  // In milliseconds, with due = 100: a frame begun at 103 gives 116.7, so the delay is caught up.
  // One begun at 130 gives 130, which means at once, and the missed frames are dropped. One begun
  // early at 95 gives 111.7.
  return std::clamp(due, now - kFrameTime, now) + kFrameTime;
}

void Quit(int exitCode) {
  // The first request wins, so a later Quit can't hide an earlier failure.
  if (!requestedExit->has_value()) requestedExit = exitCode;
}

}  // namespace engine

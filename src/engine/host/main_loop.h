#pragma once

#include <chrono>
#include <optional>
#include <string>

namespace engine {

class Engine;

struct LoopSettings {
  bool headless = false;
  std::string title;
  int width = 0;  // if either is 0, the window gets its default size
  int height = 0;
  bool pausesWithoutFocus = true;  // in a window
  std::optional<float> endAfterSeconds;
  std::string screenshotAtEnd;  // a PNG file
  std::string recording;        // a WAV file to record all sounds to; headless only
};

// Plays frames until the window is closed, the process is told to end or Quit is called: 60 a second in a
// window, or one right after the other when headless. Returns the exit code.
int RunMainLoop(Engine& engine, const LoopSettings& settings);

void Quit(int exitCode = 0);  // after this frame

// The time at which to draw the next frame, if the last one was due at `due` and began at `now`. A late frame
// doesn't shift the schedule, unless it is late by more than one frame.
std::chrono::steady_clock::time_point NextFrameTime(std::chrono::steady_clock::time_point due,
                                                    std::chrono::steady_clock::time_point now);

}  // namespace engine

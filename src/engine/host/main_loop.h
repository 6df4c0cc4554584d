#pragma once

#include <chrono>
#include <optional>
#include <string>

namespace engine {

class Engine;

struct LoopSettings {
  bool headless = false;
  std::string title;
  int width = 0;  // with the height; 0 for the usual size
  int height = 0;
  std::optional<float> endAfterSeconds;
  std::string screenshotAtEnd;  // a PNG file
  std::string recording;        // a WAV file of all that is heard; only headless
};

// Plays frames until the window is closed, the process is told to end or Quit is called: 60 pictures a second
// in a window, or game frames back to back without one. Gives the exit code.
int RunMainLoop(Engine& engine, const LoopSettings& settings);

void Quit(int exitCode = 0);  // after this frame

// When to begin the picture after one that was due then and began now. Who wakes late doesn't put off all
// that follow, and makes up for no more than one picture.
std::chrono::steady_clock::time_point NextFrameTime(std::chrono::steady_clock::time_point due,
                                                    std::chrono::steady_clock::time_point now);

}  // namespace engine

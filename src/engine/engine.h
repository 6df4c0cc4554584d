#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>

#include "engine/assets/type_info.h"

namespace engine {

inline constexpr float kLongestGameFrame = 0.02f;

struct Settings {
  // No window and no sound; the clocks follow the frames, and equal runs give equal results.
  bool headless = true;
  std::filesystem::path contentFolder;  // empty: the shipped one
  std::filesystem::path dataFolder;     // where saves live
  std::span<const TypeRow> types;       // the game's, in their order
  std::optional<uint64_t> seed;         // without one: fixed when headless, else from the system
};

// One run of the game: starts the modules, plays frames, and leaves no state behind. One at a time.
// It begins with an empty scene; LoadScene brings the first real one at the end of the next frame.
class Engine {
 public:
  explicit Engine(const Settings& settings);
  Engine(const Engine&) = delete;
  ~Engine();

  // The time between two pictures, as one to three equal game frames; what is left over is dropped.
  void Advance(float seconds);
  void GameFrame(float seconds);  // exactly one, of any length

  void SetPaused(bool paused);  // tells the components; the caller plays no frames meanwhile

 private:
  void PlayFrame(float seconds);
  void PhysicsStep();
  void ChangeSceneIfDue();

  bool paused_ = false;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>

#include "engine/assets/type_info.h"

namespace engine {

inline constexpr float kLongestGameFrame = 0.02f;

struct Settings {
  // No window and no sound. Clocks advance by the length of each frame, so equal runs give equal results.
  bool headless = true;
  std::filesystem::path contentFolder;  // if empty, the content shipped with the game
  std::filesystem::path dataFolder;     // for the saves
  std::span<const TypeRow> types;       // those of the game; the engine adds its own
  std::optional<uint64_t> seed;         // if empty: fixed when headless, else random
};

// One run of the game: starts the modules, plays frames, and leaves no state behind. Only one can exist at a
// time. The scene is empty until LoadScene opens another, at the end of a frame.
class Engine {
 public:
  explicit Engine(const Settings& settings);
  Engine(const Engine&) = delete;
  ~Engine();

  // Plays the time since the last drawn frame as one to three equal game frames. Time beyond those is
  // dropped.
  void Advance(float seconds);
  void GameFrame(float seconds);  // plays a single game frame, however long

  void SetPaused(bool paused);  // notifies the components; the caller must not play frames while paused

 private:
  void PlayFrame(float seconds);
  void PhysicsStep();
  void ChangeSceneIfDue();

  bool paused_ = false;
};

}  // namespace engine

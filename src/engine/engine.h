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
  std::filesystem::path contentFolder;  // empty: the shipped one
  std::filesystem::path dataFolder;     // for the saves
  std::span<const TypeRow> types;       // the game's own, added to the engine's
  std::optional<uint64_t> seed;         // if empty: fixed when headless, else random
};

// One run of the game: starts the modules, plays frames, and leaves no state behind. Only one can exist at a
// time. It begins with an empty scene; LoadScene brings the first real one at the end of the next frame.
class Engine {
 public:
  explicit Engine(const Settings& settings);
  Engine(const Engine&) = delete;
  ~Engine();

  // Plays the time since the last drawn frame as one to three equal game frames. Time beyond those is
  // dropped.
  void Advance(float seconds);
  void GameFrame(float seconds);  // exactly one, of any length

  void SetPaused(bool paused);  // notifies the components; the caller must not play frames while paused

 private:
  void PlayFrame(float seconds);
  void PhysicsStep();
  void ChangeSceneIfDue();

  bool paused_ = false;
};

}  // namespace engine

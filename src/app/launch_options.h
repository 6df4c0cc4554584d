#pragma once

#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>

struct LaunchOptions {
  bool help = false;
  bool headless = false;
  bool verbose = false;
  bool park = false;    // plays the next special order instead of the day
  bool career = false;  // the automatic run also does the tasks
  std::string dataFolder;
  std::string scene;  // empty: the first of the project
  std::string build;  // the name of a build type; empty: as shipped
  int playDays = 0;   // levels for the automatic run to play; 0: a person plays
  std::string shotFile;
  std::string recording;
  std::string stageFolder;
  std::optional<float> afterSeconds;
  int width = 0;
  int height = 0;

  // The video build and LawnEffectsDemo overwrite the saved day, so by default each uses a separate folder.
  std::filesystem::path SaveFolder(const std::filesystem::path& playersFolder) const;

  bool EndsByItself() const;  // false if a person must end the game

  static LaunchOptions& Current();  // the options of this run; a test has the defaults

  // Empty, with one line in `error`, if an argument is invalid.
  static std::optional<LaunchOptions> Parse(std::span<const char* const> arguments, std::string& error);
  static std::string_view Help();
};

// The folders of src/ are layers: a file may only include its own folder and lower layers.
#include <fstream>
#include <map>
#include <set>

#include "engine/assets/content.h"

namespace {

// Folders with the same number may not include each other.
const std::map<std::string, int, std::less<>> kLayers = {
    {"engine", 0}, {"framework", 1}, {"sdk", 2},       {"state", 3}, {"characters", 4}, {"views", 4},
    {"level", 5},  {"staff", 5},     {"world_map", 5}, {"flow", 6},  {"demo", 7},       {"app", 8}};

// Every layer but the engine may include the bridges. So their headers must not include anything above
// kHighestInBridgeHeaders.
constexpr std::string_view kBridges = "bridges";
constexpr std::string_view kHighestInBridgeHeaders = "state";

using Include = std::pair<std::string, std::string>;  // the file, and the header it includes

// Before adding a row, try moving the data to a lower layer.
const std::set<Include> kExceptions = {
    // When the game is paused or quits, the framework's root saves the time at which offline earnings start.
    {"framework/tessel/core.cpp", "state/save/game_data.h"},
    // The advert hook logs whether the game skips adverts.
    {"sdk/sdk_wrap.cpp", "state/global_data.h"},
};

std::string_view FolderOf(std::string_view path) { return path.substr(0, path.find('/')); }

bool IsAllowed(std::string_view file, std::string_view header) {
  const std::string_view from = FolderOf(file), to = FolderOf(header);
  if (from == to) return true;
  if (to == kBridges) return from != "engine";
  const auto layerOf = [](std::string_view folder) { return kLayers.at(std::string(folder)); };
  if (from == kBridges) return file.ends_with(".cpp") || layerOf(to) <= layerOf(kHighestInBridgeHeaders);
  return layerOf(to) < layerOf(from);
}

TEST(SourceLayers, AllowLowerLayersButNotHigherOrNeighbouringOnes) {
  EXPECT_TRUE(IsAllowed("level/plot/a.cpp", "views/b.h"));
  EXPECT_TRUE(IsAllowed("state/a.cpp", "bridges/b.h"));
  EXPECT_TRUE(IsAllowed("bridges/a.cpp", "staff/b.h"));
  EXPECT_FALSE(IsAllowed("bridges/a.h", "views/b.h"));
  EXPECT_FALSE(IsAllowed("level/a.cpp", "staff/b.h"));
  EXPECT_FALSE(IsAllowed("state/a.h", "views/b.h"));
}

TEST(SourceLayers, OnlyTheListedIncludesBreakTheRule) {
  constexpr std::string_view kDirective = "#include \"";
  const std::filesystem::path sources = engine::ShippedContentFolder() / "../src";
  std::set<Include> exceptions;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
    if (!entry.is_regular_file()) continue;
    const std::string file = entry.path().lexically_relative(sources).generic_string();
    ASSERT_TRUE(kLayers.contains(FolderOf(file)) || FolderOf(file) == kBridges) << file << " is in no layer";
    EXPECT_FALSE(file.ends_with("_test.cpp")) << file << " is named like a test";
    std::ifstream text(entry.path());
    for (std::string line; std::getline(text, line);) {
      if (!line.starts_with(kDirective)) continue;
      const size_t end = line.find('"', kDirective.size());
      const std::string header = line.substr(kDirective.size(), end - kDirective.size());
      ASSERT_TRUE(exists(sources / header) && !header.starts_with('.'))
          << file << " must name " << header << " by its path below src/";
      if (!IsAllowed(file, header)) exceptions.emplace(file, header);
    }
  }
  EXPECT_THAT(exceptions, testing::ContainerEq(kExceptions));
}

}  // namespace

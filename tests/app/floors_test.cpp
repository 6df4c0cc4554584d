// The folders of src/ are floors: a file includes its own folder and the floors below it.
#include <fstream>
#include <map>
#include <set>

#include "engine/assets/content.h"
#include "support/game_test.h"

namespace {

// Folders of one number stand side by side.
const std::map<std::string, int, std::less<>> kFloors = {
    {"engine", 0}, {"framework", 1}, {"sdk", 2},       {"state", 3}, {"characters", 4}, {"views", 4},
    {"level", 5},  {"staff", 5},     {"world_map", 5}, {"flow", 6},  {"demo", 7},       {"app", 8}};

// The staircase: anyone may call the bridges, so their headers must not bring anything from above this floor.
constexpr std::string_view kBridges = "bridges";
constexpr std::string_view kHighestInBridgeHeaders = "state";

using Include = std::pair<std::string, std::string>;  // the file, and the header it includes

// Before adding a row, try moving the data down a floor.
const std::set<Include> kUpstairs = {
    // The framework's root is who hears of pause and quit, from which offline earnings count.
    {"framework/tessel/core.cpp", "state/save/game_data.h"},
    // The advert hook logs the game's switch for skipping adverts.
    {"sdk/sdk_wrap.cpp", "state/global_data.h"},
};

std::string_view FolderOf(std::string_view path) { return path.substr(0, path.find('/')); }

bool IsAllowed(std::string_view file, std::string_view header) {
  const std::string_view from = FolderOf(file), to = FolderOf(header);
  if (from == to) return true;
  if (to == kBridges) return from != "engine";
  const auto floorOf = [](std::string_view folder) { return kFloors.at(std::string(folder)); };
  if (from == kBridges) return file.ends_with(".cpp") || floorOf(to) <= floorOf(kHighestInBridgeHeaders);
  return floorOf(to) < floorOf(from);
}

TEST(Floors, TellDownstairsFromUpstairsAndSideways) {
  EXPECT_TRUE(IsAllowed("level/plot/a.cpp", "views/b.h"));
  EXPECT_TRUE(IsAllowed("state/a.cpp", "bridges/b.h"));
  EXPECT_TRUE(IsAllowed("bridges/a.cpp", "staff/b.h"));
  EXPECT_FALSE(IsAllowed("bridges/a.h", "views/b.h"));
  EXPECT_FALSE(IsAllowed("level/a.cpp", "staff/b.h"));
  EXPECT_FALSE(IsAllowed("state/a.h", "views/b.h"));
}

TEST(Floors, OnlyTheListedIncludesGoUpstairs) {
  constexpr std::string_view kDirective = "#include \"";
  const std::filesystem::path sources = engine::ShippedContentFolder() / "../src";
  std::set<Include> upstairs;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
    if (!entry.is_regular_file()) continue;
    const std::string file = entry.path().lexically_relative(sources).generic_string();
    ASSERT_TRUE(kFloors.contains(FolderOf(file)) || FolderOf(file) == kBridges) << file << " is on no floor";
    EXPECT_FALSE(file.ends_with("_test.cpp")) << file << " is named like a test";
    std::ifstream text(entry.path());
    for (std::string line; std::getline(text, line);) {
      if (!line.starts_with(kDirective)) continue;
      const size_t end = line.find('"', kDirective.size());
      const std::string header = line.substr(kDirective.size(), end - kDirective.size());
      ASSERT_TRUE(exists(sources / header) && !header.starts_with('.'))
          << file << " must name " << header << " by its path below src/";
      if (!IsAllowed(file, header)) upstairs.emplace(file, header);
    }
  }
  EXPECT_THAT(upstairs, testing::ContainerEq(kUpstairs));
}

}  // namespace

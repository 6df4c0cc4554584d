#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>

// Writes the save of a new player with this much gold. No game may be using the folder.
// On the command line: tools/give_gold.
inline void WriteGoldSave(const std::filesystem::path& dataFolder, uint64_t gold = 5000) {
  std::filesystem::create_directories(dataFolder);
  std::filesystem::remove(dataFolder / "save.json.previous");
  std::ofstream(dataFolder / "save.json") << R"({"Player": {"gold": ")" << gold << R"("}})";
}

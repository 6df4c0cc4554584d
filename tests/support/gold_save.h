#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>

// Makes the folder that of a new player who owns this much gold. No game may be running on it.
// By hand: tools/give_gold.
inline void WriteGoldSave(const std::filesystem::path& dataFolder, uint64_t gold = 5000) {
  std::filesystem::create_directories(dataFolder);
  std::filesystem::remove(dataFolder / "save.json.previous");
  std::ofstream(dataFolder / "save.json") << R"({"Player": {"gold": ")" << gold << R"("}})";
}

#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/json.h"

// Finds and reads the files in content/. An address is a file's path within that folder.
// A folder's catalog.json holds many small assets in one file: {"IconMoney.png": {...}} defines the asset
// FOLDER/IconMoney.png, whose source is that JSON.
// labels.json lists the addresses of each label in order. An address that ends in "/" stands for all files
// below that folder.
namespace engine {

bool HasAddress(std::string_view address);
std::vector<std::string> AddressesBelow(std::string_view prefix);  // sorted; "" returns all

// Each key is an address or a label. Returns the addresses that the keys stand for, in order and without
// duplicates. Unknown keys are ignored.
std::vector<std::string> FindAddresses(std::span<const std::string> keys);

// Empty, with an error in the log, if the file is missing or broken.
std::optional<std::string> ReadContent(std::string_view address);
std::shared_ptr<const Json> ReadContentJson(std::string_view address);

// For tests: replace an address's text, or remove the address, until the game ends.
void SetContent(std::string_view address, std::string text);
void DropContent(std::string_view address);

std::filesystem::path ShippedContentFolder();  // content/ beside the program or above it

namespace detail {

// Where to read an address's bytes. Any thread may use it.
struct ContentEntry {
  std::filesystem::path file;
  std::optional<std::string> text;   // if set, used instead of the file
  std::shared_ptr<const Json> json;  // if set, used instead of both: an entry of a catalog

  std::optional<std::string> Read(std::string_view address) const;
};

void OpenContent(const std::filesystem::path& folder);
const ContentEntry* FindContent(std::string_view address);

}  // namespace detail

}  // namespace engine

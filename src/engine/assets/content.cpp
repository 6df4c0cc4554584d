/*
 * Maps each address to its source: a file on disk, a text set in memory, or a member of a parsed
 * catalog. OpenContent fills the map by walking the folder and then expanding the catalogs. Reads
 * by address go through FindContent, and ReadContentJson parses whatever isn't JSON already.
 * Labels are resolved on top of the map, from a copy that SetContent discards when it replaces
 * their file.
 */
#include "engine/assets/content.h"

#include <nlohmann/json.hpp>

#include <fstream>
#include <map>
#include <unordered_set>

#include "engine/assets/assets.h"
#include "engine/assets/value_type.h"
#include "engine/debug/log.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using detail::ContentEntry;

constexpr std::string_view kCatalog = "catalog.json";
constexpr char kLabels[] = "labels.json";

using Labels = OrderedMap<std::string, std::vector<std::string>>;

struct Content {
  // Only files listed here are ever opened, so no address can lead out of the folder.
  std::map<std::string, ContentEntry, std::less<>> entries;
  std::optional<Labels> labels;  // read at their first use
};

PerRun<Content> content;

void AddCatalog(std::string_view address) {
  const std::shared_ptr<const Json> catalog = ReadContentJson(address);
  if (!catalog) return;
  if (!catalog->is_object()) {
    JsonPlace{.file = std::string(address)}.Expected("assets by name", *catalog);
    return;
  }
  // The catalog's own file name is cut off: "ui/catalog.json" leaves "ui/", and a catalog at the
  // top leaves nothing.
  const std::string_view folder = address.substr(0, address.size() - kCatalog.size());
  for (const auto& [name, source] : catalog->get_ref<const Json::object_t&>()) {
    // This pointer shares ownership of the whole catalog but points at one member. So the parsed
    // file lives as long as any of its entries does, and nothing is copied.
    content->entries[Concat(folder, name)] = {.json = std::shared_ptr<const Json>(catalog, &source)};
  }
}

bool IsCatalog(std::string_view address) { return address.substr(address.rfind('/') + 1) == kCatalog; }

const Labels& AllLabels() {
  if (!content->labels) {
    // Set before reading, so that a missing or broken file leaves an empty list and is reported
    // once instead of at each call.
    content->labels.emplace();
    if (const auto json = ReadContentJson(kLabels)) Read(*content->labels, *json, {.file = kLabels});
  }
  return *content->labels;
}

}  // namespace

std::optional<std::string> ContentEntry::Read(std::string_view address) const {
  if (json) return json->dump();
  if (text) return text;
  std::ifstream in(file, std::ios::binary | std::ios::ate);
  // The stream was opened at its end, so its position is the size. If opening failed, the size is
  // 0 and the read below fails too, which leads to the error.
  std::string bytes(in ? static_cast<size_t>(in.tellg()) : 0, '\0');
  if (in.seekg(0).read(bytes.data(), std::ssize(bytes))) return bytes;
  Error(address, ": the file cannot be read");
  return std::nullopt;
}

void detail::OpenContent(const fs::path& folder) {
  std::error_code failure;
  const size_t prefix = (folder / "").native().size();
  std::vector<std::string> catalogs;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, failure)) {
    if (!entry.is_regular_file()) continue;
    const std::string address = entry.path().native().substr(prefix);
    content->entries[address] = {.file = entry.path()};
    if (IsCatalog(address)) catalogs.push_back(address);
  }
  if (failure) Error("The content folder ", folder.native(), " cannot be read: ", failure.message());
  // Catalogs wait until the walk is over, so their entries replace files with the same address,
  // whatever order the folder was walked in.
  for (const std::string& catalog : catalogs) AddCatalog(catalog);
}

// Adding other addresses doesn't move a map's nodes, so the pointer holds until this address is
// dropped.
const ContentEntry* detail::FindContent(std::string_view address) {
  const auto found = content->entries.find(address);
  return found == content->entries.end() ? nullptr : &found->second;
}

bool HasAddress(std::string_view address) { return detail::FindContent(address) != nullptr; }

std::vector<std::string> AddressesBelow(std::string_view prefix) {
  std::vector<std::string> addresses;
  for (auto entry = content->entries.lower_bound(prefix);
       entry != content->entries.end() && entry->first.starts_with(prefix); ++entry) {
    if (!IsCatalog(entry->first)) addresses.push_back(entry->first);
  }
  return addresses;
}

// A key can be an address and a label at once, and then both count. If "icons" lists "b.png" and
// "ui/", the keys "b.png" and "icons" give b.png once, then the loadable assets below ui/ in
// sorted order.
std::vector<std::string> FindAddresses(std::span<const std::string> keys) {
  std::vector<std::string> addresses;
  std::unordered_set<std::string> seen;
  const auto add = [&](const std::string& address) {
    if (HasAddress(address) && seen.insert(address).second) addresses.push_back(address);
  };
  for (const std::string& key : keys) {
    add(key);
    const std::vector<std::string>* labelled = AllLabels().Find(key);
    if (!labelled) continue;
    for (const std::string& address : *labelled) {
      add(address);
      if (!address.ends_with('/') && !HasAddress(address))
        Warn(kLabels, ": ", key, " lists ", address, ", which is not there");
      if (!address.ends_with('/')) continue;
      for (const std::string& below : AddressesBelow(address)) {
        if (CanLoad(below)) add(below);  // a folder may also hold settings and notes
      }
    }
  }
  return addresses;
}

std::optional<std::string> ReadContent(std::string_view address) {
  if (const ContentEntry* entry = detail::FindContent(address)) return entry->Read(address);
  Error(address, ": there is no such file");
  return std::nullopt;
}

std::shared_ptr<const Json> ReadContentJson(std::string_view address) {
  if (const ContentEntry* entry = detail::FindContent(address); entry && entry->json) return entry->json;
  const std::optional<std::string> text = ReadContent(address);
  return text ? ParseJson(*text, {.file = std::string(address)}) : nullptr;
}

void SetContent(std::string_view address, std::string text) {
  content->entries[std::string(address)] = {.text = std::move(text)};
  if (address == kLabels) content->labels.reset();
  if (IsCatalog(address)) AddCatalog(address);
}

void DropContent(std::string_view address) {
  if (const auto entry = content->entries.find(address); entry != content->entries.end())
    content->entries.erase(entry);
}

fs::path ShippedContentFolder() {
  std::error_code failure;
  // For /opt/game/bin/run this tries /opt/game/bin, /opt/game, /opt and /, where has_relative_path
  // ends the loop. If the link can't be read, the path is empty and the loop is skipped.
  for (fs::path folder = fs::read_symlink("/proc/self/exe", failure); folder.has_relative_path();) {
    folder = folder.parent_path();
    if (fs::exists(folder / "content/project.json", failure)) return folder / "content";
  }
  return "content";
}

}  // namespace engine

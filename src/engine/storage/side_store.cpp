/*
 * Keeps texts by key in memory and in a save file of their own, in a subfolder named after the
 * store. The constructor loads the file and starts a writer; from then on Apply changes the map
 * and queues the same changes, while Get only reads the map. Without a save folder, or if the file
 * is read-only, changes last for this run only.
 */
#include "engine/storage/side_store.h"

#include <nlohmann/json.hpp>

#include "engine/debug/log.h"
#include "engine/storage/saves.h"

namespace engine {

SideStore::SideStore(std::string name) : name_(std::move(name)) {
  if (Saves::Folder().empty()) return;
  SaveFile& file = file_.emplace(Saves::Folder() / name_);
  std::vector<SavedValue> onDisk;
  // `inPart` is ignored, because Parse skips single entries that aren't text in either case.
  file.Load([&](const std::string& text, bool) { return Parse(text, onDisk); });
  if (file.WhyReadOnly().empty()) {
    writer_.emplace(file, std::move(onDisk));
  } else {
    Error("Save: ", file.WhyReadOnly(), "; the ", name_, " of this run is not kept");
  }
}

// Returns an error message or nothing. Doesn't use the ordered `Json`, which takes quadratic time for many
// keys.
std::string SideStore::Parse(const std::string& text, std::vector<SavedValue>& onDisk) {
  const auto all = nlohmann::json::parse(text, nullptr, /*allow_exceptions=*/false);
  // Text that isn't JSON gives a discarded value, in which find yields end(), so it is refused
  // before `texts_` is touched.
  const auto own = all.find(name_);
  if (own == all.end() || !own->is_object()) return "it holds no " + name_;
  for (const auto& [key, value] : own->items()) {
    if (!value.is_string()) continue;
    texts_[key] = value;
    onDisk.push_back({name_, key, std::make_shared<Json>(texts_[key])});
  }
  return "";
}

std::string SideStore::Get(const std::string& key) const {
  const auto found = texts_.find(key);
  return found == texts_.end() ? "" : found->second;
}

void SideStore::Apply(const std::vector<Change>& changes) {
  std::vector<SavedValue> values;
  for (const auto& [key, text] : changes) {
    if (text) {
      texts_[key] = *text;
    } else {
      texts_.erase(key);
    }
    values.push_back({name_, key, text ? std::make_shared<Json>(*text) : nullptr});
  }
  if (writer_ && !values.empty()) writer_->Submit(std::move(values));
}

void SideStore::Clear() {
  std::vector<Change> removals;
  // Collected first, because Apply erases from the map that is walked here.
  for (const auto& [key, text] : texts_) removals.push_back({key, std::nullopt});
  Apply(removals);
}

}  // namespace engine

/*
 * Keeps the game's saved data in memory as named documents of JSON values, each stored under a
 * key, and passes changes to a background writer. Open fills the documents from the save before it
 * creates the writer. Reads and writes then touch memory alone, while each document collects the
 * keys that changed. EndFrame gathers those keys from the documents into one batch and submits it,
 * and Flush also waits for the writer. All of this shares one state object.
 */
#include "engine/storage/storage.h"

#include <nlohmann/json.hpp>

#include "engine/scene/per_run.h"
#include "engine/storage/save_writer.h"

namespace engine {
namespace {

struct StorageState {
  std::filesystem::path folder;
  std::map<std::string, SaveDocument, std::less<>> documents;
  // Empty until Open has been given a folder that isn't empty. EndFrame and Flush check this
  // before they use it.
  std::optional<SaveWriter> writer;
};

PerRun<StorageState> state;

SavedKind KindOfJson(const Json& json) {
  if (json.is_boolean()) return SavedKind::Bool;
  if (json.is_number_integer()) return SavedKind::Integer;
  if (json.is_number_float()) return SavedKind::Float;
  if (json.is_string()) return SavedKind::Text;
  if (json.is_array()) return SavedKind::List;
  return json.is_object() ? SavedKind::Record : SavedKind::None;
}

// Gives an error text or nothing.
std::string ParseSave(const std::string& text, std::vector<SavedValue>& values) {
  std::string problem;
  const std::shared_ptr<const Json> save = ParseJson(text, {.problem = &problem});
  if (!save) return problem.empty() ? "it is no JSON" : problem;
  // Checked before anything is added, so a text with one wrong top-level member adds no values at
  // all. An empty object passes and adds nothing.
  if (!save->is_object() || !std::all_of(save->begin(), save->end(), std::mem_fn(&Json::is_object))) {
    return "it holds no documents";
  }
  for (const auto& [document, content] : save->items()) {
    // The pointer refers to a value inside the parsed tree but shares ownership of the whole tree.
    // So nothing is copied, and the tree lives as long as one of its values is in use. For
    // example, {"a":{"x":1,"y":2}} gives two entries, a/x and a/y.
    for (const auto& [key, value] : content.items()) values.push_back({document, key, {save, &value}});
  }
  return "";
}

}  // namespace

SavedKind SaveDocument::KindOf(std::string_view key) const {
  const auto entry = values_.find(key);
  return entry == values_.end() ? SavedKind::None : KindOfJson(*entry->second);
}

// Gives false both for a missing key and for a value that doesn't fit the type. The text of the
// problem is dropped, so callers can't tell these cases apart.
bool SaveDocument::Read(std::string_view key, const ValueType& type, void* value) const {
  const auto entry = values_.find(key);
  std::string problem;
  return entry != values_.end() &&
         ReadValue(type, value, *entry->second, {.skipUnknown = true, .problem = &problem});
}

void SaveDocument::Write(std::string_view key, const ValueType& type, const void* value) {
  Json json;
  WriteValue(type, value, json);
  auto entry = values_.find(key);
  if (entry == values_.end()) {
    entry = values_.emplace(key, nullptr).first;
  } else if (KindOfJson(*entry->second) == KindOfJson(json) && *entry->second == json) {
    return;
  }
  // Makes a new value instead of changing the old one, since EndFrame shares these pointers with
  // the writer.
  entry->second = std::make_shared<const Json>(std::move(json));
  changed_.insert(entry->first);
}

void SaveDocument::Remove(std::string_view key) {
  const auto entry = values_.find(key);
  if (entry == values_.end()) return;
  // Must come before the erase, which destroys the key that `entry` refers to.
  changed_.insert(entry->first);
  values_.erase(entry);
}

void SaveDocument::Clear() {
  // EndFrame finds no value for these keys any more and so submits them as removals.
  for (const auto& [key, value] : values_) changed_.insert(key);
  values_.clear();
}

// Creates an empty document on first use. The reference stays valid when more documents are added,
// as a map doesn't move its elements.
SaveDocument& Storage::Document(std::string_view name) {
  const auto found = state->documents.find(name);
  return found != state->documents.end() ? found->second : state->documents[std::string(name)];
}

const std::filesystem::path& Storage::Folder() { return state->folder; }

void Storage::Open(const std::filesystem::path& folder) {
  state->folder = folder;
  // Without a folder there is no writer: documents still work in memory, but nothing is loaded or
  // submitted.
  if (folder.empty()) return;
  SaveFile file(folder);
  std::vector<SavedValue> values;
  file.Load([&](const std::string& text) { return ParseSave(text, values); });
  // Sets the values directly, not through Write, so they don't count as changed and the next
  // EndFrame doesn't submit them again. This must happen before the values are moved into the
  // writer.
  for (const SavedValue& saved : values) Document(saved.document).values_[saved.key] = saved.value;
  state->writer.emplace(std::move(file), std::move(values));
}

void Storage::EndFrame() {
  std::vector<SavedValue> changes;
  for (auto& [name, document] : state->documents) {
    for (const std::string& key : document.changed_) {
      const auto entry = document.values_.find(key);
      // Takes the value as it is now, so several writes to a key in one frame submit just the
      // last. A null value stands for a removed key.
      changes.push_back({name, key, entry == document.values_.end() ? nullptr : entry->second});
    }
    document.changed_.clear();
  }
  if (state->writer && !changes.empty()) state->writer->Submit(std::move(changes));
}

void Storage::Flush() {
  // Submits the changes made since the last frame ended, or the wait wouldn't cover them.
  EndFrame();
  if (state->writer) state->writer->Wait();
}

}  // namespace engine

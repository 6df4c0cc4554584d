/*
 * Holds the save documents in memory as JSON values by key and links them to the save file. Open
 * loads the values and starts the writer; after that, ordinary reads and changes only touch
 * memory. A change notes its key in `changed_`, and EndFrame hands the current values of those
 * keys, from all documents, to the writer in one call. A value that can't be read or breaks a rule
 * goes through PutMended, which has the original file kept before the replacement can be saved.
 */
#include "engine/storage/saves.h"

#include <nlohmann/json.hpp>

#include <cmath>

#include "engine/debug/log.h"
#include "engine/scene/per_run.h"
#include "engine/storage/salvage.h"
#include "engine/storage/save_writer.h"

namespace engine {
namespace {

struct StorageState {
  std::filesystem::path folder;
  std::map<std::string, SaveDocument, std::less<>> documents;
  std::optional<SaveFile> file;
  std::optional<SaveWriter> writer;                  // declared after `file`, so that it is destroyed first
  std::optional<std::shared_ptr<const Json>> older;  // the previous save, parsed when first needed
};

PerRun<StorageState> state;

// 1 is an Integer and 1.0 a Float. JSON null gives None, the same as a missing key.
SavedKind KindOfJson(const Json& json) {
  if (json.is_boolean()) return SavedKind::Bool;
  if (json.is_number_integer()) return SavedKind::Integer;
  if (json.is_number_float()) return SavedKind::Float;
  if (json.is_string()) return SavedKind::Text;
  if (json.is_array()) return SavedKind::List;
  return json.is_object() ? SavedKind::Record : SavedKind::None;
}

// Returns an error message or nothing. With `inPart`, invalid documents are left out.
std::string ParseSave(const std::string& text, bool inPart, std::vector<SavedValue>& values) {
  std::string problem;
  const std::shared_ptr<const Json> save = ParseJson(text, {.problem = &problem});
  if (!save) return problem.empty() ? "it isn't JSON" : problem;
  const auto isDocument = std::mem_fn(&Json::is_object);
  if (!save->is_object() || std::none_of(save->begin(), save->end(), isDocument))
    return "it holds no documents";
  // An earlier copy may have been refused halfway, after some of its values were added.
  values.clear();
  for (const auto& [document, content] : save->items()) {
    if (!isDocument(content)) {
      if (!inPart) return Concat(document, " isn't a document");
      Error("Save: ", document, " isn't a document; going on without it");
      continue;
    }
    // Each pointer shares ownership of the whole parsed tree, so no value is copied, and the tree
    // lives until the last of them is let go.
    for (const auto& [key, value] : content.items()) values.push_back({document, key, {save, &value}});
  }
  return "";
}

const Json* FindOlder(std::string_view document, std::string_view key) {
  if (!state->file) return nullptr;
  std::string unheard;
  // A text that can't be parsed leaves a null pointer here, so the next call doesn't parse it
  // again.
  if (!state->older) state->older = ParseJson(state->file->OlderText(), {.problem = &unheard});
  const Json* values = *state->older ? FindMember(**state->older, document) : nullptr;
  return values ? FindMember(*values, key) : nullptr;
}

std::string WordsFor(const Json* mended) {
  if (!mended) return "its default";
  return mended->is_structured() ? "its valid parts" : TextOf(*mended);
}

// Replaces infinity and NaN, which JSON can't hold, with 0. Returns true if there were any.
bool ZeroNonFinite(Json& json) {
  if (json.is_number_float() && !std::isfinite(json.get<double>())) {
    json = 0.0;
    return true;
  }
  bool found = false;
  if (json.is_structured()) {
    for (Json& inner : json) found |= ZeroNonFinite(inner);
  }
  return found;
}

}  // namespace

SavedKind SaveDocument::KindOf(std::string_view key) const {
  const auto entry = values_.find(key);
  return entry == values_.end() ? SavedKind::None : KindOfJson(*entry->second);
}

bool SaveDocument::Read(std::string_view key, const ValueType& type, void* value) const {
  const auto entry = values_.find(key);
  std::string problem;
  return entry != values_.end() &&
         ReadValue(type, value, *entry->second, {.skipUnknown = true, .problem = &problem});
}

bool SaveDocument::ReadOlder(std::string_view key, const ValueType& type, void* value) const {
  const Json* older = FindOlder(name_, key);
  std::string unheard;
  return older && ReadValue(type, value, *older, {.skipUnknown = true, .problem = &unheard});
}

// The key must exist. The value is read once more only for the error message, which needs the
// document and key; Salvage then overwrites `scratch`. If no part is usable, the key is removed,
// and GetMended, which reads again afterwards, returns nothing.
void SaveDocument::Mend(std::string_view key, const ValueType& type, void* scratch) {
  const Json& json = *values_.find(key)->second;
  std::string problem;
  ReadValue(type, scratch, json, {.file = Concat(name_, "/", key), .skipUnknown = true, .problem = &problem});
  PutMended(key, problem, Salvage(type, scratch, json, FindOlder(name_, key)));
}

// The key must exist, which Require and Repair ensure by reading it first. Without a value the key
// is removed, so that the default applies.
void SaveDocument::Replace(std::string_view key, std::string_view expected, const ValueType& type,
                           const void* valueOrNone) {
  std::string problem;
  JsonPlace{.file = Concat(name_, "/", key), .problem = &problem}.Expected(expected,
                                                                           *values_.find(key)->second);
  const auto mended = valueOrNone ? std::make_shared<Json>() : nullptr;
  if (mended) WriteValue(type, valueOrNone, *mended);
  PutMended(key, problem, mended);
}

void SaveDocument::PutMended(std::string_view key, std::string_view problem,
                             std::shared_ptr<const Json> mendedOrNone) {
  const std::string kept = state->file ? state->file->BackUpLoaded() : "";
  Error("Save: ", problem, "; going on with ", WordsFor(mendedOrNone.get()), kept.empty() ? "" : "; ", kept);
  if (!mendedOrNone) return Remove(key);
  values_.find(key)->second = std::move(mendedOrNone);
  // Without this the repaired value would stay in memory and the damaged one in the file.
  changed_.emplace(key);
}

void SaveDocument::Write(std::string_view key, const ValueType& type, const void* value) {
  Json json;
  WriteValue(type, value, json);
  // Comes before the comparison below: NaN equals nothing, so it would count as a change at every
  // call.
  if (ZeroNonFinite(json)) Error("Save: ", name_, "/", key, " holds a number that is not finite; 0 is saved");
  auto entry = values_.find(key);
  if (entry == values_.end()) {
    entry = values_.emplace(key, nullptr).first;
  } else if (KindOfJson(*entry->second) == KindOfJson(json) && *entry->second == json) {
    return;  // the kinds are compared too, because 1 equals 1.0 in JSON
  }
  entry->second = std::make_shared<const Json>(std::move(json));
  changed_.insert(entry->first);
}

void SaveDocument::Remove(std::string_view key) {
  const auto entry = values_.find(key);
  if (entry == values_.end()) return;
  // Must come before the erase, which destroys the key. EndFrame then finds no value for it and
  // passes on a removal.
  changed_.insert(entry->first);
  values_.erase(entry);
}

void SaveDocument::Clear() {
  for (const auto& [key, value] : values_) changed_.insert(key);
  values_.clear();
}

SaveDocument& Saves::Document(std::string_view name) {
  const auto found = state->documents.find(name);
  if (found != state->documents.end()) return found->second;
  // Nodes of a std::map don't move, so references handed out earlier survive the insertion.
  return state->documents.try_emplace(std::string(name), std::string(name)).first->second;
}

const std::filesystem::path& Saves::Folder() { return state->folder; }

std::string Saves::WhyNotSaving() {
  if (!state->file) return {};
  return state->writer ? state->writer->Failure() : state->file->WhyReadOnly();
}

void Saves::Open(const std::filesystem::path& folder) {
  if (folder.empty()) return;
  SaveFile& file = state->file.emplace(folder);
  std::vector<SavedValue> values;
  file.Load([&](const std::string& text, bool inPart) { return ParseSave(text, inPart, values); });
  // Done before the read-only check, so that a run that can't save still starts from the values it
  // could load.
  for (const SavedValue& saved : values) Document(saved.document).values_[saved.key] = saved.value;
  if (!file.WhyReadOnly().empty()) return Error("Save: ", file.WhyReadOnly(), "; the save stays as it is");
  // Set only if the save can be written: SideStore takes an empty folder as the sign to keep its
  // texts in memory.
  state->folder = folder;
  // The writer needs the unchanged values too, because it writes the whole file each time.
  state->writer.emplace(file, std::move(values));
}

void Saves::EndFrame() {
  std::vector<SavedValue> changes;
  for (auto& [name, document] : state->documents) {
    for (const std::string& key : document.changed_) {
      // Looked up only now, so a key set to 1, 2 and then 3 within a frame is sent once, with 3.
      const auto entry = document.values_.find(key);
      changes.push_back({name, key, entry == document.values_.end() ? nullptr : entry->second});
    }
    document.changed_.clear();
  }
  if (state->writer && !changes.empty()) state->writer->Submit(std::move(changes));
}

bool Saves::Flush() {
  EndFrame();
  // Without a writer this is true if there is no file, as there is nothing to write, and false if
  // the save is read-only.
  return state->writer ? state->writer->Wait() : !state->file;
}

}  // namespace engine

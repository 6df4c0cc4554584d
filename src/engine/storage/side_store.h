#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/storage/save_writer.h"

namespace engine {

// Texts by key, for data that changes often and isn't the player's progress. They have a file of their own,
// in the folder NAME beside the save. So changing them never rewrites the save, and no scene change waits for
// them to be written.
class SideStore {
 public:
  struct Change {
    std::string key;
    std::optional<std::string> text;  // empty to remove the key
  };

  explicit SideStore(std::string name);

  const std::map<std::string, std::string>& Texts() const { return texts_; }
  std::string Get(const std::string& key) const;   // empty when it is missing
  void Apply(const std::vector<Change>& changes);  // all of them are written together, soon after
  void Clear();

 private:
  std::string Parse(const std::string& text, std::vector<SavedValue>& onDisk);

  const std::string name_;
  std::map<std::string, std::string> texts_;
  std::optional<SaveFile> file_;
  std::optional<SaveWriter> writer_;  // destroyed before `file_`, which it uses; empty if saving is off
};

}  // namespace engine

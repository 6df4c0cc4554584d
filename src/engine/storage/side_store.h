#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/storage/save_writer.h"

namespace engine {

// Texts by key, for what changes often and is not the player's. They have a file of their own, in a folder of
// that name beside the save, so that they never rewrite the save and no scene change waits for them.
class SideStore {
 public:
  struct Change {
    std::string key;
    std::optional<std::string> text;  // none removes it
  };

  explicit SideStore(std::string name);

  const std::map<std::string, std::string>& Texts() const { return texts_; }
  std::string Get(const std::string& key) const;   // empty when it is missing
  void Apply(const std::vector<Change>& changes);  // they reach the disk together, soon
  void Clear();

 private:
  std::string Parse(const std::string& text, std::vector<SavedValue>& onDisk);

  const std::string name_;
  std::map<std::string, std::string> texts_;
  std::optional<SaveFile> file_;
  std::optional<SaveWriter> writer_;  // none in a run that keeps nothing
};

}  // namespace engine

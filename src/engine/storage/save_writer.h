#pragma once

#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/assets/json.h"
#include "engine/storage/save_file.h"

namespace engine {

struct SavedValue {
  std::string document;
  std::string key;
  std::shared_ptr<const Json> value;  // none: removed
};

// The thread that writes the save. It keeps the text of every value, so that only what changed is turned into
// text again. What it could not write it keeps and tries again.
class SaveWriter {
 public:
  SaveWriter(SaveFile& file, std::vector<SavedValue> onDisk);
  ~SaveWriter();

  void Submit(std::vector<SavedValue> changes);  // are written together
  bool Wait();                                   // false when the last write has failed
  std::string Failure();                         // why it has, or nothing

 private:
  void Run();
  std::string Write(const std::vector<SavedValue>& changes);

  SaveFile& file_;
  std::map<std::string, std::map<std::string, std::string>> lines_;  // by document and key; the thread's own

  std::mutex mutex_;
  std::condition_variable news_;
  std::vector<SavedValue> pending_;
  bool due_ = false;
  bool writing_ = false;
  std::string failure_;
  bool awaited_ = false;
  bool ending_ = false;
  std::thread thread_;
};

}  // namespace engine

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
  std::shared_ptr<const Json> value;  // null if it was removed
};

// The thread that writes the save. It keeps every value as text, so that only changed values have to be
// converted again. Failed writes are tried again later.
class SaveWriter {
 public:
  SaveWriter(SaveFile& file, std::vector<SavedValue> onDisk);
  ~SaveWriter();

  void Submit(std::vector<SavedValue> changes);  // all of them are written together
  bool Wait();                                   // returns when all is written; false if that failed
  std::string Failure();                         // why the last write failed, or nothing

 private:
  void Run();
  std::string Write(const std::vector<SavedValue>& changes);

  SaveFile& file_;
  // The lines of the save file, by document and key. Only the writer thread uses them.
  std::map<std::string, std::map<std::string, std::string>> lines_;

  std::mutex mutex_;
  std::condition_variable news_;
  std::vector<SavedValue> pending_;
  bool due_ = false;
  bool writing_ = false;
  std::string failure_;
  bool awaited_ = false;
  bool ending_ = false;
  std::thread thread_;  // declared last, because it uses the other members as soon as it starts
};

}  // namespace engine

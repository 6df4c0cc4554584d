/*
 * Writes the save on a thread of its own, so that callers of Submit don't wait for the disk.
 * Submit queues changes under the mutex; Run takes the whole queue, and Write merges it into the
 * cached lines and passes the complete text to SaveFile::Replace. One condition variable carries
 * all signals: new work, a finished write, a waiting caller and the end.
 */
#include "engine/storage/save_writer.h"

#include <nlohmann/json.hpp>

#include "engine/debug/log.h"

namespace engine {
namespace {

using namespace std::chrono_literals;

constexpr auto kRest = 50ms;  // between writes: while a price is being paid, the save changes in every frame
constexpr auto kRestAfterFailure = 2s;

}  // namespace

// What is on the disk is queued without being due, unless no intact copy is left. It reaches the
// lines with the first real change, which is queued behind it and so wins.
SaveWriter::SaveWriter(SaveFile& file, std::vector<SavedValue> onDisk)
    : file_(file), pending_(std::move(onDisk)), due_(file.MustSaveAgain()), thread_([this] { Run(); }) {}

SaveWriter::~SaveWriter() {
  Wait();
  {
    const std::lock_guard lock(mutex_);
    ending_ = true;
  }
  news_.notify_all();
  thread_.join();
}

void SaveWriter::Submit(std::vector<SavedValue> changes) {
  const std::lock_guard lock(mutex_);
  pending_.insert(pending_.end(), std::move_iterator(changes.begin()), std::move_iterator(changes.end()));
  if (due_) return;
  due_ = true;
  news_.notify_all();
}

bool SaveWriter::Wait() {
  std::unique_lock lock(mutex_);
  // A failed write leaves nothing due, so this asks for another attempt at once.
  due_ |= !failure_.empty();
  awaited_ = true;
  news_.notify_all();
  news_.wait(lock, [this] { return !due_ && !writing_; });
  awaited_ = false;
  return failure_.empty();
}

std::string SaveWriter::Failure() {
  const std::lock_guard lock(mutex_);
  return failure_;
}

void SaveWriter::Run() {
  std::unique_lock lock(mutex_);
  while (true) {
    // A failure alone also starts a write. `changes` may be empty then, as the lines already hold
    // the values that failed.
    news_.wait(lock, [this] { return due_ || !failure_.empty() || ending_; });
    if (ending_) return;
    const std::vector<SavedValue> changes = std::exchange(pending_, {});
    due_ = false;
    writing_ = true;
    const bool failedBefore = !failure_.empty();

    lock.unlock();
    const std::string error = Write(changes);
    if (!error.empty() && !failedBefore)
      Error("Save: ", error, "; the last save is kept, and writing will be tried again");
    if (error.empty() && failedBefore) Warn("Save: writing works again");
    lock.lock();

    writing_ = false;
    failure_ = error;
    news_.notify_all();
    // Submit can't cut this rest short, so changes gather: 50 ms allow at most about 20 writes a
    // second.
    news_.wait_for(lock, error.empty() ? kRest : kRestAfterFailure,
                   [this] { return (awaited_ && due_) || ending_; });
  }
}

std::string SaveWriter::Write(const std::vector<SavedValue>& changes) {
  for (const SavedValue& change : changes) {
    if (change.value) {
      lines_[change.document][change.key] = TextOf(change.key) + ": " + TextOf(*change.value);
    } else {
      lines_[change.document].erase(change.key);
    }
  }
  std::string text = "{";
  const char* beforeDocument = "\n";
  for (const auto& [document, lines] : lines_) {
    text.append(beforeDocument).append(TextOf(document)).append(": {");
    beforeDocument = ",\n";
    const char* beforeLine = "\n  ";
    for (const auto& [key, line] : lines) {
      text.append(beforeLine).append(line);
      beforeLine = ",\n  ";
    }
    text += "\n}";
  }
  // Must match the ending that SaveFile cuts off to insert the checksum.
  text += "\n}\n";
  return file_.Replace(std::move(text));
}

}  // namespace engine

#include "engine/storage/save_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "engine/debug/log.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr mode_t kOwnerOnly = 0600;  // the preferences hold the session key
constexpr size_t kBlockBytes = 16384;

std::string LastError() { return std::generic_category().message(errno); }

bool WriteAll(int file, std::string_view text) {
  while (!text.empty()) {
    const ssize_t written = write(file, text.data(), text.size());
    if (written < 0 && errno != EINTR) return false;
    if (written > 0) text.remove_prefix(written);
  }
  return true;
}

std::string WriteToDisk(const fs::path& path, std::string_view text) {
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, kOwnerOnly);
  if (file < 0) return LastError();
  std::string error = WriteAll(file, text) && fsync(file) == 0 ? "" : LastError();
  if (close(file) != 0 && error.empty()) error = LastError();
  return error;
}

// Without this a power cut could undo the renames.
void FlushFolder(const fs::path& folder) {
  const int file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (file < 0) return;
  fsync(file);
  close(file);
}

bool Exists(const fs::path& path) {
  std::error_code ignored;
  return fs::exists(path, ignored);
}

// Gives the system's error number, or 0.
int ReadFromDisk(const fs::path& path, std::string& text) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return errno;
  char block[kBlockBytes];
  ssize_t count = 0;
  while ((count = read(file, block, sizeof block)) > 0 || (count < 0 && errno == EINTR)) {
    if (count > 0) text.append(block, count);
  }
  const int error = count < 0 ? errno : 0;
  close(file);
  return error;
}

fs::path FreeNameAside(const fs::path& path) {
  for (int number = 1;; ++number) {
    fs::path aside = path.string() + ".damaged" + std::to_string(number);
    if (!Exists(aside)) return aside;
  }
}

}  // namespace

SaveFile::SaveFile(fs::path folder)
    : folder_(std::move(folder)),
      current_(folder_ / "save.json"),
      next_(folder_ / "save.json.next"),
      previous_(folder_ / "save.json.previous") {
  OwnFolder();
}

SaveFile::~SaveFile() {
  if (lock_ >= 0) close(lock_);
}

// The system takes the lock back however the process ends. A file system that knows no locks is trusted.
void SaveFile::OwnFolder() {
  std::error_code notMade;
  fs::create_directories(folder_, notMade);
  lock_ = open(folder_.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (lock_ < 0) {
    BecomeReadOnly(
        Concat(folder_.string(), " cannot be opened (", notMade ? notMade.message() : LastError(), ")"));
  } else if (flock(lock_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
    BecomeReadOnly(Concat("another running game uses ", folder_.string()));
  }
}

void SaveFile::Load(const Accept& accept) {
  std::string error;
  // The game ended between the two renames of Replace. The side file may be half written only if it is the
  // first.
  if (!Exists(current_) && Offer(next_, accept, error) == Outcome::Taken) {
    if (whyReadOnly_.empty()) rename(next_.c_str(), current_.c_str());
    ReadFromDisk(previous_, olderText_);
    return;
  }
  bool damaged = false;
  for (const fs::path& path : {current_, previous_}) {
    const Outcome outcome = Offer(path, accept, error);
    if (outcome == Outcome::Taken) {
      if (damaged) Warn("Save: going on with the last good copy, ", path.string());
      if (path == current_) ReadFromDisk(previous_, olderText_);
      return;
    }
    if (outcome == Outcome::Refused) MoveAside(path, error);
    damaged |= outcome != Outcome::Absent;
  }
  if (damaged) Warn("Save: there is no good copy, starting anew");
}

SaveFile::Outcome SaveFile::Offer(const fs::path& path, const Accept& accept, std::string& error) {
  std::string text;
  const int failure = ReadFromDisk(path, text);
  if (failure == ENOENT || failure == ENOTDIR) return Outcome::Absent;
  if (failure != 0) {
    BecomeReadOnly(
        Concat(path.string(), " cannot be opened (", std::generic_category().message(failure), ")"));
    return Outcome::Closed;
  }
  error = accept(text);
  if (!error.empty()) return Outcome::Refused;
  loadedText_ = std::move(text);
  return Outcome::Taken;
}

void SaveFile::MoveAside(const fs::path& path, std::string_view error) {
  const fs::path aside = FreeNameAside(path);
  if (whyReadOnly_.empty() && rename(path.c_str(), aside.c_str()) != 0)
    BecomeReadOnly(Concat(path.string(), " cannot be kept aside (", LastError(), ")"));
  Error("Save: ", path.string(), " cannot be read (", error, "); ",
        whyReadOnly_.empty() ? "kept as " + aside.filename().string() : "it stays as it is");
}

void SaveFile::BecomeReadOnly(std::string why) {
  if (whyReadOnly_.empty()) whyReadOnly_ = std::move(why);
}

// From memory, since a value may first be read long after the file was replaced.
std::string SaveFile::KeepLoadedAside() {
  if (loadedText_.empty() || !whyReadOnly_.empty()) return "";
  if (keptAs_.empty()) {
    const fs::path aside = FreeNameAside(current_);
    if (const std::string error = WriteToDisk(aside, loadedText_); !error.empty()) {
      std::error_code ignored;
      fs::remove(aside, ignored);
      return "the file cannot be kept aside (" + error + ")";
    }
    keptAs_ = aside;
  }
  return "the file is kept as " + keptAs_.filename().string();
}

std::string SaveFile::Replace(std::string_view text) const {
  std::error_code ignored;
  fs::create_directories(folder_, ignored);
  std::string error = WriteToDisk(next_, text);
  if (error.empty() && rename(current_.c_str(), previous_.c_str()) != 0 && errno != ENOENT)
    error = LastError();
  if (error.empty() && rename(next_.c_str(), current_.c_str()) != 0) error = LastError();
  if (!error.empty()) {
    fs::remove(next_, ignored);
    return current_.string() + " cannot be written (" + error + ")";
  }
  FlushFolder(folder_);
  return "";
}

}  // namespace engine

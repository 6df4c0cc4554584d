#include "engine/storage/save_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <cerrno>

#include "engine/debug/log.h"
#include "engine/storage/files.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kEnd = "\n}\n";
constexpr std::string_view kSeal = ",\n\"checksum\": \"";

std::string LastError() { return std::generic_category().message(errno); }

// Makes sure that a power cut can't undo the renames.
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

std::string ChecksumOf(std::string_view text) {
  char digits[9];
  const uLong sum = crc32_z(0, reinterpret_cast<const Bytef*>(text.data()), text.size());
  std::snprintf(digits, sizeof digits, "%08lx", sum);
  return digits;
}

std::string WithChecksum(std::string text) {
  text.resize(text.size() - kEnd.size());
  const std::string sum = ChecksumOf(text);
  return text.append(kSeal).append(sum).append("\"").append(kEnd);
}

// Removes the checksum, and returns false if it was wrong. A text without one is trusted: older versions of
// the game wrote none, and people who edit a save delete it.
bool StripChecksum(std::string& text) {
  const size_t seal = text.rfind(kSeal);
  if (seal == text.npos) return true;
  const std::string wanted = Concat(ChecksumOf(std::string_view(text).substr(0, seal)), '"', kEnd);
  const bool isRight = std::string_view(text).substr(seal + kSeal.size()) == wanted;
  text.replace(seal, text.npos, kEnd);
  return isRight;
}

fs::path UnusedName(const fs::path& path) {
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
  whyReadOnly_ = LockFolder();
}

SaveFile::~SaveFile() {
  if (lock_ >= 0) close(lock_);
}

// Creates the folder if necessary, even if it was deleted while playing, and locks it. Returns an error
// message or nothing. The system releases the lock however the process ends. File systems without locks are
// accepted.
std::string SaveFile::LockFolder() {
  std::error_code notMade;
  fs::create_directories(folder_, notMade);
  struct stat owned{}, there{};
  if (lock_ >= 0 && fstat(lock_, &owned) == 0 && stat(folder_.c_str(), &there) == 0 &&
      owned.st_ino == there.st_ino && owned.st_dev == there.st_dev)
    return "";

  if (lock_ >= 0) close(lock_);
  lock_ = open(folder_.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (lock_ < 0)
    return Concat(folder_.string(), " cannot be opened (", notMade ? notMade.message() : LastError(), ")");
  if (flock(lock_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return "";
  close(std::exchange(lock_, -1));
  return Concat("another running game uses ", folder_.string());
}

void SaveFile::Load(const Accept& accept) {
  Copy copy;
  // If `next_` exists without `current_`, the game ended between the two renames of Replace, or while it
  // wrote its very first save, which may be incomplete.
  if (!Exists(current_) && TryLoad(next_, accept, copy) == Outcome::Taken) {
    if (whyReadOnly_.empty()) TakeOver();
    ReadFile(previous_, olderText_);
    return;
  }
  std::vector<Copy> refused;
  bool damaged = false;
  for (const fs::path& path : {current_, previous_}) {
    const Outcome outcome = TryLoad(path, accept, copy);
    if (outcome == Outcome::Taken) {
      if (damaged) Warn("Save: going on with the last good copy, ", path.string());
      if (path == current_) ReadFile(previous_, olderText_);
      return;
    }
    if (outcome == Outcome::Refused) {
      MoveAside(copy);
      refused.push_back(copy);
    }
    damaged |= outcome != Outcome::Absent;
  }
  for (const Copy& one : refused) {
    if (!accept(one.text, /*inPart=*/true).empty()) continue;
    mustSaveAgain_ = true;
    loadedText_ = one.raw;
    keptAs_ = one.path;
    if (&one != &refused.back()) olderText_ = refused.back().text;
    return Warn("Save: every copy is damaged; going on with the valid parts of ", one.path.string());
  }
  if (damaged) Warn("Save: no copy can be used; starting a new save");
}

SaveFile::Outcome SaveFile::TryLoad(const fs::path& path, const Accept& accept, Copy& copy) {
  copy = {path};
  const int failure = ReadFile(path, copy.raw);
  if (failure == ENOENT || failure == ENOTDIR) return Outcome::Absent;
  if (failure != 0) {
    BecomeReadOnly(
        Concat(path.string(), " cannot be opened (", std::generic_category().message(failure), ")"));
    return Outcome::Closed;
  }
  copy.text = copy.raw;
  const bool isRight = StripChecksum(copy.text);
  copy.fault = isRight ? accept(copy.text, /*inPart=*/false) : "its checksum is wrong";
  if (!copy.fault.empty()) return Outcome::Refused;
  loadedText_ = std::move(copy.raw);
  return Outcome::Taken;
}

void SaveFile::MoveAside(Copy& copy) {
  const fs::path aside = UnusedName(copy.path);
  if (whyReadOnly_.empty() && rename(copy.path.c_str(), aside.c_str()) != 0)
    BecomeReadOnly(Concat(copy.path.string(), " cannot be kept aside (", LastError(), ")"));
  Error("Save: ", copy.path.string(), " cannot be read (", copy.fault, "); ",
        whyReadOnly_.empty() ? "kept as " + aside.filename().string() : "it stays as it is");
  if (whyReadOnly_.empty()) copy.path = aside;
}

void SaveFile::BecomeReadOnly(std::string why) {
  if (whyReadOnly_.empty()) whyReadOnly_ = std::move(why);
}

// Uses the text in memory, because a value may first be read long after the file was replaced.
std::string SaveFile::BackUpLoaded() {
  if (loadedText_.empty() || !whyReadOnly_.empty()) return "";
  if (keptAs_.empty()) {
    const fs::path aside = UnusedName(current_);
    if (const std::string error = WriteFile(aside, loadedText_); !error.empty()) {
      std::error_code ignored;
      fs::remove(aside, ignored);
      return "the file cannot be kept aside (" + error + ")";
    }
    keptAs_ = aside;
  }
  return "the file is kept as " + keptAs_.filename().string();
}

std::string SaveFile::Replace(std::string text) {
  if (std::string error = LockFolder(); !error.empty()) return error;
  std::string error = isNextNewest_ ? TakeOver() : "";
  if (error.empty()) error = WriteNext(WithChecksum(std::move(text)));
  if (error.empty()) error = TakeOver();
  if (!error.empty()) return current_.string() + " cannot be written (" + error + ")";
  FlushFolder(folder_);
  return "";
}

// Writes the new copy, then renames the current one to `previous_`.
std::string SaveFile::WriteNext(std::string_view text) {
  std::string error = WriteFile(next_, text);
  if (error.empty() && rename(current_.c_str(), previous_.c_str()) != 0 && errno != ENOENT)
    error = LastError();
  std::error_code ignored;
  if (!error.empty()) fs::remove(next_, ignored);
  return error;
}

// Makes the new copy the current one. If this fails, the newest save only exists as `next_`. Load looks there
// too, and Replace tries this again before it writes another.
std::string SaveFile::TakeOver() {
  const bool isDone = rename(next_.c_str(), current_.c_str()) == 0;
  isNextNewest_ = !isDone && errno != ENOENT;
  return isDone ? "" : LastError();
}

}  // namespace engine

#include "engine/storage/save_file.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <sstream>

#include "engine/debug/log.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr mode_t kOwnerOnly = 0600;  // the preferences hold the session key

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

std::string Offer(const fs::path& path, const std::function<std::string(const std::string&)>& accept) {
  std::ifstream file(path, std::ios::binary);
  if (!file) return LastError();
  std::ostringstream text;
  text << file.rdbuf();
  return accept(std::move(text).str());
}

fs::path KeepAside(const fs::path& path) {
  for (int number = 1;; ++number) {
    const fs::path aside = path.string() + ".damaged" + std::to_string(number);
    if (Exists(aside)) continue;
    std::error_code ignored;
    fs::rename(path, aside, ignored);
    return aside;
  }
}

}  // namespace

SaveFile::SaveFile(fs::path folder)
    : folder_(std::move(folder)),
      current_(folder_ / "save.json"),
      next_(folder_ / "save.json.next"),
      previous_(folder_ / "save.json.previous") {}

void SaveFile::Load(const std::function<std::string(const std::string& text)>& accept) {
  // The game ended between the two renames of Replace. The side file may be half written only if it is the
  // first.
  if (!Exists(current_) && Exists(next_) && Offer(next_, accept).empty()) {
    std::error_code ignored;
    fs::rename(next_, current_, ignored);
    return;
  }
  bool damaged = false;
  for (const fs::path& path : {current_, previous_}) {
    if (!Exists(path)) continue;
    const std::string error = Offer(path, accept);
    if (error.empty()) {
      if (damaged) Warn("Save: going on with the last good copy, ", path.string());
      return;
    }
    Error("Save: ", path.string(), " cannot be read (", error, "); kept as ",
          KeepAside(path).filename().string());
    damaged = true;
  }
  if (damaged) Warn("Save: there is no good copy, starting anew");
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

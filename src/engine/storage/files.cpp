/*
 * Reads and writes whole files with plain system calls. ReadFile opens the file first and lets
 * ReadAll check what was opened; WriteFile removes the old file, creates a new one and reports
 * success only after both fsync and close have succeeded.
 */
#include "engine/storage/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

namespace engine {
namespace {

constexpr mode_t kOwnerOnly = 0600;  // the preferences hold the session key
constexpr size_t kBlockBytes = 16384;

bool WriteAll(int file, std::string_view text) {
  while (!text.empty()) {
    const ssize_t written = write(file, text.data(), text.size());
    if (written < 0 && errno != EINTR) return false;
    if (written > 0) text.remove_prefix(written);
  }
  return true;
}

int ReadAll(int file, std::string& text) {
  struct stat kind{};
  // Asks about the open file rather than the path, so the answer holds for what is read below.
  if (fstat(file, &kind) != 0) return errno;
  if (!S_ISREG(kind.st_mode)) return S_ISDIR(kind.st_mode) ? EISDIR : ENOTSUP;
  while (true) {
    char block[kBlockBytes];
    const ssize_t count = read(file, block, sizeof block);
    if (count == 0) return 0;
    if (count < 0 && errno != EINTR) return errno;
    if (count > 0) text.append(block, count);
  }
}

}  // namespace

int ReadFile(const std::filesystem::path& path, std::string& text) {
  // Without O_NONBLOCK, opening a pipe that has no writer would wait for one.
  const int file = open(path.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
  if (file < 0) return errno;
  const int error = ReadAll(file, text);
  close(file);
  return error;
}

std::string WriteFile(const std::filesystem::path& path, std::string_view text) {
  const auto lastError = [] { return std::generic_category().message(errno); };
  std::error_code ignored;
  std::filesystem::remove(path, ignored);
  // O_EXCL refuses anything that still exists at the path, even a link, so a failed removal shows
  // up here.
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, kOwnerOnly);
  if (file < 0) return lastError();
  std::string error = WriteAll(file, text) && fsync(file) == 0 ? "" : lastError();
  if (close(file) != 0 && error.empty()) error = lastError();
  return error;
}

}  // namespace engine

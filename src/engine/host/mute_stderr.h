#pragma once

#include <fcntl.h>
#include <unistd.h>

namespace engine {

// Silences the error stream while it lives. Looking for a display or a sound device, the system's libraries
// complain at length about each one they don't find; we say it in one line.
class MuteStderr {
 public:
  MuteStderr() {
    const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    dup2(nowhere, STDERR_FILENO);
    close(nowhere);
  }
  MuteStderr(const MuteStderr&) = delete;
  ~MuteStderr() {
    dup2(errorStream_, STDERR_FILENO);
    close(errorStream_);
  }

 private:
  int errorStream_ = fcntl(STDERR_FILENO, F_DUPFD_CLOEXEC, 0);
};

}  // namespace engine

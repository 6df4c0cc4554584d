#pragma once

#include <fcntl.h>
#include <unistd.h>

namespace engine {

// Silences the error stream while it exists. When the system's libraries look for a display or a sound
// device, they complain at length about each one that is missing; we report that in one line.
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

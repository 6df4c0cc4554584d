#pragma once

#include <cstdint>
#include <fstream>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class SoundOutput;

// Writes a WAV file with everything that a player would hear, in game time. It replaces the sound device.
class Recording {
 public:
  // Returns null, with an error in the log, if it can't record.
  static std::unique_ptr<Recording> Begin(const std::string& path);
  ~Recording();

  bool Add(float seconds);  // call it after each frame; false if the file can't be written any more
  bool Finish();            // false if not everything could be written

 private:
  Recording(std::ofstream file, SoundOutput* speakers) : file_(std::move(file)), speakers_(speakers) {}

  std::ofstream file_;
  SoundOutput* speakers_;  // owned by the mixer
  std::vector<int16_t> samples_;
  double secondsLeft_ = 0;  // not yet rendered: less than a sample
  uint32_t bytes_ = 0;
};

}  // namespace engine

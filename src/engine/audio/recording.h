#pragma once

#include <cstdint>
#include <fstream>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class SoundOutput;

// All that a player would hear, as a WAV file in game time. It takes the place of the sound device.
class Recording {
 public:
  // None, with an error line, when it can't.
  static std::unique_ptr<Recording> Begin(const std::string& path);
  ~Recording();

  void Add(float seconds);  // after each frame
  bool Finish();            // false when the disk did not take it all

 private:
  Recording(std::ofstream file, SoundOutput* speakers) : file_(std::move(file)), speakers_(speakers) {}

  std::ofstream file_;
  SoundOutput* speakers_;  // the mixer's
  std::vector<int16_t> samples_;
  double secondsLeft_ = 0;  // less than a sample
  uint32_t bytes_ = 0;
};

}  // namespace engine

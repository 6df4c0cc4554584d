#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

// An .ogg file, kept compressed until a sound device plays it, or the samples of a downloaded sound.
class AudioClip : public Asset {
 public:
  static std::shared_ptr<AudioClip> FromBytes(std::string bytes);  // null unless they are Ogg Vorbis
  // Decodes everything at once, so don't call it on the main thread. Null if the bytes aren't MPEG audio, or
  // play for more than six minutes.
  static std::shared_ptr<AudioClip> FromMpeg(std::string bytes);

  float Length() const { return length_; }  // seconds
  std::string_view Name() const;            // its file's name, without folder and extension
  std::string_view Bytes() const { return bytes_; }

  // Mono; empty if the clip has Bytes().
  std::span<const short> Samples() const { return samples_; }
  int SampleRate() const { return sampleRate_; }

 private:
  std::string bytes_;
  std::vector<short> samples_;
  int sampleRate_ = 0;
  float length_ = 0;
};

}  // namespace engine

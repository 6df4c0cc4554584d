#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

// An .ogg file, kept as it is: only a sound device ever has it decoded. Or the samples of a download.
class AudioClip : public Asset {
 public:
  static std::shared_ptr<AudioClip> FromBytes(std::string bytes);  // none when they are no Ogg Vorbis
  // Decodes all of it, so not for the main thread. None when it is no MPEG audio, or many minutes of it.
  static std::shared_ptr<AudioClip> FromMpeg(std::string bytes);

  float Length() const { return length_; }  // seconds
  std::string_view Name() const;            // of its file, without folder and extension
  std::string_view Bytes() const { return bytes_; }

  // Mono. Only a clip without bytes has them.
  std::span<const short> Samples() const { return samples_; }
  int SampleRate() const { return sampleRate_; }

 private:
  std::string bytes_;
  std::vector<short> samples_;
  int sampleRate_ = 0;
  float length_ = 0;
};

}  // namespace engine

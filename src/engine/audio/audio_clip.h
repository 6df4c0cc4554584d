#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"

namespace engine {

// An .ogg file, kept as it is: only a sound device ever has it decoded.
class AudioClip : public Asset {
 public:
  static std::shared_ptr<AudioClip> FromBytes(std::string bytes);  // none when they are no Ogg Vorbis

  float Length() const { return length_; }  // seconds
  std::string_view Name() const;            // of its file, without folder and extension
  std::string_view Bytes() const { return bytes_; }

 private:
  std::string bytes_;
  float length_ = 0;
};

}  // namespace engine

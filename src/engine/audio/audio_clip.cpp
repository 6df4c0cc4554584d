#include "engine/audio/audio_clip.h"

#include <cstdint>
#include <cstring>

namespace engine {
namespace {

constexpr std::string_view kPageMark = "OggS";
constexpr size_t kSampleCountInPage = 6;
constexpr std::string_view kHeaderMark = "\x01vorbis";
constexpr size_t kSampleRateInHeader = 12;

// 0 when it lies outside.
template <class Number>
Number NumberAt(std::string_view bytes, size_t mark, size_t offset) {
  Number number = 0;
  if (mark != std::string_view::npos && mark + offset + sizeof number <= bytes.size()) {
    std::memcpy(&number, bytes.data() + mark + offset, sizeof number);
  }
  return number;
}

}  // namespace

std::shared_ptr<AudioClip> AudioClip::FromBytes(std::string bytes) {
  if (!bytes.starts_with(kPageMark)) return nullptr;
  const auto sampleRate = NumberAt<uint32_t>(bytes, bytes.find(kHeaderMark), kSampleRateInHeader);
  const auto samples = NumberAt<int64_t>(bytes, bytes.rfind(kPageMark), kSampleCountInPage);
  if (sampleRate == 0 || samples <= 0) return nullptr;
  auto clip = std::make_shared<AudioClip>();
  clip->length_ = static_cast<float>(samples) / sampleRate;
  clip->bytes_ = std::move(bytes);
  return clip;
}

std::string_view AudioClip::Name() const {
  const std::string_view file = std::string_view(address).substr(address.rfind('/') + 1);
  return file.substr(0, file.rfind('.'));
}

}  // namespace engine

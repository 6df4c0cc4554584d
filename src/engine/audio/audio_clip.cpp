/*
 * Turns the bytes of a sound file into a clip by one of two paths. Ogg data is kept compressed,
 * and its length is worked out from two numbers in the file. MPEG data is decoded in full into
 * mono 16-bit samples. Both paths return null for input they refuse, so a clip that comes back has
 * its length set.
 */
#include "engine/audio/audio_clip.h"

#include <mpg123.h>

#include <cstdint>
#include <cstring>

namespace engine {
namespace {

constexpr std::string_view kPageMark = "OggS";
constexpr size_t kSampleCountInPage = 6;
constexpr std::string_view kHeaderMark = "\x01vorbis";
constexpr size_t kSampleRateInHeader = 12;
constexpr int kMpegSampleRate = 44100;
constexpr size_t kMaxMpegSamples = 6 * 60 * kMpegSampleRate;  // limited, as a small file can unpack to hours

// Returns 0 if the number would be outside the bytes.
template <class Number>
Number NumberAt(std::string_view bytes, size_t mark, size_t offset) {
  Number number = 0;
  // The npos test comes first, since adding to npos would wrap round to a small number and pass
  // the size test.
  if (mark != std::string_view::npos && mark + offset + sizeof number <= bytes.size()) {
    std::memcpy(&number, bytes.data() + mark + offset, sizeof number);
  }
  return number;
}

}  // namespace

std::shared_ptr<AudioClip> AudioClip::FromBytes(std::string bytes) {
  if (!bytes.starts_with(kPageMark)) return nullptr;
  const auto sampleRate = NumberAt<uint32_t>(bytes, bytes.find(kHeaderMark), kSampleRateInHeader);
  // The last page holds the count for the whole stream: 88200 samples at 44100 a second give 2
  // seconds.
  const auto samples = NumberAt<int64_t>(bytes, bytes.rfind(kPageMark), kSampleCountInPage);
  if (sampleRate == 0 || samples <= 0) return nullptr;
  auto clip = std::make_shared<AudioClip>();
  clip->length_ = static_cast<float>(samples) / sampleRate;
  clip->bytes_ = std::move(bytes);
  return clip;
}

std::shared_ptr<AudioClip> AudioClip::FromMpeg(std::string bytes) {
  const std::unique_ptr<mpg123_handle, void (*)(mpg123_handle*)> owner(mpg123_new(nullptr, nullptr),
                                                                       mpg123_delete);
  mpg123_handle* decoder = owner.get();
  // Don't search the file for a first frame: other kinds of files contain bytes that look like one.
  mpg123_param(decoder, MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_NO_RESYNC, 0);
  mpg123_format_none(decoder);
  mpg123_format(decoder, kMpegSampleRate, MPG123_MONO, MPG123_ENC_SIGNED_16);
  mpg123_param(decoder, MPG123_FORCE_RATE, kMpegSampleRate, 0);
  mpg123_open_feed(decoder);
  int result = mpg123_feed(decoder, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());

  auto clip = std::make_shared<AudioClip>();
  std::vector<short>& samples = clip->samples_;
  // A read may report only a new format, so that result must not end the loop. The limit is tested
  // before each piece, so a sound that is too long is given up at most one piece past it.
  while ((result == MPG123_OK || result == MPG123_NEW_FORMAT) && samples.size() <= kMaxMpegSamples) {
    short piece[4096];
    size_t pieceBytes = 0;
    result = mpg123_read(decoder, piece, sizeof piece, &pieceBytes);
    samples.insert(samples.end(), piece, piece + pieceBytes / sizeof(short));
  }
  if (samples.empty() || samples.size() > kMaxMpegSamples) return nullptr;
  clip->sampleRate_ = kMpegSampleRate;
  clip->length_ = static_cast<float>(samples.size()) / kMpegSampleRate;
  return clip;
}

std::string_view AudioClip::Name() const {
  // Without a slash, rfind gives npos and adding 1 makes it 0, so the whole address is used.
  // "a/b.c.ogg" gives "b.c".
  const std::string_view file = std::string_view(address).substr(address.rfind('/') + 1);
  return file.substr(0, file.rfind('.'));
}

}  // namespace engine

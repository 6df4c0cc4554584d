/*
 * Records by rendering the mixer's sounds through a loopback output instead of a device. Begin
 * writes a header with a size of zero and hands the output to the mixer, keeping a bare pointer to
 * it. Each Add renders the samples that are due and appends them to the file. Finish then goes
 * back and writes the header again with the real size.
 */
#include "engine/audio/recording.h"

#include <bit>
#include <cmath>

#include "engine/audio/mixer.h"
#include "engine/audio/sound_output.h"
#include "engine/debug/log.h"

namespace engine {
namespace {

static_assert(std::endian::native == std::endian::little, "as the file wants it");

constexpr uint32_t kSampleRate = 44100;  // same as the clips
constexpr uint16_t kSpeakers = 2;

struct WavHeader {
  // The first size field doesn't count the 8 bytes up to its own end: 1000 bytes of sound give
  // 1000 + 44 - 8 = 1036.
  explicit WavHeader(uint32_t bytes) : allBytes(bytes + sizeof(WavHeader) - 8), soundBytes(bytes) {}

  char riff[4] = {'R', 'I', 'F', 'F'};
  uint32_t allBytes;
  char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
  uint32_t formatBytes = 16;
  uint16_t format = 1;  // PCM
  uint16_t speakers = kSpeakers;
  uint32_t sampleRate = kSampleRate;
  uint32_t bytesPerSecond = kSampleRate * kSpeakers * sizeof(int16_t);
  uint16_t bytesPerMoment = kSpeakers * sizeof(int16_t);
  uint16_t bits = 16;
  char data[4] = {'d', 'a', 't', 'a'};
  uint32_t soundBytes;
};
static_assert(sizeof(WavHeader) == 44);

void Write(std::ofstream& file, const WavHeader& header) {
  file.write(reinterpret_cast<const char*>(&header), sizeof header);
}

}  // namespace

std::unique_ptr<Recording> Recording::Begin(const std::string& path) {
  std::ofstream file(path, std::ios::binary);
  Write(file, WavHeader(0));
  std::unique_ptr<SoundOutput> output = SoundOutput::OpenLoopback(kSampleRate);
  if (!file || !output) {
    Error(output ? Concat("Cannot write ", path) : "The sound library can't record");
    return nullptr;
  }
  SoundOutput* speakers = output.get();
  Mixer::SetOutput(std::move(output));
  return std::unique_ptr<Recording>(new Recording(std::move(file), speakers));
}

Recording::~Recording() { Mixer::SetOutput(nullptr); }

bool Recording::Add(float seconds) {
  secondsLeft_ += seconds;
  // Only whole samples are rendered, and the rest is carried over: frames of 1/64 s are 689.0625
  // samples long, so every 16th gets one more. The small addend keeps a count such as 734.9995
  // from being cut to 734.
  const double count = std::floor(secondsLeft_ * kSampleRate + 1e-3);
  secondsLeft_ -= count / kSampleRate;
  samples_.resize(static_cast<size_t>(count) * kSpeakers);
  speakers_->Render(samples_);
  const auto bytes = static_cast<uint32_t>(samples_.size() * sizeof(int16_t));
  file_.write(reinterpret_cast<const char*>(samples_.data()), bytes);
  bytes_ += bytes;
  return !file_.fail();
}

bool Recording::Finish() {
  file_.seekp(0);
  Write(file_, WavHeader(bytes_));
  file_.close();
  return !file_.fail();
}

}  // namespace engine

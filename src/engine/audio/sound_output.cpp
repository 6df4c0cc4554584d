/*
 * Plays clips through OpenAL on a fixed set of sources. Start looks for a channel that is neither
 * taken nor sounding. A short clip gets one buffer with all its samples, which is kept for the
 * next time; a long one gets a Stream, whose small buffers are refilled by FeedStreams and must
 * not run dry between two calls. State owns the device, the context, the channels and the kept
 * buffers. The al functions work on the current context, which State::On sets.
 */
#include "engine/audio/sound_output.h"

#define AL_ALEXT_PROTOTYPES
#include <al.h>
#include <alc.h>
#include <alext.h>
#define STB_VORBIS_HEADER_ONLY
#include <stb_vorbis.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <vector>

#include "engine/audio/audio_clip.h"
#include "engine/debug/log.h"
#include "engine/host/mute_stderr.h"

namespace engine {
namespace {

constexpr int kChannelCount = 32;
constexpr float kStreamedFromSeconds = 6;  // longer clips are streamed, shorter ones stay in memory
constexpr int kStreamBuffers = 12;
constexpr int kStreamBufferSamples = 8192;  // all buffers together last two seconds, enough for a scene load
// At 44100 Hz these hold 6 * 8192 / 44100 = 1.1 seconds.
constexpr int kFirstStreamBuffers = 6;      // filled at once, because a scene's first frames are slow
constexpr float kMasterGain = 1.64f;        // 4.3 dB; a limiter catches the peaks when many sounds coincide
constexpr float kWidestAngle = 0.45f;       // radians; keeps all sounds between the two speakers

// Reads a clip as mono samples.
class Decoder {
 public:
  // Samples that are already decoded are used as they are. Otherwise the Vorbis decoder reads
  // straight from the clip's bytes without copying them, so clip_ must live as long as file_. If
  // opening fails, file_ stays null and the first Read returns 0, which callers see as a clip that
  // ends at once.
  explicit Decoder(std::shared_ptr<const AudioClip> clip) : clip_(std::move(clip)) {
    sampleRate = clip_->SampleRate();
    if (!clip_->Samples().empty()) return;
    const std::string_view bytes = clip_->Bytes();
    file_ = stb_vorbis_open_memory(reinterpret_cast<const unsigned char*>(bytes.data()),
                                   static_cast<int>(bytes.size()), nullptr, nullptr);
    if (file_) sampleRate = static_cast<int>(stb_vorbis_get_info(file_).sample_rate);
  }
  // A copy would close the same file_ twice.
  Decoder(const Decoder&) = delete;
  ~Decoder() { stb_vorbis_close(file_); }

  void Seek(float seconds) {
    // The decoder wants a sample number: 2.5 s at 44100 Hz is sample 110250.
    if (file_ && seconds > 0) stb_vorbis_seek(file_, static_cast<unsigned>(seconds * sampleRate));
  }

  // Fills `buffer` with at most as many samples as `scratch` holds. False at the end.
  bool ReadInto(ALuint buffer, std::span<short> scratch, bool loop) {
    int count = Read(scratch);
    // Rewinds once at most, so a clip without samples ends with false instead of looping forever.
    if (count == 0 && loop && Rewind()) count = Read(scratch);
    // The last piece is usually shorter than the scratch space, so only the samples really read
    // are uploaded.
    if (count > 0) alBufferData(buffer, AL_FORMAT_MONO16, scratch.data(), count * sizeof(short), sampleRate);
    return count > 0;
  }

  int sampleRate = 0;

 private:
  bool Rewind() {
    samplesRead_ = 0;
    return !file_ || stb_vorbis_seek_start(file_);
  }

  int Read(std::span<short> samples) {
    if (!file_) {
      const std::span<const short> rest = clip_->Samples().subspan(samplesRead_);
      const size_t count = std::min(rest.size(), samples.size());
      std::copy_n(rest.begin(), count, samples.begin());
      samplesRead_ += count;
      return static_cast<int>(count);
    }
    return stb_vorbis_get_samples_short_interleaved(file_, 1, samples.data(),
                                                    static_cast<int>(samples.size()));
  }

  std::shared_ptr<const AudioClip> clip_;
  stb_vorbis* file_ = nullptr;
  size_t samplesRead_ = 0;  // only used if the clip is already decoded
};

// What a streamed clip needs while it plays. Each buffer is either in `idle` or queued on the
// channel's source.
struct Stream {
  Stream(std::shared_ptr<const AudioClip> clip, bool loops) : decoder(std::move(clip)), loop(loops) {
    alGenBuffers(kStreamBuffers, buffers.data());
    idle.assign(buffers.begin(), buffers.end());
  }
  // OpenAL refuses to delete a buffer that is still attached to a source. The source must be
  // emptied or deleted first.
  ~Stream() { alDeleteBuffers(kStreamBuffers, buffers.data()); }

  Decoder decoder;
  bool loop;
  std::array<ALuint, kStreamBuffers> buffers{};
  std::vector<ALuint> idle;
};

// `taken` means that the caller of Start still controls the channel. After Release it is false
// although the clip may still sound, so a channel is free only if IsSounding is false too.
struct Channel {
  ALuint source = 0;
  bool taken = false;
  std::unique_ptr<Stream> stream;
};

int SourceValue(ALuint source, ALenum what) {
  ALint value = 0;
  alGetSourcei(source, what, &value);
  return value;
}

bool IsSounding(const Channel& channel) { return SourceValue(channel.source, AL_SOURCE_STATE) == AL_PLAYING; }

// Adds at most one buffer, so that no frame takes long. One per frame is several times more than music needs.
void Feed(Channel& channel) {
  Stream& stream = *channel.stream;
  for (int done = SourceValue(channel.source, AL_BUFFERS_PROCESSED); done > 0; --done) {
    // The new element is only a place for OpenAL to write the number of the buffer it gives back.
    alSourceUnqueueBuffers(channel.source, 1, &stream.idle.emplace_back());
  }
  std::array<short, kStreamBufferSamples> samples;
  // The buffer leaves `idle` only after it has been filled and queued, so none is lost at the end
  // of the clip. Returning here also keeps a finished stream from being started again.
  if (stream.idle.empty() || !stream.decoder.ReadInto(stream.idle.back(), samples, stream.loop)) return;
  alSourceQueueBuffers(channel.source, 1, &stream.idle.back());
  stream.idle.pop_back();
  if (!IsSounding(channel)) alSourcePlay(channel.source);  // at the start, and after it ran out of buffers
}

}  // namespace

struct SoundOutput::State {
  // Takes over the device, and closes it if no context can be made. The attributes end with a 0.
  static std::unique_ptr<State> On(ALCdevice* device, const ALCint* attributes) {
    if (!device) return nullptr;
    ALCcontext* context = alcCreateContext(device, attributes);
    if (!context) {
      alcCloseDevice(device);
      return nullptr;
    }
    alcMakeContextCurrent(context);
    // Without a distance model, only the gain passed to Adjust decides how loud a source is.
    alDistanceModel(AL_NONE);
    alListenerf(AL_GAIN, kMasterGain);
    auto state = std::make_unique<State>(device, context);
    for (Channel& channel : state->channels) {
      alGenSources(1, &channel.source);
      // Positions are relative to the listener, so a pan keeps its meaning wherever the listener
      // is.
      alSourcei(channel.source, AL_SOURCE_RELATIVE, AL_TRUE);
    }
    return state;
  }

  // Returns 0 if the clip can't be decoded.
  ALuint BufferOf(const std::shared_ptr<const AudioClip>& clip) {
    // The entry is made before decoding, and stays 0 on failure, so a broken clip is tried and
    // reported only once. The key also keeps the clip alive, so that no new clip can turn up at
    // the same pointer and get the wrong buffer.
    const auto [entry, isNew] = decoded.try_emplace(clip, 0);
    if (!isNew) return entry->second;
    Decoder decoder(clip);
    // One sample more than the length, because the conversion rounds down.
    std::vector<short> samples(static_cast<size_t>(clip->Length() * decoder.sampleRate) + 1);
    alGenBuffers(1, &entry->second);
    if (!decoder.ReadInto(entry->second, samples, /*loop=*/false)) {
      Error("The sound ", clip->Name(), " cannot be decoded");
      alDeleteBuffers(1, &entry->second);
      entry->second = 0;
    }
    return entry->second;
  }

  ALCdevice* device;
  ALCcontext* context;
  std::array<Channel, kChannelCount> channels;
  std::map<std::shared_ptr<const AudioClip>, ALuint> decoded;
};

std::unique_ptr<SoundOutput> SoundOutput::Open() {
  const MuteStderr hush;
  // Turns on the limiter, which only integer formats have by default.
  const ALCint limited[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  std::unique_ptr<State> state = State::On(alcOpenDevice(nullptr), limited);
  return std::unique_ptr<SoundOutput>(state ? new SoundOutput(std::move(state)) : nullptr);
}

std::unique_ptr<SoundOutput> SoundOutput::OpenLoopback(int sampleRate) {
  // Must agree with Render, which passes interleaved stereo samples of 16 bits.
  const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                           ALC_STEREO_SOFT,
                           ALC_FORMAT_TYPE_SOFT,
                           ALC_SHORT_SOFT,
                           ALC_FREQUENCY,
                           sampleRate,
                           0};
  std::unique_ptr<State> state = State::On(alcLoopbackOpenDeviceSOFT(nullptr), format);
  return std::unique_ptr<SoundOutput>(state ? new SoundOutput(std::move(state)) : nullptr);
}

SoundOutput::SoundOutput(std::unique_ptr<State> state) : state_(std::move(state)) {}

// The sources go first, because they hold on to the buffers of both the streams and the short
// clips. The context goes after all of these, since deleting them needs it, and it must not be
// current when it is destroyed.
SoundOutput::~SoundOutput() {
  for (Channel& channel : state_->channels) {
    alDeleteSources(1, &channel.source);
    channel.stream.reset();
  }
  for (const auto& [clip, buffer] : state_->decoded) alDeleteBuffers(1, &buffer);
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(state_->context);
  alcCloseDevice(state_->device);
}

int SoundOutput::Start(const std::shared_ptr<const AudioClip>& clip, const PlayOptions& options, float gain,
                       float pan) {
  const auto channel = std::ranges::find_if(
      state_->channels, [](const Channel& one) { return !one.taken && !IsSounding(one); });
  if (channel == state_->channels.end()) return kNoChannel;
  const int number = static_cast<int>(channel - state_->channels.begin());
  const bool streamed = clip->Length() >= kStreamedFromSeconds;
  const ALuint buffer = streamed ? 0 : state_->BufferOf(clip);
  // Leaves before the channel has been touched, so it stays free.
  if (!streamed && buffer == 0) return kNoChannel;

  // A released clip leaves its buffer or its stream behind, and an old stream would still be fed.
  // This also resets `taken`, so it has to come before the next line.
  Stop(number);
  channel->taken = true;
  Adjust(number, gain, pan);
  alSourcef(channel->source, AL_PITCH, options.speed);
  // On a queue, OpenAL's own looping would repeat the queued buffers and never report them as
  // processed. A stream loops in ReadInto instead.
  alSourcei(channel->source, AL_LOOPING, options.loop && !streamed);
  if (streamed) {
    channel->stream = std::make_unique<Stream>(clip, options.loop);
    channel->stream->decoder.Seek(options.from);
    // Each call adds one buffer, and the first one also starts the source.
    for (int i = 0; i < kFirstStreamBuffers; ++i) Feed(*channel);
  } else {
    alSourcei(channel->source, AL_BUFFER, static_cast<ALint>(buffer));
    alSourcePlay(channel->source);
  }
  return number;
}

void SoundOutput::Adjust(int channel, float gain, float pan) {
  const ALuint source = state_->channels[channel].source;
  alSourcef(source, AL_GAIN, gain);
  // The point lies on a circle of radius 1 around the listener, who looks along -z. Pan 0 is
  // straight ahead at (0, 0, -1), and pan 1 is at about (0.43, 0, -0.90).
  alSource3f(source, AL_POSITION, std::sin(pan * kWidestAngle), 0, -std::cos(pan * kWidestAngle));
}

void SoundOutput::Stop(int channel) {
  Channel& stopped = state_->channels[channel];
  // The order matters: a buffer can't be taken off a playing source, and the stream's buffers
  // can't be deleted before they are off it.
  alSourceStop(stopped.source);
  alSourcei(stopped.source, AL_BUFFER, 0);
  stopped.stream.reset();
  stopped.taken = false;
}

// Keeps the stream, so FeedStreams goes on filling it until the clip ends.
void SoundOutput::Release(int channel) { state_->channels[channel].taken = false; }

void SoundOutput::FeedStreams() {
  for (Channel& channel : state_->channels) {
    if (channel.stream) Feed(channel);
  }
}

// Pauses the device and not the sources. They still count as playing, so Start doesn't take a
// paused channel for a free one.
void SoundOutput::SetPaused(bool paused) {
  (paused ? alcDevicePauseSOFT : alcDeviceResumeSOFT)(state_->device);
}

void SoundOutput::Render(std::span<std::int16_t> stereoSamples) {
  // OpenAL counts a left and right pair as one: 1470 values are 735 samples.
  alcRenderSamplesSOFT(state_->device, stereoSamples.data(), static_cast<ALCsizei>(stereoSamples.size() / 2));
}

}  // namespace engine

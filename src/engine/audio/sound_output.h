#pragma once

#include <cstdint>
#include <memory>
#include <span>

namespace engine {

class AudioClip;

// The sound device. It plays clips on numbered channels with the given gain and pan, and knows nothing about
// the scene.
class SoundOutput {
 public:
  static constexpr int kNoChannel = -1;

  // Returns null if the machine has no sound device.
  static std::unique_ptr<SoundOutput> Open();
  // Needs no sound device, and only mixes when Render is called: for recordings and tests.
  static std::unique_ptr<SoundOutput> OpenLoopback(int sampleRate);
  ~SoundOutput();

  struct PlayOptions {
    bool loop = false;
    float speed = 1;
    float from = 0;  // seconds into the clip; ignored unless the clip is streamed
  };

  // Returns kNoChannel if all channels are taken or the clip can't be decoded.
  int Start(const std::shared_ptr<const AudioClip>& clip, const PlayOptions& options, float gain, float pan);
  void Adjust(int channel, float gain, float pan);  // pan: -1 left to 1 right
  void Stop(int channel);
  void Release(int channel);  // plays the clip to its end, then frees the channel

  void FeedStreams();
  void SetPaused(bool paused);
  void Render(std::span<std::int16_t> stereoSamples);

 private:
  struct State;
  explicit SoundOutput(std::unique_ptr<State> state);
  std::unique_ptr<State> state_;
};

}  // namespace engine

#include "engine/audio/mixer.h"

#include "engine/assets/assets.h"
#include "engine/audio/repeats.h"
#include "engine/audio/sound_output.h"
#include "engine/scene/per_run.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr float kLoopFadeSeconds = 0.06f;  // a motor cut off in mid-swing clicks
constexpr float kSpreadWithoutDirection = 180;
constexpr float kSlowestSpeed = 0.01f;
constexpr size_t kUsualVoices = 64;

struct Voice {
  Ref<AudioSource> source;  // none once it has been stopped and only fades
  std::shared_ptr<AudioClip> clip;
  bool oneShot = false;
  bool loop = false;
  float volume = 1;
  float speed = 1;

  float age = 0;
  float fade = 1;
  float gain = 0;
  float pan = 0;
  int channel = SoundOutput::kNoChannel;
};

struct MixerState {
  MixerState() { voices.reserve(kUsualVoices); }

  std::vector<Voice> voices;
  std::vector<Ref<AudioListener>> listeners;
  Repeats repeats;
  std::unique_ptr<SoundOutput> output;
};

PerRun<MixerState> state;

bool CanPlay(const AudioSource* source) { return source->IsEnabled() && source->Object()->IsActive(); }
bool HasChannel(const Voice& voice) { return voice.channel != SoundOutput::kNoChannel; }

void Measure(Voice& voice) {
  const AudioSource& source = *voice.source;
  voice.gain = source.mute ? 0 : source.volume * voice.volume;
  voice.pan = 0;
  if (source.spatialBlend <= 0 || state->listeners.empty()) return;

  const SceneObject* ear = state->listeners.back()->Object();
  const Vec3 offset = source.Object()->Position() - ear->Position();
  const float distance = Length(offset);
  const float nearness =
      distance >= source.maxDistance ? 0 : 1 - InverseLerp(source.minDistance, source.maxDistance, distance);
  const float directed = Clamp01(source.spatialBlend) * Clamp01(1 - source.spread / kSpreadWithoutDirection);
  voice.gain *= Lerp(1.f, nearness, source.spatialBlend);
  voice.pan = glm::dot(Normalise(offset), ear->Right()) * directed;
}

void Begin(Voice voice) {
  voice.speed = std::max(voice.speed * voice.source->pitch, kSlowestSpeed);
  voice.fade = voice.loop ? 0 : 1;
  Measure(voice);
  if (state->output) {
    voice.channel =
        state->output->Start(voice.clip, voice.loop, voice.speed, voice.gain * voice.fade, voice.pan);
  }
  state->voices.push_back(std::move(voice));
}

void FadeOut(Voice& voice) { voice.source = nullptr; }

// False when it is over.
bool Advance(Voice& voice, float seconds) {
  voice.age += seconds;
  voice.fade = MoveTowards(voice.fade, voice.source ? 1.f : 0.f, seconds / kLoopFadeSeconds);
  if (voice.source) Measure(voice);
  const bool faded = !voice.source && voice.fade == 0;
  const bool played = !voice.loop && voice.age * voice.speed >= voice.clip->Length();
  if (HasChannel(voice)) {
    state->output->Adjust(voice.channel, voice.gain * voice.fade, voice.pan);
    if (faded) state->output->Stop(voice.channel);
    if (played) state->output->Release(voice.channel);
  }
  return !faded && !played;
}

std::shared_ptr<Asset> LoadClip(AssetSource& source) {
  std::shared_ptr<AudioClip> clip = AudioClip::FromBytes(std::move(source.bytes));
  if (!clip) source.File().Fail("expected a sound in Ogg Vorbis");
  return clip;
}

}  // namespace

std::vector<HeardSound> Mixer::Heard() {
  std::vector<HeardSound> heard;
  for (const Voice& voice : state->voices) {
    if (voice.source && voice.gain > 0) {
      heard.push_back({std::string(voice.clip->Name()), voice.gain, voice.pan, voice.speed});
    }
  }
  return heard;
}

void Mixer::Start() {
  AddAssetLoader({.extension = ".ogg", .isJson = false, .runsOnWorker = true, .load = LoadClip});
}

void Mixer::SetOutput(std::unique_ptr<SoundOutput> output) {
  for (Voice& voice : state->voices) voice.channel = SoundOutput::kNoChannel;
  state->output = std::move(output);
}

void Mixer::Update() {
  const float seconds = Time::UnscaledFrame();
  std::erase_if(state->voices, [&](Voice& voice) { return !Advance(voice, seconds); });
  if (state->output) state->output->FeedStreams();
}

void Mixer::SetPaused(bool paused) {
  if (state->output) state->output->SetPaused(paused);
}

void Mixer::Play(AudioSource* source) {
  for (Voice& voice : state->voices) {
    if (voice.source != source || voice.oneShot) continue;
    if (voice.loop && source->loop && voice.clip == source->clip) return;
    FadeOut(voice);
  }
  if (source->clip && CanPlay(source)) Begin({.source = source, .clip = source->clip, .loop = source->loop});
}

void Mixer::PlayOneShot(AudioSource* source, const std::shared_ptr<AudioClip>& clip, float volume) {
  if (!clip || !CanPlay(source)) return;
  // Ten pieces picked up in one frame would be one sound ten times as loud.
  const auto justBegun = [&](const Voice& voice) {
    return voice.source == source && voice.clip == clip && voice.age == 0;
  };
  if (std::ranges::any_of(state->voices, justBegun)) return;
  const float speed = state->repeats.NextSpeed(*clip, Time::Real());
  Begin({.source = source, .clip = clip, .oneShot = true, .volume = volume, .speed = speed});
}

void Mixer::Stop(const AudioSource* source) {
  for (Voice& voice : state->voices) {
    if (voice.source == source) FadeOut(voice);
  }
}

bool Mixer::IsPlaying(const AudioSource* source) {
  return std::ranges::any_of(state->voices, [&](const Voice& voice) { return voice.source == source; });
}

void Mixer::AddListener(AudioListener* listener) { state->listeners.push_back(listener); }

void Mixer::RemoveListener(AudioListener* listener) {
  std::erase_if(state->listeners, [&](AudioListener* one) { return !one || one == listener; });
}

}  // namespace engine

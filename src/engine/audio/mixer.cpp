/*
 * Keeps a list of voices, one for each sound in progress, and sends their loudness and pan to a
 * sound output if there is one. Play and PlayOneShot add voices through Begin, while Stop only
 * marks them. Update then moves each voice on by the frame's time, and removes those that have
 * faded out or reached their end. The end is worked out from a voice's age and not asked of the
 * output, so the list runs the same without one.
 */
#include "engine/audio/mixer.h"

#include "engine/assets/assets.h"
#include "engine/audio/sound_output.h"
#include "engine/audio/sound_variation.h"
#include "engine/scene/per_run.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr float kClickFreeSeconds = 0.06f;  // the shortest fade that avoids a click
constexpr float kLoopFadeSeconds = 0.3f;    // from full gain to silence when a loop is muted, and back
constexpr float kSpreadWithoutDirection = 180;
constexpr float kMergeSeconds = 0.05f;  // two sounds this close together are heard as one
constexpr float kSlowestSpeed = 0.01f;
constexpr size_t kUsualVoices = 64;

struct Voice {
  Ref<AudioSource> source;
  std::shared_ptr<AudioClip> clip;
  bool oneShot = false;
  bool loop = false;
  bool stopped = false;  // is fading out
  float volume = 1;
  float speed = 1;
  float startsAt = 0;       // seconds into the clip
  float beginsAgainAt = 0;  // where it continues after its end, in seconds into the clip; 0: it stops
  // Kept in the voice, so that the fade can finish when the source reference has become empty.
  float fadeOutSeconds = 0;

  float age = 0;
  float fade = 1;
  float gain = 0;
  float heardGain = 0;  // for loops, follows `gain` with a delay
  float pan = 0;
  int channel = SoundOutput::kNoChannel;
};

struct MixerState {
  MixerState() { voices.reserve(kUsualVoices); }

  std::vector<Voice> voices;
  std::vector<Ref<AudioListener>> listeners;
  SoundVariation variation;
  int begun = 0;
  std::unique_ptr<SoundOutput> output;
};

PerRun<MixerState> state;

bool CanPlay(const AudioSource* source) { return source->IsEnabled() && source->Object()->IsActive(); }
// The lower limit also keeps Advance from dividing by zero when a source has fadeSeconds 0.
float FadeSeconds(const AudioSource& source) { return std::max(source.fadeSeconds, kClickFreeSeconds); }
// An empty source reference counts as stopped, so such a voice fades out and its source is not
// read again.
bool IsSounding(const Voice& voice) { return voice.source && !voice.stopped; }
bool HasChannel(const Voice& voice) { return voice.channel != SoundOutput::kNoChannel; }

// Needs a voice whose source reference is not empty. The result leaves out the fades, which
// Advance applies on top.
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
  // The blend decides how much distance matters: with nearness 0.5 and spatialBlend 0.5, the gain
  // is multiplied by 0.75.
  voice.gain *= Lerp(1.f, nearness, source.spatialBlend);
  // The dot product is 1 for a sound straight to the right and -1 to the left. With full blend and
  // a spread of 90 degrees, these become 0.5 and -0.5.
  voice.pan = glm::dot(Normalise(offset), ear->Right()) * directed;
}

// Appends to the voices, so it must not be called while they are being walked through. A loop
// starts silent and is faded in by Advance; other sounds start at full level.
void Begin(Voice voice) {
  // The lower limit keeps a pitch of zero or less from making a sound that never reaches its end.
  voice.speed = std::max(voice.speed * voice.source->pitch, kSlowestSpeed);
  voice.fade = voice.loop ? 0 : 1;
  voice.fadeOutSeconds = FadeSeconds(*voice.source);
  Measure(voice);
  voice.heardGain = voice.gain;
  if (state->output) {
    voice.channel =
        state->output->Start(voice.clip, {.loop = voice.loop, .speed = voice.speed, .from = voice.startsAt},
                             voice.heardGain * voice.fade, voice.pan);
  }
  state->voices.push_back(std::move(voice));
}

// A sound that is fading out can't go on if its channel was lost when the output was replaced.
bool CanGoOn(const Voice& voice) { return !voice.stopped || !state->output || HasChannel(voice); }

// Returns false when the sound is over.
bool Advance(Voice& voice, float seconds) {
  voice.age += seconds;
  const bool sounds = IsSounding(voice);
  if (sounds) Measure(voice);
  // Loops fade when they are muted; other sounds fall silent at once.
  voice.heardGain =
      voice.loop ? MoveTowards(voice.heardGain, voice.gain, seconds / kLoopFadeSeconds) : voice.gain;
  const float fadeSeconds = sounds ? kClickFreeSeconds : voice.fadeOutSeconds;
  voice.fade = MoveTowards(voice.fade, sounds ? 1.f : 0.f, seconds / fadeSeconds);
  const bool faded = !sounds && voice.fade == 0;
  // A clip of 3 seconds that starts at 1 with speed 2 is over at age 1. Loops end only by fading.
  const bool played = !voice.loop && voice.startsAt + voice.age * voice.speed >= voice.clip->Length();
  // A voice has a channel only while there is an output, so this test also guards the output
  // pointer.
  if (HasChannel(voice)) {
    state->output->Adjust(voice.channel, voice.heardGain * voice.fade, voice.pan);
    if (faded) state->output->Stop(voice.channel);
    if (played) state->output->Release(voice.channel);
  }
  return !faded && !played;
}

// Registered to run on a worker, so it uses only its own source and leaves the mixer's state
// alone.
std::shared_ptr<Asset> LoadClip(AssetSource& source) {
  std::shared_ptr<AudioClip> clip = AudioClip::FromBytes(std::move(source.bytes));
  if (!clip) source.File().Fail("expected a sound in Ogg Vorbis");
  return clip;
}

}  // namespace

std::vector<AudibleSound> Mixer::Audible() {
  std::vector<AudibleSound> heard;
  for (const Voice& voice : state->voices) {
    // Uses the gain before fades, so a muted loop is left out at once, even while its fade is
    // still heard.
    if (IsSounding(voice) && voice.gain > 0) {
      heard.push_back({std::string(voice.clip->Name()), voice.gain, voice.pan, voice.speed});
    }
  }
  return heard;
}

int Mixer::RequestedCount() { return state->begun; }

void Mixer::Start() {
  AddAssetLoader({.extension = ".ogg", .isJson = false, .runsOnWorker = true, .load = LoadClip});
}

void Mixer::SetOutput(std::unique_ptr<SoundOutput> output) {
  // Channel numbers belong to the output that is being replaced, and would mean nothing to the
  // next one.
  for (Voice& voice : state->voices) voice.channel = SoundOutput::kNoChannel;
  state->output = std::move(output);
}

void Mixer::Update() {
  const float seconds = Time::UnscaledFrameSeconds();
  std::optional<Voice> again;
  std::erase_if(state->voices, [&](Voice& voice) {
    if (Advance(voice, seconds)) return false;
    if (IsSounding(voice) && voice.beginsAgainAt > 0) again = voice;
    return true;
  });
  // Waits until the erasing is done, because Begin appends to the same vector.
  if (again) {
    again->startsAt = again->beginsAgainAt;
    again->age = 0;
    Begin(*std::move(again));
  }
  if (state->output) state->output->FeedStreams();
}

void Mixer::SetPaused(bool paused) {
  if (state->output) state->output->SetPaused(paused);
}

void Mixer::Play(AudioSource* source) {
  const bool canPlay = source->clip && CanPlay(source);
  for (Voice& voice : state->voices) {
    // One-shots are left alone here; only Stop ends them early.
    if (voice.source != source || voice.oneShot) continue;
    const bool isWanted = canPlay && voice.loop && source->loop && voice.clip == source->clip;
    if (isWanted && CanGoOn(voice)) {
      // A loop caught while fading out rises again from its present level: from 0.5 it is back at
      // full in 0.03 seconds.
      voice.stopped = false;
      return;
    }
    voice.stopped = true;
  }
  // By now the source's earlier sounds from Play are marked as stopped, so calling Play without a
  // clip silences them.
  if (!canPlay) return;
  ++state->begun;
  const float startsAt = source->loop ? state->variation.NextStart(*source->clip) : 0;
  Begin({.source = source, .clip = source->clip, .loop = source->loop, .startsAt = startsAt});
}

void Mixer::PlayOneShot(AudioSource* source, const std::shared_ptr<AudioClip>& clip, float volume) {
  if (!clip || !CanPlay(source)) return;
  // Counted before the checks below, so a request that is merged into another sound still counts.
  ++state->begun;
  Voice voice{.source = source, .clip = clip, .oneShot = true, .volume = volume};
  Measure(voice);
  // Skips the sound if the same clip began a moment ago on this source, or at least as loud on another one.
  // Otherwise ten pieces picked up at once, or ten animals walking in step, would be ten times as loud.
  const auto coversIt = [&](const Voice& other) {
    // With a gain of 0.8 begun 0.02 seconds ago on another source, a request at 0.5 is skipped and
    // one at 0.9 is played.
    return other.clip == clip && other.age < kMergeSeconds &&
           (other.source == source || other.gain >= voice.gain);
  };
  if (std::ranges::any_of(state->voices, coversIt)) return;
  voice.speed = state->variation.NextSpeed(*clip, Time::Real());
  voice.beginsAgainAt = state->variation.TuneStart(*clip);
  if (voice.speed > 0) Begin(std::move(voice));
}

void Mixer::Stop(const AudioSource* source) {
  for (Voice& voice : state->voices) {
    if (voice.source != source) continue;
    voice.stopped = true;
    // Takes the source's present setting, which may have changed since the voice began.
    voice.fadeOutSeconds = FadeSeconds(*source);
  }
}

bool Mixer::IsPlaying(const AudioSource* source) {
  // False as soon as Stop is called, although the fade-out is still heard. One-shots count too.
  return std::ranges::any_of(state->voices,
                             [&](const Voice& voice) { return voice.source == source && !voice.stopped; });
}

void Mixer::AddListener(AudioListener* listener) { state->listeners.push_back(listener); }

void Mixer::RemoveListener(AudioListener* listener) {
  // Empty references are dropped as well.
  std::erase_if(state->listeners, [&](AudioListener* one) { return !one || one == listener; });
}

}  // namespace engine

/*
 * Plays music on one source, sounds on a second and long sounds, the tunes, on a third. Each
 * source is added to the root node when first needed and kept in `sources`. Starting other music
 * fades out a running tune.
 */
#include "framework/tessel/audio.h"

#include "engine/assets/describe.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_source.h"
#include "framework/tessel/core.h"
#include "framework/tessel/res.h"

namespace Tessel {
namespace {

using engine::AudioSource;

constexpr float kMusicFadeSeconds = 1.2f;
constexpr float kHandOverSeconds = 0.5f;  // fade-out of a tune (see below), or of the music when it changes
constexpr float kTuneFromSeconds = 6;     // sounds at least this long are tunes, which can be faded out

struct Sources {
  Ref<AudioSource> bgmSource;
  Ref<AudioSource> oneShotSource;
  Ref<AudioSource> tuneSource;
  std::shared_ptr<AudioMixerGroup> mixer;
};
PerRun<Sources> sources;

}  // namespace

void AudioMixerGroup::Describe(Type<AudioMixerGroup>& type) { type.Fields<&AudioMixerGroup::volume>(); }
void AudioMixer::Describe(Type<AudioMixer>& type) { type.Fields<&AudioMixer::outputGroup>(); }

void Audio::PlayBGM(std::string_view resName) { PlayBGM(Res::getRes<engine::AudioClip>(resName)); }

void Audio::PlayBGM(const Clip& audioClip) {
  if (!audioClip) return;
  Ref<AudioSource>& source = sources->bgmSource;
  if (!source) source = (*Core::RootNode)->Add<AudioSource>();
  // Asking for the current music again lets it play on without a restart.
  if (source->clip == audioClip) return;
  FadeTune();
  // The order matters: the short fade is set for Stop, the longer one for the Play below.
  source->fadeSeconds = kHandOverSeconds;
  source->Stop();
  source->fadeSeconds = kMusicFadeSeconds;
  source->SetEnabled(true);
  source->loop = true;
  source->clip = audioClip;
  // A new piece is heard even if SetMuteBGM silenced the one before.
  source->mute = false;
  source->Play();
}

void Audio::ClearBGM() {
  AudioSource* source = sources->bgmSource;
  if (!source) return;
  source->SetEnabled(false);
  // Without this, PlayBGM would take the same clip for current music and return early.
  source->clip = nullptr;
}

void Audio::SetMuteBGM(bool isMute) {
  if (sources->bgmSource) sources->bgmSource->mute = isMute;
}

void Audio::PlaySound(std::string_view resName) { PlaySound(Res::getRes<engine::AudioClip>(resName)); }

void Audio::PlaySound(const Clip& audioClip) {
  if (!audioClip) return;
  Ref<AudioSource>& source = sources->oneShotSource;
  if (!source) {
    source = (*Core::RootNode)->Add<AudioSource>();
    // The volume is read only when the source is created, so call SetMixer before the first sound.
    if (sources->mixer) source->volume = sources->mixer->volume;
  }
  source->SetEnabled(true);
  // Kept for OneShotLength, for tunes too; PlayOneShot gets the clip itself.
  source->clip = audioClip;
  // A clip of 5.9 s plays here, one of 6 s goes on to the tune source.
  if (audioClip->Length() < kTuneFromSeconds) return source->PlayOneShot(audioClip);
  Ref<AudioSource>& tune = sources->tuneSource;
  if (!tune) tune = (*Core::RootNode)->Add<AudioSource>();
  tune->fadeSeconds = kHandOverSeconds;
  // Volume and mute are copied for each tune, so the tune follows the settings of the sound
  // source.
  tune->volume = source->volume;
  tune->mute = source->mute;
  tune->PlayOneShot(audioClip);
}

void Audio::FadeTune() {
  if (sources->tuneSource) sources->tuneSource->Stop();
}

float Audio::OneShotLength() { return sources->oneShotSource ? sources->oneShotSource->clip->Length() : 0; }

// True means audible: it clears mute on both sound sources, and false sets it. Music is left to
// SetMuteBGM.
void Audio::SetMute(bool isMusicOn) {
  for (const Ref<AudioSource>& source : {sources->oneShotSource, sources->tuneSource}) {
    if (source) source->mute = !isMusicOn;
  }
}

void Audio::SetMixer(std::string_view resName) {
  sources->mixer = Res::getRes<AudioMixerGroup>(resName);
  // The name may belong to a whole mixer; its output group then replaces the result of the first
  // lookup.
  if (const std::shared_ptr<AudioMixer> whole = Res::getRes<AudioMixer>(resName)) {
    Log("ex:", resName, " is a mixer, not a group");
    sources->mixer = whole->outputGroup;
  }
}

}  // namespace Tessel

DESCRIBED(Tessel::AudioMixerGroup);
DESCRIBED(Tessel::AudioMixer);

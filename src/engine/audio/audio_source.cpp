#include "engine/audio/audio_source.h"

#include "engine/assets/describe.h"
#include "engine/audio/mixer.h"

namespace engine {

void AudioSource::Play() { Mixer::Play(this); }

void AudioSource::PlayOneShot(const std::shared_ptr<AudioClip>& once, float volumeScale) {
  Mixer::PlayOneShot(this, once, volumeScale);
}

void AudioSource::Stop() { Mixer::Stop(this); }
bool AudioSource::IsPlaying() const { return Mixer::IsPlaying(this); }

void AudioSource::OnEnable() {
  if (playOnEnable) Play();
}

void AudioSource::OnDisable() { Stop(); }

void AudioSource::Describe(Type<AudioSource>& type) {
  type.Field("clip", &AudioSource::clip);
  type.Field("loop", &AudioSource::loop);
  type.Field("playOnEnable", &AudioSource::playOnEnable);
  type.Field("mute", &AudioSource::mute);
  type.Field("volume", &AudioSource::volume);
  type.Field("pitch", &AudioSource::pitch);
  type.Field("spatialBlend", &AudioSource::spatialBlend);
  type.Field("minDistance", &AudioSource::minDistance);
  type.Field("maxDistance", &AudioSource::maxDistance);
  type.Field("spread", &AudioSource::spread);
  type.Call("Play", &AudioSource::Play);
  type.Call("Stop", &AudioSource::Stop);
}
DESCRIBED(AudioSource);

void AudioListener::OnEnable() { Mixer::AddListener(this); }
void AudioListener::OnDisable() { Mixer::RemoveListener(this); }
DESCRIBED(AudioListener);

}  // namespace engine

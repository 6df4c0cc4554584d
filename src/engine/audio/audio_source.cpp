/*
 * Passes the requests of sources and listeners on to the Mixer, which keeps the playback state; a
 * source itself holds only settings. A listener joins the Mixer's list when it is enabled and
 * leaves it when disabled.
 */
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

// Stop only starts the fade-out, so the sound can still be heard briefly after this.
void AudioSource::OnDisable() { Stop(); }

void AudioSource::Describe(Type<AudioSource>& type) {
  type.Fields<&AudioSource::clip, &AudioSource::loop, &AudioSource::mute, &AudioSource::volume,
              &AudioSource::pitch, &AudioSource::fadeSeconds, &AudioSource::spatialBlend,
              &AudioSource::minDistance, &AudioSource::maxDistance, &AudioSource::spread>();
  type.Calls<&AudioSource::Play, &AudioSource::Stop>();
}
DESCRIBED(AudioSource);

void AudioListener::OnEnable() { Mixer::AddListener(this); }
void AudioListener::OnDisable() { Mixer::RemoveListener(this); }
DESCRIBED(AudioListener);

}  // namespace engine

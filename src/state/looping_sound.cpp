#include "state/looping_sound.h"

#include "engine/audio/audio_source.h"
#include "engine/graphics/camera.h"
#include "state/save/game_data.h"

using engine::AudioListener;

void LoopingSound::InitClip(std::shared_ptr<engine::AudioClip> clip) {
  audioSource = Get<engine::AudioSource>();
  audioSource->clip = std::move(clip);
}

void LoopingSound::Play(bool play) {
  isWanted_ = play;
  const bool sounds = play && GameData::isSoundOn && !Time::IsStopped();  // silent while the game is paused
  if (sounds == audioSource->IsPlaying()) return;
  if (sounds) {
    audioSource->Play();
  } else {
    audioSource->Stop();
  }
}

// Checks the sound setting and the pause in every frame, because some callers call Play only once.
void LoopingSound::OnFrame() {
  if (isWanted_) Play(true);
}

void ListenFrom(SceneObject* listener) {
  if (listener->Get<AudioListener>()) return;
  if (const engine::Camera* camera = engine::Camera::Main()) {
    if (auto* ear = camera->Get<AudioListener>()) ear->SetEnabled(false);
  }
  listener->Add<AudioListener>();
}

#pragma once

#include "engine/scene/active_list.h"
#include "framework/engine_names.h"

namespace engine {
class AudioClip;
class AudioSource;
}  // namespace engine

// A looping sound, in a level or at home. It obeys the sound setting and stops while the game is paused.
class LoopingSound : public Component {
 public:
  static constexpr char kTemplate[] = "Assets/DynamicRes/Audio/循环音效播放器.prefab";

  void InitClip(std::shared_ptr<engine::AudioClip> clip);  // call this first
  void Play(bool play);

  void OnEnable() override { engine::ActiveList<LoopingSound>::Add(this); }
  void OnDisable() override { engine::ActiveList<LoopingSound>::Remove(this); }
  void OnFrame() override;

  Ref<engine::AudioSource> audioSource;

 private:
  bool isWanted_ = false;
};

// Makes this object the audio listener, in place of the camera.
void ListenFrom(SceneObject* listener);

#pragma once

#include <functional>

#include "framework/engine_names.h"

namespace engine {
class ParticleEmitter;
}
class LoopingSound;

// On the farm's planted beds and around its fruit trees, the player carries a watering can and waters as he
// walks.
class WaterPlantBehaviour : public Component {
 public:
  void Init();
  void RemovePlantBlock(SceneObject* variant);

  static void Describe(Type<WaterPlantBehaviour>& type);

 private:
  void CreateSoilTriggers(SceneObject* room, std::string_view groupWord, std::string_view soilWord);
  void OnSoilEntered(Collider* other, SceneObject*) { MarkSoil(other, true); }
  void OnSoilLeft(Collider* other, SceneObject*) { MarkSoil(other, false); }
  void MarkSoil(const Collider* other, bool standsOnIt);
  void CheckCanWater();
  Routine CheckSound();

  bool isFirst = true;
  OrderedMap<Ref<SceneObject>, bool> _dic_ts;  // by planted variant: whether the player stands on its soil
  Ref<SceneObject> _waterBowl;
  Ref<SceneObject> _psObj;
  Ref<engine::ParticleEmitter> _ps_waterEffect;
  Ref<LoopingSound> _loopingAudioPlayer;  // null until it is loaded
};

// Runs its action when its object is hidden.
class ScrWaterCheckObj : public Component {
 public:
  ScrWaterCheckObj* SetDisableAction(std::function<void(SceneObject*)> action);

  void OnDisable() override;

 private:
  std::function<void(SceneObject*)> action_;
};

#pragma once

#include "framework/engine_names.h"

// Scatters the diamonds of one room over its free floor, one after the other.
class Src_DiamondSpawner : public Component {
 public:
  std::vector<Ref<SceneObject>> diamonds;  // spawned so far by the last SpawnDiamonds

  void Init(float halfWidth, float halfLength, std::shared_ptr<Template> diamond, SceneObject* parent,
            Vec3 roomCentre);
  Routine SpawnDiamonds(int diamondCount, float diamondSpawnTime);

 private:
  void Scatter(SceneObject* diamond) const;

  std::shared_ptr<Template> diamondTemplate;
  Ref<SceneObject> diamondParent;
  Vec3 centerPos{};
  float halfRoomWidth = 5, halfRoomLength = 5;
};

// Moves a surprise box out of furniture, and hides it for the first moment.
class SurpriseBoxAutoPosition : public Component {
 public:
  void OnStart() override;
  void OnTriggerStay(Collider* other) override;
};

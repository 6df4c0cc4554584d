#pragma once

#include "level/props/prop_kinds.h"

// Puts one prop on free floor near the player, and removes it again if the player doesn't come for it.
class Src_PropSpawner {
 public:
  std::shared_ptr<Template> propTemplate, triggerArea;
  Ref<SceneObject> propsParent;
  EItemsType propType = EItemsType::None;

  // Where the prop may go: the pool, the player's room or, in a level without rooms, the plot.
  Vec3 centerPos{};
  float halfRoomWidth = 0, halfRoomLength = 0;

  void Init(std::shared_ptr<Template> prop, std::shared_ptr<Template> area, SceneObject* parent,
            EItemsType kind);
  Routine SpawnProp(bool isLevelUnlock) const { return Place(*this, isLevelUnlock); }
  static Routine DelayHideProp(Ref<SceneObject> prop, EItemsType kind);

 private:
  static Routine Place(Src_PropSpawner spawner, bool isLevelUnlock);
  void InitLW();
  Vec3 SpotNear(Vec3 origin, float distance, float height) const;
  SceneObject* Create(Vec3 spot) const;
};

#pragma once

#include "level/plot/level_config.h"

// For making pool rooms: builds a pool out of four house walls, sunk into the ground.
class SwimmingPoolGeneractor : public Component {
 public:
  float RoomLenght = 0, RoomWidth = 0;  // along x and along z
  std::shared_ptr<HouseConfig> houseConfig;
  Vec2 Offset{};  // x and z of the pool's centre
  Ref<SceneObject> door, foundation;

  Ref<SceneObject> House;  // the pool that it has built
  float halfX = 0, halfZ = 0, wallZ = 0, doorX = 0;

  void GenerateSwimmingPool();

  static void Describe(Type<SwimmingPoolGeneractor>& type);

 private:
  void Generate();
};

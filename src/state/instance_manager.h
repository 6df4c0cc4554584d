#pragma once

#include "framework/engine_names.h"

// Copies templates from the resource cache. Throws if the cache doesn't have the key.
class InstanceManager {
 public:
  // Leaves the copy at the position given in the template's file.
  static SceneObject* CreateObj(std::string_view key, SceneObject* parent = nullptr);
  static SceneObject* CreateObj(std::string_view key, SceneObject* parent, Vec3 worldPosition);
};

// Keeps a file loaded for as long as its object lives.
class GameRes : public Component {
 public:
  std::shared_ptr<engine::Asset> asset;

  static void Describe(Type<GameRes>& type);
};

#pragma once

#include "framework/engine_names.h"

// Copies of templates that are in the resource cache. A key that isn't there throws.
class InstanceManager {
 public:
  // Placed as in its file.
  static SceneObject* CreateObj(std::string_view key, SceneObject* parent = nullptr);
  static SceneObject* CreateObj(std::string_view key, SceneObject* parent, Vec3 worldPosition);
};

// Keeps a file loaded for as long as its object lives.
class GameRes : public Component {
 public:
  std::shared_ptr<engine::Asset> asset;

  static void Describe(Type<GameRes>& type);
};

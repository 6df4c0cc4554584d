#pragma once

#include "framework/engine_names.h"

// Copies templates from the resource cache. Throws if a key isn't there.
class InstanceManager {
 public:
  // At the position that the template's file gives.
  static SceneObject* CreateObj(std::string_view key, SceneObject* parent = nullptr);
  static SceneObject* CreateObj(std::string_view key, SceneObject* parent, Vec3 worldPosition);
};

// Keeps a file loaded for as long as its object lives.
class GameRes : public Component {
 public:
  std::shared_ptr<engine::Asset> asset;

  static void Describe(Type<GameRes>& type);
};

/*
 * Turns a cached template into a scene object under a parent; the overload with a position makes
 * the same copy first and then overrides the place that the template's file gave it.
 */
#include "state/instance_manager.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "framework/tessel/res.h"

SceneObject* InstanceManager::CreateObj(std::string_view key, SceneObject* parent) {
  return Copy(Res::Need<Template>(key), parent);
}

SceneObject* InstanceManager::CreateObj(std::string_view key, SceneObject* parent, Vec3 worldPosition) {
  SceneObject* object = CreateObj(key, parent);
  if (object) object->SetPosition(worldPosition);
  return object;
}

void GameRes::Describe(Type<GameRes>& type) { type.Fields<&GameRes::asset>(); }
DESCRIBED(GameRes);

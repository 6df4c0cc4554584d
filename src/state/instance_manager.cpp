#include "state/instance_manager.h"

#include <stdexcept>

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "framework/tessel/res.h"

SceneObject* InstanceManager::CreateObj(std::string_view key, SceneObject* parent) {
  const std::shared_ptr<Template> original = Res::getRes<Template>(key);
  if (!original) throw std::runtime_error(Concat("the template ", key, " is not loaded"));
  return Copy(original, parent);
}

SceneObject* InstanceManager::CreateObj(std::string_view key, SceneObject* parent, Vec3 worldPosition) {
  SceneObject* object = CreateObj(key, parent);
  if (object) object->SetPosition(worldPosition);
  return object;
}

void GameRes::Describe(Type<GameRes>& type) { type.Field("asset", &GameRes::asset); }
DESCRIBED(GameRes);

/*
 * Walks the list of all types and adds those marked for launching to nodes it creates: once under
 * the framework root, and again for each scene that a type names. The newest component of each
 * type is kept for GetCom.
 */
#include "framework/tessel/launch_coms.h"

#include "engine/assets/type_info.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/core.h"

namespace Tessel {

LaunchComs::LaunchComs() {
  LaunchAlways();
  sceneListener_ = engine::AddSceneLoadedListener([this](const std::string& name) { LaunchIn(name); });
  // The listener hears only of later loads, so the scene that is already active is handled here.
  LaunchIn(engine::ActiveSceneName());
}

// Removes the listener, or a replaced launcher would still add its components to every new scene.
LaunchComs::~LaunchComs() { engine::RemoveSceneLoadedListener(sceneListener_); }

// Core::s_launchSequence is assigned after the constructor returns, so components that wake during
// it can't find the new launcher here.
Component* LaunchComs::Find(std::type_index type) {
  const std::shared_ptr<LaunchComs>& launcher = *Core::s_launchSequence;
  return launcher ? launcher->_dic_com.Get(type).Get() : nullptr;
}

void LaunchComs::LaunchAlways() {
  Ref<SceneObject>& node = _launchSequence_ExistAlwaysTs;
  for (const engine::TypeInfo* type : engine::AllTypes()) {
    if (!type->launchAlways) continue;
    if (!node) node = SceneObject::Create("LaunchSequenceNode(ExistAlways)", *Core::RootNode);
    Launch(*type, node);
  }
}

void LaunchComs::LaunchIn(std::string_view sceneName) {
  Ref<SceneObject> node;
  for (const engine::TypeInfo* type : engine::AllTypes()) {
    for (std::string_view wanted : type->launchScenes) {
      if (wanted != sceneName) continue;
      if (!node) node = SceneObject::Create("LaunchSequenceNode(ExistInScene)");
      Launch(*type, node);
    }
  }
}

void LaunchComs::Launch(const engine::TypeInfo& type, SceneObject* node) {
  Component* component = node->Add(type);
  // Replaces the entry from an earlier scene load.
  _dic_com[*type.id] = component;
}

}  // namespace Tessel

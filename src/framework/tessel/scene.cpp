/*
 * Loads a scene in the background, then runs the caller's action and gives the interface's camera
 * a base camera to draw on.
 */
#include "framework/tessel/scene.h"

#include <filesystem>

#include "engine/scene/scenes.h"
#include "framework/tessel/core.h"
#include "framework/tessel/ui.h"

namespace Tessel {
namespace {

Routine Load(std::string name, std::function<void()> action) {
  const std::shared_ptr<engine::SceneLoad> load = engine::LoadSceneHeld(name);
  load->allowActivation = true;
  co_await Until([load] { return load->isDone; });
  if (action) action();
  // The canvas outlives the scene, but the base camera its camera was stacked on may not.
  UI::addToBaseCamera();
}

}  // namespace

void Scene::goScene(std::string sceneName, std::function<void()> action, LoadType loadType) {
  if (loadType == LoadType::Addressable) {
    // Drops folder and extension: "scenes/GameScene.scene" becomes "GameScene".
    sceneName = std::filesystem::path(sceneName).stem();
  } else if (loadType != LoadType::Resources) {
    return;
  }
  BehaviourSubstitute::SStartRoutine(Load(std::move(sceneName), std::move(action)));
}

}  // namespace Tessel

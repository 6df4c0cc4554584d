#pragma once

#include <functional>
#include <string>

namespace Tessel {

enum class LoadType {
  Resources,    // by name: "GameScene"
  Addressable,  // by address: "scenes/GameScene.scene"
};

class Scene {
 public:
  // Loads the scene in the background, replaces the open one, calls `action`, and adds the interface's camera
  // to the new main camera. The last two also happen if the load failed.
  static void goScene(std::string sceneName, std::function<void()> action, LoadType loadType);
};

}  // namespace Tessel

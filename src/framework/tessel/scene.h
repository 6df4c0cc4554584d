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
  // Loads it in the background in place of the open one, calls `action`, and joins the interface's camera to
  // the new main camera. Both happen also when the load has failed.
  static void goScene(std::string sceneName, std::function<void()> action, LoadType loadType);
};

}  // namespace Tessel

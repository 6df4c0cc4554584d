#pragma once

#include "framework/vela/singleton.h"

// The hub of the world map's scene.
class WorldSceneManager : public SingletonBehaviour<WorldSceneManager> {
 public:
  void Init();  // called by the scene's entry object once the map's files are loaded
};

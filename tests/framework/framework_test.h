/*
 * Sets up the fixture for tests of the framework, which can also put a loaded asset into the table
 * of Res by its address.
 */
#pragma once

#include "engine/assets/assets.h"
#include "engine/graphics/camera.h"
#include "framework/tessel/core.h"
#include "framework/tessel/res.h"
#include "support/game_test.h"

// A running engine with a main camera and the framework's objects.
class FrameworkTest : public GameTestBase {
 protected:
  FrameworkTest() { Tessel::Entrance(); }

  static engine::Camera* AddMainCamera() {
    SceneObject* object = SceneObject::Create("Main Camera");
    object->tag = "MainCamera";
    return object->Add<engine::Camera>();
  }

  static void Cache(const std::string& address) { (*Res::objDic)[address] = engine::LoadAnyNow(address); }

  // Members are initialised before the constructor's body, so this camera exists when
  // Tessel::Entrance runs.
  Ref<engine::Camera> mainCamera = AddMainCamera();
};

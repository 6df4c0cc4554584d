// Draws real frames, at a small size.
#pragma once

#include "engine/graphics/camera.h"
#include "engine/graphics/primitives.h"
#include "engine/graphics/renderer.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "support/game_test.h"

namespace engine {

inline constexpr Color kRed{1, 0, 0, 1};

// Gives each drawing test a tiny screen and shares the helpers that build a scene and read it
// back.
class DrawingTest : public GameTestBase {
 protected:
  DrawingTest() { Screen::SetSize(135, 240); }

  // Looks straight down from a height of 20, with x to the right and z up the screen. The black
  // background lets a test read 0 as "nothing here".
  static void LookDown() {
    SceneObject* camera = SceneObject::Create("camera");
    camera->tag = "MainCamera";
    camera->SetLocalPlacement({0, 20, 0}, Euler(90, 0, 0), kOne);
    camera->Add<Camera>()->background = Color{0, 0, 0, 1};
  }

  static Renderer* RedCube(Vec3 at, SceneObject* parent = nullptr) {
    Renderer* cube = CreateCube(parent)->Get<Renderer>();
    cube->Object()->SetPosition(at);
    cube->SetTint(kRed);
    return cube;
  }

  // The colour at this point in a new screenshot.
  static glm::ivec3 SeenAt(Vec3 point) {
    const Screenshot picture = Display::TakeScreenshot();
    const glm::ivec2 at = Camera::Main()->WorldToScreen(point);
    // Screen points count from the bottom and the picture's rows from the top. The point (67, 0)
    // is in row 239 and starts at byte (239 * 135 + 67) * 4 = 129328.
    const size_t first = ((picture.height - 1 - at.y) * picture.width + at.x) * 4;
    return {picture.pixels.at(first), picture.pixels.at(first + 1), picture.pixels.at(first + 2)};
  }
};

}  // namespace engine

/*
 * Helpers for small scenes: they find objects by name, turn scene points into pixels and play with
 * a finger or keys.
 */
#pragma once

#include <stdexcept>

#include "engine/graphics/camera.h"
#include "engine/scene/scenes.h"
#include "support/game_test.h"

// For small scenes that are played with a finger and keys.
class SceneTest : public GameTestBase {
 protected:
  static SceneObject* Named(std::string_view name) {
    SceneObject* object = engine::FindInScene(name);
    if (!object) throw std::runtime_error(Concat("the scene has no ", name));
    return object;
  }
  static Vec2 PixelOf(Vec3 point) { return Ref(engine::Camera::Main())->WorldToScreen(point); }

  // The finger stays down.
  void Swipe(Vec3 from, Vec3 to) {
    constexpr int kSteps = 20;
    Press(PixelOf(from));
    Frames();
    // Both pixels are worked out anew for each step, so the finger keeps to the scene points even
    // if the camera moves with it.
    for (int step = 1; step <= kSteps; step++) DragTo(Lerp(PixelOf(from), PixelOf(to), float(step) / kSteps));
  }

  void HitKey(std::string_view key, float seconds = kFrame) {
    HoldKey(key);
    RunFor(seconds);
    ReleaseKey(key);
    // One more frame, in which the game can notice the release.
    Frames();
  }
};

MATCHER_P2(IsAround, point, reach, Concat("is within ", reach, " of ", point)) {
  *result_listener << Concat(arg);
  return Distance(arg, point) <= reach;
}

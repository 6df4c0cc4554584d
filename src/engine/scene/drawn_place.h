#pragma once

#include "engine/scene/scene_object.h"

// Physics steps come 50 times a second and pictures 60 times, so what moves in steps would judder. Cameras
// and pictures therefore see it on its way between the last two steps, while the game reads where it really
// is.
namespace engine {

// Keep one while moving or turning an object inside a physics step.
class InterpolatedMove {
 public:
  explicit InterpolatedMove(SceneObject* object);
  InterpolatedMove(const InterpolatedMove&) = delete;
  ~InterpolatedMove();

 private:
  Ref<SceneObject> object_;
  Vec3 position_;
  Quat rotation_;
};

// From now on it is drawn that far from where it is; zero ends it.
void SetDrawnOffset(SceneObject* object, Vec3 offset);

// Where the next picture shows the object. For what follows a character from OnFrame or OnLateFrame and is
// only looked at: a bubble, a marker, a camera's target.
Vec3 DrawnPosition(const SceneObject* object);
Vec3 DrawnOffset(const SceneObject* object);  // from where it is

// While one lives, everything stands where it is drawn. The engine keeps one around cameras and drawing.
class DrawnPlacements {
 public:
  DrawnPlacements();
  DrawnPlacements(const DrawnPlacements&) = delete;
  ~DrawnPlacements();

 private:
  bool outermost_;
};

namespace detail {
void ForgetInterpolatedMoves();  // when a physics step begins
}

}  // namespace engine

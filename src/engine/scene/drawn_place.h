#pragma once

#include "engine/scene/scene_object.h"

// There are 50 physics steps a second but 60 drawn frames, so objects that move in physics steps would
// judder. Cameras and drawing therefore see them interpolated between the last two steps, while game code
// reads their actual position.
namespace engine {

// Create an InterpolatedMove before moving or turning an object in a physics step, and keep it until the
// object has moved.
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

// From now on the object is drawn this far from its actual position; zero ends that.
void SetDrawnOffset(SceneObject* object, Vec3 offset);

// Where the next drawn frame shows the object. For things that visibly follow a character from OnFrame or
// OnLateFrame: a bubble, a marker, a camera's target.
Vec3 DrawnPosition(const SceneObject* object);
Vec3 DrawnOffset(const SceneObject* object);  // from its actual position

// While a DrawnPlacements exists, every object's position is its drawn position, not its actual one. The
// engine uses it for cameras and drawing.
class DrawnPlacements {
 public:
  DrawnPlacements();
  DrawnPlacements(const DrawnPlacements&) = delete;
  ~DrawnPlacements();

 private:
  bool outermost_;
};

namespace detail {
void ForgetInterpolatedMoves();  // call it when a physics step begins
}

}  // namespace engine

/*
 * Shifts objects to where they are drawn and back again. Moves made in a physics step are recorded
 * when an InterpolatedMove is destroyed, and lasting offsets are kept beside them in the same
 * state. The outermost DrawnPlacements applies both to the objects themselves and its destructor
 * takes them back, while DrawnOffset adds up the shift without touching any object.
 */
#include "engine/scene/drawn_place.h"

#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr float kLongestSmoothedWay = 1;  // world units; a longer step is a jump and isn't smoothed

// An object that is drawn away from its actual position.
struct Placed {
  Ref<SceneObject> object;
  Vec3 truePosition{}, shownPosition{};  // local

  void ShowAt(Vec3 offset) {
    truePosition = object->LocalPosition();
    object->SetPosition(object->Position() + offset);
    shownPosition = object->LocalPosition();
  }
  void PutBack() const {
    // A position that was set while the object was shown elsewhere is kept.
    if (object->LocalPosition() == shownPosition) object->SetLocalPosition(truePosition);
  }
};

struct Move : Placed {
  Vec3 step;
  Quat rotationBefore, rotationAfter;  // local
  bool turnedBack = false;
};

struct Aside : Placed {
  Vec3 offset;
};

struct State {
  std::vector<Move> moves;  // of the last physics step
  std::vector<Aside> asides;
  bool showing = false;
};
PerRun<State> state;

}  // namespace

InterpolatedMove::InterpolatedMove(SceneObject* object)
    : object_(object), position_(object->Position()), rotation_(object->LocalRotation()) {}

InterpolatedMove::~InterpolatedMove() {
  if (!object_) return;
  const Vec3 step = object_->Position() - position_;
  // A turn on the spot has a zero step but is still recorded, so that its rotation gets
  // interpolated.
  const bool still = step == kZero && object_->LocalRotation() == rotation_;
  if (still || Length(step) > kLongestSmoothedWay) return;
  state->moves.push_back({{object_}, step, rotation_, object_->LocalRotation()});
}

void SetDrawnOffset(SceneObject* object, Vec3 offset) {
  // Leaves at most one entry for each object, and drops those of destroyed objects on the way.
  std::erase_if(state->asides,
                [&](const Aside& aside) { return !aside.object || aside.object.Get() == object; });
  if (offset != kZero) state->asides.push_back({{object}, offset});
}

Vec3 DrawnOffset(const SceneObject* object) {
  Vec3 offset = kZero;
  // The objects already stand at their drawn positions, so an offset would be counted twice.
  if (state->showing) return offset;
  for (const Move& move : state->moves) {
    if (move.object && object->IsWithin(move.object)) offset -= move.step * (1 - Time::StepShare());
  }
  for (const Aside& aside : state->asides) {
    if (aside.object && object->IsWithin(aside.object)) offset += aside.offset;
  }
  return offset;
}

Vec3 DrawnPosition(const SceneObject* object) { return object->Position() + DrawnOffset(object); }

DrawnPlacements::DrawnPlacements() : outermost_(!state->showing) {
  if (!outermost_) return;
  state->showing = true;
  const float share = Time::StepShare();
  for (Move& move : state->moves) {
    SceneObject* object = move.object;
    if (!object) continue;
    // With a step of 0.4 along x and a share of 0.25, the object is shown 0.4 * (0.25 - 1) = -0.3
    // from its actual x. At a share of 1 the shift is zero.
    move.ShowAt(move.step * (share - 1));
    // An object that was turned after the physics step is drawn with its new rotation.
    move.turnedBack =
        move.rotationBefore != move.rotationAfter && object->LocalRotation() == move.rotationAfter;
    if (move.turnedBack) object->SetLocalRotation(Slerp(move.rotationBefore, move.rotationAfter, share));
  }
  for (Aside& aside : state->asides) {
    if (aside.object) aside.ShowAt(aside.offset);
  }
}

DrawnPlacements::~DrawnPlacements() {
  if (!outermost_) return;
  state->showing = false;
  // The offsets were applied on top of the moves, so they come off first. Otherwise a move's
  // PutBack would not find the position it had shown and would leave the object there.
  for (const Aside& aside : state->asides) {
    if (aside.object) aside.PutBack();
  }
  // Undoes the last move first, because an object may have moved twice in one step.
  for (auto move = state->moves.rbegin(); move != state->moves.rend(); ++move) {
    SceneObject* object = move->object;
    if (!object) continue;
    move->PutBack();
    if (move->turnedBack) object->SetLocalRotation(move->rotationAfter);
  }
}

void detail::ForgetInterpolatedMoves() { state->moves.clear(); }

}  // namespace engine

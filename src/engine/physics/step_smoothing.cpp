/*
 * Shows objects partway through their last step, though their true placement is at its end. A
 * SteppedMove records on destruction how far its object has moved and turned since construction.
 * From these moves, DrawnPosition calculates a drawn position without touching the object, while
 * DrawnPlacements moves the objects themselves and puts them back when it ends.
 */
#include "engine/physics/step_smoothing.h"

#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr float kLongestSmoothedWay = 1;  // more in one step is a jump, not a walk

struct Move {
  Ref<SceneObject> object;
  Vec3 way;
  Quat rotationBefore, rotationAfter;  // local

  Vec3 truePosition{}, shownPosition{};  // local, while it stands where it is drawn
  bool turnedBack = false;
};

struct State {
  std::vector<Move> moves;  // of the last step
  bool showing = false;
};
PerRun<State> state;

}  // namespace

SteppedMove::SteppedMove(SceneObject* object)
    : object_(object), position_(object->Position()), rotation_(object->LocalRotation()) {}

SteppedMove::~SteppedMove() {
  if (!object_) return;
  const Vec3 way = object_->Position() - position_;
  const bool still = way == kZero && object_->LocalRotation() == rotation_;
  // A jump is dropped together with its turn, so the object appears at its new place at once.
  if (still || Length(way) > kLongestSmoothedWay) return;
  state->moves.push_back({object_, way, rotation_, object_->LocalRotation()});
}

Vec3 DrawnPosition(const SceneObject* object) {
  Vec3 position = object->Position();
  // The objects already stand where they are drawn, so subtracting again would shift them twice.
  if (state->showing) return position;
  for (const Move& move : state->moves) {
    // Moves of ancestors count too. With a way of 0.4 and a share of 0.25, the position goes back
    // by 0.3.
    if (move.object && object->IsWithin(move.object)) position -= move.way * (1 - Time::StepShare());
  }
  return position;
}

DrawnPlacements::DrawnPlacements() : outermost_(!std::exchange(state->showing, true)) {
  if (!outermost_) return;
  const float share = Time::StepShare();
  for (Move& move : state->moves) {
    SceneObject* object = move.object;
    if (!object) continue;
    move.truePosition = object->LocalPosition();
    object->SetPosition(object->Position() - move.way * (1 - share));
    move.shownPosition = object->LocalPosition();
    // Whoever has turned it since the step meant just that rotation.
    move.turnedBack =
        move.rotationBefore != move.rotationAfter && object->LocalRotation() == move.rotationAfter;
    if (move.turnedBack) object->SetLocalRotation(Slerp(move.rotationBefore, move.rotationAfter, share));
  }
}

DrawnPlacements::~DrawnPlacements() {
  if (!outermost_) return;
  state->showing = false;
  // Goes backwards because, if an object has two moves, the second one's true position is the
  // first one's shown position.
  for (auto move = state->moves.rbegin(); move != state->moves.rend(); ++move) {
    SceneObject* object = move->object;
    if (!object) continue;
    // Keeps a position that was set in the meantime.
    if (object->LocalPosition() == move->shownPosition) object->SetLocalPosition(move->truePosition);
    if (move->turnedBack) object->SetLocalRotation(move->rotationAfter);
  }
}

void detail::ForgetSteppedMoves() { state->moves.clear(); }

}  // namespace engine

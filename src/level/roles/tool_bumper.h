#pragma once

#include <vector>

#include "framework/engine_names.h"

class Src_BaseRoleControl;

// A ball around a tool that is pushed ahead. If the ball hits something solid, it pushes the worker back, so
// that the tool slides along a fence instead of going through it. If the tool has no room for a turn to one
// side, the worker turns to the other. This only applies to a worker steered by hand, because planned paths
// leave no room for the tool. For all workers, the component also reports the areas that the tool enters.
class ToolBumper : public Component {
 public:
  Vec3 centre{};
  float radius = 0.5f;

  static void Describe(Type<ToolBumper>& type);
  void OnStart() override;
  void OnPhysicsStep() override;

 private:
  // The result of trying one of the two turns, left or right, to where the stick points.
  struct Swing {
    float cost;   // the degrees to turn, and more for everything in the tool's way
    bool isFree;  // the tool has room at the end and crosses no fence, though it may brush something
  };

  Vec3 Ball() const { return Object()->ToWorld(centre); }
  Collider* AreaBelow();  // the trigger of the area below the tool; may be null
  void Remember();
  void Turn();
  Swing TrySwing(float degrees);
  void TurnWithBumps(Quat wanted);
  void Bump();
  void HoldBack(float overlap);
  void Push(Vec3 offset);  // moves the worker, by kLongestMove at most
  void FindObstacles(Vec3 place, float reach);
  float Overlap();                   // how far the ball is inside an obstacle
  float OverlapAt(Vec3 ball) const;  // for a ball at that position; call FindObstacles first
  bool Stops(const Collider& other) const;
  bool IsBetween(const Collider& other, Vec3 ball) const;  // whether it separates the worker from the ball
  Vec3 PushOut(const Collider& other) const;  // the direction in which to push the worker; zero for none

  Ref<Src_BaseRoleControl> worker_;
  std::vector<Collider*> found_;  // by the last query
  // The ball's position, and the worker's position and rotation, at the end of the last physics step.
  // TurnWithBumps also updates lastBall_.
  Vec3 lastBall_{}, lastPlace_{};
  Quat lastRotation_ = kNoRotation;
  float turn_ = 0;           // the degrees left to turn, positive to the right; 0 after a stop
  Vec3 chosenFor_{};         // the stick's direction when this turn was chosen
  float jammedSeconds_ = 0;  // for how long the tool has kept the worker from turning
};

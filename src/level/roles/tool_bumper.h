#pragma once

#include <vector>

#include "framework/engine_names.h"

class Src_BaseRoleControl;

// A ball around a tool that is pushed ahead. If the ball hits something solid, it pushes the worker back and
// slows his turn, so that the tool slides along a fence instead of going through it. This only applies to a
// worker steered by hand, because planned paths leave no room for the tool. For all workers, the component
// also reports the areas that the tool enters.
class ToolBumper : public Component {
 public:
  Vec3 centre{};
  float radius = 0.5f;

  static void Describe(Type<ToolBumper>& type);
  void OnStart() override;
  void OnPhysicsStep() override;

 private:
  Vec3 Ball() const { return Object()->ToWorld(centre); }
  Collider* AreaBelow();  // the trigger of the area below the tool; may be null
  void Remember();
  void Turn();
  void Bump();
  void HoldBack(float overlap);
  void Push(Vec3 offset);  // moves the worker, by kLongestMove at most
  float Overlap();         // how far the ball is inside an obstacle
  bool Stops(const Collider& other) const;
  Vec3 PushOut(const Collider& other) const;  // the direction in which to push the worker; zero for none

  Ref<Src_BaseRoleControl> worker_;
  std::vector<Collider*> touched_;
  // From the end of the last physics step. While the worker turns, lastBall_ follows the ball.
  Vec3 lastBall_{}, lastPlace_{};
  Quat lastRotation_ = kNoRotation;
  float jammedSeconds_ = 0;  // for how long the tool has kept the worker from turning
};

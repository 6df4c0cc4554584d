#pragma once

#include <vector>

#include "framework/engine_names.h"

class Src_BaseRoleControl;

// A ball around a tool that is pushed ahead. If it hits something solid, it pushes the worker back, so that
// the tool slides along a fence instead of going through it. It does so only for a worker steered by hand, as
// planned paths leave no room for it. For all workers it reports the areas that the tool enters.
class ToolBumper : public Component {
 public:
  Vec3 centre{};
  float radius = 0.5f;

  static void Describe(Type<ToolBumper>& type);
  void OnStart() override;
  void OnPhysicsStep() override;

 private:
  Collider* AreaBelow();  // the trigger of the area below the tool; may be null
  void Bump();
  void HoldBack();
  static bool Stops(const Collider& other);
  Vec3 PushOut(const Collider& other) const;  // zero when there is none

  Ref<Src_BaseRoleControl> worker_;
  std::vector<Collider*> touched_;
  Vec3 lastBall_{};  // where the ball was a step ago
};

#pragma once

#include <vector>

#include "framework/engine_names.h"

class Src_BaseRoleControl;

// A ball around a tool that is pushed ahead. Where it meets something solid it holds its worker back, so the
// tool slides along a fence instead of through it. Only for who is steered by hand: paths leave no room for
// it. For everybody it notices the areas that the tool is pushed into.
class ToolBumper : public Component {
 public:
  Vec3 centre{};
  float radius = 0.5f;

  static void Describe(Type<ToolBumper>& type);
  void OnStart() override;
  void OnPhysicsStep() override;

 private:
  Collider* AreaBelow();  // its trigger; may be none
  void Bump();
  void HoldBack();
  static bool Stops(const Collider& other);
  Vec3 PushOut(const Collider& other) const;  // zero when there is none

  Ref<Src_BaseRoleControl> worker_;
  std::vector<Collider*> touched_;
  Vec3 lastBall_{};  // where it was a step ago
};

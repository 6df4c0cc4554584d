#pragma once

#include "framework/engine_names.h"

// People don't collide: their work alone says where they are. Whoever comes too near to somebody who was
// there before him is only drawn beside him, and two who walk make room for each other.
class ElbowRoom : public Component {
 public:
  Vec3 centre{};  // of a tool, whose node is where it is held
  // Two who stand nearer than that, from middle to middle, stand inside each other.
  float width = 0.55f, length = 0.55f;
  bool yields = true;  // not the player, nor a tool that is pushed

  static void Describe(Type<ElbowRoom>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnPhysicsStep() override;
  void OnLateFrame() override;

 private:
  Vec3 Place() const { return Flat(Object()->ToWorld(centre)); }
  bool IsAtRest() const;
  Vec3 Reach(Vec3 aside) const;
  float HalfAlong(Vec3 direction) const;
  float ShareOfWay(const ElbowRoom& other) const;  // that he steps aside
  Vec3 PushOutOf(const ElbowRoom& other, Vec3 aside) const;

  Vec3 lastPlace_{}, pace_{};
  Vec3 aside_{};
};

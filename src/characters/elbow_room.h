#pragma once

#include "framework/engine_names.h"

// People don't collide; their work alone decides where they are. A person who comes too close to somebody who
// was there first is only drawn beside them, and two people who walk make room for each other.
class ElbowRoom : public Component {
 public:
  Vec3 centre{};  // for a tool, whose node is at its handle
  // Two people whose centres are closer than this overlap.
  float width = 0.55f, length = 0.55f;
  bool yields = true;  // false for the player and for pushed tools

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
  float ShareOfWay(const ElbowRoom& other) const;  // how much of the overlap this person makes up for
  Vec3 PushOutOf(const ElbowRoom& other, Vec3 aside) const;

  Vec3 lastPlace_{}, pace_{};
  Vec3 aside_{};
};

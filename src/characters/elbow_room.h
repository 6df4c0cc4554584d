#pragma once

#include "framework/engine_names.h"

// People don't collide. To keep them from overlapping on the screen, this draws them beside their actual
// position: a person who walks avoids one at rest, and two who walk make room for each other.
class ElbowRoom : public Component {
 public:
  Vec3 centre{};  // in local space; for tools, whose origin is at the handle
  // The space that a person needs, sideways and lengthwise.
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
  float ShareOfWay(const ElbowRoom& other) const;  // this person's share in making room, 0 to 1
  Vec3 PushOutOf(const ElbowRoom& other, Vec3 aside) const;

  Vec3 lastPlace_{}, pace_{};
  Vec3 aside_{};
};

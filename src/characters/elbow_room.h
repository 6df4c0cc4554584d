#pragma once

#include "framework/engine_names.h"

// People don't collide: their work alone says where they are. Whoever comes too near to somebody who was
// there before him is only drawn beside him.
class ElbowRoom : public Component {
 public:
  float width = 0.45f;  // two who stand nearer than that, from middle to middle, stand inside each other
  bool yields = true;   // not the player, nor a tool that is pushed

  static void Describe(Type<ElbowRoom>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

 private:
  Vec3 Place() const { return Flat(Object()->Position()); }
  bool IsAtRest() const;
  bool GivesWayTo(const ElbowRoom& other) const;
  const ElbowRoom* InTheWay(Vec3 place) const;  // may be none
  float WayOut(Vec3 side) const;                // until nobody is
  Vec3 WayAside() const;

  Vec3 lastPlace_{};
  float restedSeconds_ = 0;
  Vec3 aside_{};
};

#pragma once

#include "engine/physics/collider.h"

namespace engine {

// An upright capsule that is walked rather than simulated. It and the colliders below it report contacts,
// each to its own object. A position written directly wins; switched off, it neither moves nor blocks.
class CharacterCapsule : public Collider {
 public:
  float skinWidth = 0.08f;  // for who asks; the capsule always keeps the same small gap
  float stepHeight = 0.2f;  // what is lower doesn't hold it up, just as it doesn't bend a path

  float Radius() const { return radius_; }
  float Height() const { return height_; }
  Vec3 Centre() const { return centre_; }
  void SetRadius(float radius);
  void SetHeight(float height);
  void SetCentre(Vec3 centre);

  // Moves its object: sideways sliding along solids, then up or down until it meets one. It never falls and
  // is never pushed out by itself, so standing is exactly still; what has appeared around it, it can walk out
  // of. Dynamic bodies give way.
  void Move(Vec3 delta);

  static void Describe(Type<CharacterCapsule>& type);
  void OnWake() override;
  void OnDestroy() override;
  std::optional<Form> Measure() const override;

 private:
  float radius_ = 0.5f;
  float height_ = 2;
  Vec3 centre_{};
};

}  // namespace engine

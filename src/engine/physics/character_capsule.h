#pragma once

#include "engine/physics/collider.h"

namespace engine {

// An upright capsule that is moved by game code rather than simulated. It and the colliders below it report
// contacts, each to its own object. Setting the object's position moves it without any checks. While
// disabled, it neither moves nor blocks.
class CharacterCapsule : public Collider {
 public:
  float skinWidth = 0.08f;  // only stored for game code; the real gap to obstacles is always the same
  float stepHeight = 0.2f;  // lower obstacles don't stop it; paths always use navigation::kStepHeight

  float Radius() const { return radius_; }
  float Height() const { return height_; }
  Vec3 Centre() const { return centre_; }
  void SetRadius(float radius);
  void SetHeight(float height);
  void SetCentre(Vec3 centre);

  // Moves its object: sideways, sliding along solid colliders, then up or down until it touches one. Without
  // a call, the capsule neither falls nor is pushed out of colliders. So it stands perfectly still, and can
  // walk out of anything that appears around it. Dynamic bodies give way.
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

#pragma once

#include <optional>

#include "engine/navigation/footprint.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace navigation {
class Registry;
}

// A box that paths lead around, wherever it rises more than a step above a surface. It follows its object;
// paths know of a change after a frame or, when there are many, a few.
class NavObstacle : public Component {
 public:
  // Without a size of its own it takes size and centre from its object's box collider, as that is when the
  // obstacle comes on, moves or is changed.
  Vec3 Size() const;
  Vec3 Centre() const;
  void SetSize(Vec3 size);
  void SetCentre(Vec3 centre);

  static void Describe(Type<NavObstacle>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnMoved() override;

 private:
  friend class navigation::Registry;

  void Changed();
  navigation::Footprint Measure() const;

  std::optional<Vec3> size_, centre_;
  int index_ = -1;  // among the obstacles that are on
  bool watched_ = false;
  uint64_t seenAs_ = 0;  // the signature of its footprint in the last frame
  float movedAt_ = 0;
  std::optional<float> carvedAt_;  // none when it must not wait
};

}  // namespace engine

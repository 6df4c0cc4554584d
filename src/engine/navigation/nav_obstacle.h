#pragma once

#include <optional>

#include "engine/navigation/footprint.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace navigation {
class Registry;
}

// A box that paths avoid, unless a walker can step onto it or walk under it. It follows its object. Paths
// soon react to a change, but only every half second while the obstacle keeps moving.
class NavObstacle : public Component {
 public:
  // Unless a size is set, these are the size and centre of its object's box collider. Paths notice a change
  // of the collider only when the obstacle is next enabled, moved or changed.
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
  int index_ = -1;  // in the registry's list of obstacles
  bool watched_ = false;
  uint64_t seenAs_ = 0;  // the signature of its footprint when it was last measured
  float movedAt_ = 0;
  std::optional<float> carvedAt_;  // empty if the next change must affect paths at once
};

}  // namespace engine

#pragma once

#include "engine/scene/component.h"

namespace engine {

// The base class of components that are animated after routines and tweens, in the order they were enabled.
class Animated : public Component {
 public:
  static void RunAll();
  static void RunNewcomers();  // animates components that were enabled after RunAll, before they are drawn

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void Animate(float seconds) = 0;

 private:
  size_t listIndex_ = 0;
};

namespace detail {
void AddAnimationLoaders();
}

}  // namespace engine

#pragma once

#include "engine/scene/component.h"

namespace engine {

// What moves in the animators' phase of a frame, after routines and tweens, in order of being switched on.
class Animated : public Component {
 public:
  static void Describe(Type<Animated>& type);
  static void RunAll();
  static void RunNewcomers();  // who has come since, or he would be seen as he is without his clip

  void OnEnable() override;
  void OnDisable() override;

  bool unscaled = false;  // goes on while the game is slowed or stopped

 protected:
  virtual void Animate(float seconds) = 0;

 private:
  size_t listIndex_ = 0;
};

namespace detail {
void AddAnimationLoaders();
}

}  // namespace engine

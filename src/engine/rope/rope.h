#pragma once

#include <array>

#include "engine/scene/scene_object.h"

namespace engine {

// A rope between two objects. If it is longer than the distance between them, it sags, but never below the
// lower of the two objects. When one of them moves, the rope trails behind. No forces are simulated, so it
// can't swing or tremble.
class Rope : public Component {
 public:
  static constexpr int kLinks = 24;

  Ref<SceneObject> start, end;
  float length = 1;     // without the slack
  float slack = 0.03f;  // extra length, as a share of `length`
  float radius = 0.03f;
  Color colour;

  Vec3 Point(int index) const;  // 0 is the start, kLinks the end

  void OnEnable() override;
  void OnDisable() override;
  static void Describe(Type<Rope>& type);

 private:
  friend class RopeSolver;
  void Trail(float seconds);

  std::array<Vec3, kLinks + 1> trail_{};  // how far each point trails behind
  Vec3 lastStart_{}, lastEnd_{};
  bool hasLastEnds_ = false;
};

// While a RopeSolver is enabled, all ropes trail behind when their ends move. Otherwise they only hang.
class RopeSolver : public Component {
 public:
  void OnLateFrame() override;
};

namespace detail {
void AddRopePass();  // draws all ropes in one call
}

}  // namespace engine

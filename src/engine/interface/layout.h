#pragma once

#include <vector>

#include "engine/interface/rectangle.h"

namespace engine {

// Places children of its object: at the end of each frame in which something below has changed, or when
// asked.
class Layout : public Component {
 public:
  virtual void Arrange() = 0;
  void OnEnable() override;
};

// Icons and texts side by side, centred together whatever the texts say. Hidden members leave no gap.
class IconLine : public Layout {
 public:
  std::vector<Ref<Rectangle>> members;
  float x = 0;  // from the middle of its rectangle
  float gap = 16;
  float align = 0.5f;  // 0: it begins at `x`, 1: it ends there
  float width = 0;     // it shrinks to this; below 0, to its rectangle's width less that much

  void Arrange() override;
  static void Describe(Type<IconLine>& type);

 private:
  float shrink_ = 1;
};

// The active children in rows from the top left. Switched off, they keep their places.
class GridLayout : public Layout {
 public:
  Vec2 cellSize{100};
  Vec2 spacing{};
  Vec2 padding{};
  int columns = 0;     // 0: as many as fit
  float align = 0;     // of each row: 0 left, 0.5 centred, 1 right
  bool grows = false;  // its rectangle takes the height of the rows, for a scroll view

  void Arrange() override;
  static void Describe(Type<GridLayout>& type);
};

// Keeps a node of a screen canvas over a place in the world.
class WorldPin : public Component {
 public:
  Ref<SceneObject> target;  // may be none
  Vec3 place{};             // in the world, or from the target
  Vec2 offset{};            // canvas units, y up

  void Follow();
  static void FollowAll();  // for the module, after the cameras have moved
  static void Describe(Type<WorldPin>& type);
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine

#pragma once

#include <vector>

#include "engine/interface/rectangle.h"

namespace engine {

// Arranges the children of its object. Arrange runs at the end of each frame in which something below has
// changed, and can be called at any time.
class Layout : public Component {
 public:
  virtual void Arrange() = 0;
  void OnEnable() override;
};

// Places icons and texts in a row, however long the texts are. Hidden members leave no gap.
class IconLine : public Layout {
 public:
  std::vector<Ref<Rectangle>> members;
  float x = 0;  // from the centre of its rectangle
  float gap = 16;
  float align = 0.5f;  // 0: the line begins at `x`, 1: the line ends at `x`
  float width = 0;     // if not 0, the line shrinks to fit this; -20 means 20 less than the rectangle's width

  void Arrange() override;
  static void Describe(Type<IconLine>& type);

 private:
  float shrink_ = 1;
};

// Places the active children in rows from the top left. While it is disabled, they stay where they are.
class GridLayout : public Layout {
 public:
  Vec2 cellSize{100};
  Vec2 spacing{};
  Vec2 padding{};
  int columns = 0;     // 0: as many as fit
  float align = 0;     // of each row: 0 left, 0.5 centred, 1 right
  bool grows = false;  // makes its rectangle as high as all rows, so that a ScrollView can scroll it

  void Arrange() override;
  static void Describe(Type<GridLayout>& type);
};

// Keeps a node of a screen canvas over a position in the world.
class WorldPin : public Component {
 public:
  Ref<SceneObject> target;  // may be null
  Vec3 place{};             // relative to the target or, without one, in the world
  Vec2 offset{};            // canvas units, y up

  void Follow();
  static void FollowAll();  // for the interface module, after the cameras have moved
  static void Describe(Type<WorldPin>& type);
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine

// The interface module's operations on whole canvases.
#pragma once

#include <vector>

#include "engine/interface/canvas.h"
#include "engine/interface/painter.h"

namespace engine {

// Where a canvas is in a camera's view: its origin and axes in clip space.
struct CanvasView {
  Vec4 origin{}, x{}, y{};

  // `viewProjection` only matters to canvases in the world. Empty if such a canvas is behind the camera.
  static std::optional<CanvasView> Of(const Canvas& canvas, const Mat4& viewProjection, Vec2 pixels);
  static std::optional<CanvasView> OnScreen(const Canvas& canvas);  // through the main camera
  std::optional<Vec2> ToScreen(Vec2 point) const;
  std::optional<Vec2> FromScreen(Vec2 screenPoint) const;
};

struct ShownCanvas {
  Canvas* canvas;
  CanvasView view;
  float distance;
  size_t arrival;
};

class CanvasWalk {
 public:
  static std::vector<Ref<Canvas>>& All();  // all enabled canvases, in the order they were enabled
  static void FollowScreen();              // adapts to a new screen size or safe area

  // Both fill `shown` from back to front.
  static void ListScreenCanvases(std::vector<ShownCanvas>& shown);
  static void ListWorldCanvases(const Camera& camera, std::vector<ShownCanvas>& shown);

  static void Arrange(Canvas& canvas);  // runs the layouts of all nodes below which something has changed
  static const CanvasContent& Paint(Canvas& canvas);  // only repaints it if something has changed
  static void AddHits(Canvas& canvas, Vec2 point, std::vector<SceneObject*>& hits);  // front to back

 private:
  static void ArrangeNode(SceneObject* node, Rectangle* rectangle);
  static void PaintNode(SceneObject* node, Painter::State state, Painter& painter, CanvasContent& content);
  static void HitNode(SceneObject* node, const Affine& place, Vec2 point, bool inControl,
                      std::vector<SceneObject*>& hits);
};

}  // namespace engine

#pragma once

#include <memory>
#include <vector>

#include "engine/interface/image.h"

namespace engine {

class Renderer;
class Texture;
struct Drawing;

// Converts from a node's space to that of its canvas. The interface is flat: only rotation about z counts.
struct Affine {
  Vec2 x{1, 0}, y{0, 1}, origin{};

  static Affine Of(const SceneObject& node);  // to its parent's space
  static Affine Turned(Vec2 origin, float degrees);
  Vec2 operator*(Vec2 point) const { return origin + x * point.x + y * point.y; }
  Affine operator*(const Affine& inner) const {
    return {x * inner.x.x + y * inner.x.y, x * inner.y.x + y * inner.y.y, *this * inner.origin};
  }
  Rect Around(const Rect& rect) const;
  std::optional<Vec2> Back(Vec2 point) const;  // empty if the node is scaled to 0
};

// The layout must match interface.vert, which explains the numbers.
struct Quad {
  Vec4 box{};   // centre on the canvas; half size in its own space
  Vec4 axes{};  // the x and y axes of its own space, on the canvas
  Vec4 edge{};
  Vec4 picture{};
  Vec4 kind{};
  Vec4 clip{};
  uint8_t top[4]{}, bottom[4]{};
  float canvas = 0, depth = 0;
};

// The result of painting a canvas.
struct CanvasContent {
  struct Picture {
    size_t quad;
    std::shared_ptr<Texture> texture;
  };
  struct Solid {
    size_t beforeQuad;
    Ref<Renderer> renderer;
  };

  std::vector<Quad> quads;
  std::vector<Picture> pictures;
  std::vector<Solid> solids;
  bool isStale = true;
  int glyphGeneration = 0;
  int revision = 0;  // changes with each painting, and is unique within a run
};

// Turns graphics into quads. Positions are in the space of the graphic's object.
class Painter {
 public:
  // State that a node inherits from its ancestors.
  struct State {
    Affine place;
    Color tint;
    Rect clip{Vec2(-1e6f), Vec2(1e6f)};  // on the canvas
    float fade = 0;
    Vec2 sink{};       // how far the face of a pressed button moves, in canvas space
    Vec2 tailShift{};  // on the canvas
  };

  explicit Painter(CanvasContent& content) : content_(content) {}

  // Without a sprite this draws a plain box. `turn` is in degrees, counter-clockwise about the centre.
  void Draw(const Sprite* sprite, const Rect& rect, Color colour, float turn = 0);
  void DrawPart(const Sprite* sprite, Rect rect, Color colour, float fill, Image::FillMode mode);
  void DrawLetter(char32_t letter, Vec2 pen, float size, Color colour, float thousandthsGrown);

  State state;  // set again before each graphic, so Paint may change it

 private:
  void Draw(const Sprite* sprite, const Affine& place, Vec2 size, Color colour, std::optional<float> sweep);
  void DrawShapes(const Drawing& drawing, Affine place, Vec2 size, Color colour, std::optional<float> sweep);
  bool Push(Quad quad, const Affine& place, Vec2 half, Color top, Color bottom, bool sinks = true);

  CanvasContent& content_;
};

constexpr Color Multiply(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

inline Rect Intersection(const Rect& a, const Rect& b) {
  return {glm::max(a.min, b.min), glm::min(a.max, b.max)};
}

}  // namespace engine

#pragma once

#include <memory>
#include <optional>

#include "engine/interface/rectangle.h"

namespace engine {

class Camera;
struct CanvasContent;

inline constexpr float kCanvasUnit = 0.01f;  // world units

// Decides how many pixels one unit takes on a canvas of the mode Screen or World.
struct CanvasScaler {
  enum class Mode { Constant, ScreenSize };
  enum class ScreenMatch {
    Mix,     // between the factors for width and height, weighted by `match`
    Expand,  // the whole reference area is always visible
    Shrink,
  };

  float FactorFor(Vec2 screen) const;
  bool operator==(const CanvasScaler&) const = default;
  static void Describe(Type<CanvasScaler>& type);

  Mode mode = Mode::ScreenSize;
  float constant = 1;
  Vec2 reference = kDesignScreen;
  ScreenMatch screenMatch = ScreenMatch::Expand;
  float match = 0;  // 0 follows the width, 1 the height
};
DESCRIBED_ENUM(CanvasScaler::Mode, Constant, ScreenSize)
DESCRIBED_ENUM(CanvasScaler::ScreenMatch, Mix, Expand, Shrink)

// The root of a piece of interface. Its origin is its centre, and everything below it is drawn in hierarchy
// order. A canvas below another canvas counts as a plain node.
class Canvas : public Component {
 public:
  enum class Mode {
    Screen,  // covers the screen; sets its own size and scale, and places its camera
    World,   // always upright and equally large on screen; at scale 0.01 its units match a screen canvas
    Plane,   // a flat sheet in the world that turns with its object and shrinks with distance
  };

  Canvas();
  ~Canvas() override;

  Mode mode = Mode::Screen;
  Ref<Camera> camera;  // draws the 3D objects on a screen canvas; may be null
  // Higher is in front. Of two canvases with the same order, the one nearer to the camera is in front, or
  // else the one enabled later.
  int order = 0;

  const CanvasScaler& Scaler() const { return scaler_; }
  void SetScaler(const CanvasScaler& scaler);
  float ScaleFactor() const;  // pixels per unit

  // Only for screen canvases. These return a point on the canvas, in world coordinates: the point at this
  // pixel, or the one that covers `worldPoint` on the screen.
  Vec3 ScreenToPlane(Vec2 screenPoint);
  Vec3 WorldToPlane(Vec3 worldPoint);

  static Canvas* Of(const SceneObject* node);  // the outermost canvas that contains the node, or null

  CanvasContent& Content() { return *content_; }  // for the interface module
  void FitToScreen();

  static void Describe(Type<Canvas>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override;

 private:
  CanvasScaler scaler_;
  std::unique_ptr<CanvasContent> content_;
};
DESCRIBED_ENUM(Canvas::Mode, Screen, World, Plane)

// These convert a point on the screen, in pixels from the lower left, to a node's own space, and back. Empty
// if the node is on no canvas, behind the camera or scaled to 0.
std::optional<Vec2> ScreenToLocal(const SceneObject* node, Vec2 screenPoint);
std::optional<Vec2> LocalToScreen(const SceneObject* node, Vec2 localPoint = {});

// Fades its object and all below it. They catch touches even at alpha 0, until SetCatchesTouches(false).
class CanvasGroup : public Component {
 public:
  float Alpha() const { return alpha_; }
  void SetAlpha(float alpha);
  bool CatchesTouches() const { return catchesTouches_; }
  void SetCatchesTouches(bool catches);

  static void Describe(Type<CanvasGroup>& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  float alpha_ = 1;
  bool catchesTouches_ = true;
};

// Keeps its rectangle on the part of the screen that no notch or system bar hides.
class SafeArea : public Component {
 public:
  void OnEnable() override { Apply(); }
  void Apply();
};

// Clips its object's descendants: they are visible, and can be touched, only inside its rectangle.
class ClipArea : public Component {
 public:
  float fade = 0;  // units over which the lower edge fades out

  static void Describe(Type<ClipArea>& type);
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine

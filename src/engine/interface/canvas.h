#pragma once

#include <memory>
#include <optional>

#include "engine/interface/rectangle.h"

namespace engine {

class Camera;
struct CanvasContent;

inline constexpr float kCanvasUnit = 0.01f;  // world units

// How many pixels a unit of a screen canvas takes.
struct CanvasScaler {
  enum class Mode { Constant, ScreenSize };
  enum class ScreenMatch {
    Mix,     // by `match`
    Expand,  // the whole reference always shows, also after the window was resized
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

// The root of a piece of interface. What hangs below it is drawn in hierarchy order, and its origin is its
// centre. A canvas below another one counts as a plain node.
class Canvas : public Component {
 public:
  enum class Mode {
    Screen,  // covers the screen; sets its own size and scale, and places its camera
    World,   // hangs on its place in the world, upright; at scale 1/100 as large as on a screen canvas
    Plane,   // lies in the world as its object is turned, and shrinks with distance
  };

  Canvas();
  ~Canvas() override;

  Mode mode = Mode::Screen;
  Ref<Camera> camera;  // of a screen canvas: the overlay that shows it. Without one it lies above all cameras
  int order = 0;       // higher lies in front; among equals the nearer, then the one enabled later

  const CanvasScaler& Scaler() const { return scaler_; }
  void SetScaler(const CanvasScaler& scaler);
  float ScaleFactor() const;  // pixels a unit

  // Of a screen canvas: the point of its plane, in world units, that lies under a pixel, and the one that
  // lies over a place in the world as the main camera sees it.
  Vec3 ScreenToPlane(Vec2 screenPoint);
  Vec3 WorldToPlane(Vec3 worldPoint);

  static Canvas* Of(const SceneObject* node);  // the outermost one, none for a node outside

  CanvasContent& Content() { return *content_; }  // for the module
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

// Between pixels from the lower left and a node's own space, on any canvas. None for a node that is on no
// canvas, behind the camera or scaled to nothing.
std::optional<Vec2> ScreenToLocal(const SceneObject* node, Vec2 screenPoint);
std::optional<Vec2> LocalToScreen(const SceneObject* node, Vec2 localPoint = {});

// Fades all below it. It still catches touches at alpha 0 unless told otherwise.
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

// What hangs below it shows, and can be touched, only inside its rectangle.
class ClipArea : public Component {
 public:
  float fade = 0;  // units over which the lower edge fades out

  static void Describe(Type<ClipArea>& type);
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine

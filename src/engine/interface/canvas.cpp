/*
 * Fits canvases to the screen and converts points between screen pixels, canvas units and a node's
 * own space. A CanvasScaler gives the pixels per unit; FitToScreen derives a screen canvas's size
 * from it and lines up the canvas's camera. Canvases enter themselves in CanvasWalk::All() while
 * enabled, and CanvasWalk arranges, paints and hit-tests them. The small components at the end
 * mostly hold settings that this walk reads.
 */
#include "engine/interface/canvas.h"

#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas_walk.h"

namespace engine {
namespace {

constexpr float kCameraDistance = 10;  // world units; leaves room for 3D objects in front of the canvas

// Combines the transforms from the node up to, but without, the canvas object. Rectangles are
// fitted on the way, so the result doesn't wait for the next Arrange. The canvas must be on the
// node or above it, or the loop would run past the root.
Affine PlaceOnCanvas(const SceneObject* node, const Canvas& canvas) {
  Affine place;
  for (; node != canvas.Object(); node = node->Parent()) {
    if (Rectangle* rectangle = node->Get<Rectangle>()) rectangle->Fit();
    place = Affine::Of(*node) * place;
  }
  return place;
}

}  // namespace

float CanvasScaler::FactorFor(Vec2 screen) const {
  if (mode == Mode::Constant) return constant;
  // With a reference of 1000 x 2000 and a screen of 500 x 1500, the ratios are 0.5 and 0.75.
  // Expand takes 0.5, Shrink 0.75, and Mix with `match` 0.5 gives 0.625.
  const Vec2 ratio = screen / reference;
  if (screenMatch == ScreenMatch::Expand) return std::min(ratio.x, ratio.y);
  if (screenMatch == ScreenMatch::Shrink) return std::max(ratio.x, ratio.y);
  return (1 - match) * ratio.x + match * ratio.y;
}

void CanvasScaler::Describe(Type<CanvasScaler>& type) {
  type.Fields<&CanvasScaler::mode, &CanvasScaler::constant, &CanvasScaler::reference,
              &CanvasScaler::screenMatch, &CanvasScaler::match>();
}
DESCRIBED(CanvasScaler);

Canvas::Canvas() : content_(std::make_unique<CanvasContent>()) {}
Canvas::~Canvas() = default;

void Canvas::SetScaler(const CanvasScaler& scaler) {
  scaler_ = scaler;
  FitToScreen();
}

float Canvas::ScaleFactor() const { return scaler_.FactorFor(Screen::Size()); }

Vec3 Canvas::ScreenToPlane(Vec2 screenPoint) {
  // Pixels from the screen's centre become canvas units, and ToWorld applies the canvas's scale.
  // At 0.5 pixels per unit, 250 pixels are 500 units, or 5 world units at the scale kCanvasUnit.
  return Object()->ToWorld(Vec3((screenPoint - Screen::Size() / 2.0f) / ScaleFactor(), 0));
}

Vec3 Canvas::WorldToPlane(Vec3 worldPoint) {
  const Camera* main = Camera::Main();
  return ScreenToPlane(main ? Vec2(main->WorldToScreen(worldPoint)) : Screen::Size() / 2.0f);
}

Canvas* Canvas::Of(const SceneObject* node) {
  Canvas* outermost = nullptr;
  for (; node; node = node->Parent()) {
    if (Canvas* canvas = node->Get<Canvas>()) outermost = canvas;
  }
  return outermost;
}

void Canvas::FitToScreen() {
  // The negated test turns away NaN as well as 0, by which the size would be divided.
  if (mode != Mode::Screen || Of(Object()) != this || !(ScaleFactor() > 0)) return;
  const Vec2 size = Screen::Size() / ScaleFactor();
  Object()->SetLocalScale(Vec3(kCanvasUnit));
  Object()->GetOrAdd<Rectangle>()->SetSize(size);
  if (!camera) return;
  camera->orthographic = true;
  camera->orthographicSize = size.y / 2 * kCanvasUnit;
  camera->Object()->SetRotation(Object()->Rotation());
  camera->Object()->SetPosition(Object()->Position() - Object()->Forward() * kCameraDistance);
}

void Canvas::OnEnable() {
  // Appending keeps the list in the order of enabling, which decides between canvases of equal
  // order and distance.
  CanvasWalk::All().push_back(this);
  content_->isStale = true;
  FitToScreen();
}

void Canvas::OnDisable() {
  std::erase_if(CanvasWalk::All(), [&](const Ref<Canvas>& other) { return !other || other == this; });
}

// If this canvas was below another one, the outer canvas painted it, so its own content is out of date.
void Canvas::OnParentChanged() { content_->isStale = true; }

void Canvas::Describe(Type<Canvas>& type) {
  type.Fields<&Canvas::mode, &Canvas::camera, &Canvas::order, &Canvas::scaler_>();
}
DESCRIBED(Canvas);

std::optional<Vec2> ScreenToLocal(const SceneObject* node, Vec2 screenPoint) {
  const Canvas* canvas = Canvas::Of(node);
  const std::optional<CanvasView> view = canvas ? CanvasView::OnScreen(*canvas) : std::nullopt;
  const std::optional<Vec2> point = view ? view->FromScreen(screenPoint) : std::nullopt;
  return point ? PlaceOnCanvas(node, *canvas).Back(*point) : std::nullopt;
}

std::optional<Vec2> LocalToScreen(const SceneObject* node, Vec2 localPoint) {
  const Canvas* canvas = Canvas::Of(node);
  const std::optional<CanvasView> view = canvas ? CanvasView::OnScreen(*canvas) : std::nullopt;
  return view ? view->ToScreen(PlaceOnCanvas(node, *canvas) * localPoint) : std::nullopt;
}

void CanvasGroup::SetAlpha(float alpha) {
  alpha = Clamp01(alpha);
  if (alpha == alpha_) return;
  alpha_ = alpha;
  Object()->NoteChange();
}

// Notes no change, because the picture stays the same and HitNode reads the flag at each test.
void CanvasGroup::SetCatchesTouches(bool catches) { catchesTouches_ = catches; }
void CanvasGroup::OnEnable() { Object()->NoteChange(); }
void CanvasGroup::OnDisable() { Object()->NoteChange(); }

void CanvasGroup::Describe(Type<CanvasGroup>& type) {
  type.Fields<&CanvasGroup::alpha_, &CanvasGroup::catchesTouches_>();
}
DESCRIBED(CanvasGroup);

void SafeArea::Apply() {
  Rectangle* rectangle = Object()->GetOrAdd<Rectangle>();
  // Anchors are fractions: a safe area that starts 100 pixels up a screen 2000 high gives 0.05.
  rectangle->SetAnchors(Screen::SafeMin() / Screen::Size(), Screen::SafeMax() / Screen::Size());
  rectangle->SetOffsets({}, {});
}
DESCRIBED(SafeArea);

void ClipArea::OnEnable() { Object()->NoteChange(); }
void ClipArea::OnDisable() { Object()->NoteChange(); }
void ClipArea::Describe(Type<ClipArea>& type) { type.Fields<&ClipArea::fade>(); }
DESCRIBED(ClipArea);

}  // namespace engine

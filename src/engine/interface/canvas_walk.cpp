/*
 * Walks the object trees of the enabled canvases to lay them out, paint them into quads and find
 * what lies under a touch. The List functions pick the outermost canvases for a view and sort them
 * back to front, each with a CanvasView that maps canvas units to clip space. Paint and AddHits
 * both call Arrange first, so that pictures and touches follow the same layout. Arrange marks the
 * content stale when something has changed; otherwise Paint reuses the stored quads unless the
 * glyphs have a new generation.
 */
#include "engine/interface/canvas_walk.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/host/screen.h"
#include "engine/interface/button.h"
#include "engine/interface/glyphs.h"
#include "engine/interface/keep_on_screen.h"
#include "engine/interface/layout.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr float kPressedScale = 0.94f;
constexpr float kPressedSink = 6;
constexpr float kMinTouchSize = 136;    // canvas units
constexpr float kMinTouchScale = 0.5f;  // controls below this scale get a smaller touch area
constexpr float kBackdropSize = 1000;   // anything this wide and high is a backdrop, not a control
constexpr float kOutOfSight = 3;        // canvases further from the centre aren't drawn; in half screens
// Just inside GL's near plane, which lies at -1. Upright canvases get this depth.
constexpr float kFrontDepth = -0.999f;
constexpr size_t kSpareQuads = 64;  // so that a counter can get more digits without an allocation

struct State {
  std::vector<Ref<Canvas>> canvases;
  int screenRevision = -1;
  int paintings = 0;
};
PerRun<State> walk;

template <class T>
T* GetActive(const SceneObject* node) {
  T* component = node->Get<T>();
  return component && component->IsActive() ? component : nullptr;
}

bool IsBackdrop(const Rect& rect) { return std::min(rect.Size().x, rect.Size().y) >= kBackdropSize; }

bool HasHandler(const SceneObject* node) {
  return node->Get<PointerHandler>() && std::ranges::any_of(node->Components(), [](Component* component) {
           return component->IsActive() && dynamic_cast<PointerHandler*>(component);
         });
}

void SortBackToFront(std::vector<ShownCanvas>& shown) {
  std::ranges::sort(shown, {}, [](const ShownCanvas& one) {
    // The negated distance puts far canvases first. Arrival settles ties, since this sort doesn't
    // keep the order of equal elements.
    return std::tuple(one.canvas->order, -one.distance, one.arrival);
  });
}

}  // namespace

std::optional<CanvasView> CanvasView::Of(const Canvas& canvas, const Mat4& viewProjection, Vec2 pixels) {
  const auto upright = [&](Vec2 at, Vec2 pixelsPerUnit) {
    // Clip space is 2 wide across all the pixels: at 0.5 pixels per unit and a width of 1000, one
    // unit takes 0.001. The axes have w = 0, so upright canvases show no perspective.
    const Vec2 step = pixelsPerUnit * 2.0f / pixels;
    return CanvasView{Vec4(at, kFrontDepth, 1), {step.x, 0, 0, 0}, {0, step.y, 0, 0}};
  };
  if (canvas.mode == Canvas::Mode::Screen) return upright({}, Vec2(canvas.ScaleFactor()));
  const Mat4 toClip = viewProjection * canvas.Object()->WorldMatrix();
  // The canvas's origin is level with the camera or behind it, where dividing by w would fail or
  // mirror the position.
  if (toClip[3].w <= 0) return std::nullopt;
  if (canvas.mode == Canvas::Mode::Plane) return CanvasView{toClip[3], toClip[0], toClip[1]};
  // A world scale of 0.01 gives 1 here, so that the scaler alone sets the size; 0.02 doubles it.
  const Vec2 scale = glm::abs(Vec2(canvas.Object()->WorldScale())) / kCanvasUnit;
  return upright(Vec2(toClip[3]) / toClip[3].w, scale * canvas.Scaler().FactorFor(pixels));
}

std::optional<CanvasView> CanvasView::OnScreen(const Canvas& canvas) {
  if (canvas.mode == Canvas::Mode::Screen) return Of(canvas, Mat4(1), Screen::Size());
  const Camera* camera = Camera::Main();
  return camera ? Of(canvas, camera->Projection() * camera->View(), Screen::Size()) : std::nullopt;
}

std::optional<Vec2> CanvasView::ToScreen(Vec2 point) const {
  const Vec4 clip = origin + x * point.x + y * point.y;
  if (clip.w <= 0) return std::nullopt;
  return (Vec2(clip) / clip.w + 1.0f) * Screen::Size() / 2.0f;
}

std::optional<Vec2> CanvasView::FromScreen(Vec2 screenPoint) const {
  const Vec2 at = screenPoint / Screen::Size() * 2.0f - 1.0f;
  // A canvas point lies under `at` when its clip position satisfies xy = at * w. Moving everything
  // to one side leaves equations that are linear in the point, so Back({}) finds the point that
  // maps to zero.
  const auto across = [&](Vec4 clip) { return Vec2(clip) - at * clip.w; };
  return Affine{across(x), across(y), across(origin)}.Back({});
}

std::vector<Ref<Canvas>>& CanvasWalk::All() { return walk->canvases; }

void CanvasWalk::FollowScreen() {
  if (walk->screenRevision == Screen::Revision()) return;
  walk->screenRevision = Screen::Revision();
  for (Canvas* canvas : All()) {
    if (canvas->mode != Canvas::Mode::Screen) continue;
    canvas->FitToScreen();
    for (SafeArea* area : canvas->Object()->GetAllInChildren<SafeArea>()) {
      if (area->IsActive()) area->Apply();
    }
  }
}

void CanvasWalk::ListScreenCanvases(std::vector<ShownCanvas>& shown) {
  shown.clear();
  for (Canvas* canvas : All()) {
    if (canvas->mode != Canvas::Mode::Screen || Canvas::Of(canvas->Object()) != canvas) continue;
    shown.push_back({canvas, *CanvasView::OnScreen(*canvas), 0, shown.size()});
  }
  SortBackToFront(shown);
}

void CanvasWalk::ListWorldCanvases(const Camera& camera, std::vector<ShownCanvas>& shown) {
  shown.clear();
  shown.reserve(All().size());
  // The main camera's mask leaves out the layer "UI", which an overlay draws. But overlays don't draw
  // canvases in the world, so the main camera must.
  const LayerMask layers = camera.cullingMask | (&camera == Camera::Main() ? LayerBit(LayerNumber("UI")) : 0);
  const Mat4 viewProjection = camera.Projection() * camera.View();
  for (Canvas* canvas : All()) {
    const SceneObject* object = canvas->Object();
    if (canvas->mode == Canvas::Mode::Screen || !(layers & LayerBit(object->Layer()))) continue;
    const std::optional<CanvasView> view = CanvasView::Of(*canvas, viewProjection, camera.PixelSize());
    // Tests whether the length divided by w exceeds 3, without dividing; w is positive here.
    if (!view || Length(Vec2(view->origin)) > kOutOfSight * view->origin.w || Canvas::Of(object) != canvas)
      continue;
    shown.push_back({canvas, *view, Distance(object->Position(), camera.Object()->Position()), shown.size()});
  }
  SortBackToFront(shown);
}

void CanvasWalk::Arrange(Canvas& canvas) {
  SceneObject* root = canvas.Object();
  if (!root->HasChanged() || Canvas::Of(root) != &canvas) return;
  ArrangeNode(root, root->Get<Rectangle>());
  canvas.Content().isStale = true;
}

// Works from the top down, because a rectangle must be final before the children are fitted to it.
// HasChanged is asked after FitTo, so that a change made by the fitting counts too. Inactive
// children aren't visited, so this walk doesn't forget their changes.
void CanvasWalk::ArrangeNode(SceneObject* node, Rectangle* rectangle) {
  if (Layout* layout = GetActive<Layout>(node)) layout->Arrange();
  for (SceneObject* child : node->Children()) {
    if (!child->IsActiveSelf()) continue;
    Rectangle* inner = child->Get<Rectangle>();
    if (inner) inner->FitTo(rectangle);
    if (child->HasChanged()) ArrangeNode(child, inner);
  }
  node->ForgetChange();
}

const CanvasContent& CanvasWalk::Paint(Canvas& canvas) {
  Arrange(canvas);
  CanvasContent& content = canvas.Content();
  // Read before painting. If painting itself raises the generation, the stored number is out of
  // date and the next Paint starts over.
  const int generation = Glyphs::Current().Generation();
  if (!content.isStale && content.glyphGeneration == generation) return content;

  content.quads.clear();
  content.pictures.clear();
  content.solids.clear();
  Painter painter(content);
  PaintNode(canvas.Object(), {}, painter, content);
  if (content.revision == 0) content.quads.reserve(content.quads.size() + kSpareQuads);
  content.isStale = false;
  content.glyphGeneration = generation;
  // One counter serves all canvases, so two paintings don't share a revision, and 0 is left for
  // content not yet painted.
  content.revision = ++walk->paintings;
  return content;
}

// `state` is a copy, so what a node changes in it reaches its descendants but not its siblings.
void CanvasWalk::PaintNode(SceneObject* node, Painter::State state, Painter& painter,
                           CanvasContent& content) {
  if (const CanvasGroup* group = GetActive<CanvasGroup>(node)) state.tint.a *= group->Alpha();
  if (state.tint.a <= 0) return;
  if (const KeepOnScreen* kept = GetActive<KeepOnScreen>(node))
    state.tailShift = state.place.x * kept->TailShift();

  if (const Rectangle* rectangle = node->Get<Rectangle>()) {
    const Rect rect = rectangle->Box();
    if (const Button* button = GetActive<Button>(node); button && !IsBackdrop(rect)) {
      state.tint = Multiply(state.tint, button->Tint());
      if (button->sinks && button->Pressure() != 0) {
        const float scale = 1 + (kPressedScale - 1) * button->Pressure();
        // The offset keeps the centre in place: for a centre at x 100 and a scale of 0.94, 100 *
        // 0.94 + 100 * 0.06 = 100. When the pressure swings below 0 the button grows a little, but
        // adds no sink.
        state.place = state.place * Affine{{scale, 0}, {0, scale}, rect.Centre() * (1 - scale)};
        state.sink -= state.place.y * kPressedSink * std::max(0.0f, button->Pressure());
      }
    }
    if (Graphic* graphic = GetActive<Graphic>(node)) {
      painter.state = state;
      graphic->Paint(painter, rect);
    }
    // Comes after the node's own graphic, which is therefore not clipped by this area. Nested
    // areas narrow the clip, while the innermost one sets the fade.
    if (const ClipArea* area = GetActive<ClipArea>(node)) {
      state.clip = Intersection(state.clip, state.place.Around(rect));
      state.fade = area->fade;
    }
  }
  // The number of quads so far records where this renderer stands in the painting order.
  if (Renderer* renderer = node->Get<Renderer>()) content.solids.push_back({content.quads.size(), renderer});

  const Affine place = state.place;
  for (SceneObject* child : node->Children()) {
    if (!child->IsActiveSelf()) continue;
    state.place = place * Affine::Of(*child);
    PaintNode(child, state, painter, content);
  }
}

void CanvasWalk::AddHits(Canvas& canvas, Vec2 point, std::vector<SceneObject*>& hits) {
  Arrange(canvas);
  HitNode(canvas.Object(), {}, point, /*inControl=*/false, hits);
}

// Visits the children from last to first and then the node itself, so hits come front to back, the
// reverse of painting. `inControl` tells descendants that a control is above them.
void CanvasWalk::HitNode(SceneObject* node, const Affine& place, Vec2 point, bool inControl,
                         std::vector<SceneObject*>& hits) {
  const std::optional<Vec2> local = place.Back(point);
  const CanvasGroup* group = GetActive<CanvasGroup>(node);
  if (!local || (group && !group->CatchesTouches())) return;

  const Rectangle* rectangle = node->Get<Rectangle>();
  Rect rect = rectangle ? rectangle->Box() : Rect{};
  const bool listens = rectangle && HasHandler(node);
  const bool isControl = listens && !IsBackdrop(rect) && FindHandler(node, PointerEventKind::Click) == node;
  inControl |= isControl;
  if (!GetActive<ClipArea>(node) || rect.Contains(*local)) {
    for (int i = node->ChildCount() - 1; i >= 0; i--) {
      SceneObject* child = node->Child(i);
      if (child->IsActiveSelf()) HitNode(child, place * Affine::Of(*child), point, inControl, hits);
    }
  }

  bool catches = listens;
  if (const Graphic* graphic = node->Get<Graphic>()) {
    // A decoration lets touches through unless its node handles them or it belongs to a control.
    catches = graphic->IsActive() && graphic->CatchesTouches() &&
              (!graphic->IsDecoration() || listens || inControl);
  }
  if (isControl) {
    // Dividing by the scale keeps the area at 136 canvas units: at scale 0.8 that is 170 local
    // units. Below 0.5 the clamp lets it shrink: at 0.25 it is 272 local units, or 68 on the
    // canvas.
    const float scale = std::clamp(Length(place.x), kMinTouchScale, 1.0f);
    rect = Rect::Around(rect.Centre(), glm::max(rect.Size(), Vec2(kMinTouchSize / scale)));
  }
  if (catches && rect.Contains(*local)) hits.push_back(node);
}

}  // namespace engine

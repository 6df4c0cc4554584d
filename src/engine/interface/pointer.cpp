#include "engine/interface/pointer.h"

#include "engine/assets/describe.h"
#include "engine/debug/debug_gui.h"
#include "engine/debug/log.h"
#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas_walk.h"
#include "engine/interface/scroll_view.h"
#include "engine/physics/physics.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

using enum PointerEventKind;

constexpr float kDragThreshold = 10;       // pixels
constexpr float kFingertipRolls = 0.018f;  // share of the shorter screen side; a tap may roll this far
constexpr float kLongestTap = 0.1f;        // share of the screen's width; a longer move is no tap
// Nearby presses within this time are a double tap. Deliberate single taps are at least 0.35 seconds apart.
constexpr float kSecondTapSeconds = 0.3f;
constexpr size_t kMaxFingers = 10;
constexpr size_t kMaxHandlers = 16;  // on one object
constexpr int kMaxColliders = 32;    // under one point
constexpr float kPastHit = 0.01f;
// Shares of a partly covered control's width and height at which to look for a point that can be tapped.
constexpr float kTapShares[] = {0.5f, 0.25f, 0.75f, 0.04f, 0.96f};

struct Finger {
  bool isDown = false;
  bool hasMoved = false;  // further than `reach`
  int id = 0;
  float reach = kDragThreshold;  // pixels from pressPosition beyond which a tap ends or a drag begins
  double pressTime = 0;
  Vec2 pressPosition{}, position{};
  Ref<SceneObject> pressed;
  Ref<SceneObject> awaitsUp, awaitsClick, dragged;
};

struct State {
  std::array<Finger, kMaxFingers> fingers;
  std::vector<SceneObject*> hits;
  std::vector<ShownCanvas> shown;
  int lastToken = 0;
  HandledTap lastTap;
  Vec2 lastTapAt{};
  double lastTapPressTime = -kSecondTapSeconds;
};
PerRun<State> pointer;

PointerHandler* HandlerOf(Component* component, PointerEventKind kind) {
  PointerHandler* handler = component->IsActive() ? dynamic_cast<PointerHandler*>(component) : nullptr;
  return handler && handler->Handles(kind) ? handler : nullptr;
}

// Collects the handlers first: a button's action may destroy the object, but its PointerEntries must still
// run.
bool Send(SceneObject* object, PointerEvent event, PointerEventKind kind) {
  if (!object) return false;
  event.kind = kind;
  event.lastToken = pointer->lastToken;
  std::array<PointerHandler*, kMaxHandlers> handlers;
  size_t count = 0;
  for (const bool wantsButton : {true, false}) {
    for (Component* component : object->Components()) {
      PointerHandler* handler = HandlerOf(component, kind);
      const bool isButton = dynamic_cast<Button*>(component);
      if (handler && isButton == wantsButton && count < handlers.size()) handlers[count++] = handler;
    }
  }
  for (PointerHandler* handler : std::span(handlers.data(), count)) {
    Guarded(object, [&] { handler->OnPointer(event); });
  }
  return count > 0;
}

SceneObject* NearestListener(SceneObject* object) {
  while (object && !object->Get<PointerHandler>()) object = object->Parent();
  return object;
}

void AddCanvasHits(Vec2 screenPoint, std::vector<SceneObject*>& hits) {
  for (auto one = pointer->shown.rbegin(); one != pointer->shown.rend(); ++one) {
    if (const std::optional<Vec2> point = one->view.FromScreen(screenPoint)) {
      CanvasWalk::AddHits(*one->canvas, *point, hits);
    }
  }
}

void AddColliderHits(const Camera& camera, Vec2 screenPoint, std::vector<SceneObject*>& hits) {
  Ray ray = camera.ScreenToRay(screenPoint);
  for (int i = 0; i < kMaxColliders; i++) {
    const std::optional<RaycastHit> hit = Physics::Raycast(ray, camera.farClip, camera.cullingMask);
    if (!hit) return;
    if (NearestListener(hit->object) && std::ranges::count(hits, hit->object) == 0)
      hits.push_back(hit->object);
    ray.origin = ray.At(hit->distance + kPastHit);
  }
}

// Searches screen canvases, canvases in the world, then colliders. `frontOnly` stops at the first
// of the three that has a hit.
void FindHits(Vec2 screenPoint, std::vector<SceneObject*>& hits, bool frontOnly) {
  hits.clear();
  CanvasWalk::FollowScreen();
  CanvasWalk::ListScreenCanvases(pointer->shown);
  AddCanvasHits(screenPoint, hits);
  const Camera* camera = Camera::Main();
  if (!camera || (frontOnly && !hits.empty())) return;
  CanvasWalk::ListWorldCanvases(*camera, pointer->shown);
  AddCanvasHits(screenPoint, hits);
  if (!frontOnly || hits.empty()) AddColliderHits(*camera, screenPoint, hits);
}

PointerEvent Advance(Finger& finger, Vec2 position) {
  const Vec2 delta = position - finger.position;
  finger.position = position;
  return {.pointerId = finger.id,
          .position = position,
          .delta = delta,
          .pressPosition = finger.pressPosition,
          .pressed = finger.pressed,
          .hasDragged = finger.dragged && finger.hasMoved};
}

// Many players tap twice, and the second tap must not click what the first one opened under the finger. So
// the second tap only counts on the same control or one of its siblings, such as the other half of a switch.
SceneObject* ClickedAt(SceneObject* hit, Vec2 point) {
  SceneObject* handler = FindHandler(hit, Click);
  const SceneObject* last = pointer->lastTap.handler;
  const bool isSecond =
      Time::Real() - pointer->lastTapPressTime < kSecondTapSeconds &&
      Distance(point, pointer->lastTapAt) < kLongestTap * static_cast<float>(Screen::Width());
  const bool isMeant = handler && last && (handler == last || handler->Parent() == last->Parent());
  return isSecond && !isMeant ? nullptr : handler;
}

// Whether a tap here would click something. An object that can be dragged may handle clicks only to pass them
// on, like the joystick, so it doesn't count.
bool OffersTap(const Finger& finger) {
  if (finger.awaitsClick.Get() != finger.dragged.Get()) return finger.awaitsClick;
  HitsAt(finger.pressPosition, pointer->hits);
  return std::ranges::any_of(pointer->hits, [&](SceneObject* hit) {
    const SceneObject* handler = FindHandler(hit, Click);
    return handler && handler != finger.dragged;
  });
}

float LongestRoll() {
  const Vec2 screen = Screen::Size();
  return std::max(kDragThreshold, kFingertipRolls * std::min(screen.x, screen.y));
}

float ReachOf(const Finger& finger) {
  if (!finger.dragged) return kLongestTap * static_cast<float>(Screen::Width());
  return OffersTap(finger) ? LongestRoll() : kDragThreshold;
}

SceneObject* FindDraggable(SceneObject* hit) {
  for (SceneObject* object = hit; object; object = object->Parent()) {
    for (const PointerEventKind kind : {BeginDrag, Drag, EndDrag}) {
      if (FindHandler(object, kind) == object) return object;
    }
  }
  return nullptr;
}

void Press(Finger& finger, const Touch& touch) {
  SceneObject* hit = FrontHitAt(touch.position);
  finger = {.isDown = true,
            .id = touch.id,
            .pressTime = Time::Real(),
            .pressPosition = touch.position,
            .position = touch.position,
            .pressed = hit,
            .dragged = FindDraggable(hit)};
  ScrollView* list = finger.dragged ? finger.dragged->Get<ScrollView>() : nullptr;
  if (list && list->Catch()) return;  // this touch only stops the gliding list
  finger.awaitsUp = FindHandler(hit, Up);
  finger.awaitsClick = ClickedAt(hit, touch.position);
  finger.reach = ReachOf(finger);
  Send(FindHandler(hit, Down), Advance(finger, touch.position), Down);
}

// A finger that went down on a cover, such as the dark between two scenes, may drag what is behind it once
// the cover no longer catches touches, as if it had gone down there. It must not click anything.
void LookBehindCover(Finger& finger, Vec2 position) {
  const Graphic* cover = finger.pressed ? finger.pressed->Get<Graphic>() : nullptr;
  if (!cover || (cover->IsActive() && cover->CatchesTouches())) return;
  if (finger.dragged || finger.awaitsClick) return;
  finger.dragged = FindDraggable(FrontHitAt(position));
  finger.pressPosition = position;
  finger.reach = kDragThreshold;
  finger.hasMoved = false;
}

void Move(Finger& finger, Vec2 position) {
  if (position == finger.position) return;
  LookBehindCover(finger, position);
  const PointerEvent event = Advance(finger, position);
  const bool isAway = Distance(position, finger.pressPosition) >= finger.reach;
  if (!finger.dragged) {  // a button springs back if the finger leaves it, and sinks if it returns
    if (!finger.awaitsClick || finger.hasMoved == isAway) return;
    finger.hasMoved = isAway;
    Send(finger.awaitsUp, event, isAway ? Up : Down);
    return;
  }
  if (!finger.hasMoved) {
    if (!isAway) return;
    finger.hasMoved = true;
    if (finger.awaitsClick.Get() != finger.dragged.Get()) {
      finger.awaitsClick = nullptr;
      if (finger.awaitsUp.Get() != finger.dragged.Get())
        Send(std::exchange(finger.awaitsUp, nullptr), event, Up);
    }
    Send(finger.dragged, event, BeginDrag);
  }
  Send(finger.dragged, event, Drag);
}

void Release(Finger& finger, Vec2 position) {
  Move(finger, position);
  // If the fingertip has only rolled, the tap counts where it went down.
  if (!finger.hasMoved && Distance(position, finger.pressPosition) < LongestRoll())
    position = finger.pressPosition;
  const PointerEvent event = Advance(finger, position);
  const Finger last = std::exchange(finger, {});
  const bool clicks = last.awaitsClick && (last.dragged || !last.hasMoved) &&
                      FindHandler(FrontHitAt(position), Click) == last.awaitsClick;
  Send(last.awaitsUp, event, Up);
  if (clicks) {
    pointer->lastTap = {last.awaitsClick, pointer->lastTap.count + 1};
    pointer->lastTapAt = position;
    pointer->lastTapPressTime = last.pressTime;
    Send(last.awaitsClick, event, Click);
  }
  if (last.hasMoved) Send(last.dragged, event, EndDrag);
}

// Ends a touch without a click. Objects that don't handle Cancel get Up and EndDrag instead.
void Abandon(Finger& finger) {
  const PointerEvent event = Advance(finger, finger.position);
  const Finger last = std::exchange(finger, {});
  SceneObject* handler = FindHandler(last.pressed, Cancel);
  Send(handler, event, Cancel);
  if (last.awaitsUp != handler) Send(last.awaitsUp, event, Up);
  if (last.hasMoved && last.dragged != handler) Send(last.dragged, event, EndDrag);
}

SceneObject* FindControlIn(SceneObject* object, std::string_view path) {
  if (!object->IsActive()) return nullptr;
  if (path == object->name && TapPointOf(object)) return object;
  if (const size_t slash = path.find('/'); slash != path.npos && path.substr(0, slash) == object->name) {
    path.remove_prefix(slash + 1);
  }
  for (SceneObject* child : object->Children()) {
    if (SceneObject* found = FindControlIn(child, path)) return found;
  }
  return nullptr;
}

}  // namespace

int PointerListeners::Add(PointerEventKind kind, Listener listener) {
  ++pointer->lastToken;
  entries_.push_back({pointer->lastToken, kind, std::make_shared<Listener>(std::move(listener))});
  return pointer->lastToken;
}

void PointerListeners::Remove(int token) {
  std::erase_if(entries_, [&](const Entry& entry) { return entry.token == token; });
}

bool PointerListeners::Has(PointerEventKind kind) const {
  return std::ranges::count(entries_, kind, &Entry::kind) > 0;
}

void PointerListeners::Run(const SceneObject* owner, const PointerEvent& event) {
  int done = 0;
  while (true) {
    const auto next = std::ranges::upper_bound(entries_, done, {}, &Entry::token);
    if (next == entries_.end() || next->token > event.lastToken) return;
    const Entry entry = *next;  // a copy, because the listener may remove itself
    done = entry.token;
    if (entry.kind == event.kind) Guarded(owner, [&] { (*entry.listener)(event); });
  }
}

int PointerEntries::Add(PointerEventKind kind, PointerListeners::Listener listener) {
  return listeners_.Add(kind, std::move(listener));
}
DESCRIBED(PointerEntries);

void HitsAt(Vec2 screenPoint, std::vector<SceneObject*>& hits) {
  FindHits(screenPoint, hits, /*frontOnly=*/false);
}

SceneObject* FrontHitAt(Vec2 screenPoint) {
  FindHits(screenPoint, pointer->hits, /*frontOnly=*/true);
  return pointer->hits.empty() ? nullptr : pointer->hits.front();
}

SceneObject* FindHandler(SceneObject* hit, PointerEventKind kind) {
  const auto takes = [&](Component* component) { return HandlerOf(component, kind) != nullptr; };
  while (hit && std::ranges::none_of(hit->Components(), takes)) hit = hit->Parent();
  return hit;
}

bool SendClick(SceneObject* object, Vec2 screenPoint) {
  return Send(object, {.position = screenPoint, .pressPosition = screenPoint, .pressed = object}, Click);
}

std::optional<Vec2> ScreenPositionOf(SceneObject* control) {
  if (!control) return std::nullopt;
  if (Canvas* canvas = Canvas::Of(control)) {
    CanvasWalk::FollowScreen();
    CanvasWalk::Arrange(*canvas);
    Rectangle* rectangle = control->Get<Rectangle>();
    return LocalToScreen(control, rectangle ? rectangle->Local().Centre() : Vec2(0));
  }
  const Camera* camera = Camera::Main();
  if (!camera) return std::nullopt;
  Collider* collider = control->GetInChildren<Collider>();
  const Vec3 seen = camera->WorldToScreen(collider ? collider->WorldBounds().Centre() : control->Position());
  return seen.z > 0 ? std::optional(Vec2(seen)) : std::nullopt;
}

std::optional<Vec2> TapPointOf(SceneObject* control) {
  if (!control || !control->IsActive()) return std::nullopt;
  const auto reaches = [&](std::optional<Vec2> point) {
    if (!point || !Rect{{}, Screen::Size()}.Contains(*point) || DebugGui::Covers(*point)) return false;
    const SceneObject* handler = FindHandler(FrontHitAt(*point), Click);
    const Button* button = handler ? handler->Get<Button>() : nullptr;
    return handler && handler->IsWithin(control) && (!button || button->IsInteractable());
  };
  if (const std::optional<Vec2> middle = ScreenPositionOf(control); reaches(middle)) return middle;
  Rectangle* rectangle = control->Get<Rectangle>();
  if (!rectangle) return std::nullopt;
  for (const float y : kTapShares) {
    for (const float x : kTapShares) {
      const std::optional<Vec2> point = LocalToScreen(control, rectangle->Local().At({x, y}));
      if (reaches(point)) return point;
    }
  }
  return std::nullopt;
}

SceneObject* FindControl(std::string_view name) {
  for (const auto* roots : {&Lifecycle::KeptRoots(), &Lifecycle::SceneRoots()}) {
    for (SceneObject* root : *roots) {
      if (SceneObject* found = FindControlIn(root, name)) return found;
    }
  }
  return nullptr;
}

const HandledTap& LastTap() { return pointer->lastTap; }

bool FeedTap(SceneObject* control) {
  const std::optional<Vec2> point = TapPointOf(control);
  if (!point) return false;
  Input::FeedTouch({.phase = TouchPhase::Down, .position = *point});
  Input::FeedTouch({.phase = TouchPhase::Up, .position = *point});
  return true;
}

void detail::DispatchPointer() {
  auto& fingers = pointer->fingers;
  for (const Touch& touch : Input::Touches()) {
    auto finger =
        std::ranges::find_if(fingers, [&](const Finger& one) { return one.isDown && one.id == touch.id; });
    if (touch.phase == TouchPhase::Down) {
      if (finger != fingers.end()) Abandon(*finger);
      finger = std::ranges::find(fingers, false, &Finger::isDown);
    }
    if (finger == fingers.end()) continue;
    switch (touch.phase) {
      case TouchPhase::Down:
        Press(*finger, touch);
        break;
      case TouchPhase::Move:
        Move(*finger, touch.position);
        break;
      case TouchPhase::Up:
        Release(*finger, touch.position);
        break;
      case TouchPhase::Cancel:
        Abandon(*finger);
        break;
    }
  }
}

}  // namespace engine

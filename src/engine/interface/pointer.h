#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/assets/json.h"
#include "engine/scene/scene_object.h"

namespace engine {

enum class PointerEventKind { Down, Up, Click, BeginDrag, Drag, EndDrag, Cancel };

struct PointerEvent {
  PointerEventKind kind = PointerEventKind::Click;
  int pointerId = 0;
  Vec2 position{};           // pixels from the lower left
  Vec2 delta{};              // the finger's latest movement
  Vec2 pressPosition{};      // where the finger went down
  Ref<SceneObject> pressed;  // the element that the finger went down on
  bool hasDragged = false;   // whether this finger has dragged before the event
  int lastToken = 0;         // listeners added after the event began don't get it
};

// A component that also derives from this gets pointer events. An event goes to the frontmost element under
// the finger, or to its nearest ancestor that handles this kind of event; within one object, the button gets
// it first. A drag stays with the object that it began on. It prevents the click, unless the same object
// handles both.
class PointerHandler {
 public:
  virtual bool Handles(PointerEventKind kind) const = 0;
  virtual void OnPointer(const PointerEvent& event) = 0;

 protected:
  ~PointerHandler() = default;
};

// Listeners run in the order they were added. A listener that another one removes during an event isn't
// called any more.
class PointerListeners {
 public:
  using Listener = std::function<void(const PointerEvent&)>;

  int Add(PointerEventKind kind, Listener listener);  // returns a token for Remove, never 0
  void Remove(int token);
  void Clear() { entries_.clear(); }
  bool Has(PointerEventKind kind) const;
  void Run(const SceneObject* owner, const PointerEvent& event);

 private:
  struct Entry {
    int token;
    PointerEventKind kind;
    std::shared_ptr<Listener> listener;
  };
  std::vector<Entry> entries_;
};

// Lets any object with a rectangle or a collider get pointer events:
// object->GetOrAdd<PointerEntries>()->Add(...). Copies of the object have no listeners.
class PointerEntries : public Component, public PointerHandler {
 public:
  int Add(PointerEventKind kind, PointerListeners::Listener listener);  // returns a token for Remove
  void Remove(int token) { listeners_.Remove(token); }
  void RemoveAll() { listeners_.Clear(); }

  bool Handles(PointerEventKind kind) const override { return listeners_.Has(kind); }
  void OnPointer(const PointerEvent& event) override { listeners_.Run(Object(), event); }

 private:
  PointerListeners listeners_;
};

// Everything that catches a touch at this point, front to back: screen canvases, canvases in the world, then
// colliders if their object or one of its ancestors has a handler. `hits` is emptied first.
void HitsAt(Vec2 screenPoint, std::vector<SceneObject*>& hits);
SceneObject* FrontHitAt(Vec2 screenPoint);
// The object itself or its nearest ancestor that handles this kind; null if there is none.
SceneObject* FindHandler(SceneObject* hit, PointerEventKind kind);
bool SendClick(SceneObject* object, Vec2 screenPoint = {});  // to its own handlers; false if it has none

// For automatic runs and tests.
std::optional<Vec2> ScreenPositionOf(SceneObject* control);  // the centre of the control
// A pixel where a tap would click the control or something within it. Empty if it is hidden, covered, off the
// screen or not interactable.
std::optional<Vec2> TapPointOf(SceneObject* control);
// The first control of that name that a tap can reach; "popup/ok" is an "ok" anywhere below a "popup".
SceneObject* FindControl(std::string_view name);
// The latest handled tap, and the number of taps handled so far.
struct HandledTap {
  Ref<SceneObject> handler;
  int count = 0;
};
const HandledTap& LastTap();
bool FeedTap(SceneObject* control);  // taps it in the next frame; false if no tap can reach it

namespace detail {
void DispatchPointer();
}

}  // namespace engine

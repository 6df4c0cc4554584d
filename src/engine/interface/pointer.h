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
  Vec2 delta{};              // since this finger's last event
  Vec2 pressPosition{};      // where it went down
  Ref<SceneObject> pressed;  // the element that lay under it then
  bool hasDragged = false;   // this finger, before the event
  int lastToken = 0;         // listeners added after the event began don't hear it
};

// A component that also derives from this hears the pointer. An event goes to the frontmost element under the
// finger or its nearest ancestor that takes this kind, there to the button first. A drag stays with who took
// it; it spoils the click unless the same object takes both.
class PointerHandler {
 public:
  virtual bool Handles(PointerEventKind kind) const = 0;
  virtual void OnPointer(const PointerEvent& event) = 0;

 protected:
  ~PointerHandler() = default;
};

// Listeners in order of adding. While they run, any may be removed, and is then not called.
class PointerListeners {
 public:
  using Listener = std::function<void(const PointerEvent&)>;

  int Add(PointerEventKind kind, Listener listener);  // gives the token, never 0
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

// Lets any object with a rectangle or a collider listen: object->GetOrAdd<PointerEntries>()->Add(...).
// A copy has none of them.
class PointerEntries : public Component, public PointerHandler {
 public:
  int Add(PointerEventKind kind, PointerListeners::Listener listener);  // gives the token
  void Remove(int token) { listeners_.Remove(token); }
  void RemoveAll() { listeners_.Clear(); }

  bool Handles(PointerEventKind kind) const override { return listeners_.Has(kind); }
  void OnPointer(const PointerEvent& event) override { listeners_.Run(Object(), event); }

 private:
  PointerListeners listeners_;
};

// All that catches a touch there, front to back: screen canvases, canvases in the world, then colliders that
// have a handler on or above them. `hits` is emptied first.
void HitsAt(Vec2 screenPoint, std::vector<SceneObject*>& hits);
SceneObject* FrontHitAt(Vec2 screenPoint);
// Itself or an ancestor; none if nobody takes it.
SceneObject* FindHandler(SceneObject* hit, PointerEventKind kind);
bool SendClick(SceneObject* object, Vec2 screenPoint = {});  // to its own handlers; false if it has none

// For automatic runs and tests.
std::optional<Vec2> ScreenPositionOf(SceneObject* control);  // of its middle
// A pixel where a tap would click it or something within it. None when it is hidden, covered, off the screen
// or not interactable.
std::optional<Vec2> TapPointOf(SceneObject* control);
// The first of that name that a tap can reach; "popup/ok" is an "ok" anywhere below a "popup".
SceneObject* FindControl(std::string_view name);
// The latest tap that somebody took, and how many there have been.
struct HandledTap {
  Ref<SceneObject> handler;
  int count = 0;
};
const HandledTap& LastTap();
bool FeedTap(SceneObject* control);  // a finger goes down and up there in the next frame; false if it can't

namespace detail {
void DispatchPointer();
}

}  // namespace engine

#pragma once

#include <any>
#include <functional>
#include <string>
#include <vector>

#include "engine/interface/pointer.h"

namespace engine {

// Binds an event of a control, usually a click, to an operation (see Type::Call). View files define them.
struct ClickBinding {
  struct Argument {
    bool Read(const Json& json, const JsonPlace& place);
    std::any value;  // empty, a number, a bool or a text
  };
  static void Describe(Type<ClickBinding>& type);

  std::string call;
  Argument with;
  Ref<SceneObject> on;  // by default the nearest object with this operation, from the control upwards
};

// A tap runs the operations that the view file binds to the button, then the listeners in the order they were
// added. Copies have no listeners. Small buttons can be touched in a square of 136 units around their centre.
class Button : public Component, public PointerHandler {
 public:
  enum class Transition { None, ColorTint };

  std::vector<ClickBinding> onClick;
  bool sinks = true;  // whether it sinks while pressed; backdrops never do

  int AddListener(std::function<void()> listener);  // returns a token for RemoveListener
  void RemoveListener(int token) { listeners_.Remove(token); }
  void RemoveAllListeners() { listeners_.Clear(); }  // keeps the operations that the view file binds

  bool IsInteractable() const { return isInteractable_; }
  void SetInteractable(bool interactable);  // if false, a tap does nothing, but doesn't pass through
  Transition GetTransition() const { return transition_; }
  void SetTransition(Transition transition);

  float Pressure() const { return pressure_; }  // 1 while pressed; swings a little below 0 after release
  Color Tint() const;

  bool Handles(PointerEventKind kind) const override;
  void OnPointer(const PointerEvent& event) override;
  static void Describe(Type<Button>& type);
  void OnWake() override { FindTargets(); }
  void OnEnable() override;
  void OnDisable() override;

  static void AnimateAll();  // for the interface module, once a frame

 private:
  void FindTargets();
  void Click(const PointerEvent& event);
  void SetHeld(bool held);
  bool Animate(float seconds);

  PointerListeners listeners_;
  Transition transition_ = Transition::None;
  bool isInteractable_ = true;
  bool isHeld_ = false;
  float pressure_ = 0, speed_ = 0;
};
DESCRIBED_ENUM(Button::Transition, None, ColorTint)

}  // namespace engine

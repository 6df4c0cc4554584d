/*
 * Turns pointer events into bound operations, listener calls and a press animation. Down, Up and
 * Cancel go through SetHeld, which puts the button on the shared list `moving`; AnimateAll then
 * steps the listed buttons until Animate reports that they have settled. Painting reads the
 * resulting pressure and tint. A click runs the view file's bindings first and the listeners after
 * them.
 */
#include "engine/interface/button.h"

#include <nlohmann/json.hpp>

#include "engine/assets/describe.h"
#include "engine/debug/log.h"
#include "engine/interface/bindings.h"
#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr float kSinkSeconds = 0.05f;
constexpr float kTapPressure = 0.6f;  // how far the button sinks for a tap that is shorter than a frame
constexpr float kSpring = 700;        // with kDamping, a released button overshoots once
constexpr float kDamping = 24;
// Animate cuts longer frames to this, because the spring would swing ever wider with large steps.
constexpr float kLongestSpringStep = 0.02f;
constexpr float kAtRest = 0.02f;
constexpr Color kPressedTint{0.88f, 0.88f, 0.88f};
constexpr Color kDisabledTint{0.8f, 0.8f, 0.8f, 0.6f};

PerRun<std::vector<Ref<Button>>> moving;

bool Offers(const SceneObject* object, std::string_view call) {
  return std::ranges::any_of(object->Components(), [&](const Component* component) {
    return component->Description() && component->Description()->FindCall(call);
  });
}

// Keeps targets that are already set, so a repeated call searches only for bindings still without
// one.
void FindBoundObjects(SceneObject* control, std::vector<ClickBinding>& bindings) {
  for (ClickBinding& binding : bindings) {
    for (SceneObject* object = control; object && !binding.on; object = object->Parent()) {
      if (Offers(object, binding.call)) binding.on = object;
    }
  }
}

}  // namespace

void RunBindings(SceneObject* control, std::vector<ClickBinding>& bindings) {
  FindBoundObjects(control, bindings);
  for (size_t i = 0; i < bindings.size(); i++) {
    const ClickBinding binding = bindings[i];  // a copy, because the operation may change the list
    const Args args(&binding.with.value, binding.with.value.has_value() ? 1 : 0);
    const bool isCalled = binding.on && CallByName(binding.on.Get(), binding.call, args);
    if (!isCalled) Error(control->Path(), ": no component has the operation ", binding.call);
  }
}

bool ClickBinding::Argument::Read(const Json& json, const JsonPlace& place) {
  if (json.is_boolean()) {
    value = json.get<bool>();
  } else if (json.is_number_integer()) {
    // is_number is also true for integers, so they are tested first: 5 is stored as an int, 5.0 as
    // a float.
    value = json.get<int>();
  } else if (json.is_number()) {
    value = json.get<float>();
  } else if (json.is_string()) {
    value = json.get<std::string>();
  } else {
    return place.Expected("a number, a bool or a text", json);
  }
  return true;
}

void ClickBinding::Describe(Type<ClickBinding>& type) {
  type.Fields<&ClickBinding::call, &ClickBinding::with, &ClickBinding::on>();
}
DESCRIBED(ClickBinding);

int Button::AddListener(std::function<void()> listener) {
  return listeners_.Add(PointerEventKind::Click, [run = std::move(listener)](const PointerEvent&) {
    if (run) run();
  });
}

void Button::SetInteractable(bool interactable) {
  if (interactable == isInteractable_) return;
  isInteractable_ = interactable;
  // Lets a held button spring back now, since OnPointer ignores the Up that follows.
  if (!interactable) SetHeld(false);
  Object()->NoteChange();
}

void Button::SetTransition(Transition transition) {
  transition_ = transition;
  Object()->NoteChange();
}

Color Button::Tint() const {
  if (transition_ == Transition::None) return {};
  return isInteractable_ ? Lerp(Color{}, kPressedTint, pressure_) : kDisabledTint;
}

bool Button::Handles(PointerEventKind kind) const {
  using enum PointerEventKind;
  return kind == Down || kind == Up || kind == Click || kind == Cancel;
}

void Button::OnPointer(const PointerEvent& event) {
  if (!isInteractable_) return;
  if (event.kind == PointerEventKind::Click) return Click(event);
  SetHeld(event.kind == PointerEventKind::Down);
}

// Searches from the button upwards. So it is called when the button wakes, before a tutorial can move the
// button to another parent.
void Button::FindTargets() { FindBoundObjects(Object(), onClick); }

void Button::Click(const PointerEvent& event) {
  RunBindings(Object(), onClick);
  listeners_.Run(Object(), event);
}

void Button::SetHeld(bool held) {
  if (held == isHeld_) return;
  isHeld_ = held;
  speed_ = 0;
  // A tap can go down and up before the first Animate, with the pressure still 0. It then springs
  // back from 0.6, so that the tap shows.
  if (!held) pressure_ = std::max(pressure_, kTapPressure);
  // One entry per button, or AnimateAll would step it twice in a frame.
  if (std::ranges::find(*moving, this, &Ref<Button>::Get) == moving->end()) moving->push_back(this);
}

bool Button::Animate(float seconds) {
  Object()->NoteChange();
  if (isHeld_) {
    // At 60 frames per second the pressure grows by a third each frame and is full after three.
    // The button then leaves the list, and SetHeld adds it again on release.
    pressure_ = MoveTowards(pressure_, 1, seconds / kSinkSeconds);
    return pressure_ < 1;
  }
  seconds = std::min(seconds, kLongestSpringStep);
  // The new speed is what moves the pressure. From pressure 1 and speed 0, a step of 0.01 s gives
  // speed -7 and pressure 0.93.
  speed_ -= (kSpring * pressure_ + kDamping * speed_) * seconds;
  pressure_ += speed_ * seconds;
  // While the button swings through 0 its pressure is tiny but its speed isn't, so both must be
  // small before it stops.
  if (std::abs(pressure_) > kAtRest || std::abs(speed_) > kAtRest * kDamping) return true;
  pressure_ = speed_ = 0;
  return false;
}

void Button::AnimateAll() {
  std::erase_if(*moving,
                [](Button* button) { return !button || !button->Animate(Time::UnscaledFrameSeconds()); });
}

void Button::OnEnable() { Object()->NoteChange(); }

void Button::OnDisable() {
  // A button still in `moving` drops out at its next Animate, because pressure and speed are 0.
  isHeld_ = false;
  pressure_ = speed_ = 0;
  Object()->NoteChange();
}

void Button::Describe(Type<Button>& type) {
  type.Fields<&Button::onClick, &Button::sinks, &Button::transition_>();
  type.Field("interactable", &Button::isInteractable_);
}
DESCRIBED(Button);

}  // namespace engine

/*
 * Collects touches, key changes, text, wheel and hover as they arrive and turns them into the
 * input of one game frame. The Feed functions only add to `fed`; BeginFrame clears the last
 * frame's results, applies the queue through the two Apply functions and empties it. So the
 * readers see the same values until BeginFrame is called again. Fingers, held keys and the
 * pointer's position carry over from frame to frame.
 */
#include "engine/input/input.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "engine/debug/debug_gui.h"
#include "engine/input/text_input.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

using KeyNames = std::vector<std::string>;

struct Finger {
  int id;
  glm::vec2 position;
  // Decided once, where the finger goes down, so a drag that starts on a debug control stays out
  // of Touches() even when it leaves the control.
  bool onDebugGui;
};

struct KeyChange {
  std::string key;
  bool down;
};

struct Fed {
  std::vector<Touch> touches;
  std::vector<KeyChange> keys;
  std::string text;
  std::optional<glm::vec2> hover;
  float wheel = 0;
  bool releaseAll = false;
};

struct InputState {
  Fed fed;

  std::vector<Finger> fingers;
  std::vector<Touch> touches;
  // Empty once this finger lifts, even if others are still down. The next pointer is chosen only
  // when a finger goes down while no other is.
  std::optional<int> pointerId;
  glm::vec2 pointerPosition{};
  glm::vec2 pointerDelta{};
  bool pointerPressed = false;
  bool pointerReleased = false;
  float pinch = 0;

  KeyNames held, pressed;
  std::string text;
  float wheel = 0;
};

PerRun<InputState> state;

bool Contains(const KeyNames& keys, std::string_view key) {
  return std::ranges::find(keys, key) != keys.end();
}

// Gives 0 unless exactly two fingers are down.
float FingerSpan() {
  const std::vector<Finger>& fingers = state->fingers;
  return fingers.size() == 2 ? glm::distance(fingers[0].position, fingers[1].position) : 0;
}

void MovePointer(glm::vec2 position) {
  state->pointerDelta += position - state->pointerPosition;
  state->pointerPosition = position;
}

void PutDown(const Touch& touch) {
  const bool onDebugGui = DebugGui::Covers(touch.position);
  if (state->fingers.empty()) {
    state->pointerId = touch.id;
    state->pointerPosition = touch.position;
    state->pointerDelta = {};
    state->pointerPressed = true;
  }
  state->fingers.push_back({touch.id, touch.position, onDebugGui});
  if (!onDebugGui) state->touches.push_back(touch);
}

void Apply(const Touch& touch) {
  const auto finger = std::ranges::find(state->fingers, touch.id, &Finger::id);
  const bool isDown = finger != state->fingers.end();
  if (touch.phase == TouchPhase::Down) {
    if (!isDown) PutDown(touch);
    return;
  }
  if (!isDown) return;

  // Both spans are taken before a lifted finger is erased, so lifting adds no jump. With fingers
  // at x 100 and 200, moving the second to 250 changes the span from 100 to 150, and the pinch
  // grows by 50.
  const float spanBefore = FingerSpan();
  finger->position = touch.position;
  state->pinch += FingerSpan() - spanBefore;
  if (!finger->onDebugGui) state->touches.push_back(touch);
  if (state->pointerId == touch.id) MovePointer(touch.position);
  if (touch.phase == TouchPhase::Move) return;

  state->fingers.erase(finger);
  if (state->pointerId == touch.id) {
    state->pointerId.reset();
    state->pointerReleased = true;
  }
}

void Apply(const KeyChange& change) {
  if (change.down) {
    // A held key that reports down again is no new press.
    if (Contains(state->held, change.key)) return;
    state->held.push_back(change.key);
    // A key that goes down and up within one frame ends up in `pressed` but not in `held`.
    state->pressed.push_back(change.key);
  } else {
    std::erase(state->held, change.key);
  }
}

void ReleaseEverything() {
  while (!state->fingers.empty()) {
    // Each Apply removes the entry it is given, which is what ends these loops.
    Apply(Touch{state->fingers.back().id, TouchPhase::Cancel, state->fingers.back().position});
  }
  while (!state->held.empty()) Apply(KeyChange{state->held.back(), false});
}

float Direction(std::string_view key, std::string_view otherKey) {
  return Input::KeyHeld(key) || Input::KeyHeld(otherKey) ? 1 : 0;
}

}  // namespace

bool Input::PointerPressed() { return state->pointerPressed; }
bool Input::PointerHeld() { return state->pointerId.has_value(); }
bool Input::PointerReleased() { return state->pointerReleased; }
glm::vec2 Input::PointerPosition() { return state->pointerPosition; }
glm::vec2 Input::PointerDelta() { return state->pointerDelta; }
std::span<const Touch> Input::Touches() { return state->touches; }

bool Input::KeyPressed(std::string_view key) { return Contains(state->pressed, key); }
bool Input::KeyHeld(std::string_view key) { return Contains(state->held, key); }
std::string_view Input::TypedText() { return state->text; }

glm::vec2 Input::Axes() {
  if (DebugGui::IsTyping() || *TextInput::caret) return {};
  // Opposite keys cancel: left and right held together give 1 - 1 = 0.
  return {Direction("right", "d") - Direction("left", "a"), Direction("up", "w") - Direction("down", "s")};
}

glm::vec2 Input::Stick() {
  const glm::vec2 axes = Axes();
  // normalize divides by the length, so zero must be kept out. (1, 1) becomes about (0.71, 0.71).
  return axes == glm::vec2(0) ? axes : glm::normalize(axes);
}

float Input::Wheel() { return state->wheel; }
float Input::Pinch() { return state->pinch; }

void Input::FeedTouch(const Touch& touch) { state->fed.touches.push_back(touch); }
void Input::FeedHover(glm::vec2 position) { state->fed.hover = position; }
void Input::FeedKey(std::string_view key, bool down) { state->fed.keys.push_back({std::string(key), down}); }
void Input::FeedText(std::string_view text) { state->fed.text += text; }
void Input::FeedWheel(float notches) { state->fed.wheel += notches; }

void Input::ReleaseAll() {
  // Drops what was queued before this call. Input fed afterwards is applied after the releases.
  state->fed = {};
  state->fed.releaseAll = true;
}

void Input::BeginFrame() {
  InputState& input = *state;
  input.touches.clear();
  input.pressed.clear();
  input.pointerPressed = input.pointerReleased = false;
  input.pointerDelta = {};
  input.pinch = 0;

  Fed& fed = input.fed;
  if (fed.releaseAll) ReleaseEverything();
  for (const Touch& touch : fed.touches) Apply(touch);
  for (const KeyChange& change : fed.keys) Apply(change);
  // A click is reported where it happened, even if the mouse has moved on within the same frame.
  if (fed.hover && !input.pointerId && !input.pointerReleased) MovePointer(*fed.hover);
  input.text = fed.text;
  input.wheel = fed.wheel;
  fed.releaseAll = false;
  fed.wheel = 0;
  fed.touches.clear();
  fed.keys.clear();
  fed.text.clear();
  fed.hover.reset();
}

}  // namespace engine

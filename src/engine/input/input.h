#pragma once

#include <glm/glm.hpp>

#include <span>
#include <string_view>

namespace engine {

enum class TouchPhase { Down, Move, Up, Cancel };

// What one finger did. The mouse with its left button is finger 0.
struct Touch {
  int id = 0;
  TouchPhase phase = TouchPhase::Down;
  glm::vec2 position{};  // pixels from the lower left
};

// The pointer and the keys in this game frame. "Pressed" and "released" are true for one game frame.
class Input {
 public:
  // The pointer is the first finger that went down. It also reports touches that the interface handles.
  static bool PointerPressed();
  static bool PointerHeld();
  static bool PointerReleased();
  static glm::vec2 PointerPosition();
  static glm::vec2 PointerDelta();  // pixels since the last frame, or since a press in this frame

  // What all fingers did since the last frame, in order, for the interface. Fingers that went down on a debug
  // control or an advert are left out.
  static std::span<const Touch> Touches();

  // Keys go by their lower-case name: "a", "7", "space", "left", "return", "backspace", "escape", "left
  // shift".
  static bool KeyPressed(std::string_view key);
  static bool KeyHeld(std::string_view key);
  static std::string_view TypedText();  // UTF-8, since the last frame

  static glm::vec2 Axes();   // arrow keys and WASD: -1, 0 or 1 each, x to the right, y up
  static glm::vec2 Stick();  // Axes() scaled to length 1, or exactly zero at rest
  static float Wheel();      // notches turned since the last frame; positive is away from the player
  static float Pinch();      // pixels by which two fingers moved apart

  // The window, a test or an automatic run feeds input, which takes effect in the next game frame.
  static void FeedTouch(const Touch& touch);
  static void FeedHover(glm::vec2 position);  // where the mouse is; ignored while the pointer is held
  static void FeedKey(std::string_view key, bool down);
  static void FeedText(std::string_view text);
  static void FeedWheel(float notches);
  static void ReleaseAll();  // call it when the focus is lost: cancels all touches, releases all keys

  static void BeginFrame();
};

}  // namespace engine

#pragma once

#include <glm/glm.hpp>

namespace engine {

// Pixels along the screen's edges that a notch or a system bar may hide.
struct ScreenInsets {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool operator==(const ScreenInsets&) const = default;
};

// The surface that the game is drawn on, in pixels. It has a size even if there is no window.
class Screen {
 public:
  static constexpr int kDefaultWidth = 1080;
  static constexpr int kDefaultHeight = 1920;

  static int Width();
  static int Height();
  static glm::vec2 Size();

  // The lower left and upper right corners of the safe area.
  static glm::vec2 SafeMin();
  static glm::vec2 SafeMax();

  // Increases whenever the size or the safe area changes, so that layouts can check cheaply.
  static int Revision();

  // For the window and for tests.
  static void SetSize(int width, int height);
  static void SetInsets(const ScreenInsets& insets);
};

}  // namespace engine

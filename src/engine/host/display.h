#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/graphics/graphics.h"

namespace engine {

class Camera;

// RGBA bytes, rows from top to bottom.
struct Screenshot {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> pixels;
};

// The OpenGL ES 3 context: the window's, or a hidden one that is made when the first picture is asked for.
// It lasts from launch to launch. Whoever puts a new one in its place calls gpu::ForgetContext.
class Display {
 public:
  static bool HasContext();
  static bool EnsureContext();  // logs why when there is none to be had

  // Draws the game as it stands into the framebuffer that is bound.
  static void Draw(DrawMode mode = DrawMode::Live);

  // The same without a context or a pixel, only for Graphics::LastFrame.
  static void DrawDry();

  // The same into a picture of the screen's size with 4 samples. Empty when there is no context.
  static Screenshot TakeScreenshot();
  static Screenshot TakeScreenshotOf(Camera& camera);  // what a live base camera sees, without the interface
  static bool SaveScreenshot(const std::string& pngFile) { return SaveScreenshot(TakeScreenshot(), pngFile); }
  static bool SaveScreenshot(const Screenshot& picture, const std::string& pngFile);
};

}  // namespace engine

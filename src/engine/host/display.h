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

// The OpenGL ES 3 context: the window's, or a hidden one that is created for the first screenshot. It is kept
// when the engine restarts. Code that replaces it must call gpu::ForgetContext.
class Display {
 public:
  static bool HasContext();
  static bool EnsureContext();  // false, with the reason in the log, if there can't be one

  // Draws the game's current state into the bound framebuffer.
  static void Draw(DrawMode mode = DrawMode::Live);

  // Goes through all of Draw without a context and without drawing anything, to fill Graphics::LastFrame.
  static void DrawDry();

  // Draws into a picture of the screen's size, with 4 samples per pixel. Empty if there is no context.
  static Screenshot TakeScreenshot();
  // Shows only what `camera` sees, without the canvases on the screen. It must be an active base camera.
  static Screenshot TakeScreenshotOf(Camera& camera);
  static bool SaveScreenshot(const std::string& pngFile) { return SaveScreenshot(TakeScreenshot(), pngFile); }
  static bool SaveScreenshot(const Screenshot& picture, const std::string& pngFile);
};

}  // namespace engine

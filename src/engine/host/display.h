#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// RGBA bytes, rows from top to bottom.
struct Screenshot {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> pixels;
};

// The OpenGL ES 3 context: the window's, or a hidden one that is made when the first picture is asked for.
// There is one for the whole process and it is never given up, so GL names stay valid from launch to launch.
class Display {
 public:
  static bool HasContext();
  static bool EnsureContext();  // logs why when there is none to be had

  // Draws the game as it stands into the framebuffer that is bound.
  static void Draw();

  // The same into a picture of the screen's size with 4 samples. Empty when there is no context.
  // It reuses nothing, so its statistics are those of a frame in which everything moves.
  static Screenshot TakePicture();
  static bool SavePicture(const std::string& pngFile);
};

}  // namespace engine

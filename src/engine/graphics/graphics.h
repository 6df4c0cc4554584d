#pragma once

#include <glm/glm.hpp>

namespace engine {

// Counts for one frame, including its shadow maps and interface.
struct FrameStats {
  int drawCalls = 0;
  int vertices = 0;
  int pictures = 0;  // pictures of models drawn in this frame; included in the counts above
  int targetsMade = 0;
  float resolutionScale = 1;  // share of the screen's width and height, see AdaptResolution
};

// A live frame may leave out new things that are expensive to draw, and show them a little later. A still,
// such as a screenshot, waits for all of them.
enum class DrawMode { Live, Still };

class Graphics {
 public:
  static void Start();  // adds the loaders of materials and textures; needs no context

  // Draws all cameras into the bound framebuffer. A still is drawn twice if the first drawing asks for
  // pictures of models that don't exist yet.
  static void Draw(glm::ivec2 pixels, DrawMode mode = DrawMode::Live);
  static bool IsStill();  // whether the current Draw is for a still, such as a screenshot
  static const FrameStats& LastFrame();

  // Call this for each frame of a window, with the frame's duration and, if known, the display's frames per
  // second. While the machine is too slow, the world is drawn at a lower resolution, but not the interface or
  // stills.
  static void AdaptResolution(float seconds, int displayRate = 0);

  // Call this in each frame in which the interface hides the whole world, so that the world isn't drawn.
  // AboutToShow prepares the shadow maps, which would otherwise slow down the first frames of the world.
  enum class Behind { Building, AboutToShow };
  static void CoverWorld(Behind state = Behind::Building);

  // From now on, each frame compiles one shader program before it is needed, because a driver may take a long
  // time to compile one.
  static void WarmUp();
  static bool IsWarmingUp();  // always false while nothing is drawn
};

}  // namespace engine

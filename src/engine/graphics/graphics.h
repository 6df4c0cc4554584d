#pragma once

#include <glm/glm.hpp>

namespace engine {

// Of one picture, with its shadow map, sky map and interface.
struct FrameStats {
  int drawCalls = 0;
  int vertices = 0;
  int pictures = 0;  // of models, drawn once for all later frames; their cost is in the counts
  int targetsMade = 0;
  float resolutionScale = 1;  // as a share of the screen's width and height, see AdaptResolution
};

// In a film what is dear and new may come a frame late; a still waits for all of it.
enum class DrawMode { Live, Still };

class Graphics {
 public:
  static void Start();  // adds the loaders of materials and textures; needs no context

  // All cameras, into the framebuffer that is bound. Pictures of models that it is the first to show are
  // made behind it, and the frame is drawn once more.
  static void Draw(glm::ivec2 pixels, DrawMode mode = DrawMode::Live);
  static bool IsStill();  // while drawing
  static const FrameStats& LastFrame();

  // For a window, with the time that each picture takes, and how many its display takes a second, if known.
  // While the machine stays behind, the world is drawn smaller and enlarged below the interface. Stills
  // aren't.
  static void AdaptResolution(float seconds, int displayRate = 0);

  // The interface hides all of the world in this frame: a scene that is being built needn't be drawn
  // too. Of one that is about to show the light is made ready, or its first frames would have too much to do.
  enum class Behind { Building, AboutToShow };
  static void CoverWorld(Behind state = Behind::Building);

  // From now on each frame makes one shader program ahead of its use: a driver may take long over one.
  static void WarmUp();
  static bool IsWarmingUp();  // never where nothing is drawn
};

}  // namespace engine

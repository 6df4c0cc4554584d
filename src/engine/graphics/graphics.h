#pragma once

#include <glm/glm.hpp>

namespace engine {

// Of one picture, with its shadow map, sky map and interface.
struct FrameStats {
  int drawCalls = 0;
  int vertices = 0;
  int pictures = 0;  // of models, drawn once for all later frames; their cost is in the counts
  int programsMade = 0;
  double ownMilliseconds = 0;  // without the driver's share
  double driverMilliseconds = 0;
};

class Graphics {
 public:
  static void Start();  // adds the loaders of materials and textures; needs no context

  // All cameras, into the framebuffer that is bound. Pictures of models that it is the first to show are
  // made behind it, and the frame is drawn once more.
  static void Draw(glm::ivec2 pixels);
  static const FrameStats& LastFrame();
};

}  // namespace engine

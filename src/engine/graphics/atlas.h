#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/scene/maths.h"

namespace engine {

class Texture;

// Several pictures side by side in a square one. Where they don't fit, all of them shrink alike.
struct Atlas {
  Atlas(std::span<const std::shared_ptr<Texture>> pictures, int side);

  std::shared_ptr<Texture> texture;  // none without pictures
  std::vector<Vec4> places;          // of each: corner and size, as shares; no size for one without texels
};

}  // namespace engine

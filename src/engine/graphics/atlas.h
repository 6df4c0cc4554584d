#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/scene/maths.h"

namespace engine {

class Texture;

// Several pictures side by side in one square texture. If they don't fit, all are scaled down by the same
// factor.
struct Atlas {
  Atlas(std::span<const std::shared_ptr<Texture>> pictures, int side);

  std::shared_ptr<Texture> texture;  // null without pictures
  std::vector<Vec4> places;  // corner and size of each picture, from 0 to 1; size 0 if it has no texels
};

}  // namespace engine

#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/mesh/mesh.h"
#include "engine/mesh/shapes.h"

namespace engine {

using Rgb = glm::vec<3, uint8_t>;  // as the palette writes it
Rgb MixRgb(Rgb from, Rgb to, float share);

// The numbers behind everything in content that has a `seed`: equal seed, equal tree.
struct SeededRandom {
  uint32_t state;
  float Next(float from = 0, float to = 1);
};

// The form of a turned or drawn-out part.
struct Outline {
  std::string name;
  Shape fine, coarse;
};

// One rounded primitive in a flat colour.
struct ModelPart {
  enum class Kind { Box, Cylinder, Capsule, Ball, Ring, Blade, Lathe, Prism, Crown, Hedge };
  struct Stroke {  // of a saw along a hedge, in the part's x and y
    Vec2 from, to;
    float reach;
  };
  struct Leaves {
    float size = 0;
    int count = 0;            // of a crown
    float gap = 0, wild = 0;  // of a hedge
    Rgb trimmed{0};
    uint32_t seed = 0;
    std::vector<Stroke> done{};
  };

  Kind kind = Kind::Box;
  Mat4 place{1};  // in the space of the mesh, or of its bone
  Vec3 half{0.5f};
  float edge = 0, taper = 0;
  Rgb colour{255};
  float gloss = 0, glow = 0, shade = 0;
  uint8_t bone = 0;
  std::shared_ptr<const Outline> outline{};  // of a lathe or prism
  Leaves leaves{};                           // of a crown or hedge
  // Left, bottom, right, top of what its front shows of the material's picture.
  std::optional<Vec4> picture{};
  std::vector<Mat4> shapes{};  // the place that it takes in each
};

// All that one mesh is made of.
struct Recipe {
  struct Bone {
    std::string name;
    Mat4 rest;  // in the space of the mesh
  };
  std::vector<ModelPart> parts;
  std::vector<Bone> bones;            // empty unless skinned
  std::vector<float> shapeWeights{};  // from 0 to 1, of the shapes that its parts have
};

// The place in a picture of a vertex that it leaves alone.
constexpr Vec2 kNoPicture{-1, -1};

// Equal recipes give the same mesh. Its bounds come from the parts; vertices wait until they are read.
SharedMesh MeshFromRecipe(const std::string& name, Recipe recipe);

}  // namespace engine

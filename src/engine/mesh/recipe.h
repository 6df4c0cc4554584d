#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/mesh/mesh.h"
#include "engine/mesh/shapes.h"

namespace engine {

using Rgb = glm::vec<3, uint8_t>;  // sRGB, as in the palette
Rgb MixRgb(Rgb from, Rgb to, float share);

// The random numbers for everything in content that has a `seed`. The same seed always gives the same result.
struct SeededRandom {
  uint32_t state;
  float Next(float from = 0, float to = 1);
};

// The outline of a lathe or prism part.
struct Outline {
  std::string name;
  Shape fine, coarse;
};

// One rounded primitive in a flat colour.
struct ModelPart {
  enum class Kind { Box, Cylinder, Capsule, Ball, Ring, Blade, Lathe, Prism, Crown, Hedge };
  struct Stroke {  // a cut along a hedge, in the part's x and y
    Vec2 from, to;
    float reach;
  };
  struct Leaves {
    float size = 0;
    int count = 0;            // only for crowns
    float gap = 0, wild = 0;  // only for hedges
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
  std::shared_ptr<const Outline> outline{};  // only for lathes and prisms
  Leaves leaves{};                           // only for crowns and hedges
  // The part of the material's picture that is shown on its front: left, bottom, right, top.
  std::optional<Vec4> picture{};
  std::vector<Mat4> shapes{};  // its `place` in each morph
};

// Everything that a mesh is made of.
struct Recipe {
  struct Bone {
    std::string name;
    Mat4 rest;  // in the space of the mesh
  };
  std::vector<ModelPart> parts;
  std::vector<Bone> bones;            // empty unless skinned
  std::vector<float> shapeWeights{};  // from 0 to 1, one for each morph of its parts
};

// The UV of a vertex that isn't covered by the material's picture.
constexpr Vec2 kNoPicture{-1, -1};

// Equal recipes return the same mesh. Its bounds come from the parts; its vertices are created when they are
// first read.
SharedMesh MeshFromRecipe(const std::string& name, Recipe recipe);

}  // namespace engine

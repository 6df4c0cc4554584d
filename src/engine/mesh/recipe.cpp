/*
 * Turns a recipe of simple parts into a shared mesh. Bounds and bone reaches are worked out at
 * once from the parts' formulas, while the vertices wait in a bake function that the mesh's plan
 * carries. A fingerprint of the recipe is the key under which meshes are shared, so it must cover
 * whatever changes the result. Changing a morph weight never alters a mesh: it copies the recipe
 * and goes through the same path again.
 */
#include "engine/mesh/recipe.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

#include "engine/mesh/mesh_cache.h"
#include "engine/mesh/morph.h"
#include "engine/mesh/part_baking.h"

namespace engine {
namespace {
using Kind = ModelPart::Kind;

constexpr float kMinCastingPart = 0.16f;  // smaller parts of a body cast no shadow

// How far the part reaches in this direction, in the part's own space.
float Support(const ModelPart& part, Vec3 direction) {
  // Splits the part into a core that is smaller by `edge` and a rounding of that radius around it.
  // The direction need not have length 1, since a scaled `place` stretches it, so the rounding is
  // scaled by its length.
  const Vec3 half = part.half + LeafOverhang(part), inner = half - part.edge;
  const float rounding = part.edge * glm::length(direction);
  // A tapered part is widest at one of its ends.
  const auto widestEnd = [&](float sideways) {
    // Tapering scales x and z by 1 + taper * y / half.y. The absolute value below picks the end
    // that reaches further: with `sideways` 1, taper 0.2, no edge and a level direction, that is 1
    // + 0.2 = 1.2.
    const float lean = part.taper * sideways * inner.y / half.y;
    // An upper bound for what tapering adds to the rounding itself, so the result may be slightly
    // too large.
    const float flare = std::abs(part.taper) * part.edge * (Length(Flat(direction)) + sideways / half.y);
    return sideways + std::abs(direction.y * inner.y + lean) + rounding + flare;
  };
  switch (part.kind) {
    case Kind::Box:
    case Kind::Blade:
    case Kind::Hedge:
      return widestEnd(std::abs(direction.x) * inner.x + std::abs(direction.z) * inner.z);
    case Kind::Cylinder:
    case Kind::Capsule:
    case Kind::Ring:
      return widestEnd(glm::length(Vec2(direction.x * inner.x, direction.z * inner.z)));
    case Kind::Ball:
    case Kind::Crown: {
      // On a ball, the widening peaks between the middle and the end: y * sqrt(1 - y * y) is at
      // most 1/2, hence half the taper.
      const float wider = 1 + std::abs(part.taper) / 2;
      return glm::length(direction * half * Vec3(wider, 1, wider));
    }
    case Kind::Lathe:
    case Kind::Prism:
      break;
  }
  // These kinds have no formula, so every point of the coarse outline shape is tried. `outline`
  // must be set here.
  float furthest = 0;
  for (const auto& [corner, normal] : part.outline->coarse.points) {
    const Vec3 point = corner * inner + normal * part.edge;
    const float wider = 1 + part.taper * point.y / half.y;
    furthest = std::max(furthest, glm::dot(point * Vec3(wider, 1, wider), direction));
  }
  return furthest;
}

struct Extent {
  Vec3 low{std::numeric_limits<float>::max()}, high{std::numeric_limits<float>::lowest()};

  void Add(const ModelPart& part, const Mat4& place) {
    for (int axis = 0; axis < 3; axis++) {
      // A row of the matrix is the mesh's axis as seen from the part's space, which is what
      // `Support` expects.
      const Vec3 direction(place[0][axis], place[1][axis], place[2][axis]);
      low[axis] = std::min(low[axis], place[3][axis] - Support(part, -direction));
      high[axis] = std::max(high[axis], place[3][axis] + Support(part, direction));
    }
  }
};

Bounds BoundsOf(const Recipe& recipe) {
  // Without parts, the extent would stay inside out, with `low` above `high`.
  if (recipe.parts.empty()) return {};
  Extent extent;
  for (const ModelPart& part : recipe.parts) {
    const Mat4 bone = recipe.bones.empty() ? Mat4(1) : recipe.bones[part.bone].rest;
    extent.Add(part, bone * part.place);
    for (const Mat4& shape : part.shapes) extent.Add(part, bone * shape);
  }
  return {extent.low, extent.high};
}

std::vector<MeshBone> BonesOf(const Recipe& recipe) {
  std::vector<MeshBone> bones;
  for (const Recipe::Bone& bone : recipe.bones) bones.push_back({bone.name});
  if (bones.empty()) return bones;
  for (const ModelPart& part : recipe.parts) {
    Extent extent;
    extent.Add(part, part.place);
    for (const Mat4& shape : part.shapes) extent.Add(part, shape);
    float& reach = bones[part.bone].reach;
    // The farthest corner of the box around the bone's origin: a low of (-3, 0, 0) and a high of
    // (1, 4, 0) give (3, 4, 0), so a reach of 5.
    reach = std::max(reach, glm::length(glm::max(glm::abs(extent.low), glm::abs(extent.high))));
  }
  return bones;
}

Fingerprint FingerprintOf(const Recipe& recipe) {
  Fingerprint print;
  for (const ModelPart& part : recipe.parts) {
    print.Add(part.kind).Add(part.place).Add(part.half).Add(part.colour).Add(part.bone);
    print.Add(std::array{part.edge, part.taper, part.gloss, part.glow, part.shade});
    // Only the name stands for the outline, so different outlines need different names.
    if (part.outline) print.Add(part.outline->name);
    if (part.picture) print.Add(*part.picture);
    for (const Mat4& shape : part.shapes) print.Add(shape);
    const ModelPart::Leaves& leaves = part.leaves;
    if (leaves.size == 0) continue;
    print.Add(std::array{leaves.size, leaves.gap, leaves.wild});
    print.Add(leaves.count).Add(leaves.trimmed).Add(leaves.seed);
    for (const ModelPart::Stroke& stroke : leaves.done) print.Add(stroke);
  }
  for (const Recipe::Bone& bone : recipe.bones) print.Add(bone.name).Add(bone.rest);
  for (const float weight : recipe.shapeWeights) print.Add(weight);
  return print;
}

// Applies the part's morphs with these weights. Interpolates matrices, so vertices move in straight lines.
ModelPart Morphed(const ModelPart& part, std::span<const float> weights) {
  ModelPart morphed = part;
  // Each shift is measured from the original `place`, so shifts add up in any order: half of 2 up
  // and a quarter of 4 up give 2 up.
  for (size_t i = 0; i < std::min(weights.size(), part.shapes.size()); i++)
    morphed.place += (part.shapes[i] - part.place) * weights[i];
  return morphed;
}

// A mesh that keeps its recipe, so that it can be made again with other weights.
struct MorphingMesh : Mesh {
  MorphingMesh(Plan plan, Recipe from) : Mesh(std::move(plan)), recipe(std::move(from)) {}
  // Holds the parts before morphing; those in the plan already have their weights applied.
  Recipe recipe;
};

// Adds the parts in reverse order. Later parts decorate the earlier ones and hide areas of them, which the
// GPU can then skip.
MeshData Bake(std::span<const ModelPart> parts, Detail detail) {
  MeshData data;
  data.parts.reserve(parts.size());
  const bool hasPicture =
      std::ranges::any_of(parts, [](const ModelPart& part) { return part.picture.has_value(); });
  for (const ModelPart& part : parts | std::views::reverse) {
    const size_t first = data.vertices.size();
    BakePart(part, detail, data);
    if (hasPicture) data.uvs.resize(data.vertices.size(), kNoPicture);
    Bounds bounds{Vec3(INFINITY), Vec3(-INFINITY)};
    for (const Vertex& vertex : std::span(data.vertices).subspan(first)) bounds.Include(vertex.position);
    // The counts are running totals, so a part begins where the previous entry ends.
    data.parts.push_back({uint32_t(data.vertices.size()), uint32_t(data.indices.size()), bounds});
  }
  data.vertices.shrink_to_fit();
  data.indices.shrink_to_fit();
  data.subMeshes = {{0, uint32_t(data.indices.size())}};
  return data;
}

// A body always shows the finest shapes, because clothes are so close to it that simpler ones would show
// through each other. Its shadow uses coarse ones, and leaves out small parts, such as the face.
MeshData BakeBody(std::vector<ModelPart> parts, Detail detail) {
  if (detail != Detail::Coarse) return Bake(parts, Detail::CloseUp);
  std::erase_if(parts, [](const ModelPart& part) {
    // Only parts below the limit on all three axes go; a long, thin one stays.
    return glm::all(glm::lessThan(part.half * 2.f, Vec3(kMinCastingPart)));
  });
  return Bake(parts, detail);
}
}  // namespace

Rgb MixRgb(Rgb from, Rgb to, float share) {
  // Conversion to bytes cuts off the fraction, so adding 0.5 rounds: halfway from 10 to 21 is
  // 15.5, which becomes 16.
  return Rgb(glm::clamp(glm::mix(Vec3(from), Vec3(to), share) + 0.5f, 0.0f, 255.0f));
}

float SeededRandom::Next(float from, float to) {
  state = state * 1664525u + 1013904223u;
  // Uses the upper 24 bits, which a float holds exactly, so the fraction stays below 1.
  return from + (to - from) * (float(state >> 8) / 16777216.0f);
}

SharedMesh MeshFromRecipe(const std::string& name, Recipe recipe) {
  return SharedByFingerprint(FingerprintOf(recipe), [&]() -> SharedMesh {
    Mesh::Plan plan{.name = name, .bounds = BoundsOf(recipe), .bones = BonesOf(recipe)};
    std::vector<ModelPart> parts;
    for (const ModelPart& part : recipe.parts) parts.push_back(Morphed(part, recipe.shapeWeights));
    // Owns its parts, because it can run long after `recipe` is gone.
    plan.bake = [parts = std::move(parts), isBody = !recipe.bones.empty()](Detail detail) {
      return isBody ? BakeBody(parts, detail) : Bake(parts, detail);
    };
    if (recipe.shapeWeights.empty()) return std::make_shared<const Mesh>(std::move(plan));
    return std::make_shared<const MorphingMesh>(std::move(plan), std::move(recipe));
  });
}

// The span points into the mesh and is valid only as long as the mesh lives.
std::span<const float> ShapeWeights(const Mesh& mesh) {
  const auto* morphing = dynamic_cast<const MorphingMesh*>(&mesh);
  return morphing ? std::span(morphing->recipe.shapeWeights) : std::span<const float>();
}

SharedMesh WithShape(const SharedMesh& mesh, int shape, float weight) {
  const auto* morphing = dynamic_cast<const MorphingMesh*>(mesh.get());
  if (!morphing || shape < 0 || shape >= std::ssize(morphing->recipe.shapeWeights)) return mesh;
  if (morphing->recipe.shapeWeights[shape] == weight) return mesh;
  Recipe recipe = morphing->recipe;
  recipe.shapeWeights[shape] = weight;
  return MeshFromRecipe(mesh->Name(), std::move(recipe));
}

}  // namespace engine

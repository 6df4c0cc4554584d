/*
 * Cuts a scaled and turned unit cube out of a slab ten by ten wide and one high, and checks the
 * area that remains of its top.
 */
#include "engine/mesh/subtract.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// The area of the slab's top, at height 1. Faces that point down count as negative.
float TopArea(const MeshData& mesh) {
  float area = 0;
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const auto at = [&](size_t corner) { return mesh.vertices[mesh.indices[i + corner]].position; };
    // Side walls may start at height 1 too, but a vertical face has no y in its cross product and
    // adds nothing.
    if (at(0).y == 1) area += glm::cross(at(1) - at(0), at(2) - at(0)).y / 2;
  }
  return area;
}

TEST(Subtract, LeavesTheSlabLessWhatTheCutterCovers) {
  // The first cutter spans heights 6 to 8, clear of the slab, and still takes 2 x 2 = 4 from 100,
  // so its footprint is what counts.
  const struct {
    const char* what;
    Vec3 at;
    float turn, side, left;
  } kCases[] = {
      {"a hole", {1, 7, 0}, 0, 2, 96},
      {"a turned hole", {0, 0, 1}, 30, 3, 91},
      {"a bite from the corner", {5, 0, 5}, 0, 4, 96},
      {"a miss", {9, 0, 0}, 45, 2, 100},
      {"everything", {0, 0, 0}, 10, 30, 0},
  };
  for (const auto& [what, at, turn, side, left] : kCases) {
    const SharedMesh rest =
        Subtract({{-5, 0, -5}, {5, 1, 5}}, *CubeMesh(), Compose(at, Euler(0, turn, 0), Vec3(side)));
    EXPECT_NEAR(TopArea(rest->Data()), left, 0.001f) << what;
  }
}

}  // namespace
}  // namespace engine

/*
 * Tests meshes that are built from plain arrays, from recipes of parts and bones, and by joining
 * the pieces of a body. Triangle() supplies a minimal array input, while Limbs() marks vertices by
 * colour, so that their mesh and bone can still be told after joining. Where two SharedMesh values
 * are compared, equal requests must return the same mesh.
 */
#include "engine/mesh/mesh.h"

#include "engine/mesh/combine.h"
#include "engine/mesh/recipe.h"
#include "support/game_test.h"

namespace engine {
namespace {

using MeshTest = GameTestBase;

// The corners are ordered so that (0, 0, 1) x (2, 0, 0) = (0, 2, 0), which makes the normal point
// up.
MeshData Triangle() {
  return {.vertices = {{.position = {0, 0, 0}}, {.position = {0, 0, 1}}, {.position = {2, 0, 0}}},
          .indices = {0, 1, 2}};
}

// Creates a mesh with a ball on each of these bones.
SharedMesh Limbs(std::vector<std::string> bones, uint8_t red) {
  Recipe recipe;
  for (const std::string& bone : bones) {
    // The part is added before its bone, so recipe.bones.size() is the index of that bone: 0, then
    // 1. Green keeps this index, and red tells the mesh.
    recipe.parts.push_back({.kind = ModelPart::Kind::Ball,
                            .half = Vec3(0.05f),
                            .colour = {red, recipe.bones.size(), 0},
                            .bone = uint8_t(recipe.bones.size())});
    recipe.bones.push_back({bone, Mat4(1)});
  }
  return MeshFromRecipe("limbs", std::move(recipe));
}

TEST_F(MeshTest, FromArraysGetsBoundsAndNormalsAndLosesBrokenTriangles) {
  MeshData data = Triangle();
  // The triangle 0, 1, 7 needs a vertex beyond the three, and the last 2 starts a triangle that
  // has no end. Both must be dropped.
  data.indices.insert(data.indices.end(), {0, 1, 7, 2});
  const Mesh mesh("triangle", data);

  EXPECT_EQ(mesh.SubMeshCount(), 1);
  EXPECT_THAT(mesh.Data().indices, ElementsAre(0, 1, 2));
  EXPECT_THAT(mesh.Data().Indices(1), IsEmpty());
  EXPECT_EQ(mesh.LocalBounds().Size(), Vec3(2, 0, 1));
  EXPECT_EQ(mesh.Data().vertices[0].Normal(), kUp);
}

TEST_F(MeshTest, PlaneFacesUpAndCubeOutwards) {
  const SharedMesh plane = PlaneMesh(), cube = CubeMesh();
  EXPECT_EQ(plane, PlaneMesh({10, 10}));
  for (size_t i = 0; i < plane->Data().vertices.size(); i++) {
    const Vertex& vertex = plane->Data().vertices[i];
    EXPECT_EQ(vertex.Normal(), kUp);
    // The ten units of width map to 0 to 1: x = -5 gives 0 and x = 5 gives 1.
    EXPECT_EQ(plane->Data().uvs[i], Vec2(vertex.position.x, vertex.position.z) / 10.0f + 0.5f);
  }
  EXPECT_EQ(cube->LocalBounds().Size(), kOne);
  // A corner lies half a unit along its normal. A face that looked inwards would give -0.5.
  for (const Vertex& vertex : cube->Data().vertices)
    EXPECT_EQ(glm::dot(vertex.Normal(), vertex.position), 0.5f);
}

// Parts that cover others come first, so that the GPU can skip the covered pixels.
TEST_F(MeshTest, PartsAreBakedFromTheOutside) {
  // The wall is listed first, yet its red of 1 must come last.
  const ModelPart wall{.colour = {1, 0, 0}}, lamp{.colour = {2, 0, 0}};
  const SharedMesh house = MeshFromRecipe("house", {.parts = {wall, lamp}});
  EXPECT_EQ(house->Data().vertices.front().red, 2);
  EXPECT_EQ(house->Data().vertices.back().red, 1);

  for (const auto kind : {ModelPart::Kind::Crown, ModelPart::Kind::Hedge}) {
    const ModelPart shrub{.kind = kind, .leaves = {.size = 0.2f, .count = 20, .gap = 1}};
    const SharedMesh mesh = MeshFromRecipe("shrub", {.parts = {shrub}});
    // Measures along the farthest axis, so that the first vertex, a leaf, can be compared with the
    // last one, in the core.
    const auto reach = [](const Vertex& vertex) {
      const Vec3 offset = glm::abs(vertex.position);
      return std::max({offset.x, offset.y, offset.z});
    };
    EXPECT_GT(reach(mesh->Data().vertices.front()), reach(mesh->Data().vertices.back()))
        << "its core must come last";
  }
}

TEST_F(MeshTest, BodyGroupsPiecesAndRemapsBonesAroundAMissingOne) {
  const SharedMesh top = Limbs({"spine", "wing", "arm"}, 1), hat = Limbs({"head"}, 2),
                   glove = Limbs({"arm"}, 3);
  const std::vector<BodyPiece> pieces = {{top, 0, 0}, {hat, 0, 1}, {glove, 0, 0}};
  // The skeleton has no wing, so that ball is left out. Group 0 then holds spine and arm of top
  // and arm of glove, three balls, and group 1 holds the one of hat. The two arms share one bone.
  const std::vector<std::string> skeleton = {"head", "arm", "spine"};
  const SharedMesh body = CombineBody(pieces, skeleton);

  EXPECT_EQ(body, CombineBody(pieces, skeleton));
  ASSERT_EQ(body->SubMeshCount(), 2);
  ASSERT_EQ(body->Bones().size(), 3u);
  const size_t ball = hat->Data().indices.size();
  EXPECT_EQ(body->Data().Indices(0).size(), 3 * ball);
  EXPECT_EQ(body->Data().Indices(1).size(), ball);
  const SharedMesh sources[] = {top, hat, glove};
  // Bone numbers change when pieces are joined, so names are compared. Red counts from 1 and green
  // is the bone's index in its source.
  for (const Vertex& vertex : body->Data().vertices)
    ASSERT_EQ(body->Bones()[vertex.bone].name, sources[vertex.red - 1]->Bones()[vertex.green].name);
}

}  // namespace
}  // namespace engine

/*
 * Checks an area trigger, an object that sticks to bones, and the merging of normals, each in a
 * small scene or on a bare mesh built for the test.
 */
#include "level/small_level_components.h"

#include "engine/mesh/mesh.h"
#include "support/game_test.h"
#include "support/physics_props.h"

namespace {

using SmallLevelComponents = GameTestBase;

TEST_F(SmallLevelComponents, AnAreaCollidesFromTheSecondColliderOn) {
  const Src_AreaChecker* area = props::Trigger("area", {0, 1, 0}, {4, 2, 4})->Add<Src_AreaChecker>();
  props::Character("first", {-1, 0, 0});
  Frames(2);
  EXPECT_FALSE(area->colliding);
  SceneObject* second = props::Character("second", {1, 0, 0})->Object();
  Frames(2);
  EXPECT_TRUE(area->colliding);
  second->SetPosition({9, 0, 0});
  Frames(2);
  EXPECT_FALSE(area->colliding);
}

TEST_F(SmallLevelComponents, AnObjectSticksToTheFirstOfTheNearestBones) {
  SceneObject* surface =
      Spawn(R"({"components": [{"type": "BendBoneSurface", "Transfrom_BoneRoot": "root"}], "nodes": [
    {"name": "root", "nodes": [
      {"name": "a", "at": [3, 0, 0], "nodes": [{"name": "a1", "at": [-2, 0, 0]}]}, {"name": "b", "at": [-1, 0, 0]}]},
    {"name": "leaf", "components": [{"type": "MoveWithBone", "BendBoneSurface": ""}]}]})");
  // The leaf is at the origin. Bone a1 is at 3 - 2 = 1 and b at -1, so both are 1 away, and a1
  // wins by coming first.
  SceneObject* leaf = surface->FindChild("leaf");
  Frames();
  EXPECT_EQ(leaf->Parent()->name, "a1");
  // Lifting a lifts a1 and the leaf by 2, and letting go must keep that place.
  surface->NeedChild("root/a")->SetPosition({3, 2, 0});
  leaf->Need<MoveWithBone>()->UnStick();
  EXPECT_EQ(leaf->Parent(), nullptr);
  EXPECT_AT(leaf->Position(), {0, 2, 0});
}

TEST_F(SmallLevelComponents, NormalsAtOnePlaceFoldInTheirOrder) {
  engine::MeshData mesh;
  for (const auto& [place, normal] :
       {std::pair{kZero, kRight}, {kZero, kUp}, {kZero, kForward}, {kOne, kUp}, {kOne, kDown}, {kUp, kUp}}) {
    mesh.vertices.push_back({.position = place});
    mesh.vertices.back().SetNormal(normal);
  }
  std::vector<engine::Vec4> tangents(5);
  RecalculateSmoothNormals::SaveSmoothNormalsByMesh(mesh, tangents);
  ASSERT_EQ(tangents.size(), 6u);
  // The sum is normalised after each normal: right and up give (0.7071, 0.7071, 0), and forward
  // makes it (0.5, 0.5, 0.7071). Adding the three at once would give 0.577 for each.
  EXPECT_AT(tangents[0], {0.5f, 0.5f, 0.7071f});
  EXPECT_AT(tangents[3], kZero);  // the two opposite normals at this point cancel out
  EXPECT_AT(tangents[5], kZero);  // this vertex had no tangent
}

}  // namespace

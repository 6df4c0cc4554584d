/*
 * Builds ready-made scene objects by adding a renderer with a stock mesh under the given parent;
 * the cube also gets a collider, the plane none.
 */
#include "engine/graphics/primitives.h"

#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"

namespace engine {

SceneObject* CreatePlane(SceneObject* parent) {
  SceneObject* plane = SceneObject::Create("Plane", parent);
  plane->Add<MeshRenderer>()->SetMesh(PlaneMesh());
  return plane;
}

SceneObject* CreateCube(SceneObject* parent) {
  SceneObject* cube = SceneObject::Create("Cube", parent);
  cube->Add<MeshRenderer>()->SetMesh(CubeMesh());
  cube->Add<BoxCollider>();
  return cube;
}

}  // namespace engine

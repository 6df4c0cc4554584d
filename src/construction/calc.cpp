/*
 * Measures the area of the mesh on an object's renderer; a renderer without a mesh counts as 0.
 */
#include "construction/calc.h"

#include "construction/pieces.h"
#include "engine/graphics/renderer.h"
#include "framework/vela/mesh_tool.h"

float Calc::CalcMeshTotalMesh(const SceneObject* obj) {
  const engine::SharedMesh& mesh = construction::RendererOf(obj, "the ground to measure")->GetMesh();
  return mesh ? MeshExtend::AreaOf(mesh->Data(), kOne) : 0;
}

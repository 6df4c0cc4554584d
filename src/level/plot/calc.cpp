/*
 * Measures a mesh's area at a scale of one; an object whose renderer has no mesh gives 0.
 */
#include "level/plot/calc.h"

#include "engine/graphics/renderer.h"
#include "framework/vela/mesh_tool.h"
#include "level/plot/pieces.h"

float Calc::CalcMeshTotalMesh(const SceneObject* obj) {
  const engine::SharedMesh& mesh = construction::RendererOf(obj, "the ground to measure")->GetMesh();
  return mesh ? MeshExtend::AreaOf(mesh->Data(), kOne) : 0;
}

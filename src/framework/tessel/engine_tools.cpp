/*
 * Helpers that search the loaded scene, attach click listeners, switch objects on or off, and
 * convert vertex positions to world space.
 */
#include "framework/tessel/engine_tools.h"

#include "engine/interface/pointer.h"
#include "engine/scene/scenes.h"

namespace Tessel {

SceneObject* EngineTools::FindChildNameInScene(std::string_view name) {
  for (const SceneObject* root : engine::SceneRoots()) {
    if (SceneObject* found = root->FindInChildren(name)) return found;
  }
  return nullptr;
}

void EngineTools::AddSimpleBtnClickEvent(SceneObject* obj, std::function<void()> action) {
  if (!obj) return;
  obj->GetOrAdd<engine::PointerEntries>()->Add(
      engine::PointerEventKind::Click,
      [action = std::move(action)](const engine::PointerEvent&) { action(); });
}

bool EngineTools::SetActiveNotOffen(SceneObject* ts, bool on) {
  if (!ts || ts->IsActiveSelf() == on) return false;
  ts->SetActive(on);
  return on;
}

// Scale comes first, then rotation, then the offset. Without rotation, vertex (1, 0, 0) at world
// scale 2 on an object at (5, 0, 0) gives (7, 0, 0).
Vec3 EngineTools::CalcRotatedVertexPos(const SceneObject* ts, Vec3 vertexPos) {
  return ts->Position() + ts->Rotation() * (vertexPos * ts->WorldScale());
}

}  // namespace Tessel

#pragma once

#include <functional>
#include <string_view>

#include "framework/engine_names.h"

namespace Tessel {

class EngineTools {
 public:
  // The first match among the descendants, depth first, including hidden ones. Null if `ts` is null.
  static SceneObject* FindChildName(const SceneObject* ts, std::string_view name) {
    return ts ? ts->FindInChildren(name) : nullptr;
  }
  static SceneObject* FindChildContainName(const SceneObject* ts, std::string_view text) {
    return ts ? ts->FindContaining(text) : nullptr;
  }
  static SceneObject* FindChildNameInScene(std::string_view name);  // searches the roots' descendants only

  // Each call adds another listener.
  static void AddSimpleBtnClickEvent(SceneObject* obj, std::function<void()> action);

  // Returns true only if this call activated the object.
  static bool SetActiveNotOffen(SceneObject* ts, bool on);

  static Vec3 CalcRotatedVertexPos(const SceneObject* ts, Vec3 vertexPos);
};

}  // namespace Tessel

using Tessel::EngineTools;

#pragma once

#include "framework/engine_names.h"

namespace engine {
class PaintBrush;
}

// Sits on a tool beside its brush, and joins the brush's dabs to one trail however fast the tool moves.
class Src_PaintContinuityDecal : public Component {
 public:
  bool preview = false;  // only aims: the line leaves no paint
  int priority = 0;      // hits are painted as they come, so it orders nothing

  void Decal();           // paints the way since the last call of either
  void UpdatePosition();  // skips it

  SceneObject* Root() const { return root; }
  void SetRoot(SceneObject* object);  // whose brushes paint; none: those of its own object
  void ClearHitCache() { hitCache.clear(); }

  static void Describe(Type<Src_PaintContinuityDecal>& type);
  void OnStart() override { UpdatePosition(); }

 private:
  Ref<SceneObject> root;
  std::vector<Ref<engine::PaintBrush>> hitCache;
  Vec3 lastPosition{};
};

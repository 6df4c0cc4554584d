#pragma once

#include "framework/engine_names.h"

namespace engine {
class PaintBrush;
}

// Added to a tool with brushes. Joins their dabs into one trail, however fast the tool moves.
class Src_PaintContinuityDecal : public Component {
 public:
  bool preview = false;  // if set, Decal paints nothing
  int priority = 0;      // has no effect: hits are painted in the order they are made

  void Decal();           // paints from the last position to the current one
  void UpdatePosition();  // sets the last position to the current one, without painting

  SceneObject* Root() const { return root; }
  void SetRoot(SceneObject* object);  // the owner of the brushes; null means this object
  void ClearHitCache() { hitCache.clear(); }

  static void Describe(Type<Src_PaintContinuityDecal>& type);
  void OnStart() override { UpdatePosition(); }

 private:
  Ref<SceneObject> root;
  std::vector<Ref<engine::PaintBrush>> hitCache;
  Vec3 lastPosition{};
};

/*
 * Hands a world object over to the canvas: it is rescaled, put on the interface layer, reparented
 * and placed, and FlyToInterface then tweens it to its new parent's origin.
 */
#include "views/fly_to_interface.h"

#include "engine/interface/canvas.h"
#include "engine/routines/tween.h"
#include "framework/tag_layer.h"
#include "framework/tessel/ui.h"

namespace {
constexpr float kRestSeconds = 1;
}

void PutOnInterface(Ref<SceneObject> object, Vec3 worldPos, SceneObject* node) {
  object->SetLocalScale(object->LocalScale() / engine::kCanvasUnit);
  object->SetLayerOfSubtree(TagLayer::layer_UI());
  object->SetParent(node, /*keepWorld=*/false);
  object->SetPosition(UI::WorldPosConvertToScreenPos(worldPos));
}

void FlyToInterface(Ref<SceneObject> object, Vec3 worldPos, SceneObject* node, float seconds,
                    std::function<void()> onArrival) {
  PutOnInterface(object, worldPos, node);
  // The target is the local zero point, so the object still ends at `node` if that moves
  // meanwhile.
  engine::Tween::LocalMove(object, kZero, seconds)
      .SetDelay(kRestSeconds)
      .SetEase(engine::Ease::InQuad)
      .OnComplete([=] {
        Destroy(object);
        onArrival();
      });
}

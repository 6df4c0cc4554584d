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
  object->SetParent(node, false);
  object->SetPosition(UI::WorldPosConvertToScreenPos(worldPos));
}

void FlyToInterface(Ref<SceneObject> obj, Vec3 worldPos, SceneObject* node, float duration,
                    std::function<void()> callback, engine::Ease ease, bool isDestroy) {
  PutOnInterface(obj, worldPos, node);
  engine::Tween::LocalMove(obj, kZero, duration).SetDelay(kRestSeconds).SetEase(ease).OnComplete([=] {
    if (isDestroy) Destroy(obj);
    if (callback) callback();
  });
}

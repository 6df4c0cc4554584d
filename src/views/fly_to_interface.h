#pragma once

#include <functional>

#include "engine/routines/ease.h"
#include "framework/engine_names.h"

// Hangs an object of the world on `node` of the interface, as large as before and where `worldPos` is seen.
void PutOnInterface(Ref<SceneObject> object, Vec3 worldPos, SceneObject* node);

// Puts it on the interface, where it rests for a second and then flies to `node`.
void FlyToInterface(Ref<SceneObject> obj, Vec3 worldPos, SceneObject* node, float duration,
                    std::function<void()> callback, engine::Ease ease, bool isDestroy);

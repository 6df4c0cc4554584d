#pragma once

#include <functional>

#include "framework/engine_names.h"

// Hangs an object of the world on `node` of the interface, as large as before and where `worldPos` is seen.
void PutOnInterface(Ref<SceneObject> object, Vec3 worldPos, SceneObject* node);

// Puts it on the interface, where it rests for a second, flies to `node` and is destroyed.
void FlyToInterface(Ref<SceneObject> object, Vec3 worldPos, SceneObject* node, float seconds,
                    std::function<void()> onArrival);

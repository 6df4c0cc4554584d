#pragma once

#include <functional>

#include "framework/engine_names.h"

// Moves an object from the world to the interface, as a child of `node`. The object keeps its size, and
// appears where `worldPos` is on the screen.
void PutOnInterface(Ref<SceneObject> object, Vec3 worldPos, SceneObject* node);

// Moves an object to the interface, where it rests for a second, flies to `node` and is destroyed.
void FlyToInterface(Ref<SceneObject> object, Vec3 worldPos, SceneObject* node, float seconds,
                    std::function<void()> onArrival);

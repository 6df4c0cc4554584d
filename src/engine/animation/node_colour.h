#pragma once

#include "engine/scene/scene_object.h"

// Finds the component whose alpha or colour a clip changes, and sets its colour.
namespace engine {

Component* FindFading(SceneObject* node);  // in the interface a CanvasGroup (added if missing), else as below
Component* FindColoured(SceneObject* node);  // an image, text, mark or renderer; may be null
Color ColourOf(const Component* found);
void SetColour(Component* found, Color colour);

}  // namespace engine

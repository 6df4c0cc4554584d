#pragma once

#include "engine/scene/scene_object.h"

// Finds the component whose alpha or colour a clip changes, and sets its colour.
namespace engine {

// Returns the CanvasGroup of an interface node. For other nodes the same as FindColoured.
Component* FindOrAddFading(SceneObject* node);
Component* FindColoured(SceneObject* node);  // an image, text, mark or renderer; may be null
Color ColourOf(const Component* found);
void SetColour(Component* found, Color colour);

}  // namespace engine

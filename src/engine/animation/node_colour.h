#pragma once

#include "engine/scene/scene_object.h"

// Finds the component whose alpha or colour a clip changes, and sets its colour.
namespace engine {

// For an interface node, returns its CanvasGroup, and adds one if it has none. For other nodes, does the same
// as FindColoured.
Component* FindOrAddFading(SceneObject* node);
Component* FindColoured(SceneObject* node);  // an image, text, mark or renderer; may be null
Color ColourOf(const Component* found);
void SetColour(Component* found, Color colour);

}  // namespace engine

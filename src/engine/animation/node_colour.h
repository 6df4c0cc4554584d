#pragma once

#include "engine/scene/scene_object.h"

// Where the alpha and colour curves of a clip go.
namespace engine {

Component* FindFading(SceneObject* node);  // a renderer; in the interface the node's group, added if need be
Component* FindColoured(SceneObject* node);  // a renderer, an image or a text
Color ColourOf(const Component* found);
void SetColour(Component* found, Color colour);

}  // namespace engine

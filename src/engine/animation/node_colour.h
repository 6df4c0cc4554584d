#pragma once

#include "engine/scene/scene_object.h"

// Where the alpha and colour curves of a clip go.
namespace engine {

Component* FindFading(SceneObject* node);    // as below; in the interface the node's group, added if need be
Component* FindColoured(SceneObject* node);  // an image, a text, a mark or a renderer
Color ColourOf(const Component* found);
void SetColour(Component* found, Color colour);

}  // namespace engine

/*
 * Gives animation one way to read and write a colour or alpha, whichever component of a node holds
 * it. The finders choose a component in a fixed order, and ColourOf and SetColour then recover its
 * type by trying casts. Their last cast is unchecked, so both need a non-null component that came
 * from a finder.
 */
#include "engine/animation/node_colour.h"

#include "engine/graphics/ground.h"
#include "engine/graphics/renderer.h"
#include "engine/interface/canvas.h"
#include "engine/interface/graphic.h"

namespace engine {

Component* FindOrAddFading(SceneObject* node) {
  if (node->Get<Rectangle>()) return node->GetOrAdd<CanvasGroup>();
  return FindColoured(node);
}

Component* FindColoured(SceneObject* node) {
  if (Graphic* graphic = node->Get<Graphic>()) return graphic;
  if (GroundMark* mark = node->Get<GroundMark>()) return mark;
  return node->Get<Renderer>();
}

Color ColourOf(const Component* found) {
  // Only the alpha counts for a group; SetColour likewise ignores red, green and blue.
  if (const auto* group = dynamic_cast<const CanvasGroup*>(found)) return Color().WithAlpha(group->Alpha());
  if (const auto* graphic = dynamic_cast<const Graphic*>(found)) return graphic->Colour();
  if (const auto* mark = dynamic_cast<const GroundMark*>(found)) return mark->colour;
  return static_cast<const Renderer*>(found)->Tint();
}

void SetColour(Component* found, Color colour) {
  if (auto* group = dynamic_cast<CanvasGroup*>(found)) return group->SetAlpha(colour.a);
  if (auto* graphic = dynamic_cast<Graphic*>(found)) return graphic->SetColour(colour);
  if (auto* renderer = dynamic_cast<Renderer*>(found)) return renderer->SetTint(colour);
  static_cast<GroundMark*>(found)->colour = colour;
}

}  // namespace engine

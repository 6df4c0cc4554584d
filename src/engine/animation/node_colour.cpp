#include "engine/animation/node_colour.h"

#include "engine/graphics/renderer.h"
#include "engine/interface/canvas.h"
#include "engine/interface/graphic.h"

namespace engine {

Component* FindFading(SceneObject* node) {
  if (node->Get<Rectangle>()) return node->GetOrAdd<CanvasGroup>();
  return node->Get<Renderer>();
}

Component* FindColoured(SceneObject* node) {
  if (Graphic* graphic = node->Get<Graphic>()) return graphic;
  return node->Get<Renderer>();
}

Color ColourOf(const Component* found) {
  if (const auto* group = dynamic_cast<const CanvasGroup*>(found)) return Color().WithAlpha(group->Alpha());
  if (const auto* graphic = dynamic_cast<const Graphic*>(found)) return graphic->Colour();
  return static_cast<const Renderer*>(found)->Tint();
}

void SetColour(Component* found, Color colour) {
  if (auto* group = dynamic_cast<CanvasGroup*>(found)) return group->SetAlpha(colour.a);
  if (auto* graphic = dynamic_cast<Graphic*>(found)) return graphic->SetColour(colour);
  static_cast<Renderer*>(found)->SetTint(colour);
}

}  // namespace engine

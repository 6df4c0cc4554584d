#include "views/window_shade.h"

#include "engine/assets/describe.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/routines/tween.h"

namespace {

using engine::CanvasGroup;
using engine::Image;

constexpr float kSeconds = 0.2f;
constexpr float kNextFollowsSeconds = 0.03f;
constexpr int kBelowAllViews = -1;

PerRun<Ref<CanvasGroup>> dusk;  // what the last window has left; its alpha is all of its darkness

engine::Tween Fade(CanvasGroup* group, float from, float to) {
  engine::KillTweens(group);
  group->SetAlpha(from);
  return engine::Tween::Float(
             group, [group] { return group->Alpha(); }, [group](float alpha) { group->SetAlpha(alpha); }, to,
             kSeconds)
      .SetEase(engine::Ease::Linear);
}

void Brighten(float from) {
  Fade(*dusk, from, 0).SetDelay(kNextFollowsSeconds).OnComplete([left = *dusk] { Destroy(left->Object()); });
}

}  // namespace

DESCRIBED(WindowShade);

void WindowShade::OnEnable() {
  const float full = Need<Image>()->Colour().a;
  const float left = *dusk ? (*dusk)->Alpha() : 0;
  const float taken = std::min(left, full);
  if (*dusk) Brighten((left - taken) / (1 - taken));
  Fade(Object()->GetOrAdd<CanvasGroup>(), full > 0 ? taken / full : 1, 1);
}

void WindowShade::OnDisable() {
  const Color colour = Need<Image>()->Colour();
  SceneObject* left = SceneObject::Create("dusk");
  left->Add<engine::Canvas>()->order = kBelowAllViews;
  left->Add<Image>()->SetColour(colour.WithAlpha(1));
  left->Need<Image>()->SetCatchesTouches(false);
  dusk = left->Add<CanvasGroup>();
  Brighten(colour.a * Need<CanvasGroup>()->Alpha());
}

/*
 * Fades the dark background of a window, and hands the darkness on when one window follows
 * another. A shade that is disabled leaves behind an independent copy, which fades out and
 * destroys itself. A shade enabled meanwhile takes over as much of that darkness as its own colour
 * allows, so the screen doesn't flicker.
 */
#include "views/window_shade.h"

#include "engine/assets/describe.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"

namespace {

using engine::CanvasGroup;
using engine::Image;

constexpr float kSeconds = 0.2f;
// The copy waits this long at full strength, so a window that opens right afterwards can take over
// all of it.
constexpr float kNextFollowsSeconds = 0.03f;
constexpr int kBelowAllViews = -1;

PerRun<Ref<CanvasGroup>> dusk;  // the fading shade that the last closed window left behind

// This isn't a tween, because a new level stops all tweens, and the screen would stay dark.
Routine Fading(Ref<CanvasGroup> group, float from, float to) {
  group->SetAlpha(from);
  if (to == 0) co_await Seconds(kNextFollowsSeconds);
  for (; group->Alpha() != to; co_await NextFrame())
    group->SetAlpha(
        engine::MoveTowards(group->Alpha(), to, std::abs(to - from) * Time::FrameSeconds() / kSeconds));
  if (to == 0) Destroy(group->Object());
}

void Fade(CanvasGroup* group, float from, float to) {
  group->StopAllRoutines();
  group->StartRoutine(Fading(group, from, to));
}

}  // namespace

DESCRIBED(WindowShade);

void WindowShade::OnEnable() {
  const float full = Need<Image>()->Colour().a;
  const float left = *dusk ? (*dusk)->Alpha() : 0;
  // If 0.8 is left and this shade's full alpha is 0.6, it takes 0.6 and starts at 1. The copy
  // drops to 0.2 / 0.4 = 0.5, and both together still give 1 - 0.4 * 0.5 = 0.8.
  const float taken = std::min(left, full);
  if (*dusk) Fade(*dusk, (left - taken) / (1 - taken), 0);
  Fade(Object()->GetOrAdd<CanvasGroup>(), full > 0 ? taken / full : 1, 1);
}

void WindowShade::OnDisable() {
  const Color colour = Need<Image>()->Colour();
  SceneObject* left = SceneObject::Create("dusk");
  left->Add<engine::Canvas>()->order = kBelowAllViews;
  // Opaque, because the group's alpha carries the whole darkness: a colour of 0.6 closed halfway
  // through its fade starts at 0.3.
  left->Add<Image>()->SetColour(colour.WithAlpha(1));
  left->Need<Image>()->SetCatchesTouches(false);
  dusk = left->Add<CanvasGroup>();
  Fade(*dusk, colour.a * Need<CanvasGroup>()->Alpha(), 0);
}

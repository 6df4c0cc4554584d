/*
 * Creates two kinds of visual feedback from built-in templates: a timed stream of flying icons,
 * and an effect that scales an object each time it is enabled.
 */
#include "views/pop_effects.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/particles/effect_player.h"
#include "engine/particles/particle_emitter.h"
#include "framework/tessel/alive_duration.h"
#include "framework/tessel/ui.h"

void PopEffectStatic::AddFlyToEffect(SceneObject* startTs, SceneObject* targetTs,
                                     std::shared_ptr<engine::Sprite> sprite, float flyNumPerSec,
                                     float duration) {
  if (!startTs) return;
  const Ref<SceneObject> stream =
      Copy(engine::BuiltIn("PopFeedback/ParticleItemFly"), UI::container(), startTs->Position());
  auto* emitter = stream->Need<engine::ParticleEmitter>();
  emitter->attractor = targetTs;
  emitter->rate = flyNumPerSec;
  // Without a sprite the emitter keeps the one from its template.
  if (sprite) emitter->sprite = std::move(sprite);
  // Removes the need for a caller to keep or stop the stream.
  stream->Add<AliveDuration>()->setDuration(duration);
}

void PopFeedbackCom::Describe(Type<PopFeedbackCom>& type) {
  type.Fields<&PopFeedbackCom::popType>();
  type.Field("_popFeedbackObj", &PopFeedbackCom::_popFeedbackObj);  // makes a copy refer to its own effect
}
DESCRIBED(PopFeedbackCom);

void PopFeedbackCom::OnEnable() {
  // The effect is copied only the first time and used again at each later showing.
  if (!_popFeedbackObj) _popFeedbackObj = Copy(engine::BuiltIn("PopFeedback/PopFeedbackAniObj"), Object());
  // The child is found by the enumerator's name, so renaming a PopType value means renaming that
  // child too.
  const Ref<SceneObject> kind = _popFeedbackObj->NeedInChildren(EnumName(popType));
  auto* player = kind->Need<engine::EffectPlayer>();
  for (engine::Effect& effect : player->effects) {
    // Scaling effects must act on this object instead of the template's own target, and this has
    // to be set before Play.
    if (effect.Scales()) effect.target = Object();
  }
  // When this object is shown again, its effect isn't enabled yet. Play then does nothing, so the effect must
  // start itself.
  player->playsWhenShown = true;
  player->Play();
}

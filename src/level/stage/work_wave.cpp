/*
 * Sends a circle outwards from where the player stood when the wave began. Over adds the wave to
 * the step or returns the one already there, Begin collects the materials that show a painted
 * mask, and Spread passes them the growing radius in every frame. Take and Bring delay each piece
 * by SecondsUntil, counted from their own call, so they keep pace with the circle only if called
 * as it starts.
 */
#include "level/stage/work_wave.h"

#include "engine/graphics/renderer.h"
#include "engine/painting/paintable.h"
#include "engine/routines/tween.h"
#include "engine/scene/active_list.h"
#include "level/roles/src_player_control.h"
#include "level/stage/work_props.h"
#include "level/work/base_step_class.h"

using engine::Tween;

namespace {

// The wave spreads faster and faster, over the whole plot.
constexpr float kReach = 24, kReachSeconds = 0.8f;

constexpr float kDropFrom = 0.02f, kDropHeight = 1.6f, kDropSeconds = 0.3f;

}  // namespace

WorkWave& WorkWave::Over(BaseStepClass& step) {
  if (auto* begun = step.Get<WorkWave>()) return *begun;
  auto* wave = step.Add<WorkWave>();
  wave->Begin(step.player->Object()->Position());
  return *wave;
}

void WorkWave::Begin(Vec3 from) {
  from_ = from;
  std::vector<const engine::Texture*> masks;
  for (engine::Paintable* paintable : engine::ActiveList<engine::Paintable>::All())
    masks.push_back(paintable->Mask().get());
  // Looks at all renderers, because some show a mask without being painted themselves.
  for (engine::Renderer* renderer : engine::Renderer::All()) {
    for (int slot = 0; slot < renderer->MaterialCount(); ++slot) {
      const engine::Texture* mask = renderer->SharedMaterial(slot)->Mask().get();
      // Only matching slots ask for the renderer's own material, as the wave's values are written
      // into it.
      if (mask && std::ranges::count(masks, mask) > 0) painted_.push_back(renderer->OwnMaterial(slot));
    }
  }
  StartRoutine(Spread());
}

Routine WorkWave::Spread() {
  for (float seconds = 0; seconds < kSeconds;) {
    seconds += Time::FrameSeconds();
    // The radius grows with the square of the time: 6 after 0.4 seconds, 24 after 0.8.
    // SecondsUntil is the inverse, so both must change together.
    const float share = seconds / kReachSeconds;
    for (const auto& material : painted_)
      material->SetColour("_Wave", {from_.x, from_.z, kReach * share * share, 1});
    co_await NextFrame();
  }
  // The wave has cut all leaves of the trimmed plants, so they needn't be drawn any more.
  for (const auto& material : painted_) {
    if (material->shader == engine::Shader::Hidden) material->SetFloat("_CutAll", 0);
  }
}

float WorkWave::SecondsUntil(const SceneObject* piece) const {
  return kReachSeconds * std::sqrt(Length(Flat(piece->Position() - from_)) / kReach);
}

void WorkWave::Take(SceneObject* piece) const {
  if (piece) Dismiss(piece, SecondsUntil(piece));
}

void WorkWave::Bring(SceneObject* piece) const {
  // The present scale and place are the targets, so they are read before the piece is made tiny
  // and lifted. A call during the drop would take halfway values for them.
  const Vec3 scale = piece->LocalScale(), place = piece->LocalPosition();
  piece->SetActive(true);
  piece->SetLocalScale(scale * kDropFrom);
  piece->SetLocalPosition(place + kUp * kDropHeight);
  const float delay = SecondsUntil(piece);
  Tween::Scale(piece, scale, kDropSeconds).SetDelay(delay);
  Tween::LocalMove(piece, place, kDropSeconds).SetDelay(delay).SetEase(engine::Ease::InQuad);
}

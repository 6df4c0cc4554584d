/*
 * Turns texel counts of masks into a progress value from 0 to 1 and adds a bonus near the goal.
 * Init takes the first count and reads the settings, so it has to run before SelfFixedUpdate,
 * which raises m_addProgress and counts again.
 */
#include "level/work/surface/src_paint_counter.h"

#include "engine/assets/describe.h"
#include "engine/painting/paintable.h"
#include "engine/scene/active_list.h"
#include "level/play_manager.h"
#include "level/views/view_game_ui.h"
#include "state/tables/new_config.h"

using engine::Paintable;

namespace {
constexpr float kTopUpSeconds = 1;
}

void Src_PaintCounter::Init() {
  // Cleared before the count below, because SetProgress adds it to the result.
  m_addProgress = 0;
  dt = 0;
  SetProgress(false);
  obstaclePercent = m_curProgress;
  targetAutoNum = NewConfig::CommonValue("auto_num");
  percentAutoNum = NewConfig::CommonValue("auto_num_pers") * (100 - obstaclePercent) / 100;
}

void Src_PaintCounter::SetProgress(bool isAlpha) {
  int64_t total = 0, covered = 0;
  const auto count = [&](Paintable* mask) {
    const Paintable::Counts counts = mask ? mask->Count() : Paintable::Counts{};
    total += counts.total;
    covered += counts.a;
  };
  if (counters.empty()) std::ranges::for_each(engine::ActiveList<Paintable>::All(), count);
  std::ranges::for_each(counters, count);

  // The first total that isn't zero is kept as the divisor for all later counts. While it is zero,
  // the progress stays as it was.
  if (totalCountPixel == 0) totalCountPixel = total;
  if (totalCountPixel <= 0) return;
  const float share = ShareOf(isAlpha ? totalCountPixel - covered : covered, totalCountPixel);
  // Rounds down to whole percent before the bonus is added: a share of 0.257 with a bonus of 0.1
  // gives 0.35.
  m_curProgress = std::min(1.f, m_addProgress + std::floor(share * 100) / 100);
}

void Src_PaintCounter::SelfFixedUpdate(float curProgress, float targetProgress, bool onRoom) {
  // Outside the room or below the threshold the timer pauses and keeps its value.
  if (!onRoom || ShareOf(curProgress, targetProgress) < targetAutoNum) return;
  dt += Time::StepSeconds();
  if (dt < kTopUpSeconds) return;
  dt = 0;
  m_addProgress += percentAutoNum;
  SetProgress(false);
  if (const PlayManager* level = PlayManager::instance)
    level->gameUI->SetPaintProgress(std::min(percentAutoNum + curProgress, 1.f), targetProgress, true);
}

void Src_PaintCounter::Describe(Type<Src_PaintCounter>& type) {
  type.Fields<&Src_PaintCounter::counters, &Src_PaintCounter::decimalPlaces>();
}
DESCRIBED(Src_PaintCounter);

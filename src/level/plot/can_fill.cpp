#include "level/plot/can_fill.h"

#include "engine/assets/describe.h"
#include "level/play_manager.h"
#include "level/work/base_step_class.h"

namespace {
constexpr float kRisePerSecond = 0.6f;
constexpr float kFirstDepth = 0.3f;   // the contents start this much lower; any deeper, they would be hidden
constexpr float kFirstWidth = 0.84f;  // the contents start this narrow, like the can's lower part
}  // namespace

DESCRIBED(CanFill);

void CanFill::OnStart() {
  const PlayManager* level = PlayManager::instance;
  heap_ = level ? Object()->FindChild(EnumName(level->currentStepType)) : nullptr;
  if (!heap_) heap_ = Object()->NeedChild(0);
}

void CanFill::OnFrame() {
  const BaseStepClass* step = PlayManager::instance ? PlayManager::instance->currentStepClass.Get() : nullptr;
  const float thrown = step ? Clamp01(step->progressPart2 * 2) : 0;
  if (thrown <= shown_) return;
  shown_ = std::min(thrown, shown_ + kRisePerSecond * Time::FrameSeconds());
  heap_->SetActive(true);
  heap_->SetLocalPosition(kDown * (kFirstDepth * (1 - shown_)));
  heap_->SetLocalScale(Vec3(Lerp(kFirstWidth, 1.f, shown_)));
}

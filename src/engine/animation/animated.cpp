#include "engine/animation/animated.h"

#include "engine/animation/animator_controller.h"
#include "engine/assets/assets.h"
#include "engine/debug/log.h"
#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

namespace engine {
namespace {
// Disabled components leave a null, which the next frame removes.
PerRun<std::vector<Animated*>> live;
PerRun<size_t> shown;  // how many components in `live` have been animated in this frame
}  // namespace

void Animated::OnEnable() {
  listIndex_ = live->size();
  live->push_back(this);
}

void Animated::OnDisable() { (*live)[listIndex_] = nullptr; }

void Animated::RunAll() {
  if (std::erase(*live, nullptr) > 0) {
    for (size_t i = 0; i < live->size(); i++) (*live)[i]->listIndex_ = i;
  }
  shown = 0;
  RunNewcomers();
}

void Animated::RunNewcomers() {
  // An event may enable more components, which this loop then animates too. The limit ends the loop if two
  // components keep enabling each other.
  constexpr size_t kMaxNewcomers = 1024;
  std::vector<Animated*>& list = *live;
  const size_t bound = list.size() + kMaxNewcomers;
  for (size_t i = *shown; i < std::min(list.size(), bound); i++) {
    Animated* animated = list[i];
    if (!animated) continue;
    Guarded(animated->Object(), [&] { animated->Animate(Time::FrameSeconds()); });
  }
  shown = list.size();
}

void detail::AddAnimationLoaders() {
  AddAssetLoader({.extension = ".motion", .load = [](AssetSource& source) -> std::shared_ptr<Asset> {
                    return Motion::Read(*source.json, source.File());
                  }});
  AddAssetLoader({.extension = ".controller", .load = [](AssetSource& source) -> std::shared_ptr<Asset> {
                    return AnimatorController::Read(*source.json, source.File());
                  }});
}

}  // namespace engine

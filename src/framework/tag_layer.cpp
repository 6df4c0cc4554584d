/*
 * Looks up layer numbers by name and keeps them by slot.
 */
#include "framework/tag_layer.h"

#include <array>

#include "engine/scene/per_run.h"
#include "engine/scene/project.h"

namespace {

constexpr int kUnknown = -1;

struct LayerCache {
  LayerCache() { numbers.fill(kUnknown); }

  std::array<int, 32> numbers;
};
engine::PerRun<LayerCache> cache;

}  // namespace

int TagLayer::Cached(int slot, std::string_view name) {
  int& number = cache->numbers[slot];
  // A missing layer also gives -1, so it is looked up again on each call.
  if (number == kUnknown) number = engine::LayerNumber(name);
  return number;
}

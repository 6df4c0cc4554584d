#include "engine/scene/per_run.h"

#include <vector>

namespace engine::detail {
namespace {

struct Used {
  void (*reset)(void*);
  void* state;
};

std::vector<Used>& UsedInThisRun() {
  static std::vector<Used> used;
  return used;
}

}  // namespace

void AtRunEnd(void (*reset)(void*), void* state) { UsedInThisRun().push_back({reset, state}); }

void EndRun() {
  // A destructor may use state that was already reset, which adds the state to the list again.
  std::vector<Used>& used = UsedInThisRun();
  while (!used.empty()) {
    const Used last = used.back();
    used.pop_back();
    last.reset(last.state);
  }
}

}  // namespace engine::detail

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
  // A destructor may use other state again, which then joins the list once more.
  std::vector<Used>& used = UsedInThisRun();
  while (!used.empty()) {
    const Used last = used.back();
    used.pop_back();
    last.reset(last.state);
  }
}

}  // namespace engine::detail

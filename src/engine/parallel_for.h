#pragma once

#include <cstddef>
#include <functional>

namespace engine {

// Calls `work` with each number below `count`, on this thread and a few others, and returns when all calls
// are done. For heavy computations during a scene change: `work` must not throw, log or touch the scene.
void ParallelFor(size_t count, const std::function<void(size_t)>& work);

}  // namespace engine

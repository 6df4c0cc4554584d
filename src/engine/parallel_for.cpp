/*
 * Shares numbered pieces of work between the calling thread and at most three helpers.
 */
#include "engine/parallel_for.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace engine {
namespace {

constexpr size_t kMaxThreads = 4;
constexpr size_t kPiecesWorthAThread = 4;

}  // namespace

void ParallelFor(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  const auto takeTurns = [&] {
    // The atomic increment gives each number to just one thread, and a quick thread simply takes
    // more.
    for (size_t piece = next++; piece < count; piece = next++) work(piece);
  };
  static const size_t cores = std::thread::hardware_concurrency();
  // Seven pieces give no helper, eight give one. An unknown core count is 0, which leaves
  // everything to this thread.
  const size_t threads = std::min({cores, kMaxThreads, count / kPiecesWorthAThread});
  std::vector<std::thread> helpers;
  for (size_t i = 1; i < threads; i++) helpers.emplace_back(takeTurns);
  takeTurns();
  for (std::thread& helper : helpers) helper.join();
}

}  // namespace engine

/*
 * Sorts 20,000 numbers and compares the time with the usual one: 4.5 ms gives 3, and 1 ms gives 1.
 */
#include "support/machine_speed.h"

#include <algorithm>
#include <chrono>
#include <random>
#include <vector>

namespace {

constexpr int kNumbers = 20'000;
constexpr double kUsualMilliseconds = 1.5;  // with sanitizers

}  // namespace

double MachineSlowness() {
  using Clock = std::chrono::steady_clock;
  static std::vector<unsigned> numbers(kNumbers);
  const Clock::time_point start = Clock::now();
  // A new generator with the default seed makes each call sort the same numbers.
  std::ranges::generate(numbers, std::minstd_rand());
  std::ranges::sort(numbers);
  const std::chrono::duration<double, std::milli> taken = Clock::now() - start;
  return std::max(1.0, taken.count() / kUsualMilliseconds);
}

/*
 * Draws the random numbers for Random from one source per run. Range takes a share from NextShare,
 * which uses up scripted shares before it asks the generator, and the other draws build on Range.
 * NewGuid stands apart and touches neither.
 */
#include "engine/scene/random.h"

#include <cstdio>
#include <deque>
#include <random>

#include "engine/scene/per_run.h"

namespace engine {
namespace {

struct Source {
  std::mt19937_64 numbers;  // its sequence is the same on every platform; the standard distributions are not
  std::deque<float> scripted;
};

PerRun<Source> source;

// From 0 to 1, both included.
double NextShare() {
  // A double holds 53 bits exactly, and dividing by the largest such number lets the share reach
  // 1.
  constexpr uint64_t kLargest = (uint64_t{1} << 53) - 1;
  if (source->scripted.empty()) return static_cast<double>(source->numbers() & kLargest) / kLargest;
  const float share = source->scripted.front();
  source->scripted.pop_front();
  return share;
}

}  // namespace

void Random::Seed(uint64_t seed) { source->numbers.seed(seed); }

void Random::Script(std::initializer_list<float> shares) { source->scripted = shares; }

int Random::Range(int from, int to) {
  if (from == to) return from;
  const int64_t count = std::abs(int64_t{to} - from);
  // A share of 1 would give `to` itself, hence the limit. Range(0, 3) with a share of 0.5 gives 1,
  // Range(3, 0) gives 2.
  const int64_t offset = std::min(static_cast<int64_t>(NextShare() * static_cast<double>(count)), count - 1);
  return static_cast<int>(to > from ? from + offset : from - offset);
}

float Random::Range(float from, float to) {
  return static_cast<float>(from + (double{to} - from) * NextShare());
}

Vec2 Random::InsideCircle() {
  const float angle = Range(0.f, 2 * kPi);
  // Area grows with the square of the radius, so without the root the points would crowd at the
  // centre.
  return Vec2(std::cos(angle), std::sin(angle)) * std::sqrt(Value());
}

Vec3 Random::InsideSphere() {
  const float angle = Range(0.f, 2 * kPi);
  const float height = Range(-1.f, 1.f);
  const float ring = std::sqrt(1 - height * height);
  return Vec3(ring * std::cos(angle), height, ring * std::sin(angle)) * std::cbrt(Value());
}

std::string NewGuid() {
  std::random_device system;
  const uint32_t a = system(), b = system(), c = system(), d = system();
  char text[37];
  std::snprintf(text, sizeof text, "%08x-%04x-4%03x-%04x-%04x%08x", a, b >> 16, b & 0xfff,
                0x8000 | (c >> 16 & 0x3fff), c & 0xffff, d);
  return text;
}

}  // namespace engine

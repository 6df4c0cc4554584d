/*
 * Reads keys from JSON and turns them into a curve that gives a value for any time. The
 * constructor does the work once: it stores a segment for each stretch of time between
 * neighbouring keys, with the slopes at both ends. At then finds the segment and blends its two
 * values by the easing of the key where it ends.
 */
#include "engine/animation/curve.h"

#include <nlohmann/json.hpp>

namespace engine {
namespace {

constexpr std::pair<std::string_view, Interpolation> kInterpolations[] = {{"soft", Interpolation::Soft},
                                                                          {"in", Interpolation::In},
                                                                          {"out", Interpolation::Out},
                                                                          {"line", Interpolation::Line},
                                                                          {"hold", Interpolation::Hold}};

// A colour fills all four numbers, so a number that follows it makes ReadKey reject the key.
bool ReadWord(Key& key, const std::string& word) {
  for (const auto& [name, interpolation] : kInterpolations) {
    if (name != word) continue;
    key.interpolation = interpolation;
    return true;
  }
  const std::optional<Color> colour = ParseColour(word);
  if (!colour) return false;
  key.value = {colour->r, colour->g, colour->b, colour->a};
  key.count = 4;
  return true;
}

// [0.5, 1, 2, "line"] gives time 0.5, the value (1, 2, 0, 0), a count of 2 and Line. Without a
// word the key stays Smooth.
bool ReadKey(Key& key, const Json& json) {
  if (!json.is_array() || json.empty() || !json[0].is_number()) return false;
  key.time = json[0].get<float>();
  for (size_t i = 1; i < json.size(); i++) {
    if (json[i].is_number() && key.count < 4) {
      key.value[key.count++] = json[i].get<float>();
    } else if (!json[i].is_string() || !ReadWord(key, json[i].get_ref<const std::string&>())) {
      return false;
    }
  }
  return true;
}

// Halfway, at t = 0.5, Soft gives 0.5, In 0.125 and Out 0.875.
float Along(Interpolation interpolation, float t) {
  switch (interpolation) {
    case Interpolation::Soft:
      return t * t * (3 - 2 * t);
    case Interpolation::In:
      return t * t * t;
    case Interpolation::Out:
      return 1 - (1 - t) * (1 - t) * (1 - t);
    default:
      return t;
  }
}

}  // namespace

bool ReadKeys(std::vector<Key>& keys, const Json& json, const JsonPlace& place) {
  if (!json.is_array() || json.empty()) return place.Expected("a list of keys", json);
  keys.assign(json.size(), {});
  for (size_t i = 0; i < keys.size(); i++) {
    if (!ReadKey(keys[i], json[i])) return place.Element(i).Expected("[time, numbers, easing]", json[i]);
    if (i > 0 && keys[i].time < keys[i - 1].time) return place.Element(i).Expected("a later time", json[i]);
  }
  return true;
}

Curve::Curve(std::span<const Key> keys, Options options) : isRotation_(options.isRotation) {
  if (keys.empty()) return;
  const int count = static_cast<int>(keys.size());
  const bool loops = options.loop > 0 && count > 1;
  // Indices outside the list stand for keys of the neighbouring passes. Adding 2 * count keeps the
  // division from rounding a negative index towards zero: with 3 keys, index -2 is key 1, one loop
  // earlier.
  const auto keyAt = [&](int index) {
    if (!loops) return keys[std::clamp(index, 0, count - 1)];
    const int pass = (index + 2 * count) / count - 2;
    Key key = keys[index - pass * count];
    key.time += static_cast<float>(pass) * options.loop;
    return key;
  };
  // A quaternion and its negative are the same rotation, but only the nearer one interpolates the short way.
  const auto near = [&](Vec4 value, Vec4 other) {
    return isRotation_ && dot(value, other) < 0 ? -value : value;
  };

  // A loop also needs the stretches across its ends. Keys at 0.25 and 0.75 in a loop of 1 s give
  // segments from -0.25, 0.25 and 0.75, which cover the whole pass.
  for (int i = loops ? -1 : 0; i < (loops ? count : count - 1); i++) {
    const Key before = keyAt(i - 1), from = keyAt(i), to = keyAt(i + 1), after = keyAt(i + 2);
    const float span = to.time - from.time;
    // Two keys at the same time make a jump and leave no span to divide by.
    if (span <= 0) continue;
    Segment segment{from.time, 1 / span, to.interpolation, from.value, near(to.value, from.value)};
    // The slope at a key follows its two neighbours, scaled to this segment: if they go from 0 to
    // 6 within 3 s, a segment of 2 s gets 4. It stays 0 next to a stretch that isn't Smooth and at
    // the ends of a curve that doesn't loop, so the curve comes to rest there.
    if (from.interpolation == Interpolation::Smooth && (loops || i > 0)) {
      segment.slopeFrom = (segment.to - near(before.value, segment.from)) * (span / (to.time - before.time));
    }
    if (after.interpolation == Interpolation::Smooth && (loops || i + 2 < count)) {
      segment.slopeTo = (near(after.value, segment.to) - segment.from) * (span / (after.time - from.time));
    }
    segments_.push_back(segment);
  }
  // Holds the last value from the last key on. For a single key it's the only segment.
  if (!loops) segments_.push_back({.begin = keys.back().time, .from = keys.back().value});
}

bool Curve::Read(const Json& json, const JsonPlace& place) {
  std::vector<Key> keys;
  if (!ReadKeys(keys, json, place)) return false;
  *this = Curve(keys, {});
  return true;
}

Vec4 Curve::At(float time) const {
  if (segments_.empty()) return {};
  const Segment* segment = segments_.data();
  while (segment != &segments_.back() && segment[1].begin <= time) segment++;
  if (segment->interpolation == Interpolation::Hold) return segment->from;

  const float t = Clamp01((time - segment->begin) * segment->perSecond);
  if (segment->interpolation != Interpolation::Smooth) {
    const float share = Along(segment->interpolation, t);
    if (isRotation_) return AsNumbers(glm::slerp(AsRotation(segment->from), AsRotation(segment->to), share));
    return segment->from + (segment->to - segment->from) * share;
  }
  const float t2 = t * t, t3 = t2 * t;
  // The slopes bend the path but not its ends, as their factors are 0 at t = 0 and t = 1.
  // Quaternions blended like this lose their unit length, hence the normalising.
  const Vec4 value = segment->from + (segment->to - segment->from) * (3 * t2 - 2 * t3) +
                     segment->slopeFrom * (t3 - 2 * t2 + t) + segment->slopeTo * (t3 - t2);
  return isRotation_ ? glm::normalize(value) : value;
}

}  // namespace engine

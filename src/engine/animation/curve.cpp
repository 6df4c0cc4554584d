#include "engine/animation/curve.h"

#include <nlohmann/json.hpp>

namespace engine {
namespace {

constexpr std::pair<std::string_view, Way> kWays[] = {
    {"soft", Way::Soft}, {"in", Way::In}, {"out", Way::Out}, {"line", Way::Line}, {"hold", Way::Hold}};

bool ReadWord(Key& key, const std::string& word) {
  for (const auto& [name, way] : kWays) {
    if (name != word) continue;
    key.way = way;
    return true;
  }
  const std::optional<Color> colour = ParseColor(word);
  if (!colour) return false;
  key.value = {colour->r, colour->g, colour->b, colour->a};
  key.count = 4;
  return true;
}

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

float Along(Way way, float t) {
  switch (way) {
    case Way::Soft:
      return t * t * (3 - 2 * t);
    case Way::In:
      return t * t * t;
    case Way::Out:
      return 1 - (1 - t) * (1 - t) * (1 - t);
    default:
      return t;
  }
}

}  // namespace

bool ReadKeys(std::vector<Key>& keys, const Json& json, const Place& place) {
  if (!json.is_array() || json.empty()) return place.Expected("a list of keys", json);
  keys.assign(json.size(), {});
  for (size_t i = 0; i < keys.size(); i++) {
    if (!ReadKey(keys[i], json[i])) return place.Element(i).Expected("[time, numbers, way]", json[i]);
    if (i > 0 && keys[i].time < keys[i - 1].time) return place.Element(i).Expected("a later time", json[i]);
  }
  return true;
}

Curve::Curve(std::span<const Key> keys, Form form) : isRotation_(form.isRotation) {
  if (keys.empty()) return;
  const int count = static_cast<int>(keys.size());
  const bool loops = form.loop > 0 && count > 1;
  const auto keyAt = [&](int index) {
    if (!loops) return keys[std::clamp(index, 0, count - 1)];
    const int pass = (index + 2 * count) / count - 2;
    Key key = keys[index - pass * count];
    key.time += static_cast<float>(pass) * form.loop;
    return key;
  };
  // A quaternion and its negative are the same turn; only the nearer one mixes the short way.
  const auto near = [&](Vec4 value, Vec4 other) {
    return isRotation_ && dot(value, other) < 0 ? -value : value;
  };

  for (int i = loops ? -1 : 0; i < (loops ? count : count - 1); i++) {
    const Key before = keyAt(i - 1), from = keyAt(i), to = keyAt(i + 1), after = keyAt(i + 2);
    const float span = to.time - from.time;
    if (span <= 0) continue;
    Stretch stretch{from.time, 1 / span, to.way, from.value, near(to.value, from.value)};
    if (from.way == Way::Smooth && (loops || i > 0)) {
      stretch.slopeFrom = (stretch.to - near(before.value, stretch.from)) * (span / (to.time - before.time));
    }
    if (after.way == Way::Smooth && (loops || i + 2 < count)) {
      stretch.slopeTo = (near(after.value, stretch.to) - stretch.from) * (span / (after.time - from.time));
    }
    stretches_.push_back(stretch);
  }
  if (!loops) stretches_.push_back({.begin = keys.back().time, .from = keys.back().value});
}

bool Curve::Read(const Json& json, const Place& place) {
  std::vector<Key> keys;
  if (!ReadKeys(keys, json, place)) return false;
  *this = Curve(keys, {});
  return true;
}

Vec4 Curve::At(float time) const {
  if (stretches_.empty()) return {};
  const Stretch* stretch = stretches_.data();
  while (stretch != &stretches_.back() && stretch[1].begin <= time) stretch++;
  if (stretch->way == Way::Hold) return stretch->from;

  const float t = Clamp01((time - stretch->begin) * stretch->perSecond);
  if (stretch->way != Way::Smooth) {
    const float share = Along(stretch->way, t);
    if (isRotation_) return AsNumbers(glm::slerp(AsRotation(stretch->from), AsRotation(stretch->to), share));
    return stretch->from + (stretch->to - stretch->from) * share;
  }
  const float t2 = t * t, t3 = t2 * t;
  const Vec4 value = stretch->from + (stretch->to - stretch->from) * (3 * t2 - 2 * t3) +
                     stretch->slopeFrom * (t3 - 2 * t2 + t) + stretch->slopeTo * (t3 - t2);
  return isRotation_ ? glm::normalize(value) : value;
}

}  // namespace engine

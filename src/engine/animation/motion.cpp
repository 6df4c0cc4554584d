/*
 * Reads motions from JSON: each named track gets its curves, events and wheels from its members.
 * ReadTrack first takes the members that the curves depend on, then hands the members one by one
 * to ReadTrackMember, which picks the reader by key. Keys stay as written until MakeCurve converts
 * them for their kind, so that they can be mirrored before that.
 */
#include "engine/animation/motion.h"

#include <nlohmann/json.hpp>

namespace engine {
namespace {
using Kind = Channel::Kind;

constexpr std::pair<std::string_view, Kind> kKinds[] = {{"turn", Kind::Turn},     {"move", Kind::Move},
                                                        {"scale", Kind::Scale},   {"alpha", Kind::Alpha},
                                                        {"colour", Kind::Colour}, {"active", Kind::Active}};

// Takes the keys by value, because ReadLines still needs the unconverted ones for the mirrored
// side.
Curve MakeCurve(std::vector<Key> keys, Kind kind, const Track& track) {
  for (Key& key : keys) {
    if (kind == Kind::Turn) key.value = AsNumbers(Euler(Vec3(key.value)));
    // A single number scales all three axes alike: [0, 2] means (2, 2, 2) at time 0.
    if (kind == Kind::Scale && key.count == 1) key.value = Vec4(Vec3(key.value.x), 0);
    if (kind == Kind::Colour && key.count < 4) key.value.w = 1;
    if (kind == Kind::Active) key.interpolation = Interpolation::Hold;
  }
  return {keys, {.loop = track.loop ? track.length : 0, .isRotation = kind == Kind::Turn}};
}

// The keys for the other side of the body, which makes the same movement `later` seconds later.
std::vector<Key> Mirrored(std::vector<Key> keys, Kind kind, float later, const Track& track) {
  for (Key& key : keys) {
    // The keys still hold angles here, not quaternions. Mirroring left and right keeps the turn
    // about x and reverses the other two: (10, 20, 30) becomes (10, -20, -30).
    if (kind == Kind::Turn) key.value *= Vec4(1, -1, -1, 1);
    if (kind == Kind::Move) key.value.x = -key.value.x;
    key.time += later;
    // In a loop of 1 s, a key at 0.75 that comes 0.5 s later wraps to 0.25. It may then precede
    // keys that it followed, so they are sorted again for Curve, which needs them in order.
    if (track.loop && track.length > 0) key.time = std::fmod(key.time, track.length);
  }
  std::ranges::sort(keys, {}, &Key::time);
  return keys;
}

bool ReadLines(Track& track, Kind kind, std::optional<float> mirror, const Json& curves,
               const JsonPlace& place) {
  if (!curves.is_object()) return place.Expected("keys for each node", curves);
  for (const auto& [node, json] : curves.items()) {
    std::vector<Key> keys;
    if (!ReadKeys(keys, json, place.Field(node))) return false;
    track.lines.push_back({{node, kind}, MakeCurve(keys, kind, track)});
    // With `mirror` set, "Arm.L" also supplies "Arm.R", unless that node has keys of its own in
    // the same list.
    if (!mirror || !node.ends_with(".L")) continue;
    const std::string other = node.substr(0, node.size() - 1) + "R";
    if (curves.contains(other)) continue;
    track.lines.push_back({{other, kind}, MakeCurve(Mirrored(keys, kind, *mirror, track), kind, track)});
  }
  return true;
}

bool ReadEvents(Track& track, const Json& json, const JsonPlace& place) {
  if (!json.is_object()) return place.Expected("times for each event", json);
  for (const auto& [name, when] : json.items()) {
    std::vector<float> times;
    // A single time needs no list: 0.5 is read as [0.5].
    if (!Read(times, when.is_array() ? when : Json::array({when}), place.Field(name))) return false;
    for (float time : times) track.events.push_back({time, name});
  }
  std::ranges::sort(track.events, {}, &Track::Event::time);
  return true;
}

bool ReadWheels(Track& track, const Json& json, const JsonPlace& place) {
  OrderedMap<std::string, float> radii;
  if (!Read(radii, json, place)) return false;
  for (const auto& [node, radius] : radii) {
    if (radius <= 0) return place.Field(node).Fail("expected a radius above 0");
    track.wheels.push_back({node, radius});
  }
  return true;
}

bool ReadTrackMember(Track& track, std::string_view key, std::optional<float> mirror, const Json& json,
                     const JsonPlace& place) {
  for (const auto& [name, kind] : kKinds) {
    if (key == name) return ReadLines(track, kind, mirror, json, place);
  }
  if (key == "events") return ReadEvents(track, json, place);
  if (key == "roll") return ReadWheels(track, json, place);
  if (key == "stride") return Read(track.stride, json, place);
  if (key == "down") return Read(track.down, json, place);
  if (key == "hands") return Read(track.hands, json, place);
  // ReadTrack has handled these three already; any other key is reported as an error.
  return key == "length" || key == "loop" || key == "mirror" || place.Fail("a track has no such key");
}

bool ReadTrack(Track& track, const Json& json, const JsonPlace& place) {
  if (!ReadMember(track.length, json, "length", place) || track.length < 0) {
    return place.Fail("expected a track with a length of 0 or more");
  }
  // `loop` and `mirror` are read ahead of the other members, wherever they stand in the JSON,
  // because MakeCurve and Mirrored build them into the curves.
  std::optional<float> mirror;
  ReadMember(track.loop, json, "loop", place);
  ReadMember(mirror, json, "mirror", place);
  for (const auto& [key, member] : json.items()) {
    if (!ReadTrackMember(track, key, mirror, member, place.Field(key))) return false;
  }
  return true;
}

}  // namespace

float Track::TimeInPass(double time, bool repeats) const {
  if (!repeats || length == 0) return static_cast<float>(std::clamp<double>(time, 0, length));
  // Rounding down also brings negative times into the pass: with a length of 2, -0.5 becomes 1.5
  // and 4.5 becomes 0.5.
  return static_cast<float>(time - std::floor(time / length) * length);
}

std::shared_ptr<Motion> Motion::Read(const Json& json, const JsonPlace& place) {
  const Json* tracks = FindMember(json, "tracks");
  if (!tracks || !tracks->is_object()) {
    place.Fail("expected \"tracks\" by name");
    return nullptr;
  }
  auto motion = std::make_shared<Motion>();
  for (const auto& [name, member] : tracks->items()) {
    Track track{.name = name};
    // A track that can't be read is left out, and the others still load.
    if (ReadTrack(track, member, place.Field(name))) motion->tracks.push_back(std::move(track));
  }
  return motion;
}

const Track* Motion::Find(std::string_view name) const {
  const auto found = std::ranges::find(tracks, name, &Track::name);
  // The pointer leads into `tracks`, so it's valid only while the motion lives and that list
  // doesn't change.
  return found == tracks.end() ? nullptr : &*found;
}

bool detail::IsInline(const Json& json) { return json.is_object(); }

}  // namespace engine

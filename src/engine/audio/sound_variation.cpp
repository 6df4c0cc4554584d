#include "engine/audio/sound_variation.h"

#include <cmath>

#include "engine/assets/content.h"
#include "engine/assets/value_type.h"
#include "engine/audio/audio_clip.h"

namespace engine {
namespace {

constexpr float kClimbingSpeeds[] = {1, 1.122f, 1.26f, 1.498f, 1.682f, 2};  // C D E G A C
constexpr float kClimbingPause = 0.8f;
// A climbing sound that repeats sooner is skipped. Otherwise a handful of coins that land together would take
// it straight to the top note.
constexpr float kShortestPause = 0.15f;
constexpr float kLooseness = 0.05f;
constexpr float kUpbeatSeconds = 0.06f;  // a loop starts this much earlier, to fade in before its first note

}  // namespace

float SoundVariation::NextSpeed(const AudioClip& clip, double nowSeconds) {
  History& history = HistoryOf(clip);
  switch (history.rule) {
    case Rule::Same:
      return 1;
    case Rule::Loose:
      return std::uniform_real_distribution(1 - kLooseness, 1 + kLooseness)(chance_);
    case Rule::Climbs:
      const double pause = nowSeconds - history.lastSeconds;
      if (pause < kShortestPause) return 0;
      history.step = pause > kClimbingPause ? 0 : std::min(history.step + 1, std::size(kClimbingSpeeds) - 1);
      history.lastSeconds = nowSeconds;
      return kClimbingSpeeds[history.step];
  }
}

float SoundVariation::NextStart(const AudioClip& clip) {
  History& history = HistoryOf(clip);
  if (history.partSeconds <= 0) return 0;
  const float start = static_cast<float>(history.step) * history.partSeconds - kUpbeatSeconds;
  ++history.step;
  return std::fmod(start + clip.Length(), clip.Length());
}

SoundVariation::History& SoundVariation::HistoryOf(const AudioClip& clip) {
  const auto [entry, isNew] = byAddress_.try_emplace(clip.address);
  History& history = entry->second;
  const std::string file = clip.address.substr(0, clip.address.rfind('/') + 1) + "repeats.json";
  if (!isNew || !HasAddress(file)) return history;

  const std::shared_ptr<const Json> rules = ReadContentJson(file);
  if (!rules) return history;
  const auto listedUnder = [&](std::string_view key) {
    std::vector<std::string> names;
    return ReadMember(names, *rules, key, {.file = file}) && std::ranges::count(names, clip.Name()) > 0;
  };
  history.rule = listedUnder("climbs") ? Rule::Climbs : listedUnder("loose") ? Rule::Loose : Rule::Same;

  OrderedMap<std::string, float> parts, tunes;
  ReadMember(parts, *rules, "parts", {.file = file});
  ReadMember(tunes, *rules, "tunes", {.file = file});
  for (const auto& [name, seconds] : tunes) {
    if (name == clip.Name()) history.tuneStart = seconds;
  }
  for (const auto& [name, seconds] : parts) {
    if (name != clip.Name() || seconds <= 0) continue;
    history.partSeconds = seconds;
    history.step = chance_() % 8;  // random, or short sessions would only ever play the music's beginning
  }
  return history;
}

}  // namespace engine

/*
 * Chooses the playback speed each time a clip is played. The first call for an address reads its
 * rule from repeats.json; later calls take it from byAddress_, which also holds how far a climbing
 * sound has got.
 */
#include "engine/audio/repeats.h"

#include "engine/assets/content.h"
#include "engine/assets/value_type.h"
#include "engine/audio/audio_clip.h"

namespace engine {
namespace {

constexpr float kClimbingSpeeds[] = {1, 1.122f, 1.26f, 1.498f, 1.682f, 2};  // C D E G A C
constexpr float kClimbingPause = 0.8f;
constexpr float kLooseness = 0.05f;

}  // namespace

float Repeats::NextSpeed(const AudioClip& clip, float nowSeconds) {
  const auto [entry, isNew] = byAddress_.try_emplace(clip.address);
  History& history = entry->second;
  if (isNew) history.rule = RuleOf(clip);
  switch (history.rule) {
    case Rule::Same:
      return 1;
    case Rule::Loose:
      return std::uniform_real_distribution(1 - kLooseness, 1 + kLooseness)(chance_);
    case Rule::Climbs:
      // Plays at 0, 0.5 and 1 s get the speeds 1, 1.122 and 1.26. The step stops at the last
      // speed, and a pause of more than 0.8 s returns it to the first.
      history.step =
          nowSeconds > history.climbsUntil ? 0 : std::min(history.step + 1, std::size(kClimbingSpeeds) - 1);
      history.climbsUntil = nowSeconds + kClimbingPause;
      return kClimbingSpeeds[history.step];
  }
}

Repeats::Rule Repeats::RuleOf(const AudioClip& clip) {
  // Without a slash, rfind gives npos, and npos + 1 is 0, so the folder part is empty.
  const std::string file = clip.address.substr(0, clip.address.rfind('/') + 1) + "repeats.json";
  const std::shared_ptr<const Json> rules = HasAddress(file) ? ReadContentJson(file) : nullptr;
  const auto listedUnder = [&](std::string_view key) {
    std::vector<std::string> names;
    return rules && ReadMember(names, *rules, key, {.file = file}) &&
           std::ranges::count(names, clip.Name()) > 0;
  };
  return listedUnder("climbs") ? Rule::Climbs : listedUnder("loose") ? Rule::Loose : Rule::Same;
}

}  // namespace engine

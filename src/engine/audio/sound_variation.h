#pragma once

#include <map>
#include <random>
#include <string>

#include "engine/scene/time.h"

namespace engine {

class AudioClip;

// Varies sounds that are played many times in a row, as the file repeats.json in their folder says.
class SoundVariation {
 public:
  float NextSpeed(const AudioClip& clip, double nowSeconds);  // 0: don't play it this time
  float NextStart(const AudioClip& clip);  // seconds; a tune begins with another part each time
  float TuneStart(const AudioClip& clip) { return HistoryOf(clip).tuneStart; }  // 0 without a final tune

 private:
  enum class Rule { Same, Climbs, Loose };
  struct History {
    Rule rule = Rule::Same;
    size_t step = 0;
    double lastSeconds = -1;  // when it was last played
    float partSeconds = 0;    // length of a tune's parts
    float tuneStart = 0;      // seconds
  };

  History& HistoryOf(const AudioClip& clip);

  std::map<std::string, History> byAddress_;
  // Not from Random, because a run must play the same with the sound off.
  std::minstd_rand chance_{static_cast<unsigned>(Time::UtcSeconds())};
};

}  // namespace engine

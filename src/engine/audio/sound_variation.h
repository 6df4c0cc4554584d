#pragma once

#include <map>
#include <random>
#include <string>

#include "engine/scene/time.h"

namespace engine {

class AudioClip;

// Varies sounds that come many times in a row, as the file repeats.json in their folder says.
class SoundVariation {
 public:
  float NextSpeed(const AudioClip& clip, double nowSeconds);  // 0: this one stays silent
  float NextStart(const AudioClip& clip);  // seconds: a tune begins each time with another of its parts
  float TuneStart(const AudioClip& clip) { return HistoryOf(clip).tuneStart; }  // 0: it doesn't end in one

 private:
  enum class Rule { Same, Climbs, Loose };
  struct History {
    Rule rule = Rule::Same;
    size_t step = 0;
    double lastSeconds = -1;  // when it was heard
    float partSeconds = 0;    // of a tune
    float tuneStart = 0;      // seconds
  };

  History& HistoryOf(const AudioClip& clip);

  std::map<std::string, History> byAddress_;
  // Not the game's: a run must play the same with the sound off.
  std::minstd_rand chance_{static_cast<unsigned>(Time::UtcSeconds())};
};

}  // namespace engine

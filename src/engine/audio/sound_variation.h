#pragma once

#include <cmath>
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
  float NextStart(const AudioClip& clip);  // seconds; music starts with its next section each time
  // When the clip has ended, it starts again from this point, in seconds; 0 if it doesn't repeat.
  float TuneStart(const AudioClip& clip) { return HistoryOf(clip).tuneStart; }

 private:
  enum class Rule { Same, Climbs, Loose };
  struct History {
    Rule rule = Rule::Same;
    size_t step = 0;                 // the note last played or, for music, the section to play next
    double lastSeconds = -INFINITY;  // when a climbing sound was last played
    float partSeconds = 0;           // length of each section of a piece of music
    float tuneStart = 0;             // seconds; see TuneStart
  };

  History& HistoryOf(const AudioClip& clip);

  std::map<std::string, History> byAddress_;
  // Separate from Random, so that turning the sound off doesn't change the random numbers of the game.
  std::minstd_rand chance_{static_cast<unsigned>(Time::UtcSeconds())};
};

}  // namespace engine

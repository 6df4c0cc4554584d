#pragma once

#include <map>
#include <random>
#include <string>

namespace engine {

class AudioClip;

// Varies sounds that come many times in a row, as the file repeats.json in their folder says.
class Repeats {
 public:
  float NextSpeed(const AudioClip& clip, float nowSeconds);

 private:
  enum class Rule { Same, Climbs, Loose };
  struct History {
    Rule rule = Rule::Same;
    size_t step = 0;
    float climbsUntil = -1;
  };

  static Rule RuleOf(const AudioClip& clip);

  std::map<std::string, History> byAddress_;
  std::minstd_rand chance_;  // not the game's: a run must play the same with the sound off
};

}  // namespace engine

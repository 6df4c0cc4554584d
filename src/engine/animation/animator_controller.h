#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/motion.h"

namespace engine {

// A .controller file: the states of an animator and what leads into them. content/README.md has the format.
struct AnimatorController : Asset {
  static constexpr int kNone = -1;

  struct Parameter {
    enum class Kind { Trigger, Bool, Int };
    std::string name;
    Kind kind;
    int initial = 0;
  };

  struct Clip {
    std::string name;
    float length;
  };

  // The arms for standing and for walking legs; either may be none. A single track counts as legs.
  struct Arms {
    const Track* own = nullptr;
    const Track* inStep = nullptr;  // plays in the time of the legs
  };

  struct Condition {
    int parameter;
    int value;
  };

  struct State {
    std::string name;
    Clip clip;
    const Track* legs = nullptr;
    Arms arms;
    const Track* face = nullptr;   // over the controller's
    bool armsAreFree = false;      // so a held tool may take them
    bool followsGround = false;    // the legs run by the way covered, not by time
    const Track* still = nullptr;  // what such legs do without a way
    float speed = 1;
    float blend = 0;
    std::optional<bool> loop;  // instead of what its tracks say

    // It is entered when one of the triggers is set, if it has any, and all conditions hold.
    std::vector<int> triggers;
    std::vector<Condition> conditions;
    std::vector<int> from;  // empty: from any state
    int then = kNone;       // follows when the clip has ended

    bool Repeats(const Track& track) const { return loop.value_or(track.loop); }
  };

  struct Held {
    std::string node;
    Arms arms;
  };

  static std::shared_ptr<AnimatorController> Read(const Json& json, const JsonPlace& place);

  int FindState(std::string_view name) const;  // also as "Base Layer.Walk"
  int FindParameter(std::string_view name) const;
  const Track* FindFace(std::string_view name) const;
  float ClipLength(std::string_view name) const;  // 0 when there is none of that name
  std::vector<Clip> Clips() const;

  std::vector<State> states;
  std::vector<Parameter> parameters;
  std::vector<Held> held;
  int start = kNone;
  float blend = 0;                                     // for the states that name none
  const Track* face = nullptr;                         // below all others, in a time of its own
  std::vector<std::shared_ptr<const Motion>> motions;  // own the tracks
  std::vector<const Track*> tracks;                    // all that a state may play
};

}  // namespace engine

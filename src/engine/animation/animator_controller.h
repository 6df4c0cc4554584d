#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/motion.h"

namespace engine {

// A .controller file: the states of an animator and the transitions between them. content/README.md has the
// format.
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

  // The tracks for the arms: `own` while the character stands, `inStep` while it walks. If one is null, the
  // other serves for both.
  struct Arms {
    const Track* own = nullptr;
    const Track* inStep = nullptr;  // runs in step with the legs
  };

  struct Condition {
    int parameter;
    int value;
  };

  struct State {
    std::string name;
    Clip clip;
    const Track* legs = nullptr;  // the legs' track, or one that moves the whole body
    Arms arms;
    const Track* face = nullptr;   // layered over the controller's own face track
    bool armsAreFree = false;      // the track of a held tool replaces `arms`
    bool followsGround = false;    // the legs advance with the distance covered, not with time
    const Track* still = nullptr;  // with followsGround: the legs' track while the character stands
    float speed = 1;
    float blend = 0;
    std::optional<bool> loop;  // overrides `loop` of the tracks for legs and arms

    // The state is entered when all conditions hold and one of the triggers is set, if it has any.
    std::vector<int> triggers;
    std::vector<Condition> conditions;
    std::vector<int> from;  // empty: from any state
    int then = kNone;       // the state to enter when the clip has ended

    bool Repeats(const Track& track) const { return loop.value_or(track.loop); }
  };

  struct Held {
    std::string node;
    Arms arms;
  };

  static std::shared_ptr<AnimatorController> Read(const Json& json, const JsonPlace& place);

  int FindState(std::string_view name) const;  // also accepts "Base Layer.Walk"
  int FindParameter(std::string_view name) const;
  const Track* FindFace(std::string_view name) const;
  float ClipLength(std::string_view name) const;  // 0 if no clip has this name
  std::vector<Clip> Clips() const;

  std::vector<State> states;
  std::vector<Parameter> parameters;
  std::vector<Held> held;
  int start = kNone;
  // Seconds to fade into a state without its own `blend`, and between two tracks within a state.
  float blend = 0;
  const Track* face = nullptr;                         // always plays, below the states' face tracks
  std::vector<std::shared_ptr<const Motion>> motions;  // keep the tracks alive
  std::vector<const Track*> tracks;                    // every track that may be played
};

}  // namespace engine

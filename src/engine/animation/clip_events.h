#pragma once

#include <string>
#include <vector>

#include "engine/animation/motion.h"

namespace engine {

class SceneObject;

// The events that a frame has passed. They are called last, because a call may change or destroy the player.
class ClipEvents {
 public:
  ClipEvents() { due_.reserve(kUsualMost); }

  // Notes those after `from` up to and including `to`, in either direction, once for each pass.
  // `fromCounts` for the first frame of a clip.
  void Pass(const Track& track, bool loop, double from, double to, bool fromCounts);
  void Call(SceneObject* object);  // by name, on its components; a name that nobody knows is fine

 private:
  static constexpr size_t kUsualMost = 4;

  struct Due {
    double after;  // seconds into the frame
    const std::string* name;
  };

  void Note(Due due);

  std::vector<Due> due_;  // in order of time
};

}  // namespace engine

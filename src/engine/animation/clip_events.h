#pragma once

#include <list>
#include <string>
#include <vector>

#include "engine/animation/motion.h"

namespace engine {

class SceneObject;

// An event that one animator has besides those of its tracks, which all share.
struct AddedClipEvent {
  std::string clip;
  float time;
  std::string name;
  std::string text;  // the operation's argument

  bool operator==(const AddedClipEvent&) const = default;
};

// The events that a frame has passed. They are called last, because a call may change or destroy the player.
class ClipEvents {
 public:
  ClipEvents() { due_.reserve(kTypicalCount); }

  // Notes those after `from` up to and including `to`, in either direction, once for each pass.
  // `fromCounts` for the first frame of a clip.
  void Pass(const Track& track, bool loop, double from, double to, bool fromCounts);
  void PassAdded(std::string_view clip, float length, bool loop, double from, double to, bool fromCounts);
  void Add(AddedClipEvent event);  // an equal one counts once
  void Call(SceneObject* object);  // by name, on its components; a name that nobody knows is fine

 private:
  static constexpr size_t kTypicalCount = 4;

  struct Due {
    double after = 0;  // seconds into the frame
    const std::string* name;
    const std::string* text = nullptr;
  };

  struct Span {
    double from, to;
    bool fromCounts;
    float period;  // 0 when the clip doesn't repeat
  };

  void Note(Due due, float time, const Span& span);

  std::list<AddedClipEvent> added_;  // a call may add one
  std::vector<Due> due_;             // in order of time
};

}  // namespace engine

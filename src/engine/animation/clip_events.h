#pragma once

#include <list>
#include <string>
#include <vector>

#include "engine/animation/motion.h"

namespace engine {

class SceneObject;

// An event of a single animator. The events of a track are shared by all animators that play it.
struct AddedClipEvent {
  std::string clip;
  float time;
  std::string name;
  std::string text;  // the argument for the operation called `name`

  bool operator==(const AddedClipEvent&) const = default;
};

// Collects the events that a clip passes in one frame. They are called last, because a call may change or
// destroy the component that plays the clip.
class ClipEvents {
 public:
  ClipEvents() { due_.reserve(kTypicalCount); }

  // Notes the events that the clip passes while its time changes from `from` to `to`, forwards or backwards.
  // A loop may pass an event several times. An event at `to` is included. `fromCounts` is true in the first
  // frame of a clip, so that an event at `from` is included.
  void Pass(const Track& track, bool loop, double from, double to, bool fromCounts);
  void PassAdded(std::string_view clip, float length, bool loop, double from, double to, bool fromCounts);
  void Add(AddedClipEvent event);  // does nothing if an equal event was added before
  void Call(SceneObject* object);  // calls each event's operation on the object's components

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

  std::list<AddedClipEvent> added_;  // a list, because a call may add an event
  std::vector<Due> due_;             // sorted by time
};

}  // namespace engine

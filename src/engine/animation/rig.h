#pragma once

#include <span>
#include <vector>

#include "engine/animation/motion.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Rectangle;

// Connects the curves of some tracks to the nodes below one object, and moves those nodes. A node's rest
// values are its position, rotation and so on without the animation. If the game changes a node between two
// frames, the new value becomes its rest value, so an object can bob while it is carried.
class Rig {
 public:
  using Pose = std::vector<Vec4>;  // a value for each channel

  void Bind(SceneObject* root, std::span<const Track* const> tracks);
  void Release();                          // returns all nodes to their rest values and forgets them
  void TakeRestFrom(const Rig& original);  // takes over rest values, for an object copied while animated
  bool IsBound() const { return root_ && !lostNode_; }

  // Fills `pose` with the rest values. Values that the game has changed since Show become rest values first.
  void Rest(Pose& pose);
  void Sample(const Track* track, float time, Pose& pose) const;  // only the channels that the track drives
  void Mix(const Pose& from, float share, Pose& to) const;
  void Show(const Pose& pose);
  void Roll(const Track* track, float distance);

  // Returns how far the object has moved over the ground since the last call, in its own units; less than 0
  // if backwards. Jumps and teleports don't count.
  float TakeDistance();

 private:
  struct Binding {
    Channel::Kind kind;
    Ref<SceneObject> node;
    Ref<Component> painted;   // the component whose alpha or colour the curve changes
    Ref<Rectangle> anchored;  // a rectangle is moved relative to its anchors, which may shift
    bool replaces;            // the curve replaces the node's value, instead of adding to it
    Vec4 rest;
    Vec4 shown;  // the value last read back from the node

    bool IsAlive() const;
    bool StillShows(Vec4 now) const;  // true if nothing else has written to the node
  };
  struct BoundTrack {
    const Track* track;
    size_t first;  // index in `channelOfLine_`
  };

  struct BoundWheel {
    const Track* track;
    Ref<SceneObject> node;
    float radius;
  };

  int BindChannel(const Channel& channel);
  static Vec4 ValueOf(const Binding& binding);
  static void Write(const Binding& binding, Vec4 value);

  Ref<SceneObject> root_;
  std::vector<Binding> bindings_;
  std::vector<Binding> inherited_;
  std::vector<BoundTrack> tracks_;
  std::vector<int> channelOfLine_;  // -1 where the node is missing
  std::vector<BoundWheel> wheels_;
  Vec3 lastPosition_{};
  bool lostNode_ = false;
};

}  // namespace engine

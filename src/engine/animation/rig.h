#pragma once

#include <span>
#include <vector>

#include "engine/animation/motion.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Rectangle;

// Ties the curves of some tracks to the nodes below one object, and moves those nodes.
// What the game writes to a node meanwhile becomes that node's rest, so a thing can bob while it is carried.
class Rig {
 public:
  using Pose = std::vector<Vec4>;  // a value for each channel

  void Bind(SceneObject* root, std::span<const Track* const> tracks);
  void Release();                          // puts all nodes back to rest and lets go of them
  void TakeRestFrom(const Rig& original);  // for a copy that was made in the middle of a move
  bool IsBound() const { return root_ && !lostNode_; }

  void Rest(Pose& pose);
  void Sample(const Track* track, float time, Pose& pose) const;  // only the channels that it has curves for
  void Mix(const Pose& from, float share, Pose& to) const;
  void Show(const Pose& pose);
  void Roll(const Track* track, float way);

  // How far the object has come over the ground since the last call, in its own units. Backwards is negative.
  float TakeDistance();

 private:
  struct Binding {
    Channel::Kind kind;
    Ref<SceneObject> node;
    Ref<Component> painted;   // what takes an alpha or a colour
    Ref<Rectangle> anchored;  // is moved from its anchors, which a new screen size may shift meanwhile
    bool replaces;            // the node's own value, rather than adding to it
    Vec4 rest;
    Vec4 shown;  // as last read back from the node

    bool IsAlive() const;
    bool StillShows(Vec4 now) const;  // nobody else has written to it
  };
  struct BoundTrack {
    const Track* track;
    size_t first;  // in `channelOfLine_`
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

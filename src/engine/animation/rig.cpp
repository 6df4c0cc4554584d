/*
 * Writes curve values to nodes and can later undo them. Bind makes one binding for each distinct
 * pair of node and kind, and the index of a binding is also its index in a Pose. Rest fills a
 * pose, Sample and Mix change it, and Show writes it to the nodes, so a pose must come from Rest
 * on the same bindings. Comparing a node's present value with the last shown one separates changes
 * by other code from the rig's own writes.
 */
#include "engine/animation/rig.h"

#include "engine/animation/node_colour.h"
#include "engine/interface/rectangle.h"
#include "engine/scene/drawn_place.h"

namespace engine {
namespace {
using Kind = Channel::Kind;

constexpr float kLongestStep = 1.5f;  // units per frame; a longer move is a teleport, not a walk
// Units per frame. Rising or falling faster than this is a jump, unless the object has wheels.
constexpr float kMinRise = 1e-3f;
// A rectangle's position may differ from the shown one by less than this without counting as a
// change by other code.
constexpr float kLayoutRounding = 0.01f;  // canvas units

SceneObject* FindNode(SceneObject* root, const std::string& name) {
  if (name == Channel::kSelf) return root;
  return name.find('/') == std::string::npos ? root->FindInChildren(name) : root->FindChild(name);
}

// The value with which a curve leaves its node unchanged.
Vec4 Neutral(Kind kind) {
  if (kind == Kind::Turn) return AsNumbers(kNoRotation);
  return kind == Kind::Scale ? Vec4(kOne, 0) : Vec4(0);
}

// Rest comes first in the product, so the curve turns the node about its own rested axes. With a
// rest of 2 and a value of 1.5, a scale becomes 3 and a move 3.5.
Vec4 OnTopOf(Vec4 rest, Kind kind, Vec4 value) {
  if (kind == Kind::Turn) return AsNumbers(AsRotation(rest) * AsRotation(value));
  return kind == Kind::Scale ? rest * value : rest + value;
}

}  // namespace

void Rig::Bind(SceneObject* root, std::span<const Track* const> tracks) {
  Release();
  root_ = root;
  lastPosition_ = DrawnPosition(root);
  for (const Track* track : tracks) {
    tracks_.push_back({track, channelOfLine_.size()});
    for (const Track::Line& line : track->lines) channelOfLine_.push_back(BindChannel(line.channel));
    for (const Track::Wheel& wheel : track->wheels) {
      wheels_.push_back({track, FindNode(root, wheel.node), wheel.radius});
    }
  }
  // The nodes of a copied object start out animated, so BindChannel has just recorded animated
  // values as rest. Where a node still has the value that the original showed, the original's rest
  // value replaces it. Pairs are matched by index, so both rigs must bind the same channels in the
  // same order.
  for (size_t i = 0; i < std::min(inherited_.size(), bindings_.size()); i++) {
    if (inherited_[i].kind == bindings_[i].kind && bindings_[i].StillShows(inherited_[i].shown)) {
      bindings_[i].rest = inherited_[i].rest;
    }
  }
  inherited_.clear();
}

int Rig::BindChannel(const Channel& channel) {
  SceneObject* node = FindNode(root_, channel.node);
  if (!node) return -1;
  // Tracks that drive the same property share a binding. This lets Mix blend them by index, and
  // the rest value is recorded only once.
  for (size_t i = 0; i < bindings_.size(); i++) {
    if (bindings_[i].node == node && bindings_[i].kind == channel.kind) return static_cast<int>(i);
  }
  const Kind kind = channel.kind;
  // A turn of the root is added to the rotation it already has, so the object can still be
  // steered; turns of other nodes replace theirs.
  const bool adds = kind == Kind::Move || kind == Kind::Scale || (kind == Kind::Turn && node == root_);
  Binding binding{.kind = kind, .node = node, .replaces = !adds};
  if (kind == Kind::Alpha || kind == Kind::Colour) {
    binding.painted = kind == Kind::Alpha ? FindOrAddFading(node) : FindColoured(node);
    if (!binding.painted) return -1;
  }
  if (kind == Kind::Move) binding.anchored = node->Get<Rectangle>();
  binding.rest = binding.shown = ValueOf(binding);
  bindings_.push_back(binding);
  return static_cast<int>(bindings_.size()) - 1;
}

void Rig::Release() {
  const SceneObject* root = std::exchange(root_, nullptr);
  tracks_.clear();
  channelOfLine_.clear();
  wheels_.clear();
  lostNode_ = false;
  // Each binding is copied and taken off the list before its node is written, because activating a
  // node may run game code that calls back into this rig.
  while (!bindings_.empty()) {
    const Binding binding = bindings_.back();
    bindings_.pop_back();
    // The root's own activity isn't restored, so an object that its animation has switched off
    // stays off.
    const bool hidItself = binding.kind == Kind::Active && binding.node == root;
    if (!binding.IsAlive() || hidItself || binding.rest == binding.shown) continue;
    // A value that other code has written since the last Show is kept.
    if (binding.StillShows(ValueOf(binding))) Write(binding, binding.rest);
  }
}

// Must come before Bind, which uses these bindings once and then clears them. The Release at the
// start of Bind leaves them alone.
void Rig::TakeRestFrom(const Rig& original) { inherited_ = original.bindings_; }

bool Rig::Binding::IsAlive() const {
  return node && (painted || (kind != Kind::Alpha && kind != Kind::Colour));
}

bool Rig::Binding::StillShows(Vec4 now) const {
  return now == shown || (anchored && glm::distance(now, shown) < kLayoutRounding);
}

Vec4 Rig::ValueOf(const Binding& binding) {
  switch (binding.kind) {
    case Kind::Turn:
      return AsNumbers(binding.node->LocalRotation());
    case Kind::Move:
      if (binding.anchored) return {binding.anchored->AnchoredPosition(), binding.node->LocalPosition().z, 0};
      return {binding.node->LocalPosition(), 0};
    case Kind::Scale:
      return {binding.node->LocalScale(), 0};
    case Kind::Alpha:
      return {ColourOf(binding.painted).a, 0, 0, 0};
    case Kind::Active:
      return {binding.node->IsActiveSelf(), 0, 0, 0};
    case Kind::Colour:
      break;
  }
  const Color colour = ColourOf(binding.painted);
  return {colour.r, colour.g, colour.b, colour.a};
}

void Rig::Write(const Binding& binding, Vec4 value) {
  switch (binding.kind) {
    case Kind::Turn:
      return binding.node->SetLocalRotation(AsRotation(value));
    case Kind::Move:
      // For a rectangle, x and y are relative to its anchors, so this write is right only for z.
      // The anchored position must be set after it to put x and y in place.
      binding.node->SetLocalPosition(value);
      if (binding.anchored) binding.anchored->SetAnchoredPosition(value);
      return;
    case Kind::Scale:
      return binding.node->SetLocalScale(value);
    case Kind::Alpha:
      return SetColour(binding.painted, ColourOf(binding.painted).WithAlpha(Clamp01(value.x)));
    case Kind::Colour:
      return SetColour(binding.painted, {value.x, value.y, value.z, value.w});
    case Kind::Active:
      return binding.node->SetActive(value.x >= 0.5f);
  }
}

void Rig::Rest(Pose& pose) {
  pose.resize(bindings_.size());
  for (size_t i = 0; i < bindings_.size(); i++) {
    Binding& binding = bindings_[i];
    if (!binding.IsAlive()) {
      // Makes IsBound return false, which tells the owner that the rig no longer covers all its
      // nodes.
      lostNode_ = true;
    } else if (const Vec4 now = ValueOf(binding); !binding.StillShows(now)) {
      // The whole value becomes the rest, not the difference. If rest is 1 and the curve adds 0.2,
      // the node shows 1.2; once the game sets it to 5, the next frame shows 5.2.
      binding.rest = binding.shown = now;
    }
    pose[i] = binding.replaces ? binding.rest : Neutral(binding.kind);
  }
}

void Rig::Sample(const Track* track, float time, Pose& pose) const {
  // Tracks are matched by pointer, so a copy of a bound track isn't found and leaves the pose as
  // it is.
  const auto bound = std::ranges::find(tracks_, track, &BoundTrack::track);
  if (bound == tracks_.end()) return;
  for (size_t line = 0; line < track->lines.size(); line++) {
    const int channel = channelOfLine_[bound->first + line];
    if (channel >= 0) pose[channel] = track->lines[line].curve.At(time);
  }
}

void Rig::Mix(const Pose& from, float share, Pose& to) const {
  for (size_t i = 0; i < bindings_.size(); i++) {
    const bool turns = bindings_[i].kind == Kind::Turn;
    // A quaternion and its negative are the same rotation. Taking the sign nearer to `from` makes
    // the blend go the short way round.
    const Vec4 goal = turns && dot(from[i], to[i]) < 0 ? -to[i] : to[i];
    const Vec4 mixed = from[i] + (goal - from[i]) * share;
    to[i] = turns ? glm::normalize(mixed) : mixed;
  }
}

void Rig::Show(const Pose& pose) {
  // Checks the bounds again after each write: activating a node runs game code, which may release this rig.
  for (size_t i = 0; i < bindings_.size(); i++) {
    const Binding& binding = bindings_[i];
    const Vec4 value = binding.replaces ? pose[i] : OnTopOf(binding.rest, binding.kind, pose[i]);
    if (value == binding.shown || !binding.IsAlive()) continue;
    Write(binding, value);
    // Stores what the node reports, which can differ from what was written: an alpha of 1.2 is
    // clamped to 1, and an activity of 0.7 reads back as 1. Otherwise Rest would mistake the
    // difference for a change by the game.
    if (i < bindings_.size() && binding.IsAlive()) bindings_[i].shown = ValueOf(binding);
  }
}

void Rig::Roll(const Track* track, float distance) {
  if (distance == 0) return;
  for (const BoundWheel& wheel : wheels_) {
    if (wheel.track != track || !wheel.node) continue;
    // Distance over radius is the angle in radians: 1 unit on a radius of 0.5 gives 2 radians,
    // about 115 degrees.
    const Quat turn = AngleAxis(distance / wheel.radius * kRadToDeg, kRight);
    wheel.node->SetLocalRotation(glm::normalize(wheel.node->LocalRotation() * turn));
  }
}

float Rig::TakeDistance() {
  const Vec3 position = DrawnPosition(root_);
  const Vec3 step = position - lastPosition_;
  // Stored before the early return, so a teleport is dropped once and the next call measures from
  // the new place.
  lastPosition_ = position;
  const float length = Length(Flat(step));
  const bool leaps = wheels_.empty() && std::abs(step.y) >= kMinRise;
  if (leaps || !(length > 0 && length <= kLongestStep)) return 0;  // also if `length` is NaN
  const float scale = std::abs(root_->WorldScale().z);
  // Converts to the object's units, so 0.6 in the world at a scale of 2 is 0.3. A scale of 0 gives
  // no finite result, and the distance then counts as 0.
  const float distance = std::copysign(length / scale, dot(Flat(step), root_->Forward()));
  return std::isfinite(distance) ? distance : 0;
}

}  // namespace engine

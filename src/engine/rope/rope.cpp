/*
 * Draws ropes as chains of stretched tubes and lets them lag behind when their ends move. Trail
 * keeps an offset for each point in trail_, and Point adds it to the hanging parabola when
 * DrawRopes collects the links. The visible ropes share one mesh and one list of instances, so a
 * single draw covers them all. Nothing is drawn until AddRopePass has registered DrawRopes.
 */
#include "engine/rope/rope.h"

#include "engine/assets/describe.h"
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/material.h"
#include "engine/mesh/mesh.h"
#include "engine/scene/active_list.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr float kTrailSeconds = 0.6f;
constexpr float kLongestTrail = 0.25f;  // of the rope's middle, as a share of the distance between the ends
constexpr int kSides = 6;

// A tube of radius 1 from z = 0 to 1.
MeshData Tube() {
  MeshData data;
  for (uint32_t side = 0; side < kSides; ++side) {
    const float angle = 2 * kPi * side / kSides;
    const Vec3 outward{std::cos(angle), std::sin(angle), 0};
    for (const Vec3 along : {kZero, kForward}) {
      data.vertices.push_back({.position = outward + along});
      data.vertices.back().SetNormal(outward);
    }
    // Even indices lie at z = 0 and odd ones at z = 1. The last side wraps round to the first: for
    // side 5, own is 10 and next is 0.
    const uint32_t own = 2 * side, next = 2 * ((side + 1) % kSides);
    data.indices.insert(data.indices.end(), {own, next, own + 1, next, next + 1, own + 1});
  }
  return data;
}

struct Links {
  std::unique_ptr<Mesh> mesh;
  std::vector<MeshInstance> instances;
};
PerRun<Links> links;

void CollectLinks(const Rope& rope) {
  const Vec4 tint(Linear(rope.colour), 0);
  Vec3 from = rope.Point(0);
  for (int i = 1; i <= Rope::kLinks; ++i) {
    const Vec3 to = rope.Point(i);
    // A link without length has no direction to turn to. `from` stays where it is, so the next
    // link still joins on to the last one added.
    if (SamePosition(from, to)) continue;
    const Quat turn = LookRotation(to - from);
    const Vec3 overlap = turn * kForward * (rope.radius / 2);  // closes the gap on the outside of a bend
    // The first two columns carry the radius and the third the link's whole length, so the tube's
    // z from 0 to 1 is stretched along the link.
    const Mat4 link(Vec4(turn * kRight * rope.radius, 0), Vec4(turn * kUp * rope.radius, 0),
                    Vec4(to - from + overlap, 0), Vec4(from, 1));
    links->instances.emplace_back(link, tint);
    from = to;
  }
}

void DrawRopes(const DrawView& view) {
  links->instances.clear();
  for (const Rope* rope : ActiveList<Rope>::All()) {
    // Point dereferences both ends, so a rope that lacks one must be left out here.
    if (rope->start && rope->end && view.Shows(rope->Object()->Layer())) CollectLinks(*rope);
  }
  if (links->instances.empty()) return;
  if (!links->mesh) links->mesh = std::make_unique<Mesh>("rope", Tube());
  DrawInstances(view, *links->mesh, links->instances);
}

}  // namespace

// The rope hangs in a parabola that is `spare` longer than the distance between its ends.
Vec3 Rope::Point(int index) const {
  const Vec3 from = start->Position(), to = end->Position();
  const float span = Distance(from, to);
  const float spare = std::max(length * (1 + slack) - span, 0.f);
  // Solves the approximation for a shallow parabola, arc = span + 8 * sag * sag / (3 * span), for
  // the sag. With a span of 1 and 0.03 to spare, the middle hangs about 0.11 lower.
  const float sag = std::sqrt(3 * span * spare / 8);
  const float share = static_cast<float>(index) / kLinks;
  Vec3 point = glm::mix(from, to, share) + trail_.at(index);
  point.y = std::max(point.y - sag * 4 * share * (1 - share), std::min(from.y, to.y));
  return point;
}

void Rope::Trail(float seconds) {
  if (!start || !end) return;
  const Vec3 startMoved = start->Position() - lastStart_, endMoved = end->Position() - lastEnd_;
  lastStart_ = start->Position();
  lastEnd_ = end->Position();
  // The first call after enabling only records the ends. Otherwise any move made before it would
  // count as one huge step.
  if (!std::exchange(hasLastEnds_, true)) return;
  const float kept = std::exp(-seconds / kTrailSeconds);
  const float longest = kLongestTrail * Distance(lastStart_, lastEnd_);
  for (int i = 1; i < kLinks; ++i) {
    const float share = static_cast<float>(i) / kLinks, bow = std::sin(kPi * share);
    // Pushes the point against the movement of the ends, then lets the offset fade to 37% of
    // itself per kTrailSeconds. Points 0 and kLinks are never written, so the rope stays attached.
    const Vec3 trail = (trail_[i] - Flat(glm::mix(startMoved, endMoved, share)) * bow) * kept;
    // With the ends 2 apart, the middle trails by 0.5 at most, and points nearer to an end by
    // less.
    trail_[i] = Normalise(trail) * std::min(Length(trail), longest * bow);
  }
}

void Rope::OnEnable() {
  trail_ = {};
  hasLastEnds_ = false;
  ActiveList<Rope>::Add(this);
}

void Rope::OnDisable() { ActiveList<Rope>::Remove(this); }

void Rope::Describe(Type<Rope>& type) {
  type.Fields<&Rope::start, &Rope::end, &Rope::length, &Rope::slack, &Rope::radius, &Rope::colour>();
}

void RopeSolver::OnLateFrame() {
  for (Rope* rope : ActiveList<Rope>::All()) rope->Trail(Time::FrameSeconds());
}

void detail::AddRopePass() { AddDrawPass(DrawStage::Effects, DrawRopes); }

}  // namespace engine

DESCRIBED(engine::Rope);
DESCRIBED(engine::RopeSolver);

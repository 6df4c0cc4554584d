/*
 * Tests lines of sight against boxes taken from the renderers around a place. Note gathers the
 * boxes, and the other public methods work on these copies, so Note comes first, and a thing that
 * moves afterwards is still tested where it was. IsHidden and ThingsBefore follow the line from
 * the lens to the point; IsCrowned starts at the head, leads away from the lens and meets only
 * slender things.
 */
#include "level/stage/sight.h"

#include "engine/graphics/renderer.h"

namespace {

constexpr float kReach = 16, kLowest = 0.25f;
constexpr float kHollowFrom = 2;  // such as a fence around the plot, which counts piece by piece
constexpr float kLargestThing = 4.5f;
constexpr float kSlender = 1.3f, kHigh = 1.4f, kAboveHeads = 1.7f, kFarBehind = 12;
constexpr Vec2 kCrowns[] = {
    {0, 0.1f}, {-0.2f, 0.25f}, {0.2f, 0.25f}, {0, 0.4f}, {0, 0.65f}};  // around a head

// Clips the line to the box, axis by axis; `enters` and `leaves` are fractions of the way. On a
// way from x = 0 to 10, a box from 4 to 6 gives 0.4 and 0.6. Starting with 0 and 1 rules out boxes
// before `from` or beyond `to`.
bool Crosses(const Bounds& box, Vec3 from, Vec3 to) {
  const Vec3 way = to - from;
  float enters = 0, leaves = 1;
  for (int axis = 0; axis < 3; ++axis) {
    const float a = (box.min[axis] - from[axis]) / way[axis], b = (box.max[axis] - from[axis]) / way[axis];
    enters = std::max(enters, std::min(a, b));
    leaves = std::min(leaves, std::max(a, b));
  }
  return enters < leaves;
}

bool IsSmall(const Bounds& box, float largest = kLargestThing) {
  return std::max(box.Size().x, box.Size().z) < largest;
}

// None for what is as large as a wall. A node at the origin only holds others together.
SceneObject* WholeThing(const engine::Renderer& part) {
  SceneObject* whole = nullptr;
  Bounds box = part.WorldBounds();
  // Climbs while the node, with all renderers below it, stays narrower than kLargestThing, and
  // returns the last node that fitted. The part's own node is tried even at the origin.
  for (SceneObject* node = part.Object(); node && (!whole || node->Position() != kZero);
       node = node->Parent()) {
    for (const engine::Renderer* piece : node->GetAllInChildren<engine::Renderer>())
      box.Include(piece->WorldBounds());
    if (!IsSmall(box)) break;
    whole = node;
  }
  return whole;
}

}  // namespace

void Sight::Note(Vec3 around, const std::function<bool(const SceneObject*)>& isLeftOut) {
  for (const engine::Renderer* part : engine::Renderer::All()) {
    const Bounds box = part->WorldBounds();
    if (box.max.y < kLowest || !part->GetMesh() || isLeftOut(part->Object())) continue;
    if (Length(Flat(box.Centre() - around)) > kReach + Length(Flat(box.Extents()))) continue;
    Thing& thing = things_.emplace_back(Thing{.renderer = part, .box = box});
    NoteSlender(*part, box);
    // A line can pass through the empty middle of a box this deep both ways, so its parts are
    // noted too. A straight fence of 10 by 0.2 is judged by its one box.
    if (std::min(box.Size().x, box.Size().z) < kHollowFrom) continue;
    for (const engine::MeshPart& piece : part->GetMesh()->Coarse().parts)
      thing.parts.push_back(piece.bounds.Transformed(part->Object()->WorldMatrix()));
  }
}

// Of larger things only what stands high, such as a pot on a shelf.
void Sight::NoteSlender(const engine::Renderer& part, const Bounds& box) {
  if (IsSmall(box, kSlender)) return slender_.push_back(box);
  if (!IsSmall(box) || box.max.y < kAboveHeads) return;
  for (const engine::MeshPart& piece : part.GetMesh()->Data().parts) {
    const Bounds top = piece.bounds.Transformed(part.Object()->WorldMatrix());
    if (IsSmall(top, kSlender) && top.min.y > kHigh && top.max.y > kAboveHeads) slender_.push_back(top);
  }
}

bool Sight::Thing::IsMetBy(Vec3 from, Vec3 to) const {
  const auto isMet = [&](const Bounds& piece) { return Crosses(piece, from, to); };
  return isMet(box) && (parts.empty() || std::ranges::any_of(parts, isMet));
}

bool Sight::IsHidden(Vec3 point, Vec3 lens) const {
  return std::ranges::any_of(things_, [&](const Thing& thing) { return thing.IsMetBy(lens, point); });
}

bool Sight::IsCrowned(Vec3 head, Vec3 lens) const {
  const Vec3 right = Normalise(glm::cross(kUp, Flat(head - lens)));
  return std::ranges::any_of(kCrowns, [&](Vec2 beside) {
    const Vec3 from = head + right * beside.x + kUp * beside.y;
    const Vec3 to = from + Normalise(from - lens) * kFarBehind;
    return std::ranges::any_of(slender_, [&](const Bounds& box) { return Crosses(box, from, to); });
  });
}

std::vector<SceneObject*> Sight::ThingsBefore(Vec3 point, Vec3 lens) const {
  std::vector<SceneObject*> before;
  for (const Thing& thing : things_) {
    SceneObject* whole = thing.IsMetBy(lens, point) ? WholeThing(*thing.renderer) : nullptr;
    // Several parts can belong to the same whole, which is listed once.
    if (whole && std::ranges::count(before, whole) == 0) before.push_back(whole);
  }
  return before;
}

/*
 * Compares the meshes in view with those of the previous call and measures how much of the view
 * has changed abruptly. Look takes a snapshot with WhatIsDrawn, sorts its things into came, gone
 * and steady, drops those with a plausible replacement and casts a grid of rays at the rest with
 * Nearest. A snapshot holds its own paths, meshes and poses, so a vanished thing can still be
 * traced. Call Look once per frame, because its limits are meant for one frame's movement.
 */
#include "support/continuity.h"

#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "support/triangle.h"

namespace {

using engine::Camera;
using engine::Ray;
using engine::Renderer;
using engine::Shader;

// With 27 x 48 = 1296 rays, one ray stands for about 0.08 % of the view.
constexpr glm::ivec2 kRays{27, 48};
constexpr float kCut = 1.5f, kCutDegrees = 15;  // a camera that moves further in a frame has cut
constexpr float kLeap = 0.5f;                   // nobody walks or drives this far in a frame
constexpr float kFades = 0.25f;                 // a smaller change of opacity in a frame is a fade
// A figure may replace another, or change clothes, within these limits.
constexpr float kUnderstudy = 0.3f;    // how far it may move
constexpr float kMaxInClothes = 1.5f;  // the factor by which its size may change

float OpacityOf(const Renderer& renderer) {
  const engine::Material& material = *renderer.SharedMaterial();
  if (material.shader == Shader::Hidden) return 0;
  return material.shader == Shader::SeeThrough ? material.GetColour("_Color").a : 1;
}

// The distance along the ray to the box; infinity if the ray misses it.
float Reaches(const Bounds& box, const Ray& ray) {
  const Vec3 one = (box.min - ray.origin) / ray.direction, other = (box.max - ray.origin) / ray.direction;
  const Vec3 in = glm::min(one, other), out = glm::max(one, other);
  // The ray is inside the box from the latest entry to the earliest exit. Entries 2, 3, 1 and
  // exits 5, 6, 4 give 3, as 3 <= 4. The 0 makes a box around the origin count as reached at once
  // and rules out boxes behind it.
  const float from = std::max({in.x, in.y, in.z, 0.f});
  return from <= std::min({out.x, out.y, out.z}) ? from : INFINITY;
}

}  // namespace

std::map<const Renderer*, Continuity::Thing> Continuity::WhatIsDrawn(const Camera& camera) {
  std::map<const Renderer*, Thing> things;
  for (const Renderer* renderer : Renderer::All()) {
    const bool isSeen = camera.cullingMask & engine::LayerBit(renderer->Object()->Layer());
    const float opacity = OpacityOf(*renderer);
    if (!isSeen || !renderer->GetMesh() || opacity == 0) continue;
    Thing& thing = things[renderer];
    thing = {renderer->Object()->Path(), renderer->GetMesh(), {}, renderer->WorldBounds(), opacity};
    const auto* skinned = dynamic_cast<const engine::SkinnedMeshRenderer*>(renderer);
    for (size_t bone = 0; skinned && bone < thing.mesh->Bones().size(); ++bone)
      thing.pose.push_back(skinned->BoneMatrix(bone));
    // A mesh without bones gets one matrix, so a pose is never empty and Nearest can index it.
    if (thing.pose.empty()) thing.pose.push_back(renderer->Object()->WorldMatrix());
  }
  return things;
}

Continuity::Hit Continuity::Nearest(const std::vector<const Thing*>& things, const Ray& ray, float within) {
  // Starting from the limit with no thing means that the result names a thing only if it is nearer
  // than `within`.
  Hit hit{within};
  for (const Thing* thing : things) {
    if (Reaches(thing->box, ray) >= hit.distance) continue;
    const engine::MeshData& mesh = thing->mesh->Coarse();
    const auto corner = [&](size_t i) {
      const engine::Vertex& vertex = mesh.vertices[mesh.indices[i]];
      // Clamping the bone's index lets vertices of a mesh with a single matrix share that matrix.
      return Vec3(thing->pose[std::min<size_t>(vertex.bone, thing->pose.size() - 1)] *
                  engine::Vec4(vertex.position, 1));
    };
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
      const float distance = WayToTriangle(ray, corner(i), corner(i + 1), corner(i + 2));
      if (distance < hit.distance) hit = {distance, thing};
    }
  }
  return hit;
}

Continuity::Jump Continuity::Look() {
  const Camera* camera = Camera::Main();
  if (!camera) return {};
  const Lens lens{camera->Object()->Position(), camera->Object()->Rotation()};
  // Both snapshots are replaced before the test for a cut, so the frame after a cut is compared
  // with the new view and not with the one before it.
  const Lens before = std::exchange(lens_, lens);
  const std::map old = std::exchange(things_, WhatIsDrawn(*camera));
  if (Distance(lens.position, before.position) > kCut || Angle(lens.rotation, before.rotation) > kCutDegrees)
    return {};

  // The pointers in came and steady lead into things_, those in gone into old; both maps stay
  // unchanged until the return.
  std::vector<const Thing*> came, gone, steady;
  for (const auto& [renderer, thing] : things_) {
    const auto was = old.find(renderer);
    // A thing that leaps 0.5 or more counts as two: one that vanished at the old place and one
    // that came at the new.
    const bool isSame = was != old.end() && Distance(was->second.box.Centre(), thing.box.Centre()) < kLeap;
    // Something new starts from 0, so at opacity 0.2 it is still steady, while a change from 0.4
    // to 1 counts as came.
    const float opacity = isSame ? was->second.opacity : 0;
    (std::abs(opacity - thing.opacity) < kFades ? steady : came).push_back(&thing);
    if (!isSame && was != old.end() && was->second.opacity >= kFades) gone.push_back(&was->second);
  }
  for (const auto& [renderer, thing] : old) {
    if (thing.opacity >= kFades && !things_.contains(renderer)) gone.push_back(&thing);
  }
  std::vector<const Thing*> jumped;
  for (const auto* side : {&came, &gone}) {
    for (const Thing* thing : *side) {
      const auto& others = side == &came ? gone : came;
      const bool hasDouble = std::ranges::any_of(others, [&](const Thing* other) {
        const float larger = Length(thing->box.Size()) / Length(other->box.Size());
        // Taking the larger of the ratio and its inverse makes the order irrelevant: sizes 2 and
        // 1.6 give 1.25 either way.
        return Distance(thing->box.Centre(), other->box.Centre()) < kUnderstudy &&
               std::max(larger, 1 / larger) < kMaxInClothes;
      });
      if (!hasDouble) jumped.push_back(thing);
    }
  }
  if (jumped.empty()) return {};

  std::map<std::string, int> rays;
  int all = 0;
  for (int x = 0; x < kRays.x; ++x) {
    for (int y = 0; y < kRays.y; ++y) {
      const Ray ray = camera->ScreenToRay((Vec2(x, y) + 0.5f) / Vec2(kRays) * engine::Screen::Size());
      const Hit hit = Nearest(jumped, ray);
      // A jump hidden behind something steady can't be noticed, so its ray doesn't count.
      if (!hit.thing || Nearest(steady, ray, hit.distance).thing) continue;
      ++all;
      ++rays[Concat(std::ranges::count(came, hit.thing) ? "+" : "-", hit.thing->path)];
    }
  }
  if (all == 0) return {};
  const auto most = std::ranges::max_element(rays, {}, [](const auto& entry) { return entry.second; });
  // The share covers all jumps together, while the name is that of the path with the most rays.
  return {static_cast<float>(all) / (kRays.x * kRays.y), most->first};
}

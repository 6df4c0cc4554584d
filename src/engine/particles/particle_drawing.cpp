/*
 * Draws live particles in two ways: as instanced solids in the world, and as flat rectangles in a
 * canvas. For the world, DrawParticles sorts the particles of all visible emitters into one batch
 * per shape, and Collect works out the placement and colour of each. The meshes are built when
 * their shape is first needed. Emitters in the interface are skipped there and painted by their
 * ParticleGraphic instead. Both ways ask the emitter for place and size, so its attraction and
 * shrinking show in either.
 */
#include "engine/particles/particle_drawing.h"

#include <array>

#include "engine/graphics/camera.h"
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/material.h"
#include "engine/graphics/texture.h"
#include "engine/interface/kit.h"
#include "engine/interface/painter.h"
#include "engine/mesh/mesh.h"
#include "engine/mesh/shapes.h"
#include "engine/particles/particle_emitter.h"
#include "engine/scene/active_list.h"

namespace engine {
namespace {
// Chip has to stay the last shape, or the batches won't have room for those after it.
constexpr size_t kShapeCount = static_cast<size_t>(ParticleShape::Chip) + 1;
constexpr float kStarWobbleDegrees = 25;
constexpr float kDropStretch = 1.7f;
constexpr float kConfettiAspect = 0.6f;

// Returns a solid of flat triangles, which connect the outline in the xy plane with two tips, one in front of
// it and one behind. The outline must run counter-clockwise.
MeshData Faceted(std::span<const Vec2> outline, float thickness) {
  MeshData data;
  // Facets don't share vertices, so each keeps a flat normal of its own. An outline of 5 points
  // gives 10 facets and 30 vertices.
  const auto addFacet = [&](Vec3 a, Vec3 b, Vec3 c) {
    for (Vec3 corner : {a, b, c}) {
      Vertex vertex{.position = corner};
      vertex.SetNormal(glm::normalize(glm::cross(b - a, c - a)));
      data.indices.push_back(static_cast<uint32_t>(data.vertices.size()));
      data.vertices.push_back(vertex);
    }
  };
  for (size_t i = 0; i < outline.size(); i++) {
    const Vec3 a(outline[i], 0), b(outline[(i + 1) % outline.size()], 0);
    addFacet(a, b, kForward * (thickness / 2));
    // The swapped corners reverse the winding, so that the normals at the back point outwards too.
    addFacet(b, a, kForward * (-thickness / 2));
  }
  return data;
}

MeshData Star() {
  constexpr int kCorners = 10;
  std::vector<Vec2> outline;
  for (int i = 0; i < kCorners; i++) {
    const float angle = 2 * kPi * static_cast<float>(i) / kCorners;
    // Even corners are the points of the star and odd ones the notches between them. The first is
    // at the top, (0, 0.5), and the negative sine makes the outline run counter-clockwise, as
    // Faceted requires.
    outline.push_back(Vec2(-std::sin(angle), std::cos(angle)) * (i % 2 == 0 ? 0.5f : 0.26f));
  }
  return Faceted(outline, 0.26f);
}

MeshData Ball(float usualRadius) {
  const Shape& shape = LowPolyBallShape(usualRadius);
  MeshData data{.indices = shape.indices};
  for (const Shape::Point& point : shape.points) {
    // The ball is always 1 across, so the size of a particle is its diameter; usualRadius only
    // goes into the choice of the shape.
    data.vertices.push_back({.position = point.normal * 0.5f, .gloss = 0});
    data.vertices.back().SetNormal(point.normal);
  }
  return data;
}

MeshData ShapeOf(ParticleShape shape) {
  static constexpr Vec2 kBlade[] = {{0, 0.5f}, {-0.17f, 0}, {-0.12f, -0.5f}, {0.12f, -0.5f}, {0.17f, 0}};
  static constexpr Vec2 kSlip[] = {{0.5f, 0.3f}, {-0.5f, 0.3f}, {-0.5f, -0.3f}, {0.5f, -0.3f}};
  static constexpr Vec2 kChip[] = {
      {0.5f, 0.1f}, {0.1f, 0.45f}, {-0.45f, 0.25f}, {-0.3f, -0.4f}, {0.3f, -0.35f}};
  switch (shape) {
    case ParticleShape::Blade:
      return Faceted(kBlade, 0.14f);
    case ParticleShape::Star:
      return Star();
    case ParticleShape::Confetti:
      return Faceted(kSlip, 0.06f);
    case ParticleShape::Puff:
      return Ball(0.2f);
    case ParticleShape::Drop:
      return Ball(0.05f);
    case ParticleShape::Chip:
      break;
  }
  return Faceted(kChip, 0.6f);
}

// The mesh is kept between draws. The instances only live for one draw, but clearing the vector
// keeps its memory for the next.
struct Batch {
  std::unique_ptr<Mesh> mesh;
  std::vector<MeshInstance> instances;
};
PerRun<std::array<Batch, kShapeCount>> batches;

void Collect(const ParticleEmitter& emitter, Quat facing, std::vector<MeshInstance>& instances) {
  const SceneObject* object = emitter.Object();
  // The matrix of the object is applied to local particles below. Taking its rotation out here
  // first keeps stars turned to the camera.
  if (emitter.local) facing = glm::inverse(object->Rotation()) * facing;
  for (const ParticleEmitter::Particle& particle : emitter.Particles()) {
    Vec3 size(emitter.SizeOf(particle));
    Quat rotation = AngleAxis(particle.angle, particle.axis);
    if (emitter.bit == ParticleShape::Star) {
      // Stars face the camera: from the side they wouldn't look like stars.
      rotation = facing * Euler(0, kStarWobbleDegrees * std::sin(particle.angle * kDegToRad), particle.angle);
    } else if (emitter.bit == ParticleShape::Drop) {
      // Drops point along their flight and are stretched that way: one of size 0.1 is 0.17 long.
      rotation = LookRotation(particle.velocity);
      size.z *= kDropStretch;
    }
    // For a local emitter this is still relative to the object, and the world matrix completes it.
    const Mat4 placement = Compose(emitter.PlaceOf(particle), rotation, size);
    instances.emplace_back(emitter.local ? object->WorldMatrix() * placement : placement,
                           Vec4(Linear(particle.colour), emitter.glow));
  }
}

void DrawParticles(const DrawView& view) {
  for (const ParticleEmitter* emitter : ActiveList<ParticleEmitter>::All()) {
    if (emitter->LiveCount() == 0 || emitter->IsInInterface() || !view.Shows(emitter->Object()->Layer()))
      continue;
    const size_t shape = static_cast<size_t>(emitter->bit);
    // An emitter with a value outside the known shapes is left out, as it would index past the
    // array.
    if (shape < kShapeCount)
      Collect(*emitter, view.camera->Object()->Rotation(), (*batches)[shape].instances);
  }
  for (size_t shape = 0; shape < kShapeCount; shape++) {
    Batch& batch = (*batches)[shape];
    if (batch.instances.empty()) continue;
    if (!batch.mesh)
      batch.mesh = std::make_unique<Mesh>("particle", ShapeOf(static_cast<ParticleShape>(shape)));
    DrawInstances(view, *batch.mesh, batch.instances);
    // Emptied after each draw, because the next view collects again for its own camera and layers.
    batch.instances.clear();
  }
}

}  // namespace

void ParticleGraphic::Paint(Painter& painter, const Rect& rect) {
  const ParticleEmitter* emitter = Get<ParticleEmitter>();
  if (!emitter || emitter->LiveCount() == 0) return;
  // Only looked up if the emitter has no sprite of its own, and then kept, so that not every
  // repaint searches for it.
  if (!emitter->sprite && !icon_ && !emitter->icon.empty()) icon_ = KitSprite(emitter->icon);
  const std::shared_ptr<Sprite>& sprite = emitter->sprite ? emitter->sprite : icon_;
  for (const ParticleEmitter::Particle& particle : emitter->Particles()) {
    // Without a sprite, the height swings between 0 and 0.6 of the width: a size of 20 gives 20 by
    // 12 when the face shows fully.
    Vec2 size(emitter->SizeOf(particle));
    // Confetti flutters, showing more or less of its face. How fast depends on axis.z, which is never 0.
    if (!sprite) size.y *= kConfettiAspect * std::abs(std::cos(particle.angle * kDegToRad / particle.axis.z));
    painter.Draw(sprite.get(), Rect::Around(emitter->PlaceOf(particle), size), particle.colour,
                 particle.angle);
  }
}

void detail::AddParticlePass() { AddDrawPass(DrawStage::Effects, DrawParticles); }

}  // namespace engine

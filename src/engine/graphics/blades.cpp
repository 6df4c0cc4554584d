/*
 * Draws each field of grass as one instanced call, with one instance per blade. Grow and Cut
 * change only the copy in memory, and the next Draw that passes the frustum test brings the GPU up
 * to date. It uploads the whole field if there are no buffers yet, or else just the blades listed
 * in cut_.
 */
#include "engine/graphics/blades.h"

#include "engine/assets/describe.h"
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/look.h"
#include "engine/graphics/material.h"
#include "engine/graphics/programs.h"
#include "engine/scene/active_list.h"

namespace engine {
namespace {

constexpr Color kRootColour = Color::Hex(0x4F9A45), kTipColour = Color::Hex(0xB4E06E);
// Two vertices for each of the three bands and one for the tip: 3 * 2 + 1. It must match the
// highest index in kTriangles, 6.
constexpr int kVertices = 7;
// The triangles of a blade of grass: three bands, from two vertices at its root to one at its tip. The
// vertices are in blades.vert.
constexpr uint32_t kTriangles[] = {0, 2, 3, 0, 3, 1, 2, 4, 5, 2, 5, 3, 4, 6, 5};
// Four floats from `root` take in `stands` too, so that member must stay right behind it.
constexpr gpu::Attribute kAttributes[] = {{4, gpu::Attribute::Float, offsetof(Blades::Blade, root)},
                                          {3, gpu::Attribute::Float, offsetof(Blades::Blade, lean)}};

}  // namespace

void Blades::Grow(std::vector<Blade> blades) {
  blades_ = std::move(blades);
  // These indices belong to the old blades and could lie past the end of the new ones.
  cut_.clear();
  buffers_.Drop();
  bounds_ = {Vec3(INFINITY), Vec3(-INFINITY)};
  for (const Blade& blade : blades_) bounds_.Include(blade.root);
}

// The blade stays in the vector, so the indices of the others don't change. An index out of range
// throws.
void Blades::Cut(size_t blade) {
  blades_.at(blade).stands = 0;
  cut_.push_back(blade);
}

void Blades::DrawAll(const DrawView& view) {
  for (Blades* field : ActiveList<Blades>::All()) {
    if (!field->blades_.empty() && view.Shows(field->Object()->Layer())) field->Draw(view);
  }
}

void Blades::Draw(const DrawView& view) {
  // The bounds hold only the roots, so they are widened by the size of a blade: 0.09 + 0.42 = 0.51
  // by default. A field out of view returns before cut_ is cleared, and its cuts wait.
  const Vec3 reach(bladeWidth + bladeHeight);
  if (!Frustum(view.viewProjection).Touches({bounds_.min - reach, bounds_.max + reach})) return;

  BladeBuffers* buffers = buffers_.Get();
  if (!buffers) {
    buffers = &buffers_.Make();
    buffers->blades.Upload(blades_);
    buffers->indices.Upload(kTriangles);
    buffers->array.Attach(buffers->blades, 0, sizeof(Blade), kAttributes,
                          gpu::VertexArray::Step::PerInstance);
    buffers->array.SetIndices(buffers->indices);
  } else {
    for (const size_t cut : cut_) buffers->blades.Patch(cut * sizeof(Blade), &blades_[cut], sizeof(Blade));
  }
  // Right after either branch, because a full upload already contains the cuts.
  cut_.clear();

  const gpu::Program& program = UseProgram(ProgramName::Blades, view.viewProjection);
  const Material& look = material ? *material : *Material::Plain();
  const Vec3 tint = look.Tint();
  program.Set("uUp", up);
  program.Set("uDownwind", downwind);
  program.Set("uBladeSize", Vec2(bladeWidth, bladeHeight));
  program.Set("uRoot", tint * Linear(look.GetColour("_GrassRoot", kRootColour)));
  program.Set("uTip", tint * Linear(look.GetColour("_GrassTip", kTipColour)));
  buffers->array.DrawIndexed(0, std::size(kTriangles), kVertices, blades_.size());
}

void Blades::OnEnable() { ActiveList<Blades>::Add(this); }

void Blades::OnDisable() { ActiveList<Blades>::Remove(this); }
DESCRIBED(Blades);

}  // namespace engine

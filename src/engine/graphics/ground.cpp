/*
 * Draws three kinds of things on the ground: flat patches, marks and tufts of grass. Objects of
 * each type add themselves to an ActiveList while enabled, and the type's DrawAll walks that list
 * for one view, leaving out layers that the view doesn't show. Patches and marks become one quad
 * each, and DrawQuads sends a whole list in a single draw call. Tufts are scattered from seeds at
 * an object's first draw and sorted into square cells, so that later draws only pick the cells in
 * sight. The lists and GPU buffers belong to the current context and are shared by all objects of
 * a type.
 */
#include "engine/graphics/ground.h"

#include "engine/assets/describe.h"
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/look.h"
#include "engine/graphics/material.h"
#include "engine/graphics/material_uniforms.h"
#include "engine/graphics/programs.h"
#include "engine/graphics/texture.h"
#include "engine/scene/active_list.h"

namespace engine {
namespace {

using gpu::Attribute;

// Three triangles. The only attribute advances per instance, so the shader can tell the nine
// vertices of a tuft apart only by gl_VertexID.
constexpr int kVerticesPerTuft = 9;
constexpr Attribute kTuftAttributes[] = {{4, Attribute::Float, 0}};

constexpr float kTuftCell = 2;  // tufts in one square of this size are culled together

struct SeenTufts {
  std::vector<Vec4> tufts;
  gpu::Buffer buffer;
  gpu::VertexArray array;
};
gpu::PerContext<SeenTufts> seenTufts;

// The attributes take locations 0 to 3 in the order listed, so a change to Quad needs the same
// change in this list and in the shader.
struct Patches {
  struct Quad {  // as ground.vert reads it
    Vec4 middle, axes;
    Vec3 colour, patches;
  };
  std::vector<Quad> quads;
  gpu::QuadBatch batch{sizeof(Quad),
                       {{4, Attribute::Float, offsetof(Quad, middle)},
                        {4, Attribute::Float, offsetof(Quad, axes)},
                        {3, Attribute::Float, offsetof(Quad, colour)},
                        {3, Attribute::Float, offsetof(Quad, patches)}}};
};
gpu::PerContext<Patches> allPatches;

struct Marks {
  struct Quad {  // as marks.vert reads it
    Vec4 box, shape;
    Texel colour;
    float hem;
  };
  std::vector<Quad> quads;
  gpu::QuadBatch batch{sizeof(Quad),
                       {{4, Attribute::Float, offsetof(Quad, box)},
                        {4, Attribute::Float, offsetof(Quad, shape)},
                        {4, Attribute::Byte, offsetof(Quad, colour)},
                        {1, Attribute::Float, offsetof(Quad, hem)}}};
};
gpu::PerContext<Marks> allMarks;

template <class Quads>
void DrawQuads(Quads& all, ProgramName program, const DrawView& view) {
  if (all.quads.empty()) return;
  UseProgram(program, view.viewProjection);
  all.batch.Upload(all.quads);
  all.batch.Draw(0, all.quads.size());
  // The list outlives the call, so without this the next view would draw these quads again. The
  // vector keeps its memory for the next filling.
  all.quads.clear();
}

// Returns x, z and two random numbers for each tuft. Doesn't use the game's random numbers, because drawing
// must not affect the course of a game.
std::vector<Vec4> Scatter(std::span<const LooseTufts::Strip> strips) {
  std::vector<Vec4> tufts;
  for (const LooseTufts::Strip& strip : strips) {
    // Each strip starts from its own seed, so editing one strip leaves the tufts of the others
    // where they are.
    uint32_t state = strip.seed;
    const auto next = [&](float from, float to) {
      state = state * 1664525 + 1013904223;
      // The upper 24 bits become a fraction below 1, which a float holds exactly: with from = -1
      // and to = 1, a shifted state of 1 << 23 gives 0.
      return from + (to - from) * (state >> 8) / (1 << 24);
    };
    for (int clump = 0; clump < strip.clumps; clump++) {
      // z is drawn before x; swapping them would move all clumps.
      const float z = next(strip.from.y, strip.to.y), x = next(strip.from.x, strip.to.x);
      const auto holdsIt = [&](Vec4 free) {
        return x >= free[0] && z >= free[1] && x <= free[2] && z <= free[3];
      };
      // Only the clump's centre is tested, so its tufts may still reach into the rectangle by up
      // to `spread`. A skipped clump uses up two random numbers and none for its tufts, so a
      // change to `without` can also rearrange later clumps of the strip.
      if (std::ranges::any_of(strip.without, holdsIt)) continue;
      for (int i = 0; i < strip.tufts; i++) {
        tufts.push_back({x + next(-strip.spread, strip.spread), z + next(-strip.spread, strip.spread),
                         next(0, 1), next(0, 1)});
      }
    }
  }
  return tufts;
}

}  // namespace

void GroundPatch::DrawAll(const DrawView& view) {
  for (const GroundPatch* patch : ActiveList<GroundPatch>::All()) {
    if (!view.Shows(patch->Object()->Layer())) continue;
    const Mat4& world = patch->Object()->WorldMatrix();
    // Half the patch's sides as world vectors. An unrotated, unscaled patch of size (4, 6) gives
    // across.x = 2 and along.z = 3. Only x and z are passed on, so a tilted patch is still drawn
    // level, at the height of its origin.
    const Vec4 across = world[0] * (patch->size.x / 2), along = world[2] * (patch->size.y / 2);
    allPatches->quads.push_back({{Vec3(world[3]), patch->patchScale},
                                 {across.x, across.z, along.x, along.z},
                                 Linear(patch->colour),
                                 Linear(patch->patches.value_or(patch->colour))});
  }
  // Draws the highest patches first, so that the GPU skips the hidden parts of lower ones.
  std::ranges::sort(allPatches->quads, std::greater(),
                    [](const Patches::Quad& quad) { return quad.middle.y; });
  DrawQuads(*allPatches, ProgramName::Ground, view);
}

void GroundPatch::OnEnable() { ActiveList<GroundPatch>::Add(this); }

void GroundPatch::OnDisable() { ActiveList<GroundPatch>::Remove(this); }

void GroundPatch::Describe(Type<GroundPatch>& type) {
  type.Fields<&GroundPatch::size, &GroundPatch::colour, &GroundPatch::patches, &GroundPatch::patchScale>();
}
DESCRIBED(GroundPatch);

void GroundMark::DrawAll(const DrawView& view) {
  for (const GroundMark* mark : ActiveList<GroundMark>::All()) {
    if (!view.Shows(mark->Object()->Layer())) continue;
    const Mat4& world = mark->Object()->WorldMatrix();
    const Vec2 scale(Length(Vec3(world[0])), Length(Vec3(world[2])));
    const float least = std::min(scale.x, scale.y);
    // A mark that is scaled to nothing along either side has no area to draw.
    if (least <= 0) continue;
    // `box` holds the centre and half the sides: size (4, 2) at scale (1, 3) gives (2, 3). The
    // rounding grows with the smaller scale, here 1, while the rim isn't scaled. The angle is that
    // of the object's z axis around the vertical: 0 when it points along world z, a quarter turn
    // when it points along world x.
    allMarks->quads.push_back(
        {{world[3].x, world[3].z, mark->size * scale / 2.f},
         {mark->round * least, mark->rim, world[3].y + mark->height, std::atan2(world[2].x, world[2].z)},
         Texel::Of(mark->colour),
         mark->hem ? 1.f : 0.f});
  }
  DrawQuads(*allMarks, ProgramName::Marks, view);
}

void GroundMark::OnEnable() { ActiveList<GroundMark>::Add(this); }

void GroundMark::OnDisable() { ActiveList<GroundMark>::Remove(this); }

void GroundMark::Describe(Type<GroundMark>& type) {
  type.Fields<&GroundMark::size, &GroundMark::round, &GroundMark::rim, &GroundMark::hem, &GroundMark::height,
              &GroundMark::colour>();
}
DESCRIBED(GroundMark);

// The tufts in the object's own space, sorted so that each cell is one unbroken run from `first`
// up to but not including `end`. Moving the object therefore needs no new scattering.
struct LooseTufts::Scattered {
  struct Cell {
    Bounds feet;
    size_t first, end;
  };

  explicit Scattered(std::vector<Vec4> all) : tufts(std::move(all)) {
    const auto cellOf = [](Vec4 tuft) {
      // A tuft's y is its z on the ground. Rounding down keeps cells equally large around zero:
      // -0.5 falls into cell -1 and 0.5 into cell 0, where truncation would put both into 0.
      return std::pair(FloorToInt(tuft.x / kTuftCell), FloorToInt(tuft.y / kTuftCell));
    };
    std::ranges::sort(tufts, {}, cellOf);
    for (size_t i = 0; i < tufts.size(); i++) {
      const Vec3 foot(tufts[i].x, 0, tufts[i].y);
      // A new cell starts empty and grows by one below. Tufts in cells A, A, B give the runs 0 to
      // 2 and 2 to 3.
      if (i == 0 || cellOf(tufts[i]) != cellOf(tufts[i - 1])) cells.push_back({{foot, foot}, i, i});
      cells.back().feet.Include(foot);
      cells.back().end++;
    }
  }

  std::vector<Vec4> tufts;
  std::vector<Cell> cells;
};

void LooseTufts::DrawAll(const DrawView& view) {
  for (LooseTufts* tufts : ActiveList<LooseTufts>::All()) {
    if (!view.Shows(tufts->Object()->Layer())) continue;
    // Scattered only once, so changes to `strips` show only after the object was disabled and
    // enabled again. Height, lean and colours are read at each draw.
    if (!tufts->scattered_) tufts->scattered_ = std::make_shared<Scattered>(Scatter(tufts->strips));
    const Scattered& all = *tufts->scattered_;
    const Mat4& place = tufts->Object()->WorldMatrix();
    // Including the object's matrix brings the frustum into the object's space, where the cells'
    // bounds can be tested as they are.
    const Frustum frustum(view.viewProjection * place);
    // The bounds contain only the feet, at height 0. The margin makes room for the blades: a
    // height of 0.5 widens the box by 1 on every side.
    const float reach = 2 * tufts->height;
    std::vector<Vec4>& inSight = seenTufts->tufts;
    inSight.clear();
    inSight.reserve(all.tufts.size());
    for (const auto& [feet, first, end] : all.cells) {
      if (frustum.Touches({feet.min - reach, feet.max + reach}))
        inSight.insert(inSight.end(), all.tufts.begin() + first, all.tufts.begin() + end);
    }
    if (inSight.empty()) continue;

    // The program must be in use before its uniforms are set.
    const gpu::Program& program = UseProgram(ProgramName::Tufts, view.viewProjection);
    SetUnmaskedGrassUniforms(program);
    program.Set("uPlace", place);
    program.Set("uSize", Vec4(tufts->height, tufts->halfWidth, 0, 0));
    program.Set("uLean", tufts->lean);
    program.Set("uRoot", Linear(tufts->root));
    program.Set("uLong", Linear(tufts->middle));
    program.Set("uTip", Linear(tufts->tip));
    // All objects share this buffer, so each one uploads its visible tufts just before its own
    // draw call.
    seenTufts->buffer.Upload(inSight);
    seenTufts->array.Attach(seenTufts->buffer, 0, sizeof(Vec4), kTuftAttributes,
                            gpu::VertexArray::Step::PerInstance);
    seenTufts->array.DrawTriangles(kVerticesPerTuft, inSight.size());
  }
}

void LooseTufts::OnEnable() { ActiveList<LooseTufts>::Add(this); }

void LooseTufts::OnDisable() {
  ActiveList<LooseTufts>::Remove(this);
  // Frees the tufts; the next draw after enabling scatters them again from the current strips.
  scattered_.reset();
}

void LooseTufts::Strip::Describe(Type<Strip>& type) {
  type.Fields<&Strip::from, &Strip::to, &Strip::clumps, &Strip::tufts, &Strip::spread, &Strip::seed,
              &Strip::without>();
}
DESCRIBED(LooseTufts::Strip);

void LooseTufts::Describe(Type<LooseTufts>& type) {
  type.Fields<&LooseTufts::height, &LooseTufts::halfWidth, &LooseTufts::lean, &LooseTufts::root,
              &LooseTufts::middle, &LooseTufts::tip, &LooseTufts::strips>();
}
DESCRIBED(LooseTufts);

}  // namespace engine

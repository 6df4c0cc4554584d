/*
 * Turns renderers and their materials into uniforms and bound textures for grass, surfaces,
 * leaves, water and pictures. ShownMask gathers the mask, its place and the progress of the work
 * on it. SetMaskUniforms sends these, and the setters for masked grass, surfaces and leaves begin
 * with it. Blank textures of one texel replace absent ones, so that a sampler doesn't read what an
 * earlier draw left bound.
 */
#include "engine/graphics/material_uniforms.h"

#include "engine/graphics/look.h"
#include "engine/graphics/shell_grass.h"
#include "engine/graphics/texture.h"
#include "engine/graphics/wild_leaves.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

// Unit 1 holds either the bare mask of grass or the dirt of a surface, so a single draw can use
// only one of the two.
constexpr int kMaskUnit = 0, kBareUnit = 1;
constexpr float kWaveEdge = 0.7f;  // width of the soft edge that mask.glsl gives the circle uWave
constexpr Color kBareSoil = Color::Hex(0xC89B72);

struct Blanks {
  Texture clear{1, 1, {0, 0, 0, 0}}, white{1, 1, {}};
};
PerRun<Blanks> blanks;

// The look of a Surface before or after the work: the uniforms, and the material properties that set them.
struct Side {
  const char *uColour, *uPatches, *uJoint, *uKind, *uShine;
  std::string_view colour, patches, joint, scale, tile, gap, gloss, shine;
};
constexpr Side kSides[] = {
    {"uColour0", "uPatches0", "uJoint0", "uKind0", "uShine0", "_Before", "_BeforePatches", "_BeforeJoint",
     "_BeforeScale", "_BeforeTile", "_BeforeGap", "_BeforeGloss", "_BeforeShine"},
    {"uColour1", "uPatches1", "uJoint1", "uKind1", "uShine1", "_After", "_AfterPatches", "_AfterJoint",
     "_AfterScale", "_AfterTile", "_AfterGap", "_AfterGloss", "_AfterShine"}};

}  // namespace

ShownMask::ShownMask(const Renderer& renderer, int slot) {
  const Material& material = *renderer.SharedMaterial(slot);
  const ShellGrass* grass = renderer.Get<ShellGrass>();
  // Grass may show a mask that is painted on another renderer. The texture, frame, scale and wave
  // then come from there, but the keywords and progress still come from its own material.
  const Renderer& painted = grass && grass->paintedOn ? *grass->paintedOn : renderer;
  // A plain pointer: the material keeps the texture alive, so a ShownMask is for immediate use.
  texture = painted.SharedMaterial(slot)->Mask().get();
  frame = painted.GetMaskFrame();
  scale = painted.SharedMaterial(slot)->MaskScale();
  const Color circle = painted.SharedMaterial(slot)->GetColour("_Wave", {0, 0, 0, 0});
  wave = Vec3(circle.r, circle.g, circle.b);

  // Without any of these properties `done` is 0. A "_CutAll" of 0.25 gives 0.75.
  float done = Clamp01(material.HasKeyword("GROWS") ? material.GetFloat("_GrowAll")
                                                    : 1 - material.GetFloat("_CutAll", 1));
  // A lawn without tufts is drawn as mown, because the dark soil of long grass would look burnt.
  if (material.shader == Shader::Lawn && !(grass && grass->IsActive())) done = 1;
  // A factor and an offset that turn mask alpha into the share of work done. With `done` at 0.25,
  // alpha 0 to 1 gives 0.25 to 1, and with ERASED it gives 1 to 0.25. An absent mask reads as
  // alpha 0, which ERASED would take for finished, so the keyword only counts with a texture.
  worked = texture && material.HasKeyword("ERASED") ? Vec2(done - 1, 1) : Vec2(1 - done, done);
}

// Returns the least and the greatest share of work done below the box. A mask that repeats isn't
// searched: its alpha is taken to span 0 to 1.
Vec2 ShownMask::WorkedUnder(const Bounds& box) const {
  Vec2 alpha(0, texture ? 1 : 0);
  if (texture && scale == Vec2(1)) {
    auto [min, max] = frame.CellsUnder(box, texture->Size());
    min = glm::min(min, texture->Size() - 1);  // beyond a mask, its edge texels continue
    // The range is at least one texel wide, even for a tiny box or one beyond the mask.
    const auto [lowest, highest] = texture->AlphaRange(min, glm::max(max, min + 1));
    alpha = Vec2(lowest, highest) / 255.f;
  }
  // With ERASED the factor is negative and swaps the two ends, so they are only ordered in the
  // return below.
  const Vec2 ends = alpha * worked.x + worked.y;
  const Vec3 farthest =
      glm::max(glm::abs(box.min - Vec3(wave.x, 0, wave.y)), glm::abs(box.max - Vec3(wave.x, 0, wave.y)));
  // The box counts as passed once its farthest corner is inside the circle's soft edge. If that
  // corner is 3 and 4 away along x and z, the distance is 5 and the radius must exceed 5.7. For
  // the greatest share, any circle at all counts as reaching the box, which is cautious but cheap.
  const bool isPassed = Length(Flat(farthest)) + kWaveEdge < wave.z;
  return {isPassed ? 1 : std::min(ends.x, ends.y), wave.z > 0 ? 1 : std::max(ends.x, ends.y)};
}

void SetMaskUniforms(const gpu::Program& program, const Renderer& renderer, int slot) {
  const ShownMask mask(renderer, slot);
  (mask.texture ? *mask.texture : blanks->clear).Bind(kMaskUnit);
  program.Set("uMask", kMaskUnit);
  program.Set("uMaskU", mask.frame.RowU());
  program.Set("uMaskV", mask.frame.RowV());
  program.Set("uMaskScale", mask.scale);
  program.Set("uWorked", mask.worked);
  program.Set("uWave", mask.wave);
}

// A mesh with uvs needs a material with a mask here, since the mask is dereferenced. Without uvs
// the blank is bound instead.
void SetPictureUniforms(const gpu::Program& program, const Renderer& renderer, int slot) {
  const bool hasUvs = !renderer.GetMesh()->Data().uvs.empty();
  (hasUvs ? *renderer.SharedMaterial(slot)->Mask() : blanks->clear).Bind(kMaskUnit);
  program.Set("uPicture", kMaskUnit);
}

void SetGrassUniforms(const gpu::Program& program, const Renderer& renderer, int slot) {
  SetMaskUniforms(program, renderer, slot);
  const Material& material = *renderer.SharedMaterial(slot);
  const Texture* bare = material.GetTexture("_TerrainMask").get();
  const MaskFrame frame =
      material.HasKeyword("UVSCALE") ? renderer.GetMaskFrame() : renderer.GetMaskFrame().Squared();
  (bare ? *bare : blanks->white).Bind(kBareUnit);
  program.Set("uBareMask", kBareUnit);
  program.Set("uBareU", frame.RowU());
  program.Set("uBareV", frame.RowV());
  program.Set("uBareScale", material.GetTextureScale("_TerrainMask"));
  program.Set("uBare", Linear(material.GetColour("_Bare", kBareSoil)));

  const Look::Grass& look = Look::Current().grass;
  const Color tall = material.GetColour("_GrassLong", look.tall);
  program.Set("uRoot", Linear(material.GetColour("_GrassRoot", look.root)));
  program.Set("uLong", Linear(tall));
  program.Set("uTip", Linear(material.GetColour("_GrassTip", look.tip)));
  // Other shaders than Lawn get the long colour twice, so mowing doesn't change their hue.
  program.Set("uMown", Linear(material.shader == Shader::Lawn ? look.mown : tall));
  program.Set("uStripe", look.stripe);
}

// For grass that has no mask. The clear texel has alpha 0, which the factor 1 and offset 0 keep at
// no work done, and a wave of radius 0 reaches nothing. Colours are left to the caller.
void SetUnmaskedGrassUniforms(const gpu::Program& program) {
  blanks->clear.Bind(kMaskUnit);
  blanks->white.Bind(kBareUnit);
  program.Set("uMask", kMaskUnit);
  program.Set("uBareMask", kBareUnit);
  program.Set("uWorked", Vec2(1, 0));
  program.Set("uWave", kZero);
}

void SetSurfaceUniforms(const gpu::Program& program, const Renderer& renderer, int slot) {
  SetMaskUniforms(program, renderer, slot);
  const Material& material = *renderer.SharedMaterial(slot);
  for (const Side& side : kSides) {
    const Color colour = material.GetColour(side.colour);
    program.Set(side.uColour, Linear(colour));
    // Patches and joints fall back to the main colour, so they stay invisible until a material
    // sets them.
    program.Set(side.uPatches, Linear(material.GetColour(side.patches, colour)));
    program.Set(side.uJoint, Linear(material.GetColour(side.joint, colour)));
    program.Set(side.uKind, Vec4(material.GetFloat(side.scale, 1), material.GetFloat(side.tile),
                                 material.GetFloat(side.gap, 0.03f), material.GetFloat(side.gloss)));
    program.Set(side.uShine, material.GetFloat(side.shine));
  }
  program.Set("uEdge", Vec4(Linear(material.GetColour("_Edge")), material.GetFloat("_EdgeAmount")));

  const Texture* dirt = material.GetTexture("_Texture_2").get();
  const MaskFrame square = renderer.GetMaskFrame().Squared();
  (dirt ? *dirt : blanks->white).Bind(kBareUnit);
  program.Set("uDirt", kBareUnit);
  program.Set("uDirtU", square.RowU());
  program.Set("uDirtV", square.RowV());
  program.Set("uDirtScale", material.GetTextureScale("_Texture_2"));
  const Color dirtColour = material.GetColour("_DirtyColor");
  // Linear drops the alpha, so it is passed on separately.
  program.Set("uDirtColour", Vec4(Linear(dirtColour), dirtColour.a));
}

void SetLeavesUniforms(const gpu::Program& program, const WildLeaves& leaves, const Mesh& mesh) {
  // The mask comes from the first material of `paintedOn`, which must be set.
  SetMaskUniforms(program, *leaves.paintedOn, 0);
  const Bounds& box = mesh.LocalBounds();
  // The box shrinks by `sinks` on every side: half a width of 0.5 with 0.2 leaves 0.3. Where the
  // box is too thin, the core collapses to its centre instead of turning inside out.
  const Vec3 core = glm::max(box.Extents() - leaves.sinks, 0.f);
  program.Set("uCoreLeast", box.Centre() - core);
  program.Set("uCoreMost", box.Centre() + core);
}

void SetWaterUniforms(const gpu::Program& program, const Renderer& renderer, int slot) {
  const Bounds box = renderer.WorldBounds();
  const Color colour = renderer.SharedMaterial(slot)->GetColour("_Color");
  // The rectangle is in world space, as x and z of the least corner and then of the greatest.
  program.Set("uRect", Vec4(box.min.x, box.min.z, box.max.x, box.max.z));
  program.Set("uColour", Linear(colour));
  program.Set("uAlpha", colour.a);
}

}  // namespace engine

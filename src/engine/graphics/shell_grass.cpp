#include "engine/graphics/shell_grass.h"

#include "engine/assets/describe.h"
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/look.h"
#include "engine/graphics/material_uniforms.h"
#include "engine/graphics/programs.h"
#include "engine/scene/active_list.h"

namespace engine {
namespace {

// A tile has four layers of tufts. Each layer has one tuft in every square of 2 x 2 cells. See tufts.vert.
constexpr int kTileCells = 8, kLayers = 4;
constexpr int kVerticesPerLayer = kTileCells * kTileCells / kLayers * 6;
constexpr float kWhollyMown = 0.65f;
constexpr float kMinShare = 0.45f;  // share of the tufts that is drawn far away

// Where one world unit takes up less than this share of the screen's shorter side, fewer but wider tufts are
// drawn. From that far away the lawn looks the same.
constexpr float kFullFromUnitShare = 0.108f;

constexpr int kMaxTuftsPerSide = 256;
constexpr float kWidthPerSpacing = 0.8f;  // narrower tufts let the soil show between them
constexpr float kMownWidth = 0.85f;
constexpr float kTallestShare = 1.3f;  // tallest tuft in tufts.vert, as a multiple of the grass height
constexpr float kFarthestLean = 0.6f;  // how far tufts lean, as a share of the grass height
constexpr float kSteepestLawn = 0.7f;  // cosine of its slope

struct Layers {
  static constexpr gpu::Attribute kAttributes[] = {{3, gpu::Attribute::Float, 0}};

  void Draw() {
    buffer.Upload(inSight);
    array.Attach(buffer, 0, sizeof(Vec3), kAttributes, gpu::VertexArray::Step::PerInstance);
    array.DrawTriangles(kVerticesPerLayer, inSight.size());
  }

  std::vector<Vec3> inSight;  // per visible tile and layer: x and y of the first cell, and the layer
  gpu::Buffer buffer;
  gpu::VertexArray array;
};
gpu::PerContext<Layers> layers;

}  // namespace

void ShellGrass::DrawAll(const DrawView& view) {
  for (const ShellGrass* grass : ActiveList<ShellGrass>::All()) {
    const Renderer* renderer = grass->Get<Renderer>();
    if (renderer && renderer->IsActive() && renderer->GetMesh() && view.Shows(grass->Object()->Layer())) {
      grass->Draw(*renderer, view);
    }
  }
}

void ShellGrass::Draw(const Renderer& renderer, const DrawView& view) const {
  const Material& material = *renderer.SharedMaterial();
  const MaskFrame frame = renderer.GetMaskFrame();
  const bool isLawn = material.shader == Shader::Lawn;
  if (!isLawn && material.shader != Shader::Surface) return;
  if (shellCount <= 0 || std::abs(Normalise(glm::cross(frame.u, frame.v)).y) < kSteepestLawn) return;

  const Look::Grass& look = Look::Current().grass;
  const float height = material.GetFloat("_GrassHeight", look.height);
  const float density = Clamp01(float(shellCount) / kFullShellCount);
  const Vec2 sides(Length(frame.u), Length(frame.v));
  const float spacing =
      std::max(sides.x, sides.y) / std::clamp(RoundToInt(tufts * std::sqrt(density)), 1, kMaxTuftsPerSide);
  const glm::ivec2 cells =
      glm::max(glm::ivec2(RoundToInt(sides.x / spacing), RoundToInt(sides.y / spacing)), 1);

  const Mat4 place(Vec4(frame.u / float(cells.x), 0), Vec4(kUp, 0), Vec4(frame.v / float(cells.y), 0),
                   Vec4(frame.corner, 1));
  const float mownPart = isLawn ? look.mownPart / density : 0;
  const bool grows = material.HasKeyword("GROWS");

  // Draws only the tiles in view, and fewer layers of mown or distant tiles.
  const Frustum frustum(view.viewProjection);
  const ShownMask mask(renderer);
  const float fullUntil = std::max(view.projection[0][0], view.projection[1][1]) / 2 / kFullFromUnitShare;
  const Vec4 depthRow = glm::transpose(view.viewProjection)[3];
  const Vec3 lean = Vec3(1, 0, 1) * height * kFarthestLean;
  layers->inSight.clear();
  layers->inSight.reserve((cells.x + kTileCells) * (cells.y + kTileCells) / (kTileCells * kTileCells) *
                          kLayers);
  for (int z = 0; z < cells.y; z += kTileCells) {
    for (int x = 0; x < cells.x; x += kTileCells) {
      const Bounds tile = Bounds{Vec3(x, 0, z), Vec3(x + kTileCells, 0, z + kTileCells)}.Transformed(place);
      if (!frustum.Touches({tile.min - lean, tile.max + lean + kUp * height * kTallestShare})) continue;
      const Vec2 worked = mask.WorkedUnder(tile);
      const bool isMown = (grows ? 1 - worked.y : worked.x) >= kWhollyMown;
      const float depth =
          glm::dot(depthRow, Vec4(tile.Centre(), 1)) - glm::dot(glm::abs(Vec3(depthRow)), tile.Extents());
      const float nearness = fullUntil / std::max(depth, fullUntil);
      const float share = std::min(std::max(nearness * nearness, kMinShare), isMown ? mownPart : 1);
      const int count = CeilToInt(share * kLayers);
      for (int layer = 0; layer < count; layer++) layers->inSight.emplace_back(x, z, layer);
    }
  }
  if (layers->inSight.empty()) return;

  const float halfWidth = material.GetFloat("_GrassWidth", look.halfWidth);
  const gpu::Program& program = UseProgram(ProgramName::Field, view.viewProjection);
  SetGrassUniforms(program, renderer);
  program.Set("uPlace", place);
  program.Set("uThinning", Vec2(fullUntil, kMinShare));
  program.Set("uCells", Vec2(cells));
  program.Set("uSize", isLawn ? Vec4(height, std::max(halfWidth, spacing * kWidthPerSpacing), look.mownHeight,
                                     halfWidth * kMownWidth)
                              : Vec4(height, halfWidth, 0, 0));
  program.Set("uLean", material.GetFloat("_GrassLean", look.lean));
  program.Set("uMownPart", mownPart);
  program.Set("uGrows", grows ? 1.f : 0.f);
  layers->Draw();
}

void ShellGrass::OnEnable() { ActiveList<ShellGrass>::Add(this); }

void ShellGrass::OnDisable() { ActiveList<ShellGrass>::Remove(this); }

void ShellGrass::Describe(Type<ShellGrass>& type) {
  type.Fields<&ShellGrass::shellCount, &ShellGrass::tufts, &ShellGrass::paintedOn>();
}
DESCRIBED(ShellGrass);

}  // namespace engine

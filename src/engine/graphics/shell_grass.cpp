#include "engine/graphics/shell_grass.h"

#include "engine/assets/describe.h"
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/live_list.h"
#include "engine/graphics/look.h"
#include "engine/graphics/material_uniforms.h"
#include "engine/graphics/programs.h"

namespace engine {
namespace {

constexpr int kVerticesOfATuft = 9;
constexpr int kMostTuftsASide = 256;
constexpr float kWidthPerSpacing = 0.8f;  // narrower tufts let the soil show between them
constexpr float kMownWidth = 0.85f;
constexpr float kTallestShare = 1.3f;  // of the height, as tufts.vert varies it
constexpr float kSteepestLawn = 0.7f;  // cosine

gpu::PerContext<gpu::VertexArray> noBuffers;

}  // namespace

void ShellGrass::DrawAll(const DrawView& view) {
  for (const ShellGrass* grass : LiveList<ShellGrass>::All()) {
    const Renderer* renderer = grass->Get<Renderer>();
    if (renderer && renderer->IsLive() && renderer->GetMesh() && view.Shows(grass->Object()->Layer())) {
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
  const int cells = std::clamp(RoundToInt(tufts * std::sqrt(density)), 1, kMostTuftsASide);

  // Only the cells in sight are drawn; a tuft at the edge may lean in from outside.
  const Bounds box = renderer.WorldBounds();
  Bounds seen = SeenBetween(view.viewProjection, box.min.y, box.max.y + height * kTallestShare);
  seen = Bounds::Around(seen.Centre(), seen.Size() + height);
  const auto [first, end] = frame.CellsUnder(seen, glm::ivec2(cells));
  const glm::ivec2 count = end - first;
  if (count.x <= 0 || count.y <= 0) return;

  const float spacing = std::max(Length(frame.u), Length(frame.v)) / cells;
  const float halfWidth = material.GetFloat("_GrassWidth", look.halfWidth);
  const gpu::Program& program = UseProgram(ProgramName::Field, view.viewProjection);
  SetGrassUniforms(program, renderer);
  program.Set("uPlace", Mat4(Vec4(frame.u / float(cells), 0), Vec4(kUp, 0), Vec4(frame.v / float(cells), 0),
                             Vec4(frame.corner, 1)));
  program.Set("uCells", Vec3(first, count.x));
  program.Set("uSize", isLawn ? Vec4(height, std::max(halfWidth, spacing * kWidthPerSpacing), look.mownHeight,
                                     halfWidth * kMownWidth)
                              : Vec4(height, halfWidth, 0, 0));
  program.Set("uLean", material.GetFloat("_GrassLean", look.lean));
  program.Set("uMownPart", isLawn ? look.mownPart / density : 0);
  program.Set("uGrows", material.HasKeyword("GROWS") ? 1.f : 0.f);
  noBuffers->DrawTriangles(count.x * count.y * kVerticesOfATuft);
}

void ShellGrass::OnEnable() { LiveList<ShellGrass>::Add(this); }

void ShellGrass::OnDisable() { LiveList<ShellGrass>::Remove(this); }

void ShellGrass::Describe(Type<ShellGrass>& type) {
  type.Field("shellCount", &ShellGrass::shellCount);
  type.Field("tufts", &ShellGrass::tufts);
  type.Field("paintedOn", &ShellGrass::paintedOn);
}
DESCRIBED(ShellGrass);

}  // namespace engine

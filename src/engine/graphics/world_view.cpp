#include "engine/graphics/world_view.h"

#include "engine/graphics/casters.h"
#include "engine/graphics/ground.h"
#include "engine/graphics/live_list.h"
#include "engine/graphics/scenery.h"
#include "engine/graphics/shell_grass.h"
#include "engine/graphics/solids.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

// Wind and ripples repeat after this, before a float's steps begin to show in them.
constexpr double kWindPeriod = 200 * 3.14159265358979;

// A texel of the sky map is wider than this and blurred, so who only breathes has not moved.
constexpr float kSkyBoneSlack = 0.05f;

// What the two maps were last drawn of.
struct Drawn {
  Casters shadow, sky;
};
PerRun<Drawn> drawn;

struct ShadowMap {
  explicit ShadowMap(int size) : texture(gpu::Format::Depth, glm::ivec2(size)) {}

  gpu::Texture texture;
  gpu::Target target{texture};
};

class LightMaps {
 public:
  LightMaps() { WorldView::ForgetLightMaps(); }

  void Draw(Solids& solids, const LightFit& fit) {
    if (shadow_->texture.Size().x != fit.shadowSize) {
      shadow_.emplace(fit.shadowSize);
      WorldView::ForgetLightMaps();
    }
    if (TakeNews(solids, kBySun, fit.shadowView, drawn->shadow, 0)) DrawShadows(solids, fit);
    if (TakeNews(solids, kBySky, fit.skyView, drawn->sky, kSkyBoneSlack)) DrawSky(solids, fit);
  }

  void Bind() const {
    shadow_->texture.Bind(gpu::kShadowUnit);
    sky_.Bind(gpu::kSkyUnit);
  }

 private:
  bool TakeNews(const Solids& solids, Sight sight, const Mat4& view, Casters& known, float boneSlack) {
    casters_.Begin(view);
    solids.List(sight, casters_);
    if (casters_.IsLike(known, boneSlack)) return false;
    known = casters_;
    return true;
  }

  void DrawShadows(Solids& solids, const LightFit& fit) {
    shadow_->target.Bind();
    gpu::Clear({});
    gpu::SetDepthSlope(Look::Current().shadowSlope);
    solids.DrawShadows(fit.shadowView);
    gpu::SetDepthSlope({0, 0});
  }

  void DrawSky(Solids& solids, const LightFit& fit) {
    skyTarget_.Bind();
    gpu::Clear({0, 0, 0, 1});
    solids.DrawHeights(fit.skyView);
    gpu::SetDepth(gpu::Depth::Off);
    gpu::SetCull(gpu::Cull::Off);
    Blur(sky_, betweenTarget_, {1 / fit.skySize.x, 0});
    Blur(between_, skyTarget_, {0, 1 / fit.skySize.y});
  }

  void Blur(const gpu::Texture& from, const gpu::Target& to, Vec2 step) const {
    to.Bind();
    from.Bind(0);
    const gpu::Program& program = UseProgram(ProgramName::Blur, Mat4(1));
    program.Set("uRadius", Look::Current().skyRadii);
    program.Set("uStep", step);
    noBuffers_.DrawTriangles(3);
  }

  std::optional<ShadowMap> shadow_{Look::Current().shadowSize};
  gpu::Texture sky_{gpu::Format::Rgb10, glm::ivec2(Look::Current().skySize)};
  gpu::Texture between_{gpu::Format::Rgb10, sky_.Size()};
  gpu::Target skyTarget_{sky_, true}, betweenTarget_{between_};
  gpu::VertexArray noBuffers_;
  Casters casters_;
};

struct Tools {
  LightMaps maps;
  Solids solids;
  gpu::Buffer look{gpu::Buffer::Kind::Uniforms};
};
gpu::PerContext<Tools> tools;

}  // namespace

void WorldView::ForgetLightMaps() {
  for (Casters* casters : {&drawn->shadow, &drawn->sky}) casters->Begin(Mat4(0));
}

void WorldView::Draw() const {
  const gpu::BoundTarget target(view.pixels);
  Solids& solids = tools->solids;
  if (only) {
    solids.Gather(*only, {}, view);
  } else {
    solids.Gather(Renderer::All(), LiveList<Scenery>::All(), view);
  }

  LookBlock block = Look::Current().block;
  block.eye = view.eye;
  block.time = float(std::fmod(Time::ExactGame(), kWindPeriod));
  block.fogStrength *= fog;
  if (fit && !solids.IsEmpty()) {
    tools->maps.Draw(solids, *fit);
    block.shadowView = fit->shadowView;
    block.shadowRadius *= float(Look::Current().shadowSize) / fit->shadowSize;
    block.shadowOffset = fit->shadowTexel * Look::Current().shadowOffsetTexels;
    block.skyMapArea = {fit->skyCorner, 1.f / fit->skySize};
  }
  tools->look.Upload(&block, sizeof block);
  tools->look.BindAsLook();
  tools->maps.Bind();

  target.Bind();
  gpu::SetBlend(gpu::Blend::Off);
  background ? gpu::Clear(*background) : gpu::ClearDepth();

  // What hides most comes first.
  solids.DrawOpaque(view.viewProjection);
  if (!only) {
    gpu::SetCull(gpu::Cull::Off);
    ShellGrass::DrawAll(view);
    LooseTufts::DrawAll(view);
  }
  solids.DrawFloors(view.viewProjection);
  gpu::SetCull(gpu::Cull::Off);
  if (!only) GroundPatch::DrawAll(view);

  gpu::SetBlend(gpu::Blend::Alpha);
  gpu::SetDepth(gpu::Depth::Test);
  if (!only) GroundMark::DrawAll(view);
  solids.DrawWater(view.viewProjection);
  solids.DrawSeeThrough(view.viewProjection);
  gpu::SetCull(gpu::Cull::Off);
}

}  // namespace engine

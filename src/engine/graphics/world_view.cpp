/*
 * Draws a view in a fixed order: shadow maps, the uniform block that says where they lie, opaque
 * things, grass, ground and sky, and last whatever blends over these. The queue and buffers in
 * `tools` are shared by the views of a context, so each call gathers the queue anew. ReadyLight
 * does only the shadow part.
 */
#include "engine/graphics/world_view.h"

#include "engine/graphics/blades.h"
#include "engine/graphics/ground.h"
#include "engine/graphics/render_queue.h"
#include "engine/graphics/scenery.h"
#include "engine/graphics/shadow_maps.h"
#include "engine/graphics/shell_grass.h"
#include "engine/scene/active_list.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

// Wind and ripples repeat after this time, or they would get jerky as a float loses precision.
constexpr double kWindPeriod = 200 * 3.14159265358979;

struct Tools {
  RenderQueue queue;
  gpu::Buffer look{gpu::Buffer::Kind::Uniforms};
  gpu::VertexArray noBuffers;
};
gpu::PerContext<Tools> tools;

void DrawSky(const Mat4& viewProjection) {
  const Look::Background& sky = Look::Current().background;
  const gpu::Program& program = UseProgram(ProgramName::Sky, viewProjection);
  program.Set("uToWorld", glm::inverse(viewProjection));
  const auto set = [&](const char* name, Color colour) {
    program.Set(name, Vec3(colour.r, colour.g, colour.b));
  };
  set("uTop", sky.top);
  set("uMiddle", sky.middle);
  set("uHorizon", sky.horizon);
  set("uCloud", sky.cloud);
  set("uCloudFoot", sky.cloudFoot);
  set("uFarHills", sky.farHills);
  set("uNearHills", sky.nearHills);
  set("uWalls", sky.walls);
  set("uRoofs", sky.roofs);
  program.Set("uHeights", sky.heights);
  // Tests depth without writing it, so the sky stays behind what is already drawn.
  gpu::SetDepth(gpu::Depth::Test);
  tools->noBuffers.DrawTriangles(3);
}

}  // namespace

void WorldView::ForgetShadowMaps() { ShadowMaps::ForgetAll(); }

void WorldView::ReadyLight(ShadowMaps& maps) const {
  const gpu::BoundTarget target(view.pixels);
  RenderQueue& queue = tools->queue;
  // Gathers just as Draw does without `only`, so that a later Draw finds the same casters and can
  // keep the maps.
  queue.Gather(Renderer::All(), ActiveList<Scenery>::All(), view, Detail::Fine);
  if (fit && !queue.IsEmpty()) maps.Draw(queue, *fit, view.layers);
  target.Bind();
}

void WorldView::Draw(ShadowMaps& maps) const {
  const gpu::BoundTarget target(view.pixels);
  RenderQueue& queue = tools->queue;
  if (only) {
    queue.Gather(*only, {}, view, Detail::CloseUp);
  } else {
    queue.Gather(Renderer::All(), ActiveList<Scenery>::All(), view, Detail::Fine);
  }

  // A copy, so that this view's changes don't reach the shared look.
  LookBlock block = Look::Current().block;
  block.eye = view.eye;
  // The period is 100 full turns of a sine, so waves that run at whole multiples of the time don't
  // jump when it wraps. The remainder is taken as a double and only then cut to a float.
  block.time = float(std::fmod(Time::ExactGame(), kWindPeriod));
  block.fogStrength *= fog;
  if (fit && !queue.IsEmpty()) {
    maps.Draw(queue, *fit, view.layers);
    block.shadowView = fit->shadowView;
    // If the map is half the look's size, the radius doubles.
    block.shadowRadius *= float(Look::Current().shadowSize) / fit->shadowSize;
    block.shadowOffset = fit->shadowTexel * Look::Current().shadowOffsetTexels;
    block.skyMapArea = {fit->skyCorner, 1.f / fit->skySize};
  }
  tools->look.Upload(&block, sizeof block);
  tools->look.BindAsLook();
  maps.Bind();

  // Drawing the shadow maps bound their own targets.
  target.Bind();
  gpu::SetBlend(gpu::Blend::Off);
  if (background) {
    gpu::Clear(*background);
  } else {
    gpu::ClearDepth();
  }
  // Must follow the clearing, which would wipe the depth written here. The states are set again
  // because the callback may change them.
  if (cover) {
    cover(view);
    gpu::SetBlend(gpu::Blend::Off);
    gpu::SetDepth(gpu::Depth::TestAndWrite);
  }

  // The things that hide the most are drawn first.
  queue.DrawOpaque(view.viewProjection);
  // Grass, ground and marks belong to the scene, so a view of chosen renderers leaves them out.
  if (!only) {
    gpu::SetCull(gpu::Cull::Off);
    ShellGrass::DrawAll(view);
    LooseTufts::DrawAll(view);
    Blades::DrawAll(view);
  }
  queue.DrawFloors(view.viewProjection);
  gpu::SetCull(gpu::Cull::Off);
  if (!only) GroundPatch::DrawAll(view);
  // Comes after the opaque things, so that hidden sky needn't be shaded, and before the blended
  // ones, which need it beneath them.
  if (drawsSky) DrawSky(view.viewProjection);

  gpu::SetBlend(gpu::Blend::Alpha);
  // From here on depth isn't written, so see-through things don't cut holes in each other.
  gpu::SetDepth(gpu::Depth::Test);
  if (!only) GroundMark::DrawAll(view);
  queue.DrawWater(view.viewProjection);
  queue.DrawSeeThrough(view.viewProjection);
  gpu::SetCull(gpu::Cull::Off);
}

}  // namespace engine

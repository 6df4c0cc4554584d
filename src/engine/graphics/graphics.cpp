#include "engine/graphics/graphics.h"

#include <list>

#include "engine/assets/assets.h"
#include "engine/assets/type_info.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/light_maps.h"
#include "engine/graphics/material.h"
#include "engine/graphics/picture.h"
#include "engine/graphics/programs.h"
#include "engine/graphics/scenery.h"
#include "engine/graphics/world_view.h"
#include "engine/scene/drawn_place.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr Vec4 kNoCameraColour{0, 0, 0, 1};
constexpr int kStudioSamples = 4;

struct Pass {
  DrawStage stage;
  void (*draw)(const DrawView&);
};
PerRun<std::vector<Pass>> passes;
PerRun<FrameStats> lastFrame;
PerRun<bool> isStill, isWorldCovered, isAboutToShow;
PerRun<int64_t> coveredFrame{-1};

struct WarmUpState {
  bool isWanted = false;
  std::optional<int64_t> lastBusyFrame;
};
PerRun<WarmUpState> warmUp;

// What a camera that draws into a texture needs from frame to frame.
struct Studio {
  explicit Studio(std::shared_ptr<Texture> into) : texture(std::move(into)) {
    maps.hasSky = false;  // its picture comes on top of a whole frame
  }

  std::shared_ptr<Texture> texture;
  gpu::Target result{texture->Uploaded()};
  gpu::Target target{texture->Size(), kStudioSamples};
  LightMaps maps;
  bool isInUse = true;
};

struct Stages {
  Studio& StudioFor(const std::shared_ptr<Texture>& texture) {
    const auto found = std::ranges::find(studios, texture, &Studio::texture);
    return found != studios.end() ? *found : studios.emplace_back(texture);
  }

  LightMaps screenMaps{LightMaps::Keeping::Scenery};
  std::list<Studio> studios;
};
gpu::PerContext<Stages> stages;

void RunPasses(DrawStage stage, const DrawView& view) {
  for (const Pass& pass : *passes) {
    if (pass.stage != stage) continue;
    gpu::SetCull(gpu::Cull::Off);
    pass.draw(view);
  }
}

void DrawCamera(const Camera& camera, glm::ivec2 pixels, LightMaps& maps) {
  WorldView world{.view = {.camera = &camera,
                           .view = camera.View(),
                           .projection = camera.Projection(),
                           .eye = camera.Object()->Position(),
                           .pixels = pixels,
                           .layers = camera.cullingMask},
                  .fog = 0};
  world.view.viewProjection = world.view.projection * world.view.view;
  if (camera.kind == CameraKind::Base) {
    const Color colour = camera.background.value_or(Look::Current().fog);
    world.background = Vec4(Vec3(colour.r, colour.g, colour.b) * colour.a, colour.a);
    // A wide picture shows so much ground that the shadows of thin things would fall between the texels.
    world.fit = LightFit::InSightOf(world.view.viewProjection, pixels.x > pixels.y ? 2 : 1);
    world.fog = camera.fog;
    world.hasSky = !camera.background && !camera.targetTexture;
    if (!camera.targetTexture) world.cover = [](const DrawView& view) { RunPasses(DrawStage::Cover, view); };
  }
  if (!isWorldCovered) {
    world.Draw(maps);
    RunPasses(DrawStage::Effects, world.view);
  } else if (camera.kind == CameraKind::Base) {
    if (isAboutToShow) world.ReadyLight(maps);
    gpu::Clear(kNoCameraColour);
  }
  RunPasses(DrawStage::Interface, world.view);
}

void DrawStack(const Camera& base, glm::ivec2 pixels, LightMaps& maps) {
  DrawCamera(base, pixels, maps);
  for (const Camera* overlay : base.stack) {
    if (overlay && overlay->IsLive() && overlay->kind == CameraKind::Overlay)
      DrawCamera(*overlay, pixels, maps);
  }
}

void DrawFrame(const gpu::BoundTarget& screen) {
  LightMaps& screenMaps = stages->screenMaps;
  if (!isWorldCovered || isAboutToShow) {
    Scenery::UpdateAll();
    screenMaps.Spoil(Scenery::Changes());
    for (Studio& studio : stages->studios) studio.maps.Spoil(Scenery::Changes());
  }

  // Each base camera fills the screen, so only the last one's picture would be seen.
  const Camera* shown = nullptr;
  for (const Camera* camera : Camera::All()) {
    if (camera->kind != CameraKind::Base || (camera->targetTexture && isWorldCovered)) continue;
    if (camera->targetTexture) {
      Studio& studio = stages->StudioFor(camera->targetTexture);
      studio.isInUse = true;
      studio.target.Bind();
      DrawStack(*camera, studio.target.Size(), studio.maps);
      studio.target.ResolveInto(studio.result);
    } else {
      shown = camera;
    }
  }
  if (!isWorldCovered)
    std::erase_if(stages->studios, [](Studio& studio) { return !std::exchange(studio.isInUse, false); });
  screen.Bind();
  shown ? DrawStack(*shown, screen.Size(), screenMaps) : gpu::Clear(kNoCameraColour);

  // The interface's camera is left without a base for a moment when the scene changes: it must not blink.
  for (const Camera* camera : Camera::All()) {
    const auto holdsIt = [&](const Camera* base) {
      return std::ranges::count(base->stack, camera, &Ref<Camera>::Get);
    };
    if (camera->kind == CameraKind::Overlay && std::ranges::none_of(Camera::All(), holdsIt)) {
      DrawCamera(*camera, screen.Size(), screenMaps);
    }
  }
  RunPasses(DrawStage::Screen, {.pixels = screen.Size()});
}

}  // namespace

void AddDrawPass(DrawStage stage, void (*draw)(const DrawView& view)) { passes->push_back({stage, draw}); }

void Graphics::Start() {
  AddRecordLoader(".mat", TypeOf<Material>());
  detail::AddTextureLoader();
}

bool Graphics::IsStill() { return isStill; }

void Graphics::Draw(glm::ivec2 pixels, Showing showing) {
  isStill = showing == Showing::Still;
  isWorldCovered = coveredFrame == Time::FrameCount();
  gpu::TakeUsage();

  const DrawnPlacements smoothed;
  const gpu::BoundTarget screen(pixels);
  // Not those that this frame is about to order: it has enough to open.
  int pictures = isStill ? 0 : detail::TakeTurnAtPictures();
  RunPasses(DrawStage::Prepare, {.pixels = pixels});
  if (isStill) pictures = detail::DrawAllPictures();
  DrawFrame(screen);
  if (const int late = isStill ? detail::DrawAllPictures() : 0; late > 0) {
    pictures += late;
    DrawFrame(screen);
  }
  if (warmUp->isWanted && MakeNextProgram()) warmUp->lastBusyFrame = Time::FrameCount();

  const gpu::Usage usage = gpu::TakeUsage();
  lastFrame = FrameStats{usage.drawCalls, usage.vertices, pictures, usage.targetsMade};
}

void Graphics::CoverWorld(Behind state) {
  coveredFrame = Time::FrameCount();
  isAboutToShow = state == Behind::AboutToShow;
}

void Graphics::WarmUp() { warmUp->isWanted = true; }

bool Graphics::IsWarmingUp() { return warmUp->lastBusyFrame >= Time::FrameCount() - 1; }

const FrameStats& Graphics::LastFrame() { return *lastFrame; }

}  // namespace engine

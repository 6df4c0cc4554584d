#include "engine/graphics/graphics.h"

#include <list>

#include "engine/assets/assets.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/material.h"
#include "engine/graphics/picture.h"
#include "engine/graphics/programs.h"
#include "engine/graphics/scenery.h"
#include "engine/graphics/shadow_maps.h"
#include "engine/graphics/world_view.h"
#include "engine/host/screen.h"
#include "engine/scene/drawn_place.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr Vec4 kNoCameraColour{0, 0, 0, 1};

constexpr float kResolutionScales[] = {1, 0.7f, 0.49f};
constexpr float kNormalFrameSeconds = 1 / 60.f;
constexpr float kSlowFrameSeconds = 0.036f;  // over 1/30: some displays only show 30 frames per second
constexpr float kMaxFrameSeconds = 0.2f;     // longer frames are hitches and count only as this long
constexpr float kSecondsBehind = 5;          // time in slow frames after which the resolution is lowered
constexpr float kFastFrameSeconds = 0.021f;
constexpr float kSecondsQuick = 15;     // time in fast frames before the resolution rises; doubles each time
constexpr float kSecondsTrusted = 600;  // after this long at full resolution, kSecondsQuick applies again
constexpr float kFineScreen = 720;      // shorter side in pixels; smaller screens skip the lowest resolution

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

struct Resolution {
  size_t step = 0;  // index in kResolutionScales
  float secondsToRise = kSecondsQuick;
  float secondsBehind = 0, secondsQuick = 0;
};
PerRun<Resolution> resolution;

// Everything that a camera with a target texture keeps from frame to frame.
struct OffscreenView {
  OffscreenView(std::shared_ptr<Texture> into, int samples)
      : texture(std::move(into)), target(texture->Size(), samples) {
    maps.hasSkyShade = false;  // saves time, because this view is drawn in addition to the screen's
  }

  std::shared_ptr<Texture> texture;
  gpu::Target result{texture->Upload()};
  gpu::Target target;
  ShadowMaps maps;
  bool isInUse = true;
};

// The world at a lower resolution, to be enlarged to the size of the screen.
struct ScaledView {
  ScaledView(glm::ivec2 size, int samples) : picture(gpu::Format::Rgba8, size), target(size, samples) {}

  void ShowOn(const gpu::BoundTarget& screen) const {
    target.ResolveInto(result);
    screen.Bind();
    gpu::Clear(kNoCameraColour);
    gpu::SetDepth(gpu::Depth::Off);
    gpu::SetCull(gpu::Cull::Off);
    UseProgram(ProgramName::Upscale, Mat4(1));
    picture.Bind(0);
    noBuffers.DrawTriangles(3);
  }

  gpu::Texture picture;
  gpu::Target result{picture}, target;
  gpu::VertexArray noBuffers;
};

struct Stages {
  OffscreenView& OffscreenViewFor(const std::shared_ptr<Texture>& texture, const gpu::BoundTarget& screen) {
    const auto found = std::ranges::find(offscreenViews, texture, &OffscreenView::texture);
    return found != offscreenViews.end() ? *found : offscreenViews.emplace_back(texture, screen.Samples());
  }

  ScaledView& ScaledViewFor(const gpu::BoundTarget& screen, glm::ivec2 size) {
    if (!scaledView || scaledView->target.Size() != size) scaledView.emplace(size, screen.Samples());
    return *scaledView;
  }

  ShadowMaps screenMaps{ShadowMaps::Caching::Scenery};
  std::list<OffscreenView> offscreenViews;
  std::optional<ScaledView> scaledView;
};
gpu::PerContext<Stages> stages;

void RunPasses(DrawStage stage, const DrawView& view) {
  for (const Pass& pass : *passes) {
    if (pass.stage != stage) continue;
    gpu::SetCull(gpu::Cull::Off);
    pass.draw(view);
  }
}

float ResolutionScale() { return kResolutionScales[isStill ? 0 : resolution->step]; }

void DrawWorld(const WorldView& world, ShadowMaps& maps) {
  world.Draw(maps);
  RunPasses(DrawStage::Effects, world.view);
}

void DrawScaled(WorldView world, ShadowMaps& maps) {
  const gpu::BoundTarget screen(world.view.pixels);
  world.view.pixels = Vec2(screen.Size()) * ResolutionScale() + 0.5f;
  const ScaledView& small = stages->ScaledViewFor(screen, world.view.pixels);
  small.target.Bind();
  DrawWorld(world, maps);
  small.ShowOn(screen);
}

void DrawCamera(const Camera& camera, glm::ivec2 pixels, ShadowMaps& maps) {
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
    // A wide screen shows more ground, so each texel of the sun's shadow map covers more of it. Thin things
    // would lose their shadows without twice the resolution.
    world.fit = ShadowFit::InSightOf(world.view.viewProjection, pixels.x > pixels.y ? 2 : 1);
    world.fog = camera.fog;
    world.drawsSky = !camera.background && !camera.targetTexture;
    if (!camera.targetTexture) world.cover = [](const DrawView& view) { RunPasses(DrawStage::Cover, view); };
  }
  if (!isWorldCovered) {
    const bool fillsScreen = camera.kind == CameraKind::Base && !camera.targetTexture;
    if (fillsScreen && ResolutionScale() < 1) {
      DrawScaled(world, maps);
    } else {
      DrawWorld(world, maps);
    }
  } else if (camera.kind == CameraKind::Base) {
    if (isAboutToShow) world.ReadyLight(maps);
    gpu::Clear(kNoCameraColour);
  }
  RunPasses(DrawStage::Interface, world.view);
}

void DrawStack(const Camera& base, glm::ivec2 pixels, ShadowMaps& maps) {
  DrawCamera(base, pixels, maps);
  for (const Camera* overlay : base.stack) {
    if (overlay && overlay->IsActive() && overlay->kind == CameraKind::Overlay)
      DrawCamera(*overlay, pixels, maps);
  }
}

void DrawFrame(const gpu::BoundTarget& screen) {
  ShadowMaps& screenMaps = stages->screenMaps;
  if (!isWorldCovered || isAboutToShow) {
    Scenery::UpdateAll();
    screenMaps.Invalidate(Scenery::Changes());
    for (OffscreenView& view : stages->offscreenViews) view.maps.Invalidate(Scenery::Changes());
  }

  // Of the base cameras without a target texture, only the last is drawn, because each fills the whole
  // screen.
  const Camera* shown = nullptr;
  for (const Camera* camera : Camera::All()) {
    if (camera->kind != CameraKind::Base || (camera->targetTexture && isWorldCovered)) continue;
    if (camera->targetTexture) {
      OffscreenView& view = stages->OffscreenViewFor(camera->targetTexture, screen);
      view.isInUse = true;
      view.target.Bind();
      DrawStack(*camera, view.target.Size(), view.maps);
      view.target.ResolveInto(view.result);
    } else {
      shown = camera;
    }
  }
  if (!isWorldCovered) {
    std::erase_if(stages->offscreenViews, [](const OffscreenView& view) { return !view.isInUse; });
    for (OffscreenView& view : stages->offscreenViews) view.isInUse = false;
  }
  screen.Bind();
  if (shown) {
    DrawStack(*shown, screen.Size(), screenMaps);
  } else {
    gpu::Clear(kNoCameraColour);
  }

  // Also draws overlays that are in no base camera's stack. When the scene changes, that is true of the
  // interface's camera for a moment, and what it draws would flicker. Canvases don't depend on it.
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

void Graphics::Draw(glm::ivec2 pixels, DrawMode mode) {
  isStill = mode == DrawMode::Still;
  isWorldCovered = coveredFrame == Time::FrameCount();
  gpu::TakeUsage();  // resets the counters

  const DrawnPlacements smoothed;
  const gpu::BoundTarget screen(pixels);
  // Draws a picture that an earlier frame has requested. Drawn at once, it would slow down the frame that
  // opens a window.
  int pictures = isStill ? 0 : detail::DrawNextPicture();
  RunPasses(DrawStage::Prepare, {.pixels = pixels});
  if (isStill) pictures = detail::DrawAllPictures();
  DrawFrame(screen);
  if (const int late = isStill ? detail::DrawAllPictures() : 0; late > 0) {
    pictures += late;
    DrawFrame(screen);
  }
  if (warmUp->isWanted && MakeNextProgram()) warmUp->lastBusyFrame = Time::FrameCount();

  const gpu::Usage usage = gpu::TakeUsage();
  lastFrame = FrameStats{usage.drawCalls, usage.vertices, pictures, usage.targetsMade, ResolutionScale()};
}

void Graphics::AdaptResolution(float seconds, int displayRate) {
  if (isWorldCovered) return;
  const float counted = std::min(seconds, kMaxFrameSeconds);
  const auto count = [&](float& total, bool adds) {
    total = std::max(total + (adds ? counted : -counted), 0.f);
  };
  // A display that refreshes fewer than 60 times a second makes each frame longer. That extra time doesn't
  // count.
  const float shortestFrame = displayRate > 0 ? 1.f / static_cast<float>(displayRate) : 0;
  const float ownSeconds = seconds - std::max(shortestFrame - kNormalFrameSeconds, 0.f);
  count(resolution->secondsBehind, ownSeconds > kSlowFrameSeconds);
  resolution->secondsBehind = std::min(resolution->secondsBehind, kSecondsBehind);
  count(resolution->secondsQuick, ownSeconds < kFastFrameSeconds);

  const bool isFine = std::min(Screen::Width(), Screen::Height()) >= kFineScreen;
  const size_t last = std::size(kResolutionScales) - (isFine ? 1 : 2);
  if (resolution->step > last) resolution->step = last;  // the window was made smaller
  if (resolution->step < last && resolution->secondsBehind >= kSecondsBehind) {
    resolution = Resolution{resolution->step + 1, resolution->secondsToRise};
  } else if (resolution->step > 0 && resolution->secondsQuick >= resolution->secondsToRise) {
    resolution = Resolution{resolution->step - 1, 2 * resolution->secondsToRise};
  } else if (resolution->step == 0 && resolution->secondsQuick >= kSecondsTrusted) {
    resolution = Resolution();
  }
}

void Graphics::CoverWorld(Behind state) {
  coveredFrame = Time::FrameCount();
  isAboutToShow = state == Behind::AboutToShow;
}

void Graphics::WarmUp() { warmUp->isWanted = true; }

bool Graphics::IsWarmingUp() { return warmUp->lastBusyFrame >= Time::FrameCount() - 1; }

const FrameStats& Graphics::LastFrame() { return *lastFrame; }

}  // namespace engine

#include "engine/engine.h"

#include <random>

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/table.h"
#include "engine/assets/template.h"
#include "engine/mesh/models.h"
#include "engine/graphics/graphics.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/per_run.h"
#include "engine/scene/random.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr int kMostGameFrames = 3;  // in one drawn frame
constexpr uint64_t kHeadlessSeed = 1;
constexpr int64_t kHeadlessUtc = 1767268800;  // noon of 1 January 2026

}  // namespace

Engine::Engine(const Settings& settings) {
  detail::EndRun();  // whatever was used since the last run
  if (settings.headless) Time::Script(kHeadlessUtc);
  Random::Seed(settings.seed.value_or(settings.headless ? kHeadlessSeed : std::random_device()()));
  AddTypes(EngineTypes());
  AddTypes(settings.types);

  detail::OpenContent(settings.contentFolder.empty() ? ShippedContentFolder() : settings.contentFolder);
  detail::StartAssets(!settings.headless);
  detail::AddTemplateLoaders();
  detail::AddTableLoader();

  // Host, saves and sound

  AddModelReader();

  Graphics::Start();

  // Physics

  // Animation and particles

  // Interface
}

Engine::~Engine() {
  Lifecycle::RunQuit();
  Lifecycle::EndAll();

  // Saves reach the disk

  detail::StopAssets();
  Lifecycle::DestroyDeferred();
  detail::EndRun();
}

void Engine::Advance(float seconds) {
  detail::BeginDrawnFrame(seconds);
  const int count = std::clamp(CeilToInt(seconds / kLongestGameFrame - 1e-3f), 1, kMostGameFrames);
  for (int i = 0; i < count; ++i) PlayFrame(std::min(seconds / count, kLongestGameFrame));
}

void Engine::GameFrame(float seconds) {
  detail::BeginDrawnFrame(seconds);
  PlayFrame(seconds);
}

void Engine::PlayFrame(float seconds) {
  detail::BeginGameFrame(seconds);

  // Input

  // Pointer events

  Lifecycle::RunStarts();
  PhysicsStep();
  Lifecycle::RunStarts();
  Lifecycle::RunFrame();
  detail::FinishLoads();

  // Host messages

  detail::RunRoutines();

  // Tweens, animators

  Lifecycle::RunLateFrame();

  // Cameras, particles

  // Sound

  Lifecycle::DestroyDeferred();
  ChangeSceneIfDue();

  // Changed saves go to the writer
}

void Engine::PhysicsStep() {
  if (!detail::BeginPhysicsStep()) return;
  Lifecycle::RunPhysicsStep();

  // Simulation, then contacts

  detail::EndPhysicsStep();
}

void Engine::ChangeSceneIfDue() {
  if (!detail::SceneChangeIsDue()) return;
  detail::ChangeScene();
  Lifecycle::DestroyDeferred();
}

void Engine::SetPaused(bool paused) {
  if (std::exchange(paused_, paused) == paused) return;
  Lifecycle::RunPause(paused);
}

}  // namespace engine

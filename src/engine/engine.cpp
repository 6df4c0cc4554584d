/*
 * Ties all modules into one run. The constructor resets leftover state and starts the modules,
 * Advance divides a drawn frame into game frames, and PlayFrame takes each of them through a fixed
 * order of steps: input, physics, components, routines and animation, cameras, debug interface,
 * clean-up. Scene changes wait until the end of a game frame. The destructor lets components
 * finish before it writes the saves and resets the state again.
 */
#include "engine/engine.h"

#include <random>

#include "engine/animation/animated.h"
#include "engine/animation/still_pose.h"
#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/table.h"
#include "engine/assets/template.h"
#include "engine/audio/mixer.h"
#include "engine/cameras/camera_blender.h"
#include "engine/catch_up.h"
#include "engine/debug/debug_draw.h"
#include "engine/debug/debug_gui.h"
#include "engine/graphics/graphics.h"
#include "engine/host/host.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/interface/interface.h"
#include "engine/mesh/models.h"
#include "engine/navigation/navigation.h"
#include "engine/net/web.h"
#include "engine/particles/particle_drawing.h"
#include "engine/physics/physics.h"
#include "engine/rope/rope.h"
#include "engine/routines/tween.h"
#include "engine/scene/drawn_place.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/per_run.h"
#include "engine/scene/random.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/storage/saves.h"

namespace engine {
namespace {

constexpr int kMaxGameFrames = 3;  // in one drawn frame
constexpr uint64_t kHeadlessSeed = 1;
constexpr int64_t kHeadlessUtc = 1767268800;  // noon on 1 January 2026

PerRun<bool> skipsCatchUp;
PerRun<bool> isFurtherFrame;

// Shows a strip across the top while nothing can be saved.
void WarnOfUnsavedPlay() {
  constexpr glm::vec4 kAlarm{0.72f, 0.16f, 0.14f, 1};
  constexpr float kLettersAcross = 24;
  // Fits the text to the width of a 9:16 screen. At 1080 by 1920 a letter is 45 pixels, at 1920 by
  // 1080 about 25.
  const float letter = std::min<float>(Screen::Width(), Screen::Height() * 9 / 16) / kLettersAcross;
  const GuiRect strip{0, 0, Screen::Size().x, 1.6f * letter};
  DebugGui::Panel(strip, kAlarm);
  DebugGui::SetFontSize(static_cast<int>(letter));
  DebugGui::Label(strip, "存档失败，进度未保存，请检查存储空间");
}

void RunDebugGui() {
  // Clears the old shapes before game code adds new ones. If a drawn frame plays several game
  // frames, only the shapes of the last one remain.
  DebugDraw::BeginFrame();
  Lifecycle::RunDebugGui();
  if (HostApplication* application = Host::Application()) application->OnDebugGui();
  if (!Saves::WhyNotSaving().empty()) WarnOfUnsavedPlay();
  DebugGui::EndFrame();
}

}  // namespace

void SetCatchUp(bool catchesUp) { skipsCatchUp = !catchesUp; }
bool CatchesUp() { return !*skipsCatchUp; }
bool IsCatchingUp() { return *isFurtherFrame; }

Engine::Engine(const Settings& settings) {
  detail::EndRun();  // resets static state that was used since the last run
  if (settings.headless) Time::Script(kHeadlessUtc);
  Random::Seed(settings.seed.value_or(settings.headless ? kHeadlessSeed : std::random_device()()));
  AddTypes(EngineTypes());
  AddTypes(settings.types);

  detail::OpenContent(settings.contentFolder.empty() ? ShippedContentFolder() : settings.contentFolder);
  detail::StartAssets(!settings.headless);
  detail::AddTemplateLoaders();
  detail::AddTableLoader();

  Saves::Open(settings.dataFolder);
  Mixer::Start();

  AddModelReader();

  Graphics::Start();

  detail::AddAnimationLoaders();
  detail::AddStillPoseReader();
  detail::AddParticlePass();
  detail::AddRopePass();
  DebugDraw::Start();

  detail::StartInterface();
}

Engine::~Engine() {
  Lifecycle::RunQuit();
  detail::FinishWebRequests();  // handles the last replies, or the next run would send those requests again
  Lifecycle::EndAll();

  // Comes after EndAll, so that changes to the saves made while components end can still be
  // written.
  Saves::Flush();

  detail::StopAssets();
  Lifecycle::DestroyDeferred();
  detail::EndRun();
}

void Engine::Advance(float seconds) {
  detail::BeginDrawnFrame(seconds);
  const int most = *skipsCatchUp ? 1 : kMaxGameFrames;
  // 0.05 seconds become three frames of 0.0167. 0.1 would need five, so three of 0.02 are played
  // and 0.04 seconds are dropped. The small subtraction keeps a rounding error from turning
  // exactly 0.04 into three frames, and zero seconds still play one.
  const int count = std::clamp(CeilToInt(seconds / kLongestGameFrame - 1e-3f), 1, most);
  for (int i = 0; i < count; ++i) {
    isFurtherFrame = i > 0;
    PlayFrame(std::min(seconds / count, kLongestGameFrame));
  }
  isFurtherFrame = false;
}

void Engine::GameFrame(float seconds) {
  detail::BeginDrawnFrame(seconds);
  PlayFrame(seconds);
}

void Engine::PlayFrame(float seconds) {
  detail::BeginGameFrame(seconds);

  Input::BeginFrame();
  Host::BeginFrame();

  detail::BeginInterfaceFrame();

  // Components added since the last frame start before the physics step can reach them.
  Lifecycle::RunStarts();
  PhysicsStep();
  Lifecycle::RunStarts();  // for components added in the physics step, before their first OnFrame
  Lifecycle::RunFrame();
  detail::FinishLoads();
  detail::FinishWebRequests();

  Host::DeliverMessages();

  detail::RunRoutines();

  detail::RunTweens();
  Animated::RunAll();

  Lifecycle::RunLateFrame();
  Animated::RunNewcomers();

  {
    // Only the cameras and the end of the interface's frame work while `smoothed` exists. The
    // braces end it before the sound and the debug interface are updated.
    const DrawnPlacements smoothed;
    CameraBlender::RunAll();
    detail::EndInterfaceFrame();
  }
  Mixer::Update();
  RunDebugGui();

  // Placed after the callbacks and the debug interface, so that objects awaiting destruction stay
  // valid for them.
  Lifecycle::DestroyDeferred();
  ChangeSceneIfDue();
  detail::UpdateNavigation();

  Saves::EndFrame();
}

void Engine::PhysicsStep() {
  // At most one physics step runs per game frame, and none if it isn't due yet.
  if (!detail::BeginPhysicsStep()) return;
  detail::ForgetInterpolatedMoves();
  // Runs before the simulation, so that what components change here counts in this step.
  Lifecycle::RunPhysicsStep();
  detail::StepPhysics();
  detail::EndPhysicsStep();
}

void Engine::ChangeSceneIfDue() {
  if (!detail::SceneChangeIsDue()) return;
  Saves::Flush();
  detail::ChangeScene();
  // Removes what the scene change has left for deferred destruction before the next frame begins.
  Lifecycle::DestroyDeferred();
}

void Engine::SetPaused(bool paused) {
  // Repeated calls with the same value must not notify the components twice.
  if (paused == paused_) return;
  paused_ = paused;
  Lifecycle::RunPause(paused);
  Mixer::SetPaused(paused);
  if (!paused) return;
  // No frames are played during the pause, so a key let go meanwhile could otherwise still seem
  // held afterwards.
  Input::ReleaseAll();
  Saves::Flush();  // a phone may end a paused game without warning
}

}  // namespace engine

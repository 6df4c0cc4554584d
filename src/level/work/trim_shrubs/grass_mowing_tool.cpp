/*
 * Mows grass by erasing markers from a list instead of marking the cells of a grid. Each grass
 * object spreads its markers over its box when it starts. Every frame the tool casts a ray to find
 * the grass it works on, erases the markers within its radius and notes the distance to the
 * closest one. That distance then decides whether the feedback particles play, linger or stop.
 */
#include "level/work/trim_shrubs/grass_mowing_tool.h"

#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/scene/project.h"
#include "level/play_manager.h"

namespace {
constexpr float kRayLength = 20;
constexpr float kNoMarkerNear = 1000;
constexpr float kOutOfReach = 9999;
constexpr float kFeedbackLingerSeconds = 0.2f;
constexpr float kMinSpacing = 0.02f;
}  // namespace

void MowingMarkers::Describe(Type<MowingMarkers>& type) { type.Fields<&MowingMarkers::spacing>(); }
DESCRIBED(MowingMarkers);

void MowingMarkers::OnStart() {
  const engine::MaskFrame frame = Need<engine::Renderer>()->GetMaskFrame();
  const auto along = [this](Vec3 edge) {
    // At least one marker comes out even for an edge of no length, and the lower limit on the
    // spacing prevents a division by zero. An edge of 1 with a spacing of 0.1 gets 10 markers, at
    // 0.05, 0.15 and so on to 0.95.
    return std::max(RoundToInt(Length(edge) / std::max(spacing, kMinSpacing)), 1);
  };
  const int rows = along(frame.v), columns = along(frame.u);
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column)
      markersPos.push_back(frame.corner + frame.u * ((column + 0.5f) / columns) +
                           frame.v * ((row + 0.5f) / rows));
  }
}

void GrassMowingTool::Describe(Type<GrassMowingTool>& type) {
  type.Fields<&GrassMowingTool::distanceToFillMarkers, &GrassMowingTool::particleFeedback>();
}
DESCRIBED(GrassMowingTool);

GrassMowingTool* GrassMowingTool::SetGrassUpDirection(GrassUpDirection value) {
  _grassUpDirection = value;
  return this;
}

void GrassMowingTool::OnStart() {
  pS = Need<engine::ParticleEmitter>();
  pS->Play();
  PlayFeedback(true);
}

void GrassMowingTool::OnFrame() {
  if (!pS) return;
  FindGrass();
  // Empty until a ray first hits marked grass, and again after one hits a collider without
  // markers. A ray that hits nothing leaves the last grass in place.
  if (!mM) {
    pS->Stop();
    return PlayFeedback(false);
  }
  numParticlesAlive = pS->LiveCount();
  if (!pS->IsEmitting()) PlayFeedback(true);
  Mow();
  if (!particleFeedback || isWaiting()) return;
  if (IsGrassNear()) return PlayFeedback(true);
  waiting_ = StartRoutine(WaitForFeedback());
}

void GrassMowingTool::FindGrass() {
  const Vec3 direction = _grassUpDirection == GrassUpDirection::朝后 ? kForward : -kUp;
  // Starts one step behind the tool, so that a surface level with the tool still lies ahead of the
  // ray.
  const auto hit = engine::Physics::Raycast({Object()->Position() - direction, direction}, kRayLength,
                                            engine::MaskOf({"CutGrassGround"}));
  if (!hit) return;
  MowingMarkers* found = hit->collider->Get<MowingMarkers>();
  if (found && found != mM) pS->Play();
  mM = found;
}

float GrassMowingTool::DistanceTo(Vec3 marker) const {
  const Vec3 offset = marker - Object()->Position();
  if (_grassUpDirection == GrassUpDirection::朝后) return glm::length(Vec2(offset));
  // A direction other than the two handled here puts every marker out of reach, so nothing is
  // mown.
  return _grassUpDirection == GrassUpDirection::朝上 ? Length(Flat(offset)) : kOutOfReach;
}

void GrassMowingTool::Mow() {
  const bool feedsStacks =
      PlayManager::instance && PlayManager::instance->currentStepType == EnumGameStepType::割草_灌木;
  bool isFirst = true;
  closestMarker = kNoMarkerNear;
  std::erase_if(mM->markersPos, [&](Vec3 marker) {
    const float distance = DistanceTo(marker);
    // Counts the markers erased in this pass too, so the feedback still plays in the frame that
    // mows the last one. With no markers left, the distance stays at kNoMarkerNear.
    closestMarker = std::min(closestMarker, distance);
    if (distance >= distanceToFillMarkers) return false;
    if (feedsStacks) CutGrassData::grassPosList->push_back(marker);
    if (feedsStacks && isFirst) CutGrassData::grassDropPos = marker;
    isFirst = false;
    return true;
  });
}

void GrassMowingTool::PlayFeedback(bool play) {
  if (!particleFeedback) return;
  if (play) {
    particleFeedback->Play();
  } else {
    particleFeedback->Stop();
  }
}

Routine GrassMowingTool::WaitForFeedback() {
  co_await Seconds(kFeedbackLingerSeconds);
  // Looks again after the wait, so a short gap in the grass doesn't interrupt the particles.
  PlayFeedback(IsGrassNear());
}

// Particles for a cutting tool that go by markers on the grass instead of a step's cells. Only templates add
// them.
#pragma once

#include "framework/engine_names.h"
#include "level/work/grass/cut_grass_data.h"

namespace engine {
class ParticleEmitter;
}

// Beside the renderer and collider of a grass on the layer "CutGrassGround".
class MowingMarkers : public Component {
 public:
  float spacing = 0.1f;
  std::vector<Vec3> markersPos;  // those not mown yet, in the world

  static void Describe(Type<MowingMarkers>& type);
  void OnStart() override;  // spreads them over the mesh's box
};

// Beside the emitter of the tool's own particles.
class GrassMowingTool : public Component {
 public:
  float distanceToFillMarkers = 0.1f;             // a nearer marker is mown
  Ref<engine::ParticleEmitter> particleFeedback;  // plays while grass is near; may be none
  int numParticlesAlive = 0;

  GrassMowingTool* SetGrassUpDirection(GrassUpDirection value);

  static void Describe(Type<GrassMowingTool>& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  void FindGrass();
  float DistanceTo(Vec3 marker) const;
  void Mow();
  bool IsGrassNear() const { return closestMarker <= 2 * distanceToFillMarkers; }
  bool isWaiting() const { return waiting_.IsRunning(); }
  void PlayFeedback(bool play);
  Routine WaitForFeedback();

  Ref<MowingMarkers> mM;  // of the grass that was last found under the tool
  Ref<engine::ParticleEmitter> pS;
  RoutineHandle waiting_;
  float closestMarker = 10000;
  GrassUpDirection _grassUpDirection = GrassUpDirection::朝上;
};

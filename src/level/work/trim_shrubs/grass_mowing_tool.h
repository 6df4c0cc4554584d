// Particles for a cutting tool, controlled by markers on the grass instead of a step's cells. No step adds
// these components; they only work in templates that contain them.
#pragma once

#include "framework/engine_names.h"
#include "level/work/grass/cut_grass_data.h"

namespace engine {
class ParticleEmitter;
}

// Belongs on a grass object with a renderer and a collider, in the layer "CutGrassGround".
class MowingMarkers : public Component {
 public:
  float spacing = 0.1f;
  std::vector<Vec3> markersPos;  // the markers not mown yet, in world space

  static void Describe(Type<MowingMarkers>& type);
  void OnStart() override;  // spreads the markers over the mesh's box
};

// Added to the object that emits the tool's own particles.
class GrassMowingTool : public Component {
 public:
  float distanceToFillMarkers = 0.1f;             // markers nearer than this are mown
  Ref<engine::ParticleEmitter> particleFeedback;  // plays while grass is near; may be null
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

  Ref<MowingMarkers> mM;  // the markers of the grass last found under the tool
  Ref<engine::ParticleEmitter> pS;
  RoutineHandle waiting_;
  float closestMarker = 10000;
  GrassUpDirection _grassUpDirection = GrassUpDirection::朝上;
};

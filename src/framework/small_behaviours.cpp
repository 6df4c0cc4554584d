/*
 * Implements small components that work independently of each other, mostly by copying a value
 * from one engine object to another or by ending their own object's life. Their references are
 * filled in from the fields that Describe lists.
 */
#include "framework/small_behaviours.h"

#include "engine/assets/describe.h"
#include "engine/cameras/pinch_zoom.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/texture.h"
#include "engine/particles/particle_emitter.h"

namespace {
constexpr float kDestroyAfterSeconds = 0.84f;
}

void AddOverlayCamera::Describe(Type<AddOverlayCamera>& type) { type.Fields<&AddOverlayCamera::m_camera>(); }
DESCRIBED(AddOverlayCamera);

void AddOverlayCamera::OnStart() {
  engine::Camera* main = engine::Camera::Main();
  if (main && m_camera) main->stack.push_back(m_camera);
}

DESCRIBED(BillBoard);

void BillBoard::OnLateFrame() {
  // The target lies one step ahead in the camera's own direction, so the object turns parallel to
  // the view and not towards the camera's position.
  const engine::Camera* main = engine::Camera::Main();
  if (main) Object()->LookAt(Object()->Position() + main->Object()->Forward());
}

DESCRIBED(DestroyAfterTime);

void DestroyAfterTime::OnFrame() {
  t += Time::FrameSeconds();
  // With frames of 0.1 s, t is 0.8 after eight frames and the object goes in the ninth.
  if (t >= kDestroyAfterSeconds) Destroy(Object());
}

DESCRIBED(DestroyBeforeGameStart);

void TouchCamaraAsync::Describe(Type<TouchCamaraAsync>& type) {
  type.Fields<&TouchCamaraAsync::virtualCamera, &TouchCamaraAsync::pinchCamera>();
}
DESCRIBED(TouchCamaraAsync);

void TouchCamaraAsync::OnStart() {
  // Takes over the authored field of view first; otherwise the first physics step would overwrite
  // it with the pinch's own zoom.
  if (virtualCamera && pinchCamera) pinchCamera->zoom = virtualCamera->fieldOfView;
}

void TouchCamaraAsync::OnPhysicsStep() {
  if (virtualCamera && pinchCamera) virtualCamera->fieldOfView = pinchCamera->zoom;
}

void OnceParticlePlayed::Describe(Type<OnceParticlePlayed>& type) {
  type.Fields<&OnceParticlePlayed::ParticleSystem>();
}
DESCRIBED(OnceParticlePlayed);

void OnceParticlePlayed::OnStart() {
  if (!ParticleSystem) ParticleSystem = Get<engine::ParticleEmitter>();
  // A looping emitter would not stop by itself, and OnParticlesStopped is what destroys the
  // object.
  ParticleSystem->loop = false;
}

void IconRenderer::Describe(Type<IconRenderer>& type) {
  type.Fields<&IconRenderer::resolution, &IconRenderer::icon>();
}
DESCRIBED(IconRenderer);

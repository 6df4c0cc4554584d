// Small components with one purpose each, for scenes and templates.
#pragma once

#include <memory>
#include <string>

#include "framework/engine_names.h"

namespace engine {
class Camera;
class ParticleEmitter;
class PinchZoom;
class Texture;
class VirtualCamera;
}  // namespace engine

// Puts a camera on top of the main camera's stack.
class AddOverlayCamera : public Component {
 public:
  static void Describe(Type<AddOverlayCamera>& type);
  void OnStart() override;

  Ref<engine::Camera> m_camera;
};

// Keeps its object turned in the same direction as the main camera.
class BillBoard : public Component {
 public:
  void OnLateFrame() override;
};

// Destroys its object a moment after the object was last activated.
class DestroyAfterTime : public Component {
 public:
  void OnEnable() override { t = 0; }
  void OnFrame() override;

 private:
  float t = 0;
};

// Destroys its object as it wakes: for things that only the author of a scene should see.
class DestroyBeforeGameStart : public Component {
 public:
  void OnWake() override { Destroy(Object()); }
};

// Lets a pinch set a virtual camera's field of view.
class TouchCamaraAsync : public Component {
 public:
  static void Describe(Type<TouchCamaraAsync>& type);
  void OnStart() override;
  void OnPhysicsStep() override;

  Ref<engine::VirtualCamera> virtualCamera;
  Ref<engine::PinchZoom> pinchCamera;
};

// Plays the emitter on its object once, even if it is set to loop, and then destroys the object.
class OnceParticlePlayed : public Component {
 public:
  static void Describe(Type<OnceParticlePlayed>& type);
  void OnStart() override;
  void OnParticlesStopped() override { Destroy(Object()); }

  Ref<engine::ParticleEmitter> ParticleSystem;  // null: the one on its own object
};

// Unused: settings for a tool that would draw an icon of its object.
class IconRenderer : public Component {
 public:
  static void Describe(Type<IconRenderer>& type);

  Vec2 resolution{};  // pixels
  std::shared_ptr<engine::Texture> icon;
};

// Unused: headings that an editor would show above a field.
struct ChineseLabel {
  std::string header;
};
struct EnumLabel {
  std::string header;
};

// Unused: an example of a plain class.
struct ExampleClass {
  std::string& Str() { return str; }
  static int Function(int number) { return number + 1; }

  std::string str;
};

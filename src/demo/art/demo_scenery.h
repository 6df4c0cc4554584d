// Trees and cameras of the art demos.
#pragma once

#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Camera;
}

struct SwingingTree {
  Ref<SceneObject> tree;
  float speedX = 0, speedY = 0, maxAngleX = 0, maxAngleY = 0, direction = 0;
};

// Sways its children, each a little differently.
class TreeSwinger : public Component {
 public:
  float swingSpeedX = 1, swingSpeedRandomnessX = 0, swingSpeedY = 1, swingSpeedRandomnessY = 0;
  float swingMaxAngleX = 2, swingMaxAngleRandomnessX = 0, swingMaxAngleY = 2, swingMaxAngleRandomnessY = 0;
  float direction = 0, directionRandomness = 0;
  bool enableYAxisSwinging = false;

  static void Describe(Type<TreeSwinger>& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  SwingingTree RandomSwing(SceneObject* tree) const;

  std::vector<SwingingTree> trees;
};

// Moves with the arrow keys or WASD, with its own x axis as forward, and turns with Q and E.
class CamController : public Component {
 public:
  float speed = 1, rotSpeed = 1;
  Vec3 currentPosition{};  // the movement in the last frame

  static void Describe(Type<CamController>& type);
  void OnFrame() override;
};

// Follows its target smoothly; the mouse wheel zooms.
class CamHolder : public Component {
 public:
  Ref<SceneObject> cam_target;
  float smooth = 0.5f, zoomSpeed = 3;
  Ref<engine::Camera> cam;

  static void Describe(Type<CamHolder>& type);
  void OnFrame() override;
  void OnPhysicsStep() override;

 private:
  float wheel_ = 0;  // summed up for the next physics step, as not every frame has one
};

// Looks at the object it follows; a drag moves it around that object.
class FreeLookCamera : public Component {
 public:
  Ref<SceneObject> follow;
  float distance = 5, pitch = 20, yaw = 0;

  static void Describe(Type<FreeLookCamera>& type);
  void OnLateFrame() override;
};

class GroundController : public Component {
 public:
  Ref<SceneObject> GlobalLand, GlobalWater, TempIslands;

  static void Describe(Type<GroundController>& type);
};

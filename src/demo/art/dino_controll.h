#pragma once

#include <memory>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Animator;
class AudioClip;
class Renderer;
}  // namespace engine

// A dinosaur on show. The keys A and D change its animation, Q and E its age, Z and C its eyes.
class DinoControll : public Component {
 public:
  void SwitchAnimation(int state);
  void SetGrowth(float t);  // 0 is a baby
  void SwitchEyeShape(int shape);
  // Called by its animation clips.
  void DinoPace_Common() { MakeSound(stepSound); }
  void DinoRoar_Triceratops() { MakeSound(roarSound); }

  int DinoAge = 10;
  float BabyScale = 0.5f;
  // Blend shape 0 of the body makes it a baby's. Blend shape 0 of the eyes is unused.
  Ref<engine::Renderer> dinoRenderer, eyeLeft, eyeRight;
  float eyeShapeChangingSpeed = 10;
  Ref<SceneObject> dinoTransform;
  Ref<SceneObject> youngDinoLeftEye, youngDinoRightEye, oldDinoLeftEye, oldDinoRightEye;
  std::shared_ptr<engine::AudioClip> stepSound, roarSound;
  int dinoState = 0;
  int eyeShape = 0;

  static void Describe(Type<DinoControll>& type);
  void OnWake() override;
  void OnStart() override;
  void OnFrame() override;
  void OnPhysicsStep() override;

 private:
  void MakeSound(const std::shared_ptr<engine::AudioClip>& clip);
  void StepState(int step);
  void StepAge(int step);
  void StepEyeShape(int step);

  Ref<engine::Animator> anim;
  Vec2 dinoMinMaxScale{};
  int _blendShapesCount = 0;  // blend shapes of each eye
  std::vector<float> _eyeBlendShapesTargets;
};

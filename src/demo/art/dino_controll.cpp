/*
 * Turns key presses into changes of the dinosaur's animation, age and eye shape. Animation and age
 * change in the frame of the key press, while an eye shape only sets target weights, which
 * OnPhysicsStep then approaches step by step. OnWake must first size these targets and OnStart
 * must record the scale range, as the key handlers use both.
 */
#include "demo/art/dino_controll.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/audio/audio_source.h"
#include "engine/graphics/renderer.h"
#include "engine/input/input.h"
#include "engine/mesh/morph.h"

using engine::Input;

namespace {

constexpr float kSettledWeight = 0.001f;  // a weight this close to its target is set to it
constexpr int kStateCount = 17, kSkippedState = 13;
constexpr int kLastResetState = 96, kStateOfKey1 = 98, kStateOfKey2 = 99;
constexpr int kAdultAge = 10;

void SetShape(engine::Renderer& renderer, int shape, float weight) {
  renderer.SetMesh(WithShape(renderer.GetMesh(), shape, weight));
}

// Blends an eye between two marker objects. Position and rotation are blended in the world, but
// scale relative to the parent.
void AgeEye(SceneObject& eye, const SceneObject& young, const SceneObject& old, float t) {
  eye.SetPosition(Lerp(young.Position(), old.Position(), t));
  eye.SetLocalScale(Lerp(young.LocalScale(), old.LocalScale(), t));
  eye.SetRotation(engine::Slerp(young.Rotation(), old.Rotation(), t));
}

}  // namespace

void DinoControll::Describe(Type<DinoControll>& type) {
  type.Fields<&DinoControll::DinoAge, &DinoControll::BabyScale, &DinoControll::dinoRenderer,
              &DinoControll::eyeLeft, &DinoControll::eyeRight, &DinoControll::eyeShapeChangingSpeed,
              &DinoControll::dinoTransform, &DinoControll::youngDinoLeftEye, &DinoControll::youngDinoRightEye,
              &DinoControll::oldDinoLeftEye, &DinoControll::oldDinoRightEye, &DinoControll::stepSound,
              &DinoControll::roarSound>();
  type.Calls<&DinoControll::DinoPace_Common, &DinoControll::DinoRoar_Triceratops>();
}
DESCRIBED(DinoControll);

void DinoControll::OnWake() {
  // The left eye stands for both: its shape count is used for the right eye too.
  _blendShapesCount = std::ssize(ShapeWeights(*eyeLeft->GetMesh()));
  _eyeBlendShapesTargets.resize(_blendShapesCount);
}

void DinoControll::OnStart() {
  anim = Need<engine::Animator>();
  // Only x is read, as SetGrowth scales evenly. With a scale of 2 and a BabyScale of 0.5, the
  // range is 1 to 2, and age 5 gives 1.5.
  dinoMinMaxScale = Vec2(BabyScale, 1) * Object()->LocalScale().x;
}

void DinoControll::OnFrame() {
  if (dinoState == kStateCount) dinoState = 0;
  if (dinoState < 0) dinoState = kStateCount - 1;
  if (Input::KeyPressed("d")) StepState(1);
  if (Input::KeyPressed("a") && dinoState > 0) StepState(-1);
  if (Input::KeyPressed("e") && DinoAge < kAdultAge) StepAge(1);
  if (Input::KeyPressed("q") && DinoAge > 0) StepAge(-1);
  if (Input::KeyPressed("c")) StepEyeShape(1);
  if (Input::KeyPressed("z")) StepEyeShape(-1);
  if (Input::KeyPressed("1")) SwitchAnimation(kStateOfKey1);
  if (Input::KeyPressed("2")) SwitchAnimation(kStateOfKey2);
}

void DinoControll::MakeSound(const std::shared_ptr<engine::AudioClip>& clip) {
  Object()->GetOrAdd<engine::AudioSource>()->PlayOneShot(clip);
}

void DinoControll::StepState(int step) {
  // Jumps over state 13 in both directions: 12 goes to 14, and 14 back to 12.
  dinoState += dinoState + step == kSkippedState ? 2 * step : step;
  SwitchAnimation(dinoState);
}

void DinoControll::StepAge(int step) {
  DinoAge += step;
  // Without the cast, the integer division would give 0 at each age below 10.
  SetGrowth(static_cast<float>(DinoAge) / kAdultAge);
}

void DinoControll::StepEyeShape(int step) {
  if (_blendShapesCount == 0) return;
  // Adding the count keeps the remainder from being negative: with 5 shapes, a step back from 0
  // gives 4.
  eyeShape = (eyeShape + step + _blendShapesCount) % _blendShapesCount;
  Log(eyeShape);
  SwitchEyeShape(eyeShape);
}

void DinoControll::SwitchAnimation(int state) {
  // States 1 to 96 are left through the "Reset" trigger. State 0 and the states of keys 1 and 2
  // are left without it.
  if (const int old = anim->GetInt("State"); old != 0 && old <= kLastResetState) anim->SetTrigger("Reset");
  anim->SetInt("State", state);
}

void DinoControll::SetGrowth(float t) {
  // The body is scaled before the eyes are placed, so markers that hang below it are read where
  // the new size puts them.
  dinoTransform->SetLocalScale(Vec3(Lerp(dinoMinMaxScale.x, dinoMinMaxScale.y, t)));
  AgeEye(*eyeLeft->Object(), *youngDinoLeftEye, *oldDinoLeftEye, t);
  AgeEye(*eyeRight->Object(), *youngDinoRightEye, *oldDinoRightEye, t);
  SetShape(*dinoRenderer, 0, 1 - t);
}

void DinoControll::SwitchEyeShape(int shape) {
  std::ranges::fill(_eyeBlendShapesTargets, 0);
  // Shape 0 leaves all targets at 0, so the eyes return to their plain form.
  if (shape != 0) _eyeBlendShapesTargets.at(shape) = 1;
}

void DinoControll::OnPhysicsStep() {
  for (int i = 0; i < _blendShapesCount; i++) {
    const float weight = ShapeWeights(*eyeLeft->GetMesh())[i], target = _eyeBlendShapesTargets[i];
    // Each step covers a share of the remaining distance, so Lerp alone would only creep towards
    // the target. With a share of 0.2, a weight goes from 0 to 0.2, then 0.36.
    const float next = std::abs(target - weight) < kSettledWeight
                           ? target
                           : Lerp(weight, target, Time::StepSeconds() * eyeShapeChangingSpeed);
    // Both eyes get the weight computed from the left one, so they can't drift apart.
    for (engine::Renderer* eye : {&*eyeLeft, &*eyeRight}) SetShape(*eye, i, next);
  }
}

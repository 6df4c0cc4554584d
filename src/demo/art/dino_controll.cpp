#include "demo/art/dino_controll.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/input/input.h"

using engine::Input;

namespace {

constexpr float kFullWeight = 100;
constexpr int kStateCount = 17, kSkippedState = 13;
constexpr int kLastResetState = 96, kStateOfKey1 = 98, kStateOfKey2 = 99;
constexpr int kAdultAge = 10;

void AgeEye(SceneObject& eye, const SceneObject& young, const SceneObject& old, float t) {
  eye.SetPosition(Lerp(young.Position(), old.Position(), t));
  eye.SetLocalScale(Lerp(young.LocalScale(), old.LocalScale(), t));
  eye.SetRotation(engine::Slerp(young.Rotation(), old.Rotation(), t));
}

}  // namespace

void BoneShapes::Shape::Describe(Type<Shape>& type) { type.Fields<&Shape::scale, &Shape::turn>(); }
DESCRIBED(BoneShapes::Shape);

void BoneShapes::Describe(Type<BoneShapes>& type) { type.Fields<&BoneShapes::node, &BoneShapes::shapes>(); }
DESCRIBED(BoneShapes);

void BoneShapes::OnLateFrame() {
  Vec3 scale = kOne, turn{};
  for (const Shape& shape : shapes) {
    scale += (shape.scale - kOne) * (shape.weight / kFullWeight);
    turn += shape.turn * (shape.weight / kFullWeight);
  }
  node->SetLocalScale(scale);
  // A bone that no shape turns is the animator's to turn.
  if (std::ranges::any_of(shapes, [](const Shape& shape) { return shape.turn != kZero; }))
    node->SetLocalEuler(turn);
}

void DinoControll::Describe(Type<DinoControll>& type) {
  type.Fields<&DinoControll::DinoAge, &DinoControll::BabyScale, &DinoControll::dinoRenderer,
              &DinoControll::eyeLeft, &DinoControll::eyeRight, &DinoControll::eyeShapeChangingSpeed,
              &DinoControll::dinoTransform, &DinoControll::youngDinoLeftEye, &DinoControll::youngDinoRightEye,
              &DinoControll::oldDinoLeftEye, &DinoControll::oldDinoRightEye>();
}
DESCRIBED(DinoControll);

void DinoControll::OnWake() {
  _blendShapesCount = std::ssize(eyeLeft->shapes);
  _eyeBlendShapesTargets.resize(_blendShapesCount);
}

void DinoControll::OnStart() {
  anim = Need<engine::Animator>();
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

void DinoControll::StepState(int way) {
  dinoState += dinoState + way == kSkippedState ? 2 * way : way;
  SwitchAnimation(dinoState);
}

void DinoControll::StepAge(int way) {
  DinoAge += way;
  SetGrowth(static_cast<float>(DinoAge) / kAdultAge);
}

void DinoControll::StepEyeShape(int way) {
  if (_blendShapesCount == 0) return;
  eyeShape = (eyeShape + way + _blendShapesCount) % _blendShapesCount;
  Log(eyeShape);
  SwitchEyeShape(eyeShape);
}

void DinoControll::SwitchAnimation(int state) {
  if (const int old = anim->GetInt("State"); old != 0 && old <= kLastResetState) anim->SetTrigger("Reset");
  anim->SetInt("State", state);
}

void DinoControll::SetGrowth(float t) {
  dinoTransform->SetLocalScale(Vec3(Lerp(dinoMinMaxScale.x, dinoMinMaxScale.y, t)));
  AgeEye(*eyeLeft->Object(), *youngDinoLeftEye, *oldDinoLeftEye, t);
  AgeEye(*eyeRight->Object(), *youngDinoRightEye, *oldDinoRightEye, t);
  dinoRenderer->shapes.at(0).weight = (1 - t) * kFullWeight;
}

void DinoControll::SwitchEyeShape(int shape) {
  std::ranges::fill(_eyeBlendShapesTargets, 0);
  if (shape != 0) _eyeBlendShapesTargets.at(shape) = kFullWeight;
}

void DinoControll::OnPhysicsStep() {
  for (int i = 0; i < _blendShapesCount; i++) {
    float& weight = eyeLeft->shapes[i].weight;
    weight = Lerp(weight, _eyeBlendShapesTargets[i], Time::Step() * eyeShapeChangingSpeed);
    eyeRight->shapes.at(i).weight = weight;
  }
}

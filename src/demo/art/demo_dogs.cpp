#include "demo/art/demo_dogs.h"

#include "demo/art/demo_scenery.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/input/input.h"
#include "engine/physics/rigid_body.h"

using engine::Input;
using State = Extension::AnimationNames;
using Parameter = Extension::AnimationParameters;

bool Extension::Methods::AnimationBeingPlayed(const engine::Animator& animator, std::string_view name) {
  return animator.IsInState(name);
}

bool DemoDog::IsIn(std::initializer_list<const char*> states) const {
  return std::ranges::any_of(states, [this](const char* state) {
    return Extension::Methods::AnimationBeingPlayed(*_animator, state);
  });
}

void DemoDog::DriveAnimator() {
  const Requests asked = std::exchange(requests_, {});
  if (_triggerDeath && !IsIn({State::Die})) _animator->SetTrigger(Parameter::Die);
  if (IsIn({State::Idle, State::Walk, State::Run})) {
    _animator->SetBool(Parameter::IsWalking, _isWalking);
    _animator->SetBool(Parameter::IsRunning, _isRunning);
    if (asked.jump) _animator->SetTrigger(Parameter::Jump);
  }
  const char* trick = asked.sit        ? Parameter::Sit
                      : asked.lieDown  ? Parameter::LayDown
                      : asked.surprise ? Parameter::Surprise
                      : asked.bite     ? Parameter::Bite
                      : asked.bark     ? Parameter::Bark
                                       : nullptr;
  if (trick && IsIn({State::Idle})) _animator->SetTrigger(trick);
  if (asked.getUp && IsIn({State::SitIdle, State::LyingDownIdle})) _animator->SetTrigger(Parameter::GetUp);
}

void DogCharacterController::Describe(Type<DogCharacterController>& type) {
  type.Field("_rotationDefaultSpeed", &DogCharacterController::_rotationDefaultSpeed);
  type.Field("_walkingSpeed", &DogCharacterController::_walkingSpeed);
  type.Field("_runningSpeed", &DogCharacterController::_runningSpeed);
}
DESCRIBED(DogCharacterController);

void DogCharacterController::OnStart() {
  _animator = NeedInChildren<engine::Animator>();
  _rigidbody = Need<engine::RigidBody>();
  _rigidbody->SetLocks(engine::kLockRotationX | engine::kLockRotationZ);
}

void DogCharacterController::OnFrame() {
  ReadInput();
  Move();
  DriveAnimator();
}

void DogCharacterController::ReadInput() {
  _horizontal = Input::Axes().x;
  _vertical = Input::Axes().y;
  _isWalking = _vertical > 0 || _horizontal != 0;
  _isRunning = _vertical > 0 && Input::KeyHeld("left shift");
  requests_ = {.sit = Input::KeyPressed("left ctrl"),
               .lieDown = Input::KeyPressed("left alt"),
               .jump = Input::KeyPressed("space"),
               .surprise = Input::KeyPressed("q"),
               .bark = Input::KeyPressed("e"),
               .bite = Input::KeyPressed("r")};
  requests_.getUp = requests_.sit || requests_.lieDown || _isWalking;
  _triggerDeath |= Input::KeyPressed("t");
}

void DogCharacterController::Move() {
  if (!IsIn({State::Walk, State::Run, State::Jump})) return;
  if (_isWalking)
    _rigidbody->SetVelocity(Object()->Forward() * (_vertical * (_isRunning ? _runningSpeed : _walkingSpeed)));
  if (_horizontal != 0)
    Object()->SetRotation(Object()->Rotation() *
                          Euler(0, _horizontal * _rotationDefaultSpeed * Time::Frame(), 0));
}

void NonPlayableDemo::Describe(Type<NonPlayableDemo>& type) {
  type.Field("_npcDogs", &NonPlayableDemo::_npcDogs);
  type.Field("_freeLookCamScript", &NonPlayableDemo::_freeLookCamScript);
  type.Call("ToggleWalk", &NonPlayableDemo::ToggleWalk);
  type.Call("ToggleRunning", &NonPlayableDemo::ToggleRunning);
  type.Call("Sit", &NonPlayableDemo::Sit);
  type.Call("LayDown", &NonPlayableDemo::LayDown);
  type.Call("GetUp", &NonPlayableDemo::GetUp);
  type.Call("Bite", &NonPlayableDemo::Bite);
  type.Call("Bark", &NonPlayableDemo::Bark);
  type.Call("Surprise", &NonPlayableDemo::Surprise);
  type.Call("Die", &NonPlayableDemo::Die);
  type.Call("Jump", &NonPlayableDemo::Jump);
}
DESCRIBED(NonPlayableDemo);

void NonPlayableDemo::OnStart() {
  _randomDog = Copy(_npcDogs.at(Random::Range(0, static_cast<int>(_npcDogs.size()))));
  _animator = _randomDog->NeedInChildren<engine::Animator>();
  _freeLookCamScript->follow = _randomDog;
}

/*
 * Animates two kinds of demo dog, one steered by keys and one by buttons. Both only set flags;
 * DriveAnimator, run once per frame, compares them with the animator's current state and passes on
 * those that fit. The keyboard dog reads its input first, then moves, then drives the animator, so
 * Move still sees the state from before this frame's parameters. The other dog's flags are set by
 * its button methods and wait for its next OnFrame.
 */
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

float Extension::Methods::Axis(std::string_view name) {
  if (name == AxisNames::Horizontal) return Input::Axes().x;
  if (name == AxisNames::Vertical) return Input::Axes().y;
  if (name == AxisNames::MouseX) return Input::PointerDelta().x;
  return name == AxisNames::MouseY ? Input::PointerDelta().y : 0;
}

bool Extension::Methods::AnimationBeingPlayed(const engine::Animator& animator, std::string_view name) {
  return animator.IsInState(name);
}

bool DemoDog::IsIn(std::initializer_list<const char*> states) const {
  return std::ranges::any_of(states, [this](const char* state) {
    return Extension::Methods::AnimationBeingPlayed(*_animator, state);
  });
}

void DemoDog::DriveAnimator() {
  // The flag stays set, so the state check is what stops the trigger from firing again once the
  // dog is dying.
  if (_triggerDeath && !IsIn({State::Die})) _animator->SetTrigger(Parameter::Die);
  if (IsIn({State::Idle, State::Walk, State::Run})) {
    _animator->SetBool(Parameter::IsWalking, _isWalking);
    _animator->SetBool(Parameter::IsRunning, _isRunning);
    if (_triggerJump) _animator->SetTrigger(Parameter::Jump);
  }
  // At most one trick per frame, and the first in this order wins: with sit and bark together, the
  // dog only sits.
  const char* trick = _triggerSit        ? Parameter::Sit
                      : _triggerLieDown  ? Parameter::LayDown
                      : _triggerSurprise ? Parameter::Surprise
                      : _triggerBite     ? Parameter::Bite
                      : _triggerBark     ? Parameter::Bark
                                         : nullptr;
  if (trick && IsIn({State::Idle})) _animator->SetTrigger(trick);
  if (_triggerGetUp && IsIn({State::SitIdle, State::LyingDownIdle})) _animator->SetTrigger(Parameter::GetUp);
  // Cleared even if no state accepted them, so a jump pressed while the dog sits is dropped
  // instead of happening after it gets up.
  _triggerSit = _triggerLieDown = _triggerGetUp = _triggerJump = false;
  _triggerSurprise = _triggerBark = _triggerBite = false;
}

void DogCharacterController::Describe(Type<DogCharacterController>& type) {
  type.Fields<&DogCharacterController::_rotationDefaultSpeed, &DogCharacterController::_walkingSpeed,
              &DogCharacterController::_runningSpeed>();
}
DESCRIBED(DogCharacterController);

void DogCharacterController::OnStart() {
  _animator = NeedInChildren<engine::Animator>();
  _rigidbody = Need<engine::RigidBody>();
  // Keeps the dog from tipping over; only the turn around the vertical axis, which Move needs,
  // stays free.
  _rigidbody->SetLocks(engine::kLockRotationX | engine::kLockRotationZ);
}

void DogCharacterController::OnFrame() {
  ReadInput();
  Move();
  DriveAnimator();
}

void DogCharacterController::ReadInput() {
  _horizontal = Extension::Methods::Axis(Extension::AxisNames::Horizontal);
  _vertical = Extension::Methods::Axis(Extension::AxisNames::Vertical);
  // Only the sign counts, so an axis value of -0.3 already turns at the full -180 degrees per
  // second by default.
  _rotationSpeed = glm::sign(_horizontal) * _rotationDefaultSpeed;
  // Turning on the spot needs the walking state too, because Move does nothing in Idle. Backward
  // alone doesn't count as walking.
  _isWalking = _vertical > 0 || _horizontal != 0;
  _isRunning = _vertical > 0 && Input::KeyHeld("left shift");
  _triggerSit = Input::KeyPressed("left ctrl");
  _triggerLieDown = Input::KeyPressed("left alt");
  _triggerJump = Input::KeyPressed("space");
  _triggerSurprise = Input::KeyPressed("q");
  _triggerBark = Input::KeyPressed("e");
  _triggerBite = Input::KeyPressed("r");
  // The sit and lie-down keys also get the dog up. DriveAnimator picks the meaning by state: from
  // Idle the key starts the trick, from a resting state it ends it.
  _triggerGetUp = _triggerSit || _triggerLieDown || _isWalking;
  _triggerDeath |= Input::KeyPressed("t");
}

void DogCharacterController::Move() {
  if (!IsIn({State::Walk, State::Run, State::Jump})) return;
  if (_isWalking)
    _rigidbody->SetVelocity(Object()->Forward() * (_vertical * (_isRunning ? _runningSpeed : _walkingSpeed)));
  // The new turn is multiplied on the right, so it goes around the dog's own axis: 180 degrees per
  // second over a frame of 0.02 seconds is 3.6 degrees.
  if (_rotationSpeed != 0)
    Object()->SetRotation(Object()->Rotation() * Euler(0, _rotationSpeed * Time::FrameSeconds(), 0));
}

void NonPlayableDemo::Describe(Type<NonPlayableDemo>& type) {
  type.Fields<&NonPlayableDemo::_npcDogs, &NonPlayableDemo::_freeLookCamScript, &NonPlayableDemo::_walkCheck,
              &NonPlayableDemo::_runCheck>();
  type.Calls<&NonPlayableDemo::ToggleWalk, &NonPlayableDemo::ToggleRunning, &NonPlayableDemo::Sit,
             &NonPlayableDemo::LayDown, &NonPlayableDemo::GetUp, &NonPlayableDemo::Bite,
             &NonPlayableDemo::Bark, &NonPlayableDemo::Surprise, &NonPlayableDemo::Die,
             &NonPlayableDemo::Jump>();
}
DESCRIBED(NonPlayableDemo);

void NonPlayableDemo::OnStart() {
  // at() throws if the list is empty. The animator and the camera below must use this copy, not
  // the template.
  _randomDog = Copy(_npcDogs.at(Random::Range(0, static_cast<int>(_npcDogs.size()))));
  _animator = _randomDog->NeedInChildren<engine::Animator>();
  _freeLookCamScript->follow = _randomDog;
}

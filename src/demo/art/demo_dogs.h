#pragma once

#include <memory>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Animator;
class RigidBody;
}  // namespace engine
class FreeLookCamera;

// Names of the states and parameters in motion/demo_dog.controller, and of the input axes and buttons.
namespace Extension {

struct AnimationNames {
  static constexpr char Bark[] = "Base Layer.Bark", Bite[] = "Base Layer.Bite", Die[] = "Base Layer.Die";
  static constexpr char GetUpFromSit[] = "Base Layer.Get Up From Sit";
  static constexpr char GetUpFromLyingDown[] = "Base Layer.Get Up From Lying Down";
  static constexpr char Idle[] = "Base Layer.Idle", Jump[] = "Base Layer.Jump";
  static constexpr char LayDown[] = "Base Layer.Lay Down", LyingDownIdle[] = "Base Layer.Lying Down Idle";
  static constexpr char SitDown[] = "Base Layer.Sit Down", SitIdle[] = "Base Layer.Sit Idle";
  static constexpr char Surprised[] = "Base Layer.Surprise", Walk[] = "Base Layer.Walk",
                        Run[] = "Base Layer.Run";
};

struct AnimationParameters {
  static constexpr char Bark[] = "Bark", Bite[] = "Bite", Die[] = "Die", GetUp[] = "GetUp", Jump[] = "Jump";
  static constexpr char IsRunning[] = "IsRunning", IsWalking[] = "IsWalking";
  static constexpr char LayDown[] = "LayDown", Sit[] = "Sit", Surprise[] = "Surprise";
};

struct AxisNames {
  static constexpr char Horizontal[] = "Horizontal", Vertical[] = "Vertical";
  static constexpr char MouseX[] = "Mouse X", MouseY[] = "Mouse Y";  // pixels since the last frame
};

struct MouseButtonId {
  static constexpr int LeftClick = 0, RightClick = 1;
};

struct Methods {
  static float Axis(std::string_view name);  // one of AxisNames; returns 0 for any other
  static bool AnimationBeingPlayed(const engine::Animator& animator, std::string_view name);
};

}  // namespace Extension

// The base class of the two dogs below. They set its members, and DriveAnimator passes these to the animator.
class DemoDog : public Component {
 protected:
  bool IsIn(std::initializer_list<const char*> states) const;
  void DriveAnimator();

  Ref<engine::Animator> _animator;
  bool _isWalking = false, _isRunning = false;
  // Reset by DriveAnimator.
  bool _triggerSit = false, _triggerLieDown = false, _triggerGetUp = false, _triggerJump = false;
  bool _triggerSurprise = false, _triggerBark = false, _triggerBite = false;
  bool _triggerDeath = false;  // never reset
};

// A dog steered with the keyboard.
class DogCharacterController : public DemoDog {
 public:
  static void Describe(Type<DogCharacterController>& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  void ReadInput();
  void Move();

  Ref<engine::RigidBody> _rigidbody;
  float _rotationDefaultSpeed = 180, _walkingSpeed = 1, _runningSpeed = 3;
  float _horizontal = 0, _vertical = 0;
  float _rotationSpeed = 0;  // degrees per second
};

// A dog of any breed, steered by buttons.
class NonPlayableDemo : public DemoDog {
 public:
  void ToggleWalk() {
    _isWalking = !_isWalking;
    _walkCheck->SetActive(_isWalking);
  }
  void ToggleRunning() {
    _isRunning = !_isRunning;
    _runCheck->SetActive(_isRunning);
  }
  void Sit() { _triggerSit = true; }
  void LayDown() { _triggerLieDown = true; }
  void GetUp() { _triggerGetUp = true; }
  void Bite() { _triggerBite = true; }
  void Bark() { _triggerBark = true; }
  void Surprise() { _triggerSurprise = true; }
  void Jump() { _triggerJump = true; }
  void Die() { _triggerDeath = true; }

  static void Describe(Type<NonPlayableDemo>& type);
  void OnStart() override;
  void OnFrame() override { DriveAnimator(); }

 private:
  std::vector<std::shared_ptr<Template>> _npcDogs;
  Ref<FreeLookCamera> _freeLookCamScript;
  Ref<SceneObject> _randomDog;
  Ref<SceneObject> _walkCheck, _runCheck;  // check marks on the two toggle buttons
};

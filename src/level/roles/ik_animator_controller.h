#pragma once

#include "framework/debouncer.h"
#include "framework/engine_names.h"

namespace engine {
class Animator;
}
class Src_BaseRoleControl;

// Drives a working role's animator, and knows its speeds with empty hands, with a tool and at work.
class IKAnimatorController : public Component {
 public:
  enum class PlayerState { none, empty_handed, hand_with_tool, work_with_tool };
  struct Speeds {
    float move = 0;    // units a second
    float rotate = 0;  // degrees a second
    float ani = 0;     // playback speed while the stick is fully pushed
  };

  IKAnimatorController();

  virtual void SelfUpdate();

  void PlayAni(std::string_view name);  // does nothing if this trigger was the last one fired
  void PlayOut(std::string_view clip);  // plays it to the end, unless the role walks off
  void PlayAniToCart(std::string_view name);
  void Rest();  // the next trigger fires even if it repeats the last one

  void InitBaseTrigger(std::string_view idle, std::string_view move);
  virtual void InitWorkTrigger(std::string_view idle, std::string_view move, std::string_view prepare = {});
  virtual void InitWorkTime(std::string_view moveClip, std::string_view prepareClip);
  void InitWorkTime(float seconds) { workMoveAnimTime = seconds; }
  // Sets how long the working pose and the tool's motor go on after the work.
  void InitLinger(float seconds) { workLingers_ = seconds; }
  void InitCarrying();  // sets the triggers and times for work with a pile in the arms and no tool

  // The speeds with empty hands, with a tool, and at work. They apply at once if the role is in that state.
  void InitBaseSpeed(float move, float rotate, float animation);
  void InitHandedSpeed(float move, float rotate, float animation);
  void InitWorkSpeed(float move, float rotate, float animation);
  void SetPlayerSpeed();
  void SetMoveSpeedByVideo(float normal, float work);

  void EnterWorkState();  // the role works for workMoveAnimTime from now on
  void ImmediatelyStopWork() { time = 0; }
  void EndWork();  // ends the work at once, with its pose and motor
  float SuccessAnimTime() const { return successAnimTime; }
  // Whether the role has its working pose, with the motor running. Unlike `isWorking` it doesn't flicker.
  bool LooksAtWork() const { return look_.IsOn(); }

  Ref<Src_BaseRoleControl> player;
  Ref<engine::Animator> ani;         // the character's, or the cart's while riding
  Ref<engine::Animator> ani_ToCart;  // the rider's
  bool isWorking = false;
  bool HasTool = false;  // also true while the role isn't working
  float workMoveAnimTime = 0;
  float time = 0;  // seconds of work left
  float successAnimTime = 0;
  std::string base_idle, base_move, work_idle, work_move;
  std::string lastAniName, lastAniToCartName;
  Speeds baseSpeeds, handedSpeeds, workSpeeds;
  PlayerState playerState = PlayerState::none;

  void OnStart() override;
  void OnDisable() override;

 protected:
  void Drive();
  virtual void PlayState(bool moving);
  void PlayWork(std::string_view trigger);

 private:
  bool SetPace();  // sets the animator's speed; returns whether the role moves
  void RefreshLook();
  void ApplyIfIn(PlayerState state);
  void Apply(Speeds speeds);

  float sinceWalk_ = INFINITY;  // seconds
  float push_ = 0;              // how far the stick was last pushed
  float playsOut_ = 0;          // seconds left of PlayOut's clip
  Debouncer look_;
  float workLingers_ = 0.3f;  // seconds for which pose and motor outlast the work, to bridge short breaks
};

// Also lets a role prepare its tool before the work. No role uses this class.
class PlayerMoveAndAnimatorController : public IKAnimatorController {
 public:
  void SelfUpdate() override { Drive(); }
  void InitWorkTrigger(std::string_view idle, std::string_view move, std::string_view prepare = {}) override;
  using IKAnimatorController::InitWorkTime;
  void InitWorkTime(std::string_view moveClip, std::string_view prepareClip) override;
  void EnterPrepareState();
  void PlayBaseIdle() { PlayAni(base_idle); }

  bool isPreparing = false;
  float workPrepareAnimTime = 0;
  std::string work_prepare;

  void OnDisable() override {}

 private:
  void PlayState(bool moving) override;
};

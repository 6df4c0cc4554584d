#pragma once

#include <string>
#include <string_view>

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Animator;
}

enum class ERoleAniStatus { Idle, Move, Talk, Thinking, Hug, Wave, Spread, WaterPlant };
enum class EPetAniStatus {
  Walk,
  Idle,
  Idle1_Sleep,
  Idle2_Look_Around,
  Idle3_Chase_Tail,
  Idle4_Foot_Tickle,
  Bow
};

// Drives the animator of a person or pet in the house. Asking for the current state again does not restart
// it.
class StaffAnimatorController : public Component {
 public:
  float aniMoveSpeed = 1;      // the character's speed, so that the feet keep up with it
  float baseAnimateRatio = 1;  // animation speed at one unit per second

  StaffAnimatorController* Init(ESex sex);
  StaffAnimatorController* InitPetAninController();
  void InitAnimator();
  void InitTriggerName(ESex sex);
  StaffAnimatorController* SetAniSpeed(float speed);

  void ChangeState(ERoleAniStatus state, float touchRatio);
  void ChangePetState(EPetAniStatus state);
  void PlayAni(std::string_view name);

  ERoleAniStatus AniState() const { return _aniState; }
  float GetCurrentAnimatorStateInfo() const;  // length of the current state in seconds
  engine::Animator* animator() const;

  void OnWake() override;
  void OnEnable() override { lastAniName.clear(); }

 private:
  std::string_view TriggerOf(ERoleAniStatus state) const;
  std::string_view TriggerOf(EPetAniStatus state) const;

  Ref<engine::Animator> _ani;
  ERoleAniStatus _aniState = ERoleAniStatus::Idle;
  ESex _sex = ESex::男;
  std::string_view TalkName = "idle";  // "talk" after Init, which sets a controller with that state
  std::string lastAniName;
};

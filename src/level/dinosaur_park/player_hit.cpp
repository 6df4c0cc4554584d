#include "level/dinosaur_park/player_hit.h"

#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/assets/template.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "engine/routines/tween.h"
#include "framework/tessel/res.h"
#include "level/dinosaur_park/open_params_spec_level.h"
#include "level/game_manager.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ground_tool.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/skills/skill_buff_manager.h"
#include "level/work/base_step_class.h"
#include "level/work/crash_tile_fragment.h"
#include "level/work/grass/cut_grass_handler_progress.h"

namespace {

constexpr char kShield[] = "Assets/Arts/Prefabs/Fx/Fx_护盾.prefab";
constexpr char kTwinkle[] = "Assets/Arts/恐龙园/twinkle.prefab";
constexpr float kUntilCollectableSeconds = 0.5f;
constexpr float kGetUpSeconds = 0.2f;  // how long the player takes to get up, at the end of the stun

// Marks a dropped stack, because long grass may hide it.
Routine TwinkleWhileItLies(Ref<SceneObject> stack) {
  const Ref<SceneObject> ground = stack->Parent();
  const Ref<SceneObject> twinkle = Copy(Res::Need<Template>(kTwinkle), LayerManager::Instance()->SceneLayer);
  while (stack && stack->Parent() == ground) {
    twinkle->SetPosition(stack->Position());
    co_await NextFrame();
  }
  Destroy(twinkle);
}

// Removes the stack from the carrier's list at once. The list is then right even if the stun ends, or the
// remaining stacks are sold, before they have all fallen.
void Drop(SceneObject* stack, BackCarrierManager& carrier) {
  const Ref<BaseStepClass> step = PlayManager::instance->currentStepClass;
  if (!stack || !step || !std::erase(carrier.CollectedCrashTiles, stack)) return;
  carrier.RefreshRoleHeadInfo();
  step->WaitCollectedItems.push_back(stack);

  engine::KillTweens(stack);  // it may still be flying to the back
  // The stack falls from above the player's centre, because the player's back may be beyond a fence.
  stack->SetPosition(Flat(carrier.Object()->Position()) + kUp * stack->Position().y);
  stack->SetParent(step->Need<CutGrassHandler_Progress>()->grassFragmentContainerTs);
  stack->Add<CrashTileFragment>()->SetFragmentActiveTime(kUntilCollectableSeconds);
  stack->NeedChild(0)->Add<engine::BoxCollider>();
  const Vec3 aim{Random::Range(-1.f, 1.f), 1, Random::Range(-1.f, 1.f)};
  stack->GetOrAdd<engine::RigidBody>()->SetVelocity(aim * OpenParams_SpecLevel::Loaded().grassStackDropSpeed);
  step->StartRoutine(TwinkleWhileItLies(stack));
}

}  // namespace

// The stun

FightCom_Stun* FightCom_Stun::SetRole(Src_BaseRoleControl* role) {
  _role = role;
  return this;
}

FightCom_Stun* FightCom_Stun::SetEnemyPos(Vec3 position) {
  _enemyPos = position;
  return this;
}

FightCom_Stun* FightCom_Stun::SetStunDuration(float seconds) {
  _stunDuration = seconds;
  return this;
}

void FightCom_Stun::OnStart() {
  _role->LoseControll();
  GameManager::SetPlayerCanTouch(false);
  _role->playerMoveAndAnimatorController->SetEnabled(false);
  _role->ani->SetSpeed(1);
  _role->ani->Play("Fall");
  StartRoutine(LieDown());
  StartRoutine(FlyBack());
}

Routine FightCom_Stun::LieDown() {
  // The mower stays on its wheels: in the hand of the sitting player it would sink into the lawn.
  const GroundTool* held = GroundTool::HeldBy(*this);
  const Ref<SceneObject> mower = held ? held->Object() : nullptr, hand = mower ? mower->Parent() : nullptr;
  const Vec3 grip = mower ? mower->LocalPosition() : kZero;
  const Quat gripTurn = mower ? mower->LocalRotation() : kNoRotation;
  if (mower) mower->SetParent(Object());

  co_await Seconds(_stunDuration - kGetUpSeconds);
  if (GameManager::gameStart()) _role->ani->CrossFade("idle_base", kGetUpSeconds);
  co_await Seconds(kGetUpSeconds);
  if (mower && mower->Parent() == Object()) {  // unless the finale has put it away
    mower->SetParent(hand);
    mower->SetLocalPlacement(grip, gripTurn, mower->LocalScale());
  }
  GameManager::SetPlayerCanTouch(true);
  _role->playerMoveAndAnimatorController->SetEnabled(true);
  if (GameManager::gameStart())                      // otherwise, the finale animates the player
    _role->playerMoveAndAnimatorController->Rest();  // or the next walk would play no animation
  _role->GetControll();
  Destroy(Get<SpecLevelImpact>());
  Destroy(this);
}

Routine FightCom_Stun::FlyBack() {
  co_await NextFrame();
  _role->ani->Play("Fall");
  const OpenParams_SpecLevel& op = OpenParams_SpecLevel::Loaded();
  const Vec3 away = Flat(Normalise(Object()->Position() - _enemyPos));
  for (float left = op.hitFlyDuration; left > 0;) {
    co_await NextFrame();
    left -= Time::FrameSeconds();
    const float up = left < op.hitFlyDuration * 0.5f ? -op.hitBackUpSpd : op.hitBackUpSpd;
    _role->MoveCtr()->Controller()->Move((kUp * up + away * op.hitBackHorizontalSpd) * Time::FrameSeconds());
  }
}

// The load

void SpecLevelImpact::OnEnable() {
  collector_ = Need<Src_BaseRoleControl>()->roleToolsField->sphereTriggerTrans;
  collector_->SetActive(false);
  if (auto* carrier = Get<BackCarrierManager>()) StartRoutine(DropLoad(carrier));
}

void SpecLevelImpact::OnDisable() {
  if (collector_) collector_->SetActive(true);
}

// Drops a third of the load at once, another third bit by bit, then the rest. Keeps pieces that are being
// thrown into a garbage can: they are already paid for and no longer in the carrier's list.
Routine SpecLevelImpact::DropLoad(Ref<BackCarrierManager> carrier) {
  const OpenParams_SpecLevel& op = OpenParams_SpecLevel::Loaded();
  const std::vector<Ref<SceneObject>> stacks = carrier->CollectedCrashTiles;
  int top = static_cast<int>(stacks.size()) - 1;
  const int third = (top + 1) / 3;
  const auto dropAbove = [&](int highestKept) {
    for (; top > highestKept; --top) Drop(stacks[top], *carrier);
  };

  dropAbove(third * 2);
  for (int wave = 0; wave < op.grassStackDropWave; ++wave) {
    co_await Seconds(op.grassStackDropInterval);
    dropAbove(top - third / op.grassStackDropWave);
  }
  co_await Seconds(op.grassStackDropInterval);
  dropAbove(-1);
}

// The shield

bool PlayerAttributeFx::IsShielded() {
  return SkillBuffManager::Instance()->IsUsing(ESkillBuffType::属性提升);
}

void PlayerAttributeFx::OnStart() {
  _effectOnRole = Copy(Res::Need<Template>(kShield), Object());
  _effectOnRole->SetActive(false);
}

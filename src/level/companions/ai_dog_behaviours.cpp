/*
 * Shows a working pet as a dog, limits when it may fetch, and runs the chase of a dog that has
 * been woken. AICom_DogAniBehaviour swaps the visible body in OnStart; after that, gait_ decides
 * in each frame whether the animation follows the role's walking or is left to an action.
 * AICom_DogCheckTilingFurniture steers Com_AI by adding and removing interrupt components,
 * depending on what the dog and the player hold and on the player's trigger events. AICom_SleepDog
 * sends its role after the player itself, in an endless routine.
 */
#include "level/companions/ai_dog_behaviours.h"

#include "characters/elbow_room.h"
#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/character_capsule.h"
#include "framework/tessel/alive_duration.h"
#include "framework/tessel/res.h"
#include "framework/tessel/src_on_obj_collider_event.h"
#include "level/challenges/game_task_handler.h"
#include "level/challenges/open_params_game_task.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_works.h"
#include "level/pause_game.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/roles/carrier.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"

namespace {

constexpr std::string_view kSplash = "Assets/Arts/宠物/狗/Fx_狗_浇水.prefab";
constexpr std::string_view kWetLook = "Assets/Arts/宠物/狗/Fx_狗_湿漉漉.prefab";
constexpr std::string_view kRun = "Dog_Run", kIdle = "Dog_idle";
constexpr float kFadeSeconds = 0.2f;
constexpr float kSplashSeconds = 2;
constexpr Color kMud{0.56f, 0.52f, 0.52f, 1};  // tints the coat's own colours, which black would hide
constexpr float kMaxGlowLost = 0.9f;
constexpr float kFetchSeconds = 3;
constexpr float kBarkDistance = 2.5f;

Src_PlayerControl& Player() { return *PlayManager::instance->player; }

bool PlayerHoldsAnything() {
  const BaseStepClass* step = PlayManager::instance->currentStepClass;
  const Carrier* hands = step ? step->HandTileListDic.Get(&Player()) : nullptr;
  return hands && hands->HeldCount() > 0;
}

bool IsDayWon() { return PlayManager::instance->Phase() >= DayPhase::Cheer; }

}  // namespace

AICom_DogAniBehaviour* AICom_DogAniBehaviour::SetNoHideBones(bool keep) {
  _noHideBones = keep;
  // Before OnStart there is no bones_ yet, so the stored flag is applied there instead. The call
  // therefore works in either order.
  if (bones_) bones_->SetActive(keep);
  return this;
}

// A pet is a worker with a hidden body, shown as a dog.
void AICom_DogAniBehaviour::OnStart() {
  _role = Get<Src_PlayerControl>();
  const std::vector<engine::Animator*> animators = Object()->GetAllInChildren<engine::Animator>(true);
  bones_ = animators.at(0)->Object();
  bones_->SetActive(_noHideBones);
  if (SceneObject* man = Object()->FindInChildren("Man2")) man->SetActive(false);
  _animator = animators.back();  // the dog's animator comes after the worker's and the tools'
  _animator->SetEnabled(true);
  _mat = Ref(_animator->GetInChildren<engine::SkinnedMeshRenderer>())->OwnMaterial();
  _originEmissionColor = _mat->GetColour("_EmissionColor", {0, 0, 0, 1});
}

void AICom_DogAniBehaviour::OnFrame() {
  // This has to come before FollowWalk, so that an action cut short by a pause or the end of the
  // day gives way to running or resting in the same frame.
  if (IsDayWon() || PauseGame::IsPaused()) DoAni_Common();
  if (IsDayWon()) SetWet(false);  // the dog must be upright and dry for the finale
  if (gait_ != Gait::Acting) FollowWalk();
  if (!_aiOutCom_Supply) _aiOutCom_Supply = Get<AIOutCom_Supply>();  // the step adds it later than the dog
  if (!_aiOutCom_Supply) return;
  if (darkens_) ShowMud(IsDayWon() ? 0 : Clamp01(1 - _aiOutCom_Supply->supplyPercent));
  if (Get<AIWorkCom_DogAddGrass>() && !IsDayWon()) SetWet(!_aiOutCom_Supply->isSupplyEmpty());
}

void AICom_DogAniBehaviour::FollowWalk() {
  const Gait gait = _role->isMoving() ? Gait::Running : Gait::Idle;
  // Play is called only on a change, because calling it in each frame would keep restarting the
  // animation. Undecided equals neither result, so the first frame after an action always starts
  // one.
  if (gait == gait_) return;
  gait_ = gait;
  _animator->Play(gait == Gait::Running ? kRun : kIdle);
}

void AICom_DogAniBehaviour::ShowMud(float dirt) {
  // With a supply of 0.25, dirt is 0.75 and glow is 1 - 0.9 * 0.75 = 0.325. The colour saved in
  // OnStart is scaled, not the current one, so the darkening doesn't add up over the frames and a
  // dirt of 0 restores the coat.
  const float glow = 1 - kMaxGlowLost * dirt;
  const Color full = _originEmissionColor;
  _mat->SetColour("_Color", Lerp({1, 1, 1, 1}, kMud, dirt));
  _mat->SetColour("_EmissionColor", {full.r * glow, full.g * glow, full.b * glow, full.a * glow});
}

void AICom_DogAniBehaviour::Act(std::string_view state) {
  if (IsDayWon()) return;
  StopCommonAnimator();
  _animator->CrossFade(state, kFadeSeconds);
}

void AICom_DogAniBehaviour::DoAni_AddGrass() {
  Act("Dog_addGrass");
  // The dog may be gone by the time the prefab is loaded, hence the test of the Ref. The day may
  // also have been won meanwhile, so ShowSplash tests that again.
  Res::loadAddressableRes(kSplash, [self = Ref(this)] {
    if (self) self->ShowSplash();
  });
}

void AICom_DogAniBehaviour::ShowSplash() {
  if (IsDayWon()) return;
  if (SceneObject* splash = Res::createObj(kSplash, Object())) {
    splash->Add<AliveDuration>()->setDuration(kSplashSeconds);
  }
}

void AICom_DogAniBehaviour::DoAni_Polish() {
  darkens_ = true;
  Act("Dog_polish");
}

void AICom_DogAniBehaviour::DoAni_SplashDirtyWater() { Act("Dog_addGrass"); }
void AICom_DogAniBehaviour::DoAni_Dig() { Act("Dog_Dig"); }

void AICom_DogAniBehaviour::DoAni_Common() {
  // OnFrame calls this in each frame of a pause, so only Acting is reset. Resetting Running or
  // Idle as well would restart their animation every time.
  if (gait_ == Gait::Acting) gait_ = Gait::Undecided;
}

void AICom_DogAniBehaviour::SetWet(bool isWet) {
  if (!isWet) {
    // The field is emptied along with the effect, so the next call with true creates a new one.
    // OnFrame can repeat either call without piling up effects.
    Destroy(std::exchange(_effect_wet, nullptr).Get());
  } else if (!_effect_wet) {
    _effect_wet = Res::createObj(kWetLook, Object());
  }
}

void AICom_DogCheckTilingFurniture::OnStart() {
  Player().Add<SrcOnObj_ColliderEvent>()->SetObj(Player().Object())->triggerEnterHandlers +=
      {this, &AICom_DogCheckTilingFurniture::OnTriggerEnter_Player};
  // The dog starts out barred from fetching, until the player enters one of the triggers accepted
  // in OnTriggerEnter_Player.
  Add<AIInterruptCom_Hand>();
}

void AICom_DogCheckTilingFurniture::OnFrame() {
  const AIOutCom_Hand* mouth = Get<AIOutCom_Hand>();
  if (!mouth) return;
  const bool holdsAnything = mouth->handObjCount > 0;
  // The interrupt turns off following, which frees the dog to lay its piece. It is removed again
  // once the dog's mouth is empty or the player picks something up.
  if (holdsAnything && !PlayerHoldsAnything()) {
    Object()->GetOrAdd<AIInterruptCom_Follow>();
  } else {
    Destroy(Get<AIInterruptCom_Follow>());
  }

  if (goGetTime <= 0) return;
  goGetTime += Time::FrameSeconds();
  // The permission ends when the dog has a piece or after 3 seconds, whichever comes first.
  // Setting goGetTime back to 0 makes sure that the interrupt is added once and not in each later
  // frame.
  if (holdsAnything || goGetTime > kFetchSeconds) {
    goGetTime = 0;
    Add<AIInterruptCom_Hand>();
  }
}

void AICom_DogCheckTilingFurniture::OnTriggerEnter_Player(Collider* entered, SceneObject*) {
  const std::string& name = entered->Object()->name;
  Log("OnTriggerEnter_Player:", name);
  if (name != garden::kAreaTrigger && name != "GetTileTrigger") return;
  Destroy(Get<AIInterruptCom_Hand>());
  // Entering again while the time is still running starts the 3 seconds afresh.
  goGetTime = Time::FrameSeconds();  // not 0, because 0 means that the dog mustn't fetch
}

void AICom_SleepDog::OnStart() {
  _animator = GetInChildren<engine::Animator>();
  _role = Get<Src_PlayerControl>();
  // Chase uses the AIController that GetUp sets, so GetUp has to come first.
  GetUp();
  StartRoutine(Chase());
}

void AICom_SleepDog::OnPhysicsStep() { _role->SelfFixedUpdate(); }

void AICom_SleepDog::GetUp() {
  _role->AIController = Object()->GetOrAdd<StaffAIBase>();
  _role->AIController->SetOpenAI(true);
  _role->MoveCtr()->Controller()->SetEnabled(true);
  _role->MoveCtr()->SetEnabled(true);
  Object()->GetOrAdd<ElbowRoom>()->SetEnabled(true);
}

Routine AICom_SleepDog::Chase() {
  const OpenParams_GameTask& tuning = *GameTaskHandler::op_gameTask();
  const float barkSeconds = tuning.sleepDogBarkDuration, idleSeconds = tuning.sleepDogAfterBarkIdleDuration;
  // The height is left out, so the distance is measured along the ground and the dog stays level
  // when it turns to the player.
  const auto toPlayer = [this] { return Flat(Player().Object()->Position() - Object()->Position()); };
  for (;;) {
    _role->AIController->StartMove();
    _animator->CrossFade(kRun, kFadeSeconds);
    // A pause ends this loop and also the barking below, so the dog drops through to its idle pose
    // and waits there until the game goes on.
    while (Length(toPlayer()) > kBarkDistance && !PauseGame::IsPaused()) {
      _role->AIController->GoToTargetPosition(Player().Object()->Position());
      co_await NextFrame();
    }

    _role->AIController->StopMove();
    _animator->CrossFade("Dog_bark", kFadeSeconds);
    // The barking runs its full time even if the player moves away. The distance is not looked at
    // again until the next round.
    for (float left = barkSeconds; left > 0 && !PauseGame::IsPaused(); left -= Time::FrameSeconds()) {
      Object()->LookAt(Object()->Position() + toPlayer());
      co_await NextFrame();
    }

    _animator->CrossFade(kIdle, kFadeSeconds);
    co_await Seconds(idleSeconds);
    co_await Until([] { return !PauseGame::IsPaused(); });
  }
}

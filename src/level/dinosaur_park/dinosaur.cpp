/*
 * Fills the park with one dinosaur per marker and runs their behaviour. The handler copies a shell
 * for each marker, and the shell's component then adds the model, the colliders and the AI. The AI
 * works in two layers: a chain of routines picks the pose and the target, while the frame update
 * steers there and round other bodies. A hit stuns the player and may replace the running chain
 * with a prance. Both layers read one flag, which the handler sets from the pause state.
 */
#include "level/dinosaur_park/dinosaur.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/project.h"
#include "framework/tessel/res.h"
#include "level/dinosaur_park/player_hit.h"
#include "level/layer_manager.h"
#include "level/main_game_scene.h"
#include "level/pause_game.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"
#include "state/feed_back_manager.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kLabel[] = "dinosaur";
constexpr char kShell[] = "Assets/Game/Role/恐龙.prefab";
constexpr char kModels[] = "Assets/Arts/恐龙园/";
constexpr float kSolidShare = 0.5f;  // the solid box's size, relative to the trigger that hits the player
constexpr float kPlainPranceSeconds = 1;
constexpr float kClearance = 1.1f;  // between two bodies: room for their heads and tails
constexpr int kWaysRound = 96;
constexpr float kLookAhead = 1.5f;

Ref<Src_PlayerControl> Player() { return PlayManager::instance->player; }
Vec3 HalfGround() { return MainGameScene::instance->houseGeneractor->levelConfig->groundSize / 2.f; }

// Takes the length of the first clip with "Prancing" in its name, so that the wait in Prance fits
// the model, or one second if there is none.
float PranceSeconds(const engine::Animator& animator) {
  for (const engine::AnimatorController::Clip& clip : animator.Controller()->Clips()) {
    if (clip.name.find("Prancing") != std::string::npos) return clip.length;
  }
  return kPlainPranceSeconds;
}

}  // namespace

// The herd

void DinosaurHandle::OnStart() {
  // If the special level can't be entered, the container stays null and the next check removes
  // this component before anything is loaded.
  if (SpecLevelHandle::s_canEnter)
    _dinasaurContainerTs = PlayManager::instance->gardenLogic->dinasaurContainerTs;
  if (!_dinasaurContainerTs || _dinasaurContainerTs->ChildCount() == 0) return Destroy(this);
  // The callback may come after this component has been destroyed, hence the check of `self`.
  Res::loadAddressableRes(kLabel, [self = Ref(this)] {
    if (self) self->CreateDinosaur();
  });
}

void DinosaurHandle::CreateDinosaur() {
  _template_dinosaur = Res::Need<Template>(kShell);
  Log("_prefab_dinosaur:", _template_dinosaur->Root()->name);
  for (const SceneObject* marker : _dinasaurContainerTs->Children()) {
    const Ref<SceneObject> shell =
        Copy(_template_dinosaur, LayerManager::Instance()->SceneLayer, marker->Position());
    // The kind is the marker's name up to the first space: "Rex (2)" gives "Rex". A name without a
    // space is taken whole.
    list_dinosaurObj.push_back(
        shell->Need<Dinosaur>()->SetTemplateName(marker->name.substr(0, marker->name.find(' '))));
    shell->NeedInChildren<StaffMoveController>()->ForceSettingPosition(marker->Position());
  }
}

// Runs every frame, so the pause state replaces whatever was set from elsewhere.
void DinosaurHandle::OnFrame() { SetDinosaurControll(!PauseGame::IsPaused()); }

void DinosaurHandle::SetDinosaurControll(bool enabled) {
  for (const Ref<Dinosaur>& dinosaur : list_dinosaurObj) {
    if (dinosaur && dinosaur->aiCom) dinosaur->aiCom->SetControll(enabled);
  }
}

// A dinosaur

void Dinosaur::Describe(Type<Dinosaur>& type) { type.Fields<&Dinosaur::_navObstacle>(); }
DESCRIBED(Dinosaur);

Dinosaur* Dinosaur::SetTemplateName(std::string name) {
  _templateName = std::move(name);
  return this;
}

// Needs the kind to be set beforehand, because it is part of the model's path. The AI comes last,
// since its own start looks for the collision child that the model brings along.
void Dinosaur::OnStart() {
  const Ref<SceneObject> model = Copy(Res::Need<Template>(Concat(kModels, _templateName, ".prefab")),
                                      Object()->NeedChild("恐龙美术节点"));
  const Ref<SceneObject> body = model->NeedInChildren("恐龙碰撞");
  body->SetLayer(engine::LayerNumber("OnlyInteractedPlayer"));
  body->Need<Collider>()->SetTrigger(true);
  // The model's own collider becomes a trigger, which stops nobody, so a second, smaller box is
  // added to be solid.
  engine::BoxCollider& solid = *body->Add<engine::BoxCollider>();
  solid.SetSize(solid.Size() * kSolidShare);

  engine::RigidBody& rigid = *Add<engine::RigidBody>();
  rigid.SetUseGravity(false);
  rigid.SetKinematic(true);
  aiCom = Add<DinosaurAI>()->SetTemplateName(_templateName);
}

// A dinosaur's behaviour

DinosaurAI* DinosaurAI::SetTemplateName(std::string name) {
  _templateName = std::move(name);
  return this;
}

DinosaurAI* DinosaurAI::SetControll(bool enabled) {
  _canBehaviour = enabled;
  return this;
}

void DinosaurAI::OnStart() {
  _effect_chase = Object()->NeedInChildren("Fx_恐龙生气");
  _animator = Object()->NeedInChildren<engine::Animator>();
  // Half the collision body's length: a z scale of 4 gives a reach of 2.
  reach_ = Object()->NeedInChildren("恐龙碰撞")->LocalScale().z / 2;
  _aiBase = Add<StaffAIBase>();
  _aiBase->SetOpenAI(true);
  mover_ = Need<StaffMoveController>();
  mover_->Controller()->SetEnabled(true);
  mover_->SetEnabled(true);
  StartRoutine(Wake());
}

// The detour comes after the steering, so that its direction is the last one the mover gets. The
// chase cooldown stands still while the dinosaur is held.
void DinosaurAI::OnFrame() {
  if (!_canBehaviour) return;
  _aiBase->Steer(mover_);
  GoRoundOthers();
  _chaseIntervalLeftTime = std::max(_chaseIntervalLeftTime - Time::FrameSeconds(), 0.f);
}

// Tests a straight path of `distance` along the unit vector `direction`. It takes the path's point
// nearest to the other body and compares the gap with both reaches plus the clearance: reaches of
// 2 and 1 need 4.1. Bodies behind the start don't count, so a dinosaur can walk away from one it
// is already too close to. With a zero direction and distance this is a plain test of the spot
// `from`.
bool DinosaurAI::MeetsOther(Vec3 from, Vec3 direction, float distance) const {
  const auto isInTheWay = [&](const SceneObject& other, float reach) {
    const Vec3 to = Flat(other.Position() - from);
    const float ahead = std::min(glm::dot(to, direction), distance);
    return ahead >= 0 && Length(to - direction * ahead) < reach_ + reach + kClearance;
  };
  // A player who hasn't begun or lies stunned is an obstacle to walk round. Once he plays he is
  // left out here, or no dinosaur could ever run into him.
  const bool isPlaying = Player()->beginWork && !Player()->Get<FightCom_Stun>();
  if (!isPlaying && isInTheWay(*Player()->Object(), 0)) return true;
  const auto& herd = PlayManager::instance->currentStepClass->Need<DinosaurHandle>()->list_dinosaurObj;
  return std::ranges::any_of(herd, [&](const Ref<Dinosaur>& other) {
    return other->aiCom && other->aiCom != this && other->Object()->IsActive() &&
           isInTheWay(*other->Object(), other->aiCom->reach_);
  });
}

// Takes the free direction closest to the wanted one, preferring the side it has already turned to.
void DinosaurAI::GoRoundOthers() {
  const Vec3 wanted = Normalise(_aiBase->Direction());
  // Looks no further than the steering vector is long: a length of 0.4 gives 0.4, a length of 5
  // gives 1.5.
  const float look = std::min(kLookAhead, Length(_aiBase->Direction()));
  const auto isFree = [&](Vec3 direction) { return !MeetsOther(Object()->Position(), direction, look); };
  if (wanted == kZero || isFree(wanted)) return;

  // Turns back if no direction is free.
  Vec3 best = -wanted;
  float bestFit = -INFINITY;
  // Tries steps of 360 / 96 = 3.75 degrees. Turn 0 is the wanted direction, which has just been
  // found blocked.
  for (int turn = 1; turn < kWaysRound; ++turn) {
    const Vec3 direction = Euler(0, 360.f * turn / kWaysRound, 0) * wanted;
    // Adding the facing breaks the tie between left and right. If it faces 30 degrees to the right
    // of the wanted way, 15 degrees right scores about 1.93 and 15 degrees left about 1.67.
    // Without this it could waver between the two sides.
    const float fit = glm::dot(direction, wanted + Object()->Forward());
    // The cheap comparison comes first, so that the herd is searched only for a direction that
    // would win.
    if (fit <= bestFit || !isFree(direction)) continue;
    best = direction;
    bestFit = fit;
  }
  mover_->SetDirection(best, 1);
}

// The ground is centred on the origin and its edge counts as inside: a width of 40 allows x from
// -20 to 20.
bool DinosaurAI::IsPlayerInGound() {
  const Vec3 at = Player()->Object()->Position(), half = HalfGround();
  return std::abs(at.x) <= half.x && std::abs(at.z) <= half.z;
}

// The cooldown is checked only here, so it prevents a new chase but doesn't end a running one.
bool DinosaurAI::SpotsPlayer() const {
  return Player()->beginWork && _propertyData.isOpenChase && _chaseIntervalLeftTime <= 0 &&
         IsPlayerInGound() &&
         Length(Flat(Player()->Object()->Position() - Object()->Position())) < _propertyData.chaseRadius;
}

// For a standing pose the target becomes its own position, which ends the walk. For kWalk the
// caller has to set the target.
void DinosaurAI::Show(Pose pose) {
  _animator->SetSpeed(pose == kWalk ? _propertyData.moveAniSpd : 1);
  _animator->SetTrigger("Reset");
  _animator->SetInt("State", pose);
  if (pose != kWalk) _aiBase->GoToTargetPosition(Object()->Position());
}

// Waits for the tuning that SpecLevelBehaviour loads, then copies the row of its kind. Without a
// matching row the zeros stay, so it neither walks nor chases.
Routine DinosaurAI::Wake() {
  co_await Until([] { return *SpecLevelHandle::op != nullptr; });
  const auto& kinds = OpenParams_SpecLevel::Loaded().list_dinosaurPropertyData;
  if (const auto row = std::ranges::find(kinds, _templateName, &DinosaurPropertyData::name);
      row != kinds.end())
    _propertyData = *row;
  mover_->SetMoveSpeed(_propertyData.moveSpd);
  co_await Roam();
}

// A walk that ended because the player left the park is followed by another walk, without prance
// or rest. The exchange also clears the flag, which would otherwise end the next chase at once.
// Prance waits even for a kind without tuning, whose rest and walk take no time, so the loop still
// gives way to the frame.
Routine DinosaurAI::Roam() {
  for (;;) {
    co_await Idle();
    do {
      co_await Walk();
    } while (std::exchange(lostPlayer_, false));
    co_await Prance();
  }
}

Routine DinosaurAI::Idle() {
  Show(kIdle);
  for (float left = _propertyData.idleSec; left > 0;) {
    co_await NextFrame();
    // Only frames in which it may act count, so a pause doesn't shorten the rest. Walk and Chase
    // count in the same way.
    if (_canBehaviour) left -= Time::FrameSeconds();
  }
}

// Ends when the time is up, when it has stopped moving, when its destination is occupied, or after
// a chase.
Routine DinosaurAI::Walk() {
  while (!_canBehaviour) co_await NextFrame();
  hasPranced_ = false;
  Show(kWalk);
  const Vec3 half = HalfGround();
  const Vec3 destination{Random::Range(-half.x, half.x), 0, Random::Range(-half.z, half.z)};
  for (float left = _propertyData.runSec; left > 0;) {
    co_await NextFrame();
    if (!_canBehaviour) continue;
    left -= Time::FrameSeconds();
    // Show(kWalk) sets no target, and after a rest the old one is still the dinosaur's own
    // position. It has to be replaced before IsMoving is asked.
    _aiBase->GoToTargetPosition(destination);
    if (!_aiBase->IsMoving()) co_return;
    // With a reach of 2, near means closer than 2 + 1.1 + 1.5 = 4.6.
    const bool isNear = Distance(Object()->Position(), destination) < reach_ + kClearance + kLookAhead;
    if (isNear && MeetsOther(destination, kZero, 0)) co_return;  // or it would circle the occupied spot
    if (SpotsPlayer()) {
      co_await Chase();
      co_return;
    }
  }
}

// Follows the player's current position until the time is up or he leaves the ground. Hitting him
// doesn't end the chase unless Impact starts a prance.
Routine DinosaurAI::Chase() {
  _effect_chase->SetActive(true);
  _effect_chase->NeedInChildren<engine::ParticleEmitter>()->Play();
  Show(kWalk);
  for (float left = _propertyData.chaseDuration; left > 0 && !lostPlayer_;) {
    co_await NextFrame();
    if (!_canBehaviour) continue;
    left -= Time::FrameSeconds();
    _aiBase->GoToTargetPosition(Player()->Object()->Position());
    lostPlayer_ = !IsPlayerInGound();
  }
  _effect_chase->SetActive(false);
}

Routine DinosaurAI::Prance() {
  // Set before the first wait, so that another hit during the prance can't restart it.
  hasPranced_ = true;
  while (!_canBehaviour) co_await NextFrame();
  // Impact may have stopped Chase halfway, before it could hide the effect itself.
  _effect_chase->SetActive(false);
  Show(kPrance);
  co_await Seconds(PranceSeconds(*_animator));
}

// Takes the place of the chain that Impact has stopped, so it has to lead back into Roam, or the
// dinosaur would stand still for good.
Routine DinosaurAI::Gloat() {
  co_await Prance();
  co_await Roam();
}

// Ignores the player's triggers, which are only the reach of the tools. The player is safe before the first
// move, because being knocked down would count as that move and start the clock.
void DinosaurAI::OnTriggerEnter(Collider* other) {
  Log("other", other->Object()->name);
  const auto* role = other->GetInParents<Src_BaseRoleControl>();
  if (!role || !role->IsLevelPlayer() || other->IsTrigger() || !_aiBase || !Player()->beginWork) return;
  if (!PlayerAttributeFx::IsShielded() && !role->Get<FightCom_Stun>() && !PlayManager::instance->IsWorkOver())
    Impact();
}

void DinosaurAI::Impact() {
  _chaseIntervalLeftTime = OpenParams_SpecLevel::Loaded().chaseInterval;
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(
      NewConfig::data_GamePlayAudios().特殊任务_恐龙_撞击);
  const Ref<Src_PlayerControl> player = Player();
  // The stun's start already uses the role, so the setters are chained right after Add. While the
  // stun exists, OnTriggerEnter lets no further hit through.
  player->Add<FightCom_Stun>()
      ->SetRole(player)
      ->SetEnemyPos(Object()->Position())
      ->SetStunDuration(_propertyData.stunDuration);
  player->Add<SpecLevelImpact>();
  // Prances only once between two walks, or it would never leave a player who keeps running into it.
  if (!_propertyData.isOpen_idleAfterImpact || hasPranced_) return;
  // Can't cut off Wake while it waits for the tuning, because until then isOpen_idleAfterImpact is
  // false and the method has returned above.
  StopAllRoutines();
  StartRoutine(Gloat());
}

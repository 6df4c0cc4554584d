#include "level/stage/finale.h"

#include "characters/elbow_room.h"
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/character_capsule.h"
#include "engine/routines/tween.h"
#include "engine/scene/drawn_place.h"
#include "engine/scene/scenes.h"
#include "level/challenges/game_task_sleep_man.h"
#include "level/dinosaur_park/dinosaur.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/stage/stage_plan.h"
#include "level/stage/work_props.h"

using engine::Tween;

namespace {

// The confetti flies up and falls behind the people, so that it never covers a face.
constexpr float kConfettiBehind = 1.3f, kConfettiLean = 28;

constexpr float kHeight = 0.12f, kMinHeight = 0.35f;  // a leap's height: fraction of its length, minimum
constexpr float kSecondsAloft = 0.9f;                 // in a leap 1 m high
// A dog that comes from behind the people first lands kBehindThem behind them, and kWider times as far to the
// side as its place between two of them. Then it runs to that place.
constexpr float kBehindThem = 0.8f, kWider = 1.35f, kOutSeconds = 0.35f;
constexpr float kCameraLowersSeconds = 0.7f, kIdleFadeSeconds = 0.15f;

constexpr Vec3 kToCamera{0, 180, 0};

void ClearStage() {
  for (SceneObject* thing : WorkProps()) Dismiss(thing);
  // Litter for the next day's work disappears later, when the camera has moved down almost all the way.
  if (const SceneObject* litter = engine::FindInScene("tomorrow's litter")) {
    for (SceneObject* piece : litter->Children()) Dismiss(piece, kCameraLowersSeconds);
  }
  // Dinosaurs and an awake dog would run around among the people.
  for (const auto* dinosaur : LayerManager::Instance()->SceneLayer->GetAllInChildren<Dinosaur>())
    Dismiss(dinosaur->Object());
  for (const auto* dog : LayerManager::Instance()->SceneLayer->GetAllInChildren<GameTaskObjCom_SleepMan>()) {
    if (dog->wakePercent >= GameTaskObjCom_SleepMan::kAwakePercent) Dismiss(dog->Object());
  }
}

Tween Leap(SceneObject* figure, Vec3 place) {
  figure->SetPosition(engine::DrawnPosition(figure));
  if (auto* room = figure->Get<ElbowRoom>()) room->SetEnabled(false);  // everybody has a fixed place here
  const float height = std::max(kMinHeight, kHeight * Distance(place, figure->Position()));
  const float seconds = kSecondsAloft * std::sqrt(height);
  Tween::Rotate(figure, kToCamera, seconds / 2);
  return Tween::Jump(figure, place, height, seconds);
}

}  // namespace

Finale::~Finale() = default;

void Finale::Begin(Src_PlayerControl* hero, SceneObject* client, FinaleMood mood) {
  const StagePlan::Result& plan = StagePlan::Current().result;
  const Vec3 middle = StagePlan::At({});
  const bool hasWon = mood == FinaleMood::Cheers, isAlone = hero->listEmployee.empty();
  ClearStage();

  if (client) {
    engine::KillTweens(client);  // the owner may still be walking back from the greeting
    client->NeedInChildren<engine::Animator>()->CrossFade(hasWon ? "applaud" : "animat_idle",
                                                          kIdleFadeSeconds);
    Leap(client, StagePlan::At(plan.owner));
  }
  size_t companions = 0, dogs = 0;
  for (const Ref<Src_PlayerControl> role : hero->listPlayerAndEmployee) {
    role->SetHold(ControlHolder::Stage, true);
    role->MoveCtr()->Controller()->SetEnabled(false);
    for (SceneObject* tool : HeldTools(*role)) Dismiss(tool);
    for (engine::ParticleEmitter* spray : role->Object()->GetAllInChildren<engine::ParticleEmitter>())
      spray->Stop();
    const bool isDog = role->relationship == ERelationship::Dog;
    if (mood == FinaleMood::Sad && !isDog) faces_.push_back(role->MakeFace("sad"));
    const std::vector<Vec2>& places = isDog ? plan.dogs : plan.companions;
    size_t& taken = isDog ? dogs : companions;
    if (role == hero) {
      Leap(role->Object(), middle);
    } else if (taken < places.size()) {
      SceneObject* body = role->Object();
      const Vec3 place = StagePlan::At(places[taken]);
      ++taken;
      if (isDog && body->Position().z > middle.z) {
        const Vec3 behind{middle.x + (place.x - middle.x) * kWider, place.y, middle.z + kBehindThem};
        Leap(body, behind).OnComplete([=] { Tween::Move(body, place, kOutSeconds); });
      } else {
        Leap(body, place);
      }
    }
  }
  PlayManager::instance->cameraNode->ShowStageVcam(
      plan, isAlone ? (middle + StagePlan::At(plan.owner)) / 2.f : middle, isAlone, /*needTransition=*/true);
  if (hasWon) ThrowConfetti(*hero->Object()->NeedChild("confetti"), middle);
}

void Finale::ThrowConfetti(SceneObject& confetti, Vec3 hero) const {
  confetti.SetParent(Object());
  confetti.SetPosition(hero + kForward * kConfettiBehind);
  confetti.SetRotation(Euler(kConfettiLean, 0, 0));
  confetti.SetActive(true);
}

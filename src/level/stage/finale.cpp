#include "level/stage/finale.h"

#include "characters/elbow_room.h"
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/graphics/renderer.h"
#include "engine/navigation/navigation.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/physics.h"
#include "engine/routines/tween.h"
#include "level/challenges/game_task_sleep_man.h"
#include "level/dinosaur_park/dinosaur.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/stage/stage_plan.h"
#include "level/stage/work_props.h"
#include "level/stage/work_wave.h"
#include "level/work/base_step_class.h"

using engine::Tween;

namespace {

constexpr float kRoomToCheer = 0.4f, kRoomToHop = 0.25f;  // on each side, among things
constexpr float kKneeHeight = 0.3f, kHeadHeight = 1.7f;
constexpr float kSearchStep = 0.5f, kLongestHop = 14;
constexpr int kSearchWays = 12;
constexpr float kOffTheGround = 0.4f;  // from the nearest place where one can walk
// As much as a hop of that length.
constexpr float kCostOfCrowding = 4, kCostOfHiding = 1.5f, kCostOfCrown = 1.5f, kCostOfLostWork = 18;

constexpr float kFace = 1.15f, kBody = 0.5f, kFeet = 0.05f;  // above the ground
constexpr float kHalfBody = 0.25f;
constexpr float kOpenBefore = 0.7f;  // ground that is to be seen
constexpr float kBeforeThem = 1.5f;
constexpr float kHalfPicture = 2.2f, kWidens = 0.17f;  // its width on a phone, and that for each step behind

// It flies up behind them and falls there, so that nothing crosses a face.
constexpr float kConfettiBehind = 1.3f, kConfettiLean = 28;

constexpr float kFlat = 0.02f, kFlatToStandOn = 0.1f;
constexpr float kHopHeight = 0.35f, kHopSeconds = 0.55f;
constexpr float kLeapFrom = 2, kLeapHeight = 0.2f;  // of its length
constexpr int kHopsFromAfar = 3;

constexpr float kMostYawDegrees = 12;  // any more, and the camera would stand in the trees
constexpr float kOutOfPicture = 4;
constexpr float kCloseUpSeconds = 0.45f, kLensLowersSeconds = 0.7f;
constexpr float kClientSpeed = 3;  // that of her legs
constexpr float kIdleFadeSeconds = 0.15f;

bool IsInTheWay(const Collider* collider) {
  const bool isFlat = collider->WorldBounds().Size().y < kFlatToStandOn;  // a tile that is still to land
  return !isFlat && !collider->IsTrigger() && collider->IsConvex() && !collider->Body() &&
         !collider->GetInParents<Src_BaseRoleControl>();
}

}  // namespace

Finale::~Finale() = default;

void Finale::Begin(Src_PlayerControl* hero, SceneObject* client, FinaleMood mood) {
  const StagePlan::Result& plan = StagePlan::Current().result;
  const Vec3 from = hero->Object()->Position();
  const Vec3 house = PlayManager::instance->gardenLogic->HouseFront(), toHouse = house - from;
  const float yaw =
      house == kZero ? 0 : glm::degrees(std::atan2(toHouse.x, std::max(toHouse.z, 1.f)));  // a park has none
  view_ = Euler(0, std::clamp(yaw, -kMostYawDegrees, kMostYawDegrees), 0);
  isAlone_ = hero->listEmployee.empty();

  ClearStage(*hero);
  const bool hasWon = mood == FinaleMood::Cheers;
  const std::vector<SceneObject*> outlook = hasWon ? PrepareOutlook() : std::vector<SceneObject*>();
  sight_.Note(from, [&](const SceneObject* part) {
    return part->GetInParents<Src_BaseRoleControl>() || (client && part->IsWithin(client)) || IsLeaving(part);
  });
  NoteFamily(plan);
  NoteWork();
  const Vec3 place = HerosPlace(from);
  taken_.push_back(place);
  const Vec3 clientsPlace = client ? PlaceNear(place, plan.owner, client->Position()) : place;
  if (client) StartRoutine(BringClient(client, place, clientsPlace, hasWon));
  for (const Ref<Src_PlayerControl> role : hero->listPlayerAndEmployee) {
    const bool isDog = role->relationship == ERelationship::Dog;
    role->SetHold(ControlHolder::Stage, true);
    role->MoveCtr()->Controller()->SetEnabled(false);
    if (mood == FinaleMood::Sad && !isDog) faces_.push_back(role->MakeFace("sad"));
    if (role == hero) {
      Leap(role->Object(), place);
    } else {
      Hop(role->Object(), PlaceNear(place, isDog ? plan.dogs : plan.companion, role->Object()->Position()));
    }
  }
  const Vec3 middle = isAlone_ ? (place + clientsPlace) / 2.f : place;
  PlayManager::instance->cameraNode->ShowStageVcam(plan, middle, view_, isAlone_, true);
  ClearView(plan.Aim(middle, view_, isAlone_).position);
  for (SceneObject* piece : outlook) {
    IsLeaving(piece) ? piece->SetActive(false)
                     : WorkWave::Over(*PlayManager::instance->currentStepClass).Bring(piece);
  }
  if (hasWon) ThrowConfetti(*hero->Object()->NeedChild("confetti"), place);
  leaving_.clear();
  seen_.clear();
  work_.clear();
  sight_ = {};
}

// What they worked with

void Finale::ClearStage(const Src_PlayerControl& hero) {
  for (SceneObject* thing : WorkProps()) Leave(thing);
  for (const Ref<Src_PlayerControl>& role : hero.listPlayerAndEmployee) {
    for (SceneObject* tool : HeldTools(*role)) Leave(tool);
    for (engine::ParticleEmitter* spray : role->Object()->GetAllInChildren<engine::ParticleEmitter>())
      spray->Stop();
  }
  if (const SceneObject* flowers = LayerManager::Instance()->SceneLayer->FindChild(garden::kFlowerBeds)) {
    for (SceneObject* bed : flowers->Children()) Leave(bed);
  }
  for (const auto* dog : LayerManager::Instance()->SceneLayer->GetAllInChildren<GameTaskObjCom_SleepMan>()) {
    if (dog->wakePercent >= GameTaskObjCom_SleepMan::kAwakePercent) Leave(dog->Object());  // it would bark on
  }
  if (const auto* herd = Get<DinosaurHandle>()) {
    for (const Ref<Dinosaur>& dinosaur : herd->list_dinosaurObj) Leave(dinosaur->Object());
  }
}

void Finale::Leave(SceneObject* thing, float delay) {
  if (std::ranges::count(leaving_, thing) > 0) return;
  leaving_.push_back(thing);
  Dismiss(thing, delay);
}

void Finale::ThrowConfetti(SceneObject& confetti, Vec3 hero) const {
  confetti.SetParent(Object());
  confetti.SetPosition(hero + view_ * kForward * kConfettiBehind);
  confetti.SetRotation(view_ * Euler(kConfettiLean, 0, 0));
  confetti.SetActive(true);
}

// Tomorrow's litter stays out of the picture: it goes when the lens is almost down, and sees little of it.
// What today's work makes room for comes already. This gives it: where it would stand before somebody, it
// stays away too.
std::vector<SceneObject*> Finale::PrepareOutlook() {
  const PlayManager& level = *PlayManager::instance;
  WorkWave& wave = WorkWave::Over(*level.currentStepClass);
  const SceneObject& plot = *level.gardenLogic->GardenContainerTs()->NeedChild(garden::kDecorativeHouse);
  if (const SceneObject* litter = plot.FindInChildren(Concat(garden::kBefore, EnumGameStepType::吸垃圾))) {
    for (const engine::Renderer* part : litter->GetAllInChildren<engine::Renderer>()) {
      if (part->WorldBounds().Size().y > kFlat) Leave(part->Object(), kLensLowersSeconds);
    }
  }
  leaving_.insert(leaving_.end(), wave.Taken().begin(), wave.Taken().end());
  std::vector<SceneObject*> coming = wave.Expected();
  if (SceneObject* outlook = plot.FindInChildren(Concat(garden::kAfter, level.currentStepType))) {
    outlook->SetActive(true);
    for (const engine::Renderer* part : outlook->GetAllInChildren<engine::Renderer>())
      coming.push_back(part->Object());
  }
  return coming;
}

// Finding room

bool Finale::IsLeaving(const SceneObject* part) const {
  return std::ranges::any_of(leaving_, [&](const SceneObject* thing) { return part->IsWithin(thing); });
}

// Where most of them will stand, if there is room.
void Finale::NoteFamily(const StagePlan::Result& plan) {
  const auto add = [&](const std::vector<Vec2>& places, size_t count, std::initializer_list<float> heights) {
    for (size_t i = 0; i < std::min(count, places.size()); ++i) {
      for (const float height : heights) seen_.push_back({places[i].x, height, places[i].y});
    }
  };
  add({{0, 0}}, 1, {kFace, kFeet});
  add(plan.owner, 1, {kFace, kFeet});
  if (!isAlone_) add(plan.companion, 1, {kFace, kFeet});
  if (!isAlone_) add(plan.dogs, 3, {kFeet});
}

// What stands there now, such as furniture.
void Finale::NoteWork() {
  const SceneObject* today = PlayManager::instance->gardenLogic->currStepTs;
  if (!today) return;
  for (const engine::Renderer* part : today->GetAllInChildren<engine::Renderer>()) {
    const Bounds box = part->WorldBounds();
    if (box.max.y > kKneeHeight && !IsLeaving(part->Object())) work_.push_back(box.Centre());
  }
}

// It belongs behind them: what stands before them would have to go.
float Finale::ShareOfWorkBehind(Vec3 middle, Vec3 lens) const {
  const float toLens = Length(Flat(lens - middle));
  int behind = 0, before = 0;
  for (const Vec3 piece : work_) {
    const Vec3 offset = glm::inverse(view_) * (piece - middle);
    if (offset.z < -toLens || std::abs(offset.x) > kHalfPicture + kWidens * offset.z) continue;
    ++(offset.z > 0 ? behind : before);
  }
  return ShareOf(behind, behind + before);
}

float Finale::CostOfView(Vec3 hero, float most) const {
  const StagePlan::Result& plan = StagePlan::Current().result;
  const Vec3 middle = isAlone_ && !plan.owner.empty() ? (hero + Beside(hero, plan.owner[0])) / 2.f : hero;
  const Vec3 lens = plan.Aim(middle, view_, isAlone_).position;
  float cost = work_.empty() ? 0 : kCostOfLostWork * (1 - ShareOfWorkBehind(middle, lens));
  for (const Vec3 offset : seen_) {
    if (cost >= most) return cost;
    const Vec3 place = hero + view_ * offset;
    if (sight_.IsHidden(place, lens)) cost += kCostOfHiding;
    if (offset.y == kFace && sight_.IsCrowned(place + kUp * (kHeadHeight - kFace), lens))
      cost += kCostOfCrown;
  }
  // A wall or fence that runs towards the lens cuts the picture in two.
  for (const float before : {0.f, kBeforeThem}) {
    const Vec3 waist = middle + view_ * Vec3(0, kBody, -before);
    for (const float side : {-kHalfPicture, kHalfPicture}) {
      if (sight_.IsHidden(waist + view_ * kRight * side, waist)) cost += kCostOfHiding;
    }
  }
  return cost;
}

void Finale::ClearView(Vec3 lens) {
  for (const Vec3 somebody : taken_) {
    for (const float side : {-kHalfBody, 0.f, kHalfBody}) {
      for (const Vec3 part : {Vec3(side, kFace, 0), Vec3(side, kBody, 0), Vec3(side, 0, -kOpenBefore)}) {
        for (SceneObject* thing : sight_.ThingsBefore(somebody + view_ * part, lens)) Leave(thing);
      }
    }
  }
}

bool Finale::IsFree(Vec3 place) {
  const auto covers = [&](Vec3 somebody) { return Length(Flat(somebody - place)) < 0.65f; };
  const std::optional<Vec3> ground = engine::Navigation::NearestPoint(place);
  return (!ground || Length(Flat(*ground - place)) < kOffTheGround) && std::ranges::none_of(taken_, covers) &&
         IsWayFree(place, place);
}

bool Finale::IsFreeBeside(Vec3 hero, Vec2 offset) {
  const Vec3 place = Beside(hero, offset);
  return IsFree(place) && IsWayFree(hero, place);
}

bool Finale::IsWayFree(Vec3 from, Vec3 to, const SceneObject* leapsOver) {
  const Vec3 way = Flat(to - from);
  const bool isSpot = way == kZero;
  const float side = isSpot ? kRoomToCheer : kRoomToHop;
  const Vec3 half{side, (kHeadHeight - kKneeHeight) / 2, isSpot ? side : Length(way) / 2};
  engine::Physics::OverlapBox((from + to) / 2.f + kUp * (kKneeHeight + half.y), half,
                              isSpot ? view_ : LookRotation(way), found_);
  return std::ranges::none_of(found_, [&](const Collider* collider) {
    return IsInTheWay(collider) && !IsLeaving(collider->Object()) &&
           !(leapsOver && collider->Object()->IsWithin(leapsOver));
  });
}

Vec3 Finale::HerosPlace(Vec3 from) {
  const StagePlan::Result& plan = StagePlan::Current().result;
  const auto hasRoomFor = [&](Vec3 place, const std::vector<Vec2>& offsets) {
    return offsets.empty() || IsFreeBeside(place, offsets[0]);
  };

  const SceneObject* work = PlayManager::instance->gardenLogic->currStepTs;
  Vec3 best = from;
  float least = std::numeric_limits<float>::max();
  for (float reach = 0; reach <= kLongestHop && reach < least; reach += kSearchStep) {
    for (int way = 0; way < (reach == 0 ? 1 : kSearchWays); ++way) {
      const Vec3 direction = Euler(0, 360.f * way / kSearchWays, 0) * kForward;
      const Vec3 place = from + direction * reach;
      const SceneObject* leapsOver = reach >= kLeapFrom ? work : nullptr;
      if (reach > 0 && !IsWayFree(from + direction * kRoomToHop, place, leapsOver))
        continue;  // not over a fence
      const int crowded = !IsFree(place) * 2 + !hasRoomFor(place, plan.owner) +
                          (!isAlone_ && !hasRoomFor(place, plan.companion)) +
                          (!isAlone_ && !hasRoomFor(place, plan.dogs));
      float cost = reach + crowded * kCostOfCrowding;
      if (cost < least) cost += CostOfView(place, least - cost);
      if (cost < least) {
        least = cost;
        best = place;
      }
    }
  }
  return best;
}

Vec3 Finale::PlaceNear(Vec3 hero, std::span<const Vec2> offsets, Vec3 now) {
  const auto found = std::ranges::find_if(offsets, [&](Vec2 offset) { return IsFreeBeside(hero, offset); });
  const Vec3 place = offsets.empty() ? now : Beside(hero, found == offsets.end() ? offsets.back() : *found);
  taken_.push_back(place);
  return place;
}

// Taking the picture

// Who comes from far away enters it in a few hops.
void Finale::Hop(SceneObject* figure, Vec3 place) const {
  Tween::Rotate(figure, engine::ToEuler(view_) + Vec3(0, 180, 0), kHopSeconds);
  const Vec3 way = Flat(place - figure->Position());
  if (Length(way) < kRoomToHop) return;
  const bool isFar = Length(way) > kOutOfPicture;
  if (isFar) figure->SetPosition(place - Normalise(way) * kOutOfPicture);
  Tween::Jump(figure, place, kHopHeight, isFar ? kHopSeconds * 2 : kHopSeconds, isFar ? kHopsFromAfar : 1);
}

// He is in the picture all the while.
void Finale::Leap(SceneObject* hero, Vec3 place) const {
  const float length = Length(Flat(place - hero->Position()));
  if (length < kLeapFrom) return Hop(hero, place);
  Tween::Rotate(hero, engine::ToEuler(view_) + Vec3(0, 180, 0), kHopSeconds);
  Tween::Jump(hero, place, kLeapHeight * length, kHopSeconds * 2);
}

// From far away she sets out just beyond the picture's edge, once the camera has closed in.
Routine Finale::BringClient(Ref<SceneObject> client, Vec3 hero, Vec3 place, bool claps) {
  engine::KillTweens(client.Get());  // she may still be on her way from the greeting
  if (Distance(client->Position(), place) > kOutOfPicture) {
    co_await Seconds(kCloseUpSeconds);
    const Vec3 outward = Normalise(place - hero) * kOutOfPicture;
    const bool comesFromHerSide = IsWayFree(place, place + outward);
    client->SetPosition(place + (comesFromHerSide ? outward : view_ * kForward - outward));
  }
  const Ref<engine::Animator> animator = client->NeedInChildren<engine::Animator>();
  const Vec3 way = Flat(place - client->Position());
  if (way != kZero) client->SetRotation(LookRotation(way));
  animator->SetTrigger("walk");
  const float seconds = Length(way) / kClientSpeed;
  Tween::Move(client, place, seconds).SetEase(engine::Ease::Linear);
  co_await Seconds(seconds);
  Hop(&*client, place);
  if (claps) {
    animator->SetTrigger("applaud");
  } else {
    animator->CrossFade("animat_idle", kIdleFadeSeconds);
  }
}

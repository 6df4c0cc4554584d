#include "level/work/finale.h"

#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/physics.h"
#include "engine/routines/tween.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/ground_tool.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"

using engine::Tween;

namespace {

// Places, as the camera sees them: x to the right of the hero, z behind him.
constexpr Vec3 kBesideHero[] = {{1.15f, 0, 0}, {-1.15f, 0, 0}, {1, 0, 1}, {-1, 0, 1}, {0.9f, 0, -0.5f}};
constexpr Vec3 kAroundHero[] = {{-1.15f, 0, 0.1f}, {1.15f, 0, 0.1f}, {-1.75f, 0, -0.5f}, {1.8f, 0, -0.5f},
                                {-0.6f, 0, -0.7f}, {0.6f, 0, -0.7f}, {-1.9f, 0, 1},      {1.9f, 0, 1},
                                {-1, 0, 2},        {1, 0, 2},        {0, 0, 1.5f}};
constexpr float kElbowRoom = 0.5f;
constexpr float kTakenRadius = 0.25f;
constexpr float kKneeHeight = 0.3f, kHeadHeight = 1.7f;
constexpr float kClearInFront = 2.5f;  // what stands further off is below the line of sight
constexpr float kSearchStep = 0.5f, kLongestHop = 4.5f;
constexpr int kSearchWays = 12;
constexpr float kCostOfCrowding = 6, kCostOfClutter = 4.1f;  // as much as a hop of that length
// Between the camera and the two, out to the picture's edges: what stands here looms larger than they do.
constexpr Vec3 kForegroundMiddle{0.3f, 1, -1.6f}, kForegroundHalf{2.8f, 0.4f, 1.8f};
constexpr float kFlowerBedRadius = 0.45f;
constexpr float kHopHeight = 0.35f, kHopSeconds = 0.55f;
constexpr float kPartyReach = 5;  // who is further away cheers where he is

constexpr float kMostYawDegrees = 12;  // any more, and the camera would stand in the trees
constexpr float kOutOfPicture = 4;
constexpr float kCloseUpSeconds = 0.45f;
constexpr float kClientSpeed = 3;  // that of her legs

bool IsInTheWay(const Collider* collider) {
  return !collider->IsTrigger() && collider->IsConvex() && !collider->Body() &&
         !collider->GetInParents<Src_BaseRoleControl>();
}

}  // namespace

void Finale::Begin(Src_PlayerControl* hero, SceneObject* client) {
  const Vec3 from = hero->Object()->Position();
  const Vec3 toHouse = PlayManager::instance->gardenLogic->HouseFront() - from;
  const float yaw = glm::degrees(std::atan2(toHouse.x, std::max(toHouse.z, 1.f)));
  view_ = Euler(0, std::clamp(yaw, -kMostYawDegrees, kMostYawDegrees), 0);

  NoteParkedTools();
  NoteFlowers();
  const Vec3 place = HerosPlace(from);
  taken_.push_back({place, kTakenRadius});
  const Vec3 clientsPlace = client ? PlaceNear(place, kBesideHero) : place;
  if (client) StartRoutine(BringClient(client, place, clientsPlace));
  for (const Ref<Src_PlayerControl> role : hero->listPlayerAndEmployee) {
    role->SetHold(ControlHolder::TimeOut, true);
    role->MoveCtr()->Controller()->SetEnabled(false);
    const Vec3 there = role->Object()->Position();
    const bool joins = Distance(there, place) < kPartyReach;
    Hop(role->Object(), role == hero ? place : joins ? PlaceNear(place, kAroundHero) : there);
  }
  PlayManager::instance->cameraNode->ShowResultVcam((clientsPlace - place) / 2.f, view_);
  hero->Object()->NeedChild("confetti")->SetActive(true);
}

// Finding room

void Finale::NoteParkedTools() {
  for (const GroundTool* tool : LayerManager::Instance()->RopeLayer->GetAllInChildren<GroundTool>()) {
    for (const engine::Renderer* part : tool->Object()->GetAllInChildren<engine::Renderer>()) {
      const Bounds box = part->WorldBounds();
      taken_.push_back({box.Centre(), std::min(box.Extents().x, box.Extents().z)});
    }
  }
}

// A challenge's flowers and their sign stop nobody, so they have no collider to be found by.
void Finale::NoteFlowers() {
  const SceneObject* points = PlayManager::instance->gardenLogic->currPosConfigTs;
  const SceneObject* sign = points ? points->FindChild(garden::kFlowerSpots) : nullptr;
  if (!sign || sign->ChildCount() == 0) return;
  taken_.push_back({sign->Position(), kFlowerBedRadius});
  for (const SceneObject* bed : sign->Children()) taken_.push_back({bed->Position(), kFlowerBedRadius});
}

int Finale::CountInForeground(Vec3 hero) {
  engine::Physics::OverlapBox(hero + view_ * kForegroundMiddle, kForegroundHalf, view_, found_);
  return static_cast<int>(std::ranges::count_if(found_, IsInTheWay));
}

bool Finale::IsFree(Vec3 place) {
  const auto covers = [&](const Mark& mark) {
    return Length(Flat(mark.middle - place)) < mark.radius + kElbowRoom;
  };
  return std::ranges::none_of(taken_, covers) && IsWayFree(place, place);
}

bool Finale::IsWayFree(Vec3 from, Vec3 to) {
  const Vec3 way = Flat(to - from);
  const bool isSpot = way == kZero;
  const float side = isSpot ? kElbowRoom : kTakenRadius;
  const Vec3 half{side, (kHeadHeight - kKneeHeight) / 2, isSpot ? side : Length(way) / 2};
  engine::Physics::OverlapBox((from + to) / 2.f + kUp * (kKneeHeight + half.y), half,
                              isSpot ? view_ : LookRotation(way), found_);
  return std::ranges::none_of(found_, IsInTheWay);
}

Vec3 Finale::HerosPlace(Vec3 from) {
  const Vec3 toCamera = view_ * -kForward;
  const auto isSeen = [&](Vec3 place) {
    return IsFree(place) && IsFree(place + toCamera * 0.9f) && IsFree(place + toCamera * 1.8f) &&
           IsWayFree(place, place + toCamera * kClearInFront);
  };
  const auto hasRoomFor = [&](Vec3 place, Vec3 offset) {
    return isSeen(place + view_ * offset) && IsWayFree(place, place + view_ * offset);
  };

  Vec3 best = from;
  float least = std::numeric_limits<float>::max();
  for (float reach = 0; reach <= kLongestHop && reach < least; reach += kSearchStep) {
    for (int way = 0; way < (reach == 0 ? 1 : kSearchWays); ++way) {
      const Vec3 direction = Euler(0, 360.f * way / kSearchWays, 0) * kForward;
      const Vec3 place = from + direction * reach;
      if (reach > 0 && !IsWayFree(from + direction * kTakenRadius, place)) continue;  // not over a fence
      const int faults = !IsFree(place) * 2 + !isSeen(place) * 2 +
                         (!hasRoomFor(place, kBesideHero[0]) && !hasRoomFor(place, kBesideHero[1]));
      const float cost =
          reach + faults * kCostOfCrowding + std::min(CountInForeground(place), 2) * kCostOfClutter;
      if (cost < least) {
        least = cost;
        best = place;
      }
    }
  }
  return best;
}

Vec3 Finale::PlaceNear(Vec3 hero, std::span<const Vec3> offsets) {
  const auto fits = [&](Vec3 offset, float clearInFront) {
    const Vec3 place = hero + view_ * offset, front = place - view_ * kForward * clearInFront;
    return IsFree(place) && IsWayFree(hero, place) && IsWayFree(place, front);
  };
  auto found = std::ranges::find_if(offsets, [&](Vec3 offset) { return fits(offset, kClearInFront); });
  if (found == offsets.end())
    found = std::ranges::find_if(offsets, [&](Vec3 offset) { return fits(offset, 0); });
  taken_.push_back({hero + view_ * (found == offsets.end() ? offsets.back() : *found), kTakenRadius});
  return taken_.back().middle;
}

// Taking the picture

void Finale::Hop(SceneObject* figure, Vec3 place) const {
  if (Distance(figure->Position(), place) > kTakenRadius) Tween::Jump(figure, place, kHopHeight, kHopSeconds);
  Tween::Rotate(figure, engine::ToEuler(view_) + Vec3(0, 180, 0), kHopSeconds);
}

// From far away she sets out just beyond the picture's edge, once the camera has closed in.
Routine Finale::BringClient(Ref<SceneObject> client, Vec3 hero, Vec3 place) {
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
  animator->SetTrigger("applaud");
}

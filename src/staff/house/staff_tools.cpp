/*
 * Finds free places to stand, turns pieces of interface into signs in the world, and flies
 * particles from the house into the interface. Both searches for a place draw random points and
 * test them with IsBlocked; the one around the player also demands the right room and a short
 * walk. A burst of particles passes from Fly through one timer per particle to FlyHome, which ends
 * with the caller's callback. The bursts of one component share its list of particles, while each
 * counts its own timers.
 */
#include "staff/house/staff_tools.h"

#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/interface/canvas.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "engine/routines/tween.h"
#include "framework/tag_layer.h"
#include "framework/tessel/ui.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_role_logic.h"
#include "views/fly_to_interface.h"

namespace {

using engine::Ease;
using engine::Tween;

// An object whose name contains one of these parts doesn't block a spot.
constexpr std::string_view kHarmlessNames[] = {"Plane", "草地", "底座", "房间触发器"};

constexpr float kFloorMargin = 1.2f;
constexpr float kFloorClearance = 0.8f;
constexpr int kFloorTries = 1000;

constexpr int kRings = 12;
constexpr int kTriesPerRing = 100;  // in the first ring around the player; the wider ones get more
constexpr float kRingWidth = 0.34f;
constexpr float kWidestRing = 3;
constexpr float kProbeHeight = 1;
constexpr float kProbeRadius = 0.5f;
constexpr float kSpotHeight = 0.2f;
constexpr float kLongestWay = 8;  // walking distance
constexpr float kSamePlace = 0.1f;

// Scratch buffers, kept to save allocations.
PerRun<std::vector<Collider*>> overlaps;
PerRun<engine::NavPath> path;

bool IsBlocked(Vec3 centre, float radius, const SceneObject* ignored = nullptr) {
  // The layer UI_3D is masked out, because the signs made by MakeWorldSign hang in the rooms
  // without taking up floor.
  engine::Physics::OverlapSphere(centre, radius, *overlaps, ~engine::LayerBit(TagLayer::layer_UI_3D()));
  return std::ranges::any_of(*overlaps, [&](const Collider* collider) {
    const SceneObject* object = collider->Object();
    const auto isInName = [&](std::string_view part) { return object->name.find(part) != std::string::npos; };
    return std::ranges::none_of(kHarmlessNames, isInName) && !(ignored && object->IsWithin(ignored));
  });
}

SceneObject* Player() { return StaffManager::Instance()->roleLogic->Object(); }

// Whether a short path leads to the spot. Checking for colliders isn't enough: a spot behind a fence is free
// but out of reach, and a spot inside a shrub or a wall touches no collider.
bool IsWithinReach(Vec3 spot) {
  if (!engine::Navigation::FindPath(Player()->Position(), spot, *path)) return false;
  const std::vector<Vec3>& corners = path->corners;
  float length = 0;
  for (size_t i = 1; i < corners.size(); ++i) length += Distance(corners[i - 1], corners[i]);
  // The path may end short of the spot, so its last corner is compared with it, ignoring height. A
  // way of 3 and then 4 units is 7 long and passes; another 2 units make it 9 and too long,
  // however near the spot is in a straight line.
  return length < kLongestWay && Length(Flat(corners.back() - spot)) < kSamePlace;
}

}  // namespace

Vec3 StaffTools::GetRandomPositionInPlane(const SceneObject* plane) {
  const Vec3 size = plane->NeedInChildren<engine::MeshRenderer>(true)->WorldBounds().Size();
  // A floor of 6 by 4 units leaves 1.8 and 0.8 on either side of the centre.
  const Vec3 half = size / 2.f - kFloorMargin;
  const Vec3 centre = plane->Position();
  Vec3 point{};
  for (int i = 0; i < kFloorTries; ++i) {
    point = {centre.x + Random::Range(-half.x, half.x), size.y, centre.z + Random::Range(-half.z, half.z)};
    if (!IsBlocked(point, kFloorClearance)) break;
  }
  return point;
}

Vec3 StaffTools::GetNearestOpenSpace(bool containsPlayerCollider) {
  const Vec3 player = Player()->Position();
  const int roomId = StaffManager::Instance()->PlayerInRoomId();
  // Searches in bands to the left and right of the player, moving outwards. The first covers 0 to
  // 1 in x and up to 1 in z, the second 1 to 1.34 and up to 1.34. From the eighth on, x stays at 3
  // and just the depth grows, up to 4.74 in the twelfth.
  float inner = 0, outer = 1, depth = 1;
  for (int ring = 1; ring <= kRings; ++ring) {
    for (int i = 0; i < ring * kTriesPerRing; ++i) {
      const float z = player.z + Random::Range(-depth, depth);
      for (const float side : {-1.f, 1.f}) {
        const float x = player.x + side * Random::Range(inner, outer);
        // Tested a unit above the player's height, so that the probe clears the floor, but
        // returned only slightly above it.
        if (!JudgePosition(roomId, {x, player.y + kProbeHeight, z}, containsPlayerCollider))
          return {x, player.y + kSpotHeight, z};
      }
    }
    inner = outer;
    outer = std::min(outer + kRingWidth, kWidestRing);
    depth += kRingWidth;
  }
  return player;
}

bool StaffTools::JudgePosition(int roomId, Vec3 point, bool containsPlayerCollider) {
  point.y = std::max(point.y, kProbeHeight);
  // The path search comes last, so it is spared for points that fail the room or collider test.
  // Unless `containsPlayerCollider` is set, the player's own colliders don't count as obstacles.
  return StaffManager::Instance()->GetInRoomId(point, kProbeRadius) != roomId ||
         IsBlocked(point, kProbeRadius, containsPlayerCollider ? nullptr : Player()) ||
         !IsWithinReach(Flat(point));
}

void StaffTools::MakeWorldSign(Ref<SceneObject> sign) {
  const bool shown = sign->IsActiveSelf();
  sign->SetActive(false);  // or the new canvas would fit itself to the screen before its mode is set
  sign->GetOrAdd<engine::Canvas>()->mode = engine::Canvas::Mode::World;
  sign->GetOrAdd<TestObj>()->Reverse();
  sign->SetLayerOfSubtree(TagLayer::layer_UI_3D());
  // Multiplies the present scale, so converting the same sign twice would shrink it twice.
  sign->SetLocalScale(sign->LocalScale() * engine::kCanvasUnit);
  sign->SetActive(shown);
}

void SFlyRange::Describe(Type<SFlyRange>& type) { type.Fields<&SFlyRange::range1, &SFlyRange::range2>(); }
DESCRIBED(SFlyRange);

void SFlyIntRange::Describe(Type<SFlyIntRange>& type) {
  type.Fields<&SFlyIntRange::range1, &SFlyIntRange::range2>();
}
DESCRIBED(SFlyIntRange);

void Fly3DToUI::Describe(Type<Fly3DToUI>& type) {
  type.Fields<&Fly3DToUI::particleTemplate, &Fly3DToUI::particleCount, &Fly3DToUI::diffuseTime,
              &Fly3DToUI::diffuseRange, &Fly3DToUI::flyToTargetTime>();
}
DESCRIBED(Fly3DToUI);

void Fly3DToUI::Fly(Vec3 origin, SceneObject* node, std::function<void()> callback) {
  const int count = particleCount.Pick();
  // Shared by the timers of this burst, which outlive the call. With spreading times of 1.2, 1.9
  // and 1.5 s, the third timer to end starts FlyHome at 1.9 s. The count must be at least 1, since
  // without a timer nothing would call back.
  const auto tempCount = std::make_shared<int>(0);  // particles that have finished spreading
  for (int i = 0; i < count; ++i) {
    const float seconds = diffuseTime.Pick(), radius = diffuseRange.Pick();
    const Vec3 offset{Random::Range(-radius, radius), 0, Random::Range(-radius, radius)};
    const Ref<SceneObject> particle = Copy(particleTemplate);
    PutOnInterface(particle, origin, node);
    particle->SetActive(true);
    list.push_back(particle);
    Tween::Move(particle, UI::WorldPosConvertToScreenPos(origin + offset), seconds).SetEase(Ease::Linear);
    // Timed on this component, because FlyHome of an earlier burst ends the tweens of all particles.
    Tween::Timer(this, seconds).OnComplete([=, this] {
      ++*tempCount;
      if (*tempCount == count) FlyHome(callback);
    });
  }
}

void Fly3DToUI::FlyHome(std::function<void()> callback) {
  float longest = 0;
  // Takes along particles of other bursts too, even those still spreading. Their own timers go on
  // and later start a FlyHome for their callback.
  for (SceneObject* particle : list) {
    const float seconds = flyToTargetTime.Pick();
    longest = std::max(longest, seconds);
    // Ends the spreading move, which would otherwise pull against the new one.
    engine::KillTweens(particle);
    Tween::LocalMove(particle, kZero, seconds).SetEase(Ease::InBack).OnComplete([particle] {
      Destroy(particle);
    });
  }
  Delay(this, longest, [this, callback = std::move(callback)] {
    // Drops the entries whose particles are destroyed, and keeps those that a later burst has
    // added meanwhile.
    std::erase_if(list, [](const Ref<SceneObject>& particle) { return !particle; });
    if (callback) callback();
  });
}

void Fly3DToUI::Stop() {
  engine::KillTweens(this);
  // The list is emptied before the particles go, so a second call, such as the one from OnDestroy,
  // finds nothing left to destroy.
  for (SceneObject* particle : std::exchange(list, {})) Destroy(particle);
}

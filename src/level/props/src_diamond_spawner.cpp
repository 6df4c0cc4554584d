/*
 * Places diamonds at random spots in a room and pushes a surprise box out of furniture. Init must
 * supply the room and the template before SpawnDiamonds runs, which creates the diamonds one by
 * one and has Scatter move each to its spot. Obstacles are recognised by object name, so each copy
 * gets its name before the next one is placed.
 */
#include "level/props/src_diamond_spawner.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

namespace {

constexpr char kDiamond[] = "钻石", kFurniture[] = "家具";
constexpr float kRadius = 0.25f;
constexpr int kChoosyTries = 10;  // these first tries need twice the free space, in the middle of the room
constexpr int kMaxTries = 1000;
constexpr float kBoxWaitSeconds = 0.1f;
constexpr Vec3 kBoxStep{0.1f, 0, 0};

bool IsBlocked(const SceneObject* diamond, float radius) {
  std::vector<Collider*> found;
  engine::Physics::OverlapSphere(diamond->Position(), radius, found);
  // The diamond being placed is left out, since its own collider would otherwise count as an
  // obstacle at every spot.
  return std::ranges::any_of(found, [diamond](const Collider* collider) {
    const SceneObject* thing = collider->Object();
    return thing->name == kFurniture || (thing->name == kDiamond && thing != diamond);
  });
}

}  // namespace

void Src_DiamondSpawner::Init(float halfWidth, float halfLength, std::shared_ptr<Template> diamond,
                              SceneObject* parent, Vec3 roomCentre) {
  halfRoomWidth = halfWidth;
  halfRoomLength = halfLength;
  diamondTemplate = std::move(diamond);
  diamondParent = parent;
  centerPos = roomCentre;
}

Routine Src_DiamondSpawner::SpawnDiamonds(int diamondCount, float diamondSpawnTime) {
  diamonds.clear();
  for (int i = 0; i < diamondCount; ++i) {
    // The pauses together stay within diamondSpawnTime: 10 diamonds in 2 seconds give nine pauses
    // of at most 0.2 seconds, so 1.8 at most.
    if (i > 0) co_await Seconds(Random::Range(0.f, diamondSpawnTime / static_cast<float>(diamondCount)));
    const Ref<SceneObject> diamond = Copy(diamondTemplate, diamondParent, centerPos, kNoRotation);
    diamond->name = kDiamond;
    diamonds.push_back(diamond);
    Scatter(diamond);
  }
  co_await NextFrame();
}

// With half sides of 5, tries 1 to 10 stay within 2.5 of the centre and need a free radius of 0.5.
// Later tries use the whole room and need 0.25. If all 1000 fail, the diamond stays at the last
// spot tried.
void Src_DiamondSpawner::Scatter(SceneObject* diamond) const {
  for (int tries = 1; tries <= kMaxTries; ++tries) {
    const bool isChoosy = tries <= kChoosyTries;
    const Vec3 reach = Vec3(halfRoomWidth, 0, halfRoomLength) * (isChoosy ? 0.5f : 1);
    diamond->SetPosition(centerPos + reach * Vec3{Random::Range(-1.f, 1.f), 0, Random::Range(-1.f, 1.f)});
    Log("放钻石循环次数 ", tries);
    if (!IsBlocked(diamond, isChoosy ? 2 * kRadius : kRadius)) return;
  }
}

void SurpriseBoxAutoPosition::OnStart() {
  const Ref<engine::MeshRenderer> mr = Need<engine::MeshRenderer>();
  mr->SetEnabled(false);
  Delay(this, kBoxWaitSeconds, [mr] { mr->SetEnabled(true); });
}

// Each call during contact moves the box by 0.1 along x, so it creeps on until it no longer
// touches furniture.
void SurpriseBoxAutoPosition::OnTriggerStay(Collider* other) {
  if (other->Object()->name != kFurniture) return;
  Log("和家具有接触");
  Object()->SetPosition(Object()->Position() + kBoxStep);
}
DESCRIBED(SurpriseBoxAutoPosition);

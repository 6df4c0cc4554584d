// Garbage is dropped from above and comes to rest before anybody sees it, while the screen is still dark at
// the start of a day. Each frame simulates a part of the fall, since all of it at once would freeze the game.

#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"
#include "framework/vela/mesh_tool.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "level/plot/src_random_move.h"
#include "level/work/crash_tile_fragment.h"
#include "state/global_data.h"
#include "state/save/game_data.h"

using namespace construction;

namespace {

constexpr float kDropHeight = 2;
// Together 100 steps of 0.05 seconds make 5 seconds of falling. In portions of 12 they take nine
// frames: eight full ones, and a last one with the remaining 4 steps.
constexpr int kSettlingSteps = 100, kStepsPerFrame = 12;
constexpr float kSettlingStepSeconds = 0.05f;
constexpr float kMass = 0.1f;
constexpr float kDrag = 1;
constexpr float kCritterSpeed = 10;

void LogSettling(const char* line) { Log(FormatText(line, Time::Real())); }

// Moves pieces back onto the floor. Beyond its edge, they would end up among the flowers.
void ClampOnto(const Bounds& floor, const SceneObject* pieces) {
  for (SceneObject* piece : pieces->Children()) {
    const Vec3 place = piece->Position();
    // Only x and z are limited; the height is the piece's own, so that it goes on falling. With a
    // floor from -5 to 5 in x, a piece at (7, 1, 2) moves to (5, 1, 2).
    const Vec3 on = Flat(glm::clamp(place, floor.min, floor.max)) + kUp * place.y;
    // Clamping returns a place inside the floor unchanged, so the exact comparison holds and those
    // pieces keep their speed.
    if (on == place) continue;
    auto* body = piece->Need<engine::RigidBody>();
    piece->SetPosition(on);
    // Drops the sideways speed, which would carry the piece over the edge again in the next steps,
    // and keeps the fall.
    body->SetVelocity(kUp * body->Velocity().y);
  }
}

// Both parameters are held by value because the routine goes on after its caller has returned.
Routine SettleInTheDark(Ref<SceneObject> pieces, Bounds floor) {
  LogSettling("物理迭代开始 {0}");
  for (int left = kSettlingSteps; left > 0; left -= kStepsPerFrame) {
    co_await NextFrame();
    // The plot may have been cleared while the routine waited, and the container with it.
    if (!pieces) co_return;
    engine::Physics::Simulate(std::min(left, kStepsPerFrame), kSettlingStepSeconds);
    ClampOnto(floor, pieces);
  }
  LogSettling("物理迭代结束 {0}");
}

void SettleAtOnce() {
  LogSettling("物理迭代开始 {0}");
  engine::Physics::Simulate(kSettlingSteps, kSettlingStepSeconds);
  LogSettling("物理迭代结束 {0}");
}

}  // namespace

void HouseGeneractor::CreateGarbage_New(SceneObject* containerTs, int amount) {
  // Fetched before the container is created, which would otherwise be the first child of an empty
  // parent and pass for the floor.
  SceneObject* floor = containerTs->Child(0);
  SceneObject* parent = SceneObject::Create("garbageContainer", containerTs);
  const auto& kinds = levelConfig->list_template_garbageObj;
  if (kinds.empty()) return;

  int number = 0;
  for (const Vec3 point :
       MeshTool::GetRandomPointsInMesh(Required(floor, "a floor for its garbage"), amount, kDropHeight)) {
    DropPiece(OneOf(kinds, "garbage templates"), parent, point, number, /*isAnimal=*/false);
    ++number;
  }
  StartRoutine(SettleInTheDark(parent, floor->Need<engine::Renderer>()->WorldBounds()));
}

void HouseGeneractor::CreateGarbage(int houseIndex) {
  SceneObject* parent = SceneObject::Create("垃圾父节点", Houses.at(houseIndex));
  // Stored before the early return, so a house without garbage still has a parent to register.
  garbageParentTrans[houseIndex] = parent;
  const HouseConfig& house = *houseConfigs[houseIndex];
  if (house.garbageTemplates.empty()) return;

  const Vec3 half = houseDatas[houseIndex].houseSize / 2.f;
  const auto dropAnywhere = [&](const std::shared_ptr<Template>& kind, int number, bool isAnimal) {
    // Drawn in the parent's own space, then converted, so that the spot follows the house's
    // position. A house of 8 by 6 gives x from -4 to 4 and z from -3 to 3.
    const Vec3 local{Random::Range(-half.x, half.x), kDropHeight, Random::Range(-half.z, half.z)};
    DropPiece(kind, parent, parent->ToWorld(local), number, isAnimal);
  };
  for (int i = 0; i < house.garbageTotalCount; ++i) {
    dropAnywhere(OneOf(house.garbageTemplates, "garbage templates"), i, /*isAnimal=*/false);
  }
  for (int i = 0; i < house.cockroachTotalCount; ++i) {
    dropAnywhere(Required(GlobalData::GetTemplate(GameData::UseOneWorm()), "its critters loaded"), i,
                 /*isAnimal=*/true);
  }
  SettleAtOnce();  // a preview doesn't start with a dark screen
}

void HouseGeneractor::DropPiece(const std::shared_ptr<Template>& kind, SceneObject* parent, Vec3 position,
                                int number, bool isAnimal) const {
  const Vec3 turn{Random::Range(-180, 180), Random::Range(-180, 180), Random::Range(-180, 180)};
  const Ref<SceneObject> piece = Copy(kind, parent, position, Euler(turn));
  // The number tells copies of one template apart. In CreateGarbage, critters count from 0 again.
  piece->name += Concat("_", number);
  AddPhysics(piece, isAnimal);
}

// Components that the template already has are reused and then set to the same values as new ones,
// so a body that came kinematic or without gravity falls too.
void HouseGeneractor::AddPhysics(SceneObject* piece, bool isAnimal) const {
  if (isAnimal) {
    piece->GetOrAdd<Src_RandomMove>()->speed = kCritterSpeed;
    // Critters and garbage get different layers, which decide whether the player's physics can
    // touch them.
    piece->SetLayer(TagLayer::layer_PHY_Player_Interact_No());
  } else {
    piece->GetOrAdd<CrashTileFragment>()->isReadyRecycling = true;
    piece->SetLayer(TagLayer::layer_PHY_Player_Interact());
  }
  piece->GetOrAdd<engine::BoxCollider>()->SetSurface(garbagePhysicsMat);

  auto* body = piece->GetOrAdd<engine::RigidBody>();
  body->SetMass(kMass);
  body->SetDrag(kDrag);
  body->SetAngularDrag(kDrag);
  body->SetUseGravity(true);
  body->SetKinematic(false);
}

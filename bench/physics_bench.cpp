/*
 * Measures physics and navigation in three benchmarks, each in a BenchGame of its own. Contacts
 * moves boxes along circles in a field of a thousand, and sets the engine's frame against a plain
 * pair search over a second field with the same layout. The other two use a garden with randomly
 * placed obstacles: one rebuilds its navigation surface again and again, the other builds it once
 * and then times frames in which workers walk there.
 */
#include "bench.h"
#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/navigation/nav_surface.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"

namespace {

constexpr int kColliders = 1000;
// Must divide kColliders evenly: the movers are found with a stride of 1000 / 50 = 20, in MoveSome
// as well as in Contacts.
constexpr int kMovers = 50;

// 7 and 32 have no common factor, so the 32 boxes of a row all get different columns. Index 33
// gives 33 * 7 % 32 = 7, so x is 10.5 and z is 1.5.
Vec3 PlaceOf(int index) { return {index * 7 % 32 * 1.5f, 0, index / 32 * 1.5f}; }

std::vector<SceneObject*> MakeField() {
  std::vector<SceneObject*> field;
  for (int i = 0; i < kColliders; ++i) {
    field.push_back(SceneObject::Create("box"));
    field.back()->SetPosition(PlaceOf(i));
  }
  return field;
}

// Moves `count` of the boxes: the first, the 21st, and so on.
void MoveSome(const std::vector<SceneObject*>& field, int count, int step) {
  for (int mover = 0; mover < count; ++mover) {
    const int index = mover * kColliders / kMovers;
    const float angle = static_cast<float>(step + index) * 0.02f;
    // The offset is added to the box's fixed place, not to where it is now, so errors don't add
    // up. The radius of 2 exceeds the spacing of 1.5, which brings movers into contact with their
    // neighbours.
    field[index]->SetPosition(PlaceOf(index) + Vec3(std::sin(angle), 0, std::cos(angle)) * 2.0f);
  }
}

// Times a frame with moving colliders against a simple loop, which compares each moved box with all others.
// The loop only handles axis-aligned boxes, and notifies nobody.
void Contacts(benchmark::State& state) {
  const int moving = static_cast<int>(state.range(0));
  BenchGame bench;
  const std::vector<SceneObject*> ours = MakeField(), plain = MakeField();
  for (int i = 0; i < kColliders; ++i) {
    auto* box = ours[i]->Add<engine::BoxCollider>();
    // These are the indices that MoveSome can move.
    if (i % (kColliders / kMovers) != 0) continue;
    box->SetTrigger(true);
    box->Add<engine::RigidBody>()->SetKinematic(true);
  }
  bench.Frame();

  int step = 0;
  std::vector<Bounds> boxes(kColliders);
  const auto measure = [&](int i) {
    boxes[i] = Bounds::Around(kZero, kOne).Transformed(plain[i]->WorldMatrix());
  };
  for (int i = 0; i < kColliders; ++i) measure(i);
  std::vector<std::pair<int, int>> pairs;
  Compare(
      state,
      [&] {
        ++step;
        MoveSome(ours, moving, step);
        bench.Frame();
      },
      [&] {
        MoveSome(plain, moving, step);
        const int end = moving * kColliders / kMovers;
        // All movers are measured before the first comparison, since they are also compared with
        // each other. Two movers that touch appear as two pairs.
        for (int mover = 0; mover < end; mover += kColliders / kMovers) measure(mover);
        pairs.clear();
        for (int mover = 0; mover < end; mover += kColliders / kMovers) {
          for (int other = 0; other < kColliders; ++other) {
            if (other != mover && boxes[mover].Intersects(boxes[other])) pairs.emplace_back(mover, other);
          }
        }
        benchmark::DoNotOptimize(pairs.data());
      });
}
BENCHMARK(Contacts)->ArgName("moving")->Arg(kMovers)->Arg(0);

// Keeps a worker walking from one random place to the next. Both references must be set before the
// first physics step, which uses them unchecked.
struct Errands : Component {
  void OnPhysicsStep() override {
    // The ranges stay within the ground, which reaches 9 to each side in x and 16 in z.
    if (!planner->IsMoving()) target = {Random::Range(-9.0f, 9.0f), 0, Random::Range(-15.0f, 15.0f)};
    planner->GoToTargetPosition(target);
    planner->Steer(mover);
  }

  Ref<StaffAIBase> planner;
  Ref<StaffMoveController> mover;
  Vec3 target{};
};

engine::NavSurface* MakeGarden() {
  SceneObject* ground = SceneObject::Create("ground");
  ground->SetLayer(engine::LayerNumber("Nav_Plane"));
  ground->SetLocalPlacement({0, -0.5f, 0}, kNoRotation, {18, 1, 32});
  ground->Add<engine::BoxCollider>();
  for (int i = 0; i < 300; ++i) {
    SceneObject* box = SceneObject::Create("box");
    box->SetLocalPlacement({Random::Range(-9.0f, 9.0f), 0.5f, Random::Range(-16.0f, 16.0f)},
                           Euler(0, Random::Range(0.0f, 90.0f), 0), {0.5f, 1, 0.3f});
    box->Add<engine::BoxCollider>()->Add<engine::NavObstacle>();
  }
  // The surface isn't built yet; the caller does that, and must do so before workers plan paths on
  // it.
  return ground->Add<engine::NavSurface>();
}

void BuildingASurface(benchmark::State& state) {
  BenchGame bench;
  engine::NavSurface* surface = MakeGarden();
  for (auto _ : state) surface->Build();
}
BENCHMARK(BuildingASurface)->Unit(benchmark::kMillisecond);

// Times a whole frame in which six workers plan paths and walk, each with three triggers.
void SixWorkersInAGarden(benchmark::State& state) {
  BenchGame bench;
  MakeGarden()->Build();
  for (int i = 0; i < 6; ++i) {
    SceneObject* worker = SceneObject::Create("worker");
    worker->SetLayer(engine::LayerNumber("Npc_Interact_No"));
    Errands* errands = worker->Add<Errands>();
    errands->planner = worker->Add<StaffAIBase>();
    errands->mover = worker->Add<StaffMoveController>()->SetRadius(0.2f);
    worker->Add<engine::RigidBody>();
    for (int j = 0; j < 3; ++j)
      SceneObject::Create("checker", worker)->Add<engine::SphereCollider>()->SetTrigger(true);
  }
  for (auto _ : state) bench.Frame();
}
BENCHMARK(SixWorkersInAGarden)->Unit(benchmark::kMicrosecond);

}  // namespace

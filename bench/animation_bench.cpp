/*
 * Measures what a game frame costs with five animated characters against a bare loop that turns
 * the same kind of bones by hand. The setup loop fills two lists before any timing: animators that
 * will get triggers, and bones of copies whose Animator has been removed. Compare then alternates
 * between the two sides.
 */
#include <nlohmann/json.hpp>

#include "bench.h"
#include "engine/animation/animator.h"
#include "engine/assets/template.h"

namespace {

constexpr int kWorkers = 5;

void CollectBones(SceneObject* node, std::vector<SceneObject*>& bones) {
  bones.push_back(node);
  for (SceneObject* child : node->Children()) CollectBones(child, bones);
}

// Times five animated people, who change their state three times a second, against a loop that only turns
// each of their bones by a sine.
void FiveWorkersAnimate(benchmark::State& state) {
  BenchGame game;
  const auto worker = engine::ReadTemplate(engine::Json::parse(R"({"model": "character", "who": "worker",
    "components": [{"type": "Animator", "controller": "motion/worker.controller"}]})"),
                                           {});
  std::vector<engine::Animator*> animators;
  std::vector<SceneObject*> plainBones;
  for (int i = 0; i < kWorkers; i++) {
    animators.push_back(Copy(worker)->Get<engine::Animator>());
    SceneObject* plain = Copy(worker);
    DestroyNow(plain->Get<engine::Animator>());
    CollectBones(plain->FindInChildren("skeleton"), plainBones);
  }
  int frame = 0;
  Compare(
      state,
      [&] {
        // The trigger alternates because bit 16 flips on each pass: frame 0 sets "work", frame 16
        // "walk_base", frame 32 "work" again.
        if (frame % 16 == 0) {
          for (engine::Animator* animator : animators)
            animator->SetTrigger(frame & 16 ? "walk_base" : "work");
        }
        ++frame;
        game.Frame();
      },
      [&] {
        for (SceneObject* bone : plainBones) bone->SetLocalRotation(Euler(30 * std::sin(Time::Game()), 0, 0));
      });
}
BENCHMARK(FiveWorkersAnimate);

}  // namespace

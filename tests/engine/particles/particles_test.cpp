/*
 * Runs particle emitters and an effect player for a number of frames and compares the live
 * particles with what their settings call for. In the first two tests the particles' life outlasts
 * the checks, so the live count equals the number emitted.
 */
#include "engine/assets/assets.h"
#include "engine/assets/template.h"
#include "engine/particles/effect_player.h"
#include "engine/particles/particle_emitter.h"
#include "support/game_test.h"

namespace engine {
namespace {

using ParticlesTest = GameTestBase;

TEST_F(ParticlesTest, PlaysWhenShownAndAfreshWhenShownAgain) {
  SceneObject* effect = Spawn(R"({"components": [{"type": "ParticleEmitter", "duration": 0.3, "life": [1, 1],
    "bursts": [{"count": 3}, {"time": 0.2, "count": 4}]}]})");
  ParticleEmitter* emitter = effect->Get<ParticleEmitter>();
  // This burst is due at 0 but comes after the one at 0.2 in the list. It must still fire in the
  // first frame, which gives 3 + 10 = 13.
  emitter->bursts.push_back({0, 10});
  Frames();
  EXPECT_EQ(emitter->LiveCount(), 13);
  // Playing an emitter that already plays must not begin again, or the 13 would come twice.
  emitter->Play();
  RunFor(0.4f);
  EXPECT_EQ(emitter->LiveCount(), 17);
  EXPECT_FALSE(emitter->IsEmitting());

  effect->SetActive(false);
  EXPECT_EQ(emitter->LiveCount(), 0);
  emitter->bursts.pop_back();
  effect->SetActive(true);
  Frames();
  EXPECT_EQ(emitter->LiveCount(), 3);
}

TEST_F(ParticlesTest, RatesStopAndScale) {
  SceneObject* effect =
      Spawn(R"({"scale": 2, "components": [{"type": "ParticleEmitter", "loop": true, "rate": 25,
    "life": [5, 5], "speed": [1, 1], "size": [0.1, 0.1]}]})");
  ParticleEmitter* emitter = effect->Get<ParticleEmitter>();
  Frames();
  Frames(2);
  EXPECT_EQ(CountAllocations([&] { Frames(48); }), 0);
  EXPECT_EQ(emitter->LiveCount(), 25);
  EXPECT_NEAR(Length(emitter->Particles()[0].velocity), 2, 1e-4);
  EXPECT_FLOAT_EQ(emitter->Particles()[0].size, 0.2f);

  emitter->rate = 0;
  // The first unit of the way gives 30 more, 25 + 30 = 55. The second comes after the stop and
  // gives none.
  emitter->rateOverDistance = 30;
  effect->SetPosition({1, 0, 0});
  Frames();
  emitter->Stop();
  effect->SetPosition({2, 0, 0});
  Frames();
  EXPECT_EQ(emitter->LiveCount(), 55);
}

TEST_F(ParticlesTest, IconsArriveAtTheirAttractor) {
  SceneObject* canvas = Spawn(R"({"components": [{"type": "Canvas"}]})");
  SceneObject* bar = SceneObject::Create("bar", canvas);
  bar->SetLocalPosition({300, 800, 0});
  ParticleEmitter* emitter = Copy(BuiltIn("PopFeedback/ParticleItemFly"), canvas)->Get<ParticleEmitter>();
  emitter->attractor = bar;
  emitter->rate = 0;
  emitter->Emit(1);
  ASSERT_TRUE(emitter->IsInInterface());
  Vec3 last{};
  while (emitter->LiveCount() > 0) {
    // The place is taken before the frame, since the particle is gone once the loop ends. Short
    // frames keep the last place close to the end of its flight.
    last = emitter->PlaceOf(emitter->Particles()[0]);
    Frames(1, 0.002f);
  }
  EXPECT_LT(Distance(last, bar->LocalPosition()), 15);
}

TEST_F(ParticlesTest, ClippingsAreGoneBeforeTheirEffectIs) {
  const auto* emitter =
      Copy(LoadNow<Template>("Assets/Arts/Prefabs/后花园割草/Fx_草坪.prefab"))->Get<ParticleEmitter>();
  RunFor(0.2f);
  EXPECT_GT(emitter->LiveCount(), 10);
  RunFor(0.32f);
  EXPECT_EQ(emitter->LiveCount(), 0);
}

TEST_F(ParticlesTest, AnEffectPlayerIsNotRestartedByPlayingEveryFrame) {
  SceneObject* sofa = Spawn(R"({"scale": 2,
    "nodes": [{"name": "stars", "active": false, "components": [{"type": "ParticleEmitter", "bursts": [{"count": 5}]}]}],
    "components": [{"type": "EffectPlayer", "effects": [
      {"kind": "PunchScale", "amount": 0.2, "seconds": 0.4}, {"kind": "Particles", "target": "stars", "delay": 0.1}]}]})");
  EffectPlayer* player = sofa->Get<EffectPlayer>();
  for (int frame = 0; frame < 7; frame++) {
    // If each call began again, the stars' delay of 0.1 would not pass and the punch would stay at
    // its start.
    player->Play();
    Frames();
  }
  EXPECT_GT(sofa->LocalScale().x, 2.2f);
  EXPECT_EQ(sofa->NeedInChildren<ParticleEmitter>()->LiveCount(), 5);
  RunFor(0.3f);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(sofa->LocalScale(), Vec3(2));

  player->Play();
  Frames(3);
  // A reset in the middle of an effect puts the scale back and hides the stars again.
  player->Reset();
  EXPECT_EQ(sofa->LocalScale(), Vec3(2));
  EXPECT_FALSE(sofa->Child(0)->IsActiveSelf());
}

}  // namespace
}  // namespace engine

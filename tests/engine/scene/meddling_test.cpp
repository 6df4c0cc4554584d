// In every callback, these components do something random to a random object in the scene. The sanitizers
// report any memory error that this causes in the engine.
#include <random>

#include "engine/assets/content.h"
#include "engine/interface/pointer.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/routines/tween.h"
#include "engine/scene/scenes.h"
#include "support/game_test.h"

namespace {

// Deeds set off callbacks that meddle in turn; this budget for a whole frame keeps such chains
// finite.
constexpr int kActionsPerFrame = 25;
constexpr size_t kMaxMeddlers = 60;
// The looping track switches the sensor by itself, so activity also changes from within the
// animator and not only through meddlers.
constexpr char kThing[] =
    R"({"components": [{"type": "RigidBody"}, {"type": "BoxCollider"}, {"type": "NavObstacle"},
    {"type": "Animator", "controller": {"states": {"blink": {"track": "blink"}}, "tracks": {
      "blink": {"length": 0.1, "loop": true, "active": {"sensor": [[0, 0], [0.05, 1]]}}}}}],
  "nodes": [
    {"name": "sensor", "components": [{"type": "SphereCollider", "radius": 2, "trigger": true}, {"type": "ParticleEmitter", "rate": 50}]},
    {"name": "eye", "components": [{"type": "Camera"}, {"type": "CameraBlender"}, {"type": "VirtualCamera"}, {"type": "AudioListener"}]},
    {"name": "sign", "canvas": "world", "nodes": [{"use": "tip_full", "click": true, "components": [{"type": "KeepOnScreen"}]}]}]})";

class Meddler;

// State shared by the meddlers and the test. The generator is seeded anew for each round, and the
// references in the list turn empty when their meddlers die, so they are checked before use. The
// number awake rises with each wake and falls with each destroy.
struct Crowd {
  std::mt19937 chance;
  std::vector<Ref<Meddler>> all;
  std::vector<engine::Collider*> found;
  int deedsLeft = 0, awake = 0, contacts = 0;
};
Crowd crowd;

// Each callback first checks that it was allowed to come now, then perhaps does something random.
// Being enabled and disabled must alternate, starting happens once, and destruction finds the
// component already disabled.
class Meddler : public Component {
 public:
  void OnWake() override {
    // Joining the list comes before the first deed, because Anybody draws from the list and an
    // empty one would mean a remainder by zero.
    crowd.all.push_back(this);
    crowd.awake++;
    Meddle();
  }
  void OnEnable() override {
    EXPECT_FALSE(std::exchange(isOn, true));
    Meddle();
  }
  void OnStart() override {
    EXPECT_FALSE(std::exchange(hasStarted_, true));
    Meddle();
  }
  void OnPhysicsStep() override { Act(); }
  void OnFrame() override { Act(); }
  void OnLateFrame() override { Act(); }
  void OnTriggerEnter(engine::Collider*) override {
    crowd.contacts++;
    Act();
  }
  void OnTriggerStay(engine::Collider*) override { Act(); }
  void OnTriggerExit(engine::Collider*) override { Act(); }
  void OnDisable() override {
    EXPECT_TRUE(std::exchange(isOn, false));
    Meddle();
  }
  void OnDestroy() override {
    EXPECT_FALSE(isOn);
    crowd.awake--;
    Meddle();
  }

  bool isOn = false;

 private:
  static size_t Draw(size_t count) { return crowd.chance() % count; }

  SceneObject* Anybody() {
    // One draw in three picks the caller itself, as does a drawn meddler that is gone by now.
    const Meddler* other = Draw(3) == 0 ? nullptr : crowd.all[Draw(crowd.all.size())].Get();
    return other ? other->Object() : Object();
  }

  void Act() {
    // Steps, frames and trigger calls may reach only a component that is on and has started.
    EXPECT_TRUE(isOn && hasStarted_);
    if (Draw(8) == 0) Meddle();
  }

  Routine Later() {
    co_await NextFrame();
    EXPECT_TRUE(IsAlive());
    Meddle();
  }

  void Meddle() {
    // Half of the calls stop before they use up any of the budget.
    if (Draw(2) == 0 || crowd.deedsLeft-- <= 0) return;
    SceneObject* object = Anybody();
    Component* part =
        object->Components().empty() ? this : object->Components()[Draw(object->Components().size())];
    const bool hasRoom = crowd.all.size() < kMaxMeddlers;
    switch (Draw(16)) {
      case 0:
        return Draw(2) ? DestroyNow(object) : Destroy(object);
      case 1:
        return Draw(2) ? DestroyNow(part) : Destroy(part);
      case 2:
        return object->SetActive(false);
      case 3:
      // Switching on is twice as likely as switching off, which keeps enough of the scene running.
      case 4:
        return object->SetActive(true);
      case 5:
        return part->SetEnabled(Draw(3) > 0);
      case 6:
        // A parent from the object's own descendants would make a loop, so such a pair is skipped.
        if (SceneObject* parent = Anybody(); !parent->IsWithin(object))
          object->SetParent(parent, /*keepWorld=*/false);
        return;
      case 7:
        return object->SetParent(nullptr, /*keepWorld=*/false);
      case 8:
        if (hasRoom) Copy(object, Draw(2) ? Anybody() : nullptr);
        return;
      case 9:
        if (hasRoom && object->IsAlive()) object->Add<Meddler>();
        return;
      case 10:
        StartRoutine(Later());
        return;
      case 11:
        Delay(this, 0, [this] { Meddle(); });
        return;
      case 12:
        engine::Tween::Timer(this, 0.03f).OnComplete([this] { Meddle(); });
        return;
      case 13:
        return object->SetPosition(Vec3(Draw(5), Draw(2), Draw(5)));
      case 14:
        engine::Physics::OverlapSphere(kZero, 5, crowd.found);
        engine::FrontHitAt({540, 960});
        return;
      case 15:
        if (Draw(20) == 0) engine::LoadScene("Empty");
        if (Draw(20) == 0) object->KeepAcrossScenes();
        return;
    }
  }

  bool hasStarted_ = false;
};

using Meddling = GameTestBase;

TEST_F(Meddling, NothingThatCallbacksDoToTheSceneBreaksItsRules) {
  for (int seed = 0; seed < 8; seed++) {
    SCOPED_TRACE(seed);
    crowd = {.chance = std::mt19937(seed)};
    Relaunch();
    engine::SetContent("scenes/Empty.scene", "{}");
    for (int frame = 0; frame < 100; frame++) {
      std::erase_if(crowd.all, [](const Meddler* meddler) { return !meddler; });
      // With no deeds left, the new thing is complete before anybody can destroy it or its
      // children while they are being visited.
      crowd.deedsLeft = 0;
      if (crowd.all.size() < kMaxMeddlers / 2) {
        SceneObject* thing = Spawn(kThing);
        for (SceneObject* child : thing->Children()) child->Add<Meddler>();
        thing->Add<Meddler>();
      }
      crowd.deedsLeft = kActionsPerFrame;
      Frames();
      for (const Meddler* meddler : crowd.all) {
        if (!meddler) continue;
        const SceneObject* object = meddler->Object();
        // Whatever happened in the frame, an object is active only if it and its parent are, and a
        // meddler is on exactly when it is enabled on an active object.
        ASSERT_EQ(object->IsActive(),
                  object->IsActiveSelf() && (!object->Parent() || object->Parent()->IsActive()));
        ASSERT_EQ(meddler->isOn, meddler->IsEnabled() && object->IsActive());
      }
    }
    // Without any trigger contact the round would not have exercised those callbacks.
    EXPECT_GT(crowd.contacts, 0);
    // The budget is filled again so that meddling goes on while the game shuts down; still, each
    // one that woke must be destroyed.
    crowd.deedsLeft = kActionsPerFrame;
    Quit();
    ASSERT_EQ(crowd.awake, 0);
  }
}

}  // namespace

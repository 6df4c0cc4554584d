/*
 * Moves, hides, changes and destroys colliders and checks which contact callbacks follow, in what
 * order and how often. The ears put callbacks into words in one list that they share with the
 * fixture, so the order across listeners is kept too. HeardIn runs some frames and empties the
 * list, so an expectation covers what was heard since the last one. The final test compares a
 * listener's own set of contacts with overlap queries while the scene changes at random.
 */
#include <set>

#include "engine/scene/scenes.h"
#include "support/game_test.h"
#include "support/physics_props.h"

namespace {

using namespace props;
using engine::RigidBody;

// The list must be set before the first callback, which Listen does. Stays are counted instead of
// noted, as they come frame after frame and would drown the rest.
struct Ear : Component {
  void Note(std::string_view what, Collider* other) {
    heard->push_back(Concat(Object()->name, what, other->Object()->name));
  }
  void OnTriggerEnter(Collider* other) override {
    Note(" enters ", other);
    // The note comes first because onEnter may destroy the other object, whose name it needs.
    if (onEnter) onEnter(other);
  }
  void OnTriggerExit(Collider* other) override { Note(" leaves ", other); }
  void OnTriggerStay(Collider*) override { ++stays; }
  void OnCollisionEnter(const Collision& collision) override { Note(" hits ", collision.collider); }
  void OnCollisionExit(const Collision& collision) override { Note(" parts from ", collision.collider); }

  std::shared_ptr<std::vector<std::string>> heard;
  std::function<void(Collider*)> onEnter;
  int stays = 0;
};

class ContactsTest : public GameTestBase {
 protected:
  Ear* Listen(Component* beside) {
    Ear* ear = beside->Add<Ear>();
    ear->heard = heard_;
    return ear;
  }
  std::vector<std::string> HeardIn(int frames) {
    Frames(frames);
    return std::exchange(*heard_, {});
  }

 private:
  std::shared_ptr<std::vector<std::string>> heard_ = std::make_shared<std::vector<std::string>>();
};

TEST_F(ContactsTest, SupplyMovedAwayAndBackGivesOneExitAndOneEnter) {
  Ear* worker = Listen(Character("worker", kZero));
  SceneObject* supply = Trigger("supply", kUp)->Object();
  EXPECT_THAT(HeardIn(250), ElementsAre("worker enters supply"));
  EXPECT_EQ(worker->stays, 250);

  supply->SetPosition({0, -99, 0});
  EXPECT_THAT(HeardIn(5), ElementsAre("worker leaves supply"));
  supply->SetPosition(kUp);
  EXPECT_THAT(HeardIn(5), ElementsAre("worker enters supply"));
}

TEST_F(ContactsTest, HouseOverHouseLeavesBeforeItEntersAndTheHiddenOneHearsNothing) {
  SceneObject* houseB = Node("B", kZero);
  Listen(Trigger("room B", kUp, kOne, houseB));
  HeardIn(1);
  houseB->SetActive(false);
  SceneObject* houseA = Node("A", kZero);
  Listen(Trigger("room A", kUp, kOne, houseA));
  Listen(Character("player", kZero));
  HeardIn(1);

  houseA->SetActive(false);
  houseB->SetActive(true);
  // The leave comes before the enters, so the player is not in two houses at once. Room A has an
  // ear as well, but it is hidden and reports no leave of its own.
  EXPECT_THAT(HeardIn(1),
              ElementsAre("player leaves room A", "room B enters player", "player enters room B"));

  // A room that is hidden and shown again within a frame ends its contacts and begins new ones.
  houseB->SetActive(false);
  houseB->SetActive(true);
  EXPECT_THAT(HeardIn(1),
              ElementsAre("player leaves room B", "room B enters player", "player enters room B"));
}

TEST_F(ContactsTest, ABodyHearsItsChildsTriggerButABareCapsuleDoesNot) {
  for (const bool withBody : {true, false}) {
    Component* role = Character("role", kZero);
    if (withBody) role->Add<RigidBody>();
    Listen(role);
    Listen(Trigger("detector", {0, 1, 0.5f}, kOne, role->Object()));
    Collider* other = withBody ? Trigger("station", {0, 1, 1.2f}) : Box("sofa", {0, 1, 1.2f});
    if (withBody) {
      // With a body on the role, the trigger of its child counts as part of it and both are told.
      // Without one, just the child is.
      EXPECT_THAT(HeardIn(20), ElementsAre("detector enters station", "role enters station"));
    } else {
      EXPECT_THAT(HeardIn(20), ElementsAre("detector enters sofa"));
    }
    DestroyNow(role->Object());
    DestroyNow(other->Object());
  }
}

TEST_F(ContactsTest, EveryWayOfLeavingIsReportedOnce) {
  const std::pair<const char*, std::function<void(Collider*)>> ways[] = {
      {"switched off", [](Collider* area) { area->SetEnabled(false); }},
      {"hidden", [](Collider* area) { area->Object()->SetActive(false); }},
      {"destroyed", [](Collider* area) { Destroy(area->Object()); }},
      {"collider destroyed", [](Collider* area) { DestroyNow(area); }},
      {"hidden, then destroyed",
       [](Collider* area) {
         // Two endings of the same contact in a row must give one leave, not two.
         area->Object()->SetActive(false);
         DestroyNow(area);
       }},
      {"shrunk", [](Collider* area) { area->Object()->SetLocalScale(kZero); }},
      {"made solid", [](Collider* area) { area->SetTrigger(false); }},
      {"on a layer apart", [](Collider* area) { area->Object()->SetLayer(engine::LayerNumber("UI_3D")); }},
      {"picked up", [](Collider* area) { area->Object()->SetParent(engine::FindInScene("player")); }},
  };
  Listen(Character("player", kZero));
  // What a way leaves behind, such as the area made solid, stays in the scene for the later rows
  // and must keep silent in them.
  for (const auto& [name, leave] : ways) {
    SCOPED_TRACE(name);
    Collider* area = Trigger("area", {0.5f, 1, 0});
    EXPECT_THAT(HeardIn(2), ElementsAre("player enters area"));
    leave(area);
    EXPECT_THAT(HeardIn(3), ElementsAre("player leaves area"));
  }
}

TEST_F(ContactsTest, SceneryReportsNothingAndNeitherDoesTheEndOfTheScene) {
  Listen(Trigger("area", kUp));
  Box("shed", kUp);
  EXPECT_THAT(HeardIn(2), IsEmpty());
  Listen(Character("player", kZero));
  EXPECT_THAT(HeardIn(2), testing::SizeIs(2));
  Quit();
  Relaunch();
  // Contacts were open when the scene ended, and no leaves may come from that, neither at the end
  // nor after the relaunch.
  EXPECT_THAT(HeardIn(1), IsEmpty());
}

TEST_F(ContactsTest, AListenerMayDestroyWhatItMeets) {
  Listen(Character("player", kZero))->onEnter = [](Collider* coin) { DestroyNow(coin->Object()); };
  Listen(Trigger("a", kUp));
  Listen(Trigger("b", kUp));
  // The leave follows even though the coin is gone, and it comes before b is entered. The coins
  // have ears too but do not get to report the player, as his callback destroys them first.
  EXPECT_THAT(HeardIn(3),
              ElementsAre("player enters a", "player leaves a", "player enters b", "player leaves b"));
}

TEST_F(ContactsTest, StaysGoOnForASleepingBody) {
  Slab();
  RigidBody* piece = DynamicBox("piece", {0, 0.5f, 0});
  Ear* collector = Listen(Trigger("collector", kUp));
  RunFor(2);
  ASSERT_TRUE(piece->IsSleeping());
  collector->stays = 0;
  // The enter dates from the two seconds before, which ran without HeardIn.
  EXPECT_THAT(HeardIn(10), ElementsAre("collector enters piece"));
  EXPECT_EQ(collector->stays, 10);
}

TEST_F(ContactsTest, AHammerHitsATileAndTheLooseTileItsNeighbour) {
  std::vector<RigidBody*> tiles;
  for (const int i : {0, 1, 2}) {
    tiles.push_back(DynamicBox(Concat("tile", i), {i, 0, 0}, {1, 0.1f, 1}));
    tiles.back()->SetKinematic(true);
    tiles.back()->SetUseGravity(false);
    Listen(tiles.back());
  }
  SceneObject* hammer = Box("hammer", kUp, Vec3(0.2f), Node("hand", kZero))->Object();
  EXPECT_THAT(HeardIn(10), IsEmpty());

  hammer->Parent()->SetPosition({0, -0.86f, 0});
  // The hammer comes down to 0.14 and its underside to 0.04, just below the tile's top at 0.05.
  EXPECT_THAT(HeardIn(10), ElementsAre("tile0 hits hammer"));
  hammer->Parent()->SetPosition(kZero);
  EXPECT_THAT(HeardIn(10), ElementsAre("tile0 parts from hammer"));

  tiles[0]->SetKinematic(false);
  // The tiles lie edge to edge, and while all three were kinematic their touching went unreported.
  // Now that tile0 is loose, its contact with tile1 counts, while tile1 and tile2 are still both
  // kinematic.
  EXPECT_THAT(HeardIn(1), ElementsAre("tile0 hits tile1", "tile1 hits tile0"));
  EXPECT_THAT(HeardIn(50), IsEmpty());
}

// Keeps track of the colliders that it is inside.
struct Guest : Component {
  // A second enter without an exit between, or an exit without an enter, fails here. The pointers
  // are just compared, so it does no harm if a collider is already gone.
  void OnTriggerEnter(Collider* other) override { EXPECT_TRUE(inside.insert(other).second); }
  void OnTriggerExit(Collider* other) override { EXPECT_EQ(inside.erase(other), 1u); }
  std::set<Collider*> inside;
};

TEST_F(ContactsTest, EntersAndExitsKeepUpWithWhateverHappensToTheScene) {
  Slab();
  Guest* guest = Trigger("guest", kUp, Vec3(3))->Add<Guest>();
  guest->Add<RigidBody>()->SetKinematic(true);
  std::array<Ref<SceneObject>, 16> things;
  // Gives the slot itself, so that a new thing can be put where a destroyed one has left it empty.
  const auto any = [&]() -> Ref<SceneObject>& { return things[Random::Range(0, 16)]; };
  const std::function<void(SceneObject*)> changes[] = {
      [](SceneObject* thing) { thing->SetPosition(kUp * 3.0f + Random::InsideSphere() * 3.0f); },
      [](SceneObject* thing) { thing->SetLocalScale(Vec3(Random::Range(0, 3) * 0.5f)); },
      [](SceneObject* thing) { thing->SetActive(!thing->IsActiveSelf()); },
      [](SceneObject* thing) { thing->Add<RigidBody>()->SetKinematic(Random::Value() < 0.3f); },
      [](SceneObject* thing) {
        thing->GetOrAdd<engine::SphereCollider>()->SetTrigger(Random::Value() < 0.5f);
      },
      [](SceneObject* thing) { DestroyNow(thing->Get<RigidBody>()); },
      [](SceneObject* thing) { Destroy(thing->Get<Collider>()); },
      [](SceneObject* thing) { Destroy(thing); },
      [&](SceneObject* thing) {
        if (SceneObject* parent = any(); !parent || !parent->IsWithin(thing))
          thing->SetParent(parent, /*keepWorld=*/false);
      },
  };

  std::vector<Collider*> found;
  for (int round = 0; round < 1500; ++round) {
    for (int i = 0; i < 3; ++i) {
      Ref<SceneObject>& thing = any();
      if (!thing) thing = Box("thing", kUp * 2.0f + Random::InsideSphere())->Object();
      changes[Random::Range(0, static_cast<int>(std::size(changes)))](thing);
      // Now and then physics gets to see the state between two changes, and otherwise just their
      // sum.
      if (Random::Value() < 0.2f) engine::Physics::PushTransforms();
    }
    Frames(2);
    // The guest reaches 1.5 from its centre. What touches the box of 1.48 must be in its set, and
    // what is in its set must touch the box of 1.52. In the gap between, either answer will do.
    for (const auto& [half, allInside] : {std::pair(1.48f, true), std::pair(1.52f, false)}) {
      engine::Physics::OverlapBox(kUp, Vec3(half), kNoRotation, found);
      // std::ranges::includes needs both ranges sorted alike, which two sets of pointers are.
      std::set<Collider*> near(found.begin(), found.end());
      near.erase(guest->Get<Collider>());
      ASSERT_TRUE(allInside ? std::ranges::includes(guest->inside, near)
                            : std::ranges::includes(near, guest->inside))
          << round;
    }
  }
}

}  // namespace

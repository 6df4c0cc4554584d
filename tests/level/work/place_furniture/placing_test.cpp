// Tests placing the new furniture of days 3, 12, 20 and 28.
#include <map>

#include "engine/graphics/renderer.h"
#include "engine/host/screen.h"
#include "engine/physics/collider.h"
#include "level/level_goods.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/cart_tools_logic.h"
#include "level/roles/move_to_target.h"
#include "level/roles/role_tools_data.h"
#include "level/work/place_furniture/box_carrier.h"
#include "level/work/place_furniture/step_transport_furniture.h"
#include "support/day_test.h"
#include "support/tables.h"

namespace {

using engine::MeshRenderer;
using testing::Pair;

constexpr int kPlanter = 12;  // a slot of day 3, at the front

class PlacingTest : public DayTest {
 protected:
  // The cast to a reference throws if the current step is of another kind, so a wrong day fails
  // here at once.
  static Step_TransportFurniture& Placing() { return dynamic_cast<Step_TransportFurniture&>(Step()); }
  static int Held() { return Player().Need<BoxCarrier>()->HeldCount(); }
  static int InStack() { return Placing().outerFurnitureRootTrans->ChildCount(); }
  static SceneObject& Slot(int index) { return *Level().gardenLogic->currStepTs->NeedChild(index); }
  // The flag makes the lookup include inactive objects, since the renderer of an empty slot is
  // switched off but must still be found.
  static bool IsSeen(const SceneObject& slot) {
    return slot.NeedChild("家具")->NeedInChildren<MeshRenderer>(true)->IsActive();
  }

  // The player is set down rather than walked, so no trigger on the way is touched.
  void StepTo(Vec3 place, float seconds) {
    Player().Object()->SetPosition(place);
    RunFor(seconds);
  }
  // The first box comes at once and the second within 0.8 seconds, so a player on foot leaves with
  // a full load of two.
  void Fetch() { StepTo(Placing().addToolsTriggerObj->Position(), 0.8f); }
  // A point at the slot's front edge, where the trigger in the player's hands touches it.
  static Vec3 Before(const SceneObject& slot) {
    const Bounds reach = slot.NeedChild("放家具触发器接收器")->Need<Collider>()->WorldBounds();
    // The point lies 0.2 inside the near edge of the receiver and on the ground, so the player
    // stays in front of the piece.
    return {reach.Centre().x, 0, reach.min.z + 0.2f};
  }
};

TEST_F(PlacingTest, BoxesGoFromThePalletThroughHisHandsIntoFurniture) {
  Begin(3);
  const int boxes = Goods();
  std::map<int, int> layers;
  // Boxes are grouped by height in steps of 0.38, one step for a layer. Nine fill the bottom layer
  // and the rest lie on the second, which holds for 10 to 18 boxes.
  for (const SceneObject* box : Placing().outerFurnitureRootTrans->Children())
    ++layers[ToInt(box->Position().y / 0.38f)];
  EXPECT_THAT(layers, ElementsAre(Pair(0, 9), Pair(1, boxes - 9)));

  StepTo(Before(Slot(kPlanter)), 0.7f);
  EXPECT_FALSE(IsSeen(Slot(kPlanter))) << "the player came with empty hands";

  StepTo(Placing().addToolsTriggerObj->Position(), 0.08f);
  EXPECT_EQ(Held(), 1) << "the first box must come at once";
  RunFor(0.7f);
  EXPECT_EQ(Held(), 2);
  EXPECT_EQ(InStack(), boxes - 2);
  EXPECT_EQ(Player().roleToolsField->handParentTrans->ChildCount(), 2) << "no flying copy is left";
  EXPECT_TRUE(Hud().isShownRoleHeadInfo());
  // Stepping off the pad hides the notice of full hands, and coming back with the same load must
  // show it again.
  StepTo(Placing().addToolsTriggerObj->Position() + Vec3(2.2f, 0, 0.4f), 2);
  EXPECT_FALSE(Hud().isShownRoleHeadInfo());
  Fetch();
  EXPECT_TRUE(Hud().isShownRoleHeadInfo()) << "the player came back with full hands";
  StepTo(Placing().addToolsTriggerObj->Position() + Vec3(2.2f, 0, 0.4f), 0.1f);
  Walk("s", 0.25f);
  KeepPicture("placing_carries");

  StepTo(Before(Slot(kPlanter)), 0.08f);
  EXPECT_EQ(Held(), 1) << "the box must jump at once";
  // The slot is marked as taken when the box leaves the hands, while the furniture is still
  // unseen. This keeps a second box from being sent to it during the flight.
  EXPECT_TRUE(
      Step().stepJudgeInteractionUseObjList[0]->IsInteracted(Slot(kPlanter).NeedChild("家具位置提示")));
  EXPECT_FALSE(IsSeen(Slot(kPlanter)));
  RunFor(0.6f);
  KeepPicture("placing_unpacks");
  EXPECT_TRUE(IsSeen(Slot(kPlanter)));
  EXPECT_FALSE(Slot(kPlanter).NeedChild("家具位置提示")->IsActive());
  // The day's drop is split evenly by whole-number division: a drop of 100 over 12 boxes would pay
  // 8 for the first one.
  EXPECT_EQ(GoldManager::instance->levelGetGold, ToInt(TableNumber("新关卡表", 3, "drop")) / boxes);

  Fetch();
  StepTo(Before(Slot(kPlanter)), 0.7f);
  EXPECT_EQ(Held(), 2) << "a slot must only take one box";
  Walk("w", 1);
  EXPECT_LT(Player().Object()->Position().z, Slot(kPlanter).Position().z)
      << "the player walked through the planter";
}

TEST_F(PlacingTest, ABoxOnItsWayToHisHandsCanAlreadyBePlacedOrReturned) {
  Begin(3);
  const SceneObject& hands = *Player().roleToolsField->handParentTrans;
  // Stops as soon as a box is flying towards the hands, so the steps that follow meet it in
  // mid-air.
  const auto takeOne = [&] {
    Player().Object()->SetPosition(Placing().addToolsTriggerObj->Position());
    return RunUntil([&] { return hands.GetInChildren<MoveToTarget>() != nullptr; }, 1);
  };
  ASSERT_TRUE(takeOne());
  StepTo(Before(Slot(kPlanter)), 1);
  EXPECT_EQ(Placing().m_currentFurnitureCount, 1);
  EXPECT_EQ(hands.ChildCount(), Held()) << "no flying copy is left";

  ASSERT_TRUE(takeOne());
  auto* cart = Spawn(R"({"like": "Assets/Game/Role/工具车_1.prefab"})")->NeedInChildren<CartToolsLogic>();
  // The cart has to hang on the player and be set up before it becomes the player's tool; the step
  // is told last and then moves the load over.
  cart->Object()->Parent()->SetParent(Player().Object(), /*keepWorld=*/false);
  cart->InitToolCart();
  Player().InitTools(ERoleModelType::ToolCart, cart);
  Step().UpgradeRoleAndToolCart();
  // Nothing may stay behind under the old hands, not even the box that was still flying there. The
  // cart's children must match the held count.
  EXPECT_EQ(hands.ChildCount(), 0);
  ASSERT_GE(cart->handParentTrans->ChildCount(), 1);
  EXPECT_EQ(cart->handParentTrans->ChildCount(), Held());
  EXPECT_TRUE(cart->handParentTrans->NeedChild(0)->IsActive() && cart->transportObj->IsActive());
}

TEST_F(PlacingTest, APlayerInASlotHopsOutOfThePiecesWay) {
  Begin(3);
  Fetch();
  // The player stands 0.1 beside the slot's centre, right where the piece is about to appear.
  StepTo(Slot(kPlanter).Position() + kRight * 0.1f, 0.7f);
  ASSERT_TRUE(IsSeen(Slot(kPlanter)));
  const Vec3 waist = Player().Object()->Position() + kUp * 0.5f;
  // The distance from waist height to the collider shows that the player is outside the piece, and
  // the height check that the player did not end up on top of it.
  EXPECT_GT(Distance(Slot(kPlanter).NeedChild("家具")->Need<Collider>()->ClosestPoint(waist), waist), 0.15f);
  EXPECT_NEAR(waist.y, 0.5f, 0.05f);
}

TEST_F(PlacingTest, APlayerAtAPiecesVeryEdgeHopsClearToo) {
  Begin(3);
  Fetch();
  const auto* box = Slot(kPlanter).NeedChild("家具")->Need<engine::BoxCollider>();
  // The point is worked out in the collider's own space, 0.03 in front of its near face: for a
  // depth of 1 that is 0.53 from the centre. The player's middle is then outside the piece while
  // the body still overlaps it.
  const Vec3 edge = box->Object()->ToWorld(box->Centre() - kForward * (box->Size().z / 2 + 0.03f));
  StepTo(Flat(edge), 0.7f);
  ASSERT_TRUE(IsSeen(Slot(kPlanter)));
  const Vec3 waist = Player().Object()->Position() + kUp * 0.5f;
  EXPECT_GT(Distance(box->ClosestPoint(waist), waist), 0.15f);
  EXPECT_NEAR(waist.y, 0.5f, 0.05f);
}

TEST_F(PlacingTest, APlayerBetweenTwoSlotsStaysOnTheGround) {
  Begin(12);
  const SceneObject &one = Slot(13), &other = Slot(23);  // a third of a metre apart
  Fetch();
  // The midpoint reaches both slots, so one load of two fills them together and both pieces push
  // at the player. The pushes must not add up to a lift.
  StepTo(Lerp(one.Position(), other.Position(), 0.5f), 1);
  ASSERT_TRUE(IsSeen(one) && IsSeen(other));
  EXPECT_NEAR(Player().Object()->Position().y, 0, 0.05f);
}

TEST_F(PlacingTest, InARoomTheBoxesStandBesideTheDoor) {
  Begin(3);
  Src_LevelNode& room = *SceneObject::Create("room")->Add<Src_LevelNode>();
  // The room serves as its own door at the origin, so the expected places can be read as plain
  // offsets: the pad ends 2 to the left of the door and the boxes stand further left.
  room.doorObj = room.Plane_OriginPlane = room.Object();
  LevelConfigData::Init(1);
  // Two named nodes stand for two pieces of furniture, which gives a stack of two boxes.
  LevelConfigData::Add({.houseConfig = std::make_shared<HouseConfig>(),
                        .newFurnitureParentTrans = Spawn(R"({"nodes": [{"name": "a"}, {"name": "b"}]})")});
  Step_TransportFurniture& indoors = *room.Add<Step_TransportFurniture>();
  indoors.levelNode = &room;
  indoors.InitConfTools();
  ASSERT_EQ(indoors.outerFurnitureRootTrans->ChildCount(), 2);
  const Bounds area = indoors.addToolsTriggerObj->Need<Collider>()->WorldBounds();
  EXPECT_NEAR(area.max.x, -2, 0.001f);
  EXPECT_LT(indoors.outerFurnitureRootTrans->NeedChild(1)->Position().x, area.min.x);

  Fetch();
  // Completing the step furnishes slots that no box has reached and empties the hands. Slot 0 was
  // not served by the player, so it shows this.
  Placing().TransportFurnitureComplete();
  EXPECT_TRUE(IsSeen(Slot(0)) && Held() == 0);
  EXPECT_FALSE(Step().stepJudgeInteractionUseObjList[0]->IsHaveUnInteractedObj());
}

TEST_F(PlacingTest, OnTheNextDayAllOfItStandsAndIsSolid) {
  Begin(4);
  const SceneObject& set = *Level().gardenLogic->GardenContainerTs()->NeedChild("放家具");
  for (const SceneObject* piece : set.Children()) EXPECT_TRUE(piece->IsActive() && piece->Get<Collider>());
  const Vec3 bench = set.NeedChild(kPlanter)->Position();
  // Starts 1 in front of the piece and walks straight at it; without a solid collider the player
  // would pass its centre.
  StepTo(bench - kForward, 0.1f);
  Walk("w", 1);
  EXPECT_LT(Player().Object()->Position().z, bench.z);
}

// The parameters are the day and the random seed.
class EverySet : public PlacingTest, public testing::WithParamInterface<std::tuple<int, int>> {};

// A helper who arrives with empty hands must leave the slot to others, and no piece may block the way to a
// slot.
TEST_P(EverySet, IsPlacedToTheLastPieceByTheWholeParty) {
  const auto [day, seed] = GetParam();
  ASSERT_TRUE(OpenDay(day, Party::Everybody));
  // Seeding after the day has opened keeps random draws made during loading from shifting the run.
  Random::Seed(seed);
  LetHimWork();
  EXPECT_EQ(Placing().totalCount, LevelGoods());
  ASSERT_TRUE(WorkUntil([] { return Step().IsMainBarProgress100(); })) << Where();
  RunFor(1);

  std::vector<Bounds> taken;
  for (const SceneObject* slot : Level().gardenLogic->currStepTs->Children()) {
    EXPECT_TRUE(IsSeen(*slot)) << slot->name;
    const Bounds box = slot->NeedChild("家具")->Need<Collider>()->WorldBounds();
    // Each piece is compared with those before it, so every pair is checked once: 3 pieces need 0
    // + 1 + 2 comparisons.
    for (const Bounds& other : taken) EXPECT_FALSE(box.Intersects(other)) << slot->name;
    taken.push_back(box);
  }
  // What follows sets up a wide view for a picture and checks nothing.
  if (!PicturesAreKept()) return;
  engine::Screen::SetSize(1000, 800);
  Spawn(R"({"turn": [50, 0, 0], "components": [{"type": "VirtualCamera"}]})")
      ->SetPosition(Vec3(0, 14.5f, Slot(0).Position().z - 17.5f));
  RunFor(3);
  KeepPicture(Concat("placing_day_", day));
}

// Range leaves out its end, so seeds 1 to 4 run on four days, 16 runs in all.
INSTANTIATE_TEST_SUITE_P(DaysAndSeeds, EverySet,
                         testing::Combine(testing::Values(3, 12, 20, 28), testing::Range(1, 5)));

TEST_F(GameTestBase, MoveToTargetCatchesATargetThatMovesAway) {
  const Ref<SceneObject> target = SceneObject::Create("target"), flier = SceneObject::Create("flier");
  int calls = 0;
  flier->Add<MoveToTarget>()->StartMove(target, 5, 0.001f, [&] { ++calls; });
  for (int frame = 1; frame <= 12; ++frame) {
    // The target moves on by 1 in every frame. The flier must not have arrived by the ninth frame,
    // yet has to sit exactly on the target by the twelfth.
    target->SetPosition(kRight * static_cast<float>(frame));
    Frames();
    if (frame == 9) EXPECT_EQ(calls, 0);
  }
  EXPECT_EQ(flier->Position(), target->Position());
  // Arrival does not stop the movement, so the callback comes again while the flier stays on its
  // target.
  EXPECT_GE(calls, 2) << "the caller must end the flight";
}

}  // namespace

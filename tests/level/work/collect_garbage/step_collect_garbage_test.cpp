// Tests the work of day 2: vacuuming garbage into bags and throwing them into the can.
#include "level/work/collect_garbage/step_collect_garbage.h"

#include "characters/staff_ai_base.h"
#include "engine/painting/paintable.h"
#include "framework/tag_layer.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config_data.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/garbage_bag_manager.h"
#include "level/roles/role_tools_data.h"
#include "support/handwork_test.h"

namespace {

using engine::RigidBody;

// Sucks up garbage by standing before it or by direct calls, and follows it from the floor into
// the bags and on to the can. Take empties WaitCollectedItems from the back, the bag manager packs
// eight pieces to a bag, and RecoverGoods or PullGarbage throws the bags. Bagging a piece earns
// half of its progress, throwing it the other half. SetUp loads the day, and a failed load there
// keeps the test body from running. GarbageDay opens its own day, with the whole party.
class Vacuuming : public HandworkTest {
 protected:
  void SetUp() override { ASSERT_TRUE(Arrive(2)); }

  static Step_CollectGarbage& Work() { return dynamic_cast<Step_CollectGarbage&>(Step()); }
  static GarbageBagManager& Bags() { return *Player().Need<GarbageBagManager>(); }
  // Here alpha counts the clean texels, out of 256 * 256 for the whole floor.
  static int CleanTexels() { return Container().NeedInChildren<engine::Paintable>()->Count().a; }

  // Relies on RemoveFragment taking the piece out of the list at once; the list must hold at least
  // as many pieces as are asked for.
  static void Take(int pieces) {
    while (pieces-- > 0) Work().RemoveFragment(Work().WaitCollectedItems.back());
  }
  // A bag that has been destroyed counts as not shown, so the copied list can outlive its bags.
  static int CountShown(const std::vector<Ref<SceneObject>>& bags) {
    return std::ranges::count_if(bags, [](const SceneObject* bag) { return bag && bag->IsActive(); });
  }
};

TEST_F(Vacuuming, APieceAtTheMouthIsSuckedInWithinATenthOfASecond) {
  const Ref<SceneObject> piece = Container().NeedChild("garbageContainer")->Child(0);
  const int clean = CleanTexels();
  StandAt(piece->Position() - kForward * 1.3f);
  Frames(2);
  // Being sucked in shows as a change of parent: the piece now hangs below the port of the vacuum.
  EXPECT_TRUE(piece->IsWithin(Player().roleToolsField->vacuumPortObj));
  EXPECT_TRUE(Sounds("吸落叶") && Sounds("垃圾袋生成"));
  EXPECT_TRUE(Player().roleToolsField->vacuumParticleObj->IsActive());
  EXPECT_GT(Hud().MainBarProgress(), 0);
  EXPECT_GT(CleanTexels(), clean + 200);

  RunFor(1);  // the motor runs on for a moment
  EXPECT_FALSE(piece->IsActive() || Sounds("吸落叶"));
}

TEST_F(Vacuuming, LooseLeavesGoWhereTheMouthPassesAndTheRestWithTheLastPiece) {
  const Ref<SceneObject> litter = Container().NeedInChildren("litter");
  const auto lying = [&] { return std::ranges::count_if(litter->Children(), &SceneObject::IsActive); };
  StandAt(litter->NeedChild(0)->Position() - kForward * 1.3f);
  RunFor(0.4f);
  EXPECT_FALSE(litter->NeedChild(0)->IsActive());
  // Fewer than twelve leaves may go, so the mouth clears its surroundings and not the whole floor.
  EXPECT_GT(lying(), litter->ChildCount() - 12);
  Take(static_cast<int>(Work().WaitCollectedItems.size()));
  RunFor(1.2f);
  EXPECT_EQ(lying(), 0);
}

TEST_F(Vacuuming, FullBagsLeaveAPieceLyingUntilTheyAreInTheCan) {
  const int most = FloorToInt(Player().capacity);
  const size_t left = Goods() - most;
  // The amounts add up: 1 and 8 pieces need one bag, 9 need a second. The last row fills up to the
  // capacity, so 32 would take 23 more and end with four bags.
  for (const auto& [pieces, bags] : {std::pair(1, 1), {7, 1}, {1, 2}, {most - 9, most / 8}}) {
    Take(pieces);
    EXPECT_EQ(Bags().GarbageBagCount(), bags);
  }
  EXPECT_EQ(Bags().GarbageBagInfo(), Concat(most, "/", most));
  const Vec3 beforeAPiece = Work().WaitCollectedItems[0]->Position() - kForward;
  Work().m_judgeInteractionUseObj->RemoveObj(Work().WaitCollectedItems[0]);  // as a companion does on arrival
  StandAt(beforeAPiece);
  EXPECT_EQ(Work().WaitCollectedItems.size(), left);
  // The piece whose entry was removed must be registered again, or nobody could find it once there
  // is room.
  EXPECT_EQ(Work().m_judgeInteractionUseObj->objDic().size(), left);
  EXPECT_TRUE(Hud().isShownRoleHeadInfo());
  EXPECT_FALSE(Player().ArrowTrans->IsActive());
  // The pieces are only bagged, hence the half; the throw below brings the rest.
  EXPECT_FLOAT_EQ(Work().progress, ShareOf(most, Goods()) / 2);

  Work().RecoverGoods(&Player(), true);
  EXPECT_FLOAT_EQ(Work().progress, ShareOf(most, Goods()));
  EXPECT_EQ(GoldManager::instance->levelGetGold, Pay() * most / Goods());
  // He hasn't moved, so with empty bags the piece before him must go now.
  Frames(2);
  EXPECT_LT(Work().WaitCollectedItems.size(), left);
}

TEST_F(Vacuuming, TheLastPieceCleansTheWholeFloorAndOneThatFallsOutIsNotMissed) {
  Work().WaitCollectedItems[5]->SetPosition({0, -5, 0});
  Work().WaitCollectedItems[6]->SetPosition({1, -5, 0});
  Frames(2);
  // Pieces that have fallen below the floor leave the total, or the work could never be finished.
  ASSERT_EQ(Work().totalCrashTileFragmentCount, Goods() - 2);
  Take(Goods() - 2);
  EXPECT_EQ(Work().progressPart1, 0.5f);
  RunFor(1);
  EXPECT_EQ(CleanTexels(), 256 * 256);
}

TEST_F(Vacuuming, AtTheCanTheLastPieceIsThrownToo) {
  StandAt(Step().gardenLogic->currGabageBarrelAreaTs->NeedChild("触发区域")->Position());
  Take(static_cast<int>(Work().WaitCollectedItems.size()));
  // Within reach of the can nothing may stay in the bags, as he would have no reason to come back.
  EXPECT_EQ(Bags().CollectedCrashTilesCount(), 0);
  EXPECT_EQ(Work().progress, 1);
}

TEST_F(Vacuuming, BagsFollowThePathRoundACornerAndRestWhenHeDoes) {
  const Vec3 corner = Container().Position() + Vec3(0, 0, 7);  // on the lawn
  StandAt(corner - kForward * 3.f);
  // Four bags of eight pieces.
  Take(32);
  // Moves him by a fixed way per frame, so the path doesn't depend on his speed or the controls.
  const auto slide = [&](Vec3 direction, int steps, float step = 0.05f) {
    while (steps-- > 0) {
      Player().Object()->SetPosition(Player().Object()->Position() + direction * step);
      Frames();
    }
  };
  // 60 steps of 0.05 bring him exactly to the corner, and 30 more take him 1.5 to the right.
  slide(kForward, 60);
  slide(kRight, 30);
  const std::vector<Ref<SceneObject>> bags = Bags().garbageBag_list;
  // The first bag is already round the corner and the last is still before it. Bags that cut the
  // corner would be off both lines.
  EXPECT_NEAR(bags[0]->Position().z, corner.z, 0.01f);
  EXPECT_NEAR(bags[3]->Position().x, corner.x, 0.01f);
  EXPECT_NEAR(Distance(bags[2]->Position(), bags[3]->Position()), 0.6f, 0.15f);

  for (int step = 0; step < 40; ++step) {
    const Vec3 before = bags[0]->Position();
    slide(kRight, 1, 0.004f);
    EXPECT_NEAR(Distance(bags[0]->Position(), before), 0.004f, 0.002f)
        << "the bags must follow a slow player smoothly";
  }

  const Vec3 last = bags[3]->Position();
  // The bags move each frame, so this must not allocate.
  EXPECT_EQ(CountAllocations([&] { Bags().OnFrame(); }), 0);
  RunFor(0.5f);
  EXPECT_EQ(bags[3]->Position(), last);
}

TEST_F(Vacuuming, ALongThrowHurriesAndNoSecondThrowOrEndStrandsABag) {
  // Each call makes a bag of its own. The list is returned as a copy, so the bags can be followed
  // after the manager has let go of them.
  const auto fill = [](int bags) {
    for (int i = 0; i < bags; ++i) Bags().AddToGarbageBag(SceneObject::Create("piece"), 1, true);
    return Bags().garbageBag_list;
  };
  const auto first = fill(20);
  // Twenty bags take 2 seconds, five take 0.5. A second call finds nothing left to throw and
  // returns 0.
  EXPECT_FLOAT_EQ(Bags().PullGarbage(), 2);
  EXPECT_EQ(Bags().PullGarbage(), 0);
  RunFor(0.56f);
  EXPECT_EQ(CountShown(first), 19);
  EXPECT_AT(first[0]->Position(), Bags().trush_can->Position());

  // New bags are filled and thrown while the first throw is still under way; neither may leave a
  // bag behind.
  const auto second = fill(5);
  EXPECT_FLOAT_EQ(Bags().PullGarbage(), 0.5f);
  RunFor(1.4f);  // the twentieth bag leaves 1.7 s after the start and flies for 0.13 s
  EXPECT_EQ(CountShown(first) + CountShown(second), 0);

  const auto third = fill(12);
  Bags().PullGarbage();
  RunFor(0.25f);
  // Ends the throw halfway; bags that have not left yet must vanish too.
  Bags().Clear();
  RunFor(0.6f);
  EXPECT_EQ(CountShown(third), 0);
}

TEST_F(Vacuuming, EachRankBringsAnotherPackAndAWiderMouth) {
  Walk("s", 0.5f);  // the player picks up the tool
  const RoleToolsData& tools = *Player().roleToolsField;
  for (int rank = 2; rank <= 3; ++rank) {
    // Holds the old mesh, so that it can be compared after the upgrade has replaced the model.
    const engine::SharedMesh pack = tools.vacuumBagObj->NeedInChildren<engine::Renderer>()->GetMesh();
    const float mouth = Bags().cleaner_trans->WorldScale().x, fan = tools.RecycleTrashChecker->WorldScale().x;
    GameData::AddToolLevelById(EToolsType::吸尘器, 5);
    Frames();
    EXPECT_TRUE(tools.vacuumBagObj->IsActive() && tools.RecycleTrashChecker->IsActive());
    EXPECT_NE(tools.vacuumBagObj->NeedInChildren<engine::Renderer>()->GetMesh(), pack);
    EXPECT_GT(Bags().cleaner_trans->WorldScale().x, mouth);
    EXPECT_GT(tools.RecycleTrashChecker->WorldScale().x, fan);
  }
}

TEST_F(Vacuuming, OnTheCartItsOwnNozzleSucksAndDustFillsItsHopper) {
  Take(9);
  const CartToolsLogic& cart = *MountCart();
  StandAt(Work().WaitCollectedItems[0]->Position() - kForward * 2.f);
  EXPECT_GT(Bags().CollectedCrashTilesCount(), 9);
  EXPECT_TRUE(Bags().cleaner_trans->IsWithin(cart.vacuumPortObj));

  auto* dust = Player().Add<DustBagManager>();
  // Capacity and way of moving are set before Init.
  dust->garbageBagCapacity = 10;
  dust->moveType = EMoveType::Static;
  dust->Init(MainGameScene::instance->houseGeneractor->levelConfig->template_GarbageBag, nullptr, &Player());
  // The last amount alone exceeds what three bags of 10 hold, so the count must stop at three.
  for (const int amount : {5, 10, 11, 32}) dust->CollectDust(amount);
  ASSERT_EQ(dust->GarbageBagCount(), 3);
  EXPECT_TRUE(dust->IsFull() && dust->garbageBag_list[2]->IsWithin(cart.backParentTrans));
  // The bags are stacked in the hopper, so the third lies higher than the first.
  EXPECT_GT(dust->garbageBag_list[2]->Position().y, dust->garbageBag_list[0]->Position().y + 0.5f);
}

TEST_F(Vacuuming, OnlyTwoHundredWokenPiecesFallAndThoseAtRestAreFixed) {
  std::vector<RigidBody*> pieces;
  for (int i = 0; i < 201; ++i) {
    // Rows of twenty, 0.3 apart. The division by 20 is a whole one: piece 45 gets x 5 * 0.3 - 3 =
    // -1.5 and z 2 * 0.3 - 7 = -6.4.
    RigidBody* piece = pieces.emplace_back(
        props::DynamicBox("piece", {i % 20 * 0.3f - 3, 0.05f, i / 20 * 0.3f - 7}, Vec3(0.1f)));
    piece->SetKinematic(true);
    piece->Object()->SetLayer(TagLayer::layer_PHY_Player_Interact());
    // Each piece enters twice. If repeats counted, the limit of 200 would be reached after half of
    // the pieces.
    for (int again = 0; again < 2; ++again) Work().SelfOnTriggerEnterRB(piece->Need<Collider>(), &Player());
  }
  // The 201st piece pushes out the oldest, which is fixed again; the second is still free.
  EXPECT_TRUE(pieces[0]->IsKinematic() && !pieces[1]->IsKinematic());
  RunFor(1.5f);
  // Only this piece is moving when the routine starts, so it alone may stay in the list.
  pieces[7]->SetVelocity(kUp * 5.f);
  Work().StartRoutine(Work().UpdateWaitCollectedItem());
  EXPECT_THAT(Work().phyObjList, ElementsAre(pieces[7]->Object()));
}

TEST_F(Vacuuming, GarbageOutsideItsRoomDoesNotCount) {
  SceneObject* room = props::Node("room", {0, 0, -11});  // the door is at z -13.5
  LevelConfigData::levelDataArray->push_back({.houseSize = {6, 0, 6}, .garbageParentTrans = room});
  // The room reaches 3 from its centre. The first piece is inside, the second beyond the side
  // wall, the third below the floor, and the fourth, at z -13, only half a unit from the door.
  for (const Vec3 place : {kZero, Vec3(3.5f, 0, 0), Vec3(0, -3, 0), Vec3(0, 0, -2)})
    props::Node("piece", place, room);
  Work().WaitCollectedItems.assign(room->Children().begin(), room->Children().end());
  Work().InitBrokenTileFragment(room->Children());
  EXPECT_THAT(Work().WaitCollectedItems, ElementsAre(room->Child(0)));
  EXPECT_EQ(Work().totalCrashTileFragmentCount, 1);
}

using GarbageDay = DayTest;

TEST_F(GarbageDay, ThePartyLeavesNothingInItsBags) {
  ASSERT_TRUE(OpenDay(2, Party::Everybody));
  LetHimWork();
  const GarbageBagManager& bags = *Player().Need<GarbageBagManager>();
  ASSERT_TRUE(WorkUntil([&] { return bags.GarbageBagCount() > 1; })) << Where();
  dynamic_cast<Step_CollectGarbage&>(Step()).RecoverGoods(&Player(), false);
  EXPECT_FALSE(Player().AIController->IsStopMove())
      << "快速回收 needs no throwing, so the player must not stop for it";
  EXPECT_TRUE(WorkUntil([] { return Step().IsMainBarProgress100(); })) << Where();
}

}  // namespace

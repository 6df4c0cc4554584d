/*
 * Checks how pieces pile up on the player's back and how a throw moves them into a can. The
 * fixture starts a level, adds a carrier to the player and gives it a can; the tests load loose
 * boxes, let time run until they land, and then ask for a throw. The carrier's count, the children
 * of the back and the surviving pieces are checked separately, because a thrown piece leaves each
 * of them at a different moment. BeginCarrying has to come before Load, which uses the carrier.
 */
#include "framework/vela/tools.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/role_test.h"
#include "support/tables.h"

namespace {

class BackCarrierTest : public RoleTest {
 protected:
  template <class Kind = BackCarrierManager>
  void BeginCarrying(EnumGameStepType kind = EnumGameStepType::割草_草坪) {
    // Edited before Begin, so that the level starts with the shorter time; the throws below expect
    // 0.3 s.
    EditTable("通用表", "throw_time,0.6", "throw_time,0.3");
    Begin(kind);
    can = props::Node("can", {4, 0, 2});
    carrier = player->Add<Kind>();
    carrier->Init(player, can);
  }

  // Appends to the pieces of earlier calls, so an index counts from the first load unless the list
  // has been cleared.
  void Load(int count, float spacing = 0.1f, float finalScale = 1) {
    for (int i = 0; i < count; ++i) {
      pieces.push_back(props::DynamicBox("piece", kSpawn + kForward, kOne * 0.2f)->Object());
      carrier->AddToBackCarrier(pieces.back(), spacing, finalScale);
    }
  }

  int OnBack() const { return tools->backParentTrans->ChildCount(); }
  // A destroyed piece leaves a null reference in the list, so this counts the survivors, whatever
  // their parent is.
  int Left() const {
    return std::ranges::count_if(pieces, [](SceneObject* piece) { return piece != nullptr; });
  }

  Ref<BackCarrierManager> carrier;
  Ref<SceneObject> can;
  std::vector<Ref<SceneObject>> pieces;
};

}  // namespace

TEST_F(BackCarrierTest, PiecesLandInLayersOrOneAboveTheOtherWhileHeWalks) {
  BeginCarrying();
  player->capacity = 12;
  Load(11);
  // A piece that is already carried isn't counted again: 11 of the 12 places stay taken.
  carrier->AddToBackCarrier(pieces[0], 0.1f, 1);
  EXPECT_FALSE(carrier->IsFull());
  Load(1, 0.25f);
  EXPECT_TRUE(carrier->IsFull());
  EXPECT_GE(Sounding("草垛堆叠"), 1);
  Walk("d", 0.6f);
  EXPECT_AT(pieces[8]->LocalPosition(), kZero);
  EXPECT_AT(pieces[9]->LocalPosition(), kUp * 0.1f);
  // At this spacing the height is index times spacing, 11 * 0.25 = 2.75, whereas the tenth piece,
  // in layers, is only 0.1 up.
  EXPECT_AT(pieces[11]->LocalPosition(), kUp * 2.75f);
  EXPECT_FALSE(pieces[0]->Get<Collider>() || pieces[0]->Get<engine::RigidBody>());
  EXPECT_TRUE(tools->backRack->IsActive());

  carrier->InitCrashTilesToRole();
  EXPECT_AT(pieces[9]->LocalPosition(), kZero);
  carrier->CleanGarbage();
  Frames();
  EXPECT_EQ(Left(), 0);
}

TEST_F(BackCarrierTest, AThrowLeavesTopRowFirstAndEndsInTheCan) {
  BeginCarrying();
  Load(25);
  RunFor(0.6f);
  // Null stands for the can given to Init. The count drops to 0 at once, although most pieces are
  // still on the back.
  EXPECT_FLOAT_EQ(carrier->PullToTrushCan(nullptr), 0.3f);
  EXPECT_EQ(carrier->CollectedCrashTilesCount(), 0);
  Frames(2);
  // Rows hold ten, so 25 pieces make two full rows and a top row of five. The five leave first: 20
  // remain, then 10, then none.
  EXPECT_EQ(OnBack(), 20);
  EXPECT_TRUE(pieces[24]->IsWithin(can));
  // A piece offered during a throw is refused.
  carrier->AddToBackCarrier(props::Node("late", kZero), 0.1f, 1);
  EXPECT_EQ(carrier->CollectedCrashTilesCount(), 0);
  RunFor(0.1f);
  EXPECT_EQ(OnBack(), 10);
  EXPECT_TRUE(carrier->IsPull);
  RunFor(0.3f);
  EXPECT_FALSE(carrier->IsPull);
  EXPECT_EQ(Left() + can->ChildCount(), 0);
  SceneObject* next = props::Node("next can", {4, 0, -2});
  // Even this empty throw makes the new can the current one: the throw of ninety below passes null
  // and ends there.
  EXPECT_EQ(carrier->PullToTrushCan(next), 0) << "the player must arrive with nothing";

  pieces.clear();
  Load(90);  // nine rows, which are thrown, three at a time, before they have reached the back
  EXPECT_FLOAT_EQ(carrier->PullToTrushCan(nullptr), 0.3f);
  Frames(2);
  EXPECT_TRUE(pieces[89]->IsWithin(next));
  RunFor(0.4f);
  EXPECT_EQ(Left(), 0);
}

TEST_F(BackCarrierTest, NothingIsLeftBehindByAnInterruptedThrow) {
  BeginCarrying();
  Load(20);
  carrier->PullToTrushCan(can);
  Frames(2);
  Load(15);  // possible again, because only one row of the last throw is left
  carrier->PullToTrushCan(can);
  RunFor(0.5f);
  EXPECT_EQ(Left(), 0);

  Load(30);
  carrier->PullToTrushCan(can);
  Frames(2);
  // Destroys what is still on the back in mid-throw. The throw must get past the lost pieces,
  // empty the can and reset IsPull.
  Tools::ClearChildren(tools->backParentTrans);  // as the level's end does
  RunFor(0.5f);
  EXPECT_EQ(Left() + can->ChildCount(), 0);
  EXPECT_FALSE(carrier->IsPull);
}

TEST_F(BackCarrierTest, TurfShrinksIntoTheBagAndIsNeverThrown) {
  BeginCarrying(EnumGameStepType::铲草皮);
  // A final scale of 0 makes the pieces shrink away. They count as carried until that is over, and
  // asking for a throw returns 0 and leaves them alone.
  Load(2, 0, 0);
  EXPECT_EQ(carrier->PullToTrushCan(can), 0);
  EXPECT_EQ(carrier->CollectedCrashTilesCount(), 2);
  RunFor(0.6f);
  EXPECT_EQ(carrier->CollectedCrashTilesCount(), 0);
  EXPECT_EQ(pieces[0]->LocalScale(), kZero);
}

TEST_F(BackCarrierTest, TrailsAreUsedAgainAndAHopperFillsRowByRow) {
  BeginCarrying();
  Cache("Assets/Game/ArtAsset/道具/道具特效/Fx_碎片拖尾.prefab");
  carrier->EnableTrailFx = true;
  Load(1);
  const SceneObject* trail = pieces[0]->Child(0);
  RunFor(2.1f);
  // The first piece has given up its trail by now, so the next one must get the same object, not a
  // new one.
  Load(4);
  EXPECT_EQ(pieces[1]->Child(0), trail);

  struct Cart : RoleToolsLogic {
    SceneObject* Hopper() const override { return Object(); }
  };
  // A hopper of this size takes four pieces a layer, two by two: the fourth lies diagonally
  // opposite the first, and the fifth lies above the first, 0.1 higher.
  player->roleToolsLogic = Spawn(R"({"plane": [1.3, 1.3]})")->Add<Cart>();
  carrier->InitStaticLayoutCrashTiles(true);
  EXPECT_AT(pieces[0]->LocalPosition(), {-0.3f, 0.01f, 0.4f}, 0.015f);
  EXPECT_AT(pieces[3]->LocalPosition(), {0.3f, 0.01f, -0.2f}, 0.015f);
  EXPECT_AT(pieces[4]->LocalPosition(), {-0.3f, 0.11f, 0.4f}, 0.015f);
}

TEST_F(BackCarrierTest, DiamondsAreHandedOverOnce) {
  BeginCarrying<BackCarrierManager_Diamond>(EnumGameStepType::放家具);
  player->capacity = 1;
  Load(3);
  RunFor(0.6f);
  EXPECT_FALSE(carrier->IsFull());
  EXPECT_AT(pieces[2]->Position(), tools->handParentTrans->ToWorld({0, 0.5f, 0.25f}));
  // The handover takes 0.6 s, not the 0.3 s of the other throws. The diamonds end up hidden in the
  // can instead of destroyed, and a second call finds nothing to hand over.
  EXPECT_FLOAT_EQ(carrier->PullToTrushCan(nullptr), 0.6f);
  EXPECT_EQ(carrier->PullToTrushCan(nullptr), 0);
  RunFor(0.6f);
  EXPECT_EQ(carrier->CollectedCrashTilesCount(), 0);
  for (const SceneObject* diamond : pieces) EXPECT_TRUE(diamond->IsWithin(can) && !diamond->IsActive());
}

TEST_F(BackCarrierTest, AStackOnABoostedBackShrinksWithIt) {
  BeginCarrying();
  player->roleToolsLogic->ScaleBag(1.5f);
  RunFor(0.3f);
  Load(1);
  RunFor(1);
  // The piece's final scale of 1 times the bag's 1.5; it must follow when the bag goes back to 1.
  EXPECT_AT(pieces[0]->WorldScale(), kOne * 1.5f, 0.01f);
  player->roleToolsLogic->ScaleBag(1);
  RunFor(0.3f);
  EXPECT_AT(pieces[0]->WorldScale(), kOne, 0.01f);
}

/*
 * Checks the set of tool references that the player works with: that they are bound, follow
 * upgrades, and change over when he mounts a cart. Upgrades are made on the saved levels and the
 * result is read from the shared `tools`, so an object noted earlier may have been replaced or
 * destroyed by then. InitTools switches that set to the cart's tools and back, and the tests
 * compare it with references copied beforehand. The last test looks at the trigger nodes and at
 * what they report to the step.
 */
#include "engine/animation/animator.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/paint_brush.h"
#include "level/roles/role_test.h"
#include "state/save/game_data.h"

namespace {

// Carries the rider, and has a set of tools of its own.
struct TestCart : RoleToolsLogic {
  bool IsCart() const override { return true; }
  SceneObject* RiderAnchor() const override { return RoleModel->FindInChildren("head"); }
};

class RoleToolsTest : public RoleTest {
 protected:
  static void Upgrade(EToolsType kind, int levels) { GameData::AddToolLevelById(kind, levels); }

  // EXPECT lets the list run on, so one run reports each missing node. They are counted from 0:
  // "node 3" is dirtyWaterObj.
  void ExpectAllBound() {
    const RoleTools& t = *tools;
    int index = 0;
    for (const SceneObject* node : {t.RoleModel,
                                    t.bagGroupTrans,
                                    t.vacuumBagObj,
                                    t.dirtyWaterObj,
                                    t.poolDirtyWaterObj,
                                    t.mopParticleObj,
                                    t.vacuumParticleObj,
                                    t.scrubberParticleObj,
                                    t.poolCleanerParticleObj,
                                    t.poolCleanerHeadObj,
                                    t.poolCleanerBodyObj,
                                    t.poolCleanerBodyLine,
                                    t.cutGrassLandParticleObj,
                                    t.cutGrassWallParticleObj,
                                    t.cutGrassBushParticleObj,
                                    t.shovelGrassLandArtObj,
                                    t.addGrassLandArtObj,
                                    t.breakGroundArtObj,
                                    t.cementInBucketObj,
                                    t.hammerParticleObj,
                                    t.bucketWaterObj,
                                    t.RecycleTrashChecker,
                                    t.sphereTriggerTrans,
                                    t.CleanerChecker,
                                    t.MoveOpenChecker,
                                    t.handParentTrans,
                                    t.backParentTrans,
                                    t.cutGrassLand,
                                    t.cutGrassWall,
                                    t.cutGrassBush,
                                    t.ropeStart}) {
      EXPECT_TRUE(node) << "node " << index;
      ++index;
    }
    EXPECT_TRUE(t.RoleModelRender);
    EXPECT_TRUE(t.paintToolBucket);
    EXPECT_TRUE(t.paintToolMop);
    EXPECT_TRUE(t.paintToolPool);
  }
};

}  // namespace

TEST_F(RoleToolsTest, EveryNodeIsFoundAtEveryRankAndOnlyTheBodyShows) {
  using enum EToolsType;
  Begin();
  EXPECT_EQ(tools->sphereTriggerTrans->GetAll<RecycleTrigger>().size(), 1u);
  // The nodes are checked with 0, 5 and 10 levels added, as the upgrade comes after the checks in
  // each pass.
  for (int rank = 0; rank < 3; ++rank) {
    ExpectAllBound();
    EXPECT_EQ(player->Object()->GetAllInChildren<engine::Renderer>().size(), 1u);
    for (const EToolsType kind : {锤子, 铲子, 吸尘器, 水泥桶, 清洁器, 泳池清洁器}) Upgrade(kind, 5);
  }
}

TEST_F(RoleToolsTest, ALevelWidensTheToolAndARankReplacesItInHisHands) {
  Begin(EnumGameStepType::抛光);
  tools->scrubberObj->SetActive(true);
  const float width = tools->paintToolMop->scale.x;
  Upgrade(EToolsType::清洁器, 1);
  const Ref<SceneObject> first = tools->scrubberObj;
  Upgrade(EToolsType::清洁器, 1);
  EXPECT_EQ(tools->scrubberObj.Get(), first.Get());
  // Two levels have been added since the width was noted, for 9 percent in all. The three below
  // bring it to 20 percent.
  EXPECT_FLOAT_EQ(tools->paintToolMop->scale.x, width * 1.09f);
  Frames(10);
  const Vec3 held = first->Position();
  const int index = first->Index();

  Upgrade(EToolsType::清洁器, 3);
  Frames(10);
  EXPECT_FALSE(first);
  EXPECT_EQ(tools->scrubberObj->Index(), index);
  EXPECT_TRUE(tools->scrubberObj->IsActive());
  EXPECT_AT(tools->scrubberObj->Position(), held, 0.02f);
  EXPECT_AT(tools->scrubberObj->NeedInChildren("head")->LocalScale(), {1.2f, 1, 1});
  EXPECT_FLOAT_EQ(tools->paintToolMop->scale.x, width * 1.2f);
  // One entry for each call of Upgrade, not for each level: five levels were added in three calls.
  EXPECT_THAT(step->heard, ElementsAre("tools", "tools", "tools"));

  const Ref<SceneObject> nozzle = tools->vacuumPortObj, bag = tools->vacuumBagObj;
  Upgrade(EToolsType::吸尘器, 5);
  EXPECT_TRUE(nozzle && !bag);

  const Ref<SceneObject> hammer = tools->hammerObj;
  player->roleToolsLogic->UpgradeToolsModel(EToolsType::锤子, "Assets/missing.prefab", "");
  EXPECT_TRUE(hammer) << "a missing model must not cost him the tool";
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("missing.prefab")));
}

TEST_F(RoleToolsTest, OnTheCartHeUsesItsToolsKeepsHisBagsAndComesBackWhole) {
  Begin();
  // The copy supplies the nodes that a tool set is bound to, and the loop strips its root of the
  // player's components. The loop ends because DestroyNow takes a component off the list at once.
  SceneObject* cartObject = Copy(player->Object(), nullptr);
  while (!cartObject->Components().empty()) DestroyNow(cartObject->Components().back());
  // With a cart of twice the size, a rider who kept the scale he had on it would fail the check
  // for kOne below.
  cartObject->SetLocalScale(kOne * 2.f);
  auto* cart = cartObject->Add<TestCart>();
  // A copy of the references, because after InitTools `tools` shows the cart's objects instead.
  const RoleTools own = *tools;
  const engine::Animator* walker = player->ani;

  player->InitTools(ERoleModelType::ToolCart, cart);
  EXPECT_EQ(tools->mopObj.Get(), cart->mopObj.Get());
  EXPECT_EQ(tools->vacuumBagObj.Get(), own.vacuumBagObj.Get());
  EXPECT_EQ(player->ani_ToCart.Get(), walker);
  EXPECT_TRUE(own.RoleModel->IsWithin(cartObject) && own.RoleModel->IsActive());
  EXPECT_TRUE(rig->Vcam_ToolsCartMove->IsActive() && !rig->Vcam_Player->IsActive());
  // He stands for a second and then walks for half a second. A total near 1.5 would mean that
  // standing time is counted.
  RunFor(1);
  Walk("w", 0.5f);
  EXPECT_NEAR(player->carTotalTime, 0.5f, 0.03f);
  Frames(3);
  EXPECT_EQ(walker->StateName(), "idle_toolsCart");

  player->InitTools(ERoleModelType::Role, nullptr);
  EXPECT_EQ(player->Object()->Child(0), own.RoleModel.Get());
  EXPECT_EQ(own.RoleModel->LocalScale(), kOne);
  EXPECT_EQ(tools->mopObj.Get(), own.mopObj.Get());
  EXPECT_FALSE(player->ani_ToCart);
  ExpectAllBound();
}

TEST_F(RoleToolsTest, HisProbesOfferTheStepWhatTheyTouch) {
  Begin();
  tools->sphereTriggerTrans->SetActive(true);
  tools->CleanerChecker->SetActive(true);
  // The collider is on the child "body" and the fragment component on its parent, and the report
  // must name the parent.
  SceneObject* piece = props::Node("piece", kSpawn + kRight);
  piece->Add<CrashTileFragment>()->SetFragmentActiveTime(0.5f);
  props::Box("body", kZero, kOne * 0.2f, piece);
  props::Box("bottle", kSpawn - kRight, kOne * 0.2f)
      ->Object()
      ->SetLayer(engine::LayerNumber("PHY_Player_Interact"));
  props::Box("stone", kSpawn + kForward * 0.5f - kRight, kOne * 0.2f);
  props::Box("slab", kSpawn + kForward * 3.f, {1, 0.1f, 1})->Object()->tag = "Tile";

  // The fragment may not be reported before 0.5 seconds, so at 0.4 the bottle stands alone. By 0.6
  // that time is over, and the walk then brings him to the slab.
  RunFor(0.4f);
  EXPECT_THAT(step->heard, ElementsAre("object bottle"));
  RunFor(0.2f);
  Walk("w", 0.6f);
  EXPECT_THAT(step->heard, ElementsAre("object bottle", "fragment piece", "tile slab"));

  props::Node("stray", kZero)->Add<RecycleTrigger>();
  Frames();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("回收触发器没有找到角色")));
}

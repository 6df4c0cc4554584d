// The effects of props and skills on the player's tools, in the real level.
#include <set>

#include "engine/assets/assets.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "framework/tag_layer.h"
#include "level/props/prop_buff_manager.h"
#include "level/roles/cart_tools_logic.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/skills/skill_buff_manager.h"
#include "state/instance_manager.h"
#include "state/save/game_data.h"
#include "support/level_test.h"
#include "support/physics_props.h"

namespace {

using enum EToolsType;
using ToolsInLevel = LevelTest;

constexpr int kLevelsToANewLook = 10;

// Records the names of pieces it is offered. As a set it counts a piece once, however many frames
// it is offered in, and yields the names in alphabetical order, which ElementsAre below depends
// on.
struct OfferedPieces : BaseStepClass {
  void CollectSceneObject(SceneObject* piece, Src_BaseRoleControl*) override { names.insert(piece->name); }
  std::set<std::string> names;
};

TEST_F(ToolsInLevel, TheSuperToolIsGoldenAndGlittersUntilItsTimeIsUp) {
  ASSERT_TRUE(EnterLevel());
  RoleToolsLogic& tools = *Player().roleToolsLogic;
  const auto gold = engine::LoadNow<engine::Material>("Assets/Game/ArtAsset/道具/超级工具/黄金材质.mat");
  const std::pair<EToolsType, SceneObject*> held[] = {
      {锤子, tools.hammerObj},   {铲子, tools.mopObj},        {吸尘器, tools.vacuumPortObj},
      {水泥桶, tools.bucketObj}, {清洁器, tools.scrubberObj}, {泳池清洁器, tools.poolCleanerObj}};
  TakeProp(EItemsType::超级工具);
  for (const bool isSuper : {true, false}) {
    if (!isSuper) PropBuffManager::Instance()->Clear();
    for (const auto& [kind, tool] : held) {
      SCOPED_TRACE(tool->name);
      tools.UpgradeToolsMat(kind);
      const auto isGolden = [&](const engine::MeshRenderer* part) { return part->SharedMaterial() == gold; };
      EXPECT_EQ(std::ranges::any_of(tool->GetAllInChildren<engine::MeshRenderer>(true), isGolden), isSuper);
      const SceneObject* glitter = tool->FindInChildren("Fx_超级工具");
      // A tool without the effect node counts as not glittering, just like one whose node is
      // hidden. For the hammer both sides are false in both passes, even while it is golden.
      EXPECT_EQ(glitter && glitter->IsActiveSelf(), isSuper && kind != 锤子);
    }
  }
}

TEST_F(ToolsInLevel, TheArmsHoldANewToolAsTheyHeldTheOldOne) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  RoleToolsLogic& tools = *Player().roleToolsLogic;
  // Reduces the pose to one direction, the upper arm's local up axis, after half a second in which
  // the arm can move.
  const auto armsWay = [&] {
    RunFor(0.5f);
    return tools.RoleModel->NeedInChildren("upper_arm.R")->LocalRotation() * kUp;
  };
  tools.cutGrassLandArtObj->SetActive(false);
  const Vec3 empty = armsWay();
  // Each pair holds the address of the field, not the object in it, because the upgrade below puts
  // a new object there.
  for (const auto& [kind, tool] : {std::pair(锤子, &tools.hammerObj),
                                   {铲子, &tools.mopObj},
                                   {水泥桶, &tools.bucketObj},
                                   {清洁器, &tools.scrubberObj},
                                   {泳池清洁器, &tools.poolCleanerObj}}) {
    SCOPED_TRACE((*tool)->name);
    const Ref<SceneObject> old = *tool;
    old->SetActive(true);
    const Vec3 holding = armsWay();
    GameData::AddToolLevelById(kind, kLevelsToANewLook);
    EXPECT_FALSE(old);
    // The new pose must differ from the old by less than half the way to empty hands. If those lie
    // 0.6 apart, less than 0.3 is allowed. A tool that never moved the arm fails as well, since no
    // distance is below 0.
    EXPECT_LT(Distance(armsWay(), holding), Distance(empty, holding) / 2);
    (*tool)->SetActive(false);
  }
}

// The tools are shown together and their world positions noted before the success routine starts.
// One that moved along with his hands or body would be found more than a centimetre away.
TEST_F(ToolsInLevel, ToolsOnTheGroundStayThereWhileHeCheersAndTurns) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  const RoleToolsLogic& tools = *Player().roleToolsLogic;
  std::vector<std::pair<SceneObject*, Vec3>> places;
  for (SceneObject* tool : {tools.cutGrassLandArtObj, tools.shovelGrassLandArtObj, tools.vacuumPortObj,
                            tools.mopObj, tools.scrubberObj, tools.breakGroundArtObj, tools.poolCleanerObj}) {
    tool->SetActive(true);
    places.emplace_back(tool, tool->Position());
  }
  Step().Success();
  RunFor(4);
  for (const auto& [tool, place] : places) EXPECT_LT(Distance(tool->Position(), place), 0.01f) << tool->name;
}

TEST_F(ToolsInLevel, TriggersGrowFromTheirFirstSize) {
  ASSERT_TRUE(EnterLevel());
  RoleToolsLogic& tools = *Player().roleToolsLogic;
  const auto& sphere = *tools.sphereTriggerTrans->Get<engine::SphereCollider>();
  const float radius = sphere.Radius();
  const Vec3 fan = tools.RecycleTrashChecker->LocalScale();
  // The second factor meets a trigger that is already enlarged. From a radius r the checks expect
  // 2r and then 1.5r; scaling the current size would give 3r.
  for (const float factor : {2.f, 1.5f}) {
    for (const EToolsType kind : {锤子, 铲子}) tools.UpgradeToolsTriggerProperties(kind, factor);
    EXPECT_FLOAT_EQ(sphere.Radius(), radius * factor);
    EXPECT_AT(tools.RecycleTrashChecker->LocalScale(), fan * factor);
  }
}

TEST_F(ToolsInLevel, ASkillShowsItsEffectForTwoSecondsAndWaterOnlyOnANewLawn) {
  ASSERT_TRUE(EnterLevel());
  RoleToolsData& tools = *Player().roleToolsField;
  // PlayFX takes no argument, so the skill is handed over in the manager's CurrentUseItem and
  // reset right after the call.
  const auto use = [&](ESkillBuffType skill) {
    SkillBuffManager::Instance()->CurrentUseItem = skill;
    tools.PlayFX();
    SkillBuffManager::Instance()->CurrentUseItem = ESkillBuffType::None;
  };
  use(ESkillBuffType::快速补给);
  // Before the step type is a lawn, the same call makes no supply effect and the reference stays
  // empty.
  EXPECT_FALSE(tools.supplyParticle);
  Level().currentStepType = EnumGameStepType::长草_草坪;
  use(ESkillBuffType::快速补给);
  use(ESkillBuffType::快速回收);
  RunFor(1.9f);
  EXPECT_TRUE(tools.supplyParticle->IsActive() && tools.recoverParticle->IsActive());
  EXPECT_AT(tools.recoverParticle->LocalPosition(), kZero);
  DestroyNow(tools.supplyParticle);  // also happens when the player gets a new model
  // This brings the time to 2.1 seconds, past the end of both effects. Ending them must cope with
  // one that is already destroyed and still hide the other.
  RunFor(0.2f);
  EXPECT_FALSE(tools.recoverParticle->IsActive());
}

TEST_F(ToolsInLevel, TheFanFindsPiecesAheadAndUnderfootOnFootAndOnTheCart) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(PassGreeting());
  auto* step = Spawn("{}")->Add<OfferedPieces>();
  step->isSuccess = true;  // so that the level doesn't update the step, which has no work
  Level().currentStepClass = step;
  const auto offered = [&](SceneObject* fan) {
    step->names.clear();
    fan->SetActive(true);
    Frames(3);
    fan->SetActive(false);
    return step->names;
  };
  SceneObject* body = Player().Object();
  // The places are in the player's own space, so "ahead" follows the way he faces. On foot the fan
  // must find the pieces at 0 and 1.4 and leave those at -1 and 2.6. The cart's must reach 2.6;
  // what it does with the nearer two is left open.
  for (const auto& [name, ahead] :
       {std::pair("behind", -1.f), {"underfoot", 0}, {"ahead", 1.4f}, {"far", 2.6f}}) {
    props::Box(name, body->ToWorld({0, 0.1f, ahead}), Vec3(0.2f))
        ->Object()
        ->SetLayer(TagLayer::layer_PHY_Player_Interact());
  }
  EXPECT_THAT(offered(Player().roleToolsField->RecycleTrashChecker), ElementsAre("ahead", "underfoot"));

  auto* cart =
      InstanceManager::CreateObj("Assets/Game/Role/工具车_1.prefab", body)->NeedInChildren<CartToolsLogic>();
  cart->InitToolCart();
  EXPECT_THAT(offered(cart->RecycleTrashChecker), testing::IsSupersetOf({"ahead", "far"}));
}

TEST_F(ToolsInLevel, TheFirstThingThatFallsFindsTheSolverReady) {
  ASSERT_TRUE(EnterLevel());
  Frames(2);  // the greeting hides the tools and stations
  props::DynamicBox("first", {0, 3, 0});
  // If the plot were only added to the solver now, this step would allocate hundreds of times.
  EXPECT_LT(CountAllocations(engine::detail::StepPhysics), 60);
}

}  // namespace

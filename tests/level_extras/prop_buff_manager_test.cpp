/*
 * Checks how props are offered in turn, picked up, used and ended. The setup writes its own prop
 * table, shortens the waiting times, supplies small prefabs and gives the manager its HUD, parent
 * node and offer window by hand, all before a prop is asked for. One test then samples the cycle
 * over time, and the other follows a magnet from spawning to its end.
 */
#include "level_extras/prop_buff_manager.h"

#include "engine/physics/collider.h"
#include "interface/view_props_ui.h"
#include "level/temp_game_data.h"
#include "support/hud_test.h"
#include "support/tables.h"

using enum EItemsType;

namespace {

// No level wires the props up, so the test does.
class PropsTest : public HudTest {
 protected:
  void BeginWithProps() {
    SetTableRows("随机道具表",
                 "3,全体暴走,通用,,,0,0,0,0,1,0,0,0,3,,3\n"
                 "2,吸铁石,\"抛光,割草_草坪\",,,0,0,0,0,1,0,0,0,3,,1\n"
                 "1,无限容量,通用,,,0,1,50,0,1,0,0,0,3,,2\n"
                 "7,超级工具,抛光,,,0,0,0,0,1,0,0,0,3,,0\n"
                 "4,金钱袋子,通用,,,50,9,0,0,1,0,0,0,0,,4\n");
    EditTable("通用表", "item_cd,60", "item_cd,3");
    EditTable("通用表", "item_cd_b,45", "item_cd_b,1");
    for (const char* name : {"全体暴走", "吸铁石"}) {
      engine::SetContent(Concat("Assets/Game/ArtAsset/通用资源/道具_", name, ".prefab"),
                         R"({"model": "magnet"})");
      engine::SetContent(Concat("Assets/Game/ArtAsset/触发区域/道具触发区域_", name, ".prefab"),
                         R"({"nodes": [{"components": [{"type": "SphereCollider", "trigger": true}]}]})");
    }
    ASSERT_NO_FATAL_FAILURE(Begin(1));
    Props().gameUI = &Hud();
    Props().propsParent = SceneObject::Create("props");
    Props().view_PropsUI = SceneObject::Create("offer")->Add<View_PropsUI>();
    Props().view_PropsUI->Object()->SetActive(false);
  }

  static PropBuffManager& Props() { return *PropBuffManager::Instance(); }
};

TEST_F(PropsTest, TheCycleGoesRoundInOrderAndWaitsLongerAfterARefusal) {
  ASSERT_NO_FATAL_FAILURE(BeginWithProps());
  Props().UpdateData();
  // The half second places the later samples in the middle of a one-second turn, away from the
  // moment of change.
  RunFor(0.5f);
  EXPECT_TRUE(Logged("生成道具: 2"));
  std::vector<int> turns;
  for (int turn = 0; turn < 3; ++turn) {
    RunFor(1);
    turns.push_back(Props().random_PropID);
  }
  EXPECT_THAT(turns, ElementsAre(3, 2, 3)) << "1 unlocks today, and only from half of the work on";

  WriteTempGameData::TempGameData().CancelPropsUI = true;
  // After a refusal the three-second item_cd applies: the old prop is still current at 2.8 seconds
  // and the next one has come by 3.3.
  RunFor(2.8f);
  EXPECT_EQ(Props().random_PropID, 3);
  RunFor(0.5f);
  EXPECT_EQ(Props().random_PropID, 2);
}

TEST_F(PropsTest, APropThatIsTakenLastsItsTimeAndABagPaysItsShareOfTheDay) {
  ASSERT_NO_FATAL_FAILURE(BeginWithProps());
  Props().SpawnProp(2, false);
  ASSERT_TRUE(RunUntil([] { return Props().propsParent->ChildCount() == 1; }, 600));
  SceneObject* magnet = Props().propsParent->Child(0);
  // Putting the magnet on the player brings up the offer without a walk.
  magnet->SetPosition(Player().Object()->Position() + kUp / 2.0f);
  ASSERT_TRUE(RunUntil([] { return Props().view_PropsUI->Object()->IsActive(); }));
  Props().view_PropsUI->GetPropEffect();
  EXPECT_FALSE(magnet->IsActive());

  Props().PropsAction(金钱袋子, false);
  // A bag pays at once, so it must not count as a prop in use.
  EXPECT_FALSE(Props().GetPropBool(金钱袋子));
  RunFor(3.5f);
  // The magnet must still work after 3.5 seconds and have ended by 5.
  EXPECT_TRUE(Props().GetPropBool(吸铁石));
  RunFor(1.5f);
  EXPECT_FALSE(Props().IsPropUsing());
  EXPECT_EQ(GameData::CurrGold(), 75);
}

}  // namespace

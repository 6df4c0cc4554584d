// Tests the work of day 6: fetching tiles from a box and laying them.
#include "level/work/lay_tiles/step_tiling_logic.h"

#include "engine/graphics/renderer.h"
#include "level/plot/src_tile_new.h"
#include "level/roles/role_tools_data.h"
#include "level/skills/skill_buff_manager.h"
#include "level/work/lay_tiles/hand_obj_manager.h"
#include "level/work/lay_tiles/paper_box_manager.h"
#include "support/handwork_test.h"

namespace {

using engine::Renderer;

class LayingTiles : public HandworkTest {
 protected:
  void SetUp() override { ASSERT_TRUE(Arrive(6)); }

  static Step_TilingLogic& Work() { return dynamic_cast<Step_TilingLogic&>(Step()); }
  static HandObjManager& Hands() { return *Player().Need<HandObjManager>(); }
  static Vec3 Middle() { return Container().ToWorld({0, 0, 7.8f}); }

  void StandAtTheBox() { StandAt(Work().paperBoxManager->Object()->Position() - kForward * 1.2f); }
  // A slot counts as laid when its renderer is switched on. That is later than isShow and
  // m_currentTiledCount, which change as soon as a tile is on its way.
  static int CountLaid() {
    return std::ranges::count_if(Work().m_tileList,
                                 [](const Src_TileNew* slot) { return slot->Need<Renderer>()->IsEnabled(); });
  }
  static int CountShown(const SceneObject* pile) { return std::ssize(pile->GetAllInChildren<Renderer>()); }
};

TEST_F(LayingTiles, EachVisitToTheBoxFillsTheHandsOnceInBatches) {
  const SceneObject* pile = Work().paperBoxManager->Object();
  const int wholePile = CountShown(pile);
  StandAtTheBox();
  // The first batch of ten is in the hands on arrival; the others follow within the next 0.7
  // seconds.
  EXPECT_EQ(Hands().HeldCount(), 10);
  EXPECT_TRUE(Sounds("地板_碎地面堆叠"));
  RunFor(0.7f);
  const int most = FloorToInt(Player().capacity);
  EXPECT_EQ(CountShown(Player().roleToolsField->handParentTrans), most);
  EXPECT_EQ(Hands().RemainingCount(), Goods() - most);
  // The pile shrinks with the stock and is rounded up: a pile of 9 with 100 of 180 tiles left
  // shows 5. It can therefore vanish only when the box is empty.
  EXPECT_EQ(CountShown(pile), CeilToInt(wholePile * static_cast<float>(Goods() - most) / Goods()));
  EXPECT_TRUE(Hud().isShownRoleHeadInfo());
  KeepPicture("lay_tiles_full_hands");

  // The player still stands at the box. The hands must stay empty, since a visit fills them once
  // and only a new one does so again.
  Hands().Clear();
  RunFor(0.3f);
  EXPECT_EQ(Hands().HeldCount(), 0);
  EXPECT_FALSE(Work().guideStateDic.Get(EGuideState::FirstRecovery));
  StandAt(Middle());
  // Takes all but three of the remaining tiles, so that the next visit finds less than a full
  // load.
  Work().paperBoxManager->TakeObjectFromBox(Goods() - most - 3);
  StandAtTheBox();
  RunFor(0.3f);
  EXPECT_EQ(Hands().HeldCount(), 3);
  EXPECT_EQ(CountShown(pile), 0);
  RunFor(2);
  EXPECT_FALSE(Hud().isShownRoleHeadInfo());
  // Steps away and returns, because the hint belongs to a new visit and not to standing there.
  StandAt(Player().Object()->Position() - kForward * 3.f);
  StandAtTheBox();
  EXPECT_TRUE(Hud().isShownRoleHeadInfo()) << "the player must be told that no tiles are left";
  EXPECT_TRUE(Work().guideStateDic.Get(EGuideState::FirstRecovery));
}

TEST_F(LayingTiles, TheNearestSlotsFillFirstAndSwallowNoFoot) {
  Player().capacity = 24;
  StandAtTheBox();
  RunFor(0.7f);
  StandAt(Middle() + kForward * 0.4f);
  // The tile is counted when it leaves the hands, while its slot is still invisible.
  ASSERT_TRUE(RunUntil([] { return Work().m_currentTiledCount == 1; }, 0.1f));
  EXPECT_GT(Hud().MainBarProgress(), 0);
  EXPECT_EQ(CountLaid(), 0);
  const auto first =
      std::ranges::find_if(Work().m_tileList, [](const Src_TileNew* slot) { return slot->isShow; });
  EXPECT_AT(Flat((*first)->Object()->Position()), Middle() + kForward * 0.4f);

  EXPECT_TRUE(RunUntil([] { return CountLaid() == 1; }, 0.6f));
  Frames();
  EXPECT_TRUE(Sounds("铺地板"));
  RunFor(2);
  // Of 24 tiles 21 are laid, which leaves the three expected in the hands below.
  EXPECT_EQ(CountLaid(), 21);  // five by five without the corners
  EXPECT_EQ(Hands().HeldCount(), 3);
  EXPECT_EQ(Container().NeedChild(0)->ChildCount(), 180);
  // The tile that flew to the slot must not remain beneath it; the slot's own renderer shows the
  // result.
  EXPECT_EQ((*first)->Object()->ChildCount(), 0);
  EXPECT_NEAR(Player().Object()->Position().y, (*first)->Need<Renderer>()->WorldBounds().max.y, 0.035f);
  // With 21 tiles laid only 20 are paid, so the wages don't follow every single tile.
  EXPECT_EQ(GoldManager::instance->levelGetGold, Pay() * 20 / Goods());

  GameData::AddToolLevelById(EToolsType::地板铺设范围检测器, 10);  // a better tool reaches further
  RunFor(0.5f);
  EXPECT_EQ(Hands().HeldCount(), 0);
}

TEST_F(LayingTiles, TheSkillRainsGlowingTilesBeyondTheCapacityButNotBeyondTheBox) {
  // The skill counts as in use only while UpgradeCapacity() runs. It is reset at once, so that
  // later calls act as ordinary upgrades.
  const auto supply = [] {
    SkillBuffManager::Instance()->CurrentUseItem = ESkillBuffType::快速补给;
    Work().UpgradeCapacity();
    SkillBuffManager::Instance()->CurrentUseItem = ESkillBuffType::None;
    return Hands().HeldCount();
  };
  // Without the skill this call must add no tiles: the first supply() after it ends at one load,
  // not at two.
  Work().UpgradeCapacity();
  const int most = FloorToInt(Player().capacity);
  EXPECT_EQ(supply(), most);
  EXPECT_EQ(supply(), 2 * most);
  // Leaves two tiles in the box, so the third supply ends at two loads plus two instead of three
  // loads.
  Work().paperBoxManager->TakeObjectFromBox(Goods() - 2 * most - 2);
  EXPECT_EQ(supply(), 2 * most + 2);
  EXPECT_EQ(Work().stepGoodsRemainCount(), 0);

  RunFor(0.5f);
  const Renderer& top = *Hands().HandedObject.back()->Need<Renderer>();
  EXPECT_EQ(CountShown(Player().roleToolsField->handParentTrans), 2 * most + 2);
  // The glow is read from the tint's w, which must have faded to exactly 0 by 1.1 seconds.
  EXPECT_GT(top.LinearTint().w, 0.02f);
  RunFor(0.6f);
  EXPECT_EQ(top.LinearTint().w, 0);
}

TEST_F(LayingTiles, ThePileMovesToTheCartAndBackAndCleaningUpLaysTheRest) {
  StandAtTheBox();
  RunFor(0.7f);
  const CartToolsLogic& cart = *MountCart();
  EXPECT_EQ(CountShown(cart.handParentTrans), Player().capacity);
  StandAt(Middle());
  RunFor(0.5f);
  EXPECT_GT(Work().m_currentTiledCount, 3);

  Player().InitTools(ERoleModelType::Role, nullptr);
  // Follows the change of model, as it is what brings the held tiles from the cart back to the
  // hands.
  Work().UpgradeRoleAndToolCart();
  EXPECT_EQ(CountShown(Player().roleToolsField->handParentTrans), Hands().HeldCount());
  Work().CleanItems();
  RunFor(0.6f);  // until the tiles in the air have landed on slots, which no longer have colliders
  EXPECT_EQ(CountLaid(), 180);
  EXPECT_EQ(CountShown(Player().roleToolsField->handParentTrans), 0);
}

TEST_F(LayingTiles, InARoomTheBoxStandsLeftOfTheDoor) {
  AddRoomWithDoorAt({3, 0, 5});
  Work().InitConfTools();
  const Bounds trigger = Work().addToolsTriggerObj->Need<Collider>()->WorldBounds();
  EXPECT_NEAR(trigger.max.x, 1, 0.01f);
  // The box is expected beyond the trigger's left edge, 0.77 from it to the centre of the box.
  EXPECT_NEAR(Work().paperBoxManager->Object()->Position().x, trigger.min.x - 0.2f - 0.57f, 0.05f);
}

using NewCourt = HandworkTest;

TEST_F(NewCourt, ThePartyLaysItToTheLastTile) {
  ASSERT_TRUE(OpenDay(6, Party::Everybody));
  LetHimWork();
  EXPECT_TRUE(WorkUntil([] { return Step().progress == 1; })) << Where();
}

TEST_F(NewCourt, ItIsHiddenBeforeItsDayAndCompleteAfterIt) {
  for (const auto& [day, tiles] : {std::pair(5, 0u), {7, 180u}, {24, 221u}}) {
    Relaunch();
    ASSERT_TRUE(OpenDay(day));
    const SceneObject& court = *Level().gardenLogic->GardenContainerTs()->NeedChild("铺地板");
    // A hidden court counts as zero tiles, whatever its children are.
    EXPECT_EQ(court.IsActive() ? court.GetAllInChildren<Renderer>().size() : 0, tiles) << day;
  }
}

}  // namespace

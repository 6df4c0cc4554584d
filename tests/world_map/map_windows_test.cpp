// The map's windows: tools, offline earnings and skins.
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/painting/paint_brush.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "framework/tessel/res.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "support/late_host.h"
#include "support/map_test.h"
#include "support/tables.h"
#include "world_map/view_off_line_ui.h"
#include "world_map/view_skin_show.h"
#include "world_map/view_tools_ui.h"

namespace {

using enum EToolsType;

class MapTools : public MapTest {
 protected:
  // prepare sets up the save before the map opens, so the window is built from it.
  [[nodiscard]] bool OpenTools(int day, const std::function<void()>& prepare) {
    if (!OpenMap(day, prepare) || !TapOn("btnTools") || !WaitFor("list/close")) return false;
    RunFor(0.5f);
    return true;
  }
  // Cells count from 0 in the order of the list; a locked tool's cell takes no tap, which makes
  // this return false.
  [[nodiscard]] bool OpenPage(int cell) {
    if (!TapOn(Window().toolsRootNode->NeedChild(cell))) return false;
    RunFor(0.5f);
    return true;
  }
  // Raises the first seven tools from 0 to level 1, so that the next one to unlock is the pouch in
  // cell 7.
  static void UnlockPlainTools() {
    for (int id = 1; id <= 7; ++id) GameData::AddToolLevelById(static_cast<EToolsType>(id), 1);
  }
  // Looks the window up at each call, so no test keeps a reference from one map to the next.
  static View_ToolsUI& Window() { return *View().toolsUI; }
};

TEST_F(MapTools, UnlockInTheirOrderOneAtATime) {
  ASSERT_TRUE(OpenTools(4, [] {}));
  EXPECT_TRUE(View().toolsRedDot->IsActive());
  EXPECT_FALSE(TapOn(Window().toolsRootNode->NeedChild(0)));
  EXPECT_EQ(TextOf(Window().btn_unlock_light->NeedInChildren("price")), "0");
  KeepPictures("tools_free");
  ASSERT_TRUE(TapOn("unlock"));
  // Goes past the button, like a second tap while the first unlock is still being shown. It must
  // not unlock the next tool as well.
  Window().OnClickUnlock();
  KeepPicture("tools_bought");
  EXPECT_EQ(GameData::GetToolLevelById(吸尘器), 1);
  RunFor(1.1f);
  EXPECT_EQ(TextOf(Window().toolsRootNode->NeedChild(0)), "Level 1");
  // The list has moved on to the second tool by now, and the same button unlocks it.
  ASSERT_TRUE(TapOn("unlock"));
  EXPECT_EQ(GameData::GetToolLevelById(清洁器), 1);

  ASSERT_TRUE(TapOn("list/close"));
  ASSERT_TRUE(TapOn("btnTools"));
  RunFor(1.1f);
  EXPECT_TRUE(engine::FindControl("unlock"));
  KeepPictures("tools_few");
}

TEST_F(MapTools, CostWhatTheyShow) {
  ASSERT_TRUE(OpenTools(4, [] {
    UnlockPlainTools();
    GameData::DiamondIncrease(19);
  }));
  ASSERT_TRUE(TapOn("unlock"));
  RunFor(1.1f);
  // The pouch cost 10 of the 19 diamonds. The 9 left are too few for the next tool, so the grey
  // button replaces the bright one.
  EXPECT_EQ(GameData::CurrDiamond(), 9);
  EXPECT_TRUE(Window().btn_unlock_gray->IsActive() && !Window().btn_unlock_light->IsActive());
  // The handler has to check the balance itself, because here it is reached without the bright
  // button.
  Window().OnClickUnlock();
  EXPECT_TRUE(Logged("解锁所需钻石不足"));
  KeepPictures("tools");

  ASSERT_TRUE(OpenPage(7));  // the pouch's levels cost twice as much as a plain tool's
  EXPECT_EQ(TextOf(Window().btn_level_up_light->NeedInChildren("price")), "4");
  ASSERT_TRUE(TapOn("level_up"));
  EXPECT_EQ(GameData::CurrDiamond(), 5);
  EXPECT_EQ(View().diamond->GetText(), "5");
  EXPECT_EQ(Window().txt_tool_desc->GetText(), "<color=#09C800>9%</color> 机会掉落钻石袋子");
  // The first step cost 4 and left 5 diamonds. The next costs 6, so the call below must leave the
  // level at 2.
  EXPECT_EQ(TextOf(Window().btn_level_up_gray->NeedInChildren("price")), "6");
  Window().OnClickLevelUp();
  EXPECT_EQ(GameData::GetToolLevelById(钻石袋子), 2);
}

TEST_F(MapTools, EndAtTheLastPrice) {
  ASSERT_TRUE(OpenTools(4, [] {
    UnlockPlainTools();
    for (EToolsType tool : {钻石袋子, 小猪扑满}) GameData::AddToolLevelById(tool, 1);
    // Comes on top of the level from UnlockPlainTools: 1 + 13 = 14, one step below the last.
    GameData::AddToolLevelById(吸尘器, 13);
    GameData::DiamondIncrease(99);
  }));
  // With every tool unlocked there is nothing to offer, so neither button may remain.
  EXPECT_FALSE(Window().btn_unlock_gray->IsActive() || Window().btn_unlock_light->IsActive());
  KeepPicture("tools_all");
  ASSERT_TRUE(OpenPage(0));
  ASSERT_TRUE(TapOn("level_up"));
  EXPECT_TRUE(Window().btn_level_up_max->IsActive());
  EXPECT_FALSE(TapOn("level_up"));
  Window().OnClickLevelUp();
  // The last step cost 15 of the 99, and the call after it took nothing more.
  EXPECT_EQ(GameData::CurrDiamond(), 84);
}

TEST_F(MapTools, ATapBesideThePageLeadsBackToTheList) {
  ASSERT_TRUE(OpenTools(4, UnlockPlainTools) && OpenPage(0));
  // At one hundredth of the screen's width the touch lands beside the page, not on it.
  Press(engine::Screen::Size() * Vec2(0.01f, 0.5f));
  Release();
  // Looks at the page's own switch, so it can't pass merely because a parent is hidden.
  EXPECT_FALSE(Window().toolsLevelUpWindow->IsActiveSelf());
  EXPECT_TRUE(Window().toolsUnlockWindow->IsActive());
}

TEST_F(MapTools, ANewRankIsUsedAtWork) {
  ASSERT_TRUE(OpenTools(8, [] {
    // One step below level 5, where the tool gets a new picture as well as a higher value.
    GameData::AddToolLevelById(清洁器, 4);
    GameData::DiamondIncrease(5);
  }));
  ASSERT_TRUE(OpenPage(1));
  KeepPictures("tool_page");
  const auto oldIcon = Window().img_tool_icon->GetSprite()->texture;
  ASSERT_TRUE(TapOn("level_up"));
  EXPECT_NE(Window().img_tool_icon->GetSprite()->texture, oldIcon);
  EXPECT_EQ(Window().txt_tool_current_value->GetText(), "20%");
  ASSERT_TRUE(TapOn("page/close"));
  EXPECT_EQ(TextOf(Window().toolsRootNode->NeedChild(1)), "Level 5") << "the list shows the old level";
  RunFor(0.4f);  // or the next tap would be ignored as the second of a double tap
  ASSERT_TRUE(TapOn("list/close"));
  ASSERT_TRUE(TapOn("btnPlay"));
  ASSERT_TRUE(ReachLevel());
  RoleToolsLogic& tools = *PlayManager::instance->player->Need<RoleToolsLogic>();
  EXPECT_THAT(tools.m_curToolDataDic[清洁器].path, HasSubstr("洗地机_lv2"));
  // The 20% promised on the page must arrive in the level as a mop 1.2 times its initial size.
  EXPECT_FLOAT_EQ(tools.paintToolMop->scale.x, tools.initPaintSize.x * 1.2f);
}

class OfflineEarnings : public MapTest {
 protected:
  static constexpr int64_t kHour = 3600;

  // Earnings stop growing after two hours. By then they equal the day's pay: 300 gold on day 7, and 570 on
  // day 34, which repeats day 18.
  [[nodiscard]] bool ComeBack(
      int64_t secondsAway, int day = 7, const std::function<void()>& prepare = [] {}) {
    // The pay is written into the table before the map opens, so the expected sums don't depend on
    // the shipped numbers.
    SetTableCell("新关卡表", 7, "drop", 300);
    SetTableCell("新关卡表", 18, "drop", 570);
    return OpenMap(day, [&] {
      prepare();
      // Set after prepare and just before the map reads it. A negative secondsAway puts the last
      // visit in the future, like a clock that was set back.
      engine::Saves::Player().Set(ConstStrings::lastPlayTimeStamp, Time::UtcSeconds() - secondsAway);
    });
  }
  [[nodiscard]] bool Closes() {
    return RunUntil([] { return !View().Panel_OffLine->IsActive(); });
  }
};

TEST_F(OfflineEarnings, GoByTheTimeAway) {
  const struct {
    int64_t away;
    int day;
    uint64_t gold;
  } cases[] = {{60, 7, 0},           {-24 * kHour, 7, 0},        {kHour, 7, 150},
               {24 * kHour, 7, 300}, {365 * 24 * kHour, 7, 300}, {24 * kHour, 34, 570}};
  uint64_t gold = 0;
  for (const auto& visit : cases) {
    SCOPED_TRACE(visit.away);
    Relaunch();
    ASSERT_TRUE(ComeBack(visit.away, visit.day));
    EXPECT_EQ(View().Panel_OffLine->IsActive(), visit.gold > 0);
    // The save outlives Relaunch, so the sums add up: 150, 450, 750 and finally 1320.
    gold += visit.gold;
    // Nothing has been tapped yet: the plain earnings are paid when the map opens, not when the
    // panel is closed.
    EXPECT_EQ(GameData::CurrGold(), gold);
    // The payout also resets the time away, so a crash can't cause a second payout.
    if (visit.gold > 0) EXPECT_LE(GameData::PlayTimeStampSub(), 60);
  }
}

TEST_F(OfflineEarnings, BeginToCountAtTheFirstVisit) {
  ASSERT_TRUE(OpenMap(1));
  EXPECT_FALSE(View().Panel_OffLine->IsActive());
  // Without an earlier visit there is nothing to pay, but the time must be noted for the next one.
  EXPECT_NE(GameData::LastPlayTimeStamp(), 0);
}

TEST_F(OfflineEarnings, ArePaidOnceWhateverTheAdvertDoes) {
  using enum engine::AdvertOutcome;
  uint64_t gold = 0;
  for (const auto outcome : {Earned, Cancelled, Failed}) {
    Relaunch();
    ASSERT_TRUE(ComeBack(24 * kHour));
    // The game comes back from a pause while the panel is open, which must not change what is
    // paid.
    View().Panel_OffLine->Need<View_OffLineUI>()->OnPause(false);
    Adverts().outcome = outcome;
    // The button for collecting appears later than the one for the advert.
    EXPECT_FALSE(TapOn("collect"));
    ASSERT_TRUE(TapOn("Panel_OffLine/advert"));
    // After a cancelled or failed advert the panel stays open and the plain 300 can still be
    // collected, but only once.
    if (outcome != Earned) {
      RunFor(3);
      KeepPictures("offline");
      ASSERT_TRUE(TapOn("collect"));
      EXPECT_FALSE(TapOn("collect") || TapOn("Panel_OffLine/advert"));
    }
    ASSERT_TRUE(Closes());
    RunFor(2);
    // A watched advert doubles the 300. The total over the three rounds is 600, 900 and 1200.
    gold += outcome == Earned ? 600 : 300;
    EXPECT_EQ(GameData::CurrGold(), gold);
    EXPECT_TRUE(engine::FindControl("btnPlay"));
  }
}

TEST_F(OfflineEarnings, AnAdvertPaysHoweverLateItBegins) {
  for (const float delay : {3.f, 13.f}) {
    Relaunch();
    ASSERT_TRUE(ComeBack(24 * kHour));
    // Already contains the plain 300, so the advert has to add exactly another 300.
    const uint64_t before = GameData::CurrGold();
    engine::Host::SetApplication(std::make_unique<LateHost>(delay));
    ASSERT_TRUE(TapOn("Panel_OffLine/advert"));
    RunFor(1);
    // One second in, the advert may still begin, so a tap on the other button must not close the
    // panel.
    EXPECT_FALSE(TapOn("collect") && !View().Panel_OffLine->IsActive());
    // The second host takes longer than the panel waits. After 1 + 9.5 s the player can collect
    // and leave, and the advert that begins later must still pay.
    if (delay > 10) {
      RunFor(9.5f);
      ASSERT_TRUE(TapOn("collect") && Closes());
    }
    ASSERT_TRUE(RunUntil([&] { return GameData::CurrGold() > before; }));
    RunFor(3);
    EXPECT_EQ(GameData::CurrGold(), before + 300);
  }
}

TEST_F(OfflineEarnings, CountRightlyWhenTwoFingersTakeBothButtons) {
  ASSERT_TRUE(ComeBack(24 * kHour));
  ASSERT_TRUE(WaitFor("collect"));
  // Whichever button wins, the advert's share must be added once, to the save and to the counter
  // alike.
  TapBoth("Panel_OffLine/advert", "collect");
  ASSERT_TRUE(Closes());
  RunFor(4);
  EXPECT_EQ(GameData::CurrGold(), 600u);
  EXPECT_EQ(View().gold->GetText(), "600");
}

TEST_F(OfflineEarnings, AWatchedAdvertSurvivesAQuitWhileItsGoldFlies) {
  ASSERT_TRUE(ComeBack(24 * kHour));
  ASSERT_TRUE(TapOn("Panel_OffLine/advert"));
  const View_OffLineUI& panel = *View().Panel_OffLine->Need<View_OffLineUI>();
  // The price changes to 600 once the advert is earned, while the gold is still on its way.
  // Quitting here shows that the payment was saved before the animation ended.
  ASSERT_TRUE(RunUntil([&] { return panel.Price->GetText() == "600"; }));
  Relaunch();
  // The last visit isn't moved back this time, so the 600 can't include new earnings.
  ASSERT_TRUE(OpenMap(7));
  EXPECT_EQ(GameData::CurrGold(), 600u);
}

TEST_F(OfflineEarnings, ThePiggyBankRaisesWhatTheAdvertBrings) {
  // Level 15 adds half to the advert's share: 300 + 300 * 1.5 = 750.
  const auto addHalf = [] { GameData::AddToolLevelById(小猪扑满, 15); };
  ASSERT_TRUE(ComeBack(24 * kHour, 7, addHalf));
  EXPECT_EQ(View().Panel_OffLine->Need<View_OffLineUI>()->AdPrice->GetText(), "750");
  ASSERT_TRUE(TapOn("Panel_OffLine/advert") && Closes());
  EXPECT_EQ(GameData::CurrGold(), 750u);
  EXPECT_EQ(View().gold->GetText(), "750");
}

TEST_F(MapTest, SkinsOpenByTheirPoints) {
  ASSERT_TRUE(OpenMap(5, [] { GameData::SkinUnlockPointIncrease(9); }));
  ASSERT_TRUE(TapOn("btnSkin"));
  RunFor(0.5f);
  const View_SkinShow& panel = *View().Panel_SkinShow->Need<View_SkinShow>();
  ASSERT_EQ(panel.skinItems.size(), 4u);
  EXPECT_TRUE(panel.skinItems[2]->AdLock->IsActive());
  EXPECT_TRUE(panel.skinItems[3]->SkinIcon2->Object()->IsActive());
  // Taps the cells in order. The results are ignored because a locked cell may refuse the tap; the
  // second skin must stay chosen although the last two are tapped after it.
  for (const Ref<SkinItem>& cell : panel.skinItems) std::ignore = TapOn(cell->ItemBtn);
  EXPECT_EQ(GameData::CurrUseSkinId(), 2);
  EXPECT_TRUE(panel.skinItems[1]->CurrSelect->IsActive() && !panel.skinItems[0]->CurrSelect->IsActive());
  // The model is loaded in the background, so it can be missing for a while after the choice.
  ASSERT_TRUE(RunUntil([&] { return panel.manModel != nullptr; }, kMaxLoadSeconds));
  RunFor(0.5f);
  // Two skins were chosen in quick succession, but only the model of the last may stand there.
  EXPECT_EQ(panel.skinModelRoot->ChildCount(), 1);
  EXPECT_EQ(panel.manModel->name, "园丁");
  KeepPictures("skins");
  ASSERT_TRUE(TapOn("Panel_SkinShow/close"));
  // Closing must leave the map usable, so the window can be opened again.
  EXPECT_TRUE(TapOn("btnSkin"));
}

}  // namespace

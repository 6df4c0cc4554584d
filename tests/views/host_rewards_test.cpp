/*
 * Plays the panels that reward a player for entering the game in certain ways, and the button that
 * records and shares. Open puts the prefab on a canvas in the loading scene, and the tests then
 * tap its controls by name. What the host reports is imitated by setting flags on MiniGameTool,
 * and results are read from the saved data, the interface and the log.
 */
#include "engine/interface/text.h"
#include "sdk/mini_game_tool.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "support/house_test.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

class HostRewardsTest : public HouseTestBase {
 protected:
  void Open() {
    Enter("LoadingScene");
    RunFor(1);
    view =
        Spawn(
            R"({"canvas": "screen", "components": [{"type": "Canvas", "order": 10}], "nodes": [{"like": "builtin/HostRewards.prefab"}]})")
            ->NeedChild(0);
    Frames();
    // The buttons must start hidden, so they are switched on by hand to make them reachable for
    // taps.
    for (const char* button : {"sidebar", "collect", "desktop", "share"}) {
      EXPECT_FALSE(view->NeedChild(button)->IsActive()) << "our host must not show it";
      view->NeedChild(button)->SetActive(true);
    }
  }
  // The pause keeps successive taps apart; tests that measure time have to add 0.3 s for each
  // call.
  [[nodiscard]] bool Use(std::string_view control) {
    RunFor(0.3f);
    return TapOn(control);
  }
  bool Shows(std::string_view path) { return view->NeedChild(path)->IsActive(); }

  Ref<SceneObject> view;
};

TEST_F(HostRewardsTest, EachGiftIsGivenOnceForEnteringThatWay) {
  Open();
  const uint64_t gold = GameData::CurrGold();
  EXPECT_TRUE(Shows("sidebar/dot"));
  EXPECT_TRUE(Use("sidebar"));
  // The panel opens, but without the flag for entering by the sidebar its gift can't be taken.
  EXPECT_FALSE(Use("GetBtn"));
  EXPECT_TRUE(Use("sidebarPanel/close"));
  MiniGameTool::Instance()->isEnterFromSidebar = true;
  EXPECT_TRUE(Use("sidebar"));
  EXPECT_TRUE(Use("GetBtn"));
  EXPECT_FALSE(Use("GetBtn"));
  EXPECT_TRUE(Shows("sidebarPanel/window/Text") && !Shows("sidebar/dot"));
  RunFor(3);
  EXPECT_TRUE(Logged("获得500钞票"));
  EXPECT_EQ(View_GoldAndDiamondUI::Instance()->gold->GetText(), Concat(gold + 500));

  EXPECT_TRUE(Use("sidebarPanel/close"));
  EXPECT_TRUE(Use("collect"));
  EXPECT_FALSE(Use("GetBtn"));
  KeepPicture("host_gift");
  // This gift needs no flag: going through GotoBtn is what makes GetBtn work afterwards.
  EXPECT_TRUE(Use("GotoBtn"));
  EXPECT_TRUE(Use("collect"));
  EXPECT_TRUE(Use("GetBtn"));
  EXPECT_TRUE(Use("collectPanel/close"));
  // Two gifts of 500 each; the refused second tap on the first added nothing.
  EXPECT_EQ(GameData::CurrGold(), gold + 1000);

  const int skills = ItemDataSystem::GetStackCount(103);
  MiniGameTool::Instance()->isEnterFromDesktop = true;
  view->NeedChild("desktopPanelDY")->SetActive(true);
  EXPECT_TRUE(Use("GetBtn"));
  EXPECT_EQ(ItemDataSystem::GetStackCount(103), skills + 1);

  // The dots must stay away after a restart, which shows that the claims are saved.
  Relaunch();
  Open();
  EXPECT_FALSE(Shows("sidebar/dot"));
  EXPECT_FALSE(Shows("collect/dot"));
  EXPECT_FALSE(Shows("desktop/dot"));
}

TEST_F(HostRewardsTest, ARecordingLastsThreeSecondsAtLeast) {
  Open();
  // The first tap starts the recording, and the second, 0.3 s later, comes too early to end it.
  // The third comes 0.3 + 2.4 + 0.3 = 3 s after the first and does.
  ASSERT_TRUE(Use("share") && Use("share"));
  RunFor(2.4f);
  ASSERT_TRUE(Use("share"));
  EXPECT_EQ(MiniGameTool::Instance()->shareState, ShareStates::RecordeEnd);
  ASSERT_TRUE(Use("share"));
  EXPECT_EQ(MiniGameTool::Instance()->shareState, ShareStates::Share);
  EXPECT_TRUE(Logged("[Orb] StopRecording"));
}

}  // namespace

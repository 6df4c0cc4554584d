/*
 * Drives the views of a working day through their controls: the bars and counters of the HUD, the
 * tip over the player's head, the settings and the result with its reward. Begin opens a day, its
 * optional callback prepares the save, and Finish ends the day with the given wages. What follows
 * is checked in the saved gold and level, the sounds that can be heard and the log. Tests that go
 * on to the house wait for ComeHome, because the result and the HUD live on for a while after the
 * tap.
 */
#include "engine/audio/mixer.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/storage/saves.h"
#include "flow/fps_text.h"
#include "flow/ui_settings.h"
#include "framework/const_strings.h"
#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_handler.h"
#include "level/pause_game.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "support/hud_test.h"
#include "support/tables.h"
#include "views/view_gold_and_diamond_ui.h"

using engine::AdvertOutcome;

namespace {

// On the first day the reward is tripled without an advert; on the second an advert or a coupon is
// needed.
constexpr int kFreeDay = 1, kAdvertDay = 2;

class LevelViewsTest : public HudTest {
 protected:
  LevelViewsTest() { SetLawnDays(); }

  static std::string BarGold() { return View_GoldAndDiamondUI::Instance()->gold->GetText(); }

  // A failed ASSERT in here leaves only this helper, and the test that called it goes on.
  void OpenSettings() {
    ASSERT_TRUE(TapOn("gear"));
    RunFor(0.3f);
  }
};

TEST_F(LevelViewsTest, BarsAndCountersShowWhatTheyAreTold) {
  Begin(1);
  EXPECT_TRUE(TapOn("gear") && TapOn("Panel_Setting/close")) << "the stick must not cover the buttons";
  // The work's bar rounds down, so 99.9 percent doesn't pass for finished, whereas the diamond bar
  // turns 99.6 into 100.
  Hud().SetMainBarProgress(0.999f);
  Hud().UpdateDiamondProgress(0.996f);
  EXPECT_EQ(Hud().textPaintProgress->GetText(), "99%");
  EXPECT_EQ(Hud().DiamondBarTextProgress->GetText(), "100%");

  // A time of 0 sets the counter at once. From 100 to 300 in one second it must stand near 200
  // after half a second. The next call then has to start from there and not from 100 or 300, hence
  // the narrow range around 205.
  Hud().UpdateGold(100, 0);
  EXPECT_EQ(BarGold(), "100");
  Frames();
  Hud().UpdateGold(300, 1);
  RunFor(0.5f);
  EXPECT_NEAR(std::stoi(BarGold()), 200, 10);
  Hud().UpdateGold(400, 1);
  EXPECT_NEAR(std::stoi(BarGold()), 205, 15) << "a second throw must not set the counter back";
  Hud().UpdateGold(1200, 0.2f);
  RunFor(1);
  EXPECT_EQ(BarGold(), "1.2k");

  Hud().ShowQuickFinishBtn();
  RunFor(0.3f);
  ASSERT_TRUE(TapOn("btn_quickFinish"));
  // Once the finish button has been pressed, later reports of progress must leave the bar as it
  // is.
  const float frozen = Hud().barPaintProgress->Fill();
  EXPECT_TRUE(Sounds("按钮点击"));
  Hud().SetMainBarProgress(0.5f);
  EXPECT_FLOAT_EQ(Hud().barPaintProgress->Fill(), frozen);
}

TEST_F(LevelViewsTest, TheLabelOfTheDaysWagesHasRoomBetweenTheCounters) {
  Begin(1, [] { StaffSaveData::CoinsIncrease(5); });
  Hud().UpdateGold(123456, /*time=*/0, /*isTodaysPay=*/true);
  Frames(2);
  KeepPicture("wages_above_coins");
  const View_GoldAndDiamondUI& bar = *View_GoldAndDiamondUI::Instance();
  // Takes the corner to measure as a pointer to a member, so that one function gives both the
  // lower edge of the wages and the upper edge of the coins, in screen coordinates.
  const auto edge = [](const SceneObject* node, Vec2 engine::Rect::* side) {
    return engine::LocalToScreen(node, node->Need<engine::Rectangle>()->Local().*side)->y;
  };
  EXPECT_GT(edge(bar.todaysPay, &engine::Rect::min), edge(bar.coins_Obj, &engine::Rect::max) + 5);
}

TEST_F(LevelViewsTest, TheFullTipSoundsOnceAndGoesByItselfOnlyWhereThingsAreBrought) {
  Begin(1);
  Hud().UpdateRoleHeadInfo("已满");
  Hud().ShowRoleHeadInfo();
  EXPECT_TRUE(Sounds("满提示"));
  // While mowing, the tip stays up for these 3 seconds. Showing it again must not start the sound
  // a second time.
  RunFor(3);
  Hud().ShowRoleHeadInfo();
  EXPECT_FALSE(Sounds("满提示"));

  Hud().HideRoleHeadInfo();
  Level().currentStepType = EnumGameStepType::铺地板;
  Hud().ShowRoleHeadInfo();
  // The kind of work is changed back right after the tip is shown, so whether it goes by itself
  // must have been settled at that moment. It lasts longer than 1 s and less than 1.4 s.
  Level().currentStepType = EnumGameStepType::割草_草坪;
  RunFor(1);
  EXPECT_TRUE(Hud().isShownRoleHeadInfo());
  RunFor(0.4f);
  EXPECT_FALSE(Hud().isShownRoleHeadInfo());
}

TEST_F(LevelViewsTest, TheFirstRewardIsTripledForFreeAndTheHudStaysUntilTheHouseIsOpen) {
  Begin(kFreeDay, [] { GameData::GoldIncrease(1000); });
  Finish(120);
  // The plain wages are saved as soon as the day is finished: 1000 + 120. Tripling later adds only
  // the missing 240, which makes the 1360 below.
  EXPECT_EQ(GameData::CurrGold(), 1120);
  EXPECT_EQ(GameData::CurrLevel(), 2);
  Hud().UpdateGold(130, /*time=*/0, /*isTodaysPay=*/true);  // as when a piece is delivered too late
  EXPECT_EQ(BarGold(), "0");
  EXPECT_FALSE(View_GoldAndDiamondUI::Instance()->todaysPay->IsActive());
  EXPECT_EQ(Result()->txt_FreeGet->GetText(), "360");

  // The second tap must not pay again, or the savings would end at 1600 instead of 1360.
  ASSERT_TRUE(TapTwice("reward"));
  RunFor(2.2f);
  EXPECT_EQ(Result()->LevelReward_Text->GetText(), "+360");
  EXPECT_EQ(BarGold(), "360");

  // The Ref becomes null when the HUD is destroyed. RunUntil stops there, so the scene's name is
  // read before another frame runs.
  const Ref<View_GameUI> hud = &Hud();
  ASSERT_TRUE(RunUntil([&] { return !hud; }));
  EXPECT_EQ(engine::ActiveSceneName(), "Staff_MainScene")
      << "the house must be open in the frame in which the HUD ends";
  EXPECT_FALSE(Result());
  RunFor(1);
  EXPECT_EQ(TimesLogged("Adverts: ShowFullVideoAd"), 1);
  EXPECT_EQ(GameData::CurrGold(), 1360);
  EXPECT_EQ(GameData::CurrLevel(), 2);
}

TEST_F(LevelViewsTest, OnlyAWatchedAdvertTriplesAndOnlyOnce) {
  Begin(kAdvertDay);
  Finish(100);
  // After an advert that was cancelled or failed, the button must still work, since the same
  // result is used for the next attempt.
  for (const AdvertOutcome outcome : {AdvertOutcome::Cancelled, AdvertOutcome::Failed}) {
    Adverts().outcome = outcome;
    ASSERT_TRUE(TapTwice("reward"));
    RunFor(3);
    EXPECT_EQ(GameData::CurrGold(), 100);
  }

  Adverts().outcome = AdvertOutcome::Earned;
  ASSERT_TRUE(TapTwice("reward"));
  RunFor(1);
  // Pausing and resuming after the reward must not grant it again: 100 + 200 stays 300.
  game->SetPaused(true);
  game->SetPaused(false);
  ASSERT_TRUE(ComeHome());
  EXPECT_EQ(GameData::CurrGold(), 300);
  EXPECT_EQ(TimesLogged("广告播放成功 : End_Multiple_Rewards"), 1);
}

TEST_F(LevelViewsTest, DecliningKeepsThePlainWagesEvenIfAnAdvertWasRequested) {
  Begin(kAdvertDay);
  Finish(100);
  Adverts().outcome = AdvertOutcome::Cancelled;
  // Clicks without running a frame, so that the refusal comes while the request is still open.
  ASSERT_TRUE(engine::SendClick(engine::FindControl("reward")));  // the advert hasn't begun yet
  ASSERT_TRUE(TapTwice("no_thanks"));
  ASSERT_TRUE(ComeHome());
  EXPECT_EQ(GameData::CurrGold(), 100);
  EXPECT_EQ(GameData::CurrLevel(), kAdvertDay + 1);
}

TEST_F(LevelViewsTest, ACouponStandsInForTheAdvert) {
  Begin(kAdvertDay);
  GameData::AdCouponIncrease(3);
  Finish(7);
  // Two taps may use up only one of the three coupons, and the wages are tripled once, from 7 to
  // 21.
  ASSERT_TRUE(TapTwice("reward"));
  EXPECT_EQ(GameData::CurrGold(), 21);
  EXPECT_EQ(GameData::CurrAdCoupon(), 2);
}

TEST_F(LevelViewsTest, AChallengeThatIsMetPaysItsGiftOnce) {
  SetChallenge(kFreeDay, "无", /*gift=*/101, /*giftCount=*/2);
  Begin(kFreeDay);
  LaunchComs::GetCom<GameTaskHandler>()->SetGameTaskComplete();
  Finish(0);
  // Switching the result off and on runs its enabling code again. The gift must stay at 2 pieces
  // and the level must rise by one only.
  Result()->Object()->SetActive(false);
  Result()->Object()->SetActive(true);
  EXPECT_EQ(ItemDataSystem::GetStackCount(101), 2);
  EXPECT_EQ(GameData::CurrLevel(), 2);
}

TEST_F(LevelViewsTest, SwitchesAreSavedAndActAtOnce) {
  // Unlocks the friend's switch but not the pet's, which is why neither state of the pet's row can
  // be tapped further down.
  Begin(1, [] { StaffSaveData::SaveFunctionUnlock("女友系统"); });
  OpenSettings();
  KeepPicture("settings_at_work");
  EXPECT_TRUE(Player().isOutControll());
  const std::pair<std::string, const char*> switches[] = {{"music", ConstStrings::isMusicOn},
                                                          {"sound", ConstStrings::isSoundOn},
                                                          {"vibration", ConstStrings::isVibrateOn},
                                                          {"friend", ConstStrings::isFriendAIOn},
                                                          {"arrow", ConstStrings::isGuideArrowOn}};
  for (const bool on : {false, true}) {
    for (const auto& [row, key] : switches) {
      // The child that can be tapped bears the present state: "/on" switches off and "/off"
      // switches on. The first round therefore turns everything off, the second turns it on again.
      EXPECT_TRUE(TapOn(row + (on ? "/off" : "/on"))) << row;
      // The default is the opposite of what is expected, so a switch that saves nothing fails
      // here.
      EXPECT_EQ(engine::Saves::Player().Get<bool>(key, !on), on) << row;
    }
    RunFor(1);
    EXPECT_EQ(Sounds("背景音乐_工作中"), on);
    if (!on) EXPECT_TRUE(engine::Mixer::Audible().empty());
  }
  EXPECT_FALSE(TapOn("pet/on") || TapOn("pet/off"));

  for (int tap = 1; tap <= 10; ++tap) {
    ASSERT_TRUE(TapOn("version"));
    EXPECT_EQ(LaunchComs::GetCom<FpsText>()->IsEnabled(), tap == 10);
  }
  LaunchComs::GetCom<FpsText>()->SetEnabled(false);
  ASSERT_TRUE(TapTwice("Panel_Setting/close"));
  EXPECT_FALSE(Player().isOutControll());
}

// This also tests switches that are added later. If one isn't complete, the message says what it lacks.
TEST_F(LevelViewsTest, EverySwitchIsOnUntilItIsSwitchedOffAndStaysSo) {
  // The first launch finds the switches on and turns them off, the second finds them off and turns
  // them on, and the third must find them on again. Features are unlocked in the first launch
  // only, because the save carries them over.
  for (const int launch : {1, 2, 3}) {
    const bool on = launch != 2;
    Begin(1, [launch] {
      if (launch != 1) return;
      StaffSaveData::UnlockRolePets(StaffSaveData::kFirstPet);
      for (const char* feature : {EFunction::女友系统, EFunction::宠物系统})
        StaffSaveData::SaveFunctionUnlock(feature);
    });
    OpenSettings();
    const std::string shown = on ? "on" : "off";
    const SceneObject& panel = *Hud().NeedInChildren<UI_Settings>()->Object();
    for (const SceneObject* row : panel.NeedChild("window")->Children()) {
      // Rows are recognised by a child named after the state. Other children of the window, which
      // have none, are passed over.
      if (!row->FindChild(shown)) continue;
      ASSERT_TRUE(row->NeedChild(shown)->IsActive())
          << row->name << " isn't " << shown
          << ": its row in state/save/game_data.cpp or flow/ui_settings.cpp is missing or wrong";
      ASSERT_TRUE(TapOn(Concat(row->name, "/", shown)))
          << row->name << " is dead: flow/ui_settings.cpp or base/Panel_Setting.prefab lacks it";
      // Opens the settings anew after every tap, so that the state shown comes from what was
      // stored. `row` is used afterwards, so closing must hide the panel and not destroy it.
      ASSERT_TRUE(TapOn("Panel_Setting/close"));
      OpenSettings();
      ASSERT_FALSE(row->NeedChild(shown)->IsActive())
          << row->name << " shows another switch's state: its row in flow/ui_settings.cpp is wrong";
    }
    if (launch != 3) Relaunch();
  }
}

TEST_F(LevelViewsTest, ATuneCarriesOnBehindTheResultUntilTheHousePlaysItsOwn) {
  Begin(1);
  Finish(100);
  // Long enough to show that the tune goes on; with the music off, the next test expects it to end
  // within 1.5 s.
  RunFor(8);
  EXPECT_TRUE(Sounds("角色欢呼"));
  EXPECT_FALSE(Sounds("背景音乐"));
  ASSERT_TRUE(TapTwice("reward"));
  ASSERT_TRUE(ComeHome());
  ASSERT_TRUE(RunUntil([] { return Sounds("背景音乐_主界面"); }, kMaxLoadSeconds));
  EXPECT_FALSE(Sounds("角色欢呼"));
}

TEST_F(LevelViewsTest, WithTheMusicOffOnlyTheCheerIsHeard) {
  Begin(1, [] { GameData::isMusicOn = false; });
  Step().Success();
  EXPECT_TRUE(Sounds("角色欢呼"));
  RunFor(1.5f);
  EXPECT_FALSE(Sounds("角色欢呼"));
}

TEST_F(LevelViewsTest, TheHomeButtonPaysNothingEvenDuringTheCheer) {
  Begin(1);
  // Gives the day wages that would show in the savings if going home paid them.
  GoldManager::instance->levelGetGold = 100;
  Step().Success();
  // Stops one second before the cheer ends, when success is already settled but the result isn't
  // open yet. This needs a successAnimTime of more than 1.
  RunFor(Step().successAnimTime - 1);
  OpenSettings();
  ASSERT_TRUE(TapTwice("in_level/home"));
  EXPECT_FALSE(Hud().Panel_Setting->IsActive()) << "the settings stay open while the screen goes dark";
  ASSERT_TRUE(ComeHome());
  RunFor(1);
  EXPECT_EQ(GameData::CurrGold(), 0);
  EXPECT_EQ(GameData::CurrLevel(), 1);
  EXPECT_EQ(TimesLogged("Adverts: ShowFullVideoAd"), 1);
  // A hold left over from the settings would keep the count above 0.
  EXPECT_EQ(*PauseGame::pauseGameViewNum, 0);

  ASSERT_TRUE(RunUntil([] { return engine::FindControl("settingBtn") != nullptr; }, kMaxLoadSeconds));
  ASSERT_TRUE(TapOn("settingBtn"));
  RunFor(0.3f);
  EXPECT_FALSE(TapOn("in_level/home"));
  // Off and on again in the house must bring back the house's own tune, not the one of the work.
  ASSERT_TRUE(TapOn("music/on") && TapOn("music/off"));
  RunFor(1);
  EXPECT_TRUE(Sounds("背景音乐_主界面"));
}

}  // namespace

/*
 * Enters a day with a chosen amount of gold, has the upgrade area set up and plays through it as a
 * player would: stand on the trigger, tap in the panel that opens, read gold, levels and labels.
 * Arrive must come first, then InitHouseTools, and only then StepIn, which needs the trigger that
 * Area() hands out. UpgradeGuide uses the same fixture to check where the guide's arrow points on
 * several days.
 */
#include "engine/host/screen.h"
#include "engine/interface/image.h"
#include "level/upgrades/upgrade_manager.h"
#include "level/upgrades/view_upgrade_ui.h"
#include "support/handwork_test.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

// No level creates the upgrade area, so the test does.
class UpgradeArea : public HandworkTest {
 protected:
  UpgradeArea() { engine::Screen::SetSize(405, 720); }

  // Goes to the start position first because an earlier call leaves the player on the trigger; a
  // second call would otherwise not enter it anew.
  [[nodiscard]] bool StepIn() {
    StandAt(Player().initPosition);
    StandAt(Area().addToolsTriggerObj->Position());
    RunFor(0.5f);
    return Hud().Upgrades->IsActive();
  }

  static UpgradeManager& Area() { return *UpgradeManager::Instance(); }
  static View_UpgradeUI& Panel() { return *Area().upgradeUI; }
};

TEST_F(UpgradeArea, OneTapBuysOneLevelHoweverOftenThePanelWasOpen) {
  ASSERT_TRUE(Arrive(13, [] {
    GameData::GoldIncrease(100);
    GameData::UpgradeCapacity(8);
  }));
  Area().InitHouseTools();
  Walk("w", 0.3f);
  RunFor(1);
  StandAt(Area().addToolsTriggerObj->Position() - kRight * 2.2f);
  RunFor(1);
  EXPECT_TRUE(Area().IsVisible() && GameData::NeedUpgradeGuide());
  KeepPicture("upgrade_area");
  ASSERT_TRUE(StepIn());
  EXPECT_FALSE(GameManager::playerCanTouch() || GameData::NeedUpgradeGuide());
  ASSERT_TRUE(TapOn("Upgrades/window/close"));
  EXPECT_TRUE(GameManager::playerCanTouch());

  ASSERT_TRUE(StepIn());
  // Eight upgrades have brought capacity to level 9, so the bar stands at nine tenths. The
  // purchase below makes it level 10, where the bar begins again at 0.
  EXPECT_FLOAT_EQ(Panel().capacity->progress->Fill(), 0.9f);
  ASSERT_TRUE(TapOn("capacity/buy"));
  ASSERT_TRUE(TapOn("strength/buy"));
  RunFor(0.25f);
  KeepPicture("upgrade_panel");
  // The two purchases cost 61 together. The 39 left are less than the 63 asked for the next level
  // of strength, so that price is read from the grey label.
  EXPECT_EQ(GameData::CurrGold(), 39);
  EXPECT_EQ(GameData::CurrentStrength(), 2);
  EXPECT_EQ(Player().strength, 2);
  EXPECT_FALSE(View_GoldAndDiamondUI::Instance()->todaysPay->IsActive())
      << "now the counter must show the player's savings";
  EXPECT_EQ(Panel().capacity->lv->GetText(), "LV.10");
  EXPECT_EQ(Panel().capacity->progress->Fill(), 0);
  EXPECT_EQ(Panel().strength->price_grey->GetText(), "63");
  // Calls the purchase directly, so the refusal can't come from the state of a button.
  Panel().UpgradeSpeed(true);
  EXPECT_EQ(GameData::CurrentSpeed(), 1) << "the player can't pay for it";
}

class UpgradeGuide : public UpgradeArea, public testing::WithParamInterface<int> {};

TEST_P(UpgradeGuide, LeadsToTheArea) {
  ASSERT_TRUE(Arrive(GetParam(), [] { GameData::GoldIncrease(100); }));
  Area().InitHouseTools();
  Step().guideStateDic[EGuideState::FirstWork] = true;  // or the guide to the work would be shown instead
  StandAt(Area().addToolsTriggerObj->Position() - kForward * 2.2f);
  RunFor(0.5f);
  KeepPicture(Concat("upgrade_guide_", GetParam()));
  // Measured on the ground, so that the height of the arrow's target doesn't count.
  EXPECT_LT(Length(Flat(Player().ArrowTargetTrans->Position() - Area().addToolsTriggerObj->Position())),
            0.5f);
}

// Days with old furniture, cement and a pool.
INSTANTIATE_TEST_SUITE_P(Days, UpgradeGuide, testing::Values(13, 15, 16));

TEST_F(UpgradeArea, PastTheLastPriceTheButtonStaysGrey) {
  ASSERT_TRUE(Arrive(13, [] {
    // Gives the largest 64-bit amount, so that lack of gold can't be what turns the button grey.
    GameData::GoldIncrease(UINT64_MAX);
    GameData::UpgradeSpeed(199);
  }));
  Area().InitHouseTools();
  ASSERT_TRUE(StepIn());
  ASSERT_TRUE(TapOn("speed/buy"));
  EXPECT_TRUE(Panel().speed->btn_grey->IsActive() && !Panel().speed->btn_money->IsActive());
}

}  // namespace

/*
 * Follows a special order from the letter at the mailbox to its panel and on to the park: locked,
 * waiting, paid for and finished. ComeToTheMailbox sets the saved state and enters the house;
 * Letter and Panel then reach the two places that must agree about it. The tests choose how much
 * of the wait is left by the seconds they pass in, and relaunch to see what the save alone brings
 * back.
 */
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/pointer.h"
#include "engine/interface/text.h"
#include "engine/scene/scenes.h"
#include "staff/views/staff_ui_special_order_button.h"
#include "staff/views/staff_ui_special_order_panel.h"
#include "state/save/game_data.h"
#include "state/spec_level_handle.h"
#include "support/house_test.h"
#include "views/staff_ui_achieve_task_reward_node.h"

namespace {

// Twelve hours in seconds. With 0 seconds since the last order the panel shows 11h59m soon after;
// with kWait - 5 only five seconds are left.
constexpr int kWait = 43200;

class SpecialOrder : public HouseTestBase {
 protected:
  // Without a value the save stays as it is: locked when fresh, or as the last run left it after a
  // Relaunch. With a value, InitAtMailbox must come last, so that the letter reads the unlock and
  // the time just saved.
  void ComeToTheMailbox(std::optional<int> secondsSinceLast) {
    Enter();
    if (secondsSinceLast) {
      StaffSaveData::UnlockSpecialOrder();
      SpecLevelHandle::SaveLastOrderTime(*secondsSinceLast);
      StaffUI_SpecialOrderButton::InitAtMailbox();
    }
    RunFor(1);
  }
  static StaffUI_SpecialOrderButton& Letter() {
    return *House()->MailBoxTrans->NeedInChildren<StaffUI_SpecialOrderButton>(true);
  }
  static StaffUI_SpecialOrderPanel& Panel() {
    return *StaffView_MainUI::Instance()->Special_Order_Panel->Need<StaffUI_SpecialOrderPanel>();
  }
  // Waits for the icon rather than for a fixed time, and gives false if it does not show within 60
  // seconds. The panel counts as open only then.
  [[nodiscard]] bool Open(SceneObject* face) {
    Tap(engine::ScreenPositionOf(face).value());
    if (!RunUntil([] { return Panel().mission_icon->Object()->IsActive(); }, 60)) return false;
    RunFor(0.5f);
    return true;
  }
  static StaffUI_AchieveTaskRewardNode& Slot(int k) {
    return *Panel().mission_reward->NeedChild(k)->Need<StaffUI_AchieveTaskRewardNode>();
  }
};

TEST_F(SpecialOrder, TheLockedMailboxNamesTheTaskThatOpensIt) {
  ComeToTheMailbox({});
  ASSERT_TRUE(Open(Letter().mail_lock_obj));
  KeepPicture("order_locked");
  EXPECT_EQ(Panel().objUnlockText->GetText(), "完成 神秘来信 解锁");
  EXPECT_FALSE(TapOn(Panel().button_RootTs));
  ASSERT_TRUE(TapOn(Panel().close_Button));
  EXPECT_TRUE(StaffView_MainUI::Instance()->IsMainUIShown());
  EXPECT_TRUE(Letter().lock_obj->IsActive());
}

TEST_F(SpecialOrder, ThePadlockShowsOnlyWithTheMailbox) {
  engine::Saves::Player().Set("chapter", 8);  // a day on which the row of days is shown above the Play button
  ComeToTheMailbox({});
  // Tall first, then short. Four frames are enough to start the fade but not to end it; 0.2
  // seconds later the padlock must be fully there at 1200 and fully gone at 960, where the row of
  // days needs the place.
  for (const int height : {1200, 960}) {
    engine::Screen::SetSize(540, height);
    Frames(4);
    const engine::CanvasGroup& lock = *Letter().lock_obj->Need<engine::CanvasGroup>();
    EXPECT_TRUE(lock.Alpha() > 0 && lock.Alpha() < 1) << "the padlock must fade";
    RunFor(0.2f);
    EXPECT_EQ(lock.Alpha(), height == 960 ? 0 : 1);
  }
}

TEST_F(SpecialOrder, NoPadlockFlashesUpOverTheRowOfDays) {
  engine::Saves::Player().Set("chapter", 8);
  Enter();
  for (const bool comesBack : {false, true}) {
    if (comesBack) {
      // Ends with this block, without Release, so the frames watched below begin just as the HUD
      // comes back.
      const HudHold hud = StaffView_MainUI::Instance()->HideMainUI();
      RunFor(0.5f);
    }
    for (int frame = 0; frame < 40; ++frame) {
      Frames(1);
      const SceneObject* lock = Letter().lock_obj;
      const auto alpha = [](SceneObject* node) { return node->GetOrAdd<engine::CanvasGroup>()->Alpha(); };
      // The padlock is invisible if either its own alpha or its parent's is 0, so the product is
      // what counts. Looking at each frame catches even a flash of a single one.
      if (lock->IsActive()) EXPECT_EQ(alpha(Letter().lock_obj) * alpha(lock->Parent()), 0) << frame;
    }
  }
}

TEST_F(SpecialOrder, TheWaitRunsOutInTheOpenPanelAndOverTheMailbox) {
  for (const bool inPanel : {true, false}) {
    Relaunch();
    ComeToTheMailbox(kWait - 5);
    ASSERT_TRUE(Letter().countdown_obj->IsActive());
    EXPECT_FALSE(Letter().unlock_obj->IsActive());
    if (inPanel) {
      KeepPicture("order_mailbox_waits");
      ASSERT_TRUE(Open(Letter().countdown_obj));
      KeepPicture("order_waits");
      EXPECT_NE(Panel().buttonConditionType, ViewBase_ButtonAdsTest::ButtonConditionType::免费);
      // The last digit is left open, since part of the five seconds has already gone by.
      EXPECT_THAT(Panel().timeStamp_text->GetText(), HasSubstr(" 00h00m0"));
    }
    RunFor(6);
    if (inPanel) {
      EXPECT_FALSE(Panel().timeStamp_obj->IsActive());
      EXPECT_TRUE(Panel().Obj_FreeGet->IsActive());
      EXPECT_FALSE(Panel().Obj_Ads->IsActive() || Panel().Obj_AdsLoading->IsActive());
      ASSERT_TRUE(TapOn(Panel().close_Button));
    }
    EXPECT_TRUE(Letter().unlock_obj->IsActive());
    EXPECT_FALSE(Letter().countdown_obj->IsActive());
  }
}

TEST_F(SpecialOrder, APaidOrderIsKeptUntilItsParkHasBeenPlayedToTheEnd) {
  // Nearly the whole wait is still ahead, so only a payment, here the coupon, can open the order.
  ComeToTheMailbox(5);
  GameData::AdCouponIncrease(1);
  Relaunch();
  ComeToTheMailbox({});
  ASSERT_TRUE(Open(Letter().countdown_obj));
  ASSERT_TRUE(TapOn(Panel().button_RootTs));
  EXPECT_TRUE(*SpecLevelHandle::s_canEnter);
  EXPECT_EQ(GameData::CurrAdCoupon(), 0);
  ASSERT_TRUE(RunUntil([] { return engine::ActiveSceneName() == "GameScene"; }, kMaxLoadSeconds));
  RunFor(0.5f);
  EXPECT_FALSE(engine::FindInScene("dusk")) << "the open panel must leave no shade in the park";
  // The clock is put back to this moment after the relaunch. The letter must be open because the
  // order was paid for, not because time has passed.
  const int64_t now = Time::UtcSeconds();
  Relaunch();  // in the park, or on the way there
  Time::Script(now);
  ComeToTheMailbox({});
  EXPECT_TRUE(Letter().unlock_obj->IsActive());
}

TEST_F(SpecialOrder, TheResultMarksWhatWasWonAndThenOffersTheNextOrder) {
  ComeToTheMailbox(0);
  // Stands for a level that has just been played: the panel takes its result from these static
  // fields.
  SpecLevelHandle::s_lastSpecLevelNo = 5003;
  SpecLevelHandle::s_lastSpecRewordCount = 2;
  SpecLevelHandle::s_rewardMoney = 680;
  StaffView_MainUI::Instance()->ShowSpecialOrderUI();
  ASSERT_TRUE(RunUntil([] { return Panel().objFinish->IsActive(); }));
  RunFor(0.5f);
  KeepPicture("order_result");
  EXPECT_EQ(Slot(0).txt_amount->GetText(), "X680");
  EXPECT_EQ(Slot(1).txt_amount->GetText(), "X16");
  for (int k = 0; k < 4; ++k) {
    EXPECT_TRUE(Slot(k).img_get->Object()->IsActive());
    // Slot 0 holds the money and the count of 2 covers the rewards after it, so 1 + 2 = 3 slots
    // are marked as won and the fourth as failed.
    EXPECT_EQ(Slot(k).img_get->GetSprite(), k < 3 ? Slot(k).spr_success : Slot(k).spr_failed) << k;
  }
  Tap({20, 20});
  EXPECT_TRUE(Panel().Object()->IsActive()) << "a tap on the backdrop must not close it before the end";

  // The close button appears only when the panel has moved on to the next order, which is why the
  // amount has changed and the marks are gone.
  ASSERT_TRUE(RunUntil([] { return Panel().close_Button->IsActive(); }));
  EXPECT_EQ(Slot(1).txt_amount->GetText(), "X12");
  EXPECT_FALSE(Slot(0).img_get->Object()->IsActive());
  EXPECT_THAT(Panel().timeStamp_text->GetText(), HasSubstr(" 11h59m"));
  Tap({20, 20});
  EXPECT_FALSE(Panel().Object()->IsActive());
}

}  // namespace

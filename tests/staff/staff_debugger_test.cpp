/*
 * These tests push the buttons of the house panel by screen position and check what each does to
 * the save and the hub. OpenInTestBuild comes first, because the panel opens only in a test build.
 * Many pushes are made at awkward moments, such as on the way to work or in the middle of a story,
 * and the hub must be playable afterwards.
 */
#include "staff/staff_debugger.h"

#include "app/story_bot.h"
#include "characters/change_room.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/stories/staff_story_base.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/stories/staff_view_guide.h"
#include "state/game_config.h"
#include "state/save/staff_task_data.h"
#include "state/tables/new_config.h"
#include "support/paying_test.h"
#include "views/ui_loading_canvas.h"
#include "views/view_transitions.h"

namespace {

class HousePanel : public PayingTestBase {
 protected:
  static constexpr float kLeftSide = 0.13f, kRightSide = 0.87f;

  static StaffDebugger& Panel() { return *Hub()->Need<StaffDebugger>(); }
  // Rows are counted from the top, each 4% of the screen's height, and 1.5% more leads into the
  // button. Row 5 is tapped at 1 - 0.2 - 0.015 = 0.785 of the height.
  void Push(int row, float side = kRightSide) {
    Frames(2);
    Tap(engine::Screen::Size() * Vec2(side, 1 - 0.04f * row - 0.015f));
    Frames();
  }
  // The build type is set between Relaunch and EnterAndWait, so that the hub starts with it. A
  // failed ASSERT here leaves only this helper, and the test itself goes on.
  void OpenInTestBuild() {
    Relaunch();
    GameConfig::buildTypeOfRun = EBuildType::Test;
    EnterAndWait();
    Push(4);
    ASSERT_TRUE(Panel().OpenGM);
  }
};

TEST_F(HousePanel, IsNotThereForPlayers) {
  Push(4);
  EXPECT_FALSE(Panel().OpenGM);
}

TEST_F(HousePanel, UnlocksSpecialOrdersAndSetsTheirWait) {
  OpenInTestBuild();
  const SceneObject& ready = *House()->MailBoxTrans->NeedInChildren("unlock_obj");
  // On the left side, row 8 makes the order ready, row 9 starts a wait longer than 7 seconds, and
  // row 10 one that ends within 7 seconds but not at once.
  Push(8, kLeftSide);
  EXPECT_TRUE(ready.IsActive());
  Push(9, kLeftSide);
  RunFor(7);
  EXPECT_FALSE(ready.IsActive());
  Push(10, kLeftSide);
  EXPECT_FALSE(ready.IsActive());
  RunFor(7);
  EXPECT_TRUE(ready.IsActive());
}

TEST_F(HousePanel, GivesAndTakesPossessions) {
  OpenInTestBuild();
  KeepPicture("house_panel");
  const uint64_t gold = SavedGold();
  for (const int row : {6, 8, 9, 18}) Push(row);
  Push(13, kLeftSide);
  EXPECT_EQ(SkinCount(), std::ssize(AllSkins()));
  EXPECT_EQ(SavedGold() - gold, 101000);
  EXPECT_EQ(StaffSaveData::CurrCoins(), 999);
  EXPECT_EQ(GameData::CurrAdCoupon(), 2);
  Push(19);
  // One sum shows that gold, coins and coupons are all gone.
  EXPECT_EQ(SavedGold() + StaffSaveData::CurrCoins() + GameData::CurrAdCoupon(), 0);

  // Five ids, most of them unusable, may log exactly one error and leave exactly one gift.
  for (const char* id : {"", "x", "99999", "7", "2002"}) {
    Panel().giftId = id;
    Push(5);
  }
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("物品ID输入错误")));
  EXPECT_EQ(StaffGiftManager::Instance()->giftObjDic.size(), 1);
}

TEST_F(HousePanel, FurnishesAndSwitchesHouses) {
  OpenInTestBuild();
  Push(17);  // sends the dog to its kennel, but there is no dog yet
  Push(11);
  EXPECT_TRUE(StaffSaveData::IsFurnitureUnlockAllByHouse(1));
  RunFor(6);
  KeepPicture("house_panel_furnished");
  // Each push leads to the next house, and after the fourth to the first again. The next push has
  // to wait until the change has ended.
  for (const int house : {2, 3, 4, 1}) {
    Push(12);
    ASSERT_TRUE(RunUntil([] { return Hub()->isConvertEnd; }, kMaxLoadSeconds));
    EXPECT_EQ(Hub()->houseId, house);
  }
  ASSERT_TRUE(TapOn("btnPlay"));
  RunFor(1);
  // Changes the house when the player has already set off. The hub still goes away, but walking
  // must be allowed again.
  Push(12);
  ASSERT_TRUE(RunUntil([] { return !Hub(); }, kMaxLoadSeconds));
  EXPECT_TRUE(*MetaHandler::ChangeRoom::OpenData::canNav) << "otherwise nobody could walk at work";
}

TEST_F(HousePanel, AddsADogAndANewHudEvenIfThePlayerHasJustLeftForWork) {
  OpenInTestBuild();
  for (const bool setsOff : {false, true}) {
    SCOPED_TRACE(setsOff);
    // Held to show that the old HUD is destroyed: the reference must be empty once the new one is
    // there.
    const Ref<StaffView_MainUI> hud = StaffView_MainUI::Instance();
    if (setsOff) {
      Push(4);
      ASSERT_TRUE(TapOn("btnPlay"));
      RunFor(1);
      UI_LoadingCanvas::Instance()->Show();  // as if a slow disk kept the loading screen open
    }
    Push(16);
    const auto canPlay = [] { return engine::TapPointOf(engine::FindControl("btnPlay")).has_value(); };
    // Hub() is asked first, because there may be none while the scenes change.
    ASSERT_TRUE(RunUntil([&] { return Hub() && Hub()->petCtr && canPlay(); }, kMaxLoadSeconds));
    EXPECT_FALSE(hud);
    // A black cover left over from the transition would hide the new hub.
    const auto* dark = View_Transitions::Instance()->translateBlackUI->Get<engine::CanvasGroup>();
    EXPECT_TRUE(dark && dark->Alpha() == 0);
    EXPECT_FALSE(setsOff && UI_LoadingCanvas::Instance()->Object()->IsActive());
  }
}

TEST_F(HousePanel, PlaysAndSkipsStories) {
  OpenInTestBuild();
  Panel().taskId = "8";
  Push(20);
  EXPECT_TRUE(RunUntil([] { return StaffStoryManager::IsPlaying(); }, kMaxLoadSeconds));
  EXPECT_TRUE(StaffSaveData::IsFunctionUnlock(EFunction::钞票翻倍增益系统));
  // Skips the story. What the jump to task 8 gave must be in the save, so it is checked after
  // coming back.
  Push(7);
  EXPECT_TRUE(RunUntil(HudShows));
  ComeBackAfter(0);
  EXPECT_EQ(GameData::CurrLevel(), 4);
  EXPECT_TRUE(Hub()->petCtr && Hub()->friendCtr);
}

// A tester may have no girlfriend, dog or house yet, and may start the next story before one has ended.
TEST_F(HousePanel, PlaysTheStoryOfAnyTaskAtAnyTime) {
  OpenInTestBuild();
  // Goes backwards, so that each later story meets a save that is already further on than its own
  // task.
  for (const int task : {24, 21, 18, 13, 11, 10, 9, 6, 5, 2}) {
    SCOPED_TRACE(task);
    const Ref<StaffStoryManager> stories = StaffStoryManager::Instance();
    Panel().taskId = Concat(task);
    Push(20);
    ASSERT_TRUE(RunUntil(
        [&] {
          return stories->currentStory &&
                 stories->currentStory->Object()->name.ends_with(StaffTaskData::Row(task).story_name);
        },
        kMaxLoadSeconds));
    for (int second = 0; second < 12; ++second) {
      // A failed tap doesn't matter here: after twelve seconds the next story starts, whether this
      // one has ended or not.
      std::ignore = TapOn(StoryBot::NextTap());
      RunFor(1);
    }
    // The next story would wait for the windows that this one has opened.
    StaffView_MainUI::Instance()->HideAllPopUI();
  }
  Push(7);
  EXPECT_TRUE(RunUntil(HudShows));
  EXPECT_FALSE(StaffStoryManager::IsPlaying());

  // The same button must also remove a forced guide that belongs to no running story.
  StaffView_Guide::Instance()->ShowForceGuide(engine::FindControl("btnPlay"));
  Push(7);
  EXPECT_FALSE(StaffView_Guide::Shown());
}

}  // namespace

/*
 * Checks the tasks, their book and their rewards, from the saved progress to what the player sees
 * and can tap. A test writes a save, launches the game or enters the house, and then taps, swipes
 * or buys; it reads the outcome from both the save and the views. One launch can serve several
 * tasks, because the current one can be swapped in between, but purchases and gold carry over to
 * the next. Tests of interrupted collecting launch the game again and expect each reward exactly
 * once. Goals and some prices come from the task table, while other sums, such as 400 gold, are
 * written out and depend on that table too.
 */
#include "engine/graphics/texture.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/res.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/shop/staff_ui_gift.h"
#include "staff/tasks/staff_task_go_to_guide.h"
#include "staff/tasks/staff_view_achieve_task.h"
#include "staff/views/staff_hud_panels.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "state/save/item_data_system.h"
#include "state/spec_level_handle.h"
#include "support/task_test.h"
#include "views/staff_ui_achieve_task_reward_node.h"

namespace {

using Rewards = std::vector<StaffTaskData::Reward>;

constexpr int kGold = 1;

class Tasks : public TaskTestBase {
 protected:
  static StaffView_AchieveTask& Book() { return *StaffView_MainUI::View_TaskAchievePop; }
  static bool IsBookOpen() { return Book().Object()->IsActive(); }
  static std::string Page() { return Book().txt_page->GetText(); }
  // A page has the number of its task, so task 3 is on the page "3 / " followed by the table's
  // last id.
  static std::string PageOf(int taskId) { return Concat(taskId, " / ", LastId("任务表")); }

  // Replaces the current task.
  void BeCurrent(int taskId) {
    // The old task is closed first, while `Current()` still names it. The new one is saved as in
    // progress before the manager is told to take it up.
    StaffTaskData::ChangeState(Current(), StaffTaskStatusEnum::已领取);
    StaffTaskData::SaveTaskData(taskId, {taskId, StaffTaskStatusEnum::进行中});
    StaffTaskManager::Instance()->GetTask(taskId, true);
  }

  // The distance is in units of a screen 1080 wide: on one of 540 pixels, 20 units are 10 pixels.
  // A positive distance turns back and a negative one forward. The first move goes straight down,
  // so the sideways way is made in one step. The wait at the end lets the page finish turning.
  void Swipe(float units) {
    const float pixelsAUnit = engine::Screen::Size().x / 1080;
    const Vec2 from = Vec2(540, 700) * pixelsAUnit;
    Press(from);
    DragTo(from + Vec2(0, 60));
    DragTo(from + Vec2(units * pixelsAUnit, 60));
    Release();
    RunFor(0.6f);
  }

  static SceneObject* Hand() {
    return StaffView_MainUI::Instance()
        ->Object()
        ->NeedInChildren("GreenholdMataUi")
        ->NeedChild(0)
        ->NeedChild(0);
  }
  // Compares places in the scene, as the hand isn't a child of the button. A hidden hand may still
  // lie there, so it must be active too.
  static bool HandIsOn(const SceneObject* button) {
    return Hand()->IsActive() && Distance(Hand()->Position(), button->Position()) < 0.01f;
  }
};

// One chapter below the goal of task 1 there is no task button; at the goal the book opens with a
// guide. The advert is set to fail, so the 400 gold can only come from a doubling that needs no
// advert.
TEST_F(Tasks, BeginWithTheFirstRewardWhichIsDoubledForFree) {
  NewSave(1, 0);
  engine::Saves::Player().Set("chapter", StaffTaskData::Row(1).value - 1);
  LaunchWithTasks();
  EXPECT_FALSE(engine::FindControl("btnTask"));

  engine::Saves::Player().Set("chapter", StaffTaskData::Row(1).value);
  LaunchWithTasks();
  ASSERT_TRUE(StaffView_Guide::Shown());
  KeepPicture("book_first_reward");
  EXPECT_FALSE(TapOn("task_book/close") || TapOn("task_book/collect"));
  Adverts().outcome = engine::AdvertOutcome::Failed;
  ASSERT_TRUE(TapOn(Book().ForceGuideObj()));
  EXPECT_EQ(SavedGold(), 400u);
  EXPECT_EQ(StaffTaskData::GrantedFor(1), (Rewards{{kGold, 400}}));
  // The book stays locked after the payment as well, until it has turned to the second page.
  EXPECT_FALSE(TapOn("task_book/close") || TapOn("task_book/next"));

  EXPECT_TRUE(RunUntil([] { return Sounds("敲章"); }));
  ASSERT_TRUE(RunUntil([] { return Page() == PageOf(2) && !Book().IsTurning(); }));
  ASSERT_TRUE(TapOn("task_book/close"));
  ExpectAllGivenBack();
}

TEST_F(Tasks, AnOldSaveCatchesUpButOnlyItsFirstRewardIsFree) {
  NewSave(40, 0);
  LaunchWithTasks();
  StaffSaveData::UnlockAllFurniture();
  // Day 40 is far beyond the goal, but the counted amount stops at the goal.
  EXPECT_EQ(StaffTaskData::GetCurTypeTaskData(1).nowAmount, StaffTaskData::Row(1).value);
  ASSERT_TRUE(TapOn(Book().ForceGuideObj()));
  ASSERT_TRUE(RunUntil([] { return Page() == PageOf(2) && !Book().IsTurning(); }));
  ASSERT_TRUE(IsComplete()) << "with nothing left to buy the task must be complete";

  // From the second task on, doubling needs an advert. A failed one must leave the task
  // uncollected and the button usable for another try.
  Adverts().outcome = engine::AdvertOutcome::Failed;
  ASSERT_TRUE(TapOn(Book().ForceGuideObj()));
  RunFor(5);
  EXPECT_EQ(Current(), 2);
  Adverts().outcome = engine::AdvertOutcome::Earned;
  ASSERT_TRUE(RunUntil([&] { return TapOn(Book().ForceGuideObj()); }));
  ASSERT_TRUE(RunUntil([] { return StaffStoryManager::IsPlaying(); }, 20));
  EXPECT_EQ(StaffSaveData::CurrCoins(), 20u);
  ASSERT_TRUE(TapThrough());
  ExpectAllGivenBack();
  EXPECT_TRUE(Hub()->friendCtr);
}

TEST_F(Tasks, ASaveThatLostItsTaskGoesOnBehindTheLastCollected) {
  NewSave(9, 0);
  SaveCareerUpTo(8);
  using Records = OrderedMap<int, STaskData>;
  // Task 3 was collected long ago and task 999 isn't in the table. Either record must be reported
  // and dropped, and task 8 takes its place as the first one not yet collected.
  for (const int stray : {3, 999}) {
    Records records;
    records[stray] = {stray, StaffTaskStatusEnum::已完成, 1};
    StaffSaveData::File().Set(StaffConst::Key_Staff_Current_Task_Data, records);
    LaunchWithTasks();
    EXPECT_FALSE(TakeErrors().empty());
    EXPECT_EQ(StaffTaskData::CurrentTaskDic().size(), 1u);
    EXPECT_EQ(Current(), 8);
  }
}

// All tasks share one save, and each step builds on the purchases before it. A purchase added or
// removed here changes the counts further down.
TEST_F(Tasks, EachKindCountsItsOwnGoal) {
  NewSave(5, 100'000);
  SaveCareerUpTo(2);
  Relaunch();
  SaveTasksAsNew();
  LetFourGroupsOpenTheKitchen();
  EnterAndWait();
  Buy(kLiving, kFloor);
  EXPECT_FALSE(IsComplete());
  Buy(kLiving, kFloor, 2);
  EXPECT_TRUE(IsComplete()) << "any two purchases must count";

  // This task counts groups, not purchases: the walls bought twice are one group, and the sofa is
  // the second.
  BeCurrent(11);
  Buy(kLiving, kWalls);
  Buy(kLiving, kWalls, 2);
  EXPECT_FALSE(IsComplete());
  Buy(kLiving, kSofa);
  EXPECT_TRUE(IsComplete()) << "two new groups must count";

  BeCurrent(4);
  EXPECT_FALSE(IsComplete());
  Buy(kLiving, kTable);
  EXPECT_TRUE(IsComplete()) << "the second room's experience must be enough";

  BeCurrent(7);
  // The floor, walls, sofa and table were bought before this task began and count all the same.
  // The television is the fifth and last.
  EXPECT_EQ(StaffTaskData::GetCurTypeTaskData(7).nowAmount, 4);
  Buy(kLiving, kTelevision);
  EXPECT_TRUE(IsComplete()) << "the whole room must count";

  BeCurrent(10);
  // Leaves exactly the price of the house, which is enough. One gold less must take the completion
  // back.
  ASSERT_TRUE(GameData::GoldConsume(SavedGold() - StaffTaskData::Row(10).value));
  EXPECT_TRUE(IsComplete());
  ASSERT_TRUE(GameData::GoldConsume(1));
  EXPECT_FALSE(IsComplete()) << "the house must be too expensive again";

  // The last task must stay open whatever is added, as no other follows it.
  BeCurrent(LastId("任务表"));
  StaffTaskData::GM_AddAmount(10);
  EXPECT_FALSE(IsComplete());
}

TEST_F(Tasks, AHousesLevelIsNotReachedByVisitingAnother) {
  BeginAt(12);
  SwitchTo(1);
  // Experience goes to the house the player is in, and the next call lets the task count it. The
  // same 1000 points do nothing for task 12 in house 1 but complete it in house 2.
  StaffSaveData::AddExp(1000);
  StaffTaskData::AddHouseExp();
  EXPECT_FALSE(IsComplete());

  SwitchTo(2);
  StaffSaveData::AddExp(1000);
  StaffTaskData::AddHouseExp();
  EXPECT_TRUE(IsComplete());
}

TEST_F(Tasks, PagesTurnByButtonAndBySwipe) {
  BeginAt(3);
  OpenBook();
  EXPECT_TRUE(engine::FindControl("task_book/go"));
  // A swipe of 19 units is just too short to turn the page, and one of 20 is enough.
  Swipe(19);
  EXPECT_EQ(Page(), PageOf(3));
  Swipe(-20);
  EXPECT_EQ(Book().txt_desc->GetText(), "?  ?  ?");
  EXPECT_FALSE(engine::FindControl("task_book/go"));
  engine::Screen::SetSize(540, 960);
  // Three swipes lead from page 4 to page 1. The other two must stop there, also on a screen of
  // half the width.
  for (int i = 0; i < 5; ++i) Swipe(20);
  EXPECT_EQ(Page(), PageOf(1));
  EXPECT_TRUE(Book().img_received->IsActive());
  EXPECT_FALSE(TapOn("task_book/last") || Book().Object()->FindInChildren("last_page"));

  ASSERT_TRUE(TapOn("task_book/next") && TapOn("task_book/next"));
  ASSERT_TRUE(TapOn("task_book/close")) << "it must also close while a page turns";
  OpenBook();
  EXPECT_EQ(Page(), PageOf(3));
  EXPECT_TRUE(TapOn("task_book/go"));
}

TEST_F(Tasks, EveryPageHasItsPictureAndItsIcons) {
  const int pages = LastId("任务表");
  BeginAt(pages);
  engine::Screen::SetSize(405, 720);
  OpenBook();
  // Held weakly, or the test itself would keep the texture in memory.
  std::weak_ptr<engine::Texture> picture;
  for (int page = pages; page >= 1; --page) {
    SCOPED_TRACE(page);
    ASSERT_TRUE(RunUntil([] { return Book().img_icon_bg->Object()->IsActive() && !Book().IsTurning(); }));
    EXPECT_EQ(Book().txt_name->GetText(), StaffTaskData::Row(page).name);
    for (const auto& slot : Book().taskRewardNodeList)
      EXPECT_TRUE(!slot->Object()->IsActive() || slot->img_icon->GetSprite());
    // Stores this page's picture and takes out the one before. On the first round that is empty
    // and counts as expired. Two neighbouring pages may share a picture, which then rightly stays
    // alive.
    const std::weak_ptr<engine::Texture> last =
        std::exchange(picture, Book().img_icon_bg->GetSprite()->texture);
    Frames(3);
    engine::Display::DrawDry();
    // Adding 100 gives all names three digits, so that they sort by page: page 3 becomes 103 and
    // page 12 becomes 112.
    KeepPicture(Concat("page_", 100 + page));
    EXPECT_TRUE(last.expired() || last.lock() == picture.lock())
        << "old pictures must be released: each takes 3 MB of graphics memory";
    Book().LastPage();
  }
  UI::destroyView<StaffView_MainUI>();  // as when the player goes to work
  Frames(3);
  engine::Display::DrawDry();
  EXPECT_TRUE(picture.expired()) << "away from the house no picture is needed";
}

TEST_F(Tasks, TheBookFitsEveryScreen) {
  BeginAt(3);
  // The shapes are 9:16, a taller 9:20 and a wide 3:4.
  for (const glm::ivec2 size : {glm::ivec2{540, 960}, {540, 1200}, {768, 1024}}) {
    engine::Screen::SetSize(size.x, size.y);
    for (const auto& [task, button] : {std::pair{3, "collect"}, {7, "go"}, {10, "next"}}) {
      BeCurrent(task);
      if (task == 3) StaffTaskData::GM_AddAmount(1);
      OpenBook();
      ASSERT_TRUE(RunUntil([] { return Book().img_icon_bg->Object()->IsActive(); }));
      KeepPicture(Concat("book_", size.y, "_", task));
      EXPECT_TRUE(engine::FindControl(Concat("task_book/", button)) && engine::FindControl("task_book/last"));
      ASSERT_TRUE(TapOn("task_book/close"));
      RunFor(0.5f);
    }
  }
}

// In an empty house, "go" first leads to all furniture that must be bought before the task's own.
TEST_F(Tasks, FollowingGoGetsEveryTaskForFurnitureDone) {
  BeginAt(2, 1'000'000);
  // Furniture stays bought from one task to the next, so the order of this list decides what is
  // left to buy for each.
  for (const int task : {2, 7, 9, 11, 12, 17, 19, 20, 21, 23, 27, 26, 28}) {
    SCOPED_TRACE(task);
    BeCurrent(task);
    if (const int house = StaffTaskData::Row(task).house; house != Hub()->houseId) {
      OpenBook();
      ASSERT_TRUE(TapOn("task_book/go"));
      Frames(2);
      EXPECT_TRUE(HandIsOn(StaffView_MainUI::UI_LeftUpPanel->houseSwitchBtn));
      if (task == 11) KeepPicture("go_houses");
      SwitchTo(house);
    }
    for (int purchases = 0; !IsComplete(); ++purchases) {
      const StaffFurnitureNode* group = StaffTaskGoToGuide::FurnitureFor(task);
      // The limit ends the loop if the suggested furniture never completes the task.
      ASSERT_TRUE(group && purchases < 16);
      const StaffRoom& room = *group->staffRoom;
      // The suggestion must be for sale now: its room lies before the first locked one, and its
      // own group within the room is unlocked.
      ASSERT_TRUE(room.RoomId() < House()->curLockRoomId &&
                  group->FurnitureData().item_unlockgroup <= room.unlockIndex());
      EXPECT_TRUE(task != 7 || room.RoomId() == kLiving);
      const auto& groups = room.StaffFurnitureNodes();
      // `Buy` takes the group's place in its room, which is found by comparing pointers. Task 20
      // needs the third variant, the others are content with the first.
      Buy(room.RoomId(), std::ranges::find(groups, group) - groups.begin(), task == 20 ? 3 : 1);
    }
  }
}

TEST_F(Tasks, GoShowsTheFurnitureOrThePlayButtonAndGivesAllBack) {
  BeginAt(7);
  OpenBook();
  ASSERT_TRUE(TapOn("task_book/go"));
  RunFor(0.8f);
  EXPECT_EQ(Hub()->roleLogic->vcam_guide->lookAt->Position(),
            Group(kLiving, kFloor)->UI3DBuyTrans->Position());
  EXPECT_FALSE(Hub()->IsShowBuyTip());
  ExpectAllGivenBack();
  EXPECT_TRUE(Hub()->IsShowBuyTip());

  // A second close-up takes the camera 0.3 seconds after the first began, so the first never ends
  // in the usual way. Its hidden tips must come back nevertheless.
  StaffTaskGoToGuide::Instance()->Go();
  RunFor(0.3f);
  StaffVirtualCameraManager::ActiveStaffGuideLookAtObject(PlayerAt(), {}, /*canNotOperate=*/false);
  Frames(2);
  EXPECT_TRUE(Hub()->IsShowBuyTip()) << "the tips must also come back if another close-up takes the camera";
  StaffVirtualCameraManager::UnActiveStaffGuideVcam({});
  RunFor(1.5f);

  for (const int task : {3, 6, 8}) {
    BeCurrent(task);
    OpenBook();
    // The hand from the round before must be gone once the book is open, or the check after "go"
    // would prove nothing.
    EXPECT_FALSE(Hand()->IsActive());
    ASSERT_TRUE(TapOn("task_book/go"));
    Frames(2);
    EXPECT_TRUE(HandIsOn(StaffView_MainUI::UI_ButtonDownProp->btnPlay) && engine::FindControl("btnPlay"));
  }
  KeepPicture("go_play");
}

// The parameter is the time in seconds from the tap to quitting the game.
class QuitWhileCollecting : public Tasks, public testing::WithParamInterface<float> {};

// With a wait of 0 the game is quit before any animation has run, and with 6 seconds much later.
// The result must be the same, so the reward has to be saved with the tap and not at the end of
// the animation.
TEST_P(QuitWhileCollecting, PaysGoldAndFeatureAndCouponsOnce) {
  BeginAt(21);
  StaffTaskData::GM_AddAmount(3);
  OpenBook();
  ASSERT_TRUE(TapOn("task_book/collect"));
  Book().Collecting(1);  // a second finger
  RunFor(GetParam());
  LaunchWithTasks();
  EXPECT_EQ(Current(), 22);
  EXPECT_EQ(SavedGold(), 1500u);
  EXPECT_EQ(GameData::CurrAdCoupon(), NewConfig::data_rvNameConfig().AdCoupon_StoryGetNum);
  ExpectAllGivenBack();
}

// The price must be taken and the house given together: a quit at any of these times may neither
// charge twice nor leave the player in the old house.
TEST_P(QuitWhileCollecting, ChargesForTheHouseOnceAndMovesIn) {
  BeginAt(10, 2800);
  OpenBook();
  ASSERT_TRUE(TapOn("task_book/buy"));
  RunFor(GetParam());
  LaunchWithTasks();
  EXPECT_EQ(Current(), 11);
  EXPECT_EQ(SavedGold(), 2800u - StaffTaskData::Row(10).value);
  EXPECT_EQ(StaffSaveData::CurrCoins(), 20u);
  EXPECT_EQ(StaffSaveData::UnlockHouseList(), (std::vector{1, 2}));
  EXPECT_EQ(Hub()->houseId, 2);
  ExpectAllGivenBack();
}

INSTANTIATE_TEST_SUITE_P(Seconds, QuitWhileCollecting, testing::Values(0.f, 2.5f, 3.5f, 6.f));

// The expected order is the park's result, story 4, the gift that opens during it, and last the
// task book, though the book's task is complete from the start.
TEST_F(Tasks, WindowsThatOpenByThemselvesTakeTurns) {
  NewSave(3, 100);
  StaffSaveData::UnlockSpecialOrder();
  SaveCareerUpTo(3);
  // Completes task 3, so that the task book opens by itself.
  StaffTaskData::SaveTaskData(3, {3, StaffTaskStatusEnum::进行中, 1});
  Relaunch();
  SaveTasksAsNew();
  SaveStoriesAsNew();
  SpecLevelHandle::s_lastSpecLevelNo = 5001;
  SpecLevelHandle::s_lastSpecRewordCount = 1;
  Enter();

  const SceneObject& park = *StaffView_MainUI::Instance()->Special_Order_Panel;
  ASSERT_TRUE(park.IsActive());
  ASSERT_TRUE(RunUntil([&] {
    EXPECT_FALSE(StaffStoryManager::IsPlaying() || IsBookOpen());
    return TapOn("Special_Order_Panel/close");
  }));
  EXPECT_TRUE(StaffStoryManager::IsPlaying(4))
      << "the story must begin in the same frame, without the HUD in between";
  EXPECT_FALSE(HudShows() || IsBookOpen());
  ASSERT_TRUE(TapUntil([] { return StaffView_MainUI::UINode_Gift->Object()->IsActive(); }));
  // Both the story and the gift must be out of the way before the book may open.
  Stories().EndStory();
  StaffView_MainUI::UINode_Gift->Hide();
  Frames(2);
  EXPECT_TRUE(IsBookOpen());
}

// The parameter is a task that is collected by buying a house.
class HouseAfterAPark : public Tasks, public testing::WithParamInterface<int> {};

TEST_P(HouseAfterAPark, IsBoughtAndEnteredOnceTheParksResultIsClosed) {
  NewSave(5, 6000);
  StaffSaveData::UnlockSpecialOrder();
  SaveCareerUpTo(GetParam());
  Relaunch();
  SaveTasksAsNew();
  SpecLevelHandle::s_lastSpecLevelNo = 5001;
  SpecLevelHandle::s_lastSpecRewordCount = 1;
  Enter();

  const Ref<SceneObject> park = StaffView_MainUI::Instance()->Special_Order_Panel;
  ASSERT_TRUE(park->IsActive());
  // Each poll taps whichever of these buttons can be tapped and ignores the misses, so the test
  // doesn't depend on how the player gets to the purchase. The check comes before the taps and so
  // sees the state that the last frame left. The long limit leaves time for the change of house.
  ASSERT_TRUE(RunUntil(
      [&] {
        EXPECT_FALSE(park->IsActive() && (IsBookOpen() || StaffStoryManager::IsPlaying()));
        for (const char* button : {"Special_Order_Panel/close", "btnTask", "btnHouseTask", "task_book/buy"})
          std::ignore = TapOn(button);
        return StaffStoryManager::IsPlaying();
      },
      60));
  EXPECT_FALSE(park->IsActive());
  EXPECT_FALSE(IsBookOpen());
  EXPECT_FALSE(HudShows());
  EXPECT_EQ(Current(), GetParam() + 1);
}

INSTANTIATE_TEST_SUITE_P(Tasks, HouseAfterAPark, testing::Values(18, 24));

TEST_F(Tasks, AnUnopenedBoxIsThereAgain) {
  BeginAt(16);
  for (const int task : {16, 22}) {  // task 22 gives the best box in the game
    SCOPED_TRACE(task);
    // The task's first reward is the box's id, which is also its key among the boxes in the house.
    const int pack = StaffTaskData::Row(task).reward1;
    BeCurrent(task);
    StaffTaskData::GM_AddAmount(StaffTaskData::Row(task).value);
    OpenBook();
    ASSERT_TRUE(TapOn("task_book/collect"));
    const auto& boxes = StaffGiftManager::Instance()->giftObjDic;
    EXPECT_TRUE(RunUntil([&] { return boxes.contains(pack); }, 0.5f))
        << "the box must not wait for the next visit";
    // The box is left unopened. After the launch it must be there exactly once, neither lost nor
    // given again.
    LaunchWithTasks();
    EXPECT_EQ(StaffGiftManager::Instance()->giftObjDic.at(pack)->count, 1);
  }
}

}  // namespace

// Collecting a task's reward, which starts its story.
#include "staff/stories/staff_story_base.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "state/game_config.h"
#include "support/task_test.h"

namespace {

constexpr int kPetTask = 6, kCouponTask = 21, kFarmTask = 24;

class TaskStory : public TaskTestBase, public testing::WithParamInterface<int> {
 protected:
  static const 任务表_Entity& Task() { return StaffTaskData::Row(GetParam()); }
  static uint64_t FarmhouseFloor() {
    return static_cast<uint64_t>(TableNumber("meta家具表_4", 1, "unlockAll_cost"));
  }
  static bool BuysAHouse() { return StaffTaskData::KindOf(GetParam()) == StaffTaskTypeEnum::购买新房屋; }

  // Collects the task's reward in the cottage, even if its story plays in another house. If the task is to
  // buy a house, the player has just enough gold for it.
  void Collect() {
    NewSave(9, 0);
    if (BuysAHouse()) GameData::GoldIncrease(Task().value);
    SaveCareerUpTo(GetParam());
    StaffSaveData::SaveFunctionUnlock("");  // as the testers' panel does if a task unlocks no feature
    LaunchWithTasks();
    if (Hub()->houseId != 1) SwitchTo(1);
    StaffTaskData::GM_AddAmount(99);
    RunFor(2.5f);  // a change of house blocks all taps for 2.4 seconds
    OpenBook();
    ASSERT_TRUE(TapOn(BuysAHouse() ? "task_book/buy" : "task_book/collect"));
  }

  void ExpectItsGiftOnce(uint64_t farmGold) {
    EXPECT_EQ(Current(), Task().next);
    EXPECT_TRUE(Task().system_unlock.empty() || StaffSaveData::IsFunctionUnlock(Task().system_unlock));
    EXPECT_TRUE(Hub()->friendCtr);
    EXPECT_EQ(Hub()->petCtr != nullptr, GetParam() >= kPetTask);
    EXPECT_EQ(StaffSaveData::RolePetsCount(), GetParam() >= kPetTask ? 1 : 0);
    EXPECT_EQ(GameData::CurrAdCoupon(), GetParam() == kCouponTask ? 3u : 0u);
    if (GetParam() == kFarmTask) EXPECT_EQ(SavedGold(), farmGold);
  }
};

TEST_P(TaskStory, FollowsItsRewardInItsOwnHouse) {
  Collect();
  const auto beginsOrLetsGo = [] { return StaffStoryManager::IsPlaying() || HudShows(); };
  ASSERT_TRUE(RunUntil(beginsOrLetsGo, kMaxLoadSeconds) && StaffStoryManager::IsPlaying());
  EXPECT_THAT(Stories().currentStory->Object()->name, testing::EndsWith(Task().story_name));
  EXPECT_EQ(Hub()->houseId, Task().house);
  EXPECT_FALSE(House()->MailBoxTrans->IsActive()) << "its sign would hide the speaker";
  for (const Ref<StaffFurnitureNode> group : Room(kLiving)->StaffFurnitureNodes()) {
    const SceneObject* tag = group->btnTip ? group->btnTip->NeedChild(0) : nullptr;
    if (tag && tag->IsActive())
      EXPECT_LT(tag->NeedChild(0)->LocalScale().x, 0.01f) << "it would hide the speaker";
  }
  ASSERT_TRUE(TapThrough());
  CloseWindows();
  ExpectAllGivenBack();
  ExpectItsGiftOnce(0);  // none is left: the gold for the farmhouse's floor was spent during the story

  LaunchWithTasks();
  ExpectItsGiftOnce(0);
}

INSTANTIATE_TEST_SUITE_P(Shipped, TaskStory, testing::Values(2, 5, 6, 8, 9, 10, 11, 13, 17, 18, 21, 23, 24),
                         testing::PrintToStringParamName());

using MissedStory = TaskStory;

TEST_P(MissedStory, LeavesItsGiftAfterAQuit) {
  Collect();
  for (int launch = 0; launch < 2; ++launch) {
    LaunchWithTasks();
    CloseWindows();
    ExpectAllGivenBack();
    ExpectItsGiftOnce(FarmhouseFloor());
  }
}

TEST_P(MissedStory, LeavesItsGiftWhenThePlayerComesHomeAgain) {
  Collect();
  const Ref<StaffManager> old = Hub();
  GameConfig::instance->buildType = EBuildType::WorldTest;  // Play leads straight home, a day later
  StaffView_MainUI::UI_ButtonDownProp->OnClickGamePlay();
  ASSERT_TRUE(RunUntil([&] { return !old && Hub() && Hub()->isConvertEnd; }, kMaxLoadSeconds));
  RunFor(2);
  CloseWindows();
  ExpectAllGivenBack();
  ExpectItsGiftOnce(FarmhouseFloor());
}

INSTANTIATE_TEST_SUITE_P(Shipped, MissedStory, testing::Values(2, kPetTask, kCouponTask, kFarmTask),
                         testing::PrintToStringParamName());

}  // namespace

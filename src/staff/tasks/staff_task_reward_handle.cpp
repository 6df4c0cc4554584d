/*
 * Splits a reward into what must happen now and what has to wait for the effects. Init gives the
 * goods, unlocks the house or feature and works out how long the effects last. A delayed callback
 * then changes the house, tells the story, or leaves the book open, and calls `cbk` so that the
 * next task can be announced.
 */
#include "staff/tasks/staff_task_reward_handle.h"

#include "engine/assets/numbers.h"
#include "staff/house/staff_manager.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/stories/story_gifts.h"
#include "staff/tasks/staff_view_achieve_task.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "state/tables/staff_excel_config.h"
#include "state/tables/tables.h"
#include "views/goods.h"

namespace {

constexpr float kCountUpSeconds = 0.5f;  // the task book first counts up a multiplied reward
constexpr float kStampSeconds = 1;
constexpr float kFlightSeconds = 2;
constexpr int kFirstSkill = 101;  // lower ids are currencies
constexpr int kFirstPack = 2001, kLastPack = 2003;

// Unlocks the next house and returns its id. Empty if the player has all houses.
std::optional<int> AddNextHouse() {
  const std::vector<SHouseData>& houses = StaffExcelConfig::metaHouseConfig()->houseList;
  // The number of houses owned is also the index of the next one, so houses are unlocked in the
  // order of the table.
  const size_t owned = StaffSaveData::UnlockHouseList().size();
  if (owned >= houses.size()) {
    Log("已提前解锁当前房屋，不拉起剧情");
    return std::nullopt;
  }
  // Takes the number between the first two underscores: "a_3_b" becomes "3_b" and then 3. Without
  // a second underscore, the rest of the id is used.
  std::string_view number = houses[owned].houseId;
  number.remove_prefix(number.find('_') + 1);
  const int houseId = engine::ParseNumber<int>(number.substr(0, number.find('_'))).value();
  StaffSaveData::AddUnlockHouseList(houseId);
  Log("购买新房屋: ", houseId);
  return houseId;
}

}  // namespace

void StaffTaskRewardHandle::Init(const TaskEventArgs& args) {
  const 任务表_Entity& row = StaffTaskData::Row(args.taskID);
  const float delay = args.multiple >= 2 ? kCountUpSeconds : 0;
  // Must be set before the loop, in which GetReward adds a flight for each currency. A plain
  // reward with one currency waits 1 + 2 = 3 seconds, a multiplied one with two currencies 0.5 + 1
  // + 2 * 2 = 5.5.
  _delayTime = delay + kStampSeconds;
  for (const auto [id, count] : StaffTaskData::RewardsOf(args.taskID, args.multiple))
    GetReward(id, count, delay);

  const bool buysHouse = StaffTaskData::KindOf(args.taskID) == StaffTaskTypeEnum::购买新房屋;
  const std::optional<int> newHouse = buysHouse ? AddNextHouse() : std::nullopt;
  // Has to be read before UnlockFunction saves the feature, or its story would never be told. A
  // task without a feature counts as not known, so it tells its story if it has one.
  const bool isKnown = !row.system_unlock.empty() && StaffSaveData::IsFunctionUnlock(row.system_unlock);
  const std::string story = (buysHouse ? newHouse.has_value() : !isKnown) ? row.story_name : "";
  UnlockFunction(row.system_unlock);
  if (!story.empty()) StoryGifts::Promise(story);

  // Doesn't capture `this`, because it may run after this handle is destroyed.
  const auto tellStory = [story, house = row.house] {
    if (story.empty()) return;
    StaffView_MainUI::Instance()->HideTaskAchievePop();
    StaffStoryManager::Instance()->CreateStory(story, house);
  };
  Delay(this, _delayTime, [this, newHouse, leavesBook = !story.empty(), tellStory, cbk = args.cbk] {
    HudHold hud;
    if (leavesBook)
      hud = StaffView_MainUI::Instance()->HideMainUI();  // or the HUD would flash up before the story
    if (newHouse) {
      StaffView_MainUI::Instance()->HideTaskAchievePop();
      StaffManager::Instance()->ConvertScene(*newHouse, tellStory);
    } else {
      // With no story either, the book stays open, and `cbk` then makes it turn to the next task.
      tellStory();
    }
    if (cbk) cbk();
    hud.Release();
    Destroy(this);
  });
}

void StaffTaskRewardHandle::GetReward(int rewardId, int count, float delay) {
  const auto currency = static_cast<ECurrencyType>(rewardId);
  const Vec3 start = StaffView_MainUI::View_TaskAchievePop->GetCurrencyRewardPos(currency);
  GiveGoods(rewardId, count, {.from = start, .delay = delay});
  if (rewardId >= kFirstPack && rewardId <= kLastPack)
    StaffGiftManager::Instance()->CreateNewGift(rewardId, count, delay);
  if (rewardId < kFirstSkill) _delayTime += kFlightSeconds;
}

void StaffTaskRewardHandle::UnlockFunction(const std::string& system_unlock) {
  if (!system_unlock.empty()) StaffSaveData::SaveFunctionUnlock(system_unlock);
}

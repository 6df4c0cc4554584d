/*
 * Plays the part of the game in the house by deciding on one step at a time. ActAtHome drops the
 * previous goal, looks at what is on screen and then answers a window, collects a finished task,
 * walks to a gift box or shops, in that order. Walking is split in two: ActAtHome only sets goal_,
 * and OnFrame pushes the stick towards it until the next call. A change in DoneCount shows DayBot
 * that there was progress, which restarts its timeout.
 */
#include "app/career_bot.h"

#include "app/finger.h"
#include "app/story_bot.h"
#include "engine/interface/pointer.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_scene.h"
#include "staff/people/staff_role_logic.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/tasks/staff_task.h"
#include "staff/tasks/staff_task_go_to_guide.h"
#include "staff/tasks/staff_task_manager.h"
#include "staff/tasks/staff_view_achieve_task.h"
#include "staff/views/staff_view_furniture_choose.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"
#include "state/tables/staff_excel_config.h"
#include "views/currency_tools.h"

namespace {

Vec3 PlayerAt() { return StaffManager::Instance()->roleLogic->Object()->Position(); }

// Until the first purchase, the price is what remains of the unlock cost, whatever the variant:
// 500 with 200 already recorded for the group leaves 300. Afterwards it is cost1 for variant 1 and
// cost3 for any other.
uint64_t PriceOf(const StaffFurnitureNode& group, int variant) {
  const meta家具表_Entity& row = group.FurnitureData();
  if (group.GetPurchasedCount() > 0) return ParseAmount(variant == 1 ? row.cost1 : row.cost3);
  return ParseAmount(row.unlockAll_cost) - StaffSaveData::GetCostForFurniture(group.GroupId());
}

}  // namespace

void CareerBot::OnFrame() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  if (!hub || !hub->curStaffScene) return;
  if (goal_) Finger::Push(Finger::DirectionTo(PlayerAt(), *goal_));
  const auto& collected = StaffTaskData::CompletedTaskList();
  // With 12 tasks collected at the start, the first frame compares 12 with SIZE_MAX and reports
  // nothing. The 13th is then news.
  const bool hasNews = collected.size() > tasksTold_;
  tasksTold_ = collected.size();
  if (!hasNews) return;
  ++doneCount_;
  if (onTask) onTask(std::prev(collected.end())->first);
}

bool CareerBot::WantsSkill() {
  return StaffTaskData::KindOf(StaffTaskData::GetFirstTaskId()) == StaffTaskTypeEnum::使用技能道具次数;
}

// At home

bool CareerBot::ActAtHome() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  if (!hub || !hub->curStaffScene) return false;
  // A goal lasts only until the next call, so the bot stops as soon as nothing sets it again. Shop
  // still needs to know whether it was walking.
  const bool wasWalking = std::exchange(goal_, std::nullopt).has_value();
  if (wasWalking) Finger::Push({});
  if (!engine::FindControl("btnPlay")) return AnswerWindow();
  if (!hub->isConvertEnd) return true;  // the house's gift boxes haven't appeared yet

  const int task = StaffTaskData::GetFirstTaskId();
  if (StaffTaskData::IsComplete(task)) return Finger::Tap("btnTask") || Finger::Tap("btnHouseTask");
  return FetchBox() || Shop(wasWalking);
}

bool CareerBot::AnswerWindow() {
  // The order matters: closing comes last, because it could also dismiss a window that needs an
  // answer.
  if (Finger::Tap(StoryBot::NextTap()) || AnswerBook()) return true;
  const Ref<StaffView_FurnitureChoose> choice = StaffView_MainUI::View_FurnitureChoose;
  if (choice && choice->IsChoosing()) {
    const std::string card = Concat("card", wantedVariant_, "/");
    const bool hasTapped = Finger::Tap(card + "btn_select") || Finger::Tap(card + "btn_money");
    const std::pair answer(choice->FurnitureData(), wantedVariant_);
    if (hasTapped && answer != lastAnswer_) {  // tapping the same card again is no progress
      lastAnswer_ = answer;
      // Counting repeated taps would keep restarting DayBot's timeout, and a card that does
      // nothing could hold up the run forever.
      ++doneCount_;
    }
    return true;
  }
  return Finger::Tap(Finger::CloseButton(Finger::Window::Any));
}

bool CareerBot::AnswerBook() {
  if (!engine::FindControl("task_book/close")) return false;
  if (StaffTaskData::IsComplete(StaffTaskData::GetFirstTaskId())) {
    if (StaffView_AchieveTask::IsFirstReward()) return true;  // the guiding finger is about to appear
    if (!Finger::Tap("task_book/collect")) Finger::Tap("task_book/buy");
    return true;
  }
  return Finger::Tap("task_book/close");
}

bool CareerBot::FetchBox() {
  // If there are several boxes, the last one in the dictionary becomes the goal.
  for (const auto& [pack, box] : StaffGiftManager::Instance()->giftObjDic) {
    if (box) goal_ = box->Object()->Position();
  }
  return goal_.has_value();
}

bool CareerBot::Shop(bool wasWalking) {
  const int task = StaffTaskData::GetFirstTaskId();
  const StaffFurnitureNode* group =
      StaffTaskManager::Instance()->IsLive(task) ? StaffTaskGoToGuide::FurnitureFor(task) : nullptr;
  if (!group) group = NextOffer();
  if (!group) return false;
  // Furniture that the player already has is only bought again for a task, which asks for the best variant.
  wantedVariant_ = group->GetPurchasedCount() > 0 ? StaffTask_BoughtFurnitureHighLevel::kBestVariant : 1;
  // False sends the bot to work instead of letting it wait here for gold.
  if (PriceOf(*group, wantedVariant_) > GameData::CurrGold()) return false;
  if (*CurrencyTools::targetGoldCount != GameData::CurrGold())
    return true;  // gold is still flying to or from the counter
  if (const std::optional<Vec2> tip = PointOnTag(*group); !tip) {
    goal_ = group->UI3DBuyTrans->Position();
  } else if (!wasWalking) {
    // After a walk, the tap is left to the next call, since the stick has only just been let go.
    Finger::TapAt(*tip);
  }
  return true;
}

const StaffFurnitureNode* CareerBot::NextOffer() {
  const StaffScene& house = *StaffManager::Instance()->curStaffScene;
  const StaffFurnitureNode* cheapest = nullptr;
  for (const Ref<StaffRoom> room : house.rooms) {
    // With a curLockRoomId of 3, only rooms with IDs below 3 count.
    if (room->RoomId() >= house.curLockRoomId) continue;
    const StaffFurnitureNode* group = room->GetFirstNotBoughtFurnitureGroup();
    if (group && (!cheapest || PriceOf(*group, 1) < PriceOf(*cheapest, 1))) cheapest = group;
  }
  return cheapest;
}

std::optional<Vec2> CareerBot::PointOnTag(const StaffFurnitureNode& group) {
  if (!group.btnTip || group.isBtnTipHide()) return std::nullopt;
  return Finger::PointOnSign(group.btnTip->NeedChild(group.GetPurchasedCount() == 0 ? 0 : 1)->NeedChild(0));
}

/*
 * Steers the player through the house and its windows to complete tasks and buy furniture, and
 * uses the skill at work if the first task asks for it. Each call of ActAtHome chooses one step
 * from what is on screen, and may leave a place in goal_. OnFrame then pushes the stick in the
 * direction that WayTo finds, anew in each frame, until the next ActAtHome clears the goal. deeds_
 * grows with collected tasks and newly chosen furniture.
 */
#include "app/career_player.h"

#include <ranges>

#include "app/hand.h"
#include "app/stick_player.h"
#include "app/story_player.h"
#include "engine/input/input.h"
#include "engine/interface/pointer.h"
#include "engine/navigation/navigation.h"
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

constexpr float kArrived = 0.15f;  // at a corner of the way

constexpr std::string_view kWaysOut[] = {"btn_close", "close"};

bool Tap(std::string_view name) { return engine::FeedTap(engine::FindControl(name)); }

Vec3 PlayerAt() { return StaffManager::Instance()->roleLogic->Object()->Position(); }

// A group without purchases costs its unlock price less the amount that the save holds for it, so
// the variant only matters from the second purchase on. There, 1 selects cost1 and any other value
// cost3.
uint64_t PriceOf(const StaffFurnitureNode& group, int variant) {
  const meta家具表_Entity& row = group.FurnitureData();
  if (group.GetPurchasedCount() > 0) return ParseAmount(variant == 1 ? row.cost1 : row.cost3);
  return ParseAmount(row.unlockAll_cost) - StaffSaveData::GetCostForFurniture(group.GroupId());
}

}  // namespace

void CareerPlayer::OnFrame() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  if (!hub || !hub->curStaffScene) return;
  if (goal_) StickPlayer::Push(WayTo(*goal_));
  const auto& collected = StaffTaskData::CompletedTaskList();
  // The exchange stores the new size even if the method returns here. Going from 12 to 14 within
  // one frame counts as one deed, and only the last entry is reported.
  if (collected.size() <= std::exchange(tasksTold_, collected.size())) return;
  ++deeds_;
  if (onTask) onTask(std::prev(collected.end())->first);
}

void CareerPlayer::ActAtWork() {
  const int task = StaffTaskData::GetFirstTaskId();
  if (StaffTaskData::KindOf(task) != StaffTaskTypeEnum::使用技能道具次数) return;
  SceneObject* skill = engine::FindControl("skills/skill");
  // While the dim child is active, there is no tap and the stick stays as it is.
  if (!skill || skill->NeedChild("dim")->IsActiveSelf()) return;
  StickPlayer::LetGo();
  engine::FeedTap(skill);
}

// At home

bool CareerPlayer::ActAtHome() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  if (!hub || !hub->curStaffScene) return false;
  const bool wasWalking = std::exchange(goal_, std::nullopt).has_value();
  if (wasWalking) StickPlayer::Push({});
  if (!engine::FindControl("btnPlay")) return AnswerWindow();
  if (!hub->isConvertEnd) return true;  // the boxes are still to come

  const int task = StaffTaskData::GetFirstTaskId();
  if (StaffTaskData::IsComplete(task)) return Tap("btnTask") || Tap("btnHouseTask");
  return FetchBox() || Shop(wasWalking);
}

bool CareerPlayer::AnswerWindow() {
  if (engine::FeedTap(StoryPlayer::NextTap()) || AnswerBook()) return true;
  const Ref<StaffView_FurnitureChoose> choice = StaffView_MainUI::View_FurnitureChoose;
  if (choice && choice->IsChoosing()) {
    const std::string card = Concat("card", wantedVariant_, "/");
    const bool hasTapped = Tap(card + "btn_select") || Tap(card + "btn_money");
    const std::pair answer(choice->FurnitureData(), wantedVariant_);
    // A tap on card 1 adds 1, and a second tap on it for the same furniture adds 0. If neither
    // button could be tapped, lastAnswer_ keeps its value.
    deeds_ += hasTapped && std::exchange(lastAnswer_, answer) != answer;  // a card may do nothing
    return true;
  }
  return std::ranges::any_of(kWaysOut, Tap);
}

bool CareerPlayer::AnswerBook() {
  if (!engine::FindControl("task_book/close")) return false;
  if (StaffTaskData::IsComplete(StaffTaskData::GetFirstTaskId())) {
    if (StaffView_AchieveTask::IsFirstReward()) return true;  // the finger is about to come
    // The result is true even if neither tap succeeds, so that AnswerWindow doesn't go on to close
    // the book before the reward is collected.
    if (!Tap("task_book/collect")) Tap("task_book/buy");
    return true;
  }
  return Tap("task_book/close");
}

bool CareerPlayer::FetchBox() {
  for (const auto& [pack, box] : StaffGiftManager::Instance()->giftObjDic) {
    if (box) goal_ = box->Object()->Position();
  }
  return goal_.has_value();
}

bool CareerPlayer::Shop(bool wasWalking) {
  const int task = StaffTaskData::GetFirstTaskId();
  const StaffFurnitureNode* group =
      StaffTaskManager::Instance()->IsLive(task) ? StaffTaskGoToGuide::FurnitureFor(task) : nullptr;
  if (!group) group = NextOffer();
  if (!group) return false;
  // Only the task for a best variant leads to a group that he has.
  wantedVariant_ = group->GetPurchasedCount() > 0 ? StaffTask_BoughtFurnitureHighLevel::kBestVariant : 1;
  if (PriceOf(*group, wantedVariant_) > GameData::CurrGold()) return false;
  if (*CurrencyTools::targetGoldCount != GameData::CurrGold())
    return true;  // it is flying, one way or the other
  // A tag that a tap can't reach becomes a place to walk to. Once it is in reach, the first call
  // only stops the player, and the next one taps.
  if (const std::optional<Vec2> tip = PointOnTag(*group); !tip) {
    goal_ = group->UI3DBuyTrans->Position();
  } else if (!wasWalking) {
    for (const auto phase : {engine::TouchPhase::Down, engine::TouchPhase::Up})
      engine::Input::FeedTouch({.phase = phase, .position = *tip});
  }
  return true;
}

const StaffFurnitureNode* CareerPlayer::NextOffer() {
  const StaffScene& house = *StaffManager::Instance()->curStaffScene;
  const StaffFurnitureNode* cheapest = nullptr;
  for (const Ref<StaffRoom> room : house.rooms) {
    if (room->RoomId() >= house.curLockRoomId) continue;
    const StaffFurnitureNode* group = room->GetFirstNotBoughtFurnitureGroup();
    // At equal prices, the room that comes first in the list wins.
    if (group && (!cheapest || PriceOf(*group, 1) < PriceOf(*cheapest, 1))) cheapest = group;
  }
  return cheapest;
}

std::optional<Vec2> CareerPlayer::PointOnTag(const StaffFurnitureNode& group) {
  if (!group.btnTip || group.isBtnTipHide()) return std::nullopt;
  return Hand::PointOnSign(group.btnTip->NeedChild(group.GetPurchasedCount() == 0 ? 0 : 1)->NeedChild(0));
}

Vec2 CareerPlayer::WayTo(Vec3 place) {
  // The straight line remains the answer if there is no path, or if every corner after the first
  // is already reached.
  Vec3 way = Flat(place - PlayerAt());
  engine::NavPath path;
  if (engine::Navigation::FindPath(PlayerAt(), Flat(place), path)) {
    // The first corner is where the path starts, so it is no target.
    for (const Vec3 corner : path.corners | std::views::drop(1)) {
      // Steering at a corner that is already reached would keep the player hovering around it.
      // With the next corners 0.1 and 2 away, the second becomes the target.
      if (Length(Flat(corner - PlayerAt())) < kArrived) continue;
      way = corner - PlayerAt();
      break;
    }
  }
  return {way.x, way.z};
}

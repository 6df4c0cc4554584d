/*
 * Shows the chain of tasks as a book and lets the player collect, multiply or buy at the current
 * page. Show finds that page, Refresh draws it, and ShowWayOn picks the one button group that fits
 * the task's progress. `_sortId` is the page on show and `_curTaskSortId` the current task's,
 * while `state_` decides whether pages turn and the book closes. Each way of collecting pays
 * through StaffTaskManager::GetReward and then plays ShowPayout. When the effects are over,
 * getEvent turns the book to the next task. The animation clips call back through
 * Staff_AchieveTaskEvent to draw the new page and end the turn.
 */
#include "staff/tasks/staff_view_achieve_task.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/pointer.h"
#include "engine/interface/text.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "sdk/ga_wrap.h"
#include "sdk/sdk_wrap.h"
#include "staff/house/staff_behaviours.h"
#include "staff/stories/staff_view_guide.h"
#include "staff/tasks/staff_task_go_to_guide.h"
#include "staff/tasks/staff_task_manager.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/feed_back_manager.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "state/tables/new_config.h"
#include "views/goods.h"
#include "views/passing_picture.h"
#include "views/staff_ui_achieve_task_reward_node.h"

using enum StaffTaskTypeEnum;

namespace {

using Book = StaffView_AchieveTask;
using Slot = StaffUI_AchieveTaskRewardNode;

constexpr char kPictures[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ItemStory/";
constexpr char kSecretPicture[] = "pic_story_Unlock";
constexpr float kFirstRefreshDelay = 0.1f;
constexpr float kFlightSeconds = 2;
constexpr float kAfterCountUp = 0.2f;
constexpr float kMinSwipe = 20;  // canvas units
// Fixed amounts for the analytics reports, whatever the task really pays.
constexpr int kReportedPlain = 5, kReportedMultiplied = 15;

bool CountsOnItsButton(StaffTaskTypeEnum kind) {
  return kind == 房间家具全解锁 || kind == 整栋家具全解锁 || kind == 解锁家具数量 || kind == 购买家具数量 ||
         kind == 工作天数 || kind == 完成局内挑战次数;
}

void Click() { FeedBackManager::Instance()->ClickBtn(); }

}  // namespace

void StaffView_AchieveTask::Describe(Type<Book>& type) {
  type.Extends<ViewBase_ButtonAdsTest>();
  type.Fields<&Book::bg_mask, &Book::pageArea, &Book::pageView, &Book::rewardNode, &Book::AdGroupRoot,
              &Book::txt_name, &Book::txt_desc, &Book::txt_buyHouse, &Book::txt_notBuyHouse, &Book::txt_page,
              &Book::img_icon_bg, &Book::img_received, &Book::obj_notBuyHouse, &Book::btn_buyHouse,
              &Book::btn_collect, &Book::everybody, &Book::btn_last, &Book::btn_next, &Book::btn_go,
              &Book::ani>();
}
DESCRIBED(StaffView_AchieveTask);

void StaffView_AchieveTask::Init() {
  Tools::AddButtonEvent(btn_buyHouse, [this] { OnClickBuyHouse(); });
  Tools::AddButtonEvent(btn_collect, [this] { OnClickCollect(); });
  Tools::AddButtonEvent(btn_last, [this] { OnClickLastRecord(); });
  Tools::AddButtonEvent(btn_next, [this] { OnClickNextRecord(); });
  Tools::AddButtonEvent(btn_go, [this] { OnClickGo(); });
  // Cleared first, so that calling Init again can't make one swipe turn two pages.
  auto* entries = pageArea->GetOrAdd<engine::PointerEntries>();
  entries->RemoveAll();
  entries->Add(engine::PointerEventKind::BeginDrag, [this](const auto& data) { OnDragStart(data); });
  entries->Add(engine::PointerEventKind::EndDrag, [this](const auto& data) { OnDragEnd(data); });
}

void StaffView_AchieveTask::OnWake() {
  ViewBase_ButtonAdsTest::OnWake();
  Add<StaffNotCanOperate>();
}

// Opening and closing

bool StaffView_AchieveTask::IsFirstReward() {
  return *StaffTaskData::taskForcePopOnce && StaffTaskData::CompletedTaskList().empty();
}

// Reads the offer from the config each time the book is enabled; a rate of 3 gives the text "获取
// X3". The book listens for new tasks only while enabled. It misses nothing, because Show looks up
// the current task again.
void StaffView_AchieveTask::OnEnable() {
  string_RVName = NewConfig::data_rvNameConfig().Main_Task_Multiple_Rewards;
  number_MultipleRate = NewConfig::data_rvNameConfig().Main_Task_Multiple_Value;
  string_TextContent = FormatText("获取 X{0}", number_MultipleRate);
  bool_FreeGet = IsFirstReward();
  ViewBase_ButtonAdsTest::OnEnable();
  *StaffTaskManager::getEvent += {this, &Book::OnGetTask};
}

void StaffView_AchieveTask::OnDisable() {
  *StaffTaskManager::getEvent -= {this, &Book::OnGetTask};
  ViewBase_ButtonAdsTest::OnDisable();
}

// Change `state_` only through here, so that the close button is hidden for exactly as long as a
// reward is being paid.
void StaffView_AchieveTask::SetState(State state) {
  state_ = state;
  close_Button->SetActive(state != State::Paying);
}

void StaffView_AchieveTask::Show() {
  Object()->SetActive(true);
  // Set before OnPageEnd, because the book may have been closed in any state. OnPageEnd then
  // removes the page copy that an interrupted turn left behind.
  SetState(State::Reading);
  OnPageEnd();
  if (_allTaskList.empty()) NewConfig::SetTaskIdListByLockSort(_allTaskList, StaffTaskManager::kFirstTask);
  TurnToCurrentTask();
  ShowPet();
  Refresh(false);  // or the book would open at the page where it was closed
  Delay(this, kFirstRefreshDelay, [this] { Refresh(false); });
  Tools::PlayTriggerAni(ani, StaffTaskData::IsFirstOpen() ? "first_open" : "open");
  // Comes after the choice of clip, which still has to see that this is the first opening.
  StaffTaskData::SetOpened();
}

void StaffView_AchieveTask::Hide() {
  // Ends the guide only if it points at this book's button; a guide for something else goes on.
  const Ref<StaffView_Guide> guide = StaffView_Guide::Shown();
  if (guide && guide->Control() == ForceGuideObj()) guide->ExitGuide();
  Object()->SetActive(false);
}

void StaffView_AchieveTask::Function_CloseView() {
  Click();
  StaffView_MainUI::Instance()->HideTaskAchievePop();
}

void StaffView_AchieveTask::OnClickGo() {
  Function_CloseView();
  StaffTaskGoToGuide::Instance()->Go();
}

// The page

void StaffView_AchieveTask::Refresh(bool receiveReward) {
  RefreshBtn(receiveReward);
  const int taskId = ShownTask();
  const 任务表_Entity& row = StaffTaskData::Row(taskId);
  // Pages after the current one hide their description and picture, but still show their name and
  // rewards.
  const bool isSecret = _sortId > _curTaskSortId;
  txt_name->SetText(row.name);
  txt_desc->SetText(isSecret ? "?  ?  ?" : row.desc);
  txt_page->SetText(Concat(_sortId + 1, " / ", _allTaskList.size()));
  img_icon_bg->Object()->GetOrAdd<PassingPicture>()->Show(
      Concat(kPictures, isSecret ? kSecretPicture : row.photo_pic, ".png"));
  ShowRewards();

  // Everything is switched off first, because ShowWayOn only switches on what the current task
  // needs.
  for (const Ref<SceneObject> part : {btn_collect, AdGroupRoot, btn_buyHouse, obj_notBuyHouse, btn_go})
    part->SetActive(false);
  const bool isLastWord = StaffTaskData::KindOf(taskId) == 敬请期待;
  img_received->SetActive(StaffTaskData::IsCollected(taskId));
  rewardNode->SetActive(!isLastWord);
  everybody->SetActive(isLastWord);
  // A task that has just been collected is still `_curTaskId` but no longer live, so its page
  // keeps the stamp and gets no buttons.
  if (isLastWord || taskId != _curTaskId || !StaffTaskManager::Instance()->IsLive(taskId)) return;
  ShowWayOn();
}

void StaffView_AchieveTask::RefreshBtn(bool receiveReward) {
  // Also tests the state, because Refresh(false) can still arrive from a clip or from Show's delay
  // while a reward is being paid.
  const bool turns = !receiveReward && state_ != State::Paying;
  btn_last->SetActive(turns && _sortId > 0);
  btn_next->SetActive(turns && (_sortId == 0 || _sortId + 1 < std::ssize(_allTaskList)));
}

void StaffView_AchieveTask::ShowPet() {
  const std::vector<int>& pets = StaffSaveData::RolePets();
  // Only the first pet in the save appears: if its id is 3, that is the child "pets_3". Without
  // pets, every child is hidden.
  for (SceneObject* dog : everybody->Children())
    dog->SetActive(!pets.empty() && dog->name == Concat("pets_", pets.front()));
}

void StaffView_AchieveTask::ShowRewards() {
  const int taskId = ShownTask();
  const bool isCollected = StaffTaskData::IsCollected(taskId);
  // A collected page shows what was really granted, which may be a multiple of the table's reward.
  const auto rewards = isCollected ? StaffTaskData::GrantedFor(taskId) : StaffTaskData::RewardsOf(taskId);
  // Asks for one slot more than there are rewards, for the feature that the task may unlock. After
  // the loop `slot` points at it: with two rewards, it is the third.
  taskRewardNodeList = Slot::HideSlots(rewardNode, std::ssize(rewards) + 1);
  auto slot = taskRewardNodeList.begin();
  for (const auto [id, count] : rewards) {
    (*slot)->Object()->SetActive(true);
    (*slot)->Init(id, count, isCollected);
    ++slot;
  }
  const std::string& feature = StaffTaskData::Row(taskId).system_unlock;
  if (feature.empty()) return;
  (*slot)->Object()->SetActive(true);
  (*slot)->InitSystemUnlock(feature, isCollected);
}

void StaffView_AchieveTask::ShowWayOn() {
  const StaffTaskTypeEnum kind = StaffTaskData::KindOf(_curTaskId);
  const bool isComplete = StaffTaskData::IsComplete(_curTaskId);
  // A house is bought at its price, which is the task's `value`, so this kind never reaches the
  // multiplied offer below.
  if (kind == 购买新房屋) {
    (isComplete ? btn_buyHouse : obj_notBuyHouse)->SetActive(true);
    (isComplete ? txt_buyHouse : txt_notBuyHouse)->SetText(Concat("x", StaffTaskData::Row(_curTaskId).value));
    return;
  }
  if (isComplete) return OfferReward();
  const int now = StaffTaskData::GetCurTypeTaskData(_curTaskId).nowAmount;
  const int target = StaffTaskManager::Instance()->GetTaskAmount(_curTaskId);
  btn_go->SetActive(true);
  // With 3 of 10 done, a counting task shows "出发 (3/10)"; the other kinds show the bare word.
  btn_go->NeedInChildren<engine::Text>()->SetText(
      CountsOnItsButton(kind) ? FormatText("出发 ({0}/{1})", now, target) : "出发");
}

// Renews the offer each time: the previous one may have been free, or have used the last coupon.
void StaffView_AchieveTask::OfferReward() {
  AdGroupRoot->SetActive(true);
  btn_collect->SetActive(true);
  bool_FreeGet = IsFirstReward();
  RenewOffer();
}

// Turning pages

// Without a current task the book opens at its last page.
void StaffView_AchieveTask::TurnToCurrentTask() {
  _curTaskId = StaffTaskData::GetFirstTaskId();
  // The search leaves out the last element, so a miss also ends there: with five tasks and an id
  // of -1, the index is 4. The list must not be empty.
  const auto page = std::find(_allTaskList.begin(), _allTaskList.end() - 1, _curTaskId);
  _sortId = _curTaskSortId = page - _allTaskList.begin();
}

void StaffView_AchieveTask::LastPage() {
  if (state_ != State::Reading || _sortId == 0) return;
  --_sortId;
  // Has to come before the copy is made, because it destroys the copy from the previous turn.
  BeginTurning();
  // Copied before Refresh, so that the copy keeps the old page while `pageView` already shows the
  // earlier one.
  _lastPage = Copy(pageView, pageView->Parent());
  _lastPage->name = "last_page";
  _lastPage->SetIndex(pageView->Index());
  Refresh(false);
  Tools::PlayTriggerAni(ani, "left");
}

void StaffView_AchieveTask::NextPage() {
  if (state_ != State::Reading || _sortId + 1 == std::ssize(_allTaskList)) return;
  // Nothing is redrawn here. The old page stays visible until the "right" clip calls OnPageNext,
  // which draws the page that `_sortId` now names.
  ++_sortId;
  BeginTurning();
  Tools::PlayTriggerAni(ani, "right");
}

void StaffView_AchieveTask::BeginTurning() {
  OnPageEnd();
  SetState(State::Turning);
}

// Can be called at any time, even twice: the exchange leaves no copy to destroy again. Only
// Turning goes back to Reading, so a clip that ends late can't unlock the book while a reward is
// being paid.
void StaffView_AchieveTask::OnPageEnd() {
  Destroy(std::exchange(_lastPage, nullptr));
  if (state_ == State::Turning) SetState(State::Reading);
  PlayButtonAnimation();
}

void StaffView_AchieveTask::OnGetTask(Component* sender, int taskId) {
  if (taskId == _curTaskId) return;
  // This is also how Paying ends while the book stays open: the state becomes Turning, and the
  // clip's end makes it Reading. After the final task the id is 0, and TurnToCurrentTask falls
  // back to the last page.
  BeginTurning();
  TurnToCurrentTask();
  Tools::PlayTriggerAni(ani, "right");
}

void StaffView_AchieveTask::OnDragStart(const engine::PointerEvent& data) {
  _dragStartPos = data.pressPosition;
}

void StaffView_AchieveTask::OnDragEnd(const engine::PointerEvent& data) {
  // Dividing by the scale factor turns screen pixels into canvas units, so a swipe feels the same
  // on every screen. At a factor of 3, 60 pixels make 20 units, which is just enough.
  const float swipe = (data.position.x - _dragStartPos.x) / Ref(UI::canvas())->ScaleFactor();
  if (std::abs(swipe) < kMinSwipe) return;
  // A swipe to the right turns back, as with a paper book. The page methods do their own checks,
  // because a drag can end in any state.
  if (swipe > 0) {
    LastPage();
  } else {
    NextPage();
  }
}

void StaffView_AchieveTask::OnClickLastRecord() {
  Click();
  LastPage();
}

void StaffView_AchieveTask::OnClickNextRecord() {
  Click();
  NextPage();
}

// Collecting

void StaffView_AchieveTask::OnClickCollect() {
  Click();
  Collecting(1);
  GAWrap::AddResource(GAItemType::task, GAItemId::reward, GACurrency::gold, kReportedPlain);
  SdkWrap::NotifyUiTriggerPoint();
}

void StaffView_AchieveTask::Collecting(int multiple) {
  // Stops a second click, since a collected task no longer counts as complete.
  if (!StaffTaskData::IsComplete(_curTaskId)) return;
  StaffTaskManager::Instance()->GetReward(_curTaskId, multiple);
  ShowPayout(multiple);
}

std::function<void()> StaffView_AchieveTask::SoldGoods() {
  if (!StaffTaskData::IsComplete(_curTaskId)) return {};
  // Copies everything it needs instead of capturing `this`, so the sale is settled on the terms at
  // which it was made, even if the book has changed or gone by then.
  return [task = _curTaskId, multiple = number_MultipleRate, how = buttonConditionType,
          price = number_CurrentPrice_AdsCoupons] {
    const Ref<StaffTaskManager> tasks = StaffTaskManager::Instance();
    if (tasks && StaffTaskData::IsComplete(task)) {
      tasks->GetReward(task, multiple);
    } else {  // only the extra part, because the player has collected the plain reward or still can
      // At a rate of 3, this gives two shares, which make three together with the plain reward.
      for (const auto [id, count] : StaffTaskData::RewardsOf(task, multiple - 1)) GiveGoods(id, count);
    }
    if (how == ButtonConditionType::广告) {
      GAWrap::AddResource(GAItemType::task, GAItemId::ad, GACurrency::gold, kReportedMultiplied);
    } else if (how == ButtonConditionType::广告券) {
      GAWrap::AddResource(GAItemType::task, GAItemId::coupon, GACurrency::gold, kReportedMultiplied);
      GAWrap::SubtractResource(GAItemType::task, GAItemId::reward, GACurrency::coupon, price);
    }
  };
}

void StaffView_AchieveTask::Function_GetReward() {
  Click();
  // Only shows the payout. The function from SoldGoods must have paid already, which is why the
  // task has to be collected by now. If it gave just the extra part for a task collected earlier,
  // a payout still in progress isn't started again.
  if (StaffTaskData::IsCollected(_curTaskId) && state_ != State::Paying) ShowPayout(number_MultipleRate);
}

void StaffView_AchieveTask::OnClickBuyHouse() {
  Click();
  // Checked before any gold is taken, so that a repeated click can't pay for the same house twice.
  if (StaffTaskData::KindOf(_curTaskId) != 购买新房屋 || StaffTaskData::IsCollected(_curTaskId)) return;
  const int price = StaffTaskData::Row(_curTaskId).value;
  // If the gold isn't spent, nothing else happens and the page stays as it is.
  if (!Msg_GreenholdToStaff::GoldConsume(price)) return;
  GAWrap::SubtractResource(GAItemType::task, GAItemId::buy, GACurrency::money, price);
  StaffTaskManager::Instance()->GetReward(_curTaskId, 1);
  ShowPayout(1);
}

void StaffView_AchieveTask::ShowPayout(int multiple) {
  _sortId = _curTaskSortId;  // back to this task's page, if the player has begun to turn it
  SetState(State::Paying);
  for (const Ref<SceneObject> button : {btn_collect, btn_buyHouse, AdGroupRoot}) button->SetActive(false);
  RefreshBtn(true);

  // A plain currency reward waits 2 seconds. If it is multiplied and the counting takes 0.5, the
  // wait is 2 + 0.5 + 0.2 = 2.7. StaffTaskRewardHandle waits at least 3.5 in that case, so the
  // stamp is seen before the page turns.
  float wait = HasCurrencyReward() ? kFlightSeconds : 0;
  if (multiple > 1) wait += RefreshRewardAmount(multiple) + kAfterCountUp;
  Delay(this, wait, [this] {
    // Refresh comes first, because it switches on the stamp that the trigger then animates.
    Refresh(true);
    img_received->Need<engine::Animator>()->SetTrigger("finish");
  });
}

float StaffView_AchieveTask::RefreshRewardAmount(int multiple) {
  // The slots count at the same time, so the longest one decides: 0.3 and 0.5 seconds give 0.5,
  // not 0.8.
  float longest = 0;
  size_t slot = 0;
  for (const auto [id, count] : StaffTaskData::RewardsOf(ShownTask(), multiple)) {
    // Relies on ShowRewards having filled the slots in this same order, and stops if there are
    // fewer slots than rewards.
    if (slot == taskRewardNodeList.size()) break;
    longest = std::max(longest, taskRewardNodeList[slot]->RefreshCount(count));
    ++slot;
  }
  return longest;
}

bool StaffView_AchieveTask::HasCurrencyReward() const {
  return std::ranges::any_of(taskRewardNodeList, [](const Ref<Slot>& slot) {
    // The list also contains hidden slots, such as the spare one for a feature, so only active
    // ones count.
    return slot->Object()->IsActiveSelf() && slot->currencyType() != ECurrencyType::None;
  });
}

Vec3 StaffView_AchieveTask::GetCurrencyRewardPos(ECurrencyType currencyType) const {
  for (const Ref<Slot> slot : taskRewardNodeList) {
    if (slot->Object()->IsActiveSelf() && slot->currencyType() == currencyType)
      return slot->Object()->Position();
  }
  // Goods without a currency slot on the page start from the middle of the reward area's own
  // position.
  return rewardNode->Position();
}

// Clip events

void Staff_AchieveTaskEvent::Describe(Type<Staff_AchieveTaskEvent>& type) {
  type.Fields<&Staff_AchieveTaskEvent::staffView_AchieveTask>();
  type.Calls<&Staff_AchieveTaskEvent::OnPageNext, &Staff_AchieveTaskEvent::OnPageNextEnd,
             &Staff_AchieveTaskEvent::OnPageLastEnd, &Staff_AchieveTaskEvent::OpenGuide>();
}
DESCRIBED(Staff_AchieveTaskEvent);

void Staff_AchieveTaskEvent::OpenGuide() {
  const Ref<SceneObject> button = staffView_AchieveTask->ForceGuideObj();
  // The button is active only if the page on show offers a reward, so the finger never points at a
  // hidden one.
  if (Book::IsFirstReward() && button->IsActive()) StaffView_Guide::Instance()->ShowForceGuide(button);
  // Cleared after IsFirstReward has read it, and even if no finger was shown. From then on the
  // book no longer opens by itself on arrival.
  StaffTaskData::taskForcePopOnce = false;
}

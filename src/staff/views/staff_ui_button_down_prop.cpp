/*
 * Drives the bottom row of the house HUD: Play, the wardrobe and the task book. Init finds the
 * animators, wires the taps and fills in the labels, and Show refreshes the row each time it
 * returns. The wardrobe and task refreshes both look at the saved story, because in the wardrobe's
 * story buttons make an entrance and their red dots follow later. Task changes arrive through an
 * event that Init joins and OnDestroy leaves. A tap on Play starts the game scene and keeps a hold
 * on the hidden HUD.
 */
#include "staff/views/staff_ui_button_down_prop.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "framework/vela/tools.h"
#include "sdk/analytics.h"
#include "staff/shop/game_buff_handler.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/tasks/staff_task_manager.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/staff_view_skin_manual_panel.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/global_data.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "views/world_step_ui.h"

namespace {

using engine::Animator;

constexpr int kWardrobeStory = 4;  // the story that presents the buttons beside Play
constexpr float kDotDelay = 0.5f;  // a red dot appears this much later than its button
constexpr float kAutoRunSeconds = 2;

bool IsWardrobeStory() {
  // An empty story has no front element, so that is checked first.
  const std::vector<int>& story = StaffSaveData::CurStoryData();
  return !story.empty() && story.front() == kWardrobeStory;
}

}  // namespace

void StaffUI_ButtonDownProp::Describe(Type<StaffUI_ButtonDownProp>& type) {
  using Bar = StaffUI_ButtonDownProp;
  type.Fields<&Bar::btnPlay, &Bar::btnSkin, &Bar::btnTaskAchieveRoot, &Bar::btnTaskAchieve,
              &Bar::btnTaskAchieveRoot_boughtHouse, &Bar::btnTaskAchieve_boughtHouse,
              &Bar::txt_gameGlobalBuff_multiBenifitMoneyCountdown,
              &Bar::txt_gameGlobalBuff_multiBenifitMoneyMultipier, &Bar::objPs_btnEnterFlyTobtnDay,
              &Bar::objAni_BtnDay, &Bar::_stepUI, &Bar::_txtLevel, &Bar::_txtEquipCount,
              &Bar::_skinManualReward>();
  type.Calls<&Bar::OnClickPhoto>();
}
DESCRIBED(StaffUI_ButtonDownProp);

void StaffUI_ButtonDownProp::Init() {
  // The animators must be found before the refreshes below, which send triggers to them.
  _skinBtnAni = btnSkin->Get<Animator>();
  _taskAchieveBtnAni = btnTaskAchieveRoot->Get<Animator>();
  _taskAchieveBtnAni_boughtHouse = btnTaskAchieveRoot_boughtHouse->Get<Animator>();
  Tools::AddButtonEvent(btnPlay, [this] { OnClickGamePlay(); });
  Tools::AddButtonEvent(btnSkin, [this] { OnClickSkin(); });
  Tools::AddButtonEvent(btnTaskAchieve, [this] { OnClickTaskAchieve(); });
  Tools::AddButtonEvent(btnTaskAchieve_boughtHouse, [this] { OnClickTaskAchieve(); });

  _stepUI->UpdateStepIcon(GlobalData::current_step_index, GlobalData::totalStepCount);
  _txtLevel->SetText(Concat("第 ", Msg_GreenholdToStaff::CurrLevel(), " 天"));
  ShowEquipCount(ItemDataSystem::GetAllNewAbleCount());
  RefreshSkinBtn(false);
  RefreshTaskAchieveBtn();
  *StaffTaskManager::refreshEvent += {this, &StaffUI_ButtonDownProp::RefreshTaskAchieveBtn};

  // The parents are deactivated, not the labels, because the money buff shows a label by
  // activating its parent.
  txt_gameGlobalBuff_multiBenifitMoneyCountdown->Object()->Parent()->SetActive(false);
  txt_gameGlobalBuff_multiBenifitMoneyMultipier->Object()->Parent()->SetActive(false);
  objPs_btnEnterFlyTobtnDay->SetActive(false);
  objAni_BtnDay->SetActive(false);
  Log("多倍钱dropDown InitHide");
}

void StaffUI_ButtonDownProp::OnDestroy() {
  *StaffTaskManager::refreshEvent -= {this, &StaffUI_ButtonDownProp::RefreshTaskAchieveBtn};
}

void StaffUI_ButtonDownProp::Show() {
  // Activation comes first, since RefreshTaskAchieveBtn returns early while this object is
  // inactive.
  Object()->SetActive(true);
  // Forgetting the last trigger lets the refresh below send one again, even if it equals the last
  // one sent before the row was hidden.
  lastTaskAchieveDotTrigger = {};
  RefreshSkinBtn(false);
  RefreshTaskAchieveBtn();
  StartRoutine(DelayShowSkinManualReward());
  if (*GameTest::isAutoRunDay) Delay(this, kAutoRunSeconds, [this] { OnClickGamePlay(); });
}

void StaffUI_ButtonDownProp::Hide() {
  Object()->SetActive(false);
  lastTaskAchieveDotTrigger = {};
}

// Buttons

void StaffUI_ButtonDownProp::OnClickGamePlay() {
  // Only the first two days are logged as steps of the tutorial, as step 1 and step 5.
  const int day = Msg_GreenholdToStaff::CurrLevel();
  if (day == 1) Analytics::LogEvent("新手引导", {{"label", "开启第一天"}, {"step", 1}});
  if (day == 2) Analytics::LogEvent("新手引导", {{"label", "开启第二天"}, {"step", 5}});
  FeedBackManager::Instance()->StopLoop_BGM();
  FeedBackManager::Instance()->ClickBtn();
  Log("OnClickGamePlay");
  GameGlobalBuffSender::SetGameGlobalBuffLockOrNot(true);
  Msg_GreenholdToStaff::EnterGameScene();
  // Kept in a member, because IsLeaving answers from this hold for as long as it is held.
  leaving_ = StaffView_MainUI::Instance()->HideAllUI();
}

void StaffUI_ButtonDownProp::OnClickSkin() {
  FeedBackManager::Instance()->ClickBtn();
  StaffView_MainUI::Instance()->ShowChangeSkin();
}

void StaffUI_ButtonDownProp::OnClickTaskAchieve() {
  FeedBackManager::Instance()->ClickBtn();
  StaffView_MainUI::Instance()->ShowTaskAchievePop();
}

void StaffUI_ButtonDownProp::OnClickPhoto() {
  FeedBackManager::Instance()->ClickBtn();
  StaffView_MainUI::Instance()->ShowPhotoPop();
}

// The wardrobe's button

void StaffUI_ButtonDownProp::RefreshSkinBtn(bool appear) {
  const bool ownsItem = ItemDataSystem::HasEquip();
  const int newCount = ItemDataSystem::GetAllNewAbleCount();
  Log("RefreshSkinBtn", ownsItem ? "True" : "False", ", ", newCount);
  btnSkin->SetActive(ownsItem);
  // Clears triggers left from an earlier call, which could otherwise still fire after the one
  // chosen below.
  Tools::ResetAllTriggers(_skinBtnAni);
  if (!ownsItem) return;

  if (!IsWardrobeStory() || newCount < 1) {
    _skinBtnAni->SetTrigger("skin_idle");
    ShowEquipCount(newCount);
    // With a count of 0 the dot gets no trigger, and ShowEquipCount has already hidden the label's
    // parent.
    if (newCount > 0) _skinBtnAni->SetTrigger("dot_idle");
  } else if (appear) {
    // Comes before RefreshStory, because the task button's entrance depends on the wardrobe's
    // story still being the current one.
    RefreshTaskAchieveBtn();
    _skinBtnAni->SetTrigger("skin_appear");
    // The count is captured now, so the dot shows the number that led to this entrance, even if it
    // changes within the half second.
    Delay(this, kDotDelay, [this, newCount] {
      ShowEquipCount(newCount);
      _skinBtnAni->SetTrigger("dot_appear");
    });
    StaffStoryManager::Instance()->RefreshStory();
  }
}

void StaffUI_ButtonDownProp::ShowEquipCount(int count) {
  _txtEquipCount->SetText(Concat(count));
  // A count of 0 hides the whole parent, so the player never sees a zero.
  _txtEquipCount->Object()->Parent()->SetActive(count > 0);
}

Routine StaffUI_ButtonDownProp::DelayShowSkinManualReward() {
  return StaffView_SkinManualPanel::ShowRewardMark(_skinManualReward);
}

// The task book's button

void StaffUI_ButtonDownProp::RefreshTaskAchieveBtn(Component* sender, int taskId) {
  // The event can arrive while the row is hidden. Skipping it loses nothing, since Show refreshes
  // again.
  if (!Object()->IsActiveSelf()) return;
  const int current = StaffTaskData::GetFirstTaskId();
  // An id of -1 means that there is no current task.
  const bool hasTask = current != -1;
  const bool isHouseTask = StaffTaskData::KindOf(current) == StaffTaskTypeEnum::购买新房屋;
  const bool completed = StaffTaskData::IsComplete(current);
  btnTaskAchieveRoot->SetActive(hasTask && !isHouseTask);
  btnTaskAchieveRoot_boughtHouse->SetActive(isHouseTask);
  btnTaskAchieveRoot_boughtHouse->NeedChild("dot")->SetActive(isHouseTask && completed);

  if (!hasTask) {
    btnTaskAchieveRoot->NeedChild("dot")->SetActive(false);
    // Cleared along with the dot, so that the next task's first trigger isn't dropped as a repeat.
    lastTaskAchieveDotTrigger = {};
  } else if (!isHouseTask) {
    RefreshTaskDot(completed);
  } else if (completed) {
    _taskAchieveBtnAni_boughtHouse->SetEnabled(true);
  }
}

// Outside the story, a newly completed task sends "dot_appear". On the next refresh the dot was
// already shown, so "dot_idle" follows, and a third refresh repeats "dot_idle", which PlayTaskDot
// drops. In the story the dot stays off during the button's entrance and appears half a second
// later if the task is completed.
void StaffUI_ButtonDownProp::RefreshTaskDot(bool completed) {
  SceneObject* dot = btnTaskAchieveRoot->NeedChild("dot");
  // Must be read before SetActive below changes it, or a new dot would count as an old one.
  const bool dotWasShown = dot->IsActiveSelf();
  const bool appears = IsWardrobeStory();
  Tools::PlayTriggerAni(_taskAchieveBtnAni, appears ? "task_appear" : "task_idle");
  dot->SetActive(completed && !appears);
  if (!appears) {
    PlayTaskDot(!completed ? "dot_hide" : dotWasShown ? "dot_idle" : "dot_appear");
  } else if (completed) {
    Delay(this, kDotDelay, [this] {
      btnTaskAchieveRoot->NeedChild("dot")->SetActive(true);
      PlayTaskDot("dot_appear");
    });
  }
}

void StaffUI_ButtonDownProp::PlayTaskDot(std::string_view trigger) {
  // Compares the text, so a refresh that changes nothing doesn't restart the animation.
  if (trigger == lastTaskAchieveDotTrigger) return;
  // Only a view is kept, without a copy. The callers pass string literals, which live as long as
  // the program; a temporary string would leave it dangling.
  lastTaskAchieveDotTrigger = trigger;
  _taskAchieveBtnAni->SetTrigger(trigger);
}

/*
 * Offers a special order, starts it, and shows its result when the player comes back. OnEnable
 * fills the offer through Init, lets the base class set itself up, and then plays ShowResult if a
 * result is waiting. Init sets bool_FreeGet from the unlock state and the elapsed time, and
 * CountDown sets it again when the wait ends. A press on the reward button leads through
 * Function_GetReward to StartGame, which loads the level's resources before entering the game
 * scene.
 */
#include "staff/views/staff_ui_special_order_panel.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/storage/saves.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_manager.h"
#include "staff/views/staff_ui_special_order_button.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/addressable_manager.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"
#include "state/save/staff_const.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "views/staff_ui_achieve_task_reward_node.h"

namespace {

using Slot = StaffUI_AchieveTaskRewardNode;

constexpr int kGold = static_cast<int>(ECurrencyType::Gold);
constexpr float kPollSeconds = 0.5f;

// Lengths of the pauses while the result is shown
constexpr float kBeatSeconds = 1;
constexpr float kMarkSeconds = 0.3f;
constexpr float kUntilButtonSeconds = 0.1f;
constexpr float kUntilClosingSeconds = 0.5f;

}  // namespace

void StaffUI_SpecialOrderPanel::Describe(Type<StaffUI_SpecialOrderPanel>& type) {
  using Panel = StaffUI_SpecialOrderPanel;
  type.Extends<ViewBase_ButtonAdsTest>();
  type.Fields<&Panel::mission_title, &Panel::mission_detail, &Panel::mission_time, &Panel::mission_icon,
              &Panel::mission_bg, &Panel::mission_reward, &Panel::timeStamp_obj, &Panel::timeStamp_text,
              &Panel::aniPopup, &Panel::objFinish, &Panel::objUnlockText, &Panel::config>();
}
DESCRIBED(StaffUI_SpecialOrderPanel);

// The offer

void StaffUI_SpecialOrderPanel::OnEnable() {
  Init();
  // Init has set bool_FreeGet, and this sets the price, before the base's OnEnable runs, so the
  // base starts with the values of this opening.
  number_CurrentPrice_Coins = config->dino_coin_cost;
  ViewBase_ButtonAdsTest::OnEnable();
  AllowClosing(true);
  // A level number of -1 means that no result is waiting.
  if (*SpecLevelHandle::s_lastSpecLevelNo != -1) StartRoutine(ShowResult());
}

void StaffUI_SpecialOrderPanel::Init() {
  // The first Init after the feature becomes available stores the unlock in the save. The mailbox
  // button asks the same IsSpecialOrderUnlock, so it leaves its locked state at its next Init.
  if (!StaffSaveData::IsSpecialOrderUnlock() && StaffSaveData::IsFunctionUnlock(EFunction::活动关卡系统))
    StaffSaveData::File().Set(StaffConst::Key_Staff_Special_Order_Unlock, true);
  string_RVName = "刷新恐龙模式";
  const bool unlocked = StaffSaveData::IsSpecialOrderUnlock();
  // Also true while the orders are locked. This keeps the countdown hidden and stopped, and the
  // start button is hidden separately.
  bool_FreeGet = !unlocked || SpecLevelHandle::SecondsSinceLastOrder() >= config->order_cd;

  ShowGiftInfo();
  ShowStartButton(unlocked);
  objFinish->SetActive(false);
  timeStamp_obj->SetActive(!bool_FreeGet);
  if (!bool_FreeGet) InitCountdownPanel();

  objUnlockText->Object()->SetActive(!unlocked);
  if (!unlocked) objUnlockText->SetText(StaffTaskData::HowToUnlock(EFunction::活动关卡系统));
}

void StaffUI_SpecialOrderPanel::ShowGiftInfo() {
  const 活动关卡表_Entity& next = SpecLevelHandle::activityLevelConfigData();
  const 活动关卡表_Entity* played = SpecLevelHandle::lastActivityLevelConfigData();
  // While a played order is remembered, its text, logo and gifts are shown, so that the result
  // appears on the order it belongs to.
  const 活动关卡表_Entity& order = played ? *played : next;
  mission_detail->SetText(
      Concat("在 <color=#FF2100>", order.mission_time, " 分钟</color>内修剪恐龙公园里的草坪."));
  mission_time->SetText(Concat(order.mission_time, ":00"));
  ShowLogo(order.level_name);

  slots_ = Slot::HideSlots(mission_reward, 1 + SpecLevelHandle::kGiftCount);
  // With a level drop of 200 and a drop_by_day of 3 the slot shows 600 gold. When a result is
  // shown, ShowResult replaces this with the gold actually earned.
  slots_[0]->Show(kGold, ParseAmount((**GameData::currentConfLevel).drop) * next.drop_by_day);
  const auto gifts = SpecLevelHandle::GiftsOf(order);
  for (size_t k = 0; k < gifts.size(); ++k) {
    // An empty gift leaves its slot hidden instead of moving the later ones up, so gift k belongs
    // to slot k + 1.
    if (gifts[k].Exists()) slots_[k + 1]->Show(gifts[k].id, gifts[k].count);
  }
}

void StaffUI_SpecialOrderPanel::ShowLogo(std::string_view levelName) {
  const auto [front, back] = SpecLevelHandle::LogoOf(levelName);
  logo_ = front;
  mission_icon->Object()->SetActive(false);
  mission_bg->Object()->SetActive(false);
  Res::loadAddressableRes({logo_, back}, [self = Ref(this), logo = logo_, back] {
    // Loading ends later, when the panel may be gone or may have asked for another logo. Without
    // the comparison, a slow older request could overwrite the newer logo.
    if (!self || self->logo_ != logo) return;
    for (const auto& [image, key] : {std::pair{self->mission_icon, logo}, {self->mission_bg, back}}) {
      const auto sprite = Res::getRes<engine::Sprite>(key);
      image->SetSprite(sprite);
      // An image whose sprite was not found stays hidden.
      image->Object()->SetActive(sprite != nullptr);
    }
  });
}

void StaffUI_SpecialOrderPanel::ShowStartButton(bool show) { button_RootTs->Parent()->SetActive(show); }

void StaffUI_SpecialOrderPanel::AllowClosing(bool allow) {
  close_Mask->Need<engine::Button>()->SetInteractable(allow);
  close_Button->SetActive(allow);
}

// Waiting for the next order

void StaffUI_SpecialOrderPanel::InitCountdownPanel() {
  // Init can run again while the panel is open, and two countdowns must not run side by side.
  countdown_.Stop();
  countdown_ = StartRoutine(CountDown());
}

// Shows the remaining time every half second: with an order_cd of 600 and 590 seconds elapsed it
// shows 10 seconds. It ends on the first poll after the remaining time drops below zero, and sets
// bool_FreeGet before it renews the offer.
Routine StaffUI_SpecialOrderPanel::CountDown() {
  while (true) {
    const double left = config->order_cd - SpecLevelHandle::SecondsSinceLastOrder();
    if (left < 0) break;
    timeStamp_text->SetText(Tools::SecondsToTimeFormat(left));
    co_await Seconds(kPollSeconds);
  }
  timeStamp_obj->SetActive(false);
  bool_FreeGet = true;
  RenewOffer();
}

// Starting and closing

// Ends the wait for the next order. The wait starts again only when the player has played an order to its
// end, not after leaving it early.
std::function<void()> StaffUI_SpecialOrderPanel::SoldGoods() {
  // The action holds the waiting time by value and not the panel, so it can still run after the
  // panel is gone. The mailbox is updated only if there is a StaffManager.
  return [wait = config->order_cd] {
    SpecLevelHandle::SaveLastOrderTime(wait);
    if (StaffManager::Instance()) StaffUI_SpecialOrderButton::InitAtMailbox();
  };
}

void StaffUI_SpecialOrderPanel::Function_GetReward() {
  FeedBackManager::Instance()->ClickBtn();
  // Otherwise the countdown could end and renew the offer while the order is already starting.
  countdown_.Stop();
  HideAdsViewUI();
  StartGame();
}

void StaffUI_SpecialOrderPanel::StartGame() {
  AllowClosing(false);  // or Play could be pressed while the park is loading
  SpecLevelHandle::s_canEnter = true;
  Res::loadAddressableRes(AddressableManager::Instance()->GetLevelRes(), [self = Ref(this)] {
    // If the panel is destroyed during loading, the game scene is not entered.
    if (self) Msg_GreenholdToStaff::EnterGameScene();
  });
}

void StaffUI_SpecialOrderPanel::Function_CloseView() {
  FeedBackManager::Instance()->ClickBtn();
  StaffView_MainUI::Instance()->HideSpecialOrderUI();
  // Init may have unlocked the orders while the panel was open, so the mailbox button has to read
  // the save again.
  StaffUI_SpecialOrderButton::InitAtMailbox();
}

// The result

Routine StaffUI_SpecialOrderPanel::ShowResult() {
  // Replaces the estimate that Init put into the gold slot.
  slots_[0]->Show(kGold, *SpecLevelHandle::s_rewardMoney);
  // Copied before ForgetResult, because the loop below still needs the number after the result has
  // been dropped.
  const int won = *SpecLevelHandle::s_lastSpecRewordCount;
  SpecLevelHandle::ForgetResult();
  timeStamp_obj->SetActive(false);
  ShowStartButton(false);
  AllowClosing(false);
  co_await Seconds(kBeatSeconds);

  // Marks the gold and the first `won` gifts as received, the other gifts as missed. Empty slots are hidden.
  int shown = 0;
  for (int k = 0; k < std::ssize(slots_); ++k) {
    if (slots_[k]->Object()->IsActiveSelf()) {
      // Counts visible slots, not slot numbers. With `won` at 1 and two gifts, the gold (0) and
      // the first gift (1) succeed and the second gift (2) fails. If the first slot for gifts is
      // empty, the gift in the next slot has the count 1 and succeeds.
      slots_[k]->ShowGetState(k, shown <= won ? Slot::kSuccess : Slot::kFailed);
      ++shown;
    }
    co_await Seconds(kMarkSeconds);
  }
  objFinish->SetActive(true);
  objFinish->Need<engine::Animator>()->SetTrigger("finish");
  co_await Seconds(kBeatSeconds);
  aniPopup->SetTrigger("out");
  co_await Seconds(kBeatSeconds);

  // Refills the panel between the "out" and "in" animations, so the change to the next offer isn't
  // seen. Init shows the start button again if the orders are unlocked, so it is hidden once more
  // until the panel is back.
  Init();
  ShowStartButton(false);
  aniPopup->SetTrigger("in");
  co_await Seconds(kUntilButtonSeconds);
  ShowStartButton(true);
  co_await Seconds(kUntilClosingSeconds);
  // The start button was already usable during the last pause. If it was pressed, StartGame has
  // set s_canEnter, and closing must stay blocked while the level loads.
  AllowClosing(!*SpecLevelHandle::s_canEnter);
}
